/*
 * Carries out a recipe step by step on a canvas. PaintRecipe makes a Brush for each step, finds
 * the verb in the joined tables and lets it paint; the verb reads its numbers, options and inks
 * through the Brush. Names are looked up in the recipes, and an unknown one throws an Error that
 * tells the step's place. The canvas keeps its frame from one step to the next, but its "over" ink
 * is dropped after each.
 */
#include "Brush.h"

#include <algorithm>
#include <sstream>

// This is SplitMix64. The seed alone fixes the sequence, and unsigned numbers wrap by rule, so
// changing a constant or a shift changes whatever is painted by chance.
uint64_t Random::Next() {
  uint64_t z = _state += 0x9E3779B97F4A7C15u;
  z = (z ^ (z >> 30)) * 0xBF58476D1CE4E5B9u;
  z = (z ^ (z >> 27)) * 0x94D049BB133111EBu;
  return z ^ (z >> 31);
}

Brush::Brush(Canvas& canvas, const Recipes& recipes, const Step& step)
    : canvas(canvas), step(step), random(step.seed), _recipes(recipes) {
  // Seeded again, now with the step's own option: seed=2 adds 15838, and seed=0 is the same as
  // none.
  random = Random(step.seed + uint64_t(Option("seed", 0)) * 7919);
}

float Brush::Number(size_t index) const {
  if (index >= step.numbers.size()) throw Error("\"" + step.verb + "\" needs more numbers");
  return step.numbers[index];
}

float Brush::Number(size_t index, float otherwise) const {
  return index < step.numbers.size() ? step.numbers[index] : otherwise;
}

float Brush::Option(std::string_view key, float otherwise) const {
  // Of a range this takes the lower end: key=3..7 gives 3.
  return Option(key, Range{otherwise, otherwise}).low;
}

Range Brush::Option(std::string_view key, Range otherwise) const {
  const auto found = step.options.find(key);
  if (found == step.options.end()) return otherwise;
  const std::string& text = found->second;
  try {
    // "3..7" gives 3 and 7, "8x4" gives 8 and 4, and "4" gives 4 twice. The first stof stops at
    // the separator by itself.
    const size_t split = std::min(text.find(".."), text.find('x'));
    const float low = std::stof(text);
    return {low, split == std::string::npos ? low : std::stof(text.substr(split + (text[split] == 'x' ? 1 : 2)))};
  } catch (const std::exception&) {
    throw Error("\"" + text + "\" is no number");
  }
}

bool Brush::Says(std::string_view word) const {
  return std::find(step.words.begin(), step.words.end(), word) != step.words.end();
}

Ink Brush::MainInk() const {
  if (step.words.empty()) throw Error("\"" + step.verb + "\" needs a colour");
  return ParseInk(step.words[0]);
}

Ink Brush::InkOption(std::string_view key, Ink otherwise) const {
  const auto found = step.options.find(key);
  return found == step.options.end() ? otherwise : ParseInk(found->second);
}

std::vector<Ink> Brush::InkList(std::string_view key) const {
  const auto found = step.options.find(key);
  std::vector<Ink> inks;
  if (found == step.options.end()) return inks;
  std::istringstream stream(found->second);
  for (std::string text; std::getline(stream, text, ',');) inks.push_back(ParseInk(text));
  return inks;
}

const std::vector<Stamp>& Brush::Stamps(size_t word) const {
  const std::string name = word < step.words.size() ? step.words[word] : "";
  const std::vector<Stamp>* stamps = _recipes.FindStamps(name);
  if (!stamps) throw Error("there is no stamp \"" + name + "\"");
  return *stamps;
}

const std::vector<float>& Brush::NamedFrame(const std::string& name) const {
  const std::vector<float>* frame = _recipes.FindFrame(name);
  if (!frame) throw Error("there is no frame \"" + name + "\"");
  return *frame;
}

// "shade" has no colour of its own, "clear" makes holes. On a solid block, "shade alpha=0.8" darkens that place of its
// sides only, not of its top.
Ink Brush::ParseInk(const std::string& text) const {
  const auto [name, tone] = SplitInk(text);
  // The step's alpha goes to each ink it names, except "clear"; 0.5 becomes 127.
  const auto alpha = uint8_t(Option("alpha", 1) * 255);
  // Canvas::Paint tells the two inks without a ramp apart by alpha: 0 makes a hole, more shifts
  // the tone that is there.
  if (name == "clear") return {nullptr, 0, 0};
  if (name == "shade") return {nullptr, tone, alpha};
  const Ramp* ramp = _recipes.FindRamp(name);
  if (!ramp) throw Error("there is no colour \"" + name + "\"");
  return {ramp, tone, alpha};
}

void PaintRecipe(Canvas& canvas, const Recipes& recipes, const std::string& name) {
  // Joined at the first call and not at program start, when tables from other files might not be
  // filled yet.
  static const std::map<std::string_view, Verb> verbs = [] {
    std::map<std::string_view, Verb> all;
    for (const auto* table : {&creatureVerbs, &masonryVerbs, &patternVerbs, &shapeVerbs})
      for (const NamedVerb& entry : *table) all[entry.name] = entry.verb;
    return all;
  }();

  canvas.WholeFrame();
  std::vector<std::string> frames;  // when a step named several, those that follow paint in each
  for (const Step& step : recipes.StepsOf(name)) {
    Brush brush(canvas, recipes, step);
    const auto verb = verbs.find(step.verb);
    if (verb == verbs.end()) throw brush.Error("nobody knows how to \"" + step.verb + "\"");
    if (step.options.count("over")) canvas.PaintOnlyOver(brush.InkOption("over", {}));
    // Cleared before the verb runs, so that these verbs work once and not in each of the old
    // frames.
    if (step.verb == "frame" || step.verb == "coat" || step.verb == "pelt") frames.clear();
    if (frames.empty()) verb->second(brush);
    for (const std::string& frame : frames) {
      const std::vector<float>& at = brush.NamedFrame(frame);
      canvas.Frame(at[0], at[1], at[2], at[3]);
      // One Brush serves all the frames, so its random numbers run on and chance falls differently
      // in each.
      verb->second(brush);
    }
    // Set after the verb has run, so the list holds from the next step on.
    if (step.verb == "frame" && step.words.size() > 1) frames = step.words;
    canvas.PaintOnlyOver({});
  }
  canvas.WholeFrame();
}
