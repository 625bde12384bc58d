/*
 * Reads text files into tables of colours, drawings, frames, parts and recipes, and answers
 * questions about them by name. Read picks a reader by file name; the readers share ReadLines and
 * mostly ParseStep, and keep steps as written. Only StepsOf resolves them: it puts parts in place
 * through WithParts, fetches the parent's steps and swaps inks. So a recipe may name parts or
 * parents that are read later, but all files must be read before steps are asked for.
 */
#include "Recipes.h"

#include <algorithm>
#include <cctype>
#include <fstream>
#include <functional>
#include <sstream>

#include "entities/models/BodyShape.h"

namespace fs = std::filesystem;

namespace {

// A line without its comment: "#" followed by a blank, or alone.
struct Line {
  std::string text, place;
  size_t indent = 0;
  bool IsEmpty() const { return text.empty(); }
};

// Empty lines are kept, because the line number in `place` is counted from the lines gathered so
// far. Callers skip them.
std::vector<Line> ReadLines(const fs::path& file) {
  std::ifstream stream(file);
  std::vector<Line> lines;
  for (std::string text; std::getline(stream, text);) {
    Line line;
    line.place = file.string() + ":" + std::to_string(lines.size() + 1);
    // The blank after the sign matters: a colour such as #7fb04a is no comment.
    if (text == "#" || text.rfind("# ", 0) == 0) text.clear();
    text = text.substr(0, text.find(" # "));
    // If nothing but blanks is left, find_last_not_of gives npos, and npos + 1 is 0, so the whole
    // text goes. This also drops the carriage return of Windows line ends.
    text.erase(text.find_last_not_of(" \t\r") + 1);
    // Only spaces count. For an empty line this is npos, so the indent means something only after
    // IsEmpty has been checked.
    line.indent = text.find_first_not_of(' ');
    line.text = text.empty() ? "" : text.substr(line.indent);
    lines.push_back(line);
  }
  return lines;
}

std::vector<std::string> Words(const std::string& text) {
  std::istringstream stream(text);
  std::vector<std::string> words;
  for (std::string word; stream >> word;) words.push_back(word);
  return words;
}

// The 64-bit FNV-1a hash. Unlike std::hash it gives the same value with every library, so the
// seeds made from it stay the same everywhere.
uint64_t Hash(const std::string& text) {
  uint64_t hash = 14695981039346656037u;
  for (unsigned char c : text) hash = (hash ^ c) * 1099511628211u;
  return hash;
}

// Looks only at which characters occur, so "-3" and "0.5" are numbers but "+2" and a lone "-" are
// not.
bool IsNumber(const std::string& word) {
  return word.find_first_not_of("0123456789.-") == std::string::npos && word != "-";
}

// The first word is the verb whatever it looks like. "scatter leaf tuft count=20" gives the verb
// scatter, the words leaf and tuft, and the option count; an option given twice keeps its last
// value.
Step ParseStep(const Line& line) {
  Step step;
  step.place = line.place;
  for (const std::string& word : Words(line.text)) {
    const size_t equals = word.find('=');
    if (step.verb.empty()) {
      step.verb = word;
    } else if (equals != std::string::npos) {
      step.options[word.substr(0, equals)] = word.substr(equals + 1);
    } else if (IsNumber(word)) {
      step.numbers.push_back(std::stof(word));
    } else {
      step.words.push_back(word);
    }
  }
  return step;
}

Colour ParseColour(const Line& line, const std::string& text) {
  if (text.size() != 7 || text[0] != '#') throw RecipeError(line.place + ": a colour looks like #7fb04a");
  // The casts keep the lowest 8 bits of each shift: #7fb04a gives 127, 176 and 74.
  const auto value = std::stoul(text.substr(1), nullptr, 16);
  return {uint8_t(value >> 16), uint8_t(value >> 8), uint8_t(value), 255};
}

}  // namespace

// A sign starts a tone only if a digit follows: "marble-2" gives marble and -2, while "dark-oak"
// stays whole with tone 0.
std::pair<std::string, int> SplitInk(const std::string& ink) {
  const size_t sign = ink.find_last_of("+-");
  if (sign == std::string::npos || sign + 1 >= ink.size() || !std::isdigit(static_cast<unsigned char>(ink[sign + 1])))
    return {ink, 0};
  return {ink.substr(0, sign), std::stoi(ink.substr(sign))};
}

void Recipes::Read(const fs::path& folder) {
  std::vector<fs::path> files;
  for (const auto& entry : fs::directory_iterator(folder))
    if (entry.path().extension() == ".txt") files.push_back(entry.path());
  // The directory comes in no fixed order. Sorting settles which entry wins when two files define
  // the same name, as the later one replaces the earlier.
  std::sort(files.begin(), files.end());
  for (const fs::path& file : files) {
    if (file.filename().string().ends_with("palette.txt")) {
      ReadPalette(file);
    } else if (file.filename() == "stamps.txt") {
      ReadStamps(file);
    } else if (file.filename() == "frames.txt") {
      ReadFrames(file);
    } else if (file.filename() != "places.txt") {
      ReadRecipes(file);
    }
  }
}

void Recipes::ReadPalette(const fs::path& file) {
  for (const Line& line : ReadLines(file)) {
    if (line.IsEmpty()) continue;
    const std::vector<std::string> words = Words(line.text);
    if (words.size() < 2) throw RecipeError(line.place + ": a colour has a name and a value");
    _ramps.insert_or_assign(words[0], Ramp(ParseColour(line, words[1]), words.size() > 2 ? std::stof(words[2]) : 1));
  }
}

// Drawings stand side by side, with blanks between them.
void Recipes::ReadStamps(const fs::path& file) {
  std::vector<Stamp>* stamps = nullptr;
  for (const Line& line : ReadLines(file)) {
    if (line.IsEmpty()) continue;
    if (line.indent == 0) {
      // The whole line is the name. A name that comes again starts afresh instead of adding to the
      // old drawings.
      stamps = &_stamps[line.text];
      stamps->clear();
      continue;
    }
    if (!stamps) throw RecipeError(line.place + ": a drawing without a name above it");
    const std::vector<std::string> rows = Words(line.text);
    // Drawings are matched by their order in the line, not by column: "ab cd" above "ef gh" gives
    // ab, ef and cd, gh. Where heights differ, the higher drawings must therefore stand further
    // left.
    stamps->resize(std::max(stamps->size(), rows.size()));
    for (size_t i = 0; i < rows.size(); i++) (*stamps)[i].push_back(rows[i]);
  }
}

void Recipes::ReadFrames(const fs::path& file) {
  for (const Line& line : ReadLines(file)) {
    if (line.IsEmpty()) continue;
    const Step frame = ParseStep(line);
    _frames[frame.verb] = frame.numbers;
  }
}

// Each picture yields a frame under its own name and six more with a suffix, each as left, top,
// width and height. Frames already stored under these names are replaced.
void Recipes::AddFrames(const BodyShape& body) {
  for (const auto& entry : body.pictures) {
    const BodyShape::Picture& picture = entry.second;
    const auto add = [&](const char* side, Vector2 corner, float width, float height) {
      _frames[entry.first + side] = {corner.x, corner.y, width, height};
    };
    const Vector3 size = picture.size;
    add("", picture.corner, picture.Extent().x, picture.Extent().y);
    add("-sides", picture.Flank(), picture.Extent().x, size.y);
    add("-top", picture.Top(), size.x, size.z);
    add("-bottom", picture.Bottom(), size.x, size.z);
    add("-flank", picture.Flank(), size.z, size.y);
    add("-front", picture.Front(), size.x, size.y);
    add("-back", picture.Back(), size.x, size.y);
  }
}

Recipes::Recipe& Recipes::BeginRecipe(const Step& header, const std::string& text) {
  Recipe recipe;
  // Header options serve twice: as ink swaps, and as settings such as size, which OptionOf looks
  // up.
  recipe.swaps = header.options;
  if (header.verb == "part" && header.words.size() == 1) {
    // The choices are taken from the text again to keep the order in which they were written,
    // since WithParts fills them by position.
    for (const std::string& word : Words(text))
      if (const size_t equals = word.find('='); equals != std::string::npos)
        recipe.choices.push_back(word.substr(0, equals));
    return _parts[header.words[0]] = recipe;
  }
  if (header.verb != "part" && header.words.size() == 2 && header.words[0] == "like") {
    recipe.parent = header.words[1];
  } else if (header.verb == "part" || !header.words.empty()) {
    throw RecipeError(header.place + ": expected \"name\", \"name like other\" or \"part name\"");
  }
  // This must come before the recipe is stored, or each would count as a repeat of itself.
  if (Has(header.verb)) _repeated.push_back(header.place);
  return _recipes[header.verb] = recipe;
}

void Recipes::ReadRecipes(const fs::path& file) {
  Recipe* recipe = nullptr;
  std::string name;
  size_t stepIndent = 0;
  for (const Line& line : ReadLines(file)) {
    if (line.IsEmpty()) continue;
    if (line.indent == 0) {
      const Step header = ParseStep(line);
      recipe = &BeginRecipe(header, line.text);
      name = header.verb == "part" ? header.words[0] : header.verb;
      stepIndent = 0;
      continue;
    }
    if (!recipe) throw RecipeError(line.place + ": a step without a recipe above it");
    // The first step sets the indent for its recipe. Deeper lines are rows of a drawing for the
    // step above them.
    if (stepIndent == 0) stepIndent = line.indent;
    if (line.indent > stepIndent && !recipe->steps.empty()) {
      recipe->steps.back().drawing.push_back(line.text);
    } else {
      recipe->steps.push_back(ParseStep(line));
      // The seed comes from the name and the step's number, counted from 1, so the first step of
      // oak hashes "oak1". Inserting a step changes the seeds of those after it.
      recipe->steps.back().seed = Hash(name + std::to_string(recipe->steps.size()));
    }
  }
}

// Tones add up: where "oak" becomes "pine+1", "oak-2" becomes "pine-1". Lists of inks are swapped one by one.
void Recipes::Swap(std::string& ink, const Swaps& swaps) {
  if (const size_t comma = ink.find(','); comma != std::string::npos) {
    std::string first = ink.substr(0, comma), rest = ink.substr(comma + 1);
    Swap(first, swaps);
    Swap(rest, swaps);
    ink = first + "," + rest;
    return;
  }
  const auto [name, tone] = SplitInk(ink);
  // The result is not looked up again, so a=b with b=a exchanges two inks.
  const auto swap = swaps.find(name);
  if (swap == swaps.end()) return;
  const auto [newName, newTone] = SplitInk(swap->second);
  const int sum = tone + newTone;
  ink = newName + (sum == 0 ? "" : (sum > 0 ? "+" : "") + std::to_string(sum));
}

// Every word and option value is tried, not only inks, so a header can swap the name of a drawing
// too. Verbs and numbers stay.
void Recipes::Swap(std::vector<Step>& steps, const Swaps& swaps) {
  for (Step& step : steps) {
    for (std::string& word : step.words) Swap(word, swaps);
    for (auto& [option, value] : step.options) Swap(value, swaps);
  }
}

// Each step that names a part gives way to the steps of that part, in the chosen colours.
std::vector<Step> Recipes::WithParts(const std::vector<Step>& steps, int depth) const {
  constexpr int kDeepest = 16;
  std::vector<Step> all;
  for (const Step& step : steps) {
    const auto found = _parts.find(step.verb);
    if (found == _parts.end()) {
      // A verb that names no part stays as it is, except "steps", which brings in all steps of
      // another recipe with that recipe's own swaps done.
      const std::vector<Step> more = step.verb == "steps" ? StepsOf(step.words.at(0)) : std::vector{step};
      all.insert(all.end(), more.begin(), more.end());
      continue;
    }
    const Recipe& part = found->second;
    if (depth == kDeepest) throw RecipeError(step.place + ": \"" + step.verb + "\" is a part of itself");
    if (step.words.size() > part.choices.size() || !step.numbers.empty() || !step.options.empty())
      throw RecipeError(step.place + ": \"" + step.verb + "\" has not so much to choose");

    Swaps chosen;
    for (size_t i = 0; i < part.choices.size(); i++) {
      const bool isSaid = i < step.words.size();
      std::string ink = isSaid ? step.words[i] : part.swaps.at(part.choices[i]);
      // A default may build on an earlier choice: after "part wall stone=oak edge=stone-1", the
      // step "wall pine" makes edge pine-1. Inks the step names itself belong to the caller and
      // are left alone.
      if (!isSaid) Swap(ink, chosen);
      chosen[part.choices[i]] = ink;
    }
    // Inner parts are opened first, so that inks handed on to them under this part's choice names
    // are swapped as well.
    std::vector<Step> inner = WithParts(part.steps, depth + 1);
    Swap(inner, chosen);
    all.insert(all.end(), inner.begin(), inner.end());
  }
  return all;
}

std::vector<Step> Recipes::StepsOf(const std::string& name) const {
  const auto found = _recipes.find(name);
  if (found == _recipes.end()) throw RecipeError("there is no recipe \"" + name + "\"");
  const Recipe& recipe = found->second;
  std::vector<Step> own = WithParts(recipe.steps, 0);
  if (recipe.parent.empty()) {
    Swap(own, recipe.swaps);
    return own;
  }
  std::vector<Step> steps = StepsOf(recipe.parent);
  // With a parent, the swaps change only the inherited steps. The recipe's own steps follow
  // unswapped and so paint over them in the inks they name.
  Swap(steps, recipe.swaps);
  steps.insert(steps.end(), own.begin(), own.end());
  return steps;
}

std::vector<std::string> Recipes::Names() const {
  std::vector<std::string> names;
  for (const auto& [name, recipe] : _recipes) names.push_back(name);
  return names;
}

std::string Recipes::OptionOf(const std::string& name, std::string_view key, const std::string& otherwise) const {
  const auto recipe = _recipes.find(name);
  if (recipe == _recipes.end()) return otherwise;
  const auto option = recipe->second.swaps.find(key);
  // The nearest recipe in the line of parents wins. The climb ends at a name that is not found,
  // which is also how a recipe without a parent ends it.
  return option != recipe->second.swaps.end() ? option->second : OptionOf(recipe->second.parent, key, otherwise);
}

// This and the two lookups below give null for an unknown name, otherwise a pointer into this
// object's own table, so the object must outlive it.
const Ramp* Recipes::FindRamp(const std::string& name) const {
  const auto found = _ramps.find(name);
  return found == _ramps.end() ? nullptr : &found->second;
}

const std::vector<Stamp>* Recipes::FindStamps(const std::string& name) const {
  const auto found = _stamps.find(name);
  return found == _stamps.end() ? nullptr : &found->second;
}

const std::vector<float>* Recipes::FindFrame(const std::string& name) const {
  const auto found = _frames.find(name);
  return found == _frames.end() ? nullptr : &found->second;
}
