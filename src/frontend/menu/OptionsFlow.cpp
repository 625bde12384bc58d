/*
 * Turns the menu's clicks into windows and restores the main buttons when the options or the help
 * close. Those two windows are made on first use and kept, while the problem report runs as a
 * routine whose handle tells CloseWindows whether it is still waiting for an answer.
 */
#include "frontend/menu/OptionsFlow.h"

#include "core/Audio.h"
#include "core/log/SLogger.h"
#include "frontend/menu/MainMenu.h"
#include "game/MemoryController.h"
#include "windows/options/OnlineHelpWnd.h"
#include "windows/options/OptionsWnd.h"
#include "windows/options/ProblemReportWindow.h"

void OptionsFlow::OnCreated() {
  Listen(_menu.OptionsClicked, [this] {
    DimMenu();
    Options().Show();
  });
  Listen(MemoryController::Instance().ChangeViewDistanceClicked, [this] {
    DimMenu();
    Options().OpenViewDistanceSlider();
  });
  Listen(_menu.HelpClicked, [this] {
    DimMenu();
    Help().Show();
  });
  Listen(_menu.ProblemReportClicked, [this] { _reporting = Start(ReportProblem()); });
  Listen(_menu.ClosingAllWindows, [this] { CloseWindows(); });
}

void OptionsFlow::DimMenu() {
  _menu.SetMainButtonsState(false);
  _menu.SetFadeSpriteState(true, MainMenu::Fade::Dark);
}

OptionsWnd& OptionsFlow::Options() {
  if (_optionsWnd) return *_optionsWnd;
  // Attached only when the window is made. Doing so at every opening would pile up listeners, and
  // one closing would then play the click several times.
  Listen(MainMenu::Page(_optionsWnd).Closed, [this] {
    Audio::PlayButtonClick();
    _menu.SetMainButtonsState(true);
    Audio::PlaySounds();
  });
  return *_optionsWnd;
}

OnlineHelpWnd& OptionsFlow::Help() {
  if (!_onlineHelpWnd) Listen(MainMenu::Page(_onlineHelpWnd).Closed, [this] { _menu.SetMainButtonsState(true); });
  return *_onlineHelpWnd;
}

Routine OptionsFlow::ReportProblem() {
  Window::MakeOnce(_problemReportWnd).ShowProblemReport();
  const auto [result, message, email] = co_await Next(_problemReportWnd->Closed);
  // Only the left button sends. The window gives the message before the address, but the logger
  // takes them the other way round.
  if (result == DefaultWnd::Result::LeftButton) SLogger::SendProblemReport(email, message, ProblemReportType::General);
}

void OptionsFlow::CloseWindows() {
  if (_optionsWnd) _optionsWnd->CloseAll();
  if (_onlineHelpWnd && _onlineHelpWnd->IsShown()) _onlineHelpWnd->Close();
  // Closing with the right button lets the waiting routine finish without sending anything.
  if (_reporting.IsRunning()) _problemReportWnd->Close(DefaultWnd::Result::RightButton);
}
