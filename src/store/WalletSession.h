// The link between the wallet (Account) and its copy on the room server. StoreService has one.
//
// Saving: whenever the wallet raises PersistRequested, its text is sent if the player is logged in, and else dropped.
// Account::NoteSaved hears when the server has it.
// Comparing: Begin connects and logs in if need be, asks for the server's copy and hands it to
// Account::CompareWithServer, which takes it or sends its own. It ends with Account::PurchasesRestored, Failed or
// UpdateRequired. After PurchasesRestored the connection stays open.
//
// When the player signs in, wherever that is, the copy of the user counts from then on, and a connection that was
// logged in before is of no use. A comparison waits for a sign-in that is under way.
#pragma once

#include <chrono>
#include <string>
#include <vector>

#include "engine/scene/Component.h"

class Account;
class Multiplayer;

class WalletSession : public Component {
 public:
  WalletSession(Multiplayer& multiplayer, Account& account,
                std::chrono::milliseconds timeout = std::chrono::seconds(10))
      : _multiplayer(multiplayer), _account(account), _timeout(timeout) {}

  // Nothing happens while a comparison is under way.
  void Begin();
  // Gives the comparison up, without an event. A connection on which it has not logged in yet is closed.
  void End();
  bool IsConnected() const;

  Event<> Failed;                                 // no link, no login, or no answer in time
  Event<int, const std::string&> UpdateRequired;  // the server's code and words

  void OnCreated() override;
  void OnDestroyed() override { End(); }

 private:
  void OnAuthenticated(bool isSignedIn);
  bool SpeaksForPlayer() const;
  Routine FailAfterTimeout();
  void Connect();
  void OnVersionRefused(int code, const std::string& message);
  void LogIn();
  void AskForWallet();
  void Fail(int code, const std::string& message);

  Multiplayer& _multiplayer;
  Account& _account;
  const std::chrono::milliseconds _timeout;
  std::string _sent;  // the wallet that the server's next confirmation is for

  // Of the comparison under way.
  RoutineHandle _timer;
  std::vector<Subscription> _handlers;
  bool _isLoggingIn = false;  // on a connection of its own, which is of no use to anybody if that fails
};
