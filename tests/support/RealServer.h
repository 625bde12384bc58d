// The real tarnwick-server, on ports of its own in an empty folder. While it exists, OnlineSettings point at it.
//
//   RealServer server;              // or server("all-ads"), or any folder of documents
//   server.Kill();
//   server.Start();                 // the same ports, the same folder
//
// It never outlives the thread that started it. One that has crashed unseen fails the test or journey in the end.
#pragma once

#include <fcntl.h>
#include <poll.h>
#include <signal.h>
#include <sys/prctl.h>
#include <sys/resource.h>
#include <sys/wait.h>
#include <unistd.h>

#include <cstdio>
#include <cstdlib>
#include <filesystem>
#include <string>
#include <vector>

#include "core/settings/OnlineSettings.h"
#include "engine/Errors.h"
#include "support/OwnPort.h"
#include "support/WaitFor.h"

class RealServer {
 public:
  explicit RealServer(std::string documents = "quiet") : _documents(std::move(documents)) {
    std::string folder = (std::filesystem::temp_directory_path() / "tarnwick-server-XXXXXX").string();
    if (!mkdtemp(folder.data())) throw IoError("Cannot make a folder for the server");
    _folder = folder;
    Start();
    OnlineSettings::Set(OnlineSettings::Rooms, "127.0.0.1:" + std::to_string(RoomsPort()));
    OnlineSettings::Set(OnlineSettings::Web, WebAddress());
  }
  ~RealServer() {
    if (HasEnded()) {
      std::fputs("The server has ended by itself\n", stderr);
      std::abort();  // a journey knows no other way to fail by now
    }
    Kill();
    OnlineSettings::Set(OnlineSettings::Rooms, "");
    OnlineSettings::Set(OnlineSettings::Web, "");
    std::error_code ignored;
    std::filesystem::remove_all(_folder, ignored);
  }
  RealServer(const RealServer&) = delete;
  RealServer& operator=(const RealServer&) = delete;

  int RoomsPort() const { return _roomsPort.Number(); }
  int WebPort() const { return _webPort.Number(); }
  std::string WebAddress() const { return "http://127.0.0.1:" + std::to_string(WebPort()); }
  const std::filesystem::path& Folder() const { return _folder; }
  pid_t Process() const { return _process; }  // 0 while it is not running
  // By itself: it has crashed, or a sanitizer has ended it.
  bool HasEnded() const {
    siginfo_t end{};
    return _process && waitid(P_PID, id_t(_process), &end, WEXITED | WNOHANG | WNOWAIT) == 0 && end.si_pid != 0;
  }

  // The files of the problem reports that have arrived.
  std::vector<std::filesystem::path> Reports() const {
    std::vector<std::filesystem::path> reports;
    for (const auto& file : std::filesystem::directory_iterator(_folder / "reports")) {
      if (file.path().extension() == ".txt") reports.push_back(file.path());
    }
    return reports;
  }

  // Returns once it listens.
  void Start() {
    if (_process || Launch().starts_with("listening")) return;
    Kill();
    throw IoError("The server did not start");
  }
  // Whether it ended well, as it should when it is asked to.
  bool Stop() { return End(SIGTERM) == 0; }
  void Kill() { End(SIGKILL); }

  // It answers nothing, and keeps its connections. The signal alone lets its threads go on for a while.
  void Freeze() {
    siginfo_t stop{};
    if (_process && kill(_process, SIGSTOP) == 0) waitid(P_PID, id_t(_process), &stop, WSTOPPED | WEXITED | WNOWAIT);
  }
  void Thaw() {
    if (_process) kill(_process, SIGCONT);
  }

  // No file of the server can grow: what it hears reaches no disk, and it answers nothing that waits for that.
  void SetDiskFull(bool isFull) {
    const rlimit limit{isFull ? 0 : RLIM_INFINITY, RLIM_INFINITY};
    prlimit(_process, RLIMIT_FSIZE, &limit, nullptr);
  }

 private:
  // Answers the first line that it prints.
  std::string Launch() {
    const std::string program = std::filesystem::read_symlink("/proc/self/exe").parent_path() / "tarnwick-server";
    const std::string roomsPort = std::to_string(RoomsPort()), webPort = std::to_string(WebPort());
    const char* words[] = {program.c_str(), "--data",          _folder.c_str(), "--documents",   _documents.c_str(),
                           "--rooms-port",  roomsPort.c_str(), "--web-port",    webPort.c_str(), nullptr};
    int ends[2];
    if (pipe2(ends, O_CLOEXEC) != 0) throw IoError("Cannot make a pipe");
    const pid_t parent = getpid(), process = fork();
    if (process == 0) {
      prctl(PR_SET_PDEATHSIG, SIGKILL);
      if (getppid() != parent) _exit(127);  // it was killed before that
      setpgid(0, 0);             // or the end of the shell that has started the test would end a frozen server
      signal(SIGXFSZ, SIG_IGN);  // a full disk is a failed write
      dup2(ends[1], STDOUT_FILENO);
      closefrom(STDERR_FILENO + 1);  // or it would keep the test's sockets open
      execv(words[0], const_cast<char**>(words));
      _exit(127);
    }
    _process = std::max(process, 0);
    close(ends[1]);

    constexpr int kPatienceMs = kLongestWait.count() * 1000;
    std::string line;
    pollfd output{ends[0], POLLIN, 0};
    for (char character; poll(&output, 1, kPatienceMs) > 0 && read(ends[0], &character, 1) == 1 && character != '\n';)
      line += character;
    close(ends[0]);
    return line;
  }

  int End(int signal) {
    int status = -1;
    if (_process && kill(_process, signal) == 0) {
      Thaw();  // a frozen one would never hear it
      waitpid(_process, &status, 0);
    }
    _process = 0;
    return status;
  }

  const std::string _documents;
  std::filesystem::path _folder;
  OwnPort _roomsPort, _webPort;
  pid_t _process = 0;
};
