#pragma once

#include <filesystem>
#include <map>
#include <stdexcept>
#include <string>
#include <string_view>
#include <utility>
#include <vector>

#include "Canvas.h"

struct BodyShape;

// One line of a recipe:
//   bricks brick-1 size=8x4 vary=1
// has the verb "bricks", the word "brick-1" and two options. Numbers stand before words. Lines indented below it are
// its drawing.
struct Step {
  std::string verb;
  std::vector<float> numbers;
  std::vector<std::string> words;
  std::map<std::string, std::string, std::less<>> options;
  std::vector<std::string> drawing;
  std::string place;  // file and line, for messages
  uint64_t seed = 0;  // the same line always scatters in the same way
};

// A small drawing for scattering: each character a texel, "." nothing, "0" the ink itself, "1" to "3" lighter tones,
// "a" to "c" darker ones.
using Stamp = std::vector<std::string>;

struct RecipeError : std::runtime_error {
  using std::runtime_error::runtime_error;
};

// Everything that is painted with, read from folders of text files:
//   palette.txt   colours: name, middle tone, contrast; also any other name that ends like this
//   stamps.txt    small drawings
//   frames.txt    parts of a canvas: name, left, top, width, height
//   others        recipes: a name in the first column, its steps indented below it. `name like other oak=pine` begins
//                 with the steps of the other recipe and takes pine where it says oak; `name oak=pine` does so in its
//                 own steps. `part hat felt=red band=felt-2` is a piece for many recipes, with the colours that may be
//                 chosen and what they are otherwise. Its name is then a step: `hat`, `hat blue`, `hat blue gold`.
//                 `steps other` does a whole other recipe's steps in between.
// What is read later replaces what was there by the same name, so that a texture pack says only what it does its own
// way.
class Recipes {
 public:
  void Read(const std::filesystem::path& folder);
  // The boxes of a creature (see src/entities/models/BodyShape.h) as frames of its skin: the box "head" gives "head"
  // for all of it, "head-sides" for those around it, and "head-top", "-bottom", "-flank", "-front" and "-back".
  void AddFrames(const BodyShape& body);

  bool Has(const std::string& recipe) const { return _recipes.count(recipe); }
  std::vector<Step> StepsOf(const std::string& recipe) const;

  std::vector<std::string> Names() const;
  // What its first line says, such as size=96x48, or that of the recipe that it is like.
  std::string OptionOf(const std::string& recipe, std::string_view key, const std::string& otherwise) const;
  // The places of recipes that replaced another one.
  const std::vector<std::string>& Repeated() const { return _repeated; }

  const Ramp* FindRamp(const std::string& name) const;
  const std::vector<Stamp>* FindStamps(const std::string& name) const;
  const std::vector<float>* FindFrame(const std::string& name) const;

 private:
  using Swaps = std::map<std::string, std::string, std::less<>>;
  struct Recipe {
    std::string parent;
    Swaps swaps;
    std::vector<Step> steps;
    std::vector<std::string> choices;  // of a part, in their order; `swaps` has what they are when nothing is said
  };

  void ReadPalette(const std::filesystem::path& file);
  void ReadStamps(const std::filesystem::path& file);
  void ReadFrames(const std::filesystem::path& file);
  void ReadRecipes(const std::filesystem::path& file);
  Recipe& BeginRecipe(const Step& header, const std::string& text);
  std::vector<Step> WithParts(const std::vector<Step>& steps, int depth) const;
  static void Swap(std::string& ink, const Swaps& swaps);
  static void Swap(std::vector<Step>& steps, const Swaps& swaps);

  std::map<std::string, Ramp> _ramps;
  std::map<std::string, std::vector<Stamp>> _stamps;
  std::map<std::string, std::vector<float>> _frames;
  std::map<std::string, Recipe> _recipes, _parts;
  std::vector<std::string> _repeated;
};

// "stone-2" is the ramp "stone" and the tone -2.
std::pair<std::string, int> SplitInk(const std::string& ink);
