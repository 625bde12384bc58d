#pragma once

#include <gmock/gmock.h>

#include "support/Screen.h"

// A window that a test fills itself. Its `ui` is 1248 x 688.
class BlankWindow : public Window {
 public:
  explicit BlankWindow(Role role = Role::Modal) : Window(role) {}
  using Window::ListenWhileShown;
  Ui ui;

 protected:
  void Build(Ui given) override { ui = given; }
};

class UiFixture : public testing::Test, protected Screen {
 protected:
  UiFixture() { window.Show(); }

  // Notes each raise of an event in `heard`.
  template <typename... Args>
  void Hear(Event<Args...>& event, std::string name) {
    _hearing.push_back(
        event.Subscribe([this, name](Args... args) { heard.push_back((name + ... + fmt::format(" {}", args))); }));
  }

  BlankWindow& window = Window::Make<BlankWindow>();
  Ui ui = window.ui;
  std::vector<std::string> heard;

 private:
  std::vector<Subscription> _hearing;
};

inline void PrintTo(const Rectangle& area, std::ostream* out) {
  *out << area.x << " " << area.y << " " << area.width << " " << area.height;
}
