// The column of buttons opposite the pad. From the top: sneak, fly (in creative games only) and jump. In flight the
// outer two change places and lead up and down. It shows modes and decides nothing: that is the HUD's part.
#pragma once

#include "ui/Ui.h"

class MoveButtons : public Component {
 public:
  static Control<MoveButtons> AddTo(const Ui& ui);

  Control<UIIconButton> Jump;
  Control<UIStateButton> Sneak;
  Control<UIStateButton> Fly;  // none in survival

  void SetIsLeftHanded(bool isLeftHanded);  // in the lower left corner of its layers, else the right one
  void ShowFlight(bool isFlying);
  static void SetLit(UIStateButton& button, bool isLit);
  Vector2 Size() const;  // with all its buttons, as it is shown, in units

  void OnCreated() override;
};
