// Texts that servers and other players write: the price list, the wallet, the two XML documents and label markup. And
// the files of settings, which a bad disk or a mistyped line leaves damaged.

#include <algorithm>
#include <cmath>

#include "core/Core.h"
#include "core/settings/Constants.h"
#include "core/settings/OnlineSettings.h"
#include "core/settings/OptionsStorage.h"
#include "core/text/ReplaceAll.h"
#include "core/text/StringUtils.h"
#include "engine/Engine.h"
#include "engine/Log.h"
#include "engine/drawing/Texture.h"
#include "engine/interface/InterfaceDrawing.h"
#include "engine/platform/Preferences.h"
#include "frontend/menu/DownloadedCrossAd.h"
#include "fuzz/Target.h"
#include "services/Downloader.h"
#include "services/ads/AdsConfiguration.h"
#include "services/ads/AdsManager.h"
#include "skins/SkinPackSet.h"
#include "store/StoreService.h"
#include "store/items/PriceListFile.h"
#include "store/offers/FreeCoinsItem.h"
#include "support/Screen.h"
#include "support/ScriptedServices.h"
#include "support/WaitFor.h"
#include "windows/options/OptionsWnd.h"
#include "world/items/ItemStack.h"

namespace {

// A new phone, on which no server answers.
struct Phone : Screen, ScriptedServices {
  // AdsManager keeps its state outside any object, so it outlasts a run and must be reset for an
  // input to give the same result again. Preferences are loaded before InitCore, here and wherever
  // they are read anew.
  Phone() {
    Preferences::Load();
    InitCore();
    AdsManager::Reset();
    PlatformServices::Set(All());  // without problem reports, which would take the failures for themselves
  }
};

// The comma runs a frame first and then asks, so there is at least one frame. Giving up the wait
// is a finding.
void FramesUntil(const std::function<bool()>& condition) {
  Require(WaitFor([&] { return Engine::RunFrame(), condition(); }), "The wait ends");
}

// As the server hands it out.
std::string Document(const std::string& path) {
  return ReplaceAll(AsText(Folders::ReadAsset("documents/all-ads/" + path)), "{web}", "http://127.0.0.1:1");
}

// Puts in place of a number one at which sums and casts go wrong, or repeats or drops a line.
Bytes MutateText(std::span<const std::byte> input, Chance& chance) {
  constexpr const char* kOdd[] = {"0",    "-1",    "255",   "2147483647", "-2147483648", "2147483648", "16777217",
                                  "1e38", "-1e38", "1e-44", "nan",        "inf",         "-0.5",       ""};
  std::string text(AsText(input));
  const size_t at = Pick(chance, text.size() + 1), way = Pick(chance, 4);
  // The line round `at`, with its line break. In "a=1\nb=2\n" with `at` 5 it runs from 4 to 8.
  // Without a break before it, npos + 1 makes the start 0; without one after it, the line counts
  // as empty, and ways 0 and 1 change nothing.
  const size_t line = text.rfind('\n', at) + 1, lineEnd = std::max(line, text.find('\n', line) + 1);
  // The first digits at or after `at`, so from the middle of 1234 just "34" may be replaced. A
  // minus sign is not part of it. Where no digit follows, both ends are the text's size, and the
  // odd number is appended.
  const size_t number = std::min(text.find_first_of("0123456789", at), text.size());
  const size_t numberEnd = std::min(text.find_first_not_of("0123456789.", number), text.size());
  if (way == 0) text.erase(line, lineEnd - line);
  // The copy goes to the start of some line, chosen apart from the one copied.
  if (way == 1) text.insert(text.rfind('\n', Pick(chance, text.size() + 1)) + 1, text.substr(line, lineEnd - line));
  if (way == 2) text.replace(number, numberEnd - number, kOdd[Pick(chance, std::size(kOdd))]);
  return way == 3 ? MutateBytes(input) : AsBytes(text);
}

// ---- Settings: an input is the preferences, and what the player gives of servers and secrets ----

std::filesystem::path PreferencesFile(const std::string& name = "preferences.txt") {
  return Folders::Persistent() / name;
}

std::vector<Bytes> SettingsFiles() {
  using namespace OptionsStorage;
  const Phone phone;
  // Has a real tab, and a backslash before an "n" that must not come back as a line break.
  PlayerName.Set("A\tn\\n");
  ParentalControlPassword.Set("secret");
  MutedEnemyIds.Set({7, -8});
  SoundVolume.Set(0.25f);
  Coins.Set(5);
  Preferences::Flush();
  return {Folders::ReadFile(PreferencesFile()), Folders::ReadAsset("online.txt"),
          AsBytes("server = ::1\r\nrooms=[::1]:80\nweb = https://a/\nmail-port = 25\n"), AsBytes("social-key = a#b\n")};
}

// The game starts, shows the options, stores what has changed and starts again.
void StartWith(std::span<const std::byte> input) {
  const Phone phone;
  for (const char* name : {"preferences.txt", "online.txt", "secrets.txt"}) PutFile(PreferencesFile(name), input);
  int timesTold = 0;
  // Subscribed after Phone has loaded its preferences and before the load under test, so that just
  // this load and later ones are counted.
  const Subscription told = Log::Written.Subscribe([&](Log::Kind kind, const std::string& text, const std::string&) {
    timesTold += kind == Log::Kind::Error && text.find("preferences.damaged.txt") != text.npos;
  });
  Preferences::Load();
  // Told once means damaged, and then the input must lie whole in the file set aside; otherwise it
  // must still be in its own place. Being told twice fails the count further down.
  const bool isDamaged = timesTold == 1;
  const std::filesystem::path kept = PreferencesFile(isDamaged ? "preferences.damaged.txt" : "preferences.txt");
  Require(AsText(Folders::ReadFile(kept)) == AsText(input), "Damaged preferences are told of, and kept");

  InitCore();
  Window::Make<OptionsWnd>().Show();
  Screen::RunFrames(2);
  InterfaceDrawing::Collect();
  const std::string name = OptionsStorage::PlayerName();
  const int coins = OptionsStorage::Coins();
  Require(Preferences::Flush(), "Preferences are stored");
  // What Flush has stored must load without a new complaint, so the count stays as it was, and
  // name and coins are the same as before.
  Preferences::Load();
  InitCore();
  Require(timesTold == int(isDamaged) && OptionsStorage::PlayerName() == name && OptionsStorage::Coins() == coins,
          "Preferences are read as they were stored");
  Require(!isDamaged || AsText(Folders::ReadFile(kept)) == AsText(input), "Nothing is written over damaged ones");

  // An ArgumentError is how Load may refuse the files. The settings must answer even after that,
  // so the calls below stand outside the try.
  try {
    OnlineSettings::Load({});
  } catch (const ArgumentError&) {
  }
  // Goes by number up to AdNetworkKey, so a name placed after that one would not be asked for.
  for (int one = 0; one <= OnlineSettings::AdNetworkKey; one++) OnlineSettings::Get(OnlineSettings::Name(one));
  OnlineSettings::RoomServer();
  OnlineSettings::Reset();
}

const Target kSettings({"settings", SettingsFiles, StartWith, MutateText});

// ---- The price list ----

// The first two of each type: the rest are hundreds of skins.
std::string ShortPriceList() {
  const std::string all = Document("trnw/purchases-com.tarnwick.game.txt");
  std::string list;
  std::map<std::string, int> counts;
  for (size_t at = 0; (at = all.find("{\n", at)) != all.npos; at++) {
    // A block ends with "\n}" and the character after it, hence the 3. It must have a "type:", or
    // substr throws. The rest of that line is the key by which blocks are counted.
    const std::string block = all.substr(at, all.find("\n}", at) + 3 - at), type = block.substr(block.find("type:"));
    if (++counts[type.substr(0, type.find('\n'))] <= 2) list += block;
  }
  return list;
}

// As on a new phone.
void Restore(Account& wallet) {
  Require(wallet.Coins() >= 0 && wallet.Resurrections() >= 0, "A wallet holds no debts");
  const std::string copy = wallet.EncodePurchases();
  // With the version set back and the coins at 0, the coins found afterwards must have come out of
  // the copy.
  wallet.SetMarketOperationVersion(-1);
  wallet.SetCoins(0);
  wallet.DecodePurchases(copy);
}

StoreService& OpenStore(std::string_view priceList) {
  // The list has to be stored before Init, since no server answers on this phone. Loading it then
  // takes some frames.
  PriceListFile::RewritePriceList(priceList);
  Require(PriceListFile::LoadPriceList() == priceList, "The price list is read as it was stored");
  StoreService& store = StoreService::Instance();
  store.Init();
  FramesUntil([&] { return store.IsConfigLoaded(); });
  return store;
}

// The player looks at everything and buys it.
void BuyAll(std::span<const std::byte> input) {
  Phone phone;
  StoreService& store = OpenStore(AsText(input));
  store.Wallet().SetCoins(100'000);
  store.InitBillerInternal();
  // Billing is scripted: EndStart, and EndPurchase further down, play the market's answers, and
  // Deliver comes after each before the store is used again.
  phone.billing->EndStart(true);
  Completions::Deliver();
  for (const auto& item : store.AllItems()) {
    // Those for which the inventory has no room become entities.
    store.Wallet().TakeResources = [](const std::vector<ItemStack>& stacks) {
      Require(stacks.size() <= 10'000, "A purchase does not flood the world");
      return true;
    };
    item->Name();
    item->Description();
    // These offers are not bought through the store here; the reward is given by calling Purchased
    // directly.
    if (auto* offer = dynamic_cast<FreeCoinsItem*>(item.get())) {
      offer->UpdateInfo();
      offer->Purchased(store.Wallet(), false);
      continue;
    }
    store.Purchase(*item);
    // An item that does not go through billing leaves `buying` unset, and there is no purchase to
    // end.
    if (phone.billing->buying) phone.billing->EndPurchase(IBilling::Outcome::Bought);
    Completions::Deliver();
  }
  Restore(store.Wallet());  // may bring more: a list can sell coins that are not consumable
}

const Target kPrices({"prices", [] { return std::vector<Bytes>{AsBytes(ShortPriceList())}; }, BuyAll, MutateText});

// ---- The wallet ----

std::vector<Bytes> Wallets() {
  const Phone phone;
  StoreService& store = OpenStore(ShortPriceList());
  store.Wallet().SetCoins(100'000);
  for (const auto& item : store.AllItems()) {
    if (item->IsGameMarketItem()) store.Purchase(*item);
  }
  return {AsBytes(store.Wallet().EncodePurchases()), AsBytes("{\n\"Old\": {\n\"Coins\": \"5\",\n},\n}")};
}

void TakeWallet(std::span<const std::byte> input) {
  static const std::string priceList = ShortPriceList();
  const Phone phone;
  StoreService& store = OpenStore(priceList);
  Account& wallet = store.Wallet();
  wallet.DecodePurchases(AsText(input));
  wallet.ResurrectPlayer();
  store.Purchase("compass");
  // Noted before Restore, which sets the coins to 0. The two calls above have already changed the
  // wallet, so more than the bare input is compared.
  const int coins = wallet.Coins(), resurrections = wallet.Resurrections();
  Restore(wallet);
  Require(wallet.Coins() == coins && wallet.Resurrections() == resurrections, "A wallet is read as it was written");

  const std::string held = wallet.EncodePurchases();
  // Nothing here asks the wallet to save itself: what it holds must already be in the preferences
  // when they are written and loaded again.
  Preferences::Flush();
  Preferences::Load();
  InitCore();
  Require(wallet.EncodePurchases() == held, "A wallet outlasts the program");
}

const Target kWallet({"wallet", Wallets, TakeWallet, MutateText, 1024});

// ---- The rules for ads ----

std::vector<Bytes> AdRules() {
  return {AsBytes(Document("ad/trnw/com.tarnwick.game(googleplay-v3.8.7).php")),
          AsBytes(PlatformDependentConstants::KestruneAdsDefaultConfig()), AsBytes(R"(
<services bannerStartFrom="1" minMemorySizeForMediationFullscreen="9" minMemorySizeForMediationBanner="9">
<service type="Banner"><name>wsa_microsoft</name><weight>5</weight><id>app:unit</id>
<loc name="1" enabled="1" x="5" y="5" pivot="BottomLeft" size="1" freq="9" parent="Stats" ReloadOnFail="10"/>
</service>
<service type="Fullscreen"><name>wsa_vungle</name><weight>5</weight><id>app:unit</id></service>
<service type="Fullscreen"><name>mediation</name><weight>7</weight><id>key</id></service>
</services>)")};
}

// Every place asks for every kind of ad.
void ShowAds(std::span<const std::byte> input) {
  using enum IAdMediation::Kind;
  Phone phone;
  phone.adMediation->loaded = {TopBanner, BottomBanner, Interstitial, RewardedVideo};
  // The result is dropped: it is enough that no text makes this throw.
  AdsConfiguration::WithoutIds(AsText(input));
  AdsManager::ParseAdsConfiguration(AsText(input));
  if (!AdsManager::IsConfigAvailable()) return;
  AdsManager::StartSession();
  FramesUntil(AdsManager::IsSessionStarted);
  // Relies on GameMenu being the last place; one after it would be left out.
  for (int place = 0; place <= int(LocationType::GameMenu); place++) {
    AdsManager::ShowBannerAd(LocationType(place));
    AdsManager::ShowFullscreenAdWhenCached(LocationType(place));
    AdsManager::ShowFullscreenAd(LocationType(place));
  }
  AdsManager::ShowRewardedAd();
  Screen::RunFrames(2);
  AdsManager::RemoveAds();
  AdsManager::EndSession();
}

const Target kAdRules({"ad-rules", AdRules, ShowAds, MutateText});

// ---- Cross-promotion ----

// Each tile gets its picture, and is laid out and drawn.
void ShowTiles(std::span<const std::byte> input) {
  CrossAdsConfiguration configuration = CrossAdsConfiguration::DeserializeConfiguration(AsText(input));
  configuration.PostProcess();
  if (configuration.xmlCrossAds.empty()) return;

  const Screen screen;
  const DownloadedImage image{Texture::FromAsset("textures/icon.png")};
  for (XMLCrossAd ad : configuration.xmlCrossAds) {
    const std::string link = StringUtils::ToLower(ad.url);
    Require(link.starts_with("http://") || link.starts_with("https://") || link.starts_with("market://"),
            "A tile leads to a page or into the market");
    ad.imageURL = "http://127.0.0.1:1";  // the input must not choose whom this machine calls
    auto& tile = *Ui(Interface::Root()).Image(ad.TileName()).Size(Vector2(CrossAd::Size)).Add<DownloadedCrossAd>(ad);
    // Stands in for the download: the picture is announced under the ad's id, and the tile must be
    // ready as soon as Raise returns.
    Downloader::Instance().ImageDownloaded.Raise(image, std::to_string(ad.id));
    Require(tile.IsReady(), "A tile with its picture is ready");
    tile.SetEnabled(true);
  }
  Screen::RunFrames();
  InterfaceDrawing::Collect();
}

const Target kPromotion(
    {"promotion", [] { return std::vector<Bytes>{AsBytes(Document("trnwCrossAdsConfig/php/Configuration.php"))}; },
     ShowTiles, MutateText});

// ---- Label markup. The first byte is the label's width ----

std::vector<Bytes> MarkedTexts() {
  // The leading "x" is the width 120, and the "0" of the second seed is 48.
  return {AsBytes("x[f2b33d]gold[-] and [u]a link[/u]\nin two lines [x]"),
          AsBytes("0" + MarkedText::Literal("[u]Ann") + "> [00ff00]Привет、世界。「안녕」[-][-]")};
}

void LayOut(std::span<const std::byte> input) {
  // There must be a first byte for the width; substr(1) of an empty text would throw.
  if (input.empty()) return;
  const std::string_view text = AsText(input).substr(1);
  MarkedText marked;
  marked.Read(MarkedText::Literal(text));
  Require(marked.spans.empty(), "Nothing in a literal is a mark");
  // The same object is read into again, and this second reading is what the caret check below
  // uses.
  marked.Read(text);
  Require(std::ranges::is_sorted(marked.spans, {}, &MarkedText::Span::begin), "Spans are in order");

  static const Screen screen;
  // Screen and label are kept from run to run, so a run must set anew whatever it changes on the
  // label, or a finding would depend on earlier inputs.
  static Label& label = SceneObject::Create("Label", &Interface::Root()).Add<Label>();
  label.SetMarkedText(text);
  label.SetShadow({0, 0, 0, 255});
  label.SetSmallestHeight(20);
  label.SetLineLimit(int(input[0]) % 4);
  for (Label::Fit fit : {Label::Fit::Free, Label::Fit::Shrink, Label::Fit::Wrap, Label::Fit::Cut}) {
    label.SetFit(fit, {int(input[0]), 50});
    Interface::Layout();
    InterfaceDrawing::Collect();
    // The sum is finite only if both sides are, since infinities of opposite sign add up to NaN.
    Require(std::isfinite(label.Size().x + label.Size().y) && label.LineCount() > 0, "A text has lines and a size");
    // From the middle character to its place and back. The index need not be the same one, just
    // within the text; for an empty text it must be 0.
    Require(label.IndexAt(label.PlaceOf(marked.plain.size() / 2)) <= marked.plain.size(), "The caret is in the text");
  }
}

const Target kMarkup({.name = "markup", .seeds = MarkedTexts, .run = LayOut, .longest = 300});

}  // namespace
