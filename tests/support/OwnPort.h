// A port of 127.0.0.1 that stays the test's own, also while nobody listens on it: the system gives it to no other test,
// and connections to it are refused.
#pragma once

#include <arpa/inet.h>
#include <sys/socket.h>
#include <unistd.h>

#include <cstdint>

#include "engine/Errors.h"

inline sockaddr_in Loopback(int port, uint32_t last = 1) {
  return {AF_INET, htons(uint16_t(port)), {htonl(0x7F000000 | last)}};
}

class OwnPort {
 public:
  OwnPort() {
    _keeper = Bind();
    sockaddr_in address{};
    socklen_t length = sizeof address;
    getsockname(_keeper, reinterpret_cast<sockaddr*>(&address), &length);
    _number = ntohs(address.sin_port);
  }
  ~OwnPort() { close(_keeper); }
  OwnPort(const OwnPort&) = delete;
  OwnPort& operator=(const OwnPort&) = delete;

  int Number() const { return _number; }

  // One more socket on it, which may listen. So may that of a server which is told the number.
  int Bind() const {
    const sockaddr_in address = Loopback(_number);
    const int bound = socket(AF_INET, SOCK_STREAM | SOCK_CLOEXEC, 0), on = 1;
    setsockopt(bound, SOL_SOCKET, SO_REUSEADDR, &on, sizeof on);
    if (bind(bound, reinterpret_cast<const sockaddr*>(&address), sizeof address) != 0) throw IoError("Cannot listen");
    return bound;
  }

 private:
  int _keeper = -1, _number = 0;
};
