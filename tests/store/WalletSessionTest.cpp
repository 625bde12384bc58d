// The wallet's session, against a server in literal bytes that can misbehave.
#include "store/WalletSession.h"

#include "core/settings/Globals.h"
#include "engine/scene/SceneObject.h"
#include "support/Shop.h"

namespace {

using namespace std::chrono_literals;
using namespace std::string_literals;

// Four bytes, highest first. The upper two are zero, so it serves numbers up to 65,535: 300 gives
// 0, 0, 1, 44.
std::string Int32(size_t number) {
  return "\0\0"s + static_cast<char>(number >> 8) + static_cast<char>(number);
}
// The second field counts what follows the first eight bytes: 12 bytes of fixed fields and the
// payload. The 13 characters of "Please update" thus give 25.
std::string Frame(char type, int error, const std::string& payload) {
  return Int32(72) + Int32(12 + payload.size()) + type + static_cast<char>(error) + Int32(0) + "\0\0"s +
         Int32(payload.size()) + payload;
}

enum class Wallets { Sends, SendsNonsense, KeepsSilent, HangsUp };
struct Manner {
  int versionError = 0, loginError = 0;
  Wallets wallets = Wallets::Sends;
  bool isMute = false;
};

// Answers requests in Serve according to its manner. Making one points the game's setting for
// rooms at its port, so it has to stand before the game connects.
class Peer {
 public:
  explicit Peer(Manner manner) : _manner(manner) {
    OnlineSettings::Set(OnlineSettings::Rooms, "127.0.0.1:" + std::to_string(_server.Port()));
  }
  std::atomic<int> connections = 0, logins = 0;

 private:
  void Serve(TestServer::Client& client) {
    ++connections;
    // A request has a head of eight bytes, whose last two tell how long the rest is; the type is
    // the first byte of that rest. Fewer than eight bytes end the loop.
    for (std::string head; (head = client.Receive(8)).size() == 8;) {
      const char type = client.Receive(static_cast<uint8_t>(head[6]) * 256u + static_cast<uint8_t>(head[7]))[0];
      if (_manner.isMute) continue;
      if (type == 21) client.Send(Frame(22, _manner.versionError, "Please update"));
      if (type == 1) {
        ++logins;
        client.Send(Frame(2, _manner.loginError, _manner.loginError ? std::string(11, '\0') : Int32(7) + "\0\0\0"s));
      }
      // Version and login have been answered above, so `wallets` spoils nothing but the answer to
      // type 60.
      if (type != 60 || _manner.wallets == Wallets::KeepsSilent) continue;
      if (_manner.wallets == Wallets::HangsUp) return;
      const std::string wallet =
          "MarketOperationVersion: 3\nCoins: "s + (_manner.wallets == Wallets::Sends ? "40" : "x");
      // Dropping two of the four bytes leaves a length in two: 35 for the wallet with 40 coins.
      client.Send(Frame(61, 0, Int32(wallet.size()).substr(2) + wallet));
    }
  }

  const Manner _manner;
  // Declared last, so it is made after and destroyed before the manner and the counters that Serve
  // uses.
  TestServer _server{[this](TestServer::Client& client) { Serve(client); }};
};

class Session : public Shop {
 protected:
  // "updated", or the code and words of a required update.
  static std::string Restore() {
    std::string end;
    Store().RestorePurchaseRoutine();
    // The second call follows at once and must not open another connection; AlwaysEnds checks that
    // by the peer's count.
    Store().RestorePurchaseRoutine();
    Subscription updated = Store().MarketUpdated.Subscribe([&] { end = "updated"; });
    Subscription required = Store().UpdateAvailable.Subscribe(
        [&](int code, const std::string& words) { end = std::to_string(code) + " " + words; });
    EXPECT_TRUE(RunUntil([&] { return !end.empty(); }));
    return end;
  }
};

// Whatever the server does, one of the two events has to come. Of these rows only -2 asks for an
// update, in other words than the server's; the rest leave the store initialised, even where the
// connection is lost.
TEST_F(Session, AlwaysEnds) {
  const struct {
    Manner manner;
    const char* end;
    int coins;
    bool staysConnected;
  } cases[] = {
      {{}, "updated", 40, true},
      {{.versionError = -1}, "updated", 40, true},
      {{.versionError = -2}, "-2 To play online, please update the game.", 0, false},
      {{.versionError = -9}, "updated", 0, false},
      {{.loginError = -8}, "updated", 0, false},
      {{.wallets = Wallets::SendsNonsense}, "updated", 0, true},
      {{.wallets = Wallets::HangsUp}, "updated", 0, false},
  };
  for (const auto& each : cases) {
    SCOPED_TRACE(&each - cases);
    // Rows that expect 0 coins come after rows that leave 40, so each starts from an empty disk.
    Restart(Disk::Wiped);
    Peer peer(each.manner);
    Open();
    EXPECT_EQ(Restore(), each.end);
    EXPECT_EQ(Store().IsInitialized(), each.manner.versionError != -2);
    EXPECT_EQ(Wallet().Coins(), each.coins);
    EXPECT_EQ(Multiplayer::Instance().IsConnected(), each.staysConnected);
    EXPECT_EQ(peer.connections, 1);
    // A session that has ended must leave no handlers on the shared instance.
    EXPECT_FALSE(Multiplayer::Instance().CheckVersionOk.HasHandlers() || Multiplayer::Instance().LoginOk.HasHandlers());
  }
}

TEST_F(Session, UsesTheConnectionThatStands) {
  Peer peer({});
  Open();
  Restore();
  // Spoils the wallet, so that 40 coins can only come from a second answer, while the count of
  // logins shows that the connection was kept.
  Wallet().SetCoins(1);
  Wallet().SetMarketOperationVersion(0);
  Restore();
  EXPECT_EQ(Wallet().Coins(), 40);
  EXPECT_EQ(peer.logins, 1);
}

TEST_F(Session, LeavesARoomToReconnectByItself) {
  Peer peer({});
  Open();
  Globals::IsGameMode = Globals::IsMultiplayerMode = true;
  EXPECT_EQ(Restore(), "updated");
  // These are global and would reach into the tests that follow.
  Globals::IsGameMode = Globals::IsMultiplayerMode = false;
  EXPECT_EQ(peer.connections, 0);
}

TEST_F(Session, WithoutAServerTheOwnWalletCounts) {
  Open();
  Wallet().SetCoins(100);
  EXPECT_EQ(Restore(), "updated");
  Store().Purchase("compass");
  EXPECT_TRUE(Store().IsInitialized() && Wallet().IsCompassUnlocked());
}

TEST_F(Session, GivesUpOnASilentServer) {
  Peer peer({.wallets = Wallets::KeepsSilent});
  Multiplayer server;
  auto& session = SceneObject::Create("Session").Add<WalletSession>(server, Wallet(), 500ms / kPatienceOfTests);
  bool hasFailed = false;
  Subscription hearing = session.Failed.Subscribe([&] { hasFailed = true; });
  NetworkWorker::PingTimeoutMs = 600'000;  // so that nothing else ends it
  session.Begin();
  EXPECT_TRUE(RunUntil([&] { return hasFailed; }));
  NetworkWorker::PingTimeoutMs = 30'000;
  // The session was given the local server, so it is removed before that goes out of scope.
  session.Remove();
}

// The player has left the store for the rooms, and the menu waits on the same connection.
TEST_F(Session, TellsTheOthersWhenItGivesUpALogin) {
  Peer peer({.isMute = true});
  Multiplayer server;
  auto& session = SceneObject::Create("Session").Add<WalletSession>(server, Wallet(), 100ms / kPatienceOfTests);
  int failures = 0, losses = 0;
  Subscription hearing = session.Failed.Subscribe([&] { ++failures; });
  // Stands for the menu: giving up has to reach the others on this connection too, and just once.
  Subscription menu = server.ConnectionLost.Subscribe([&] { ++losses; });
  session.Begin();
  EXPECT_TRUE(RunUntil([&] { return failures > 0; }));
  EXPECT_EQ(failures, 1);
  EXPECT_EQ(losses, 1);
  EXPECT_FALSE(server.IsConnected());
  session.Remove();
}

}  // namespace
