// Buying, and what the wallet makes of it.
#include <climits>

#include "services/ads/AdsManager.h"
#include "store/offers/FreeCoinsManager.h"
#include "support/Shop.h"
#include "world/items/ItemStack.h"

namespace {

using testing::ElementsAre;
using testing::Pair;
using enum StoreService::FailedReason;

// Starts with a wallet that has had its answer from the server, and records in order what was
// sold, what was refused and by how much the coins fell short, and which wallet texts were to be
// sent. After a restart, a test has to call Hear or SetUp again to go on recording.
class Buying : public Shop {
 protected:
  void SetUp() override {
    // This comes before Hear, so that anything the wallet sends in answer is not counted in sent.
    Wallet().CompareWithServer("");  // which has none yet
    Hear();
  }
  void Hear() {
    _heard[0] = Store().PurchaseSucceeded.Subscribe([this](const StoreItem& item) { bought.push_back(item.Id); });
    _heard[1] =
        Store().PurchaseFailed.Subscribe([this](auto reason, float missing) { failed.emplace_back(reason, missing); });
    _heard[2] = Wallet().PersistRequested.Subscribe([this](const std::string& text) { sent.push_back(text); });
  }

  std::vector<std::string> bought, sent;
  std::vector<std::pair<StoreService::FailedReason, float>> failed;

 private:
  // Declared last and so destroyed first, before the vectors its handlers write to.
  Subscription _heard[3];
};

TEST_F(Buying, WhatWasBoughtIsThereAtTheNextStart) {
  Open();
  // The exact sum of the purchases, so that nothing is left: 50 for the skin, 400 for the pack,
  // 100 for the compass and twice 50 for the revivals.
  Wallet().SetCoins(650);
  for (const char* id : {"Ice Lady", "halloween", "compass", "resurrections", "resurrections"}) Store().Purchase(id);
  EXPECT_THAT(failed, testing::IsEmpty());
  EXPECT_TRUE(Pack("halloween").IsUnlocked());
  EXPECT_THAT(
      phone.analytics->events.at(0),
      Pair("Shop", testing::UnorderedElementsAre(Pair("Purchase_Item", "SKIN_Ice_Lady"), Pair("Type", "Skin"))));

  Restart();
  EXPECT_EQ(Wallet().Coins(), 0);
  EXPECT_EQ(Wallet().Resurrections(), 10);
  EXPECT_TRUE(Wallet().IsCompassUnlocked());
  // A pack is not recorded under its own id, and a consumable leaves no id at all. That the pack
  // is unlocked again after the next Open has to follow from its skins.
  EXPECT_FALSE(Wallet().IsItemAlreadyBought("halloween") || Wallet().IsItemAlreadyBought("resurrections"));
  Open();
  EXPECT_TRUE(Pack("halloween").IsUnlocked());
  EXPECT_TRUE(Pack("cartoon").Skins[3].IsUnlocked);
  EXPECT_FALSE(Pack("cartoon").IsUnlocked());
}

TEST_F(Buying, APriceIsComparedWithItsFractionAndPaidWithout) {
  OpenWith(Entry("a", "SKIN", "price: 12.7") + Entry("b", "SKIN", "price: 50.5"));
  Wallet().SetCoins(12);
  Store().Purchase("a");
  Wallet().SetCoins(20);
  Store().Purchase("b");
  Store().Purchase("unknown");
  // As a float, 12.7 less 12 is not exactly 0.7, hence the tolerance; 30.5 has an exact value.
  EXPECT_THAT(failed, ElementsAre(Pair(NotEnoughMoney, testing::FloatNear(0.7f, 1e-4f)), Pair(NotEnoughMoney, 30.5f),
                                  Pair(MarketFailed, 0)));
  EXPECT_EQ(Wallet().MarketOperationVersion(), 0);

  // The 20 coins cover 12.7, then 12 are paid and 8 remain.
  Store().Purchase("a");
  EXPECT_THAT(bought, ElementsAre("a"));
  EXPECT_EQ(Wallet().Coins(), 8);
}

TEST_F(Buying, TheServerGetsTheWalletAsItIsAfterwards) {
  Open();
  Wallet().SetCoins(60);
  Store().Purchase("resurrections");
  EXPECT_THAT(sent, ElementsAre("{\nCoins: 10,\nMarketOperationVersion: 1,\nResurrections: 5,\nPurchaseId: ,\n}"));

  // Five revivals were bought, so the last two calls are refused. Each success raises the version
  // by one, from 1 to 6, and a refusal leaves it.
  for (int i = 0; i < 7; ++i) EXPECT_EQ(Wallet().ResurrectPlayer(), i < 5);
  EXPECT_EQ(Wallet().MarketOperationVersion(), 6);
}

TEST_F(Buying, TheServerNeverGetsAPartOfAPack) {
  Open();
  Wallet().SetCoins(400);
  Store().Purchase("halloween");
  ASSERT_TRUE(Pack("halloween").IsUnlocked());
  // Each also holds for an empty list, so without this line a purchase that sends nothing would
  // pass.
  ASSERT_FALSE(sent.empty());
  EXPECT_THAT(sent, testing::Each(Wallet().EncodePurchases()));
}

TEST_F(Buying, WhatWasPaidOrEarnedOutlivesACrashInTheSameFrame) {
  OpenWith(Entry("compass", "COMPASS") + Entry("youtube", "FREE_COINS", "purchased_amount: 50"));
  // No frame runs between the purchase and the crash, so a write put off until later in the frame
  // would be lost here.
  const auto crash = [&] {
    Preferences::Load();  // forgets what is not on the disk
    Restart();
    Open();
  };
  Store().Purchase("compass");
  crash();
  EXPECT_TRUE(Wallet().IsCompassUnlocked());

  FreeCoinsManager::Instance().Purchase(dynamic_cast<FreeCoinsItem&>(*Store().GetItem("youtube")));
  crash();
  EXPECT_EQ(Wallet().Coins(), 50);
}

TEST_F(Buying, WhatCameBackUnderAnotherPriceListTakesEffectOnceItIsListed) {
  OpenWith(Entry("Fox", "SKIN"));
  // The list in force has no item for either id. The wallet has to keep them all the same, so that
  // they can take effect after the restart, when a list names them.
  Wallet().DecodePurchases("MarketOperationVersion: 2\nPurchaseId: compass\nPurchaseId: remove_ads");
  Restart();
  OpenWith(Entry("compass", "COMPASS") + Entry("remove_ads", "REMOVE_ADS"));
  EXPECT_TRUE(Wallet().IsCompassUnlocked());
  EXPECT_FALSE(OptionsStorage::ShowAds() || AdsManager::ShowAds());
  EXPECT_THAT(phone.analytics->events, testing::IsEmpty());
}

TEST_F(Buying, ResourcesComeInStacksAndArePaidOnceTheWorldHasThem) {
  OpenWith(Entry("diamond_and_gold", "RESOURCES", "price: 20\npurchased_amount: 100\nconsumable: 0") +
           Entry("GOLD", "RESOURCES", "purchased_amount: 5"));
  Wallet().SetCoins(50);
  Store().Purchase("diamond_and_gold");  // no world is open
  std::vector<std::pair<int, int>> stacks;
  for (bool isSaved : {false, true}) {
    Wallet().TakeResources = [&](const std::vector<ItemStack>& pack) {
      EXPECT_EQ(Wallet().Coins(), 50);
      stacks.clear();
      for (const ItemStack& stack : pack) stacks.emplace_back(stack.ItemId(), stack.StackSize());
      return isSaved;
    };
    // In the second round these lines show that the first, in which the world did not save the
    // pack, left no sale, no text for the server and no event.
    EXPECT_THAT(bought, testing::IsEmpty());
    EXPECT_THAT(sent, testing::IsEmpty());
    EXPECT_THAT(phone.analytics->events, testing::IsEmpty());
    Store().Purchase("diamond_and_gold");
    EXPECT_THAT(stacks, ElementsAre(Pair(108, 64), Pair(108, 36)));
  }
  EXPECT_THAT(failed, ElementsAre(Pair(MarketFailed, 0), Pair(MarketFailed, 0)));
  EXPECT_THAT(sent, ElementsAre(testing::HasSubstr("Coins: 30,\nMarketOperationVersion: 1,")));

  stacks.clear();
  Store().Purchase("GOLD");
  EXPECT_THAT(stacks, testing::IsEmpty());
}

TEST_F(Buying, OnlyWhatTheTillConfirmsGivesCoins) {
  Open();
  phone.billing->priceTexts["com.tarnwick.game.coins2"] = "4,99 €";
  for (bool isReady : {false, true}) {
    Store().InitBillerInternal();
    phone.billing->EndStart(isReady);
    Engine::RunFrame();
    EXPECT_EQ(Store().Initialised(), isReady);
  }
  EXPECT_EQ(phone.billing->products.size(), 3);
  EXPECT_EQ(Store().GetItem("coins2")->PriceString, "4,99 €");
  EXPECT_EQ(Store().GetItem("coins2")->DiscountPercent, 20);
  EXPECT_FALSE(Store().GetItem("coins1")->IsAvailableToPurchase);

  using enum IBilling::Outcome;
  for (IBilling::Outcome outcome : {Cancelled, Failed, Bought}) {
    Store().Purchase("coins2");
    phone.billing->EndPurchase(outcome);
    Engine::RunFrame();
    EXPECT_EQ(Wallet().Coins(), outcome == Bought ? 3000 : 0);
  }
  EXPECT_THAT(failed, ElementsAre(Pair(MarketCancelled, 0), Pair(MarketFailed, 0)));
  EXPECT_THAT(sent, ElementsAre(testing::HasSubstr("Coins: 3000,\nMarketOperationVersion: 1,")));
}

TEST_F(Buying, TheBalanceKeepsWithinItsLimits) {
  Wallet().SetCoins(INT_MAX - 1);
  Wallet().AddCoins(500);
  EXPECT_THROW(Wallet().SetCoins(-1), ArgumentOutOfRangeError);
  EXPECT_EQ(Wallet().Coins(), INT_MAX);
}

TEST_F(Buying, OnlyASoundNewerCopyIsTaken) {
  // The wallet holds 9 coins at version 5. A sound copy that is not newer is answered with the own
  // wallet; a newer one is taken, and a missing balance then reads as 0. An empty or faulty copy
  // is neither taken nor answered, even at version 6. No copy has 9 coins, so a 9 in the second
  // column also means that the copy was refused.
  const struct {
    const char* copy;
    int coins;
    bool isAnswered;
  } cases[] = {
      {"", 9, false},
      {"Coins: 1\nMarketOperationVersion: 4", 9, true},
      {"Coins: 1\nMarketOperationVersion: 5", 9, true},
      {"Coins: -1\nMarketOperationVersion: 6", 9, false},
      {"Coins: 1\nResurrections: many\nMarketOperationVersion: 6", 9, false},
      {"Coins: 99999999999\nMarketOperationVersion: 6", 9, false},
      {"Coins: 1\nMarketOperationVersion: 6", 1, false},
      {"MarketOperationVersion: 6", 0, false},
  };
  for (const auto& each : cases) {
    SCOPED_TRACE(each.copy);
    Wallet().SetCoins(9);
    Wallet().SetMarketOperationVersion(5);
    sent.clear();
    std::vector<bool> restored;
    Subscription hearing = Wallet().PurchasesRestored.Subscribe([&](bool isTaken) { restored.push_back(isTaken); });
    Wallet().DecodePurchases(each.copy);
    EXPECT_THAT(restored, ElementsAre(each.coins != 9));
    EXPECT_EQ(Wallet().Coins(), each.coins);
    EXPECT_EQ(Wallet().MarketOperationVersion(), each.coins == 9 ? 5 : 6);
    EXPECT_EQ(sent.size(), each.isAnswered);
  }
}

// On a device with 100 coins and a compass, as the server knows, the player signs in, and buys before the user's own
// wallet comes. The end of the program signs him out. At the last start a copy comes: that of who has signed in again,
// or else the device's.
TEST_F(Buying, WhatIsBoughtAfterASignInOutlivesTheCopyThatComes) {
  const std::string copy = "Coins: 40\nPurchaseId: Fox\nMarketOperationVersion: ";
  const std::string devices = "Coins: 100\nPurchaseId: compass\nMarketOperationVersion: 7";
  // The copy is the starting point, and what was bought since the sign-in is added to it. With
  // version 0, 40 coins plus 500 less 60 for Owl make 480, and two purchases raise the version by
  // one. Owl alone leaves the 40 as they are, because the device's 100 had paid for it. With an
  // empty copy the device's wallet stays, 100 or 600.
  const struct {
    std::string copy;
    std::vector<const char*> items;
    int coins, version;
    const char* purchases;
    // One restart follows for each name, and an empty name stands for a start without a sign-in.
    // The copy comes after the last.
    std::vector<const char*> laterUsers = {"Ada"};
  } cases[] = {
      {copy + "7", {}, 40, 7, "Fox"},
      {copy + "7", {"coins"}, 540, 8, "Fox"},
      {copy + "0", {"coins", "Owl"}, 480, 1, "Fox&Owl"},
      {copy + "7", {"Owl"}, 40, 8, "Fox&Owl"},  // paid from the other wallet
      {"", {}, 100, 1, "compass"},
      {"", {"coins"}, 600, 1, "compass"},
      {copy + "7", {"coins"}, 540, 8, "Fox", {"", "Bob"}},
      {devices, {}, 100, 7, "compass", {""}},
      {devices, {"coins", "Owl"}, 540, 8, "compass&Owl", {""}},
      {devices, {}, 100, 7, "compass", {"Bob", ""}},
  };
  const auto signIn = [this](const char* user) {
    phone.signIn->user = {.isAuthenticated = *user != '\0', .id = user};
    // A version of -1 is below that of any copy here, so even one with version 0 counts as newer.
    if (*user != '\0') Wallet().SetMarketOperationVersion(-1);
  };
  for (const auto& each : cases) {
    SCOPED_TRACE(&each - cases);
    Restart(Disk::Wiped);
    // The test framework calls this once for each test, but every case wipes the wallet and needs
    // its first answer again.
    SetUp();
    OpenWith(Entry("coins", "COINS", "purchased_amount: 500\nconsumable: 0") + Entry("compass", "COMPASS") +
             Entry("Fox", "SKIN") + Entry("Owl", "SKIN", "price: 60"));
    Store().Purchase("compass");
    Wallet().SetCoins(100);
    // Marks the state at the sign-in as known to the server, so that later purchases stand out
    // against it.
    Wallet().NoteSaved(Wallet().EncodePurchases());
    signIn("Ada");
    sent.clear();
    for (const char* item : each.items) {
      Store().Purchase(item);
      // The coins wait for the till to confirm them. Owl is paid from the balance and may leave
      // nothing to confirm.
      if (phone.billing->buying) phone.billing->EndPurchase(IBilling::Outcome::Bought);
      Engine::RunFrame();
    }
    EXPECT_THAT(sent, testing::IsEmpty());  // it would replace the copy

    for (const char* user : each.laterUsers) {
      Restart();
      signIn(user);
    }
    Hear();
    Wallet().CompareWithServer(each.copy);
    EXPECT_EQ(Wallet().Coins(), each.coins);
    EXPECT_EQ(Wallet().MarketOperationVersion(), each.version);
    EXPECT_EQ(OptionsStorage::Purchases(), each.purchases);
    EXPECT_EQ(sent.empty(), each.version == 7);  // taken as it was
  }
}

TEST_F(Buying, ABalanceThatCannotBeReadIsNeitherWrittenBackNorSent) {
  Open();
  Wallet().SetCoins(60);
  Store().Purchase("resurrections");
  Preferences::SetText("EncodedCoins", "damaged");
  Restart();
  SetUp();
  EXPECT_EQ(Wallet().Coins(), 0);
  EXPECT_EQ(Preferences::GetText("EncodedCoins"), "damaged");
  const std::string copy = sent.back();
  // A readable wallet would answer this older copy with its own text. Here that would put a
  // balance of 0 on the server, so the count stays at the one text sent before the damage.
  Wallet().CompareWithServer("MarketOperationVersion: 0");
  EXPECT_EQ(sent.size(), 1);
  // This is the wallet's own text from before the damage, with 60 less 50 coins. It is taken
  // although it holds no newer operation.
  Wallet().CompareWithServer(copy);
  EXPECT_EQ(Wallet().Coins(), 10);
}

TEST_F(Buying, ARestoredWalletTakesEffectQuietlyAndPaysNothingAgain) {
  OpenWith(Entry("remove_ads", "REMOVE_ADS") + Entry("community_kestrune", "FREE_COINS", "purchased_amount: 50"));
  Wallet().DecodePurchases("MarketOperationVersion: 1\nPurchaseId: community_kestrune\nPurchaseId: remove_ads");
  // The order is that of the price list, not that of the copy. The sale is announced for both, but
  // the free coins are not paid again and no event is recorded.
  EXPECT_THAT(bought, ElementsAre("remove_ads", "community_kestrune"));
  EXPECT_FALSE(OptionsStorage::ShowAds() || AdsManager::ShowAds());
  EXPECT_EQ(Wallet().Coins(), 0);
  EXPECT_THAT(phone.analytics->events, testing::IsEmpty());
}

}  // namespace
