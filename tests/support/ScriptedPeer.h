// One end of a connection in literal bytes. It shares no code with the game's wire, so a mistake that game and server
// have in common still shows.
//
//   ScriptedListener listener;                            ScriptedPeer client = ScriptedPeer::To(port);
//   ScriptedPeer server = listener.Accept();              client.Send(Frame(47, Hex("01")));
//   EXPECT_EQ(server.Next(), Frame(60, "", 7));
//
// All on the test's own thread: while it waits, the game's completions are delivered.
#pragma once

#include <arpa/inet.h>
#include <netinet/tcp.h>
#include <poll.h>
#include <sys/socket.h>
#include <unistd.h>

#include <cstdint>
#include <functional>
#include <string>
#include <utility>

#include "engine/Completions.h"
#include "engine/Errors.h"
#include "engine/Time.h"
#include "support/OwnPort.h"
#include "support/WaitFor.h"

namespace Literal {

// Builds frames as byte strings and exchanges them over loopback sockets. The Literal functions
// write numbers high byte first and build on one another, up to Frame, which puts two lengths
// before an event. ScriptedListener accepts what the game opens, and ScriptedPeer is either end of
// a connection; its Next cuts the stream into frames that can be compared with Frame's result.
// Sending, receiving and accepting all wait in DeliverUntil, so the game keeps working on the same
// thread meanwhile.
inline std::string Hex(std::string_view digits) {  // "00 2F"
  std::string bytes;
  for (size_t i = 0; i < digits.size(); i++) {
    // The inner i++ passes the first digit and the loop's own the second. In "00 2F" the pairs
    // start at 0 and 3, and the space at 2 is skipped.
    if (digits[i] != ' ') bytes += char(std::stoi(std::string(digits.substr(i++, 2)), nullptr, 16));
  }
  return bytes;
}
// Keeps the low eight bits: 256 becomes 00 and -1 becomes FF.
inline std::string U8(int value) {
  return {char(value)};
}
// U8 drops the higher bits, so 300 gives 01 2C.
inline std::string I16(int value) {
  return U8(value >> 8) + U8(value);
}
inline std::string I32(int value) {
  return I16(value >> 16) + I16(value);
}
// The length counts bytes and has 16 bits, so a text must stay below 65536 bytes. "Bob" gives 00
// 03 42 6F 62.
inline std::string Str(const std::string& text) {
  return I16(int(text.size())) + text;
}

inline std::string Frame(int type, const std::string& payload = "", int player = 0, int error = 0,
                         const std::string& message = "") {
  const std::string event = U8(type) + U8(error) + I32(player) + Str(message) + I32(int(payload.size())) + payload;
  // The second length counts the event alone, without these eight bytes. Frame(60, "", 7) has an
  // event of 1 + 1 + 4 + 2 + 4 = 12 bytes and is 20 bytes long.
  return I32(72) + I32(int(event.size())) + event;
}
inline int TypeOf(const std::string& frame) {
  // The type follows the two lengths. The cast keeps types above 127 positive, and -1 for a frame
  // without an event equals no type.
  return frame.size() > 8 ? uint8_t(frame[8]) : -1;
}

inline const std::string kZeros = std::string(12, '\0');
inline const std::string kOneTwoThree = Hex("3F800000 40000000 40400000"),
                         kNotANumber = Hex("7FC00000 00000000 00000000");
inline std::string Cam(int id, const std::string& at = kZeros, const std::string& eye = kZeros) {
  return I32(id) + at + eye + kZeros;
}
inline std::string Who(int id, const std::string& name, int skin = 0) {
  return I32(id) + Str(name) + I16(skin);
}
inline std::string Change(int x, int y, int z, int chunkX, int chunkZ, int type, int data = 0) {
  return I16(x) + I16(y) + I16(z) + I16(chunkX) + I16(chunkZ) + U8(type) + U8(data);
}

}  // namespace Literal

// A TimeoutError when it never holds.
inline void DeliverUntil(const std::function<bool()>& condition) {
  const int64_t end = Time::ClockMilliseconds() + kLongestWait.count() * 1000;
  // The condition is tried before the clock and before any delivery, so one that already holds
  // returns at once.
  while (!condition()) {
    if (Time::ClockMilliseconds() > end) throw TimeoutError("It never came to that");
    usleep(500);
    Completions::Deliver();
  }
}

inline bool IsReadable(int socket) {
  // A closed connection counts as readable too, which lets Receive go on to recv and notice the
  // end. On a listening socket it means that a caller waits.
  pollfd waiting{socket, POLLIN, 0};
  return poll(&waiting, 1, 0) > 0;
}

class ScriptedPeer {
 public:
  // From the address 127.0.0.`from`.
  static ScriptedPeer To(int port, uint32_t from = 1) {
    ScriptedPeer peer(socket(AF_INET, SOCK_STREAM | SOCK_CLOEXEC, 0));
    const sockaddr_in own = Loopback(0, from), other = Loopback(port);
    if ((from != 1 && bind(peer._socket, reinterpret_cast<const sockaddr*>(&own), sizeof own) != 0) ||
        connect(peer._socket, reinterpret_cast<const sockaddr*>(&other), sizeof other) != 0) {
      throw IoError("The scripted peer cannot connect");
    }
    return peer;
  }

  explicit ScriptedPeer(int socket = -1) : _socket(socket) {
    const int on = 1;
    // Small frames leave at once instead of being gathered. An empty peer has no socket to set
    // this on.
    if (socket >= 0) setsockopt(socket, IPPROTO_TCP, TCP_NODELAY, &on, sizeof on);
  }
  ScriptedPeer(ScriptedPeer&& other) noexcept : _socket(std::exchange(other._socket, -1)) {}
  ScriptedPeer& operator=(ScriptedPeer&& other) noexcept {
    // The former socket goes to `other` and is closed when that is destroyed.
    std::swap(_socket, other._socket);
    return *this;
  }
  ~ScriptedPeer() { Close(); }

  int Socket() const { return _socket; }

  // False when the other side has closed.
  bool Send(std::string_view bytes) {
    bool isOpen = true;
    DeliverUntil([&] {
      // A blocking send could stand still for good: the game that has to empty the buffer may run
      // on this very thread. Without MSG_NOSIGNAL a closed connection would end the test process.
      const ssize_t sent = send(_socket, bytes.data(), bytes.size(), MSG_NOSIGNAL | MSG_DONTWAIT);
      if (sent > 0) bytes.remove_prefix(size_t(sent));
      // EAGAIN means a full buffer, so the rest is tried again after a delivery; other errors
      // count as closed.
      isOpen = sent >= 0 || errno == EAGAIN;
      return bytes.empty() || !isOpen;
    });
    return isOpen;
  }

  // That many bytes, or fewer when the other side closes.
  std::string Receive(size_t length) {
    std::string bytes;
    char buffer[65536];
    while (bytes.size() < length) {
      DeliverUntil([this] { return IsReadable(_socket); });
      const ssize_t came = recv(_socket, buffer, std::min(sizeof buffer, length - bytes.size()), 0);
      if (came <= 0) break;
      bytes.append(buffer, size_t(came));
    }
    return bytes;
  }
  std::string ReceiveAll() { return Receive(SIZE_MAX); }

  // The next frame; empty when the other side has closed.
  std::string Next() {
    const std::string header = Receive(8);
    size_t length = 0;
    // Bytes 4 to 7 are the event's length: 00 00 00 0C gives 12. With no header the length stays
    // 0, and the result is empty.
    for (size_t i = 4; i < header.size(); i++) length = length << 8 | uint8_t(header[i]);
    return header + Receive(length);
  }
  // Passes over frames of other types.
  std::string NextOf(int type) {
    std::string frame = Next();
    while (!frame.empty() && Literal::TypeOf(frame) != type) frame = Next();
    return frame;
  }

  void Close() {
    // The number is replaced by -1, so closing twice, or closing before the destructor, does no
    // harm.
    if (_socket >= 0) close(std::exchange(_socket, -1));
  }

 private:
  int _socket;
};

class ScriptedListener {
 public:
  ScriptedListener() { Listen(); }
  ~ScriptedListener() { Refuse(); }

  int Port() const { return _port.Number(); }
  bool HasCaller() const { return IsReadable(_socket); }
  ScriptedPeer Accept() {
    DeliverUntil([this] { return HasCaller(); });
    return ScriptedPeer(accept4(_socket, nullptr, nullptr, SOCK_CLOEXEC));
  }

  // Only the socket goes; _port stays, so that Listen can bind through it again.
  void Refuse() {
    if (_socket >= 0) close(std::exchange(_socket, -1));
  }
  void Listen() {
    _socket = _port.Bind();
    listen(_socket, 16);
  }

 private:
  OwnPort _port;
  int _socket = -1;
};
