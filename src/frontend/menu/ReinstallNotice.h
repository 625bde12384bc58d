// Asks the ads server whether this copy of the game must be replaced by another. If so, the player is told where that
// is to be had, and the game ends. Without an answer it asks again every five seconds.
#pragma once

#include <string>
#include <string_view>

#include "engine/scene/Component.h"

class ReinstallNotice : public Component {
 public:
  void OnCreated() override;

  // Only one whole http, https or market address is a notice. An error page or a hotel's login page is none.
  static bool IsNotice(std::string_view answer);

 private:
  void TryToCheckReinstall();
  Routine Tell(std::string link);
};
