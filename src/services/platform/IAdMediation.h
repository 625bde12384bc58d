// The ad network that serves banners, full-screen ads and rewarded videos. It loads them by itself.
#pragma once

#include <functional>
#include <string>
#include <vector>

class IAdMediation {
 public:
  enum class Kind { TopBanner, BottomBanner, Interstitial, RewardedVideo, SkippableVideo };

  struct Setup {
    std::string appKey;
    bool isTestMode = false;
    bool logsVerbosely = false;
    bool mutesVideosWithCalls = false;
    bool checksLocationPermission = true;
    std::vector<std::string> disabledNetworks;
    bool hasBanners = false, hasInterstitials = false, hasRewardedVideos = false;
  };

  struct Callback {
    enum class What { Loaded, FailedToLoad, Shown, ShowFailed, Clicked, Expired, Finished, Closed };
    Kind kind;
    What what;
    int height = 0;           // of a banner that was loaded, in density-independent units
    bool isFinished = false;  // a video that was closed had been watched to its end
  };

  virtual ~IAdMediation() = default;

  // The listener may be called on any thread.
  virtual void Initialize(const Setup& setup, std::function<void(Callback)> listener) = 0;

  virtual bool IsLoaded(Kind kind) const = 0;
  virtual bool IsPrecached(Kind kind) const = 0;  // a lesser ad, at hand until the real one is loaded
  virtual void Cache(Kind kind) = 0;
  virtual void Show(Kind kind) = 0;
  virtual void Hide(Kind kind) = 0;
};
