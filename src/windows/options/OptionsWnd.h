// The settings, in four groups. Each row stores its setting at once: there is nothing to apply or to undo.
//
//   options.Show();
//   co_await Next(options.Closed);
//
// It leads on to the player's name, the skin list and parental control. While one of the last two is open it is hidden,
// but not closed, and it comes back by itself.
#pragma once

#include <array>
#include <cstdint>
#include <string_view>
#include <vector>

#include "core/settings/Setting.h"
#include "windows/base/Dialogs.h"
#include "windows/options/OptionWndItem.h"

class ParentalControlInputWnd;
class ParentalControlRegisterWnd;
class ParentalControlWnd;
class SkinListWnd;

class OptionsWnd : public Window, protected Dialogs {
 public:
  enum class OptionsGroupType : uint8_t { Multiplayer, GraphicsAndSound, Controls, TexturePack };

  Event<> Closed;

  // For a running game: an opaque background, and no row for the view distance, which is fixed there.
  void EnableBackground();
  void RemoveViewDistance();

  // Shows it with that row highlighted.
  void OpenViewDistanceSlider();
  static bool IsShowing() { return IsAnyShown<OptionsWnd>(); }
  bool IsSkinListShown() const;

  void Close();     // nothing happens while a dialog is showing
  void CloseAll();  // also from any dialog or page that it has opened; nothing happens when it is closed
  void OnBack() override { Close(); }

  // For a help button: hides it without closing.
  void OnHelpClicked();
  Event<> HelpClicked;

  // Made on first use.
  ::SkinListWnd& SkinListWnd();
  ::ParentalControlWnd& ParentalControlWnd();
  ::ParentalControlRegisterWnd& ParentalControlRegisterWnd();
  ::ParentalControlInputWnd& ParentalControlInputWnd();

 protected:
  void Build(Ui ui) override;
  void OnShown() override;

 private:
  struct Group {
    Control<Toggle> tab;
    Ui rows;
  };
  struct Switch {
    OptionWndItem* row;
    const Setting<bool>* setting;
  };

  void BuildMultiplayer(const Ui& rows);
  void BuildGraphicsAndSound(const Ui& rows);
  void BuildControls(const Ui& rows);
  void BuildTexturePacks(const Ui& rows);
  OptionWndItem& AddSwitch(const Ui& rows, std::string name, std::string_view icon, std::string_view term,
                           Setting<bool>& setting);
  template <typename Action>
  void WhenClicked(OptionWndItem& row, Action action);

  void SelectGroup(OptionsGroupType type);
  void Init();  // every row shows its setting
  void InitViewDistance();
  void FollowBannerCover();

  Routine AskForName();
  void OpenSkinList();
  void CountAutoJumpClick();
  Routine AskForDeveloperCode();

  Routine AskForPassword();
  Routine RegisterPassword();
  void OpenParentalControl();

  std::array<Group, 4> _optionsGroups;
  Ui _groupLabel;
  Control<UIScrollViewAdv> _scrollView;
  Handle<OptionWndItem> _username, _skin, _parentalControl, _sound, _chunkLoadRadius, _darkAreaBrightness;
  std::vector<Switch> _switches;
  std::vector<TextureOptionWndItem*> _texturePacks;  // by AtlasTypeEnum
  bool _hasBackground = false;

  double _lastTimeAutoJumpPressed = 0;
  int _autoJumpCounter = 0;

  Handle<::SkinListWnd> _skinListWnd;
  Handle<::ParentalControlWnd> _parentalControlWnd;
  Handle<::ParentalControlRegisterWnd> _parentalControlRegisterWnd;
  Handle<::ParentalControlInputWnd> _parentalControlInputWnd;
};
