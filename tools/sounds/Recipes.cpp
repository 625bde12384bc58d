/*
 * Turns recipe text into a growing list of sounds with their layers. ReadRecipes takes a file line
 * by line: an unindented line adds a sound, an indented one adds layers to the newest sound, so
 * order matters. Milliseconds become seconds here. Name=value words stay text in the traits and
 * are parsed when asked for, so a bad value that nothing here asks for fails later, without its
 * file and line.
 */
#include "Recipes.h"

#include <algorithm>
#include <cmath>
#include <fstream>
#include <sstream>
#include <stdexcept>

namespace {

// The number must fill the whole text: "12x" and an empty text both throw.
float ToNumber(const std::string& text) {
  std::istringstream stream(text);
  float number = 0;
  if (!(stream >> number) || !stream.eof()) throw std::runtime_error("\"" + text + "\" is not a number");
  return number;
}

void ReadTraits(std::istringstream& line, std::map<std::string, std::string>& traits) {
  for (std::string word; line >> word;) {
    size_t equals = word.find('=');
    if (equals == word.npos) throw std::runtime_error("\"" + word + "\" should be like name=value");
    // Splits at the first equals sign; a name given twice keeps its last value.
    traits[word.substr(0, equals)] = word.substr(equals + 1);
  }
}

// The layers of an earlier sound, as if its body were smaller or in more of a hurry.
std::vector<Layer> LayersLike(const std::vector<Sound>& sounds, const Layer& header) {
  for (const Sound& sound : sounds) {
    if (sound.name != header.Text("like")) continue;
    std::vector<Layer> layers = sound.layers;
    for (Layer& layer : layers) {
      // With speed=2 a layer at 0.4 s starts at 0.2 s. Notes of a tune are separate layers by now,
      // so their spacing shrinks too.
      for (float* time : {&layer.start, &layer.length, &layer.attack, &layer.hold}) *time /= header.Number("speed", 1);
      layer.pitch *= header.Number("pitch", 1);
    }
    return layers;
  }
  throw std::runtime_error("there is no sound \"" + header.Text("like") + "\" above");
}

Sound ReadSound(std::istringstream& line, const std::vector<Sound>& sounds) {
  Sound sound;
  Layer header;
  line >> sound.name;
  ReadTraits(line, header.traits);
  sound.variants = int(header.Number("variants", 1));
  sound.loudness = header.Number("loudness", sound.loudness);
  sound.room = header.Number("room", sound.room);
  sound.loop = header.Number("loop", 0) / 1000;
  if (!header.Text("like").empty()) sound.layers = LayersLike(sounds, header);
  return sound;
}

Layer ReadLayer(std::istringstream& line) {
  Layer layer;
  std::string start, length, level;
  // Words that are missing stay empty, and ToNumber then refuses them.
  line >> layer.kind >> start >> length >> level;
  layer.start = ToNumber(start) / 1000;
  layer.length = ToNumber(length) / 1000;
  layer.level = ToNumber(level);
  ReadTraits(line, layer.traits);
  // Even attack=0 leaves a rise of half a millisecond.
  layer.attack = std::max(layer.Number("attack", 2), 0.5f) / 1000;
  layer.hold = layer.Number("hold", 0) / 1000;
  return layer;
}

// The pitch of a note such as "A4" or "Bb3".
float PitchOf(const std::string& note) {
  constexpr int kSteps[] = {9, 11, 0, 2, 4, 5, 7};  // A to G, above C
  if (note.size() < 2 || note[0] < 'A' || note[0] > 'G') throw std::runtime_error("\"" + note + "\" is not a note");
  const int step = kSteps[note[0] - 'A'] - (note[1] == 'b') + (note[1] == '#');
  const int octave = note.back() - '0';
  // Octaves begin at C, so A is step 9 and A4 gives 440. Bb3 is step 10, an exponent of 1/12 - 1,
  // about 233 hertz.
  return 440 * std::exp2(float(step - 9) / 12 + float(octave - 4));
}

// A tune is written as one layer and played as one tone for each note.
std::vector<Layer> NotesOf(const Layer& tune) {
  std::vector<Layer> tones;
  std::istringstream notes(tune.Text("notes"));
  float start = tune.start;
  // The length of a tune is the distance between notes, and a rest moves the start on as well.
  for (std::string note; std::getline(notes, note, ','); start += tune.length) {
    if (note == ".") continue;
    Layer tone = tune;
    tone.kind = "tone";
    tone.start = start;
    // How long a note sounds is separate from that distance, so notes may overlap.
    tone.length = tune.Number("ring", 2000) / 1000;
    tone.pitch = PitchOf(note);
    // The synthesizer multiplies this trait by the layer's pitch, which already holds the hertz;
    // its default of 440 would multiply them again.
    tone.traits["pitch"] = "1";
    tones.push_back(tone);
  }
  return tones;
}

}  // namespace

std::string Layer::Text(const std::string& trait, const std::string& otherwise) const {
  auto found = traits.find(trait);
  return found == traits.end() ? otherwise : found->second;
}

float Layer::Number(const std::string& trait, float otherwise) const {
  auto found = traits.find(trait);
  return found == traits.end() ? otherwise : ToNumber(found->second);
}

std::vector<float> Layer::Numbers(const std::string& trait, std::vector<float> otherwise) const {
  auto found = traits.find(trait);
  if (found == traits.end()) return otherwise;
  std::vector<float> numbers;
  // The added comma makes the loop store the last number too. As a minus separates, a negative
  // number leaves an empty part and throws.
  std::string text = found->second + ",", part;
  for (char c : text) {
    if (c == ',' || c == '-' || c == '>') {
      numbers.push_back(ToNumber(part));
      part.clear();
    } else {
      part += c;
    }
  }
  return numbers;
}

void ReadRecipes(const std::filesystem::path& file, std::vector<Sound>& sounds) {
  std::ifstream stream(file);
  if (!stream) throw std::runtime_error("cannot open " + file.string());
  int number = 0;
  for (std::string text; std::getline(stream, text);) {
    ++number;
    // Past the first column a comment needs a space before it, so that C#4 stays a note.
    const size_t end = text[0] == '#' ? 0 : text.find(" #");
    text = text.substr(0, end);
    if (text.find_first_not_of(" \t") == text.npos) continue;
    std::istringstream line(text);
    try {
      if (text[0] != ' ') {
        sounds.push_back(ReadSound(line, sounds));
      } else if (sounds.empty()) {
        throw std::runtime_error("a layer needs a sound above it");
      } else {
        const Layer layer = ReadLayer(line);
        const std::vector<Layer> layers = layer.kind == "tune" ? NotesOf(layer) : std::vector{layer};
        sounds.back().layers.insert(sounds.back().layers.end(), layers.begin(), layers.end());
      }
    } catch (const std::exception& error) {
      throw std::runtime_error(file.string() + ":" + std::to_string(number) + ": " + error.what());
    }
  }
}
