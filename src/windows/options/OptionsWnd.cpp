/*
 * Keeps no copy of the settings: a click or a slider move writes to OptionsStorage, and Init then
 * reads the settings back into the rows. The four groups share one scroll view, and SelectGroup
 * shows one of them at a time. Questions to the player run as routines that wait for a dialog's
 * answer, while the skin list and parental control replace this window and bring it back through
 * their Closed events.
 */
#include "windows/options/OptionsWnd.h"

#include <cmath>

#include "core/Audio.h"
#include "core/settings/Constants.h"
#include "core/settings/OptionsStorage.h"
#include "engine/Time.h"
#include "engine/platform/Preferences.h"
#include "engine/scene/Scenes.h"
#include "render/AtlasResources.h"
#include "windows/base/PlayerName.h"
#include "windows/options/ParentalControl.h"
#include "windows/options/ParentalControlInputWnd.h"
#include "windows/options/ParentalControlRegisterWnd.h"
#include "windows/options/ParentalControlWnd.h"
#include "windows/store/SkinListWnd.h"
#include "world/LightComputer.h"

using AtlasResources::AtlasTypeEnum;
using Display = OptionWndItem::Display;
using Result = DefaultWnd::Result;

namespace {

// The volume that the sound switch stores when it turns sound on. The switch knows only this and
// 0, so a different earlier volume does not come back.
constexpr float kSoundOn = 0.3f;
constexpr float kDarkest = LightComputer::MinLightLevelFrom;
constexpr float kBrightnessRange = LightComputer::MinLightLevelTo - kDarkest;
// Adding 0.5 rounds the quotient before the cast cuts it: 2.9999 gives 3, not 2. The last 1 counts
// the stop at the start, since 3 intervals have 4 stops.
constexpr int kBrightnessSteps = static_cast<int>(kBrightnessRange / LightComputer::MinLightLevelStep + 0.5f) + 1;

// Each click must follow the one before it in less than half a second.
constexpr int kDeveloperClicks = 6;
constexpr double kDeveloperClickSeconds = 0.5;

constexpr std::string_view kLockIcon = "OptItem_ParentaControl_Lock", kUnlockIcon = "OptItem_ParentaControl_Unlock";

// By OptionsGroupType.
constexpr struct {
  const char *name, *icon, *term;
} kGroups[] = {
    {"Multiplayer", "people", "OptionsWnd_MULTIPLAYER"},
    {"GraphicsAndSound", "screen", "OptionsWnd_GRAPHICS"},
    {"Controls", "gamepad", "OptionsWnd_CONTROL"},
    {"TexturePack", "brush", "TexturePack_Label"},
};

// The order must follow the values of AtlasTypeEnum: a click stores the type as a number, and Init
// uses that number as an index into the rows made from this table.
constexpr struct {
  AtlasTypeEnum type;
  const char *name, *icon, *term;
} kTexturePacks[] = {
    {AtlasTypeEnum::Classic, "ClassicPack", "textures-classic", "TexturePack_CLASSIC"},
    {AtlasTypeEnum::Medieval, "MedievalPack", "textures-medieval", "TexturePack_MEDIEVAL"},
    {AtlasTypeEnum::Modern, "ModernPack", "textures-modern", "TexturePack_MODERN"},
    {AtlasTypeEnum::Technology, "TechnologyPack", "textures-technology", "TexturePack_TECHNOLOGY"},
};

}  // namespace

// ---- What stands in it ----

void OptionsWnd::Build(Ui ui) {
  const PageUi page = ui.Page(Term("OptionsWnd_OPTIONS"));
  _groupLabel = page.corner.Heading("GroupLabel").Tint(Theme::Accent).Hug();
  // Rows set their settings at each change; the flush is asked for here, at the click on the back
  // button.
  Listen(Control<UIButtonAdv>(page.back)->Clicked, [] {
    Audio::PlayButtonClick();
    Preferences::Flush();
  });

  const Ui body = page.content.Row("Body").Flex();
  const Ui tabs = body.Column("Tabs").Width(Theme::OptionTab).Gap(Theme::OptionGap);
  _scrollView = body.ScrollColumn("Rows").Flex();
  for (size_t i = 0; i < _optionsGroups.size(); i++) {
    _optionsGroups[i].tab = tabs.Tab(std::string(kGroups[i].name) + "Tab", kGroups[i].icon, {},
                                     [this, i] {
                                       Audio::PlayButtonClick();
                                       SelectGroup(static_cast<OptionsGroupType>(i));
                                     })
                                .Flex();
    _optionsGroups[i].rows = _scrollView.Column(kGroups[i].name).Gap(Theme::OptionGap);
  }
  // These indices, the order of kGroups and the values of OptionsGroupType must agree, or a tab
  // would open the rows of another group.
  BuildMultiplayer(_optionsGroups[0].rows);
  BuildGraphicsAndSound(_optionsGroups[1].rows);
  BuildControls(_optionsGroups[2].rows);
  BuildTexturePacks(_optionsGroups[3].rows);
}

// Init runs as soon as the action returns, so the rows show what it has stored. An action that
// starts a routine returns before the player has answered, so a routine that changes a shown
// setting must call Init itself, as AskForName does.
template <typename Action>
void OptionsWnd::WhenClicked(OptionWndItem& row, Action action) {
  Listen(row.Clicked, [this, action] {
    Audio::PlayButtonClick();
    action();
    Init();
  });
}

// Both the click handler and _switches refer to the setting itself, so it must outlive the window;
// the callers pass the ones in OptionsStorage. The row is kept as a plain pointer for Init, so a
// switch row must not be destroyed while the window is in use.
OptionWndItem& OptionsWnd::AddSwitch(const Ui& rows, std::string name, std::string_view icon, std::string_view term,
                                     Setting<bool>& setting) {
  OptionWndItem& row = OptionWndItem::AddTo(rows, std::move(name), icon, Term(term), Display::Switch);
  WhenClicked(row, [&setting] { setting.Set(!setting()); });
  _switches.push_back({&row, &setting});
  return row;
}

void OptionsWnd::BuildMultiplayer(const Ui& rows) {
  _username = OptionWndItem::AddTo(rows, "Username", "pencil", Term("OptionsWnd_USERNAME"), Display::Text);
  WhenClicked(*_username, [this] { Start(AskForName()); });

  _skin = OptionWndItem::AddTo(rows, "Skin", "shirt", Term("OptionsWnd_SKIN"), Display::Figure);
  WhenClicked(*_skin, [this] { OpenSkinList(); });

  _parentalControl = OptionWndItem::AddTo(rows, "ParentalControl", kLockIcon, ParentalControl::Title(), Display::Text);
  WhenClicked(*_parentalControl, [this] {
    // An empty stored password means that none is registered yet, so the first visit asks for a
    // new one and later visits ask for that one.
    Start(OptionsStorage::ParentalControlPassword().empty() ? RegisterPassword() : AskForPassword());
  });
}

void OptionsWnd::BuildGraphicsAndSound(const Ui& rows) {
  using namespace OptionsStorage;
  _sound = OptionWndItem::AddTo(rows, "Sound", "sound", Term("OptionsWnd_ENABLE_SOUND"), Display::Switch);
  WhenClicked(*_sound, [] { SoundVolume.Set(IsSoundEnabled() ? 0 : kSoundOn); });

  _chunkLoadRadius =
      OptionWndItem::AddTo(rows, "ChunkLoadRadius", "eye", Term("OptionsWnd_CHUNK_LOAD_RADIUS"), Display::Slider);
  // A slider row raises no Clicked, so WhenClicked would never run here; the slider's own event is
  // used, without the click sound.
  Listen(_chunkLoadRadius->Slider().Moved, [this](float position) {
    ChunkletLookRadius.Set(static_cast<int>(position * static_cast<float>(MaxChunkRadius() - 1)) + MinChunkRadius);
    Init();
  });

  AddSwitch(rows, "Clouds", "cloudy", "OptionsWnd_EnableClouds", EnableClouds);

  _darkAreaBrightness = OptionWndItem::AddTo(rows, "DarkAreaBrightness", "lantern",
                                             Term("OptionsWnd_DarkAreaBrightness"), Display::Slider);
  _darkAreaBrightness->Slider().SetSteps(kBrightnessSteps);
  Listen(_darkAreaBrightness->Slider().Moved, [this](float position) {
    // The inverse of the sum in Init. If the darkest level were 0.1 and the range 0.4, the middle
    // position 0.5 would store 0.3, and Init would get back (0.3 - 0.1) / 0.4 = 0.5.
    DarkAreaBrightness.Set(position * kBrightnessRange + kDarkest);
    Init();
  });

  AddSwitch(rows, "LockScreenOrientation", "orientation", "OptionsWnd_LockScreenOrientation", LockScreenOrientation);
}

void OptionsWnd::BuildControls(const Ui& rows) {
  using namespace OptionsStorage;
  AddSwitch(rows, "InvertYAxis", "inverted", "OptionsWnd_INVERTY", InvertYAxis);
  AddSwitch(rows, "HorizontalMovementMode", "wing", "OptionsWnd_HorizontalMovement", HorizontalMovementMode);
  AddSwitch(rows, "LeftHanded", "left-hand", "OptionsWnd_LEFTHANDED", IsLeftHandedMode);
  AddSwitch(rows, "SplitControls", "aim", "OptionsWnd_SLITCONTROLS", IsSplitControlMode);
  OptionWndItem& autoJump = AddSwitch(rows, "AutoJump", "step-up", "OptionsWnd_AutoJump", Autojump);
  // A second listener beside the one from AddSwitch, so each counted click also flips the setting.
  // Six flips are an even number and leave auto-jump as it was.
  Listen(autoJump.Clicked, [this] { CountAutoJumpClick(); });
  AddSwitch(rows, "HideMovePad", "pad-off", "OptionsWnd_HideMovePad", HideMovePad);
}

void OptionsWnd::BuildTexturePacks(const Ui& rows) {
  for (const auto& pack : kTexturePacks) {
    auto& row = OptionWndItem::AddTo<TextureOptionWndItem>(rows, pack.name, pack.icon, Term(pack.term), Display::Mark);
    // Starts unmarked, because Init leaves the marks alone when the stored pack is out of range.
    row.SetValue(false);
    WhenClicked(row, [type = pack.type] { OptionsStorage::TexturePack.Set(static_cast<int>(type)); });
    _texturePacks.push_back(&row);
  }
}

void OptionsWnd::EnableBackground() {
  // Remembered for OpenParentalControl, which passes it on; the skin list is given the shade
  // itself.
  _hasBackground = true;
  SetShade(Theme::OpaqueShade);
}

void OptionsWnd::RemoveViewDistance() {
  // The handle is emptied as the row goes. The other methods test it before use, and a second call
  // finds no row and does nothing.
  if (_chunkLoadRadius) std::exchange(_chunkLoadRadius, {})->Object().Destroy();
}

// ---- Showing ----

void OptionsWnd::OnShown() {
  // Each showing starts at the first group, also on the way back from the skin list or parental
  // control.
  SelectGroup(OptionsGroupType::Multiplayer);
  Init();
  FollowBannerCover();
  ListenWhileShown(Interface::SafeAreaChanged, [this] { FollowBannerCover(); });
}

void OptionsWnd::OpenViewDistanceSlider() {
  // Show comes first, because OnShown selects the Multiplayer group and would undo the choice made
  // below. The highlight stays until CloseAll takes it off.
  Show();
  SelectGroup(OptionsGroupType::GraphicsAndSound);
  if (_chunkLoadRadius) _chunkLoadRadius->SetHighlighted(true);
}

void OptionsWnd::SelectGroup(OptionsGroupType type) {
  const auto chosen = static_cast<size_t>(type);
  _groupLabel.Set(Term(kGroups[chosen].term));
  _optionsGroups[chosen].tab->SetOn(true);
  for (size_t i = 0; i < _optionsGroups.size(); i++) _optionsGroups[i].rows.SetShown(i == chosen);
  // With one scroll view for all groups, a short group could otherwise open at the place where a
  // long one was left.
  _scrollView->ResetPosition();
}

void OptionsWnd::Init() {
  using namespace OptionsStorage;
  // The lock follows the chat setting, not whether a password is registered.
  _parentalControl->SetIcon(EnableChat() ? kUnlockIcon : kLockIcon);
  _username->SetValue(PlayerName());
  // The cast picks the overload for a figure; an int would go to the one for sliders, and this row
  // has none.
  _skin->SetValue(static_cast<int16_t>(OptionsStorage::Skin()));
  if (_chunkLoadRadius) InitViewDistance();
  _sound->SetValue(IsSoundEnabled());
  for (const Switch& option : _switches) option.row->SetValue((*option.setting)());

  const float brightness = (DarkAreaBrightness() - kDarkest) / kBrightnessRange;
  _darkAreaBrightness->SetValue(brightness);
  // Shows the stop, counted from 1. With 4 stops, a brightness of one third gives 1 after
  // rounding, so the number is 2; the brightest gives 3 + 1 = 4.
  _darkAreaBrightness->SetNumber(static_cast<int>(std::lround(brightness * (kBrightnessSteps - 1))) + 1);

  const auto pack = static_cast<size_t>(TexturePack());
  // A negative number becomes a huge size_t in the cast above, so this one test covers both ends.
  if (pack >= _texturePacks.size()) return;
  for (size_t i = 0; i < _texturePacks.size(); i++) _texturePacks[i]->SetValue(i == pack);
}

void OptionsWnd::InitViewDistance() {
  using namespace OptionsStorage;
  const int range = MaxChunkRadius() - MinChunkRadius;  // 0 on a weak device
  const int step = ChunkletLookRadius() - MinChunkRadius;
  // A range of 4 has 5 stops, and a radius one above the minimum stands at 1 / 4 = 0.25. A range
  // of 0 has a single stop, and the test below avoids dividing by it.
  _chunkLoadRadius->Slider().SetSteps(range + 1);
  _chunkLoadRadius->SetValue(range > 0 ? static_cast<float>(step) / static_cast<float>(range) : 0.0f);
  _chunkLoadRadius->SetNumber(ChunkletLookRadius());
}

void OptionsWnd::FollowBannerCover() {
  for (OptionWndItem* row : Object().FindAllInChildren<OptionWndItem>()) row->SetCompact(IsBesideBanner());
}

// ---- Closing ----

void OptionsWnd::Close() {
  if (!DefaultWnd::IsShowing()) CloseAll();
}

void OptionsWnd::CloseAll() {
  // The pages must close before the test of IsShown. Their Closed event shows this window again,
  // so hiding it first would let it reappear, and testing first would return early, as it is
  // hidden while a page is open.
  if (_parentalControlWnd && _parentalControlWnd->IsShown()) _parentalControlWnd->CloseAll();
  if (IsSkinListShown()) _skinListWnd->Close();
  if (!IsShown()) return;
  if (_chunkLoadRadius) _chunkLoadRadius->SetHighlighted(false);
  HideDialogs();
  Hide();
  Closed.Raise();
}

void OptionsWnd::OnHelpClicked() {
  // Closed is not raised, so whoever waits for it goes on waiting through the visit to the help.
  Hide();
  HelpClicked.Raise();
}

// ---- Name and skin ----

Routine OptionsWnd::AskForName() {
  // Asks until the name is accepted or the player leaves. After a fault the field starts again
  // from the stored name, not from the refused one.
  while (true) {
    const InputWnd::Entry entry =
        co_await InputWnd().Show(Term("OptionsWnd_USERNAME"), {}, OptionsStorage::PlayerName(), InputWnd::Ok(),
                                 InputWnd::Cancel(), {.maxChars = Constants::InputMaxLengths::PlayerName});
    if (entry.result != Result::LeftButton) co_return;
    const char* fault = FaultOfPlayerName(entry.text);
    if (!fault) {
      OptionsStorage::PlayerName.Set(entry.text);
      // The Init of WhenClicked ran when the dialog opened, so the new name needs another one.
      co_return Init();
    }
    co_await MessageWnd().Show(Term("OptionsWnd_USERNAME"), Term(fault));
  }
}

void OptionsWnd::OpenSkinList() {
  Hide();
  // Takes over the present shade, so the list has the opaque one if EnableBackground has been
  // called.
  SkinListWnd().SetShade(Shade());
  SkinListWnd().Show("", false);
}

bool OptionsWnd::IsSkinListShown() const {
  return _skinListWnd && _skinListWnd->Enabled();
}

// ---- The hidden developer switch: six quick clicks on auto-jump, in the menu ----

void OptionsWnd::CountAutoJumpClick() {
  if (Scenes::ActiveName() == Constants::Scenes::Empty) return;
  const bool isQuick = Time::Seconds() - _lastTimeAutoJumpPressed < kDeveloperClickSeconds;
  _lastTimeAutoJumpPressed = Time::Seconds();
  // A slow click is not lost but counts as the first of a new series. Clicks 0.3 seconds apart
  // count 1 to 6; a pause of 0.5 before the fourth makes that one 1 again.
  _autoJumpCounter = isQuick ? _autoJumpCounter + 1 : 1;
  if (_autoJumpCounter < kDeveloperClicks) return;
  _autoJumpCounter = 0;
  // Switching off needs no code; only switching on asks for it.
  if (OptionsStorage::IsDebugBuild()) return OptionsStorage::IsDebugBuild.Set(false);
  Start(AskForDeveloperCode());
}

Routine OptionsWnd::AskForDeveloperCode() {
  const InputWnd::Entry entry = co_await InputWnd().Show({}, {}, "", InputWnd::Ok(), InputWnd::Cancel());
  const std::optional<int> code = OptionsStorage::IsDebugBuildTrueValue();
  // Without a code no entry is accepted. The comparison is by text, so for a code of 7 an entry of
  // "07" is refused.
  if (entry.result == Result::LeftButton && code && entry.text == std::to_string(*code)) {
    OptionsStorage::IsDebugBuild.Set(true);
  }
}

// ---- The way into parental control ----

Routine OptionsWnd::RegisterPassword() {
  for (bool isAgain = false;; isAgain = true) {
    ParentalControlRegisterWnd().ShowWnd(isAgain);
    const auto [result, password, confirmation] = co_await Next(ParentalControlRegisterWnd().Closed);
    if (result != Result::LeftButton) co_return;
    const bool isLongEnough = ParentalControl::IsLongEnough(password);
    if (isLongEnough && password == confirmation) {
      OptionsStorage::ParentalControlPassword.Set(password);
      co_return OpenParentalControl();
    }
    // Length is judged first: "abc" with a different confirmation is called too short, not
    // unequal. Nothing is stored until both tests pass.
    const char* complaint =
        isLongEnough ? "ParentalControl_CONFIRM_PASSWORD_ERROR" : "ParentaControl_PASSWORD_TOO_SHORT";
    co_await MessageWnd().Show(ParentalControl::Title(), Term(complaint));
  }
}

// The middle button leads to the reminder, and so does the back key at "wrong password".
Routine OptionsWnd::AskForPassword() {
  const Caption title = ParentalControl::Title();
  while (true) {
    const Answer<InputWnd::Entry> answer =
        ParentalControlInputWnd().ShowWnd(title, Term("ParentaControl_ENTER_PASSWORD_MSG"), "", InputWnd::Ok(),
                                          InputWnd::Cancel(), Term("ParentaControl_FORGOT_YOUR_PASSWORD"), true);
    // ShowWnd takes no limit on the length, so it is set here, after the dialog is shown and
    // before its answer is awaited.
    ParentalControlInputWnd().Input().SetLimit(ParentalControl::LongestPassword);
    const InputWnd::Entry entry = co_await answer;
    if (entry.result == Result::MiddleButton) break;
    if (entry.result != Result::LeftButton) co_return;
    if (entry.text == OptionsStorage::ParentalControlPassword()) co_return OpenParentalControl();
    const Result afterwards = co_await MessageWnd().Show(title, Term("ParentaControl_WRONG_PASSWORD"));
    if (afterwards != Result::LeftButton) break;
  }
  co_await MessageWnd().Show(title, Term("ParentaControl_SEND_PASSWORD"));
  // The mail starts after the message above has been dismissed; a failure brings a second message.
  const bool isSent = co_await ParentalControl::SendPasswordToEmail();
  if (!isSent) co_await MessageWnd().Show(title, Term(ParentalControl::kNotSent));
}

void OptionsWnd::OpenParentalControl() {
  Hide();
  ParentalControlWnd().Show(_hasBackground);
}

// ---- Its windows ----

SkinListWnd& OptionsWnd::SkinListWnd() {
  // The listener is added only when the window is made. Added at every call, it would pile up and
  // run Show several times for one Closed. The same holds for ParentalControlWnd.
  if (!_skinListWnd) Listen(MakeOnce(_skinListWnd).Closed, [this](bool) { Show(); });
  return *_skinListWnd;
}

ParentalControlWnd& OptionsWnd::ParentalControlWnd() {
  if (!_parentalControlWnd) Listen(MakeOnce(_parentalControlWnd).Closed, [this] { Show(); });
  return *_parentalControlWnd;
}

ParentalControlRegisterWnd& OptionsWnd::ParentalControlRegisterWnd() {
  // This dialog needs no listener that shows the options again: they stay shown beneath it, and
  // RegisterPassword awaits Closed itself.
  return Dialog(_parentalControlRegisterWnd);
}

ParentalControlInputWnd& OptionsWnd::ParentalControlInputWnd() {
  return Dialog(_parentalControlInputWnd);
}
