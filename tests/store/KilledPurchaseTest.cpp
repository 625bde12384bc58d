// Whenever the program ends, each purchase pays once. A test notes what disk, till and server hold at each moment of
// what it does; then a new run begins at each of these.
#include "support/Shop.h"

namespace {

class KilledPurchase : public Shop {
 protected:
  static constexpr const char* kCoins = "com.tarnwick.game.coins";

  void SetUp() override { Begin(); }

  void Begin() {
    _sending = Wallet().PersistRequested.Subscribe([this](const std::string& wallet) {
      Note();
      if (hasServer) server = wallet;
      Note();
    });
    OpenWith(Entry("coins", "COINS", "purchased_amount: 500\nconsumable: 0") +
             Entry("resurrections", "RESURRECTIONS", "price: 50\npurchased_amount: 5\nconsumable: 0") +
             Entry("animal", "SKIN_PACK") + Entry("Fox", "SKIN", "price: 100") + Entry("Owl", "SKIN", "price: 100"));
    phone.billing->priceTexts[kCoins] = "1 €";
    phone.billing->EndStart(true);
    Engine::RunFrame();
  }

  void PayForCoins() {
    Store().Purchase("coins");
    phone.billing->EndPurchase(IBilling::Outcome::Bought);
    BeginNoting();
    Engine::RunFrame();
  }
  void Compare() {
    if (hasServer) Wallet().CompareWithServer(server);
  }
  void BeginNoting() {
    _moments.clear();
    Note();
  }
  void Note() {
    const bool isThere = std::filesystem::exists(folder / "preferences.txt");
    _moments.push_back(
        {isThere ? Folders::ReadFile(folder / "preferences.txt") : Bytes(), phone.billing->receipts, server});
  }

  // What the player has once a run that begins at that moment has met the server, for all moments.
  std::vector<std::string> Outcomes() {
    Note();
    std::vector<std::string> outcomes;
    for (const Moment& moment : std::exchange(_moments, {})) {
      _sending.End();
      Folders::ReplaceFile(folder / "preferences.txt", moment.preferences);
      Preferences::Load();
      phone.billing->receipts = moment.receipts;
      server = moment.server;
      Restart();
      Begin();
      Compare();
      Compare();
      EXPECT_EQ(phone.billing->receipts.size(), 0);
      EXPECT_TRUE(server.empty() || !hasServer || server == Wallet().EncodePurchases()) << server;
      outcomes.push_back(fmt::format("{} coins, {} resurrections, {}", Wallet().Coins(), Wallet().Resurrections(),
                                     OptionsStorage::Purchases()));
    }
    return outcomes;
  }

  bool hasServer = true;
  std::string server;

 private:
  struct Moment {
    Bytes preferences;
    std::vector<IBilling::Receipt> receipts;
    std::string server;
  };
  std::vector<Moment> _moments;
  Subscription _sending;
};

TEST_F(KilledPurchase, CoinsAreGivenOnceForEachReceipt) {
  for (bool isOnline : {true, false}) {
    SCOPED_TRACE(isOnline);
    hasServer = isOnline;
    Restart(Disk::Wiped);
    Begin();
    Compare();
    PayForCoins();
    EXPECT_THAT(Outcomes(), testing::Each("500 coins, 0 resurrections, "));

    phone.billing->Pay(kCoins);  // two at once, as after a run that never came to deliver them
    phone.billing->Pay(kCoins);
    BeginNoting();
    Store().InitBillerInternal();
    phone.billing->EndStart(true);
    Engine::RunFrame();
    EXPECT_THAT(Outcomes(), testing::Each("1500 coins, 0 resurrections, "));
  }
}

// On a device that has lost its preferences and buys before it meets the server, more often or less than it had before.
TEST_F(KilledPurchase, AWalletThatBeganAnewIsAddedToTheServersOnce) {
  for (int before : {1, 9}) {
    SCOPED_TRACE(before);
    server = "";
    Restart(Disk::Wiped);
    Begin();
    Compare();
    for (int i = 0; i < before; ++i) PayForCoins();
    Store().Purchase("Fox");
    const std::string kept = server;

    Restart(Disk::Wiped);
    Begin();
    for (int i = 0; i < 3; ++i) PayForCoins();
    for (const char* id : {"Owl", "Fox", "resurrections"}) Store().Purchase(id);
    EXPECT_EQ(server, kept) << "it is not sent";
    Wallet().CompareWithServer("Coins: many");
    BeginNoting();
    Compare();
    EXPECT_TRUE(Pack("animal").Skins[2].IsUnlocked);
    EXPECT_THAT(Outcomes(), testing::Each(fmt::format("{} coins, 5 resurrections, Fox&Owl", before * 500 + 1150)));
  }
}

}  // namespace
