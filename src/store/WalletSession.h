// Keeps the wallet in step with the room server. A session connects and logs in if need be, asks for the server's copy
// and hands it to the wallet, whose PurchasesRestored is its good end. The connection then stays, and carries the
// wallet whenever that asks for it.
#pragma once

#include <chrono>
#include <string>
#include <vector>

#include "engine/scene/Component.h"

class Account;
class Multiplayer;

class WalletSession : public Component {
 public:
  WalletSession(Multiplayer& server, Account& account, std::chrono::milliseconds patience = std::chrono::seconds(10))
      : _server(server), _account(account), _patience(patience) {}

  // Nothing happens while one is under way.
  void Begin();
  // Of the one under way, without an event. A connection on which it has not logged in yet is closed.
  void End();
  bool IsConnected() const;

  // The two other ends.
  Event<> Failed;                                 // no link, no login, or no answer in time
  Event<int, const std::string&> UpdateRequired;  // the server's code and words

  void OnCreated() override;
  void OnDestroyed() override { End(); }

 private:
  Routine Watch();
  void Connect();
  void OnVersionRefused(int code, const std::string& message);
  void LogIn();
  void AskForWallet();
  void Fail(int code, const std::string& message);

  Multiplayer& _server;
  Account& _account;
  const std::chrono::milliseconds _patience;

  // Of the session under way.
  RoutineHandle _watch;
  std::vector<Subscription> _handlers;
  bool _isLoggingIn = false;  // on a connection of its own, which is of no use to anybody if that fails
};
