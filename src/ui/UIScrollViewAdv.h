// A list that scrolls along one axis: by a drag from anything in it, with momentum and a spring at its ends, and by the
// wheel. Ui makes them.
//
//   Listen(_rooms->BottomReached, [this] { LoadMore(); });
#pragma once

#include <vector>

#include "engine/interface/Pointer.h"
#include "engine/interface/Sprite.h"

class ScrollBar;

// The widget of a list: the opening behind which its first child, the content, slides.
class Viewport : public Sprite {
 public:
  explicit Viewport(int axis);

  int Axis() const { return _axis; }  // 0 sideways, 1 up and down
  void SetPadding(Vector2 padding);
  Widget& Content() const;
  // How far the content has slid from its start, and how far it can.
  float Offset() const { return _offset; }
  void SetOffset(float offset);
  float Range() const { return _range; }

 protected:
  Measure MeasureContent(float width) override;
  void ArrangeChildren() override;

 private:
  friend class UIScrollViewAdv;
  Vector2 SizeOfContent(Vector2 room) const;

  int _axis;
  Vector2 _padding{0}, _start{0};
  float _offset = 0, _range = 0;
  Handle<ScrollBar> _bar;
};

// The thin mark beside a list that is longer than its opening.
class ScrollBar : public Sprite {
 public:
  explicit ScrollBar(Viewport& viewport) : Sprite({}, Vector2(0)), _viewport(viewport) {}

  // From 0, the start, to 1. Setting it scrolls.
  float Value() const;
  void SetValue(float value);
  void Follow();  // its list

 private:
  Viewport& _viewport;
};

class UIScrollViewAdv : public Touchable {
 public:
  // These are raised 0.04 s after a step of a drag or the wheel. Sides are those that come into view, but for the two
  // vertical moves, which name where the content went.
  Event<> BottomReached, TopReached, LeftReached, RightReached;
  Event<> MovedLeft, MovedRight, MovedBottom, MovedTop;
  // For a list that loads more when it is pulled past its end.
  bool ScrollsWhenItFits = false;

  Widget& Content() const { return _viewport->Content(); }
  float Offset() const { return _viewport->Offset(); }  // units from the start
  bool IsAtEnd();
  float Position();  // from 0, the start, to 1
  // These lay the list out first, and stop it.
  void SetPosition(float position);
  void ResetPosition() { SetPosition(0); }
  void Reveal(const SceneObject& inside);  // no further than it takes
  void StopScroll();

  ScrollBar& Bar() const { return *_viewport->_bar; }

  void OnCreated() override;
  void OnLateFrame() override;
  void OnDisabled() override;

  bool IsScrollView() const override { return true; }
  bool Scrolls() const override { return IsUsable() && (ScrollsWhenItFits || _viewport->Range() > 0); }
  bool OnCaught() override;
  void OnPulled(Vector2 way) override;
  void OnLetGo() override;
  void OnWheel(float steps) override;

 private:
  float Overshoot() const;  // below 0 before the start
  void Glide(float seconds);
  void RaiseEventsSoon();
  void ProcessDrag();

  Viewport* _viewport = nullptr;  // on the same object
  int _fingers = 0;
  float _speed = 0, _pulled = 0, _raisedAtOffset = 0;
  std::vector<double> _due;  // times at which ProcessDrag raises the events
};
