// The loading screen. There is one, and it lives from the menu into the game.
//
//   ProgressBar& bar = ProgressBar::Get();
//   Listen(bar.CancelButtonClicked, [this] { GiveUp(); });
//   bar.SetProgress(40, Term("MainMenu_LOADING"));
//   bar.SetEnabled(false);
#pragma once

#include "ui/Window.h"
#include "windows/base/SeasonalTexturesLoader.h"

class ProgressBar : public Window {
 public:
  static ProgressBar* Instance();  // none until one is made; a second one destroys itself
  static ProgressBar& Get();       // makes it when there is none
  static void SetTestInstance(ProgressBar* instance);

  // Both show it. Without a text the title stays. While the bar is seen it glides up to the value.
  virtual void SetProgress(int value, Caption text = {});
  void SetLabel(Caption text);  // without the bar
  int Progress = 0;             // the last one, 0 to 100
  void Reset() { Progress = 0; }

  bool Enabled() const { return IsShown(); }
  virtual void SetEnabled(bool enabled);  // hiding it hides the banners, but not their cover
  // When false, the backdrop lies over title, bar and button.
  void SetIsProgressVisible(bool isVisible);

  // By the button or the back key; the screen then hides.
  Event<> CancelButtonClicked;
  virtual void OnCancelButtonClicked() { CancelButtonClicked.Raise(); }
  void OnBack() override;

  // While it is shown: asks for the pictures of the view "ProgressBar".
  void ShowSeasonalResources();

  void OnCreated() override;
  void OnStarted() override;
  void OnFrame() override;

 protected:
  void Build(Ui ui) override;
  void OnShown() override { ShowSeasonalResources(); }

 private:
  void ShowProgress(float percent);
  void AddSeasonalImage(const Ui& ui, const char* name, Pivot pivot, SideShares place);
  void PlaceBanner();
  void FollowBannerCover();

  Ui _display, _title, _gauge, _percentage, _cancel, _bannerBackground;
  Control<FillBar> _bar;
  float _shownProgress = 0;
  SeasonalImages _seasonalImages;
};
