// The web addresses of the game: worlds up and down, problem reports, and the documents. docs/rooms.md lists them.
//
// In the data folder it keeps rooms/ID.tar.gz, and each report as a file in reports/.
#pragma once

#include <filesystem>
#include <memory>
#include <string>
#include <thread>

namespace httplib {
class Server;
struct Request;
struct Response;
}  // namespace httplib
class RoomServer;

class WebServer {
 public:
  // Listens when it returns; port 0 picks one. Failures are an IoError.
  WebServer(const std::string& address, int port, RoomServer& rooms, std::filesystem::path data,
            std::filesystem::path documents);
  ~WebServer();  // finishes the requests that are under way

  int Port() const { return _port; }

 private:
  using Request = httplib::Request;
  using Response = httplib::Response;

  // These answer the status.
  int Get(const Request& request, Response& response);
  int SendWorld(int32_t roomId, const Request& request, Response& response);
  int SendDocument(const Request& request, Response& response);
  int TakeWorld(const Request& request, Response& response);
  int TakeReport(const Request& request);

  std::filesystem::path ArchiveOf(int32_t roomId) const;

  RoomServer& _rooms;
  const std::filesystem::path _data, _documents;
  std::unique_ptr<httplib::Server> _server;
  int _port = 0;
  std::thread _thread;
};
