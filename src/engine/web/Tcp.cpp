/*
 * Opens a TCP connection within a time limit, then reads and writes it with blocking calls. The
 * constructor sets one deadline for the look-up and for all addresses together, and keeps the
 * first socket that connects. Close may come from another thread to end a Read that is waiting;
 * the descriptor itself is released by the destructor.
 */
#include "engine/web/Tcp.h"

#include <fcntl.h>
#include <netdb.h>
#include <netinet/in.h>
#include <netinet/tcp.h>
#include <poll.h>
#include <sys/socket.h>
#include <unistd.h>

#include <algorithm>
#include <cerrno>
#include <future>
#include <memory>
#include <system_error>
#include <thread>

#include "engine/Errors.h"
#include "engine/Patience.h"

namespace {

using Clock = std::chrono::steady_clock;
using std::chrono::milliseconds;
using Addresses = std::shared_ptr<addrinfo>;

std::string Reason(int error) {
  return std::generic_category().message(error);
}

Addresses LookUp(const std::string& host, int port) {
  addrinfo wanted{}, *found = nullptr;
  wanted.ai_socktype = SOCK_STREAM;
  int error = getaddrinfo(host.c_str(), std::to_string(port).c_str(), &wanted, &found);
  if (error != 0) throw IoError("Cannot find " + host + ": " + gai_strerror(error));
  return {found, freeaddrinfo};
}

// The system's look-up cannot be given a limit, so it runs beside and is left alone when it takes too long.
Addresses LookUp(const std::string& host, int port, Clock::time_point end) {
  // Host and port are captured by value, since the thread may outlive this call. The future of a
  // packaged task does not wait when it is destroyed, so a timeout can leave at once.
  std::packaged_task<Addresses()> task([=] { return LookUp(host, port); });
  auto found = task.get_future();
  std::thread(std::move(task)).detach();
  if (found.wait_until(end) != std::future_status::ready) throw TimeoutError("Finding " + host + " took too long");
  // Also rethrows the IoError of a look-up that failed.
  return found.get();
}

// 0, or why the socket could not connect in time.
int Connect(int socket, const addrinfo& address, Clock::time_point end) {
  // Non-blocking only while connecting, so that poll can keep the deadline; Read and Write rely on
  // the old flags. A timeout returns without restoring them, as the constructor then closes the
  // socket.
  int flags = fcntl(socket, F_GETFL);
  fcntl(socket, F_SETFL, flags | O_NONBLOCK);
  int error = connect(socket, address.ai_addr, address.ai_addrlen) == 0 ? 0 : errno;
  if (error == EINPROGRESS) {
    pollfd waiting{socket, POLLOUT, 0};
    int ready = 0;
    do {
      // Worked out anew after each interruption. Rounding up turns 0.4 ms into 1, not into a poll
      // that does not wait.
      auto left = std::chrono::ceil<milliseconds>(end - Clock::now());
      ready = poll(&waiting, 1, int(std::max(left, milliseconds(0)).count()));
    } while (ready < 0 && errno == EINTR);
    socklen_t length = sizeof error;
    if (ready == 0) return ETIMEDOUT;
    // Replaces EINPROGRESS with the outcome, 0 when connected.
    getsockopt(socket, SOL_SOCKET, SO_ERROR, &error, &length);
  }
  fcntl(socket, F_SETFL, flags);
  return error;
}

std::string InNumbers(const addrinfo& address) {
  char text[NI_MAXHOST] = "";
  getnameinfo(address.ai_addr, address.ai_addrlen, text, sizeof text, nullptr, 0, NI_NUMERICHOST);
  return text;
}

void SetLimits(int socket, milliseconds send) {
  int on = 1;
  setsockopt(socket, IPPROTO_TCP, TCP_NODELAY, &on, sizeof on);
  // 2500 ms become 2 s and 500000 µs. When the limit runs out, send fails with EAGAIN, which Write
  // reports as a TimeoutError. Zero means no limit.
  timeval limit{time_t(send.count() / 1000), suseconds_t(send.count() % 1000 * 1000)};
  setsockopt(socket, SOL_SOCKET, SO_SNDTIMEO, &limit, sizeof limit);
}

}  // namespace

TcpConnection::TcpConnection(const std::string& host, int port, TcpLimits limits) {
  if (host.empty()) throw ArgumentError("host");
  auto end = Clock::now() + Patience::Stretch(limits.connect);
  Addresses addresses = LookUp(host, port, end);
  int error = 0;
  for (const addrinfo* address = addresses.get(); address; address = address->ai_next) {
    _socket = socket(address->ai_family, address->ai_socktype | SOCK_CLOEXEC, address->ai_protocol);
    error = _socket < 0 ? errno : Connect(_socket, *address, end);
    if (error == 0) {
      _address = InNumbers(*address);
      SetLimits(_socket, Patience::Stretch(limits.send));
      return;
    }
    // A constructor that throws gets no destructor call, so each failed socket is closed here. The
    // error reported below is that of the last address.
    if (_socket >= 0) close(_socket);
  }
  std::string text = "Cannot connect to " + host + ": " + Reason(error);
  if (error == ETIMEDOUT) throw TimeoutError(text);
  throw IoError(text);
}

TcpConnection::~TcpConnection() {
  Close();
  close(_socket);
}

size_t TcpConnection::Read(std::span<std::byte> buffer) {
  for (;;) {
    ssize_t length = recv(_socket, buffer.data(), buffer.size(), 0);
    if (length >= 0) return length;
    // After our own Close a failure counts as the end of the data, just like a regular end from
    // the other side.
    if (_isClosed) return 0;
    if (errno != EINTR) throw IoError("The connection to " + _address + " broke: " + Reason(errno));
  }
}

// Send may take only a part, so the rest goes round again. The time limit holds for each send, not
// for the whole, and part of the bytes may have gone out before an exception. MSG_NOSIGNAL makes a
// broken connection an error instead of a SIGPIPE.
void TcpConnection::Write(std::span<const std::byte> bytes) {
  while (!bytes.empty()) {
    ssize_t length = send(_socket, bytes.data(), bytes.size(), MSG_NOSIGNAL);
    if (length >= 0) {
      bytes = bytes.subspan(length);
    } else if (errno == EAGAIN || errno == EWOULDBLOCK) {
      throw TimeoutError(_address + " takes nothing more");
    } else if (errno != EINTR) {
      throw IoError("The connection to " + _address + " broke: " + Reason(errno));
    }
  }
}

// The socket's number stays taken until the object goes: another thread may be about to use it.
void TcpConnection::Close() {
  // The flag is set before the shutdown, so a Read woken by it finds the flag and returns 0.
  // Further calls do nothing.
  if (!_isClosed.exchange(true)) shutdown(_socket, SHUT_RDWR);
}
