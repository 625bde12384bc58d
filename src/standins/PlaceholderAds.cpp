/*
 * Answers ad requests with banners and windows drawn on the spot. PlaceholderMediation reports to
 * the one listener given to Initialize, which must therefore come before Show;
 * PlaceholderWindowsStoreAds raises events instead. Both open PlaceholderAdWnd, whose callback
 * says whether its time had run out, and put that into their own terms. A mediation has at most
 * one banner, which is hidden between showings and rebuilt when its side or the safe area changes.
 */
#include "standins/PlaceholderAds.h"

#include "engine/Completions.h"
#include "engine/interface/Panel.h"
#include "engine/platform/Device.h"
#include "services/ads/DisplayMetricsUtil.h"

using What = IAdMediation::Callback::What;

namespace {

constexpr float kIslandSize = 300;

// As a network chooses it, in density-independent units.
Vector2 BannerSize() {
  // The height in units decides, not in pixels: 1440 pixels at two to the unit make 720, and the
  // banner is 728 by 90.
  return DisplayMetricsUtil::PixelToDp(float(Device::Get().screenHeight)) >= 720 ? Vector2(728, 90) : Vector2(320, 50);
}

Ui MakeBanner(Vector2 side) {
  using DisplayMetricsUtil::DpToPixelRound;
  const Vector2 pixels(DpToPixelRound(int(BannerSize().x)), DpToPixelRound(int(BannerSize().y)));
  const Vector2 size = pixels * Interface::UnitsPerPixel();
  const Ui screen = Ui(Interface::LastingRoot()).Layers("PlaceholderBanner").FullScreen();
  screen.Add<Panel>(PhoneWindow::BannerDepth);
  const Ui banner =
      screen.Row("Banner").Panel().Frame("button").Padding(Theme::SmallGap).Size(size).At(side).Gather(0.5f);
  banner.Icon("Icon", "icon", size.y - Theme::Gap);
  banner.Line("Title", Verbatim("Placeholder ad"));
  return screen;
}

}  // namespace

// ---- The mediation network ----

void PlaceholderMediation::Initialize(const Setup& setup, std::function<void(Callback)> listener) {
  _setup = setup;
  _tell = std::move(listener);
  _screen = Interface::SafeAreaChanged.Subscribe([this] {
    if (!_banner || !_banner.IsShown()) return;
    _banner.Destroy();  // it has its size in pixels
    // Makes a new banner only because the old one was destroyed first; for the same kind it would
    // otherwise keep it.
    ShowBanner(_bannerKind);
  });
  // The listener is called before Initialize returns, so it must be ready by then.
  for (Kind kind : {Kind::TopBanner, Kind::Interstitial, Kind::RewardedVideo}) {
    if (IsLoaded(kind)) _tell({kind, What::Loaded, int(BannerSize().y)});
  }
}

bool PlaceholderMediation::IsLoaded(Kind kind) const {
  // While an ad window is open neither fullscreen kind counts as loaded, so Show cannot put a
  // second one over it.
  if (kind == Kind::Interstitial) return _setup.hasInterstitials && !_fullscreen;
  if (kind == Kind::RewardedVideo) return _setup.hasRewardedVideos && !_fullscreen;
  return kind != Kind::SkippableVideo && _setup.hasBanners;
}

void PlaceholderMediation::Show(Kind kind) {
  if (!IsLoaded(kind)) return _tell({kind, What::ShowFailed});
  kind == Kind::TopBanner || kind == Kind::BottomBanner ? ShowBanner(kind) : ShowFullscreen(kind);
  _tell({kind, What::Shown});
}

void PlaceholderMediation::Hide(Kind kind) {
  if (_banner && kind == _bannerKind) _banner.Hide();
}

void PlaceholderMediation::ShowBanner(Kind kind) {
  // Stores the new kind and compares the old one with it: a banner made for the top cannot serve
  // at the bottom.
  if (std::exchange(_bannerKind, kind) != kind) _banner.Destroy();
  if (!_banner) _banner = MakeBanner(kind == Kind::TopBanner ? Side::Top : Side::Bottom);
  _banner.Show();
}

void PlaceholderMediation::ShowFullscreen(Kind kind) {
  const bool isVideo = kind == Kind::RewardedVideo;
  _fullscreen = &PhoneWindow::Open<PlaceholderAdWnd>(isVideo ? PlaceholderAdWnd::VideoSeconds : 0,
                                                     [tell = _tell, kind, isVideo](bool isFinished) {
                                                       // A video seen to its end gives Finished and then
                                                       // Closed; one closed early gives only Closed, with
                                                       // false. The listener is copied in, so the window
                                                       // does not need the mediation to answer.
                                                       if (isVideo && isFinished) tell({kind, What::Finished});
                                                       tell({kind, What::Closed, 0, isFinished});
                                                     });
}

// ---- The Windows store ----

void PlaceholderWindowsStoreAds::RequestInterstitial(InterstitialNetwork network, InterstitialVariant) {
  // The event comes after the call has returned, and not at all if this object is gone by then.
  Completions::Post([self = Handle(this), network] {
    if (self) self->InterstitialReady.Raise(network);
  });
}

void PlaceholderWindowsStoreAds::ShowInterstitial(InterstitialNetwork network) {
  // Runs for 5 seconds, unlike the mediation's interstitial with 0, so closing it early raises
  // InterstitialCancelled.
  PhoneWindow::Open<PlaceholderAdWnd>(PlaceholderAdWnd::VideoSeconds, [self = Handle(this), network](bool isFinished) {
    if (self) (isFinished ? self->InterstitialCompleted : self->InterstitialCancelled).Raise(network);
  });
}

// ---- The ad over the whole screen ----

void PlaceholderAdWnd::Build(Ui ui) {
  SetShade(Theme::OpaqueShade);
  const Ui column = ui.Column("Ad").Panel().Padding(Theme::Padding).Width(Theme::CardWidth).At(Side::Middle);
  column.Icon("Picture", "icon", kIslandSize).At(Side::Middle);
  column.Title("Title", Verbatim("Placeholder ad"));
  _note = column.Text("Note", Verbatim(_seconds > 0 ? "Watch it to its end" : "On a phone a real one would be here"));
  _note.Centred().Tint(Theme::Dim);
  _progress = column.Bar("Progress").SetShown(_seconds > 0);
  // Whether the time has run out is read at the press, before End destroys the window.
  ui.IconButton("Close", "close", [this] { End(std::bind(_closed, !_playing.IsRunning())); }).At(Side::TopRight);
}

void PlaceholderAdWnd::OnShown() {
  if (_seconds <= 0) return;
  auto showEnd = [this] {
    _note.Set(Verbatim("That was all: you may close it")).Tint(Theme::Good);
    Control<UIButtonAdv>(Ui(Object())["Close"])->SetChosen(true);
  };
  _progress->SetValue(0);
  _playing = Tweens::Run(Object(), _seconds, [this](float part) { _progress->SetValue(part); }, {.done = showEnd});
}
