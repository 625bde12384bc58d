/*
 * Keeps one loading screen, in instance, and drives its bar, title, cancel button, seasonal
 * pictures and banner. SetProgress stores the goal in Progress, and OnFrame moves _shownProgress
 * up to it, so the two differ while the bar glides. Cancelling runs through OnBack, which tells
 * the listeners and then hides the screen. A change of the safe area fits the strip behind the top
 * banner and loads the pictures again, while the banner itself is placed after a delay from
 * OnStarted.
 */
#include "windows/base/ProgressBar.h"

#include <algorithm>

#include "core/Audio.h"
#include "core/ComponentExtensions.h"
#include "core/log/SLogger.h"
#include "engine/Time.h"
#include "engine/drawing/Graphics.h"
#include "services/ads/AdsManager.h"
#include "windows/base/Backdrop.h"

namespace {

Handle<ProgressBar> instance;

}  // namespace

ProgressBar* ProgressBar::Instance() {
  return instance.Get();
}

ProgressBar& ProgressBar::Get() {
  return instance ? *instance : MakeIn<ProgressBar>(Interface::LastingRoot());
}

void ProgressBar::SetTestInstance(ProgressBar* other) {
  instance = other;
}

void ProgressBar::OnCreated() {
  // A second one leaves before it touches instance or subscribes to anything, so the first stays
  // in charge.
  if (instance) return Object().Destroy();
  instance = this;
  Window::OnCreated();
  Listen(Interface::SafeAreaChanged, [this] { FollowBannerCover(); });
  FollowBannerCover();
}

void ProgressBar::Build(Ui ui) {
  Backdrop::AddTo(ui);
  ui.Image("Fading").FullScreen().Tint(Theme::LoadingShade);
  using namespace WidgetExtensions;
  const Ui seasonal = ui.Layers("SeasonalImages");
  AddSeasonalImage(seasonal, "Top", Pivot::Top, {0.5f, 0.5f, 1, 1});
  AddSeasonalImage(seasonal, "BottomLeft", Pivot::BottomLeft, AnchorRelative::BottomLeft);
  AddSeasonalImage(seasonal, "BottomRight", Pivot::BottomRight, AnchorRelative::BottomRight);
  _bannerBackground = ui.Image("BannerBackground");

  _display = ui.Layers("Display");
  const Ui middle = _display.Column("Middle").Width(Theme::LoadingBar).At(Side::Middle, {0, Theme::Control});
  _title = middle.Title("TitleLabel").Lines(4);
  _gauge = middle.Column("Gauge");
  _bar = _gauge.Bar("Bar").Height(Theme::SmallIcon);
  _percentage = _gauge.Heading("PercentageLabel").Centred();
  _cancel = _display.Button("CancelLoading", Term("Common_CANCEL"), [this] { OnBack(); })
                .At(Side::Bottom, {0, Theme::Padding});
}

// The safe area begins below the top banner's cover.
void ProgressBar::AddSeasonalImage(const Ui& ui, const char* name, Pivot pivot, SideShares place) {
  const Control<Sprite> image = ui.Image(name).Hide();
  // Only the top picture hangs from the safe area, so it alone moves down when a cover appears.
  const AnchorAdvanced anchors(pivot == Pivot::Top ? &Interface::SafeArea() : &Object(), {}, place);
  WidgetExtensions::SetAnchorAdvanced(*image, anchors);
  _seasonalImages.emplace(pivot, std::pair(Handle(*image), anchors));
}

void ProgressBar::ShowSeasonalResources() {
  if (IsShown()) SeasonalTexturesLoader::LoadSeasonalResources("ProgressBar", _seasonalImages);
}

// ---- Progress ----

void ProgressBar::SetProgress(int value, Caption text) {
  // Read before _gauge is shown below. A gauge that was out of sight, as after SetLabel, jumps
  // straight to the value, and so does a falling one: from 40, a 70 glides while a 20 is shown at
  // once.
  const bool isSeen = IsShown() && _gauge.IsShown();
  Progress = value;
  if (!text.IsEmpty()) _title.Set(std::move(text));
  _gauge.Show();
  if (!isSeen || float(value) < _shownProgress) ShowProgress(float(value));
  if (!IsShown()) SetEnabled(true);
}

void ProgressBar::ShowProgress(float percent) {
  _shownProgress = percent;
  _bar->SetValue(percent * 0.01f);
  _percentage.Set(Marked("{0}%", int(percent)));
}

void ProgressBar::OnFrame() {
  constexpr float kMostPerSecond = 50;
  const auto goal = float(Progress);
  // Never past the goal: from 40 to 70 takes about 0.6 seconds.
  if (_shownProgress < goal) ShowProgress(std::min(goal, _shownProgress + kMostPerSecond * Time::FrameSeconds()));
}

void ProgressBar::SetLabel(Caption text) {
  _title.Set(std::move(text));
  _gauge.Hide();
  if (!IsShown()) SetEnabled(true);
}

void ProgressBar::SetEnabled(bool enabled) {
  if (!enabled) {
    Hide();
    return AdsManager::HideAllBannerAds(false);
  }
  Show();
  FinishFadingIn();  // the next frame may be long, and what lies behind is about to go
}

void ProgressBar::SetIsProgressVisible(bool isVisible) {
  _display.SetShown(isVisible);
}

void ProgressBar::OnBack() {
  if (AdsManager::IsDisplayingFullscreenAds()) return;
  Audio::PlayButtonClick();
  // Reset even when the screen is hidden; the listeners hear of it only while it is shown.
  Progress = 0;
  if (!IsShown()) return;
  OnCancelButtonClicked();
  SetEnabled(false);
}

// ---- The banner ----

void ProgressBar::OnStarted() {
  ComponentExtensions::DelayedStart(
      *this, [this] { PlaceBanner(); }, 0.5f);
}

void ProgressBar::PlaceBanner() {
  constexpr int kRefreshSeconds = 120;
  constexpr float kFarthest = 1e6f;                    // pixels: the rules come from outside
  constexpr int kFromBottom = -200, kAtButton = -100;  // percentages that mean places
  const std::optional<AdConfig> config = AdsManager::GetConfigByLocation(LocationType::ProgressBar, AdsType::Banner);
  if (!config) return AdsManager::HideAllBannerAds(true);
  Location place{.bannerType = AdBannerType::UniversalBanner320X50, .refreshFrequency = kRefreshSeconds};
  // A location from the configuration replaces the default as a whole, banner type and refresh
  // time included.
  if (const Location* given = config->FindLocation(LocationType::ProgressBar)) place = *given;

  // Both percentages are of the width: at 1000 pixels across, a y of 10 is 100 pixels.
  Vector2 offset = float(Graphics::Width()) * Vector2(place.x, place.y) / 100.0f;
  if (place.parent == Parent::ProgressBarCancel) {
    const float height = _cancel.GetWidget().Size().y / Interface::UnitsPerPixel();
    const float top = Interface::ToPixels(_cancel.Object().Position()).y + height / 2;
    // The button's upper edge, counted from the bottom of the screen, is used as it stands for
    // kFromBottom; otherwise it becomes a distance from the top.
    offset.y = place.y == kFromBottom ? top : float(Graphics::Height()) - top;
    if (place.y == kFromBottom) {
      place.adPivot = AdPivot::BottomCentered;
    } else if (place.y != kAtButton) {
      // Counted in button heights, with -100 as zero: for a button 80 pixels high, a y of 50 adds
      // 120.
      offset.y += (float(place.y) / 100 + 1) * height;
    }
  } else if (place.parent != Parent::None) {
    SLogger::LogError(LogComponents::Ads, "Inappropriate parent for this location");
  }
  // Bounded while still floats, because converting one that does not fit into an int is undefined.
  const glm::ivec2 pixels = glm::floor(glm::clamp(offset, -kFarthest, kFarthest));
  AdsManager::ShowBannerAd(*config, place.adPivot, place.bannerType, pixels.x, pixels.y, place.refreshFrequency);
}

void ProgressBar::FollowBannerCover() {
  const float height = Interface::SafeInsets().top;
  SceneObject* screen = &Object();
  _bannerBackground.SetShown(height > 0).Tint(AdsManager::BannerBackgroundColor());
  _bannerBackground.GetWidget().SetAnchors({{screen, 0}, {screen, 1}, {screen, 1, -height}, {screen, 1}});
  ShowSeasonalResources();
}
