// All advertising goes through here. It downloads the ad rules, starts the networks that they name and shows what
// they allow. Until that is done, whatever would show an ad starts the session instead.
//
//   AdsManager::StartSession();
//   AdsManager::ShowBannerAd(LocationType::MainMenu);
//   AdsManager::HideAllBannerAds(true);
//
//   _video = AdsManager::RewardedAdDismissed.Subscribe([this](bool finished) { if (finished) Pay(); });
//   if (AdsManager::IsRewardedAdCached()) AdsManager::ShowRewardedAd();
//
// Main thread only, and all events are raised there. Sizes and places are pixels, from the bottom left.
#pragma once

#include <optional>
#include <string_view>

#include "engine/Event.h"
#include "engine/Maths.h"
#include "services/ads/AdConfig.h"

class AdsConfiguration;

namespace AdsManager {

// ---- The session ----

// Returns at once. Does nothing while the phone is offline; after a failure the next call tries again.
void StartSession();
void EndSession();
bool IsSessionStarted();
bool IsConfigAvailable();
bool IsConfigValid();  // some kind of ad has a service

// Whether there are ads besides rewarded videos: not after the player has bought their removal.
bool ShowAds();
// For the rest of this run. The wallet stores it for later ones.
void RemoveAds();

// ---- Banners ----

// Shows the banner of a place where the rules put it. True when a network was asked for one.
bool ShowBannerAd(LocationType location);

// For screens that place their banner themselves: the service that has one for the place, then the banner.
std::optional<AdConfig> GetConfigByLocation(LocationType location, AdsType adsType);
void ShowBannerAd(const AdConfig& adConfig, AdPivot pivot, AdBannerType bannerType, int horizontalOffset,
                  int verticalOffset, int refreshFrequency);

// The cover is the strip behind a banner. Leave it when the next banner follows at once: then no window moves.
void HideAllBannerAds(bool hideCover);

inline Event<AdProvider, AdPivot, int> ShowBannerCover;  // a banner was asked for or told its height
inline Event<Vector2> BannerAdDisplayed;                 // with the place for the button that removes ads
inline Event<bool> BannerAdHide;                         // whether the cover goes too
inline Event<> FailedToLoadBanner;

Vector2 PlaceOfRemoveAdsButton();  // by the last banner, on the screen as it is now
int BannerWidthInPx();
int BannerHeightInPx();  // never shrinks
Color BannerBackgroundColor();
AdProvider ActiveAdProvider();
AdPivot LastAdPivot();
int ReloadOnFailTimeout();  // seconds

// Set by AdsService, read by windows that make room.
bool IsBanneCoverShown();
void SetIsBanneCoverShown(bool isShown);

// ---- Full-screen ads ----

// Shows one, unless the last was too recent or the player has not been here often enough yet.
void ShowFullscreenAd(LocationType location);
// The same, now or as soon as one is loaded.
void ShowFullscreenAdWhenCached(LocationType location);
void PreloadFullscreenAd();
bool IsAnyFullscreenAdCached();
bool IsFullscreenAdCachedForLocation(LocationType location);

inline Event<> FullscreenAdDisplayed, FullscreenAdDismissed;  // the HUD is off between them
bool IsDisplayingFullscreenAds();                             // or a video

// ---- Rewarded videos: also after ads were removed ----

bool IsRewardedAvailable();  // the rules have them
bool IsRewardedAdCached();   // and one is loaded
void ShowRewardedAd();

inline Event<> RewardedAdDisplayed;
inline Event<bool> RewardedAdDismissed;  // whether it was watched to its end

// ---- For StartServices and the session ----

// As at the start of a run: no rules, no networks, no session.
void Reset();
// Takes a document over, see AdsConfiguration. IsConfigAvailable tells whether it was good.
void ParseAdsConfiguration(std::string_view text);
const AdsConfiguration& Configuration();

}  // namespace AdsManager
