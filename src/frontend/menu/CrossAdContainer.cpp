/*
 * Asks the server for a configuration, makes a tile for each entry and shows one at a time. Show
 * and the answer may come in either order: a Show that is too early is remembered in _needToShow,
 * and ShowWhenReady makes good on it. After that _nextItemIndex walks round the list. A click
 * takes out the tiles that share its link.
 */
#include "frontend/menu/CrossAdContainer.h"

#include <algorithm>
#include <utility>

#include "core/log/SLogger.h"
#include "core/settings/Constants.h"
#include "engine/Random.h"
#include "frontend/menu/BuiltInCrossAd.h"
#include "frontend/menu/DownloadedCrossAd.h"
#include "services/Downloader.h"

CrossAdContainer& CrossAdContainer::Make(Ui layers) {
  return *layers.Child<Widget>("CrossAdContainer", Vector2(0)).At(Side::TopLeft).Hide().Add<CrossAdContainer>();
}

// ---- Which tiles there are ----

void CrossAdContainer::OnCreated() {
  constexpr LogComponents kLog = LogComponents::CrossAdsConfiguration;
  Downloader& downloader = Downloader::Instance();
  // The downloader is shared and its events reach every listener, so the address of this container
  // marks its own request.
  const std::string tag = fmt::format("CrossAdContainer {}", fmt::ptr(this));
  Listen(downloader.GetRequestSent, [this, tag](const std::string& text, const std::string& meta) {
    if (meta != tag) return;
    SLogger::Log(kLog, "Configuration downloaded: " + text);
    ProcessConfiguration(CrossAdsConfiguration::DeserializeConfiguration(text));
  });
  Listen(downloader.GetRequestError, [this, tag](const std::string& error, const std::string& meta) {
    if (meta != tag) return;
    SLogger::Log(kLog, "Error on configuration download: " + error);
    ProcessConfiguration({});
  });
  // Sent last, when both listeners are in place.
  downloader.SendGetRequest(Constants::CrossAdsConfigURL(), tag);
  SLogger::Log(kLog, "Downloading configuration: " + Constants::CrossAdsConfigURL());
}

void CrossAdContainer::ProcessConfiguration(CrossAdsConfiguration configuration) {
  configuration.PostProcess();
  _adToShowFirstId = configuration.adToShowFirstId;
  const std::vector<std::string>& builtIn = configuration.builtInAds->items;
  if (builtIn.empty() && configuration.xmlCrossAds.empty()) return Object().Destroy();

  // The order is fixed here, whatever the configuration's order, and a name given twice still
  // makes one tile.
  if (std::ranges::count(builtIn, "Build")) AddTile<BuildCrossAd>("Build");
  if (std::ranges::count(builtIn, "Multiplayer")) AddTile<MultiplayerCrossAd>("Multiplayer");
  if (std::ranges::count(builtIn, "PVP")) AddTile<PVPCrossAd>("PVP");
  for (const XMLCrossAd& ad : configuration.xmlCrossAds) {
    Listen(AddTile<DownloadedCrossAd>(ad.TileName(), ad).Ready, [this](CrossAd& tile) {
      if (MayComeFirst(tile)) ShowWhenReady();
    });
  }
  // Built-in tiles are ready from the start and raise no event, so they are asked here once.
  if (std::ranges::any_of(_allAds, [&](CrossAd* tile) { return tile->IsReady() && MayComeFirst(*tile); }))
    ShowWhenReady();
}

template <typename Kind, typename... Args>
Kind& CrossAdContainer::AddTile(std::string name, Args&&... args) {
  const Ui background = Ui(Object()).Image(std::move(name)).Free().Size(Vector2(CrossAd::Size));
  Kind& tile = *background.Add<Kind>(std::forward<Args>(args)...);
  Listen(tile.Clicked, [this](CrossAd& clicked) { CrossAdOnClicked(clicked); });
  _allAds.push_back(&tile);
  return tile;
}

// ---- Which one is shown ----

bool CrossAdContainer::MayComeFirst(const CrossAd& tile) const {
  return _adToShowFirstId == CrossAdsConfiguration::RandomAdId || _adToShowFirstId == tile.Id();
}

void CrossAdContainer::ShowWhenReady() {
  const auto first = std::ranges::find_if(_allAds, [&](CrossAd* tile) { return MayComeFirst(*tile); });
  if (first == _allAds.end()) {
    _nextItemIndex = -1;
  } else {
    const bool isRandom = _adToShowFirstId == CrossAdsConfiguration::RandomAdId;
    // The random choice is among all tiles, ready or not; ShowAd moves on from one that is not.
    _nextItemIndex = isRandom ? Random::Int(0, int(_allAds.size())) : int(first - _allAds.begin());
  }
  // Without a waiting Show this only sets where the next one starts; a tile on display stays.
  if (std::exchange(_needToShow, false)) Show();
}

void CrossAdContainer::Show() {
  _needToShow = _nextItemIndex == -1;
  if (_needToShow) return;
  Object().SetActive(true);
  ShowAd(size_t(_nextItemIndex));
}

void CrossAdContainer::Close() {
  Object().SetActive(false);
  // Otherwise a late configuration would bring a tile up after the corner was closed.
  _needToShow = false;
}

void CrossAdContainer::ShowAd(size_t index) {
  for (CrossAd* tile : _allAds) tile->SetEnabled(false);
  // Looks at each tile once at most. With three tiles and an index of 3 it wraps to 0, and after
  // showing that one the next index is 1. When none is ready, all stay off and the index keeps its
  // value.
  for (size_t tries = 0; tries < _allAds.size(); ++tries, ++index) {
    if (index >= _allAds.size()) index = 0;
    if (!_allAds[index]->IsReady()) continue;
    _allAds[index]->SetEnabled(true);
    _nextItemIndex = int(index) + 1;
    return;
  }
}

void CrossAdContainer::CrossAdOnClicked(CrossAd& tile) {
  Clicked.Raise(tile);
  // A listener may have destroyed the container.
  if (Object().IsDestroyed()) return;
  tile.SetEnabled(false);
  // The built-in tiles have one link in common, so a click on one takes all of them out. The
  // objects stay; only the list forgets them.
  std::erase_if(_allAds, [url = tile.URL()](CrossAd* other) { return other->URL() == url; });
}
