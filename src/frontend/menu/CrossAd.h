// A tile that promotes another game. It waits outside the corner in which its parent stands, and bounces in when it is
// enabled. CrossAdContainer makes them.
#pragma once

#include <string>

#include "engine/animation/Tween.h"
#include "ui/Ui.h"

// On an object with a Sprite, its background.
class CrossAd : public Component {
 public:
  static constexpr float Size = 180;

  virtual int Id() const = 0;
  virtual std::string URL() const = 0;
  virtual bool IsReady() const = 0;  // to be shown

  bool Enabled() const { return Object().IsSwitchedOn(); }
  void SetEnabled(bool enabled);
  Event<CrossAd&> Clicked;

  void OnCreated() final;

 protected:
  virtual void Build(Ui tile) = 0;
  virtual void OnSwitched() {}  // on or off
  Sprite& Background() const { return *Object().Find<Sprite>(); }

 private:
  Tween _slide;
};
