// Opens links outside the game: http and https in the browser, market in the phone's store. While the player is there
// the game is paused, so OptionsStorage::ApplicationStateChanged tells of leaving and of coming back.
#pragma once

#include <string>

class IBrowser {
 public:
  virtual ~IBrowser() = default;

  // Any other kind of link is logged and not opened.
  virtual void Open(const std::string& link) = 0;
};
