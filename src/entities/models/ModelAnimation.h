// An animation that a mob plays: clips in a row, the middle one a random number of times.
//
//   model.PlayAll(ComplexIdleAnimation("Idle").GetAnimation());     // IdleBegin, IdleDo, IdleDo, IdleEnd
#pragma once

#include <array>
#include <initializer_list>
#include <string>
#include <string_view>

// The clips of one animation. These begin inside ticks, so it allocates nothing for names of up to 15 letters.
class ClipNames {
 public:
  ClipNames(std::initializer_list<std::string_view> names = {}) {
    for (std::string_view name : names) Add(name);
  }
  void Add(std::string_view name) { _names.at(_count++) = name; }

  bool empty() const { return _count == 0; }
  size_t size() const { return _count; }
  const std::string& operator[](size_t index) const { return _names[index]; }
  const std::string* begin() const { return _names.data(); }
  const std::string* end() const { return _names.data() + _count; }

 private:
  std::array<std::string, 7> _names;  // a beginning, five middles and an end
  size_t _count = 0;
};

struct ModelAnimation {
  std::string begin, repeated, end;  // clips; an empty one is left out
  int most = 1;                      // how often the middle one is repeated at most

  // Drawn anew each time.
  ClipNames GetAnimation() const;
};

// clang-format off
inline ModelAnimation SimpleIdleAnimation(std::string name)         { return {"", std::move(name), ""}; }
inline ModelAnimation ComplexIdleAnimation(const std::string& name) { return {name + "Begin", name + "Do", name + "End", 3}; }
inline ModelAnimation IdleSimpleFlyAnimation()                      { return {"", "Fall", "", 5}; }
inline ModelAnimation IdleComplexFlyAnimation()                     { return {"FlyBegin", "Fly", "FlyEnd", 5}; }
inline ModelAnimation EatSimpleAnimation()                          { return {"", "Eat", "", 3}; }
inline ModelAnimation EatComplexAnimation()                         { return {"EatBegin", "EatDo", "EatEnd", 5}; }
// clang-format on
