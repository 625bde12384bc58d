// Holds a world to its saves. In a file beside the worlds it writes down what each save hands over and when that was
// safe, so that a program that was killed at any moment can be asked when it opens the world again: is this the world
// of one save, the last that was safe or a newer one? Player and land must be as they were then, and there must be
// neither more nor less of anything in bag, chests and on the ground.
//
//   Scenes::Find("Game")->Add<SaveDiary>(game);      // just opened: throws when something is wrong, then goes on
#pragma once

#include <filesystem>
#include <fstream>
#include <map>
#include <string>
#include <vector>

#include "driver/WorldMemory.h"
#include "engine/scene/Component.h"

class SaveDiary : public Component {
 public:
  explicit SaveDiary(Game& game);

  void OnCreated() override;
  void OnFrame() override;
  void OnDestroyed() override;

 private:
  // The level file, the player or a chunk, as it was told to the disk.
  struct Note {
    std::string state;
    WorldMemory::Counts things;
  };
  using Notes = std::map<std::string, Note>;  // by one word

  static std::vector<Notes> Read(const std::filesystem::path& file);
  static std::string Differences(const Notes& saved, const Notes& now);
  Notes Now() const;
  Note NoteOf(const Chunk& chunk) const;
  Note NoteOfPlayer() const;

  void Write(const std::string& name, const Note& note);
  void WriteMark(const std::string& mark);
  void OnSaveBegun();
  void NoteWhatIsSafe();

  Game& _game;
  const std::filesystem::path _file;
  std::ofstream _pages;
  bool _isUnderWay = false;  // the last one
};
