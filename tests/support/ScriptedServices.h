// A phone whose services do nothing by themselves: they note what the game asks, and the test answers.
//
//   ScriptedServices phone;
//   StartServices(phone.All());
//   ...
//   phone.billing->EndPurchase(IBilling::Outcome::Bought);
//
// Answers arrive with the next frame.
#pragma once

#include <map>
#include <memory>
#include <set>
#include <string>
#include <utility>
#include <vector>

#include "engine/Completions.h"
#include "engine/Errors.h"
#include "services/platform/PlatformServices.h"

// Stands in for the phone's services with objects that record calls in public fields and keep the
// game's callbacks until the test uses them. ScriptedServices creates one of each, and All passes
// the same objects on, so what a test sets or reads through the phone is what the game works with.
// Billing and sign-in post their answers to Completions; the other callbacks run directly when the
// test calls them. A callback exists only after the game has made the call that brings it.
struct ScriptedBilling : IBilling {
  std::vector<Product> products;
  // PriceText returns nothing for an id that is missing here, so a product can be known and still
  // not be on offer.
  std::map<std::string, std::string> priceTexts;  // what is on offer
  std::vector<std::string> purchases;             // that were asked for
  std::vector<Receipt> receipts;                  // that are open
  int tokensGiven = 0;
  std::function<void(bool)> starting;
  std::function<void(Outcome)> buying;

  // Taking the callback out means that each Start is answered once. The game must have called
  // Start before, or an empty function would be posted.
  void EndStart(bool isReady) { Completions::Post(std::bind(std::exchange(starting, nullptr), isReady)); }
  // Can also be called alone, for a receipt that is open without a purchase in this run. The
  // counter never goes back, so after "token 1" is finished the next is still "token 2".
  void Pay(const std::string& id) { receipts.push_back({"token " + std::to_string(++tokensGiven), id}); }
  void EndPurchase(Outcome outcome) {
    // The receipt is added before the outcome is posted, so the game's callback already finds it
    // in OpenReceipts. It belongs to the latest id asked for, so a Purchase must have come first.
    if (outcome == Outcome::Bought) Pay(purchases.back());
    Completions::Post(std::bind(std::exchange(buying, nullptr), outcome));
  }

  void Start(std::vector<Product> given, std::function<void(bool)> done) override {
    products = std::move(given);
    starting = std::move(done);
  }
  std::optional<std::string> PriceText(const std::string& id) const override {
    return priceTexts.contains(id) ? std::optional(priceTexts.at(id)) : std::nullopt;
  }
  void Purchase(const std::string& id, std::function<void(Outcome)> done) override {
    purchases.push_back(id);
    // One purchase waits at a time: a second one before EndPurchase replaces this callback, though
    // both ids stay in `purchases`.
    buying = std::move(done);
  }
  std::vector<Receipt> OpenReceipts() const override { return receipts; }
  bool Finish(const std::string& token) override {
    // True only if exactly one receipt was removed, so finishing the same token again gives false.
    return std::erase_if(receipts, [&](const Receipt& receipt) { return receipt.token == token; }) == 1;
  }
};

// Nothing becomes loaded by asking, since Cache does nothing: the test fills `loaded` and
// `precached` itself.
struct ScriptedAdMediation : IAdMediation {
  std::optional<Setup> setup;
  std::set<Kind> loaded, precached;
  std::set<Kind> banners;   // on the screen now
  std::vector<Kind> shown;  // everything that was asked for
  std::function<void(Callback)> tell;

  // The listener is called within this call and is kept, so several videos can be closed in turn.
  // Initialize must have come first.
  void CloseVideo(bool isFinished) { tell({Kind::RewardedVideo, Callback::What::Closed, 0, isFinished}); }

  void Initialize(const Setup& given, std::function<void(Callback)> listener) override {
    setup = given;
    tell = std::move(listener);
  }
  bool IsLoaded(Kind kind) const override { return loaded.contains(kind); }
  bool IsPrecached(Kind kind) const override { return precached.contains(kind); }
  void Cache(Kind) override {}
  void Show(Kind kind) override {
    shown.push_back(kind);
    // Banners stay until Hide takes them away, while a video is only noted in `shown`, which keeps
    // its entries after Hide.
    if (kind == Kind::TopBanner || kind == Kind::BottomBanner) banners.insert(kind);
  }
  void Hide(Kind kind) override { banners.erase(kind); }
};

struct ScriptedWindowsStoreAds : IWindowsStoreAds {
  std::map<BannerNetwork, Account> bannerAccounts;
  std::map<InterstitialNetwork, Account> interstitialAccounts;
  // Both keep order and repetitions, so a test can count requests; the account maps hold just the
  // last account for each network.
  std::vector<InterstitialNetwork> requested, shown;

  void InitializeBanner(BannerNetwork network, const Account& account) override { bannerAccounts[network] = account; }
  void InitializeInterstitial(InterstitialNetwork network, const Account& account) override {
    interstitialAccounts[network] = account;
  }
  void RequestInterstitial(InterstitialNetwork network, InterstitialVariant) override { requested.push_back(network); }
  void ShowInterstitial(InterstitialNetwork network) override { shown.push_back(network); }
};

struct ScriptedAnalytics : IAnalytics {
  using Sent = std::pair<std::string, Parameters>;
  bool isBroken = false;
  std::optional<Setup> setup;
  std::vector<Sent> events;

  void Start(const Setup& given) override {
    // Thrown before anything is stored, so a failed Start leaves `setup` as it was. Send does the
    // same with `events`.
    if (isBroken) throw IoError("The analytics service is broken");
    setup = given;
  }
  void Send(const std::string& name, const Parameters& parameters) override {
    if (isBroken) throw IoError("The analytics service is broken");
    events.emplace_back(name, parameters);
  }
};

struct ScriptedSignIn : ISignIn {
  User user;
  std::function<void(bool)> asking;

  void Answer(User answer) {
    user = std::move(answer);
    // The user is replaced before the answer is posted, so LocalUser already agrees with it when
    // the callback runs.
    Completions::Post(std::bind(std::exchange(asking, nullptr), user.isAuthenticated));
  }

  User LocalUser() const override { return user; }
  void Authenticate(std::function<void(bool)> done) override { asking = std::move(done); }
};

// With isBroken set, the three calls of the interface throw before they note anything. Otherwise
// the test plays the user: it calls pressButton for the alert and `answer` for a request, and sets
// isGranted itself, as neither callback changes it.
struct ScriptedPermissions : IPermissions {
  bool isBroken = false, isGranted = false;
  std::string alert;
  std::function<void()> pressButton;
  std::vector<std::string> requested;
  std::function<void(const std::string&, bool)> answer;

  bool IsPermissionGranted(const std::string&) const override {
    Check();
    return isGranted;
  }
  void ShowAlert(const std::string& text, const std::string&, std::function<void()> pressed) override {
    Check();
    alert = text;
    pressButton = std::move(pressed);
  }
  void RequestPermissionAsync(const std::vector<std::string>& permissions,
                              std::function<void(const std::string&, bool)> answered) override {
    Check();
    requested = permissions;
    answer = std::move(answered);
  }
  void Check() const {
    if (isBroken) throw IoError("The permissions are broken");
  }
};

struct ScriptedGallery : IGallery {
  int refusals = 0;  // before a scan succeeds
  std::vector<std::filesystem::path> scans;
  int timesOpened = 0;

  bool ScanMedia(const std::filesystem::path& picture) override {
    scans.push_back(picture);
    // Refused pictures are noted too. With refusals at 2 the calls compare 2, 1 and 0 with zero,
    // so the third succeeds, and so do those after it as the count goes below zero.
    return refusals-- <= 0;
  }
  void Open() override { ++timesOpened; }
};

struct ScriptedReachability : IReachability {
  bool isReachable = true;
  bool IsInternetReachable() const override { return isReachable; }
};

struct ScriptedBrowser : IBrowser {
  std::vector<std::string> opened;
  void Open(const std::string& link) override { opened.push_back(link); }
};

struct ScriptedServices {
  std::shared_ptr<ScriptedBilling> billing = std::make_shared<ScriptedBilling>();
  std::shared_ptr<ScriptedAdMediation> adMediation = std::make_shared<ScriptedAdMediation>();
  std::shared_ptr<ScriptedWindowsStoreAds> windowsStoreAds = std::make_shared<ScriptedWindowsStoreAds>();
  std::shared_ptr<ScriptedAnalytics> analytics = std::make_shared<ScriptedAnalytics>();
  std::shared_ptr<ScriptedSignIn> signIn = std::make_shared<ScriptedSignIn>();
  std::shared_ptr<ScriptedPermissions> permissions = std::make_shared<ScriptedPermissions>();
  std::shared_ptr<ScriptedGallery> gallery = std::make_shared<ScriptedGallery>();
  std::shared_ptr<ScriptedReachability> reachability = std::make_shared<ScriptedReachability>();
  std::shared_ptr<ScriptedBrowser> browser = std::make_shared<ScriptedBrowser>();

  PlatformServices All() const {
    // The values are matched by position, so their order must follow PlatformServices.
    return {billing, adMediation, windowsStoreAds, analytics, signIn, permissions, gallery, reachability, browser};
  }
};
