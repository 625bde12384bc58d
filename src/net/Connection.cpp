#include "net/Connection.h"

#include <array>
#include <thread>

#include "core/settings/Constants.h"
#include "engine/Patience.h"
#include "engine/Time.h"
#include "net/NetworkWorker.h"

namespace {

using std::chrono::milliseconds;

constexpr size_t kReadSize = 8096;
constexpr size_t kMaxArrived = 4 << 20;  // beyond it the server has to wait for the game
constexpr milliseconds kDrainTime{3000};

bool IsPingResponse(std::span<const std::byte> frame) {
  return frame.size() > kFrameHeaderSize && GameEvent(frame[kFrameHeaderSize]) == GameEvent::S_PING_RESP;
}

}  // namespace

std::shared_ptr<Connection> Connection::Open(std::string host, int port, std::shared_ptr<Heartbeat> heartbeat) {
  std::shared_ptr<Connection> connection(new Connection(std::move(heartbeat)));
  connection->_unsent.reserve(Constants::MaxEventSize);
  std::thread([connection, host = std::move(host), port] { connection->Run(host, port); }).detach();
  return connection;
}

std::string Connection::Failure() const {
  std::lock_guard lock(_mutex);
  return _failure;
}

void Connection::Send(std::span<const std::byte> frame) {
  std::lock_guard lock(_mutex);
  if (_state != State::Open) return;
  _unsent.insert(_unsent.end(), frame.begin(), frame.end());
  _lastSendTime = Time::ClockMilliseconds();
  _changed.notify_all();
}

void Connection::TakeFrames(FrameQueue& frames) {
  std::lock_guard lock(_mutex);
  if (_arrived.size() >= kMaxArrived) _changed.notify_all();
  frames.Append(_arrived);
  _arrived.clear();
}

void Connection::StartPing() {
  std::lock_guard lock(_mutex);
  _isPinging = true;
  _lastSendTime = _lastArrivalTime = Time::ClockMilliseconds();
  _pingTime.reset();
}

void Connection::StopPing() {
  std::lock_guard lock(_mutex);
  _isPinging = false;
}

void Connection::Close() {
  std::lock_guard lock(_mutex);
  End(State::Closed, "");
}

void Connection::CloseWhenSent() {
  StopPing();
  std::thread([this, keep = shared_from_this()] {
    std::unique_lock lock(_mutex);
    _changed.wait_for(lock, Patience::Stretch(kDrainTime),
                      [this] { return _state != State::Open || (_unsent.empty() && !_isWriting); });
    End(State::Closed, "");
  }).detach();
}

// ---- The threads ----

void Connection::Run(const std::string& host, int port) {
  try {
    auto socket = std::make_unique<TcpConnection>(host, port);
    std::lock_guard lock(_mutex);
    if (_state != State::Connecting) return;
    _socket = std::move(socket);
    _state = State::Open;
  } catch (const std::exception& error) {
    std::lock_guard lock(_mutex);
    End(State::Unreachable, dynamic_cast<const TimeoutError*>(&error) ? "Timeout!!!" : error.what());
    return;
  }

  const auto untilItEnds = [this](void (Connection::*work)()) {
    try {
      (this->*work)();
    } catch (const std::exception& error) {
      std::lock_guard lock(_mutex);
      End(dynamic_cast<const MalformedError*>(&error) ? State::Garbled : State::Broken, error.what());
    }
  };
  std::thread writer(untilItEnds, &Connection::WriteFrames);
  untilItEnds(&Connection::ReadFrames);
  writer.join();
}

void Connection::ReadFrames() {
  std::array<std::byte, kReadSize> bytes;
  FrameQueue frames;
  while (const size_t length = _socket->Read(bytes)) {
    frames.Append(std::span(bytes).first(length));
    std::unique_lock lock(_mutex);
    _changed.wait(lock, [this] { return _arrived.size() < kMaxArrived || _state != State::Open; });
    if (_state != State::Open) return;
    _lastArrivalTime = Time::ClockMilliseconds();
    while (const auto frame = frames.Next()) {
      if (IsPingResponse(*frame)) _pingTime.reset();
      _arrived.insert(_arrived.end(), frame->begin(), frame->end());
    }
  }
  throw IoError("The server has closed the connection");
}

void Connection::WriteFrames() {
  Bytes frames;
  frames.reserve(Constants::MaxEventSize);
  std::unique_lock lock(_mutex);
  while (_state == State::Open) {
    if (_isPinging) CheckPing();
    if (_unsent.empty()) {
      _changed.wait_for(lock, milliseconds(_heartbeat->checkPeriodMs));
      continue;
    }
    frames.swap(_unsent);
    _isWriting = true;
    lock.unlock();
    _socket->Write(frames);
    frames.clear();
    lock.lock();
    _isWriting = false;
    _changed.notify_all();
  }
}

// ---- Under the lock ----

void Connection::CheckPing() {
  const int64_t now = Time::ClockMilliseconds();
  const int64_t patience = Patience::Stretch<int64_t>(NetworkWorker::ConnectTimeoutMs);
  if (_pingTime) {
    if (now - *_pingTime > patience) End(State::Unanswered, "The server does not answer");
    return;
  }
  if (now - std::min(_lastSendTime, _lastArrivalTime) <= NetworkWorker::PingTimeoutMs) return;

  const int32_t playerId = _heartbeat->playerId;
  if (playerId == -1) {  // no ping before the login: the last request has to be answered in time instead
    if (now - _lastSendTime > patience) End(State::Unanswered, "The server does not answer");
    return;
  }
  AppendFrame(_unsent, {GameEvent::C_PING_REQ, playerId}, _heartbeat->isUserActive.exchange(false));
  _pingTime = _lastSendTime = now;
}

// Only the first call counts.
void Connection::End(State state, const std::string& failure) {
  if (_state != State::Connecting && _state != State::Open) return;
  _failure = failure;
  _state = state;
  if (_socket) _socket->Close();
  _changed.notify_all();
}
