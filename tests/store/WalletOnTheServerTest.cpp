// Price list and wallet with the real server.
#include "core/settings/Globals.h"
#include "services/platform/SocialAuth.h"
#include "store/offers/FreeCoinsManager.h"
#include "support/RealServer.h"
#include "support/Shop.h"

namespace {

class WalletOnTheServer : public Shop {
 protected:
  static void Enter() {
    OptionsStorage::PlayerName.Set("Ann");
    Open();
    Compare();
  }
  // The server answers in order, so afterwards it has all that was sent before.
  static void Compare() {
    bool isUpdated = false;
    // Subscribed before the request, so that an answer given within the call is heard too.
    Subscription hearing = Store().MarketUpdated.Subscribe([&] { isUpdated = true; });
    Store().RestorePurchaseRoutine();
    ASSERT_TRUE(RunUntil([&] { return isUpdated; }));
  }

  void SignIn() {
    bool isSignedIn = false;
    Subscription hearing = SocialAuth::AuthenticateCompleted.Subscribe([&](bool success) { isSignedIn = success; });
    SocialAuth::Authenticate();
    // Authenticate starts the request and this answer ends it. A test that calls Authenticate
    // alone plays a phone that is still busy.
    phone.signIn->Answer({.isAuthenticated = true, .id = "Ada's id", .name = "Ada"});
    ASSERT_TRUE(RunUntil([&] { return isSignedIn; }));
  }
  // The end of the program signs him out.
  void BeginAnew() {
    phone.signIn->user = {};
    Restart();
  }
  static void Buy(int coins) {
    Wallet().AddCoins(coins);
    Wallet().AddPurchase("coins", true);
  }

  RealServer server{"all-ads"};
};

TEST_F(WalletOnTheServer, EverythingComesBackToAWipedDevice) {
  Enter();
  Wallet().SetCoins(2000);
  for (const char* id : {"Fox", "achiever", "compass", "remove_ads", "resurrections"}) Store().Purchase(id);
  Compare();

  Restart(Disk::Wiped);
  // The device has to be empty first, or the checks below could pass without the server.
  ASSERT_EQ(Wallet().Coins(), 0);
  ASSERT_TRUE(OptionsStorage::ShowAds());
  Enter();
  EXPECT_EQ(Wallet().Coins(), 850);
  EXPECT_EQ(Wallet().Resurrections(), 5);
  EXPECT_TRUE(Wallet().IsCompassUnlocked());
  EXPECT_FALSE(OptionsStorage::ShowAds());
  EXPECT_TRUE(Pack("achiever").IsUnlocked());
  EXPECT_TRUE(Pack("animal").Skins[2].IsUnlocked);
  EXPECT_FALSE(Pack("animal").IsUnlocked());
}

TEST_F(WalletOnTheServer, WhatWasBoughtWhileItWasClosedReplacesItsCopy) {
  Enter();
  Wallet().SetCoins(200);
  Store().Purchase("Fox");
  Compare();

  server.Stop();
  Restart();
  Enter();
  // The shipped list does not sell the removal of ads, so this item shows that the list stored
  // while the server ran is in use.
  EXPECT_TRUE(Store().IsRemoveAdsAvailable()) << "the list of the last time";
  Store().Purchase("compass");

  server.Start();
  Compare();
  // The first comparison brings the older copy, which the wallet answers with its own. The second
  // returns after the server has dealt with that answer, so the wipe can follow. The balance is
  // then 200 less 50 for Fox and 100 for the compass.
  Compare();
  Restart(Disk::Wiped);
  Enter();
  EXPECT_EQ(Wallet().Coins(), 50);
  EXPECT_TRUE(Wallet().IsCompassUnlocked());
}

// The device's own wallet has seen more operations, and its connection is open.
TEST_F(WalletOnTheServer, TheUsersCopyCountsWhereverHeSignsIn) {
  Enter();
  SignIn();
  Wallet().SetCoins(2000);
  Store().Purchase("compass");
  Compare();
  Compare();

  enum class Place { Menu, ComparingStore, Room };
  // The user's copy has 1900 coins from one purchase, the device's 350 from three, so a plain
  // comparison of versions would favour the device. The user signs in from the menu, while the
  // store is already comparing, or during a multiplayer game.
  for (Place place : {Place::Menu, Place::ComparingStore, Place::Room}) {
    SCOPED_TRACE(int(place));
    phone.signIn->user = {};
    Restart(Disk::Wiped);
    Enter();
    Wallet().SetCoins(500);
    for (int i = 0; i < 3; ++i) Store().Purchase("resurrections");
    Compare();
    Globals::IsGameMode = Globals::IsMultiplayerMode = place == Place::Room;
    int answers = 0;
    const Subscription hearing =
        Multiplayer::Instance().PurchasesLoaded.Subscribe([&](const std::string&) { ++answers; });
    if (place != Place::Menu) Store().RestorePurchaseRoutine();
    SignIn();
    ASSERT_TRUE(RunUntil([&] { return answers > 0 || place != Place::Room; }));  // there from the device's connection
    Compare();
    // During a game the answer arrives but the balance stays at 350. The user's wallet is taken at
    // the comparison after the game, and it replaces the device's wallet, so no revivals are left.
    EXPECT_EQ(Wallet().Coins(), place == Place::Room ? 350 : 1900);
    Globals::IsGameMode = Globals::IsMultiplayerMode = false;
    Compare();
    EXPECT_EQ(Wallet().Coins(), 1900);
    EXPECT_EQ(Wallet().Resurrections(), 0);
    EXPECT_TRUE(Wallet().IsCompassUnlocked());

    phone.signIn->user = {};
    Restart(Disk::Wiped);
    Enter();
    EXPECT_EQ(Wallet().Coins(), 350) << "the device's copy";
  }
}

TEST_F(WalletOnTheServer, WhoSignsInAndOutKeepsWhatHeBoughtOnEitherSide) {
  Enter();
  SignIn();
  Compare();
  Buy(500);
  Compare();
  BeginAnew();
  Enter();
  Buy(3000);
  Compare();
  SignIn();
  Buy(500);
  Compare();
  bool isSaved = false;
  // Waits for word that this last purchase is saved, since the program ends right after it. The
  // subscription comes first so as not to miss it.
  Subscription hearing = Multiplayer::Instance().PurchasesSaved.Subscribe([&] { isSaved = true; });
  Buy(500);
  ASSERT_TRUE(RunUntil([&] { return isSaved; }));
  // Three purchases of 500 made while signed in, and none of the 3000 bought signed out.
  EXPECT_EQ(Wallet().Coins(), 1500);
  BeginAnew();
  Enter();
  EXPECT_EQ(Wallet().Coins(), 3500);
}

// At each start he is signed in again, but the phone takes its time.
TEST_F(WalletOnTheServer, WhoComesBackFindsHisWalletAsHeLeftIt) {
  Enter();
  Buy(100);
  Compare();
  SignIn();
  Compare();
  Buy(3000);
  Compare();
  Compare();
  // With the server stopped, this purchase cannot reach it, so the copy there is older than what
  // the player left behind.
  server.Stop();
  Store().Purchase("compass");
  server.Start();
  const int left = Wallet().Coins();

  BeginAnew();
  Open();
  SocialAuth::Authenticate();
  Store().RestorePurchaseRoutine();  // the store is open already
  // That no connection is made can be shown only by giving it time, here a hundred frames of at
  // least a millisecond each.
  for (int i = 0; i < 100; ++i) {
    std::this_thread::sleep_for(std::chrono::milliseconds(1));
    Engine::RunFrame();
  }
  EXPECT_FALSE(Multiplayer::Instance().IsConnected()) << "It would ask for the device's wallet";
  SignIn();
  Compare();
  Compare();
  EXPECT_EQ(Wallet().Coins(), left);

  BeginAnew();
  Open();
  Multiplayer& session = Multiplayer::Instance();  // he is among the rooms already
  bool isLoggedIn = false;
  const Subscription admitted = session.LoginOk.Subscribe([&](int) { isLoggedIn = true; });
  // This connection is opened without a user, so the sign-in below has to change the wallet on a
  // connection already in use.
  session.Connect([&](bool) { session.Login("Ann", 0, "3.8.7", OptionsStorage::DeviceId()); });
  ASSERT_TRUE(RunUntil([&] { return isLoggedIn; }));
  SignIn();
  Buy(500);
  Compare();
  Compare();
  BeginAnew();
  Enter();
  EXPECT_EQ(Wallet().Coins(), 100) << "the device's";
}

TEST_F(WalletOnTheServer, AVisitToItsSitePays) {
  Enter();
  dynamic_cast<FreeCoinsItem&>(*Store().GetItem("community_kestrune")).GetFreeCoins("");
  EXPECT_THAT(phone.browser->opened, testing::ElementsAre(server.WebAddress() + "/site/"));
  // False means that the pause is over and the player is back from the browser. The 50 coins are
  // awaited from then on, not from the opening of the page.
  OptionsStorage::OnApplicationPause(false);
  EXPECT_TRUE(RunUntil([] { return Wallet().Coins() == 50; }));
}

}  // namespace
