// A column of buttons, each of which opens one of the game's pages in the browser.
#pragma once

#include <cstdint>

#include "ui/Window.h"

class OnlineHelpWnd : public Window {
 public:
  enum class HelpType : int32_t { Wiki, Forum, Videos, WebSite, Updates, Facebook, Twitter, Support };

  static bool IsShowing() { return IsAnyShown<OnlineHelpWnd>(); }
  void Close();
  void OnBack() override { Close(); }
  Event<> Closed;

 protected:
  void Build(Ui ui) override;
  void OnShown() override;
};
