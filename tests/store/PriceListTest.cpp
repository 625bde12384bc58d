/*
 * Runs price lists through the store and checks which items, names, bonuses and skins come out.
 * Tests on the PriceList fixture supply a list as text, as a stored file or from a local server,
 * and then open the store. Whatever the store is to find has to be in place before it opens. The
 * StoreItemSet tests leave the store out and hand text straight to ParseItems.
 */
#include <fstream>

#include "core/settings/Constants.h"
#include "store/items/StoreItemFactory.h"
#include "support/Shop.h"

namespace {

using PriceList = Shop;

const std::string kCompass = Entry("compass", "COMPASS", "price: 7");

std::string AsText(const Bytes& bytes) {
  return {reinterpret_cast<const char*>(bytes.data()), bytes.size()};
}

TEST_F(PriceList, ShippedListsSellEverySkinAndKeepThePacksInOrder) {
  const std::pair<std::string, size_t> lists[] = {{"purchases.txt", 296},
                                                  {"documents/quiet/trnw/purchases-com.tarnwick.game.txt", 297},
                                                  {"documents/all-ads/trnw/purchases-com.tarnwick.game.txt", 298}};
  for (const auto& [asset, count] : lists) {
    SCOPED_TRACE(asset);
    Restart();
    OpenWith(AsText(Folders::ReadAsset(asset)));
    EXPECT_EQ(Store().AllItems().size(), count);
    EXPECT_EQ(Store().IsRemoveAdsAvailable(), count == 298);

    SkinPackSet& skins = SkinPackSet::Instance();
    ASSERT_EQ(skins.SkinPacks().size(), 13);
    for (size_t i = 1; i < 13; ++i) {
      const SkinPack& pack = skins.AllSkinPacks()[i];
      ASSERT_EQ(skins.SkinPacks()[i], &pack);
      // A pack costs 25 for each of its skins, half of what they cost singly: sixteen skins make
      // 400. The loop begins at 1 because the default pack comes first.
      EXPECT_EQ(Store().GetItem(pack.Id)->Price, 25 * pack.Skins.size());
      for (const Skin& skin : pack.Skins)
        EXPECT_TRUE(skin.IsAvailable && !skin.IsUnlocked && skin.Price == 50) << skin.Id;
    }
  }
}

TEST_F(PriceList, ItemsHaveTheirNames) {
  OpenWith(AsText(Folders::ReadAsset("documents/all-ads/trnw/purchases-com.tarnwick.game.txt")));
  const std::pair<const char*, const char*> names[] = {{"coins2", "3000 coins"},
                                                       {"gold_big_pack", "64 gold ingots"},
                                                       {"resurrections", "Revive 5 times"},
                                                       {"sponsored_video", "Watch a video"},
                                                       {"remove_ads", "No ads"}};
  for (const auto& [id, name] : names) EXPECT_EQ(Store().GetItem(id)->Name(), name);
  for (const auto& item : Store().AllItems()) {  // a missing term reads as its key
    EXPECT_THAT(item->Name() + item->Description(), testing::Not(testing::HasSubstr("_"))) << item->Id;
  }
}

TEST_F(PriceList, OnlyAPriceListReplacesTheStoredOne) {
  const std::string other = Entry("compass", "COMPASS", "price: 9");
  // The number is the compass price expected after the load. Several replies carry a valid entry
  // at 9 beside a faulty one, so a list taken in part would show as 9. The accepted reply stands
  // last, since it overwrites the stored list at 7 that the others rely on.
  const std::pair<std::string, float> cases[] = {
      {Reply("<html>Welcome to our hotel</html>"), 7},
      {Reply(""), 7},
      {Reply(other, "404 Not Found"), 7},
      {Reply(other + Entry("x", "SKIN", "price: cheap")), 7},
      {Reply(other + Entry("x", "SKIN", "price: nan")), 7},
      {Reply(other + Entry("x", "SKIN", "price: 1e99")), 7},
      {Reply(other + Entry("sponsored_video", "FREE_COINS", "description: [1:1][1:2]")), 7},
      {Reply(other + std::string(4 << 20, '\n')), 7},
      {Reply(other), 9},
  };
  PriceListFile::RewritePriceList(kCompass);
  for (const auto& each : cases) {
    SCOPED_TRACE(each.first.substr(0, 200));
    TestServer server([&](TestServer::Client& client) {
      // Another path gets no answer, so the last case also proves that the right file is asked
      // for.
      const bool isAsked = client.ReceiveUntil("\r\n\r\n").starts_with("GET /trnw/purchases-com.tarnwick.game.txt ");
      if (isAsked) client.Send(each.first);
    });
    Restart();
    OnlineSettings::Set(OnlineSettings::Ads, AddressOf(server));
    Open();
    EXPECT_EQ(Store().GetItem("compass")->Price, each.second);
    EXPECT_EQ(PriceListFile::DecryptPriceListFile(), each.second == 7 ? kCompass : other);
  }
}

TEST_F(PriceList, ADamagedCopyEndsTheLoadWithoutItems) {
  std::ofstream(Constants::PriceListFilePath()) << "not enciphered";
  Open();
  EXPECT_TRUE(Store().AllItems().empty());
}

TEST_F(PriceList, ACopyOfWhichTheDiskCannotTellIsNotReplaced) {
  const std::filesystem::path file = Constants::PriceListFilePath();
  std::filesystem::create_symlink(file, file);  // leads to itself
  // Following the link fails with another error than a missing file would, so whether a copy
  // exists stays open. The load then gives an empty text and leaves the link alone.
  EXPECT_EQ(PriceListFile::LoadPriceList(), "");
  EXPECT_TRUE(std::filesystem::is_symlink(file));
}

TEST_F(PriceList, OpensslDeciphersTheStoredCopy) {
  // The length 0x10203, or 66051, does not fit into 16 bits. The stored text begins with its low
  // two bytes, 02 and 03, yet DecryptPriceListFile has to return the text whole.
  const std::string text = kCompass + std::string(0x10203 - kCompass.size(), '\n');
  PriceListFile::RewritePriceList(text);
  const std::string key = "4b71376d57347a702352383174757642";
  const std::string command = "openssl enc -d -aes-128-cbc -K " + key + " -iv " + key + " -in '" +
                              (folder / "purchases.txt").string() + "' -out '" + (folder / "plain").string() + "'";
  ASSERT_EQ(std::system(command.c_str()), 0);
  EXPECT_TRUE(AsText(Folders::ReadFile(folder / "plain")) == "\x02\x03" + text);
  EXPECT_TRUE(PriceListFile::DecryptPriceListFile() == text);
}

TEST(StoreItemSet, DropsWhatNobodyWouldKnowAgainOrPayAndKeepsTheFirstOfAnId) {
  StoreItemSet set;
  // Two of the twelve entries stay. Types are case-sensitive, so skin is as unknown as ITEM, and
  // FREE_COINS without an amount would pay nothing. Stored purchases are joined with &, so a&e
  // would read back as the two items a and e. In a list, consumable: 1 means that the item is not
  // consumable.
  ASSERT_TRUE(set.ParseItems(Entry("a", "SKIN", "consumable: 0") + Entry("a", "COMPASS") + Entry("b", "ITEM") +
                             Entry("c", "skin") + Entry("d", "FREE_COINS") + Entry("e", "SKIN", "consumable: 1") +
                             Entry("a&e", "SKIN") + Entry("\"f\"g\"", "SKIN") + Entry("", "SKIN") + Entry("{", "SKIN") +
                             Entry("\" h\"", "SKIN") + Entry("i", "SKIN", "price: -0.5")));
  ASSERT_EQ(set.AllItems().size(), 2);
  EXPECT_TRUE(set.GetItem("a")->Consumable);
  EXPECT_FALSE(set.GetItem("e")->Consumable);
  EXPECT_TRUE(set.IsAvailable(StoreItemType::Compass));
  EXPECT_FALSE(set.IsAvailable(StoreItemType::FreeCoinsItem));
}

// Buying it would hand the world stack after stack, for minutes.
TEST(StoreItemSet, AListWithAnEndlessPackOfResourcesIsFaulty) {
  StoreItemSet set;
  // One such pack fails the whole list: at 64 to a stack it would make over 33 million stacks.
  // Coins of the same amount pass, being just a number in the balance.
  EXPECT_FALSE(set.ParseItems(Entry("saddle", "RESOURCES", "purchased_amount: 2147483647")));
  EXPECT_TRUE(set.ParseItems(Entry("gold", "RESOURCES", "purchased_amount: 10000") +
                             Entry("coins", "COINS", "purchased_amount: 2147483647")));
}

TEST(StoreItemSet, LargerPacksShowTheirBonus) {
  const struct {
    const char *id, *type, *price, *amount;
    int percent;
  } packs[] = {
      {"gold1", "RESOURCES", "1", "10", 0},    {"gold2", "RESOURCES", "8", "100", 25},
      {"gold3", "RESOURCES", "9", "20", 0},    {"gold4", "RESOURCES", "0.2", "20", 0},
      {"diamond1", "RESOURCES", "10", "1", 0}, {"diamond2", "RESOURCES", "20", "3", 50},
      {"saddle1", "RESOURCES", "1", "1", 0},   {"saddle2", "RESOURCES", "1", "9", 0},
      {"coins0", "COINS", "0.4", "1", 0},      {"coins1", "COINS", "0.99", "100", 0},
      {"coins2", "COINS", "2", "250", 25},
  };
  std::string text;
  for (const auto& pack : packs) {
    text += Entry(pack.id, pack.type, std::string("price: ") + pack.price + "\npurchased_amount: " + pack.amount);
  }
  StoreItemSet set;
  ASSERT_TRUE(set.ParseItems(text));
  // The bonus compares a pack with a smaller one of its kind. gold1 gives 10 for 1, so 8 should
  // buy 80; gold2 gives 100, which is 25 percent more. gold3 gives less than its share and shows
  // 0, not a negative number.
  set.CalcucalteCoinsDiscount();
  for (const auto& pack : packs) EXPECT_EQ(set.GetItem(pack.id)->DiscountPercent, pack.percent) << pack.id;
}

TEST_F(PriceList, DecidesWhichSkinsAreOffered) {
  // Owl is not in the list below, but a skin already bought has to stay available. Fox is
  // available because it is listed.
  OptionsStorage::Purchases.Set("Owl");
  OpenWith(Entry("animal", "SKIN_PACK") + Entry("unknown", "SKIN_PACK") + Entry("christmas", "SKIN_PACK") +
           Entry("Fox", "SKIN", "price: 12.7"));
  EXPECT_THAT(SkinPackSet::Instance().SkinPacks(),
              testing::ElementsAre(&Pack("default"), &Pack("animal"), &Pack("christmas")));
  std::vector<std::string> listed;
  for (const Skin& skin : Pack("animal").Skins) {
    if (skin.IsAvailable) listed.push_back(skin.Id);
  }
  EXPECT_THAT(listed, testing::ElementsAre("Fox", "Owl"));
  // The skin's price drops the fraction, while the store item keeps it for the comparison with the
  // balance.
  EXPECT_EQ(Pack("animal").Skins[2].Price, 12);
  EXPECT_FALSE(Pack("animal").IsUnlocked());
  EXPECT_TRUE(Pack("christmas").IsUnlocked()) << "nothing of it is sold";
}

}  // namespace
