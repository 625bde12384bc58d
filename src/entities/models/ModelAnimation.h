// A scene that a mob plays: clips in a row, the middle one a random number of times.
//
//   model.PlayAll(ComplexIdleAnimation("Idle").GetAnimation());     // IdleBegin, IdleDo, IdleDo, IdleEnd
#pragma once

#include <string>
#include <vector>

struct ModelAnimation {
  std::string begin, repeated, end;  // clips; an empty one is left out
  int most = 1;                      // how often the middle one is repeated at most

  // Drawn anew each time.
  std::vector<std::string> GetAnimation() const;
};

// clang-format off
inline ModelAnimation SimpleIdleAnimation(std::string name)         { return {"", std::move(name), ""}; }
inline ModelAnimation ComplexIdleAnimation(const std::string& name) { return {name + "Begin", name + "Do", name + "End", 3}; }
inline ModelAnimation IdleSimpleFlyAnimation()                      { return {"", "Fall", "", 5}; }
inline ModelAnimation IdleComplexFlyAnimation()                     { return {"FlyBegin", "Fly", "FlyEnd", 5}; }
inline ModelAnimation EatSimpleAnimation()                          { return {"", "Eat", "", 3}; }
inline ModelAnimation EatComplexAnimation()                         { return {"EatBegin", "EatDo", "EatEnd", 5}; }
// clang-format on
