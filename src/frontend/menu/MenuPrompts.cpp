/*
 * Runs the menu's questions as routines that wait for a window's answer, then either hand control
 * on or bring the main buttons back. Steps that follow a question are passed along as callbacks:
 * multiplayer goes through RateUs and EnsurePlayerName before MultiplayerEntered is raised, and
 * the skins go through SuggestSignIn to the same name check. Hidden main buttons are the shared
 * sign that a flow is under way, which is why OnBackKey looks at them. Settled answers are kept in
 * OptionsStorage, so that a later pass skips the question.
 */
#include "frontend/menu/MenuPrompts.h"

#include "core/Audio.h"
#include "core/log/SLogger.h"
#include "core/settings/Constants.h"
#include "core/settings/OptionsStorage.h"
#include "engine/Engine.h"
#include "engine/platform/Preferences.h"
#include "frontend/menu/EulaWnd.h"
#include "frontend/menu/MainMenu.h"
#include "game/MemoryController.h"
#include "services/ads/AdsManager.h"
#include "services/platform/PlatformServices.h"
#include "services/platform/SocialAuth.h"
#include "windows/base/PlayerName.h"

using Result = DefaultWnd::Result;

namespace {

// Title for entering multiplayer, and for every further try after a rejected name.
constexpr const char* kEnterName = "Constants.Messages.EnterNameLabel";
// Compared with GamesStarted, so it counts entries into a game, not days.
constexpr int kLongRateUsPeriod = 20;

}  // namespace

void MenuPrompts::OnCreated() {
  Listen(_menu.MultiPlayerClicked, [this] { EnterMultiplayer(); });
  Listen(_menu.SkinClicked, [this] { EnterSkins(); });
  Listen(MemoryController::Instance().ViewDistanceReduced, [this](int from, int to) { Start(TellOfCrash(from, to)); });
  Listen(Window::BackInScene(), [this] { OnBackKey(); });
}

// ---- Coming and going ----

void MenuPrompts::Welcome() {
  _menu.SetMainButtonsState(OptionsStorage::EulaAccepted());
  // Until the agreement is accepted, nothing below is reached. AskForAgreement calls Welcome again
  // after storing the acceptance, and that second pass shows the buttons and gets past this check.
  if (!OptionsStorage::EulaAccepted()) {
    Start(AskForAgreement());
    return;
  }
  if (Globals::ConvertMapStateValue != ConvertMapState::Ok) Start(TellOfFailedConversion());
  MemoryController::Instance().CheckLastRun();
}

Routine MenuPrompts::TellOfCrash(int oldRadius, int newRadius) {
  _menu.SetMainButtonsState(false);
  _menu.SetFadeSpriteState(true, MainMenu::Fade::Dark);
  const Caption message = Term("MemoryController_Reducing", oldRadius, newRadius);
  const Result result = co_await _menu.DialogWnd().Show(Term("MemoryController_Crashed"), message, DialogWnd::Ok(),
                                                        Term("Common_CHANGE"));
  // Must come before the call below. OptionsFlow hides the buttons when the change of view
  // distance is asked for, and showing them afterwards would undo that.
  _menu.SetMainButtonsState(true);
  if (result == Result::RightButton) MemoryController::Instance().OnChangeViewDistanceClicked();
}

Routine MenuPrompts::TellOfFailedConversion() {
  const bool isDiskFull = Globals::ConvertMapStateValue == ConvertMapState::DiskFull;
  const char* fault = isDiskFull ? "Constants.Errors.DiskFull" : "Constants.Errors.ConvertMapError";
  co_await _menu.MessageWnd().Show(Term("Constants.Errors.Error"), Term(fault));
  // Reset once the player has been told, so that another Welcome does not repeat the message.
  Globals::ConvertMapStateValue = ConvertMapState::Ok;
}

Routine MenuPrompts::AskForAgreement() {
  EulaWnd& eula = Window::Make<EulaWnd>();
  // Only acceptance leaves the loop. Any other result brings the explanation and then the same
  // window again.
  while (true) {
    eula.Show();
    const EulaWnd::Result result = co_await Next(eula.Closed);
    if (result == EulaWnd::Result::Accept) break;
    co_await _menu.MessageWnd().Show(Verbatim("End User License Agreement"),
                                     Verbatim("You must accept End User License Agreement in order to play this Game"));
  }
  OptionsStorage::EulaAccepted.Set(true);
  Welcome();
}

// With no window open. Between two windows, and while the spinner turns, the main buttons are hidden.
void MenuPrompts::OnBackKey() {
  // AskToQuit hides the buttons as it begins, so another press of the key does not stack a second
  // dialog.
  if (_menu.AreMainButtonsShown() && !AdsManager::IsDisplayingFullscreenAds()) Start(AskToQuit());
}

Routine MenuPrompts::AskToQuit() {
  Audio::PlayButtonClick();
  _menu.SetMainButtonsState(false);
  const Result result =
      co_await _menu.DialogWnd().Show(Term("MainMenu_WANTEXIT"), {}, Term("Common_YES"), Term("Common_NO"));
  // Anything but a clear yes counts as staying.
  if (result != Result::LeftButton) co_return _menu.SetMainButtonsState(true);
  OptionsStorage::IsApplicationStarted.Set(false);
  // Written out before Quit, while the game is still running.
  Preferences::Flush();
  Engine::Quit();
}

// ---- A rating ----

void MenuPrompts::RateUs(std::function<void()> next) {
  using namespace OptionsStorage;
  // A player who has rated is neither counted nor asked again.
  if (IsRated()) return next();
  GamesStarted.Set(GamesStarted() + 1);
  // With a period of 20 and the counter at 0, entries 1 to 19 go straight on, and the 20th resets
  // the counter and asks.
  if (GamesStarted() < RateUsPeriod()) return next();
  GamesStarted.Set(0);
  Start(AskForRating(std::move(next)));
}

Routine MenuPrompts::AskForRating(std::function<void()> next) {
  using namespace PlatformDependentConstants;
  const Caption message = Term("Constants.Messages.RateUsMessage", GameName, MarketNameDisplay);
  const Result result = co_await _menu.DialogWnd().Show(Term("Game_REVIEWGAME"), message, Term("Game_REVIEWNOW"),
                                                        Term("Game_LATER"), 0.8f);
  // Called before the answer is looked at, so the player's way into the game goes on whichever
  // button was pressed.
  next();
  // Putting it off leaves IsRated unset, so the question returns after the long period.
  if (result != Result::LeftButton) co_return OptionsStorage::RateUsPeriod.Set(kLongRateUsPeriod);
  SLogger::LogForcibly("Setting IsRated = true");
  OptionsStorage::IsRated.Set(true);
  PlatformServices::Get().browser->Open(RateLink());
}

// ---- Who the player is ----

void MenuPrompts::EnterMultiplayer(const std::optional<SavedGame>& worldToUpload) {
  _menu.SetMainButtonsState(false);
  // Captures the world by value: the parameter is a reference, and the dialogs may be answered
  // long after the caller has returned.
  const auto enter = [this, worldToUpload] { MultiplayerEntered.Raise(worldToUpload); };
  RateUs([this, enter] { Start(EnsurePlayerName(kEnterName, enter)); });
}

void MenuPrompts::EnterSkins() {
  _menu.SetMainButtonsState(false);
  _menu.SetFadeSpriteState(true, MainMenu::Fade::Dark);
  Start(SuggestSignIn());
}

// Suggests signing in where the platform can do it and the player has not declined before, then
// goes on to the name.
Routine MenuPrompts::SuggestSignIn() {
  if (SocialAuth::CanAuthenticate() && !OptionsStorage::SkipRecommendedSocialAuth()) {
    const Caption message = Term("Store_GAME_CENTER_LOGIN", SocialAuth::SocialPlatformName());
    const Result result = co_await _menu.DialogWnd().Show(Term("MultiplayerGame_WARNING"), message, Term("Store_LOGIN"),
                                                          Term("Store_SKIP"));
    if (result != Result::LeftButton) {
      // Declining is remembered, so the suggestion is not made again.
      OptionsStorage::SkipRecommendedSocialAuth.Set(true);
    } else if (!SocialAuth::IsAuthenticated()) {
      _menu.SetLoaderState(true, MainMenu::Fade::Light);
      // Taken before Authenticate is called, so that an answer given at once is not missed.
      const Answer<bool> completed = Next(SocialAuth::AuthenticateCompleted);
      SocialAuth::Authenticate();
      while (!completed.IsGiven()) co_await NextFrame();
      if (!_menu.IsLoaderShown()) co_return;  // the store has taken over
      _menu.SetLoaderState(false, MainMenu::Fade::Light);
    }
  }
  // Reached without a sign-in too, since the value of the answer is not read. After a successful
  // one, the account's name becomes the suggestion.
  Start(EnsurePlayerName("Constants.Messages.EnterStoreNameLabel", [this] { SkinsEntered.Raise(); }));
}

// Asks until a valid name is stored, then calls next; with a name already stored it calls next at
// once. Cancelling ends the routine without next, so the event behind it is not raised. The title
// is held as a bare pointer across the waits, so pass a string literal.
Routine MenuPrompts::EnsurePlayerName(const char* title, std::function<void()> next) {
  constexpr InputOptions kField{.maxChars = Constants::InputMaxLengths::PlayerName};
  std::string suggestion = SocialAuth::IsAuthenticated() ? SocialAuth::UserName() : "";
  while (OptionsStorage::PlayerName().empty()) {
    _menu.SetMainButtonsState(false);
    _menu.SetFadeSpriteState(true, MainMenu::Fade::Light);
    InputWnd& input = _menu.InputWnd();
    input.Input().SetHint(Term("Constants.Messages.EnterAkkaNameLabel"));
    const InputWnd::Entry entry = co_await input.Show(Term(title), Term("Constants.Messages.EnterNameMessage"),
                                                      suggestion, InputWnd::Ok(), InputWnd::Cancel(), kField);
    if (entry.result != Result::LeftButton) co_return _menu.SetMainButtonsState(true);
    // Null means that the name is acceptable; otherwise it is the key of the text that explains
    // the fault.
    if (const char* fault = FaultOfPlayerName(entry.text)) {
      co_await _menu.MessageWnd().Show(Term("Constants.Messages.EnterStoreNameLabel"), Term(fault));
      title = kEnterName;
      // The rejected text, or an account name that breaks the rules, is not offered again.
      suggestion.clear();
    } else {
      // Storing the name is what ends the loop, since its condition reads the option anew.
      OptionsStorage::PlayerName.Set(entry.text);
      Preferences::Flush();
    }
  }
  next();
}

// ---- Touch or keyboard ----

void MenuPrompts::VerifyTouchCapability(bool hasTouch, bool hasKeyboard) {
  // With one kind of input or none there is nothing to ask: touch alone stores true, a keyboard
  // alone stores false, and so does neither.
  if (!hasTouch || !hasKeyboard) return OptionsStorage::TouchOrClassical.Set(hasTouch);
  if (!OptionsStorage::TouchOrClassicalAccepted()) Start(AskForControls());
}

Routine MenuPrompts::AskForControls() {
  _menu.SetMainButtonsState(false);
  InputCheckboxWnd& question = Window::MakeOnce(_controlsWnd);
  // Only the checkbox and the two buttons are wanted here, so the text field is switched off and
  // takes no focus.
  question.Input().Object().SetActive(false);
  question.SetCheckboxCaption(Term("MainMenu_Donotaskagain"));
  constexpr InputOptions kNoField{.focus = false};
  const InputWnd::Entry entry =
      co_await question.Show(Term("MainMenu_TouchSurface"), Term("MainMenu_WindowsStoreInputType"), "",
                             Term("MainMenu_TouchSurface"), Term("MainMenu_Classical_PC"), kNoField);
  _menu.SetMainButtonsState(true);
  // Unticked, the question comes again next time, though the choice below is stored either way.
  OptionsStorage::TouchOrClassicalAccepted.Set(question.Checked());
  // The left button is touch; any other result counts as classical.
  OptionsStorage::TouchOrClassical.Set(entry.result == Result::LeftButton);
}
