/*
 * Runs the ads on one State, made on first use: fetches the rules, starts the providers, and shows
 * or hides ads on request. A request that comes before the session runs can only start it; an ad
 * may then come at a later request. The start downloads the rules if there are none, starts every
 * provider and preloads full-screen ads. Full-screen ads and videos are first drawn by weight and,
 * if that shows none, taken from the heaviest service that is ready; banners go by the order of
 * services. Providers report back through the handlers that ListenTo subscribes.
 */
#include "services/ads/AdsManager.h"

#include <algorithm>
#include <climits>
#include <cmath>
#include <memory>
#include <vector>

#include "core/Immortal.h"
#include "core/settings/Constants.h"
#include "core/settings/OptionsStorage.h"
#include "engine/Completions.h"
#include "engine/Log.h"
#include "engine/Random.h"
#include "engine/Time.h"
#include "engine/platform/Device.h"
#include "engine/web/Web.h"
#include "services/Downloader.h"
#include "services/ads/AdsConfiguration.h"
#include "services/ads/AdsLog.h"
#include "services/ads/DisplayMetricsUtil.h"
#include "services/platform/PlatformServices.h"

namespace AdsManager {
namespace {

constexpr int kFramesToWaitForRules = 249;

void ListenTo(AbstractAdsProvider& provider);

struct State {
  AdsConfiguration rules;
  bool isConfigAvailable = false;
  // Read once, when the state is made; afterwards only RemoveAds changes it.
  bool showAds = OptionsStorage::ShowAds();
  // Declared after rules and so destroyed before them: the subscriptions go while the events that
  // they belong to still exist.
  std::vector<Subscription> subscriptions;

  RoutineHandle starting;
  bool isSessionStarted = false;

  int bannerWidth = 0, bannerHeight = 0;
  AdProvider activeAdProvider = AdProvider::Stats;
  AdPivot lastAdPivot = AdPivot::TopCentered;
  Vector2 lastOffset{0};
  bool isBannerCoverShown = false;

  // The place of a full-screen ad that was asked for before one was ready. ShowFullscreenAd clears
  // it.
  std::optional<LocationType> locationAwaitingWhenCached;
  // Empty until the first full-screen ad is displayed, so there is no cooldown before it.
  std::optional<double> lastFullscreenTime;
  bool isDisplayingFullscreenAds = false;

  State() {
    // Screens of 720 dp or more in height get a banner of 730 by 90 dp, others 320 by 50. The
    // height is a first guess that a provider's report can raise.
    const bool isTall = DisplayMetricsUtil::PixelToDp(float(Device::Get().screenHeight)) >= 720;
    bannerWidth = DisplayMetricsUtil::DpToPixelRound(isTall ? 730 : 320);
    bannerHeight = DisplayMetricsUtil::DpToPixelRound(isTall ? 90 : 50);
    // ListenTo reaches the state through All(), so no provider may be added before this
    // constructor has returned and current is set.
    subscriptions.push_back(rules.ProviderAdded.Subscribe(ListenTo));
  }
  // The routine is run by Immortal and not by this state, so it is stopped here; otherwise it
  // would go on after Reset with the new State that All() makes.
  ~State() { starting.Stop(); }
};

State* current = nullptr;  // made on first use; at the program's end it stays, since the scenes are gone by then

State& All() {
  if (!current) current = new State;
  return *current;
}

const std::vector<AdConfig>& ConfigsOf(AdsType type) {
  return All().rules.ConfigsOf(type);
}

// Each service of the rules has its provider.
AbstractAdsProvider& ProviderOf(const AdConfig& config) {
  return *All().rules.AdsProviders.at(config.adNetworkName);
}

// ---- The session ----

bool IsOnline() {
  return PlatformServices::Get().reachability->IsInternetReachable();
}

bool IsRunning() {
  return All().isConfigAvailable && All().isSessionStarted;
}

// Whether ads can be shown; if not, they may be the next time.
bool IsRunningElseStart() {
  if (IsRunning()) return true;
  StartSession();
  return false;
}

void TakeAnswer(const WebAnswer& answer, const std::string& url) {
  if (answer.HasSucceeded()) {
    SLogger::Log(LogComponents::Ads, [&] { return AdsConfiguration::WithoutIds(answer.Text()); });
    return ParseAdsConfiguration(answer.Text());
  }
  const std::string error = answer.HasArrived() ? fmt::format("Status {}", answer.status) : answer.error;
  SLogger::LogError(LogComponents::Ads, fmt::format("ERROR: {} {}", error, url));
  // The default rules stand in for a failed download only when online; offline there are still no
  // rules, and the next StartSession tries again.
  if (IsOnline()) ParseAdsConfiguration(PlatformDependentConstants::KestruneAdsDefaultConfig());
}

std::optional<WebTransfer> OpenURL(const std::string& url) {
  try {
    return WebTransfer({.address = url, .maxBytes = Downloader::MaxTextBytes});
  } catch (const std::exception& error) {
    SLogger::LogException(error);
    return std::nullopt;
  }
}

Routine DownloadAdsConfiguration() {
  const std::string url = Constants::KestruneAdsConfigId();
  LogAds("Downloading Ads configuration: {}", url);
  const std::optional<WebTransfer> transfer = OpenURL(url);
  if (!transfer) co_return;
  for (int frames = 0; !transfer->IsDone(); ++frames) {
    // Gives up after 249 waits for a frame, so the real time depends on the frame rate.
    if (frames == kFramesToWaitForRules) co_return LogAds("Timeout !!! Downloading Ads configuration");
    co_await NextFrame();
  }
  TakeAnswer(transfer->Answer(), url);
}

// Good rules are downloaded once in a run.
Routine StartSessionRoutine() {
  if (!All().isConfigAvailable) co_await EndOf(Immortal::Instance().Start(DownloadAdsConfiguration()));
  if (!All().isConfigAvailable) co_return;
  for (const auto& [network, provider] : All().rules.AdsProviders) {
    provider->StartSession(Device::Get().developmentBuild);
  }
  // Must be set before the preload, which otherwise finds no running session and returns without
  // loading.
  All().isSessionStarted = true;
  PreloadFullscreenAd();
}

// Counts a request, and says whether there have been enough of them for such ads to begin.
bool CountRequest(Setting<int>& count, int startFrom) {
  if (count() < INT_MAX) count.Set(count() + 1);
  return count() >= startFrom;
}

// ---- Banners ----

bool MayShowBanner(LocationType location) {
  // Tested before counting, so a request without ads, session or services does not add to the
  // count.
  if (!All().showAds || !IsRunningElseStart() || ConfigsOf(AdsType::Banner).empty()) return false;
  const int startFrom = All().rules.BannerStartFrom;
  LogAds("ShowBannerAd {} AdStartFrom: {}", NameOf(location), startFrom);
  if (CountRequest(OptionsStorage::BannerAdsCallsCount, startFrom)) return true;
  LogAds("Skipping displaying Banner _optionsService.Options.BannerAdsCallsCount: {}; AdStartFrom[AdsTypes.Banner]{}",
         OptionsStorage::BannerAdsCallsCount(), startFrom);
  return false;
}

int PercentOf(int pixels, int percent) {
  // Worked out in double and clamped, since pixels times percent can overflow int. Rounds down: 10
  // percent of 1079 is 107, and -5 percent is -54.
  return int(std::clamp<double>(std::floor(double(pixels) * percent / 100), INT_MIN, INT_MAX));
}

void RaiseShowBannerCover() {
  ShowBannerCover.Raise(All().activeAdProvider, All().lastAdPivot, All().bannerHeight);
}

void DisplayBanner(const AdConfig& config, AdPivot pivot, AdBannerType type, int x, int y, int refreshFrequency) {
  // Stored before the provider is called, since the cover and the place of the button are worked
  // out from these.
  All().activeAdProvider = config.adNetworkName;
  All().lastAdPivot = pivot;
  All().lastOffset = Vector2(x, y);
  ProviderOf(config).ShowBannerAd(type, pivot, x, y, refreshFrequency);
  RaiseShowBannerCover();
}

void OnBannerAdDisplayed(int height) {
  // The height only grows in the life of the state: a report of 100 followed by one of 80 leaves
  // it at 100 or more.
  All().bannerHeight = std::max(All().bannerHeight, height);
  LogAds("BannerAdDisplayed with height {}. Setting offset to {}", height, All().bannerHeight);
  RaiseShowBannerCover();
  BannerAdDisplayed.Raise(PlaceOfRemoveAdsButton());
}

// ---- Full-screen ads and videos ----

// Draws a service by the weights, wherever the ad was asked for. None when the draw falls between two slices.
const AdConfig* GetActiveNetwork(AdsType type) {
  const int total = All().rules.AdTotalWeights.at(type);
  // Without a service the total is 0, and a single one of weight 0 gives 1; one of weight 1 gives
  // 2 and can be drawn.
  if (total < 2) return nullptr;
  const int draw = Random::Int(1, total);
  for (const AdConfig& config : ConfigsOf(type)) {
    if (config.start < draw && draw <= config.end) return &config;
  }
  return nullptr;
}

bool DisplayWeightedRandomFullscreenAd(AdsType type) {
  const AdConfig* config = GetActiveNetwork(type);
  if (!config) {
    LogAds("GetActiveNetwork(AdsTypes.Full) returned null ");
    return false;
  }
  AbstractAdsProvider& provider = ProviderOf(*config);
  // False also when the drawn service has nothing ready, so that the caller can turn to the
  // heaviest ones.
  if (!(type == AdsType::Rewarded ? provider.IsRewardedAdsReady() : provider.IsFullscreenAdsReady())) return false;
  if (type == AdsType::Rewarded) {
    provider.DisplayRewardedAds();
  } else {
    provider.DisplayFullscreenAds();
    provider.PreloadFullscreenAds();
  }
  return true;
}

void DisplayHeaviestFullscreenAd(LocationType location) {
  LogAds("AdsManager - Showing Fullscreen Ad");
  for (const AdConfig& config : ConfigsOf(AdsType::Fullscreen)) {
    // A service that names no places may show its ad anywhere; one that names some needs this one
    // enabled.
    if (!config.locations.empty() && !config.FindEnabledLocation(location)) continue;
    AbstractAdsProvider& provider = ProviderOf(config);
    if (provider.IsFullscreenAdsReady()) return provider.DisplayFullscreenAds();
    provider.PreloadFullscreenAds();
  }
}

AbstractAdsProvider* HeaviestWithVideo() {
  for (const AdConfig& config : ConfigsOf(AdsType::Rewarded)) {
    if (ProviderOf(config).IsRewardedAdsReady()) return &ProviderOf(config);
  }
  return nullptr;
}

// With a cooldown of 60, an ad displayed at second 100 blocks others until just before 160.
bool IsCoolingDown() {
  return All().lastFullscreenTime && Time::Seconds() - *All().lastFullscreenTime < All().rules.FullscreenCooldown;
}

void OnReceivedInterstitialAd() {
  LogAds("Ads Manager - OnReceivedInterstitialAd");
  const std::optional<LocationType> location = All().locationAwaitingWhenCached;
  // The ad may have come for a service that does not serve the awaited place; then the wait goes
  // on.
  if (!location || !IsFullscreenAdCachedForLocation(*location)) return;
  LogAds("Ads Manager - OnReceivedInterstitialAd: received for location: {}", NameOf(*location));
  ShowFullscreenAd(*location);
}

void OnFullscreenAdDisplayed() {
  // The cooldown runs from the moment this handler is called, not from the dismissal.
  // OnRewardedAdDisplayed leaves the time alone, so it does not start one.
  All().lastFullscreenTime = Time::Seconds();
  LogAds("AdsManager - IsDisplayingFullscreenAds = true;");
  All().isDisplayingFullscreenAds = true;
  FullscreenAdDisplayed.Raise();
}

void OnFullscreenAdDismissed() {
  LogAds("AdsManager - IsDisplayingFullscreenAds = false;");
  All().isDisplayingFullscreenAds = false;
  FullscreenAdDismissed.Raise();
}

void OnRewardedAdDisplayed() {
  All().isDisplayingFullscreenAds = true;
  RewardedAdDisplayed.Raise();
}

void OnRewardedAdDismissed(bool finished) {
  All().isDisplayingFullscreenAds = false;
  if (RewardedAdDismissed.HasHandlers()) Completions::Post([finished] { RewardedAdDismissed.Raise(finished); });
}

// Full-screen ads are told in the next frame: a provider may report one from inside the call that shows it.
void ListenTo(AbstractAdsProvider& provider) {
  std::vector<Subscription>& subscriptions = All().subscriptions;
  if (All().showAds) {
    subscriptions.push_back(
        provider.FullscreenAdDisplayed.Subscribe([] { Completions::Post(OnFullscreenAdDisplayed); }));
    subscriptions.push_back(
        provider.FullscreenAdDismissed.Subscribe([] { Completions::Post(OnFullscreenAdDismissed); }));
    subscriptions.push_back(provider.BannerAdDisplayed.Subscribe(OnBannerAdDisplayed));
    subscriptions.push_back(provider.FailedToLoadBanner.Subscribe([] { FailedToLoadBanner.Raise(); }));
    subscriptions.push_back(provider.ReceivedInterstitialAd.Subscribe(OnReceivedInterstitialAd));
  }
  if (AdsTypeExtensions::HasFlag(provider.EnabledAdsTypes(), AdsType::Rewarded)) {
    subscriptions.push_back(provider.RewardedAdsDissmised.Subscribe(OnRewardedAdDismissed));
    subscriptions.push_back(provider.RewardedAdsDisplayed.Subscribe(OnRewardedAdDisplayed));
  }
}

}  // namespace

// ---- The session ----

void StartSession() {
  // Can be called at each request: it does nothing while a session or its start is under way, or
  // when offline.
  if (All().isSessionStarted || All().starting.IsRunning() || !IsOnline()) return;
  All().starting = Immortal::Instance().Start(StartSessionRoutine());
}

// The rules stay, so the next session starts without a download if they were good.
void EndSession() {
  for (const auto& [network, provider] : All().rules.AdsProviders) provider->EndSession();
  All().isSessionStarted = false;
}

bool IsSessionStarted() {
  return All().isSessionStarted;
}
bool IsConfigAvailable() {
  return All().isConfigAvailable;
}
bool IsConfigValid() {
  return !All().rules.AdConfigs.empty();
}
bool ShowAds() {
  return All().showAds;
}

void RemoveAds() {
  Log::Info("Removing ads!!");
  // Set first, so that no listener of the hiding can bring up a new banner. The stored option is
  // not written here.
  All().showAds = false;
  HideAllBannerAds(true);
}

void Reset() {
  // current is cleared before the deletion, so code that runs during it does not meet a
  // half-destroyed State. The next call of All() builds a new one.
  delete std::exchange(current, nullptr);
}

void ParseAdsConfiguration(std::string_view text) {
  // A failed document clears the flag even when earlier rules were good, and IsRunning is false
  // from then on until a good one is parsed.
  All().isConfigAvailable = All().rules.Parse(text, All().showAds);
}

const AdsConfiguration& Configuration() {
  return All().rules;
}

// ---- Banners ----

bool ShowBannerAd(LocationType location) {
  if (!MayShowBanner(location)) return false;
  const std::optional<AdConfig> config = GetConfigByLocation(location, AdsType::Banner);
  if (!config) return false;
  // Cannot be null: GetConfigByLocation returns only a service whose first place of that type is
  // enabled.
  const Location& place = *config->FindEnabledLocation(location);
  DisplayBanner(*config, place.adPivot, place.bannerType, PercentOf(Device::Get().screenWidth, place.x),
                PercentOf(Device::Get().screenHeight, place.y), place.refreshFrequency);
  return true;
}

std::optional<AdConfig> GetConfigByLocation(LocationType location, AdsType adsType) {
  if (!IsRunning()) return std::nullopt;
  for (const AdConfig& config : ConfigsOf(adsType)) {
    const Location* place = config.FindLocation(location);
    if (!place) break;  // what the heavier service does not name, the lighter ones do not get
    // A place that is named but disabled passes the request on to the next lighter service.
    if (!place->enabled) continue;
    const bool isReady = ProviderOf(config).IsBannerAdsReady();
    LogAds("AdsProviders[adsConfig.AdNetworkName].IsBannerAdsReady {}", TrueOrFalse(isReady));
    if (isReady) return config;
  }
  return std::nullopt;
}

// For a caller that picks service and position itself; offsets are pixels here, not percent. The
// network of the service must have a provider, or the lookup throws. The request counts towards
// BannerStartFrom as in the other overload.
void ShowBannerAd(const AdConfig& adConfig, AdPivot pivot, AdBannerType bannerType, int horizontalOffset,
                  int verticalOffset, int refreshFrequency) {
  if (!MayShowBanner(LocationType::None)) return;
  DisplayBanner(adConfig, pivot, bannerType, horizontalOffset, verticalOffset, refreshFrequency);
}

void HideAllBannerAds(bool hideCover) {
  if (!IsRunning()) return;
  LogAds("AdsManager - HideAllBannerAds; hideCover: {}", TrueOrFalse(hideCover));
  for (const auto& [network, provider] : All().rules.AdsProviders) provider->HideBannerAds();
  BannerAdHide.Raise(hideCover);
}

// The banner's upper corner that points to the middle of the screen, or its right one.
Vector2 PlaceOfRemoveAdsButton() {
  const Vector2 screen(Device::Get().screenWidth, Device::Get().screenHeight);
  const Vector2 banner(All().bannerWidth, All().bannerHeight), offset = All().lastOffset;
  // Here y counts from the bottom of the screen. On 1920 by 1080 with a banner of 730 by 90 and no
  // offset, TopCentered gives (1325, 1080), TopRight (1190, 1080) and BottomLeft (730, 90).
  const float left = banner.x + offset.x, right = screen.x - left, centered = (screen.x + banner.x) * 0.5f + offset.x;
  const float top = screen.y - offset.y, bottom = banner.y + offset.y;
  // clang-format off
  switch (All().lastAdPivot) {
    case AdPivot::TopCentered:    return {centered, top};
    case AdPivot::TopLeft:        return {left, top};
    case AdPivot::TopRight:       return {right, top};
    case AdPivot::BottomCentered: return {centered, bottom};
    case AdPivot::BottomLeft:     return {left, bottom};
    case AdPivot::BottomRight:    return {right, bottom};
    default:                      return {0, 0};
  }
  // clang-format on
}

int BannerWidthInPx() {
  return All().bannerWidth;
}
int BannerHeightInPx() {
  return All().bannerHeight;
}
Color BannerBackgroundColor() {
  return All().rules.BannerBackgroundColor;
}
AdProvider ActiveAdProvider() {
  return All().activeAdProvider;
}
AdPivot LastAdPivot() {
  return All().lastAdPivot;
}
int ReloadOnFailTimeout() {
  return All().rules.ReloadOnFailTimeout;
}
bool IsBanneCoverShown() {
  return All().isBannerCoverShown;
}
void SetIsBanneCoverShown(bool isShown) {
  All().isBannerCoverShown = isShown;
}

// ---- Full-screen ads ----

void ShowFullscreenAd(LocationType location) {
  All().locationAwaitingWhenCached.reset();
  LogAds("AdsManager - FullscreenAdCached ShowAds: {}; IsConfigAvailable: {}; IsSessionStarted: {}",
         TrueOrFalse(All().showAds), TrueOrFalse(All().isConfigAvailable), TrueOrFalse(All().isSessionStarted));
  // The cooldown is tested before counting, so requests during it do not bring FullscreenStartFrom
  // nearer.
  if (!All().showAds || !IsRunningElseStart() || ConfigsOf(AdsType::Fullscreen).empty() || IsCoolingDown()) return;

  const int startFrom = All().rules.FullscreenStartFrom;
  if (!CountRequest(OptionsStorage::FullscreenAdsCallsCount, startFrom)) {
    return LogAds(
        "Skipping displaying Fullscreen _optionsService.Options.FullscreenAdsCallsCount: {}; "
        "AdStartFrom[AdsTypes.Full]{}",
        OptionsStorage::FullscreenAdsCallsCount(), startFrom);
  }
  // The draw does not look at the location; only the fallback does.
  if (!DisplayWeightedRandomFullscreenAd(AdsType::Fullscreen)) DisplayHeaviestFullscreenAd(location);
}

void ShowFullscreenAdWhenCached(LocationType location) {
  if (!All().showAds) return;
  LogAds("AdsManager - ShowFullscreenAdWhenCached");
  if (IsFullscreenAdCachedForLocation(location)) return ShowFullscreenAd(location);
  LogAds("AdsManager - ShowFullscreenAdWhenCached: not cached yet... waiting");
  PreloadFullscreenAd();
  // One place at a time: a later request replaces it. OnReceivedInterstitialAd takes it up.
  All().locationAwaitingWhenCached = location;
}

void PreloadFullscreenAd() {
  if (!IsRunningElseStart()) return;
  LogAds("AdsManager - Preload Fullscreen Ads");
  for (const AdConfig& config : ConfigsOf(AdsType::Fullscreen)) ProviderOf(config).PreloadFullscreenAds();
}

bool IsAnyFullscreenAdCached() {
  return std::ranges::any_of(All().rules.AdsProviders,
                             [](const auto& entry) { return entry.second->IsFullscreenAdsReady(); });
}

bool IsFullscreenAdCachedForLocation(LocationType location) {
  const std::vector<AdConfig>& configs = ConfigsOf(AdsType::Fullscreen);
  if (configs.empty()) return false;
  if (location == LocationType::None) return IsAnyFullscreenAdCached();
  const bool isCached = std::ranges::any_of(configs, [=](const AdConfig& config) {
    return config.FindEnabledLocation(location) && ProviderOf(config).IsFullscreenAdsReady();
  });
  LogAds("AdsManager - FullscreenAdCached For '{}' Location: {}", NameOf(location), TrueOrFalse(isCached));
  return isCached;
}

bool IsDisplayingFullscreenAds() {
  return All().isDisplayingFullscreenAds;
}

// ---- Rewarded videos ----

bool IsRewardedAvailable() {
  // ShowAds plays no part here, so videos stay on offer after ads are removed.
  return !ConfigsOf(AdsType::Rewarded).empty();
}

bool IsRewardedAdCached() {
  if (!IsRewardedAvailable()) return false;
  const bool isCached = HeaviestWithVideo() != nullptr;
  LogAds("AdsManager - RewardedAdCached: {}", TrueOrFalse(isCached));
  return isCached;
}

void ShowRewardedAd() {
  LogAds("AdsManager - ShowRewardedAd IsConfigAvailable: {}; IsSessionStarted: {}",
         TrueOrFalse(All().isConfigAvailable), TrueOrFalse(All().isSessionStarted));
  // The draw itself shows the video; the lines below are reached only when it showed none.
  if (!IsRunningElseStart() || !IsRewardedAvailable() || DisplayWeightedRandomFullscreenAd(AdsType::Rewarded)) return;
  LogAds("AdsManager - Showing Rewarded Ad");
  if (AbstractAdsProvider* provider = HeaviestWithVideo()) provider->DisplayRewardedAds();
}

}  // namespace AdsManager
