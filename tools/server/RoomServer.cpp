#include "server/RoomServer.h"

#include <array>
#include <asio/io_context.hpp>
#include <asio/ip/tcp.hpp>
#include <asio/post.hpp>
#include <asio/steady_timer.hpp>
#include <asio/write.hpp>
#include <future>
#include <thread>

#include <fmt/format.h>

#include "engine/Time.h"
#include "server/Lobby.h"

using asio::ip::tcp;
using namespace std::chrono_literals;

namespace {

constexpr size_t kMaxUnsent = 8 << 20;

class SocketVisitor final : public Visitor {
 public:
  SocketVisitor(tcp::socket socket, Lobby& lobby) : _socket(std::move(socket)), _lobby(lobby) {
    std::error_code ignored;  // the first read finds it too
    _socket.set_option(tcp::no_delay(true), ignored);
    address = _socket.remote_endpoint(ignored).address().to_string();
  }

  void Read() {
    _socket.async_read_some(asio::buffer(_bytes),
                            [this, self = shared_from_this()](std::error_code error, size_t length) {
                              if (error || !Hear(self, length)) return _lobby.Dismiss(self);
                              Read();
                            });
  }

  // The frames of one turn of the event loop leave in one write.
  void Write(std::span<const std::byte> frame) override {
    if (_isUnwritable) return;
    if (_unsent.size() + _sending.size() > kMaxUnsent) return Close();
    _unsent.insert(_unsent.end(), frame.begin(), frame.end());
    if (std::exchange(_isWriting, true)) return;
    asio::post(_socket.get_executor(), [this, self = shared_from_this()] { Flush(); });
  }

  // Ends the read, which tells the lobby.
  void Close() override {
    _isUnwritable = true;
    std::error_code ignored;
    _socket.close(ignored);
  }

 private:
  bool Hear(const std::shared_ptr<Visitor>& self, size_t length) {
    _frames.Append(std::span(_bytes).first(length));
    try {
      const int64_t now = Time::ClockMilliseconds();
      while (const auto frame = _frames.Next()) _lobby.Hear(self, *frame, now);
      return true;
    } catch (const MalformedError&) {
      return false;
    }
  }

  void Flush() {
    _sending.clear();
    _isWriting = !_unsent.empty() && !_isUnwritable;
    if (!_isWriting) return;
    _sending.swap(_unsent);
    asio::async_write(_socket, asio::buffer(_sending),
                      [this, self = shared_from_this()](std::error_code error, size_t) {
                        if (error) _isUnwritable = true;  // what the client sent before it closed is still read
                        Flush();
                      });
  }

  tcp::socket _socket;
  Lobby& _lobby;
  std::array<std::byte, 8192> _bytes;
  FrameQueue _frames{Lobby::kMaxEventSize};
  Bytes _unsent, _sending;
  bool _isWriting = false, _isUnwritable = false;
};

}  // namespace

// In this order: the registry's last commit still posts to the loop.
struct RoomServer::State {
  asio::io_context loop{1};
  tcp::acceptor acceptor;
  const int port = acceptor.local_endpoint().port();
  asio::steady_timer silenceTimer{loop}, acceptRetryTimer{loop};
  Registry registry;
  Lobby lobby{registry, [&loop = loop](std::function<void()> task) { asio::post(loop, std::move(task)); }};
  std::thread thread;

  State(const tcp::endpoint& endpoint, const std::filesystem::path& database)
      : acceptor(loop, endpoint), registry(database) {}

  void Accept() {
    acceptor.async_accept([this](std::error_code error, tcp::socket socket) {
      if (error) {  // such as too many open files
        acceptRetryTimer.expires_after(100ms);
        return acceptRetryTimer.async_wait([this](std::error_code) { Accept(); });
      }
      Accept();
      const auto visitor = std::make_shared<SocketVisitor>(std::move(socket), lobby);
      lobby.Arrive(visitor, Time::ClockMilliseconds());
      visitor->Read();
    });
  }

  void WatchSilence() {
    silenceTimer.expires_after(1s);
    silenceTimer.async_wait([this](std::error_code) {
      WatchSilence();
      lobby.DismissTheSilent(Time::ClockMilliseconds());
    });
  }
};

RoomServer::RoomServer(const std::string& address, int port, const std::filesystem::path& database) {
  try {
    _state = std::make_unique<State>(tcp::endpoint(asio::ip::make_address(address), uint16_t(port)), database);
  } catch (const std::system_error& error) {
    throw IoError(fmt::format("Cannot listen on {}, port {}: {}", address, port, error.code().message()));
  }
  _state->Accept();
  _state->WatchSilence();
  _state->thread = std::thread([&loop = _state->loop] {
    while (!loop.stopped()) RunGuarded([&] { loop.run(); });
  });
}

RoomServer::~RoomServer() {
  _state->loop.stop();
  _state->thread.join();
}

int RoomServer::Port() const {
  return _state->port;
}

void RoomServer::Call(const std::function<void(Lobby&)>& task) {
  const auto call = std::make_shared<std::packaged_task<void()>>([&] { task(_state->lobby); });
  std::future<void> done = call->get_future();
  asio::post(_state->loop, [call] { (*call)(); });
  done.get();
}

bool RoomServer::WaitForDisk() {
  const auto onDisk = std::make_shared<std::promise<void>>();
  const std::future<void> done = onDisk->get_future();
  Call([&](Lobby&) { _state->registry.WhenOnDisk([onDisk] { onDisk->set_value(); }); });
  return done.wait_for(20s) == std::future_status::ready;
}
