#include "net/NetworkWorker.h"

#include <fmt/format.h>

#include "core/log/SLogger.h"
#include "core/settings/Constants.h"
#include "engine/Completions.h"
#include "engine/Patience.h"
#include "engine/Time.h"

using enum GameEvent;
using State = Connection::State;

namespace {

constexpr size_t kMaxHeldBack = 4 << 20;  // bytes
constexpr size_t kMaxPlayers = 1000;

void LogArrival(GameEvent type) {
  if (type == S_PLAYER_MOVE || type == S_PLAYER_ACTION) return;
  SLogger::Log(LogComponents::Network, [type] {
    return type == S_PING_RESP ? "Ping response" : fmt::format("Event received: {}", NameOf(type));
  });
}

}  // namespace

// Calls Step once a frame by posting itself to Completions, and deletes itself there: the worker may be destroyed while
// it waits. It is a plain pointer because a std::function holds no more without allocating.
struct NetworkWorker::Stepper {
  NetworkWorker* worker;

  void Post() {
    Completions::Post([this] {
      if (worker) RunGuarded([this] { worker->Step(); });
      if (worker && (worker->_connection || worker->_reconnectTime || worker->_isLossDue)) return Post();
      if (worker) worker->_stepper = nullptr;
      delete this;
    });
  }
};

NetworkWorker::NetworkWorker(Client& client, Periods periods) : _client(client), _periods(periods) {
  _heartbeat->checkPeriodMs = periods.pingCheckMs;
}

NetworkWorker::~NetworkWorker() {
  HardDisconnect();
  if (_stepper) _stepper->worker = nullptr;
}

// ---- Connecting and disconnecting ----

void NetworkWorker::Connect(const std::string& host, int port, std::function<void(bool)> done) {
  if (done) _waiting.push_back(std::move(done));
  _isWanted = true;
  _isLossDue = false;
  if (_connection && !_isConnected) return;
  _host = host;
  _port = port;
  Open();
}

void NetworkWorker::Open() {
  SLogger::Log(LogComponents::Network, "Begin connect");
  if (_connection) _connection->Close();
  _connection = Connection::Open(_host, _port, _heartbeat);
  _isConnected = false;
  _reconnectTime.reset();
  _requestTime.reset();
  _incoming.Clear();
  _playerInfos.clear();
  StartStepping();
}

void NetworkWorker::Disconnect() {
  if (_connection) _connection->CloseWhenSent();
  ResetConnection();
}

void NetworkWorker::HardDisconnect() {
  if (_connection) _connection->Close();
  ResetConnection();
}

void NetworkWorker::ResetConnection() {
  _connection.reset();
  _isConnected = _isWanted = _canReconnect = _isLossDue = false;
  _connectionCount = 0;
  _reconnectTime.reset();
  _requestTime.reset();
  _incoming.Clear();
  _playerInfos.clear();
  _waiting.clear();
}

// ---- Sending ----

void NetworkWorker::Send(GameEvent type, std::span<const std::byte> frame) {
  if (!_connection && !_reconnectTime) OnConnectionLost();
  if (ShowsThatPlayerIsThere(type)) _lastUsefulEvSendTime = Time::ClockMilliseconds();
  if (_isConnected) _connection->Send(frame);
}

void NetworkWorker::StartPing() {
  if (_isConnected) _connection->StartPing();
}

void NetworkWorker::StopPing() {
  if (_isConnected) _connection->StopPing();
}

// ---- Each frame ----

void NetworkWorker::StartStepping() {
  if (_stepper) return;
  _stepper = new Stepper{this};
  _stepper->Post();
}

void NetworkWorker::Step() {
  if (_isLossDue) {
    ResetConnection();
    return _client.WorkerOnConnectionLost();
  }
  const int64_t now = Time::ClockMilliseconds();
  if (_reconnectTime && !_client.IsPlayingInRoom()) return ResetConnection();  // the player has left meanwhile
  // While events are off, the answers that lead back into the room would be dropped.
  if (_reconnectTime && now >= *_reconnectTime && _processEvents) Open();
  if (!_connection) return;

  const std::shared_ptr<Connection> connection = _connection;
  const State state = connection->GetState();
  if (state == State::Connecting) return;
  if (state == State::Unreachable) return OnConnectFailed();
  if (!_isConnected) return OnConnected();
  if (state == State::Open && now < _handOverTime) return;

  TakeArrived();
  if (_incoming.Size() > 0) _handOverTime = now + _periods.handOverMs;
  HandOver();  // also what arrived before the server closed
  if (_requestTime && now - *_requestTime > Patience::Stretch<int64_t>(ConnectTimeoutMs)) {
    SLogger::LogError(LogComponents::Network, "The server does not answer");
    HardDisconnect();
    return _client.WorkerOnConnectionLost();
  }
  if (state == State::Open || _connection != connection) return;

  SLogger::LogError(LogComponents::Network, connection->Failure());
  _connection.reset();
  _isConnected = false;
  _canReconnect = state == State::Broken;
  OnConnectionLost();
}

void NetworkWorker::OnConnected() {
  _isConnected = true;
  StartPing();
  if (std::exchange(_canReconnect, false) && _client.IsPlayingInRoom()) _client.WorkerOnReconnected();
  for (const auto& done : std::exchange(_waiting, {})) RunGuarded([&] { done(true); });
}

// After a failure to reconnect the next attempt waits for the next Send.
void NetworkWorker::OnConnectFailed() {
  SLogger::LogError(LogComponents::Network, "Failed to connect server. " + _connection->Failure());
  _connection.reset();
  auto waiting = std::exchange(_waiting, {});  // the client may disconnect, or try again
  _client.WorkerOnConnectFailed();
  for (const auto& done : waiting) RunGuarded([&] { done(false); });
}

// ---- Receiving ----

void NetworkWorker::SetProcessEvents(bool isOn) {
  TakeArrived();  // what has arrived is filtered by the old value
  _processEvents = isOn;
  if (!isOn) return;

  if (!_playerInfos.empty()) {
    Bytes players;
    for (const auto& entry : std::exchange(_playerInfos, {})) BEBinaryWriter(players).Put(entry.second);
    _client.OnReceived({{S_PLAYERS_INFO}, players});
  }
  HandOver();
}

void NetworkWorker::TakeArrived() {
  if (!_isConnected) return;
  _connection->TakeFrames(_arrived);
  while (const auto frame = _arrived.Next()) {
    if (frame->size() == kFrameHeaderSize) {
      SLogger::LogWarning(LogComponents::Network, "Zero size event!");
      continue;
    }
    try {
      if (Filter(EventParser::Parse(*frame))) _incoming.Append(*frame);
    } catch (const MalformedError& error) {
      SLogger::LogError(LogComponents::Network, error.what());
    }
  }
}

// Whether the client gets the event. While events are off, only who is in the room is worth keeping: the server tells
// the rest when the player's world is loaded.
bool NetworkWorker::Filter(const ClientGameEvent& event) {
  if (!IsReadByGame(event.type)) {
    SLogger::LogWarning(LogComponents::Network, fmt::format("UNPARSED EVENT: {}", int(event.type)));
    return false;
  }
  LogArrival(event.type);
  if (_processEvents) return true;

  BEBinaryParser payload(event.data);
  if (event.type == S_PLAYERS_INFO) {
    for (const PlayerInfo& player : payload.Read<std::vector<PlayerInfo>>()) {
      if (_playerInfos.size() < kMaxPlayers) _playerInfos[player.id] = player;
    }
  }
  if (event.type == S_PLAYER_DISCONNECTED) _playerInfos.erase(payload.Read<int32_t>());
  return (event.type == S_PLAYER_DISCONNECTED || event.type == SB_PLAYER_JOINED_ROOM) &&
         _incoming.Size() < kMaxHeldBack;
}

// A batch that has begun goes on when a handler switches events off. Each frame is copied, since a handler may also
// disconnect, or begin a batch of its own.
void NetworkWorker::HandOver() {
  if (!_processEvents) return;
  Bytes frame = std::move(_spareFrame);
  while (const auto next = _incoming.Next()) {
    frame.assign(next->begin(), next->end());
    RunGuarded([&] { _client.OnReceived(EventParser::Parse(frame)); });
  }
  _spareFrame = std::move(frame);
}

// ---- Losing the connection ----

void NetworkWorker::AwaitAnswer() {
  _requestTime = Time::ClockMilliseconds();
}

void NetworkWorker::OnRejoined() {
  _connectionCount = 0;
  _requestTime.reset();
}

void NetworkWorker::OnConnectionLost() {
  if (!_isWanted || _isLossDue) return;
  SLogger::Log(LogComponents::Network, _canReconnect ? "OnConnectionLost True" : "OnConnectionLost False");
  if (CanReconnect()) {
    SLogger::Log(LogComponents::Network, fmt::format("Reconnect: {}", ++_connectionCount));
    _reconnectTime = Time::ClockMilliseconds() + _periods.reconnectMs;
  } else {
    _isLossDue = true;  // not in the middle of somebody's request
  }
  StartStepping();
}

bool NetworkWorker::CanReconnect() const {
  const bool hasActed = _lastUsefulEvSendTime &&
                        Time::ClockMilliseconds() - *_lastUsefulEvSendTime < Patience::Stretch(_periods.maxIdleMs);
  return _canReconnect && hasActed && _connectionCount <= Constants::ReconnectTryCount && _client.IsPlayingInRoom();
}
