// The corner of the main menu in which one tile at a time promotes another game. Which tiles there are, it asks the ads
// server as soon as it is made; without an answer they are the three built-in ones.
//
//   Handle<CrossAdContainer> tiles = CrossAdContainer::Make(ui);   // it destroys itself when there are no tiles
//   Listen(tiles->Clicked, [this](CrossAd& tile) { Open(tile.URL()); });
//   if (tiles) tiles->Show();                                      // each time the next one
#pragma once

#include <string>
#include <vector>

#include "frontend/menu/CrossAd.h"
#include "services/promotion/CrossAdsConfiguration.h"

class CrossAdContainer : public Component {
 public:
  // In the top left corner of a window's layers.
  static CrossAdContainer& Make(Ui layers);

  // Now, or as soon as a first tile is chosen. One that is not ready is skipped.
  void Show();
  void Close();
  bool Enabled() const { return Object().IsSwitchedOn(); }

  // Afterwards the tile goes, and no tile with its link is shown again. Its object's name is what analytics calls it.
  Event<CrossAd&> Clicked;

  // The built-in tiles first, then the downloaded ones.
  const std::vector<CrossAd*>& AllAds() const { return _allAds; }

  void OnCreated() override;

 private:
  void ProcessConfiguration(CrossAdsConfiguration configuration);
  template <typename Kind, typename... Args>
  Kind& AddTile(std::string name, Args&&... args);
  bool MayComeFirst(const CrossAd& tile) const;
  void ShowWhenReady();
  void ShowAd(size_t index);
  void CrossAdOnClicked(CrossAd& tile);

  std::vector<CrossAd*> _allAds;  // on children
  int _adToShowFirstId = CrossAdsConfiguration::RandomAdId;
  int _nextItemIndex = -1;  // none is chosen
  bool _needToShow = false;
};
