// The pause menu. It only tells what was chosen: whoever opened it hides it.
#pragma once

#include "ui/Window.h"

class GameMenuWnd : public Window {
 public:
  // Players list, clear chat and report are offered in rooms only.
  enum class Result { BackToGame, PlayersList, Options, QuitToTitle, ClearChat, ReportMap };
  Event<Result> Closed;

  static bool IsShowing() { return IsAnyShown<GameMenuWnd>(); }
  bool Enabled() const { return IsShown(); }
  void SetEnabled(bool enabled) { enabled ? Show() : Hide(); }

  void Close() { OnClosed(Result::BackToGame); }
  void OnClosed(Result result);
  void OnBack() override { Close(); }

 protected:
  void Build(Ui ui) override;
  void OnShown() override;
};
