// The questions that the menu asks on the player's way: the licence agreement, a rating, a name, signing in, and,
// after the back key with no window open, whether to quit.
#pragma once

#include <functional>
#include <optional>

#include "engine/scene/Component.h"
#include "storage/SavedGame.h"

class InputCheckboxWnd;
class MainMenu;

class MenuPrompts : public Component {
 public:
  explicit MenuPrompts(MainMenu& menu) : _menu(menu) {}

  // The main buttons, or first the licence agreement until it is accepted. Then tells of a failed conversion or a
  // crash.
  void Welcome();

  // Counts an entry into single player or multiplayer, now and then asks for a rating, and goes on whatever the answer.
  void RateUs(std::function<void()> next);

  // The rate prompt, then the name of a player who has none. Without a name the main buttons return.
  void EnterMultiplayer(const std::optional<SavedGame>& worldToUpload = {});
  Event<const std::optional<SavedGame>&> MultiplayerEntered;  // time to connect; the main buttons are hidden

  // Likewise: the suggestion to sign in, then the name.
  void EnterSkins();
  Event<> SkinsEntered;

  // Touch or keyboard? For devices that have both; on a phone nobody asks.
  void VerifyTouchCapability(bool hasTouch, bool hasKeyboard);

  void OnCreated() override;

 private:
  Routine TellOfCrash(int oldRadius, int newRadius);
  Routine TellOfFailedConversion();
  Routine AskForAgreement();
  Routine AskForRating(std::function<void()> next);
  Routine SuggestSignIn();
  Routine EnsurePlayerName(const char* title, std::function<void()> next);
  Routine AskForControls();
  void OnBackKey();
  Routine AskToQuit();

  MainMenu& _menu;
  Handle<InputCheckboxWnd> _controlsWnd;
};
