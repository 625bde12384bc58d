// The recipes of assets/sounds: a sound on a line of its own, its layers indented below it. How they are written stands
// at the top of assets/sounds/blocks.txt.
#pragma once

#include <filesystem>
#include <map>
#include <string>
#include <vector>

// One layer of a sound. Times are seconds, frequencies hertz.
struct Layer {
  std::string kind;
  float start = 0, length = 0, level = 0;
  float attack = 0.002f, hold = 0;  // how long it rises and stays before it dies away
  float pitch = 1;                  // times all frequencies
  std::map<std::string, std::string> traits;

  std::string Text(const std::string& trait, const std::string& otherwise = "") const;
  float Number(const std::string& trait, float otherwise) const;
  // "900-5000", "140>90" and "1,2.7,5" are lists of numbers.
  std::vector<float> Numbers(const std::string& trait, std::vector<float> otherwise) const;
  bool IsSteady() const { return Number("steady", 0) != 0; }
};

struct Sound {
  std::string name;
  int variants = 1;
  float loudness = -24;  // LUFS of its loudest 0.4 s
  float room = 0.05f;    // how much comes back from the walls
  float loop = 0;        // seconds after which it begins again without a seam; 0 for a sound that ends
  std::vector<Layer> layers;
};

// Adds the sounds of a file. Throws std::runtime_error that names the file and the line of a mistake.
void ReadRecipes(const std::filesystem::path& file, std::vector<Sound>& sounds);
