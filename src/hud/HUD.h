// All that lies over a world that is played: controls, bars, toolbox, chat, and the windows that open over them. It
// turns presses into events and never acts on the world.
//
//   HUD& hud = HUD::Make(player, input, gestures);       // black, and without controls
//   Listen(hud.MenuBtnClick, [&] { hud.GameMenuWnd().Show(); });
//   hud.Init();                                          // once the land is there
//   hud.Fading(false, 0.5f);
//   hud.SetEnabled(true);                                // and off while a window is open
//
// By itself it follows the player's health, food, armour and effects, the wallet's compass, banners, and full-screen
// ads, during which it is off. The box round a block is BlockCursor's. The windows are in HUDWindows.cpp, banners in
// HUDBanner.cpp.
#pragma once

#include <cstdint>

#include "engine/drawing/Graphics.h"
#include "engine/interface/PixelArea.h"
#include "hud/Joystick.h"
#include "hud/MoveButtons.h"
#include "hud/Overlays.h"
#include "hud/PlayerStats.h"
#include "hud/PositionInfo.h"
#include "services/ads/AdConfig.h"
#include "windows/base/Dialogs.h"

class AdsService;
class ChatInputMessageWindow;
class DieWnd;
class GameMenuWnd;
class Loader;
class OnScreenMessagesScrollableWnd;
class OnScreenMessagesWnd;
class OptionsWnd;
class PlayerInput;
class PlayersListWnd;
class StoreWnd;
class Toolbox;
struct HudMeasures;
enum class ToolboxWindowType : uint8_t;

// Flags. `Cursor` stands for nothing of the HUD's.
enum class HUDComponents : uint16_t {
  None = 0,
  Toolbox = 1,
  Cross = 2,
  TopButtons = 4,
  JumpButton = 8,
  FlyButton = 16,
  Joystick = 32,
  Cursor = 64,
  Stats = 128,
  Chat = 256,
  SneakButton = 512,
  PositionInfo = 1024,
  All = 65535,
};
constexpr HUDComponents operator|(HUDComponents a, HUDComponents b) {
  return HUDComponents(uint16_t(a) | uint16_t(b));
}

class HUD : public Window, public Dialogs {
 public:
  static constexpr auto AllExceptToolbox = HUDComponents(65534);
  static constexpr float HotKeyItemWidth = 60;

  // ---- Start-up ----
  // Globals say which kind of game it is. A second HUD is an InvalidOperationError.
  static HUD& Make(Player& player, PlayerInput& input, FingerGesturesWrapper& gestures);
  static HUD* Instance() { return _instance.Get(); }
  HUD(Player& player, PlayerInput& input, FingerGesturesWrapper& gestures);

  // Fills the toolbox and lays everything out. It raises Initialized before it returns, so nothing can come between.
  void Init();
  Event<> Initialized;
  bool IsInitialized() const { return _isInitialized; }

  // ---- What the player presses; nothing while it is not enabled ----
  Event<> MenuBtnClick, StoreBtnClick, RemoveAdsBtnClick, HelpBtnClick;  // it has no help button
  Event<> ChatBtnClick, PlayersListBtnClick;                             // in rooms
  Event<> FlyBtnClick;                                                   // in creative games; answer with SetIsFlyMode
  Event<> SneakBtnClick;                                                 // on the ground: on, off, or off the horse
  Event<bool> JumpBtnPress, SneakBtnPress;  // the second in flight. Switching the HUD off releases them

  // For keys that stand for the buttons.
  void MenuButtonOnClick() { Click(MenuBtnClick); }
  void StoreButtonOnClick() { Click(StoreBtnClick); }
  void HelpButtonOnClick() { Click(HelpBtnClick); }
  void ChatButtonOnClick() { Click(ChatBtnClick); }
  void ToggleChatButtonOnClick();
  void OnPlayerListBtnClick() { PlayersListBtnClick.Raise(); }
  void FlyBtnOnClick();
  void JumpBtnOnPress(bool pressed);
  void SneakBtnOnClick();
  void SneakBtnOnPress(bool pressed);

  // ---- What is shown. Before Init this is only remembered ----
  bool Enabled() const { return _enabled && !_isBehindAd; }
  void SetEnabled(bool value);  // all of it; switching it on also places the banner
  // The flagged parts. Enabled follows, whatever the flags, and with it the column of move buttons.
  void SetEnabled(HUDComponents components, bool value);
  void SetEnabled(HUDComponents components) { SetEnabled(components, !_enabled); }
  void SetTopButtonsState(bool value);
  void SetIsAiming(bool isAiming);  // with the bow: the crosshair shows also without split controls
  void SetLeftRightHandedMode();    // as the options say now
  void InitChatWindow();            // gives the chat the room between the bars and the controls
  void OnArmorChanged();            // for changes that neither toolbox nor inventory tell of, as at death

  bool IsFlyMode() const { return _isFlyMode; }
  void SetIsFlyMode(bool value);  // ends sneaking first, with a SneakBtnClick
  bool IsSneakMode() const { return _isSneakMode; }
  void SetIsSneakMode(bool value);  // lights the button, and raises nothing
  bool IsRidingMode() const { return _isRidingMode; }
  void SetIsRidingMode(bool value);

  void Fading(bool fadeOut, float duration) { _overlays->Fading(fadeOut, duration); }  // to black, or back
  bool Fade() const { return _overlays->Fade(); }
  void OnPlayerDamaged() { _overlays->Flash(); }

  // ---- Its parts ----
  ::Joystick& Joystick() const { return *_joystick; }
  ::Toolbox& Toolbox() const { return *_toolbox; }
  OnScreenMessagesScrollableWnd& ChatWnd() const { return *_chat; }
  OnScreenMessagesWnd& SystemMessagesWnd() const { return *_systemMessages; }
  ::AdsService& AdsService() const { return *_adsService; }
  ::Loader& Loader() const { return *_loader; }  // over the black

  // ---- Its windows, each made when it is first asked for ----
  ::GameMenuWnd& GameMenuWnd();
  ::DieWnd& DieWnd();
  ChatInputMessageWindow& ChatInputWindow();
  ::PlayersListWnd& PlayersListWnd();
  ::OptionsWnd& OptionsWnd();  // without the view distance
  ::StoreWnd& StoreWnd();
  void CloseStore();  // if it is open

  // All but the toolbox goes while one of its windows is open, and comes back with None.
  void ShowToolboxWindow(ToolboxWindowType type);
  // The players list, the options, the store, or a page that these have opened.
  bool IsAnyWindowOpen() const;
  // Ends a fade to black and leaves no window open. Pause menu, players list, message, options and store close as by
  // the player; all others are hidden and give no answer.
  void CloseOpenWindows();

  // ---- Banners ----
  void ShowAdBanner();
  int MenuButtonHeight() const;  // in pixels

  // As many as fit beside the bag: 2 to 8. Lengths are units.
  static int HotkeysCountFor(float availableLength, float screenWidth, float toolboxScale);

 protected:
  void Build(Ui ui) override;

 private:
  void BuildTopLeft(const Ui& ui);
  void BuildTopRight(const Ui& ui);
  void BuildControls(const Ui& ui);
  void ScaleForDevice();
  void FollowAds();
  void Arrange();
  void SetBorders();
  void ShowComponents();
  bool IsOn(HUDComponents component) const;
  void Click(Event<>& clicked);
  float AvailableLength() const;
  float LeftIndent() const;
  HudMeasures Measures() const;
  static bool IsSpectator();  // in a read-only room of somebody else
  static PixelArea PixelsOf(const Ui& part);

  static inline Handle<HUD> _instance;

  Player& _player;
  PlayerInput& _input;
  FingerGesturesWrapper& _gestures;

  Ui _topLeftButtons, _chatButton, _toggleChatButton, _playerListButton;  // in rooms
  Ui _topRightButtons, _menuButton, _storeButton, _cross;
  Control<PlayerStats> _stats;  // in survival
  Control<::PositionInfo> _positionInfo;
  Control<MoveButtons> _moveButtons;
  Control<::Joystick> _joystick;
  Control<Overlays> _overlays;
  ::Toolbox* _toolbox = nullptr;
  OnScreenMessagesScrollableWnd* _chat = nullptr;
  OnScreenMessagesWnd* _systemMessages = nullptr;
  ::AdsService* _adsService = nullptr;
  ::Loader* _loader = nullptr;

  Handle<::GameMenuWnd> _gameMenuWnd;
  Handle<::DieWnd> _dieWnd;
  Handle<ChatInputMessageWindow> _chatInputWindow;
  Handle<::PlayersListWnd> _playersListWnd;
  Handle<::OptionsWnd> _optionsWnd;
  Handle<::StoreWnd> _storeWnd;

  uint16_t _components = 0;  // those that are to be shown
  bool _enabled = false, _isInitialized = false, _isBehindAd = false, _isAiming = false;
  bool _isFlyMode = false, _isSneakMode = false, _isRidingMode = false;
  bool _isJumpHeld = false, _isSneakHeld = false;
  float _hotbarsTopY = 0;  // pixels
  Vector2 _screen = Graphics::Size();
  Parent _advertisementParent = Parent::None;
  bool _isHotbarTooNarrow = false;  // for a banner, once
};
