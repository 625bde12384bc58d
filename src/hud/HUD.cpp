#include "hud/HUD.h"

#include <algorithm>
#include <cmath>

#include "core/Audio.h"
#include "core/settings/DeviceInfo.h"
#include "core/settings/Globals.h"
#include "core/settings/OptionsStorage.h"
#include "hud/chat/OnScreenMessagesScrollableWnd.h"
#include "hud/chat/OnScreenMessagesWnd.h"
#include "hud/debug/DebugOverlays.h"
#include "hud/toolbox/Toolbox.h"
#include "net/Multiplayer.h"
#include "player/Player.h"
#include "player/PlayerInput.h"
#include "store/Account.h"
#include "windows/base/Loader.h"

// ---- Making it ----

HUD& HUD::Make(Player& player, PlayerInput& input, FingerGesturesWrapper& gestures) {
  if (_instance) throw InvalidOperationError("Duplicate HUD object!");
  HUD& hud = Window::Make<HUD>(player, input, gestures);
  hud.Show();
  hud.FinishFadingIn();
  return hud;
}

HUD::HUD(Player& player, PlayerInput& input, FingerGesturesWrapper& gestures)
    : Window(Role::Behind), _player(player), _input(input), _gestures(gestures) {}

void HUD::Build(Ui ui) {
  _instance = this;
  _cross = ui.Layers("Middle").FullScreen().Icon("Cross", "crosshair", Theme::Crosshair);
  BuildTopLeft(ui);
  _positionInfo = ::PositionInfo::AddTo(ui, _player).Pin(Side::Top);
  BuildTopRight(ui);
  BuildControls(ui);
  _overlays = Overlays::AddTo(ui);
  _loader = &*::Loader::AddTo(_overlays);
  ScaleForDevice();
  FollowAds();
  ShowComponents();
  Listen(Account::Instance().CompassUnlocked, [this] { ShowComponents(); });
}

void HUD::BuildTopLeft(const Ui& ui) {
  const Ui column = ui.Column("TopLeft").At(Side::TopLeft);
  if (Globals::IsMultiplayerMode) {
    _topLeftButtons = column.Row("TopLeftButtons").Pin(Side::TopLeft);
    _chatButton = _topLeftButtons.HudButton("Chat", "chat", [this] { ChatButtonOnClick(); });
    _toggleChatButton = _topLeftButtons.HudButton("ToggleChat", "arrow-up", [this] { ToggleChatButtonOnClick(); });
    _playerListButton = _topLeftButtons.HudButton("Players", "people", [this] { OnPlayerListBtnClick(); });
  }
  if (Globals::IsSurvival()) _stats = PlayerStats::AddTo(column, _player).Pin(Side::TopLeft);
  const Control<OnScreenMessagesScrollableWnd> chat = column.Child<OnScreenMessagesScrollableWnd>("Lines");
  chat.At(Side::TopLeft);
  _chat = &*chat;
  Listen(_chat->NameClicked, [this] { OnPlayerListBtnClick(); });
}

void HUD::BuildTopRight(const Ui& ui) {
  const Ui column = ui.Column("TopRight").At(Side::TopRight);
  _topRightButtons = column.Row("TopRightButtons").Pin(Side::TopRight);
  _storeButton = _topRightButtons.HudButton("Store", "store", [this] { StoreButtonOnClick(); });
  _menuButton = _topRightButtons.HudButton("Menu", "menu", [this] { MenuButtonOnClick(); });
  const Control<OnScreenMessagesWnd> notices = column.Child<OnScreenMessagesWnd>("Notices");
  notices.At(Side::TopRight);
  _systemMessages = &*notices;
  AddDebugOverlays(column, _player);
}

void HUD::BuildControls(const Ui& ui) {
  _joystick = ::Joystick::AddTo(ui, _gestures);

  _moveButtons = MoveButtons::AddTo(ui);
  Listen(_moveButtons->Jump->Pressed, [this](bool pressed) { JumpBtnOnPress(pressed); });
  Listen(_moveButtons->Sneak->Pressed, [this](bool pressed) { SneakBtnOnPress(pressed); });
  Listen(_moveButtons->Sneak->Clicked, [this] { SneakBtnOnClick(); });
  if (_moveButtons->Fly) Listen(_moveButtons->Fly->Clicked, [this] { FlyBtnOnClick(); });

  _toolbox = &*ui.Layers("Toolbox").Add<::Toolbox>(_player.Inventory());
  Listen(_toolbox->Initialized, [this](float hotbarsTopY) { _hotbarsTopY = hotbarsTopY; });
  Listen(_toolbox->ArmorChanged, [this] { OnArmorChanged(); });
}

// A phone that unfolds is a tablet, and half a tablet's screen is a phone's.
void HUD::ScaleForDevice() {
  constexpr float kTabletScale = 1 / 1.25f, kPhoneButtonScale = 0.75f;
  const float scale = DeviceInfo::IsTablet() ? kTabletScale : 1;
  for (const Ui& part : {_topLeftButtons, _topRightButtons, Ui(_stats)}) {
    if (part) part.Object().SetLocalScale(Vector3(scale));
  }
  _moveButtons.Object().SetLocalScale(Vector3(DeviceInfo::IsTablet() ? kTabletScale : kPhoneButtonScale));
  _joystick->SetScale(DeviceInfo::IsTablet() ? kTabletScale : Joystick::ShowBannerScale);
  _toolbox->SetScale(Theme::ToolboxScale * scale);
}

void HUD::Init() {
  if (std::exchange(_isInitialized, true)) return;
  _toolbox->SetEnabled(!IsSpectator());
  _toolbox->Init();
  if (IsSpectator()) _player.SetCurrentItem(nullptr);
  Arrange();
  ShowComponents();
  if (_enabled) ShowAdBanner();
  Initialized.Raise();
}

int HUD::HotkeysCountFor(float availableLength, float screenWidth, float toolboxScale) {
  const float cell = (2 * Hotkeys::kCellSpacing + HotKeyItemWidth) * toolboxScale;
  const int slots = int(std::floor((availableLength - 0.03f * screenWidth) * 0.95f / cell));
  return std::clamp(slots, 3, 9) - 1;
}

bool HUD::IsSpectator() {
  return Globals::IsMultiplayerMode && Multiplayer::Instance().IsReadOnly() && !Multiplayer::Instance().IsOwner();
}

// ---- Laying it out ----

float HUD::AvailableLength() const {
  return _toolbox->Container().Size().x - _moveButtons->Size().x - _joystick->Size().x;
}

float HUD::LeftIndent() const {
  return OptionsStorage::IsLeftHandedMode() ? _moveButtons->Size().x : _joystick->Size().x;
}

PixelArea HUD::PixelsOf(const Ui& part) {
  Interface::Layout(part.Object());
  return PixelsAround(part.GetWidget().Area(), part.Object().LocalToWorld());
}

void HUD::SetLeftRightHandedMode() {
  Arrange();
}

void HUD::Arrange() {
  constexpr int kNotices = 4, kLinesOfNotice = 4, kNoticeSeconds = 5;
  constexpr float kNoticeShare = 0.34f;
  if (!_isInitialized) return;
  _joystick->SetIsLeftHandedMode(OptionsStorage::IsLeftHandedMode());
  _moveButtons->SetIsLeftHanded(OptionsStorage::IsLeftHandedMode());
  Hotkeys::Count = HotkeysCountFor(AvailableLength(), Interface::Size().x, _toolbox->Scale());
  if (!IsSpectator()) _toolbox->Reposition(AvailableLength(), LeftIndent());
  _systemMessages->Init(int(kNoticeShare * Interface::Size().x), kNotices, kLinesOfNotice, kNoticeSeconds, Side::Right);
  InitChatWindow();
  SetBorders();
}

// What is hidden is not laid out, so the corners are worked out from the sizes.
void HUD::SetBorders() {
  const float pixels = 1 / Interface::UnitsPerPixel();
  const PixelArea room = PixelsOf(Ui(_toolbox->Object()));
  Vector2 left = _joystick->Size() * pixels, right = _moveButtons->Size() * pixels;
  if (OptionsStorage::IsLeftHandedMode()) std::swap(left, right);
  _input.SetBorders({room.left + left.x, room.bottom + left.y}, _hotbarsTopY,
                    {room.right - right.x, room.bottom + right.y}, room.top - float(MenuButtonHeight()), {});
}

void HUD::InitChatWindow() {
  constexpr int kLines = 128;
  const float above = _stats ? 3 * (Theme::StatIcon + Theme::SmallGap) : Theme::Control;
  const float below = OptionsStorage::IsLeftHandedMode() ? _moveButtons->Size().y : _joystick->Size().y;
  const float height = _toolbox->Container().Size().y - above - below - 2 * Theme::Gap;
  _chat->Init(int(Interface::Size().x / 2), int(height), kLines, 1, Side::Left);
}

int HUD::MenuButtonHeight() const {
  return int(std::ceil(Theme::Control * _topRightButtons.Object().LocalScale().x / Interface::UnitsPerPixel()));
}

// ---- What is shown ----

void HUD::SetEnabled(bool value) {
  SetEnabled(HUDComponents::All, value);
  if (value) ShowAdBanner();
}

void HUD::SetEnabled(HUDComponents components, bool value) {
  _enabled = value;
  _components = uint16_t(value ? _components | uint16_t(components) : _components & ~uint16_t(components));
  ShowComponents();
}

void HUD::SetTopButtonsState(bool value) {
  constexpr auto kFlag = uint16_t(HUDComponents::TopButtons);
  _components = uint16_t(value ? _components | kFlag : _components & ~kFlag);
  ShowComponents();
}

void HUD::SetIsAiming(bool isAiming) {
  _isAiming = isAiming;
  ShowComponents();
}

bool HUD::IsOn(HUDComponents component) const {
  return _isInitialized && !_isBehindAd && (_components & uint16_t(component)) != 0;
}

void HUD::ShowComponents() {
  using enum HUDComponents;
  _toolbox->SetEnabled(IsOn(Toolbox) && !IsSpectator());
  if (_stats) _stats->SetEnabled(IsOn(Stats));
  _cross.SetShown(IsOn(Cross) && (OptionsStorage::IsSplitControlMode() || _isAiming));
  _positionInfo->SetEnabled(IsOn(PositionInfo) && Account::Instance().IsCompassUnlocked());

  _menuButton.SetShown(IsOn(TopButtons));
  _storeButton.SetShown(IsOn(TopButtons) && PlatformDependentConstants::IsStoreAvailable);
  if (_topLeftButtons) {
    _chatButton.SetShown(IsOn(TopButtons) && OptionsStorage::EnableChat());
    _toggleChatButton.SetShown(IsOn(TopButtons) && OptionsStorage::EnableChat());
    _playerListButton.SetShown(IsOn(TopButtons));
  }
  _chat->SetEnabled(IsOn(Chat) && OptionsStorage::EnableChat());
  _systemMessages->SetEnabled(IsOn(Chat));

  _joystick->SetEnabled(IsOn(Joystick));
  _moveButtons.SetShown(_isInitialized && Enabled());
  _moveButtons->Jump.SetShown(IsOn(JumpButton));
  _moveButtons->Sneak.SetShown(IsOn(SneakButton));
  if (_moveButtons->Fly) _moveButtons->Fly.SetShown(IsOn(FlyButton));
  if (Enabled()) return;
  JumpBtnOnPress(false);
  SneakBtnOnPress(false);
}

void HUD::OnArmorChanged() {
  if (!_stats) return;
  _stats->ShowArmor();
  if (_advertisementParent == Parent::Stats && Enabled()) ShowAdBanner();
}

// ---- The buttons ----

void HUD::Click(Event<>& clicked) {
  if (!Enabled()) return;
  Audio::PlayButtonClick();
  clicked.Raise();
}

void HUD::ToggleChatButtonOnClick() {
  if (!Enabled() || !_toggleChatButton) return;
  Audio::PlayButtonClick();
  _chat->Toggle();
  _toggleChatButton.SetPicture(_chat->Enabled() ? "arrow-up" : "arrow-down");
}

void HUD::FlyBtnOnClick() {
  if (Enabled()) FlyBtnClick.Raise();
}

// A release is heard exactly when its press was.
void HUD::JumpBtnOnPress(bool pressed) {
  pressed = pressed && Enabled();
  if (std::exchange(_isJumpHeld, pressed) != pressed) JumpBtnPress.Raise(pressed);
}

void HUD::SneakBtnOnPress(bool pressed) {
  pressed = pressed && Enabled() && _isFlyMode;
  if (std::exchange(_isSneakHeld, pressed) != pressed) SneakBtnPress.Raise(pressed);
}

void HUD::SneakBtnOnClick() {
  if (!Enabled() || _isFlyMode) return;
  SetIsSneakMode(!_isRidingMode && !_isSneakMode);
  SneakBtnClick.Raise();
}

void HUD::SetIsSneakMode(bool value) {
  _isSneakMode = value;
  MoveButtons::SetLit(*_moveButtons->Sneak, value);
}

void HUD::SetIsFlyMode(bool value) {
  if (value && _isSneakMode) SneakBtnOnClick();
  _isFlyMode = value;
  _moveButtons->ShowFlight(value);
}

void HUD::SetIsRidingMode(bool value) {
  SetIsSneakMode(false);
  _isRidingMode = value;
}
