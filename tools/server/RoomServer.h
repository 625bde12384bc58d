// The lobby on a TCP port, with its registry. One thread, the rooms' thread, serves all connections.
#pragma once

#include <filesystem>
#include <functional>
#include <memory>
#include <string>

class Lobby;

class RoomServer {
 public:
  // Listens when it returns; port 0 picks one. Failures are an IoError.
  RoomServer(const std::string& address, int port, const std::filesystem::path& database);
  ~RoomServer();  // closes all connections and commits

  int Port() const;

  // For other threads: runs the task on the rooms' thread and waits for it.
  void Call(const std::function<void(Lobby&)>& task);
  // Whether all that the lobby has done so far got to the disk within some seconds.
  bool WaitForDisk();

 private:
  struct State;
  std::unique_ptr<State> _state;
};
