#pragma once

#include <cstdint>
#include <string_view>

#include "Canvas.h"
#include "Recipes.h"

// The same numbers on every machine and in every build.
class Random {
 public:
  explicit Random(uint64_t seed) : _state(seed) {}
  uint64_t Next();
  float Below(float limit) { return (Next() >> 40) * (1.0f / (1 << 24)) * limit; }
  float Between(float low, float high) { return low + Below(high - low); }
  int Whole(int limit) { return int(Next() % limit); }

 private:
  uint64_t _state;
};

struct Range {
  float low, high;
};

// One step of a recipe at work on a canvas: what every verb gets.
class Brush {
 public:
  Brush(Canvas& canvas, const Recipes& recipes, const Step& step);

  Canvas& canvas;
  const Step& step;
  Random random;

  // The n-th number of the step; without a default it must be there.
  float Number(size_t index) const;
  float Number(size_t index, float otherwise) const;
  // Options are key=4, key=8x4 or key=3..7.
  float Option(std::string_view key, float otherwise) const;
  Range Option(std::string_view key, Range otherwise) const;
  bool Says(std::string_view word) const;

  // The ink is the first word; `key=ink` names others.
  Ink MainInk() const;
  Ink ParseInk(const std::string& text) const;
  Ink InkOption(std::string_view key, Ink otherwise) const;
  std::vector<Ink> InkList(std::string_view key) const;  // key=ink,ink
  const std::vector<Stamp>& Stamps(size_t word) const;
  const std::vector<float>& NamedFrame(const std::string& name) const;

  RecipeError Error(const std::string& message) const { return RecipeError(step.place + ": " + message); }

 private:
  const Recipes& _recipes;
};

using Verb = void (*)(Brush&);

// Verbs by kind, each table beside its functions.
struct NamedVerb {
  std::string_view name;
  Verb verb;
};
extern const std::vector<NamedVerb> creatureVerbs, masonryVerbs, patternVerbs, shapeVerbs;

// Paints a recipe from its first step to its last.
void PaintRecipe(Canvas& canvas, const Recipes& recipes, const std::string& name);
