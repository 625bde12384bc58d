#include "server/RoomServer.h"

#include <algorithm>
#include <asio/io_context.hpp>
#include <asio/ip/tcp.hpp>
#include <asio/post.hpp>
#include <asio/steady_timer.hpp>
#include <asio/write.hpp>
#include <future>
#include <thread>

#include "engine/Time.h"
#include "server/Listen.h"
#include "server/Lobby.h"

using asio::ip::tcp;
using namespace std::chrono_literals;

namespace {

constexpr size_t kMaxUnsent = 8 << 20, kMaxUnsentToStranger = 64 << 10, kMaxUnsentToAll = 512 << 20;
constexpr size_t kMaxKept = 64 << 10;  // of an empty buffer
constexpr size_t kMaxStrangersFrame = 4 << 10;
constexpr int kSystemsBuffer = 64 << 10;  // for each direction; else the system hides megabytes

// Everybody may say at once as much as thousands of blocks, which games do when much TNT goes off, and then as much
// more as passes with time: plenty while the others can take it, else what a player does by hand.
class Allowance {
 public:
  void Spend(size_t bytes) { _spent += int64_t(bytes); }
  bool IsLeft(int64_t now, bool areOthersBehind) {
    constexpr int64_t kBytesAtOnce = 1 << 20, kBytesInMs = 256, kFewBytesInMs = 8;
    _spent = std::max<int64_t>(0, _spent - (now - _time) * (areOthersBehind ? kFewBytesInMs : kBytesInMs));
    _time = now;
    return _spent < kBytesAtOnce;
  }

 private:
  int64_t _spent = 0, _time = 0;
};

// Of this thread, so that nobody pays for a machine that stands still.
int64_t MicrosecondsOfWork() {
  timespec used{};
  clock_gettime(CLOCK_THREAD_CPUTIME_ID, &used);
  return int64_t{used.tv_sec} * 1'000'000 + used.tv_nsec / 1000;
}

class SocketVisitor final : public Visitor {
 public:
  // `unsentToAll` counts the bytes that wait for any visitor.
  SocketVisitor(tcp::socket socket, Lobby& lobby, size_t& unsentToAll)
      : _socket(std::move(socket)), _lobby(lobby), _unsentToAll(unsentToAll) {
    std::error_code ignored;  // the first read finds it too
    _socket.set_option(tcp::no_delay(true), ignored);
    _socket.set_option(tcp::socket::receive_buffer_size(kSystemsBuffer), ignored);
    _socket.set_option(tcp::socket::send_buffer_size(kSystemsBuffer), ignored);
    address = _socket.remote_endpoint(ignored).address().to_string();
  }

  ~SocketVisitor() override { _unsentToAll -= Unread(); }

  // Whoever causes more than the others can take has to wait.
  void Read() {
    const auto self = shared_from_this();
    try {
      do {
        if (_socket.is_open() && !_allowance.IsLeft(Time::ClockMilliseconds(), _lobby.AreOthersBehind(*this))) {
          _pause.expires_after(50ms);
          return _pause.async_wait([this, self](std::error_code) { Read(); });
        }
      } while (HearNext(self));
    } catch (const MalformedError&) {
      return _lobby.Dismiss(self);
    }
    if (player.id == 0 && _frames.Size() > kMaxStrangersFrame) return _lobby.Dismiss(self);
    _socket.async_read_some(asio::buffer(_bytes), [this, self](std::error_code error, size_t length) {
      if (error) return _lobby.Dismiss(self);
      _frames.Append(std::span(_bytes).first(length));
      Read();
    });
  }

  // The frames of one turn of the event loop leave in one write.
  void Write(std::span<const std::byte> frame) override {
    if (_isUnwritable) return;
    // The more waits for all, the less for each: many who do not read must not fill the memory either.
    const size_t most = player.id == 0 ? kMaxUnsentToStranger : kMaxUnsent;
    if (Unread() > std::min(most, kMaxUnsentToAll - std::min(_unsentToAll, kMaxUnsentToAll))) return Close();
    _unsentToAll += frame.size();
    _unsent.insert(_unsent.end(), frame.begin(), frame.end());
    if (std::exchange(_isWriting, true)) return;
    asio::post(_socket.get_executor(), [this, self = shared_from_this()] { Flush(); });
  }

  size_t Unread() const override { return _unsent.size() + _sending.size(); }

  // Ends the read, which tells the lobby.
  void Close() override {
    _isUnwritable = true;
    std::error_code ignored;
    _socket.close(ignored);
  }

 private:
  // False when no whole frame has come in.
  bool HearNext(const std::shared_ptr<Visitor>& self) {
    constexpr int64_t kLeastCost = 100, kCostOfMicrosecond = 8;  // for what it sets off
    const auto frame = _frames.Next();
    if (!frame) return false;
    const size_t length = frame->size();
    const int64_t start = MicrosecondsOfWork();
    _lobby.Hear(self, *frame, Time::ClockMilliseconds());
    const int64_t work = MicrosecondsOfWork() - start;
    _allowance.Spend(length + size_t(std::max(kLeastCost, kCostOfMicrosecond * work)));
    return true;
  }

  void Flush() {
    _unsentToAll -= _sending.size();
    _sending.clear();
    if (_sending.capacity() > kMaxKept) _sending.shrink_to_fit();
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
  size_t& _unsentToAll;
  Allowance _allowance;
  asio::steady_timer _pause{_socket.get_executor()};
  Bytes _bytes = Bytes(8192);
  FrameQueue _frames{Lobby::kMaxEventSize};
  Bytes _unsent, _sending;
  bool _isWriting = false, _isUnwritable = false;
};

}  // namespace

// In this order: the registry's last commit still posts to the loop.
struct RoomServer::State {
  size_t unsentToAll = 0;
  asio::io_context loop{1};
  tcp::acceptor acceptor;
  const int port = acceptor.local_endpoint().port();
  asio::steady_timer silenceTimer{loop}, acceptRetryTimer{loop};
  Registry registry;
  Lobby lobby{registry, [&loop = loop](std::function<void()> task) { asio::post(loop, std::move(task)); }};
  std::thread thread;

  State(const std::string& address, int port, const std::filesystem::path& database)
      : acceptor(Listen(loop, address, port)), registry(database) {}

  void Accept() {
    acceptor.async_accept([this](std::error_code error, tcp::socket socket) {
      if (error) {  // such as too many open files
        acceptRetryTimer.expires_after(100ms);
        return acceptRetryTimer.async_wait([this](std::error_code) { Accept(); });
      }
      Accept();
      const auto visitor = std::make_shared<SocketVisitor>(std::move(socket), lobby, unsentToAll);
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

RoomServer::RoomServer(const std::string& address, int port, const std::filesystem::path& database)
    : _state(std::make_unique<State>(address, port, database)) {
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
