// The web addresses of the game: worlds up and down, problem reports, and the documents. docs/rooms.md lists them.
//
// One thread serves all connections and waits for none; what takes long, the checking and storing, has threads of its
// own. Nothing that comes in is held in the memory before it is known to be a world or a report.
//
// In the data folder it keeps rooms/ID.tar.gz, and each report as a file in reports/.
#pragma once

#include <filesystem>
#include <memory>
#include <string>

class RoomServer;

class WebServer {
 public:
  // Listens when it returns; port 0 picks one. Failures are an IoError.
  WebServer(const std::string& address, int port, RoomServer& rooms, std::filesystem::path data,
            std::filesystem::path documents);
  ~WebServer();  // stores and answers what has come in, and closes all other connections

  int Port() const;

 private:
  struct State;
  std::unique_ptr<State> _state;
};
