// The real tarnwick-server, on ports of its own in an empty folder. While it exists, OnlineSettings point at it.
//
//   RealServer server;              // or server("all-ads"), or any folder of documents
//   server.Kill();
//   server.Start();                 // the same ports, the same folder
//
// It never outlives the thread that started it.
#pragma once

#include <fcntl.h>
#include <poll.h>
#include <signal.h>
#include <sys/prctl.h>
#include <sys/wait.h>
#include <unistd.h>

#include <cstdio>
#include <filesystem>
#include <string>
#include <vector>

#include "core/settings/OnlineSettings.h"
#include "engine/Errors.h"

class RealServer {
 public:
  explicit RealServer(std::string documents = "quiet") : _documents(std::move(documents)) {
    std::string folder = (std::filesystem::temp_directory_path() / "tarnwick-server-XXXXXX").string();
    if (!mkdtemp(folder.data())) throw IoError("Cannot make a folder for the server");
    _folder = folder;
    Start();
    OnlineSettings::Set(OnlineSettings::Rooms, "127.0.0.1:" + std::to_string(_roomsPort));
    OnlineSettings::Set(OnlineSettings::Web, WebAddress());
  }
  ~RealServer() {
    Kill();
    OnlineSettings::Set(OnlineSettings::Rooms, "");
    OnlineSettings::Set(OnlineSettings::Web, "");
    std::error_code ignored;
    std::filesystem::remove_all(_folder, ignored);
  }
  RealServer(const RealServer&) = delete;
  RealServer& operator=(const RealServer&) = delete;

  int RoomsPort() const { return _roomsPort; }
  int WebPort() const { return _webPort; }
  std::string WebAddress() const { return "http://127.0.0.1:" + std::to_string(_webPort); }
  const std::filesystem::path& Folder() const { return _folder; }
  pid_t Process() const { return _process; }  // 0 while it is not running

  // The files of the problem reports that have arrived.
  std::vector<std::filesystem::path> Reports() const {
    std::vector<std::filesystem::path> reports;
    for (const auto& file : std::filesystem::directory_iterator(_folder / "reports")) {
      if (file.path().extension() == ".txt") reports.push_back(file.path());
    }
    return reports;
  }

  // Returns once it listens. Somebody else's connection may hold one of its old ports for a moment.
  void Start() {
    for (int attempts = _roomsPort == 0 ? 1 : 50; !_process && attempts > 0; attempts--) {
      const std::string line = Launch();
      if (std::sscanf(line.c_str(), "listening: rooms %d, web %d", &_roomsPort, &_webPort) == 2) return;
      Kill();
      usleep(100'000);
    }
    if (!_process) throw IoError("The server did not start");
  }
  // Whether it ended well, as it should when it is asked to.
  bool Stop() { return End(SIGTERM) == 0; }
  void Kill() { End(SIGKILL); }

 private:
  // Answers the first line that it prints.
  std::string Launch() {
    const std::string program = std::filesystem::read_symlink("/proc/self/exe").parent_path() / "tarnwick-server";
    const std::string roomsPort = std::to_string(_roomsPort), webPort = std::to_string(_webPort);
    const char* words[] = {program.c_str(), "--data",          _folder.c_str(), "--documents",   _documents.c_str(),
                           "--rooms-port",  roomsPort.c_str(), "--web-port",    webPort.c_str(), nullptr};
    int ends[2];
    if (pipe2(ends, O_CLOEXEC) != 0) throw IoError("Cannot make a pipe");
    const pid_t parent = getpid(), process = fork();
    if (process == 0) {
      prctl(PR_SET_PDEATHSIG, SIGKILL);
      if (getppid() != parent) _exit(127);  // it was killed before that
      dup2(ends[1], STDOUT_FILENO);
      closefrom(STDERR_FILENO + 1);  // or it would keep the test's sockets open
      execv(words[0], const_cast<char**>(words));
      _exit(127);
    }
    _process = std::max(process, 0);
    close(ends[1]);

    constexpr int kPatienceMs = 60'000;
    std::string line;
    pollfd output{ends[0], POLLIN, 0};
    for (char sign; poll(&output, 1, kPatienceMs) > 0 && read(ends[0], &sign, 1) == 1 && sign != '\n';) line += sign;
    close(ends[0]);
    return line;
  }

  int End(int signal) {
    int status = -1;
    if (_process && kill(_process, signal) == 0) waitpid(_process, &status, 0);
    _process = 0;
    return status;
  }

  const std::string _documents;
  std::filesystem::path _folder;
  int _roomsPort = 0, _webPort = 0;
  pid_t _process = 0;
};
