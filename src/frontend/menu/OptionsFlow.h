// The menu's ways into the options, the help and the problem report, and back.
#pragma once

#include "engine/scene/Component.h"

class MainMenu;
class OnlineHelpWnd;
class OptionsWnd;
class ProblemReportWindow;

class OptionsFlow : public Component {
 public:
  explicit OptionsFlow(MainMenu& menu) : _menu(menu) {}

  void OnCreated() override;

 private:
  OptionsWnd& Options();
  OnlineHelpWnd& Help();
  void DimMenu();
  Routine ReportProblem();
  void CloseWindows();

  MainMenu& _menu;
  Handle<OptionsWnd> _optionsWnd;
  Handle<OnlineHelpWnd> _onlineHelpWnd;
  Handle<ProblemReportWindow> _problemReportWnd;
  RoutineHandle _reporting;
};
