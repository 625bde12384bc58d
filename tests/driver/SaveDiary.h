// Holds a world to its saves. In a file beside the worlds it writes down what each save hands over and when that was
// safe, so that a program that was killed at any moment can be asked when it opens the world again: is all there that
// was safe, or something newer? What moves is left out, since it may have gone from one chunk to another meanwhile.
//
//   Scenes::Find("Game")->Add<SaveDiary>(game);      // just opened: throws when something is missing, then goes on
#pragma once

#include <filesystem>
#include <fstream>
#include <map>
#include <string>
#include <vector>

#include "engine/scene/Component.h"

class Chunk;
class Game;

class SaveDiary : public Component {
 public:
  explicit SaveDiary(Game& game);

  void OnCreated() override;
  void OnFrame() override;
  void OnDestroyed() override;

 private:
  // One word names the level file, the player or a chunk; the states in which it may be found follow, the oldest first.
  using States = std::map<std::string, std::vector<std::string>>;
  static States Read(const std::filesystem::path& file);
  States Now() const;
  void CompareWith(const States& possible) const;

  void Write(const std::string& name, const std::string& state);
  void OnSaveBegun();
  void NoteWhatIsSafe();

  Game& _game;
  const std::filesystem::path _file;
  std::ofstream _pages;
  int _saves = 0;
  bool _isUnderWay = false;  // the last one
};
