// Keeps a session connected to the room server: it connects, hands what arrives to the session ten times a second,
// notices a loss and, while a room is played, connects again. Multiplayer has one; the game needs only the two
// time-outs.
//
// Main thread only. While there is something to do it has Completions call its Step once a frame, so it
// needs no scene. Times are those of the machine's monotonic clock.
#pragma once

#include <atomic>
#include <functional>
#include <map>
#include <memory>
#include <optional>
#include <string>
#include <vector>

#include "net/Connection.h"
#include "net/wire/Records.h"

class NetworkWorker {
 public:
  // A ping is due when nothing was sent, or nothing has arrived, for PingTimeoutMs; the connection is lost when it, or
  // a request on the way back into a room, stays unanswered for ConnectTimeoutMs. The menu sets both to 5000, a room to
  // 30000.
  static inline std::atomic<int> PingTimeoutMs = 30000, ConnectTimeoutMs = 40000;

  // Only tests change these.
  struct Periods {
    int handOverMs = 100;  // between two batches of events
    int pingCheckMs = 1000;
    int reconnectMs = 3000;
    int maxIdleMs = 120000;  // a player who did nothing for so long is not brought back
  };

  class Client {
   public:
    virtual void OnReceived(const ClientGameEvent& event) = 0;
    virtual void WorkerOnConnectFailed() = 0;
    virtual void WorkerOnConnectionLost() = 0;  // given up; once for each Connect
    virtual void WorkerOnReconnected() = 0;
    virtual bool IsPlayingInRoom() const = 0;

   protected:
    ~Client() = default;
  };

  NetworkWorker(Client& client, Periods periods);
  ~NetworkWorker();

  // Replaces the connection, or joins the attempt that is under way.
  void Connect(const std::string& host, int port, std::function<void(bool isConnected)> done);
  bool IsConnected() const { return _isConnected; }
  void Disconnect();      // what was sent still leaves
  void HardDisconnect();  // at once

  // Without a connection the frame is dropped; unless one is being made, that counts as a loss.
  void Send(GameEvent type, std::span<const std::byte> frame);

  void StartPing();
  void StopPing();
  Connection::Heartbeat& Heartbeat() const { return *_heartbeat; }

  bool ProcessEvents() const { return _processEvents; }
  void SetProcessEvents(bool isOn);

  // The session has made a request on the way back into its room. A server may answer pings and nothing else.
  void AwaitAnswer();
  // The player is in the room again: the count of attempts to reconnect begins anew.
  void OnRejoined();

 private:
  void Open();
  void ResetConnection();

  void StartStepping();
  void Step();
  void OnConnected();
  void OnConnectFailed();

  void TakeArrived();
  bool Filter(const ClientGameEvent& event);
  void HandOver();

  void OnConnectionLost();
  bool CanReconnect() const;

  Client& _client;
  const Periods _periods;
  const std::shared_ptr<Connection::Heartbeat> _heartbeat = std::make_shared<Connection::Heartbeat>();

  std::string _host;
  int _port = 0;
  std::shared_ptr<Connection> _connection;
  std::vector<std::function<void(bool)>> _waiting;  // the callbacks of Connect, until the attempt ends
  bool _isConnected = false;
  bool _isWanted = false;  // from Connect until a disconnect or the notice of the loss

  bool _canReconnect = false;  // the connection broke, and no new one is open yet
  bool _isLossDue = false;     // the next Step tells the client
  int _connectionCount = 0;
  std::optional<int64_t> _reconnectTime, _requestTime, _lastUsefulEvSendTime;

  bool _processEvents = true;
  FrameQueue _arrived, _incoming;
  Bytes _spareFrame;
  std::map<int32_t, PlayerInfo> _playerInfos;  // gathered while events are off
  int64_t _handOverTime = 0;

  struct Stepper;
  Stepper* _stepper = nullptr;
};
