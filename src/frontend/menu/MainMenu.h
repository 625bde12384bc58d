// What the player sees first: the backdrop, the logo and the main buttons. It tells which button was pressed, dims
// itself behind other windows, and keeps the dialogs that all flows of the menu share. What the buttons lead to is the
// matter of those flows; BuildMenu.cpp shows them all.
//
//   menu.SetMainButtonsState(false);
//   menu.SetLoaderState(true, MainMenu::Fade::Light);
//   ...
//   menu.SetLoaderState(false);
//   co_await menu.MessageWnd().Show(title, text);
//   menu.SetMainButtonsState(true);
#pragma once

#include <functional>
#include <optional>
#include <vector>

#include "windows/base/Dialogs.h"
#include "windows/base/Loader.h"
#include "windows/base/SeasonalTexturesLoader.h"

class CrossAd;
class CrossAdContainer;

class MainMenu : public Window, public Dialogs {
 public:
  MainMenu() : Window(Role::Behind) {}

  Event<> SinglePlayerClicked, MultiPlayerClicked, SkinClicked, OptionsClicked, StoreClicked, HelpClicked;
  Event<> ProblemReportClicked;

  // Buttons, logo, tiles and all else but the backdrop. Showing them lifts the fade and asks for the menu's banner.
  void SetMainButtonsState(bool state);
  bool AreMainButtonsShown() const { return _main.IsShown(); }

  // ---- Dimmed and busy ----
  struct Fade {
    static constexpr float Light = 0.4f, Dark = 0.6f, Black = 1;
    static constexpr float Seconds = 0.3f;
  };
  // Dims the menu to this alpha, or lifts the fade from there.
  void SetFadeSpriteState(bool state, float alpha);
  // The spinner; with an alpha, the fade too.
  void SetLoaderState(bool state, std::optional<float> alpha = {});
  bool IsLoaderShown() const { return _loader->Enabled(); }

  // ---- Windows ----

  // A page of the menu, made on first use. It has no shade of its own, since the fade lies behind it.
  template <typename T, typename... Args>
  static T& Page(Handle<T>& page, Args&&... args);

  // Makes way for the store. Each flow hears of it, hides its own windows and stops.
  void CloseAllWindows();
  Event<> ClosingAllWindows;

 protected:
  void Build(Ui ui) override;

 private:
  void BuildSeasonalImages(const Ui& ui);
  void BuildButtons(const Ui& column);
  void BuildCorners(const Ui& layers);
  void BuildLanguageList(const Ui& row);
  void OnTileClicked(CrossAd& tile);
  void FollowBannerCover();

  Ui _main, _seasonal, _socialAuthButton;
  std::vector<Ui> _buttonRows;
  Control<Sprite> _fadeSprite;
  Control<Loader> _loader;
  Tween _fading;
  Handle<CrossAdContainer> _tiles;
  SeasonalImages _seasonalImages;
};

template <typename T, typename... Args>
T& MainMenu::Page(Handle<T>& page, Args&&... args) {
  if (!page) MakeOnce(page, std::forward<Args>(args)...).SetShade(Theme::Clear);
  return *page;
}
