// A button that is on or off: a tick box, or one of several tabs.
#pragma once

#include "ui/UIButtonAdv.h"

class Toggle : public UIButtonAdv {
 public:
  using UIButtonAdv::UIButtonAdv;

  bool IsOn() const { return _isOn; }
  void SetOn(bool on);  // one of a group goes off only when another goes on
  Event<bool> Changed;  // by anybody
  Event<bool> Toggled;  // by a click on this one

  // From now on exactly one is on of the siblings that have joined; at first the first.
  void JoinSiblings();

  void OnCreated() override;
  void OnClick() override;

 private:
  Toggle* ChosenSibling() const;
  void Show(bool on);

  bool _isOn = false, _isInGroup = false;
};
