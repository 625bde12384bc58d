/*
 * Builds the menu's window and switches its states. Most buttons only raise an event, which the
 * flows answer; links to other games, the rating and the privacy policy open in the browser from
 * here. What SetMainButtonsState shows and hides together lies in _main and _seasonal, while the
 * fade and the loader have switches of their own. Changes of the safe area come in through
 * FollowBannerCover.
 */
#include "frontend/menu/MainMenu.h"

#include <algorithm>

#include "core/Audio.h"
#include "core/settings/Constants.h"
#include "core/settings/DeviceInfo.h"
#include "core/settings/OptionsStorage.h"
#include "core/text/LanguageWrapper.h"
#include "core/text/StringUtils.h"
#include "frontend/menu/CrossAdContainer.h"
#include "services/ads/AdsManager.h"
#include "services/platform/PlatformServices.h"
#include "services/platform/SocialAuth.h"
#include "services/reports/AnalyticsWrapper.h"
#include "ui/UITextureMakeRoll.h"
#include "windows/base/Backdrop.h"

namespace ThisBuild = PlatformDependentConstants;

namespace {

void Open(const std::string& link) {
  PlatformServices::Get().browser->Open(link);
}

// The type tells analytics where the click came from: "MainMenuButton" for the button, or the
// tile's object name, such as "PVP".
void FollowCrossAd(const std::string& link, const std::string& type) {
  Open(link);
  AnalyticsWrapper::LogEventWithParameters("CrossAdClicked", {{"Type", type}});
}

// Holds the event by reference, so the event must live as long as the button.
Ui::Action ClickAndRaise(Event<>& event) {
  return [&event] {
    Audio::PlayButtonClick();
    event.Raise();
  };
}

}  // namespace

// ---- What is on it ----

void MainMenu::Build(Ui ui) {
  Backdrop::AddTo(ui);
  BuildSeasonalImages(ui);
  _fadeSprite = ui.Image("Fade").FullScreen().Tint(Theme::Black).Alpha(0);

  // The logo, the buttons, the corners and the tile go in here and vanish together; the backdrop,
  // the fade and the loader stay outside it.
  _main = ui.Layers("Main");
  const Ui middle = _main.Column("Middle").At({0.5f, Wishes::kStretched});
  const Vector2 logo = Pictures::SizeOf(Pictures::Get("title"));
  // Scaled to a fixed width with its shape kept: a picture of 400 by 100 gets a height of a
  // quarter of LogoWidth.
  middle.Layers("Above")
      .Flex()
      .Image("Logo", "title")
      .Size(logo * Theme::LogoWidth / logo.x)
      .At(Side::Middle)
      .Add<UITextureMakeRoll>();
  BuildButtons(middle.Column("Buttons"));
  middle.Layers("Below").Height(Theme::SmallestTouch);
  BuildCorners(_main);
  _tiles = CrossAdContainer::Make(_main);
  // The container destroys itself when there are no tiles, so the handle is tested before each use
  // that does not come from the container itself.
  if (_tiles) Listen(_tiles->Clicked, [this](CrossAd& tile) { OnTileClicked(tile); });

  _loader = Loader::AddTo(ui);
  Listen(Interface::SafeAreaChanged, [this] { FollowBannerCover(); });
  // The event tells only of changes, so the first state is set by hand.
  FollowBannerCover();
}

// The upper one hangs below a banner's cover.
void MainMenu::BuildSeasonalImages(const Ui& ui) {
  using namespace WidgetExtensions;
  // Layer and pictures start hidden. The map gives the loader each picture by its pivot, together
  // with the place where it belongs.
  _seasonal = ui.Layers("SeasonalImages").Hide();
  const auto add = [this](const char* name, Pivot pivot, SideShares place) {
    const Control<Sprite> image = _seasonal.Image(name).Hide();
    _seasonalImages.emplace(pivot, std::pair(Handle(*image), AnchorAdvanced(&Interface::SafeArea(), {}, place)));
  };
  add("Top", Pivot::Top, {0.5f, 0.5f, 1, 1});
  add("Bottom", Pivot::Bottom, AnchorRelative::Bottom);
  add("BottomLeft", Pivot::BottomLeft, AnchorRelative::BottomLeft);
  add("BottomRight", Pivot::BottomRight, AnchorRelative::BottomRight);
}

// Two in a row; one that is left over stands in the middle.
void MainMenu::BuildButtons(const Ui& column) {
  const auto add = [&](const char* name, const char* icon, const char* term, Ui::Action clicked) {
    // A row is made only when a button needs it, so a button that this build lacks leaves no gap.
    // With the store and without help there are eight buttons in four rows; without either, seven,
    // and the last stands alone.
    if (_buttonRows.empty() || _buttonRows.back().Inside().Children().size() == 2) {
      _buttonRows.push_back(column.Row("Row").Gather(0.5f));
    }
    const Ui button = _buttonRows.back().RowButton(name, icon, Term(term), std::move(clicked));
    button["Icon"].Size(Vector2(Theme::MenuIcon));
    return Control<UIButtonAdv>(button.Size({Theme::MenuButton, 0}));
  };
  add("SinglePlayer", "home", "MainMenu_SINGLEPLAYER", ClickAndRaise(SinglePlayerClicked))->SetChosen(true);
  add("MultiPlayer", "people", "MainMenu_MULTIPLAYER", ClickAndRaise(MultiPlayerClicked));
  add("Skin", "shirt", "MainMenu_SKIN", ClickAndRaise(SkinClicked));
  add("Options", "gear", "MainMenu_OPTIONS", ClickAndRaise(OptionsClicked));
  if (ThisBuild::IsStoreAvailable) add("Store", "store", "Store_Title", ClickAndRaise(StoreClicked));
  add("More", "gamepad", "MainMenu_MORE", [] {
    Audio::PlayButtonClick();
    Open(ThisBuild::MoreGamesLink());
  });
  add("Rate", "rating", "MainMenu_RATE", [] { Open(ThisBuild::RateLink()); });
  const Ui survival = add("SurvivalMultiplayer", "shield", "MainMenu_SURVIVAL_MULTIPLAYER",
                          [] { FollowCrossAd(Constants::CrossAdsURL(), "MainMenuButton"); });
  survival.Row("AdLabel")
      .Frame("popup")
      .Padding({Theme::Gap, 0})
      .Over(Side::Bottom, {Theme::Padding, -Theme::SmallGap})
      .Line("Caption", Term("MainMenu_ADVERTISEMENT"))
      .TextSize(Theme::SmallText)
      .Tint(Theme::Accent);
  if (ThisBuild::IsQvrBuild) add("Help", "help", "OptionsWnd_HELP", ClickAndRaise(HelpClicked));
}

void MainMenu::BuildCorners(const Ui& layers) {
  const Ui top = layers.Row("Corner").At(Side::TopRight);
  _socialAuthButton = top.HudButton("SocialAuth", "gamepad", SocialAuth::Authenticate);
  top.HudButton("ProblemReport", "mail", ClickAndRaise(ProblemReportClicked));
  Listen(SocialAuth::AuthenticateCompleted, [this](bool succeeded) {
    // After a failure the button stays, so that the player can try again.
    if (succeeded) _socialAuthButton.Hide();
  });

  const Ui bottom = layers.Compact().Row("Foot").At(Side::BottomEdge);
  BuildLanguageList(bottom);
  bottom.Link("Privacy", Term("MainMenu_PRIVACY"), [] { Open(ThisBuild::PrivacyPolicy()); })
      .SetShown(!ThisBuild::PrivacyPolicy().empty());
  bottom.Spacer();
  const Ui plate = bottom.Row("Plate").Frame("inset").Padding({Theme::Gap, Theme::SmallGap}).At(Side::Middle);
  plate.Line("Version", Marked("{0} {1}", Term("MainMenu_VERSION"), Constants::ClientVersion))
      .TextSize(Theme::SmallText);
}

void MainMenu::BuildLanguageList(const Ui& row) {
  std::vector<Caption> names;
  int current = 0;
  for (const Constants::Language& language : Constants::Languages) {
    // Taken before the name is added, so it is that name's index: for the third language the list
    // holds two names and current becomes 2. When no code matches, the first is chosen.
    if (language.code == LanguageWrapper::CurrentLanguage()) current = int(names.size());
    names.push_back(Verbatim(StringUtils::FirstLetterToUpper(language.name)));
  }
  const auto choose = [](int index) {
    // The popup's index is used for Languages directly, so the loop above must add one name for
    // each language, in the same order.
    const std::string code(Constants::Languages[size_t(index)].code);
    LanguageWrapper::SwitchLanguage(code);
    OptionsStorage::Language.Set(code);
  };
  row.Popup("Language", choose)->SetItems(std::move(names), current);
}

void MainMenu::OnTileClicked(CrossAd& tile) {
  // Also drops a Show that is still waiting. This runs inside the container's own event, before it
  // takes the tile off its list.
  _tiles->Close();
  FollowCrossAd(tile.URL(), tile.Object().Name());
}

// Lower buttons leave the logo its room beside a banner.
void MainMenu::FollowBannerCover() {
  const bool isLargeTablet = DeviceInfo::IsTablet() && DeviceInfo::Platform() == DeviceInfo::PlatformType::IOS;
  // Large tablets of this platform have low buttons with or without a banner.
  const bool isLow = IsBesideBanner() || isLargeTablet;
  for (const Ui& row : _buttonRows) row.Height(isLow ? Theme::LowMenuButton : Theme::Control);
  // The pictures' places depend on the safe area, so they are set anew; while the layer is hidden
  // this can wait for SetMainButtonsState.
  if (_seasonal.IsShown()) SeasonalTexturesLoader::LoadSeasonalResources("MainMenu", _seasonalImages);
}

// ---- Its states ----

void MainMenu::SetMainButtonsState(bool state) {
  if (!state && _tiles) _tiles->Close();
  _main.SetShown(state);
  _seasonal.SetShown(state);
  // Hiding ends here: the fade and the banner stay as they are, for the caller to change.
  if (!state) return;
  _socialAuthButton.SetShown(SocialAuth::CanAuthenticate());
  SetFadeSpriteState(false, Fade::Light);
  AdsManager::ShowBannerAd(LocationType::MainMenu);
  if (_tiles) _tiles->Show();
  SeasonalTexturesLoader::LoadSeasonalResources("MainMenu", _seasonalImages);
}

void MainMenu::SetFadeSpriteState(bool state, float alpha) {
  // Darkening starts from the alpha of the moment, so it can take over from a fade under way.
  // Clearing starts from the given alpha: with 0.6 the picture is set to 0.6 at once and then goes
  // to 0.
  const float from = state ? _fadeSprite->Alpha() : alpha, to = state ? alpha : 0;
  // Two fades at once would both write the alpha.
  _fading.Stop();
  _fadeSprite->SetAlpha(from);
  _fading =
      Tweens::Run(Object(), Fade::Seconds, [=, this](float part) { _fadeSprite->SetAlpha(glm::mix(from, to, part)); });
}

void MainMenu::SetLoaderState(bool state, std::optional<float> alpha) {
  _loader->SetEnabled(state);
  // Without an alpha the loader changes alone and the fade keeps its state.
  if (alpha) SetFadeSpriteState(state, *alpha);
}

// ---- Windows ----

// A message stays: what follows it, such as the licence, has to come.
void MainMenu::CloseAllWindows() {
  // Those who listen close their own windows first; the shared dialog and input windows follow
  // here.
  ClosingAllWindows.Raise();
  DialogWnd().Hide();
  InputWnd().Hide();
  // No alpha is given, so the fade is left to whoever set it.
  if (IsLoaderShown()) SetLoaderState(false);
}
