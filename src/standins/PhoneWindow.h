// A window that on a phone is not the game's own: it stays over all of the game's, also when the scene changes. It is
// made for one showing, and is gone when it has been answered.
#pragma once

#include <utility>

#include "ui/Window.h"

class PhoneWindow : public Window {
 public:
  static constexpr int BannerDepth = 10, Depth = 11;  // of panels; the game's own are lower

  template <typename T, typename... Args>
  static T& Open(Args&&... args) {
    T& window = MakeIn<T>(Interface::LastingRoot(), std::forward<Args>(args)...);
    window.Show();
    return window;
  }

  void OnBack() override {}  // only its buttons close it
  void OnCreated() override;
  void OnFrame() override;

 protected:
  // Destroys the window; the action follows in the next frame.
  void End(std::function<void()> action);
};
