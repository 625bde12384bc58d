// The ad rules in force, with the providers that they name. They come from a document of the ads server:
//
//   <services bannerBackgroundColor="AARRGGBB" fullscreenCooldown="60" bannerStartFrom="15" fullscreenStartFrom="5"
//             minMemorySizeForMediationFullscreen="0" minMemorySizeForMediationBanner="0">
//     <service type="Banner">                           or Fullscreen, Rewarded
//       <name>mediation</name><weight>100</weight><id>top-KEY</id>
//       <loc name="MainMenu" enabled="1" x="0" y="0" pivot="TopCentered" size="1" freq="120"
//            parent="None" parent2="Hotbar" ReloadOnFail="10"/>
//     </service>
//   </services>
//
// Elements are found at any depth. A name of a type, a provider, a parent or a pivot may begin with a small letter;
// one that is unknown is logged and counts as the value 0. A `loc` with an unknown name or size is dropped.
#pragma once

#include <map>
#include <memory>
#include <string>
#include <string_view>
#include <vector>

#include "engine/Event.h"
#include "engine/Maths.h"
#include "services/ads/AbstractAdsProvider.h"
#include "services/ads/AdConfig.h"

namespace pugi {
class xml_node;
}

class AdsConfiguration {
 public:
  // False when the document is no good; the providers and weights that it had brought by then stay. A kind of ad that
  // it does not name keeps its services. Without `showAds`, only providers of rewarded videos are made.
  bool Parse(std::string_view text, bool showAds);
  Event<AbstractAdsProvider&> ProviderAdded;

  // The document for the log: ids are keys, and masked.
  static std::string WithoutIds(std::string_view text);

  // The services for a kind of ad, the heaviest first.
  const std::vector<AdConfig>& ConfigsOf(AdsType type) const;
  // None when it was never made.
  AbstractAdsProvider* ProviderOf(AdProvider network) const;

  std::map<AdsType, std::vector<AdConfig>> AdConfigs;
  std::map<AdProvider, std::unique_ptr<AbstractAdsProvider>> AdsProviders;
  // The end of the last service's slice, and 1. No document sets it back.
  std::map<AdsType, int> AdTotalWeights{{AdsType::Banner, 0}, {AdsType::Fullscreen, 0}, {AdsType::Rewarded, 0}};

  // From which request on, counted since the game was installed, such ads are shown.
  int BannerStartFrom = 0, FullscreenStartFrom = 0;
  int FullscreenCooldown = 0;    // seconds
  int ReloadOnFailTimeout = 60;  // seconds
  Color BannerBackgroundColor{0, 0, 0, 0};

 private:
  struct Service;

  bool ReadDocument(pugi::xml_node root, bool showAds);
  void ReadGlobalRules(pugi::xml_node root);
  void ReadBannerBackgroundColor(pugi::xml_node root);
  AbstractAdsProvider* AddProvider(const Service& service, AdsType types, bool showAds);
  AdsType WithinMemory(AdsType types) const;
  static std::unique_ptr<AbstractAdsProvider> CreateAdsProvider(AdProvider network);
  std::vector<Location> ReadLocations(pugi::xml_node service, AdsType type);
  AdConfig NextSlice(const Service& service, std::vector<Location> locations);

  int _minMemorySizeForMediationFullscreen = 0, _minMemorySizeForMediationBanner = 0;  // MB
};
