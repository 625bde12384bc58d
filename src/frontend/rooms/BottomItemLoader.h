// The last row of a list of rooms while a page is on its way: a spinner and "Loading...".
#pragma once

#include "windows/base/Loader.h"

class BottomItemLoader : public Component {
 public:
  static Control<BottomItemLoader> AddTo(const Ui& column);  // off at first

  bool Enabled() const { return Object().IsSwitchedOn(); }
  void SetEnabled(bool enabled);

  void OnCreated() override;

 private:
  Control<Loader> _loader;
};
