// A server on this machine that treats each connection as the test says, one after the other.
#pragma once

#include <netinet/in.h>
#include <sys/socket.h>
#include <unistd.h>

#include <atomic>
#include <functional>
#include <mutex>
#include <string>
#include <thread>

// Accepts connections on a thread of its own and gives each to the test's function as a Client,
// closing it when the function returns. The port is chosen by the system and known once the
// constructor is done. The destructor wakes the thread wherever it waits, in accept or in a
// Client's recv, and then joins it.
class TestServer {
 public:
  class Client {
   public:
    explicit Client(int socket) : _socket(socket) {}

    // That many bytes, or fewer when the other side closes.
    std::string Receive(size_t length) {
      std::string text;
      char buffer[4096];
      while (text.size() < length) {
        ssize_t came = recv(_socket, buffer, std::min(sizeof buffer, length - text.size()), 0);
        if (came <= 0) break;
        text.append(buffer, came);
      }
      return text;
    }
    // Reads single bytes so that nothing after `end` is taken; a body stays for the next Receive.
    // If the other side closes first, the text lacks `end`, which the caller has to check.
    std::string ReceiveUntil(const std::string& end) {
      std::string text, next;
      while (!text.ends_with(end) && !(next = Receive(1)).empty()) text += next;
      return text;
    }
    void Send(const std::string& text) { send(_socket, text.data(), text.size(), MSG_NOSIGNAL); }

   private:
    int _socket;
  };

  struct Deaf {};  // takes no connection at all
  // No thread is started, so nothing accepts; the destructor tests joinable for this case.
  explicit TestServer(Deaf) { Listen(0); }

  explicit TestServer(std::function<void(Client&)> serve) {
    Listen(16);
    _thread = std::thread([this, serve = std::move(serve)] {
      int socket = 0;
      while ((socket = accept4(_listener, nullptr, nullptr, SOCK_CLOEXEC)) >= 0) {
        // Set before _isEnding is read. So either the destructor finds this socket and shuts it
        // down, or the thread sees the flag and does not serve.
        SetCurrent(socket);
        Client client(socket);
        if (!_isEnding) serve(client);
        // Cleared before the close, so the destructor cannot shut down a number that has been
        // given out again.
        SetCurrent(-1);
        close(socket);
      }
    });
  }

  ~TestServer() {
    _isEnding = true;
    shutdown(_listener, SHUT_RDWR);
    if (std::lock_guard lock(_mutex); _current >= 0) shutdown(_current, SHUT_RDWR);
    if (_thread.joinable()) _thread.join();
    // Closed only after the join, as the thread uses the listener until then.
    close(_listener);
  }

  int Port() const { return _port; }

 private:
  void Listen(int queue) {
    sockaddr_in address{};
    address.sin_family = AF_INET;
    address.sin_addr.s_addr = htonl(INADDR_LOOPBACK);
    socklen_t length = sizeof address;
    _listener = socket(AF_INET, SOCK_STREAM | SOCK_CLOEXEC, 0);
    bind(_listener, reinterpret_cast<sockaddr*>(&address), length);
    listen(_listener, queue);
    // The address was bound with port 0, so the number that the system chose has to be read back.
    getsockname(_listener, reinterpret_cast<sockaddr*>(&address), &length);
    _port = ntohs(address.sin_port);
  }

  void SetCurrent(int socket) {
    std::lock_guard lock(_mutex);
    _current = socket;
  }

  int _listener = -1, _port = 0;
  std::mutex _mutex;  // once a socket is closed, its number is somebody else's
  int _current = -1;
  std::atomic<bool> _isEnding = false;
  std::thread _thread;
};
