#include "Recipes.h"

#include <fstream>
#include <sstream>
#include <stdexcept>

namespace {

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
    traits[word.substr(0, equals)] = word.substr(equals + 1);
  }
}

Sound ReadSound(std::istringstream& line) {
  Sound sound;
  Layer header;
  line >> sound.name;
  ReadTraits(line, header.traits);
  sound.variants = int(header.Number("variants", 1));
  sound.loudness = header.Number("loudness", sound.loudness);
  sound.room = header.Number("room", sound.room);
  return sound;
}

Layer ReadLayer(std::istringstream& line) {
  Layer layer;
  std::string start, length, level;
  line >> layer.kind >> start >> length >> level;
  layer.start = ToNumber(start) / 1000;
  layer.length = ToNumber(length) / 1000;
  layer.level = ToNumber(level);
  ReadTraits(line, layer.traits);
  return layer;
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

std::vector<Sound> ReadRecipes(const std::filesystem::path& file) {
  std::ifstream stream(file);
  if (!stream) throw std::runtime_error("cannot open " + file.string());
  std::vector<Sound> sounds;
  int number = 0;
  for (std::string text; std::getline(stream, text);) {
    ++number;
    text = text.substr(0, text.find('#'));
    if (text.find_first_not_of(" \t") == text.npos) continue;
    std::istringstream line(text);
    try {
      if (text[0] != ' ') {
        sounds.push_back(ReadSound(line));
      } else if (sounds.empty()) {
        throw std::runtime_error("a layer needs a sound above it");
      } else {
        sounds.back().layers.push_back(ReadLayer(line));
      }
    } catch (const std::exception& error) {
      throw std::runtime_error(file.string() + ":" + std::to_string(number) + ": " + error.what());
    }
  }
  return sounds;
}
