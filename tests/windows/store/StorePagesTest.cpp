// The pages of the store on a scripted phone: what the journeys cannot bring about.
#include <fstream>

#include "core/settings/Globals.h"
#include "support/Screen.h"
#include "support/Shop.h"
#include "windows/store/FreeCoinsWnd.h"
#include "windows/store/SkinItemView.h"
#include "windows/store/SkinListWnd.h"
#include "windows/store/StoreWnd.h"
#include "world/blocks/BlockIds.h"

namespace {

using testing::ElementsAre;
using testing::HasSubstr;

const std::string kCoins = Entry("coins1", "COINS", "price: 1\npurchased_amount: 500\nconsumable: 0");
const std::string kCompass = Entry("compass", "COMPASS", "price: 12.5\nconsumable: 1");

// The two skins cost 50 each, together 100, so the discount in percent is simply 100 minus the
// price of the pack.
std::string Pack(int price) {
  return Entry("christmas", "SKIN_PACK", "price: " + std::to_string(price)) + Entry("Santa", "SKIN", "price: 50") +
         Entry("Snowman", "SKIN", "price: 50");
}

// Drives the store's windows by the names of their parts. The helpers look only into the top
// window, so a name such as "Ok" means another control whenever a window opens or closes. Device
// facts and game type are static and outlive a test, which is why the destructor puts them back.
class StorePages : public Shop {
 protected:
  // With a name set the store opens straight at its goods. Tests about the name clear it before
  // they open the store.
  StorePages() { OptionsStorage::PlayerName.Set("Ada"); }
  ~StorePages() override {
    Device::Set({});
    Globals::GameType = GameType::Survival;
  }

  // Loads the price list and runs until the store has taken it in. A failed assertion ends only
  // this helper, not the calling test.
  static void Prepare(const std::string& priceList) {
    OpenWith(priceList);
    Store().RestorePurchaseRoutine();
    ASSERT_TRUE(RunUntil([] { return Store().IsInitialized(); }));
  }
  static StoreWnd& OpenStore(bool inGame = false, StoreItemType type = StoreItemType::None, uint8_t resource = 0) {
    StoreWnd& store = Window::Make<StoreWnd>();
    store.SetEnabledState(true, inGame, type, resource);
    return store;
  }

  // In the top window.
  static Ui Part(std::string_view name) { return Ui(Window::Top()->Object())[name]; }
  // The label is searched for under the part, so the name may be that of a button or a row.
  static std::string TextOf(std::string_view name) { return Part(name).Object().FindInChildren<Label>()->Text(); }
  // Hides the Press that takes a key, so the tests write Screen::Press for Escape. The frames
  // before and after the click give windows time to open and close between two presses.
  static void Press(std::string_view name) {
    Screen::RunFrames(8);
    Screen::Click(Part(name));
    Screen::RunFrames(2);
  }
  static std::string Top() { return Window::Top() ? Window::Top()->Object().Name() : "none"; }
  // Compares names, and Top gives "none" without a window, so the wait may pass through moments
  // when nothing is open.
  static bool Awaits(const std::string& window) {
    return RunUntil([&] { return Top() == window; });
  }
  static InputField& Field() { return *Control<InputField>(Part("Input")); }
};

TEST(GroupedNumber, GroupsThousandsAndIsEmptyForNothing) {
  // Numbers are rounded before they are grouped: 12.5 becomes "13", while 0.4 becomes 0 and so the
  // empty text.
  for (const auto& [number, text] : std::vector<std::pair<double, std::string>>{
           {0, ""}, {0.4, ""}, {12.5, "13"}, {999, "999"}, {1500, "1,500"}, {123456789, "123,456,789"}}) {
    EXPECT_EQ(GroupedNumber(number), text);
  }
}

TEST_F(StorePages, OpensAtTheCheapestPackOfAResourceButOnlyInASurvivalWorld) {
  const auto pack = [](const std::string& id, int price, int amount) {
    return Entry(id, "RESOURCES", fmt::format("price: {}\npurchased_amount: {}\nconsumable: 0", price, amount));
  };
  // The gold pack costs least but holds another resource. Of the two diamond packs at 40 the one
  // listed first, with 3 diamonds, is expected.
  Prepare(pack("gold_small_pack", 5, 1) + pack("diamond_big", 90, 10) + pack("diamond_small_pack", 40, 3) +
          pack("diamond_other", 40, 4) + Entry("remove_ads", "REMOVE_ADS", "price: 1"));
  StoreWnd& store = OpenStore(true, StoreItemType::Resources, BlockSet::DIAMOND_INGOT_ID);
  ASSERT_EQ(Top(), "BuyItemWnd");
  EXPECT_EQ(TextOf("Name"), "3 diamonds");
  // Closing the store at an item leaves no list of goods behind.
  store.Close();
  EXPECT_EQ(Top(), "none");

  // The same request from outside a game opens the list instead of the item.
  store.SetEnabledState(true, false, StoreItemType::Resources, BlockSet::DIAMOND_INGOT_ID);
  EXPECT_EQ(Top(), "StoreWnd");
  store.Close();
  store.SetEnabledState(true, true, StoreItemType::RemoveAds);  // there are no ads
  EXPECT_EQ(Top(), "StoreWnd");
}

TEST_F(StorePages, AsksForANameUntilItIsGoodAndClosesWithout) {
  Prepare(kCompass);
  OptionsStorage::PlayerName.Set("");
  StoreWnd& store = OpenStore();
  // Without a name the store asks for one first, and cancelling that question gives up the store
  // as well.
  Press("Cancel");
  EXPECT_FALSE(store.Enabled());

  store.SetEnabledState(true, false);
  // A bad name brings a message on top of the input. The second Ok closes it, so the field is back
  // for the next name.
  for (const auto& [name, fault] : {std::pair{"", "enter your name"}, {"Zoë!", "A to Z"}}) {
    Field().SetText(name);
    Press("Ok");
    EXPECT_THAT(TextOf("Message"), HasSubstr(fault));
    Press("Ok");
  }
  Field().SetText("Zoe");
  Press("Ok");
  EXPECT_EQ(OptionsStorage::PlayerName(), "Zoe");
  EXPECT_EQ(TextOf("compass"), "Compass");
}

TEST_F(StorePages, SigningInSuggestsTheUsersNameAndYieldsToTheServersWallet) {
  Prepare(kCompass);
  Device::Facts facts = Device::Get();
  facts.platform = Device::Platform::Ios;
  // Has to happen before the store opens, since its first question here is whether to sign in.
  Device::Set(facts);
  OptionsStorage::PlayerName.Set("");
  OpenStore();
  Press("Ok");
  phone.signIn->Answer({.isAuthenticated = true, .id = "7", .name = "Grace"});
  ASSERT_TRUE(Awaits("InputWnd"));
  // The user's name is only filled in as a suggestion, and the input still waits for the player.
  EXPECT_EQ(Field().Text(), "Grace");
  // The test takes -1 as the sign that the local wallet gives way to the server's.
  EXPECT_EQ(Wallet().MarketOperationVersion(), -1);
}

TEST_F(StorePages, ATillThatDoesNotStartLeadsBackToTheItem) {
  Prepare(kCoins + kCompass);
  OpenStore(false, StoreItemType::Compass);
  EXPECT_EQ(TextOf("Price"), "12.5");
  Press("Buy");
  EXPECT_EQ(TextOf("Description"), "You need 12 more coins.");
  // The list has a coin pack, so this starts the billing. When that fails, the message must lead
  // back to the compass and not to the list of goods.
  Press("MoreCoins");
  phone.billing->EndStart(false);
  ASSERT_TRUE(Awaits("MessageWnd"));
  Press("Ok");
  ASSERT_EQ(Top(), "BuyItemWnd");
  EXPECT_EQ(TextOf("Name"), "Compass");
}

TEST_F(StorePages, WithoutCoinPacksMoreCoinsAreTheFreeOffersAndTheBackKeyLives) {
  Prepare(kCompass + Entry("sponsored_video", "FREE_COINS", "purchased_amount: 1500\nconsumable: 0"));
  StoreWnd& store = OpenStore();
  Press("MoreCoins");
  EXPECT_EQ(TextOf("Reward"), "1,500");
  Press("sponsored_video");
  EXPECT_EQ(TextOf("Title"), "No video");
  // Each Escape closes one window: the message about the video, then the free offers, then the
  // store itself.
  for (const char* below : {"FreeCoinsWnd", "StoreWnd", "none"}) {
    Screen::Press(Key::Escape);
    EXPECT_EQ(Top(), below);
  }
  EXPECT_FALSE(store.Enabled());
}

TEST_F(StorePages, ARequiredUpdateIsOfferedAndClosesTheStore) {
  Prepare(kCompass);
  StoreWnd& store = OpenStore();
  // Of the two codes only -2 brings up the update, with the text raised beside it as its message.
  Store().UpdateAvailable.Raise(-1, "");
  EXPECT_EQ(Top(), "StoreWnd");
  Store().UpdateAvailable.Raise(-2, "Too old");
  EXPECT_EQ(TextOf("Message"), "Too old");
  Press("Ok");
  EXPECT_THAT(phone.browser->opened, ElementsAre(HasSubstr("market://details?id=")));
  EXPECT_FALSE(store.Enabled());
}

TEST_F(StorePages, AFailedCheckAsksAgainWithTheTypedName) {
  // No server answers there, so the check of the typed name is bound to fail.
  OnlineSettings::Set(OnlineSettings::Social, "http://127.0.0.1:1");
  Prepare(Entry("twitter_follow", "FREE_COINS", "description: tarnwick\npurchased_amount: 100"));
  Window::Make<FreeCoinsWnd>().Show();
  Screen::RunFrames(2);
  Press("twitter_follow");
  Field().SetText("ada");
  Press("Ok");
  EXPECT_TRUE(Part("Loader").Object().IsActive());
  // Plays the player leaving the game and coming back. The loader is already on before that, and
  // the input returns only after it.
  OptionsStorage::OnApplicationPause(true);
  OptionsStorage::OnApplicationPause(false);
  ASSERT_TRUE(Awaits("InputWnd"));
  EXPECT_EQ(Field().Text(), "ada");
  Press("Cancel");
  EXPECT_FALSE(Part("Veil").IsShown());
}

TEST_F(StorePages, ThePackHasABadgeFromTenPercentOn) {
  // Against skins worth 100 a price of 91 saves 9 percent and shows no badge, 90 saves exactly 10
  // and does.
  for (const auto& [price, badge] : {std::pair{91, ""}, {90, "10% off"}, {42, "58% off"}}) {
    Restart();
    Prepare(::Pack(price));
    Window::Make<SkinListWnd>().Show("christmas", false);
    EXPECT_EQ(Part("Discount").IsShown() ? TextOf("Discount") : "", badge);
  }
}

TEST_F(StorePages, TheSkinListWaitsForThePricesAndTakesAnUnknownPackForTheDefault) {
  // The pack is kept above the lowest byte and the skin in it: 51202 is skin 2 of pack 200, which
  // does not exist. The default pack takes its place and the 2 is kept, so "002" is chosen.
  OptionsStorage::Skin.Set(200 * 256 + 2);
  Window::Make<SkinListWnd>().Show("", false);
  EXPECT_TRUE(Part("Loader").Object().IsActive());
  // Until the prices are there the controls must not react, so no window may open over the list.
  Press("Export");
  EXPECT_EQ(Top(), "SkinListWnd");
  OpenWith(::Pack(90));
  ASSERT_TRUE(RunUntil([] { return !Part("Veil").IsShown(); }));
  EXPECT_EQ(TextOf("Packs"), "Townsfolk");
  EXPECT_TRUE(Control<UIButtonAdv>(Part("002"))->IsChosen());
}

TEST_F(StorePages, WithoutAnyPriceListThereAreOnlyTheSkinsThatCanBeWorn) {
  OptionsStorage::Purchases.Set("Owl");
  Restart();
  // Spoils the stored price list after the restart and before the store is opened. The temporary
  // stream closes at the end of the statement, so the text is in the file by then.
  std::ofstream(folder / "purchases.txt") << "not enciphered";
  Open();
  Store().RestorePurchaseRoutine();
  Window::Make<SkinListWnd>().Show("animal", false);
  ASSERT_TRUE(RunUntil([] { return !Part("Veil").IsShown(); }));
  EXPECT_EQ(Control<PopupList>(Part("Packs"))->Items().size(), 2);
  EXPECT_TRUE(Part("000").IsShown());
  EXPECT_EQ(Window::Top()->Object().FindAllInChildren<SkinItemView>().size(), 1);
}

TEST_F(StorePages, TooFewCoinsWithNoneToBeHadLeaveTheSkinListOpen) {
  Prepare(::Pack(90));
  Window::Make<SkinListWnd>().Show("christmas", false);
  // The price list offers neither coin packs nor free coins, so the last press has nowhere to lead
  // and only the item's window closes.
  Press("BuyPack");
  Press("Buy");
  Press("MoreCoins");
  EXPECT_EQ(Top(), "SkinListWnd");
}

TEST_F(StorePages, AnExportThatIsDeniedOrFailsGivesTheControlsBack) {
  Prepare(kCompass);
  Window::Make<SkinListWnd>().Show("", false);
  Press("Export");
  Press("Ok");
  phone.permissions->pressButton();
  // The answer needs the request it belongs to, so the test waits until one is recorded.
  ASSERT_TRUE(RunUntil([&] { return !phone.permissions->requested.empty(); }));
  phone.permissions->answer(phone.permissions->requested.at(0), false);
  ASSERT_TRUE(RunUntil([] { return !Part("Veil").IsShown(); }));

  Device::Facts facts = Device::Get();
  facts.platform = Device::Platform::Ios;  // where nobody asks
  Device::Set(facts);
  const std::string name = SkinPackSet::Instance().DefaultSkinPack().Skins[0].DisplayName();
  // A folder that is not empty bears the picture's name, so the file cannot be written in its
  // place.
  std::filesystem::create_directories(folder / "pictures" / (name + ".png") / "in the way");
  Press("Export");
  Press("Ok");
  ASSERT_TRUE(Awaits("MessageWnd"));
  Press("Ok");
  EXPECT_FALSE(Part("Veil").IsShown());
  EXPECT_THAT(phone.gallery->scans, testing::IsEmpty());
}

}  // namespace
