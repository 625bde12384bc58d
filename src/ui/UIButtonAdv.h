// The button of the whole interface, on a Stack that is its background. Ui makes them.
//
//   Listen(jump->Pressed, [this](bool isDown) { ... });
//
// `Clicked` and `Pressed` come from Touchable. Hidden (SetEnabled) and disabled (SetUsable) are two things.
#pragma once

#include <string>
#include <string_view>

#include "engine/interface/Pointer.h"
#include "engine/interface/Stack.h"
#include "ui/Caption.h"
#include "ui/Theme.h"

class UILabelAdvanced;

class UIButtonAdv : public Touchable {
 public:
  enum class Look { Plain, Hud, Slot, Bare };
  explicit UIButtonAdv(Look look) : _look(look) {}

  // Whether it is shown.
  bool Enabled() const;
  void SetEnabled(bool enabled);
  void SetUsable(bool usable) override;

  std::string Text() const;
  void SetText(Caption caption);
  Stack& Background() const { return *_background; }
  UILabelAdvanced* GetLabel() const;  // the first in it

  // Lit, as the main button and the chosen tab or row are; a slot is lit all round.
  bool IsChosen() const { return _isChosen; }
  void SetChosen(bool chosen);
  bool IsLit() const { return _isChosen && (_look == Look::Plain || _look == Look::Hud); }
  void SetTint(Color tint);
  // In the selected state SelectedColor multiplies the tint. Only for buttons that are Selectable.
  bool Selectable = false;
  Color SelectedColor = Theme::Selected;
  void SetSelectedState(bool state);

  // In its parent's space. One that is given a position leaves its row or column.
  Vector2 Position() const;
  void SetPosition(Vector2 position);
  Vector2 BottomLeftPos() const { return Position() - Scale() / 2.0f; }
  Vector2 TopLeftPos() const { return Position() + Scale() * Vector2(-0.5f, 0.5f); }
  // Its size, in whole units. Its icons grow with it.
  Vector2 Scale() const { return _background->Size(); }
  void SetScale(Vector2 size);

  // As a click, for a key that stands for the button: nothing happens unless a finger could press it.
  void ClickByKey();
  void OnClicked() { Clicked.Raise(); }

  void OnCreated() override;
  void OnDisabled() override;
  void OnPressed(bool pressed) override;
  void OnDragBegan(bool isScrolling) override;
  void OnHovered(bool hovered) override;

 private:
  void SetDown(bool down);
  void Paint();

  Look _look;
  Stack* _background = nullptr;  // on the same object
  Handle<Sprite> _halo;          // of a slot that was ever chosen
  Color _tint;
  bool _isChosen = false, _isSelected = false, _isDown = false;
};

// A button whose icon can be exchanged.
class UIIconButton : public UIButtonAdv {
 public:
  using UIButtonAdv::UIButtonAdv;

  Sprite& Icon() const { return *_icon; }
  void SetIconSprite(std::string_view spriteName);
  // The sides are held at the button's background, whatever their targets.
  void SetIconSprite(std::string_view spriteName, AnchorSide left, AnchorSide right, AnchorSide bottom, AnchorSide top);
  // The icon and its place as they were at first.
  void Reset();

  void OnCreated() override;

 private:
  Handle<Sprite> _icon;
  SpritePicture _firstPicture;
  Anchors _firstAnchors;
};

// A button with a second icon for while it is active.
class UIStateButton : public UIIconButton {
 public:
  using UIIconButton::UIIconButton;

  Sprite& IconActive() const;
  bool Active() const { return _isActive; }
  void SetActive(bool active);

 private:
  bool _isActive = false;
};
