// A TCP connection, with one thread that reads and others that write.
//
//   TcpConnection connection("example.org", 443, {.connect = 5s, .send = 2s});
//   while (size_t length = connection.Read(buffer)) ...
//
// Failures are IoError, a passed limit TimeoutError.
#pragma once

#include <atomic>
#include <chrono>
#include <cstddef>
#include <span>
#include <string>

struct TcpLimits {
  std::chrono::milliseconds connect{5000};  // with the look-up of the name
  std::chrono::milliseconds send{2000};
};

class TcpConnection {
 public:
  // Waits until the connection stands. Small messages leave at once.
  TcpConnection(const std::string& host, int port, TcpLimits limits = {});
  // No other thread may be reading or writing any more: Close first and join them.
  ~TcpConnection();
  TcpConnection(const TcpConnection&) = delete;
  TcpConnection& operator=(const TcpConnection&) = delete;

  const std::string& Address() const { return _address; }  // in numbers

  // Waits for bytes and returns how many came; 0 once either side has closed.
  size_t Read(std::span<std::byte> buffer);
  // Sends everything.
  void Write(std::span<const std::byte> bytes);

  // From any thread, at any time: wakes those that read or write.
  void Close();

 private:
  int _socket = -1;
  std::string _address;
  std::atomic<bool> _isClosed = false;
};
