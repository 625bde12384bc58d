// One TCP connection to the room server, from its first try to its end, with a thread that reads frames and one that
// writes them and pings. No operation waits for the network: the owner looks at State and takes what has arrived.
//
// The threads touch nothing but the connection, and keep it until they have ended. So closing waits for nobody, and a
// connection that is still draining cannot disturb the next one.
#pragma once

#include <atomic>
#include <condition_variable>
#include <memory>
#include <mutex>
#include <optional>
#include <string>

#include "engine/web/Tcp.h"
#include "net/wire/Frame.h"

class Connection : public std::enable_shared_from_this<Connection> {
 public:
  enum class State {
    Connecting,
    Open,
    // The ends:
    Unreachable,
    Broken,      // a read or a write failed, or the server closed
    Unanswered,  // a ping
    Garbled,     // a frame beyond all limits
    Closed,      // by the owner
  };

  // What pings need. The session writes it, the writing thread reads it.
  struct Heartbeat {
    std::atomic<int32_t> playerId = -1;
    std::atomic<bool> isUserActive = false;  // each ping sends and clears it
    std::atomic<int> checkPeriodMs = 1000;
  };

  static std::shared_ptr<Connection> Open(std::string host, int port, std::shared_ptr<Heartbeat> heartbeat);

  State GetState() const { return _state; }
  std::string Failure() const;  // why it ended, for the log

  void Send(std::span<const std::byte> frame);
  // Appends the frames that have arrived, all whole. Those from before an end are there once State tells of it.
  void TakeFrames(FrameQueue& frames);

  void StartPing();
  void StopPing();

  // Call one of these before releasing the connection, or its threads keep it open.
  void Close();
  void CloseWhenSent();  // within 3 s

 private:
  explicit Connection(std::shared_ptr<Heartbeat> heartbeat) : _heartbeat(std::move(heartbeat)) {}

  void Run(const std::string& host, int port);
  void ReadFrames();
  void WriteFrames();
  void CheckPing();
  void End(State state, const std::string& failure);

  const std::shared_ptr<Heartbeat> _heartbeat;
  std::atomic<State> _state = State::Connecting;

  mutable std::mutex _mutex;  // guards all below, and changes of the state
  std::condition_variable _changed;
  std::unique_ptr<TcpConnection> _socket;  // set once, before anybody reads or writes
  std::string _failure;
  Bytes _arrived, _unsent;
  bool _isWriting = false, _isPinging = false;
  int64_t _lastSendTime = 0, _lastArrivalTime = 0;
  std::optional<int64_t> _pingTime;  // while one is unanswered
};
