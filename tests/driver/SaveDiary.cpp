#include "driver/SaveDiary.h"

#include <fmt/format.h>

#include <sstream>

#include "core/settings/Globals.h"
#include "engine/Errors.h"
#include "engine/platform/Folders.h"
#include "game/Game.h"
#include "storage/LevelFile.h"
#include "storage/SavedGame.h"
#include "world/Chunk.h"
#include "world/Map.h"

namespace {

std::string NameOf(const Chunk& chunk) {
  return std::to_string(chunk.Position().X) + "," + std::to_string(chunk.Position().Z);
}

// Every tag counts, also place and look, which a rider or a sleeper does not find again as they were.
std::string DescribeLevel(const NbtCompound& root) {
  const Bytes bytes = WriteNbt(root);
  const size_t sum = std::hash<std::string_view>()({reinterpret_cast<const char*>(bytes.data()), bytes.size()});
  return fmt::format("{:016x} at tick {}", sum, root.Get<NbtCompound>("Data").Number<int64_t>("Time"));
}

}  // namespace

SaveDiary::SaveDiary(Game& game)
    : _game(game), _file(Folders::Persistent() / ("diary of " + Globals::SavedGame->GameName())) {}

void SaveDiary::OnCreated() {
  const std::vector<Notes> possible = Read(_file);
  const Notes now = Now();
  std::string differences;
  Notes saved;
  for (const Notes& notes : possible) {
    differences = Differences(notes, now);
    saved = notes;
    if (differences.empty()) break;
  }
  if (!differences.empty())
    throw IoError("The world is not as any save left it. From the last one differ" + differences);

  for (const auto& [name, note] : now) saved[name] = note;
  const std::filesystem::path next = _file.string() + ".next";
  _pages.open(next);
  for (const auto& [name, note] : saved) Write(name, note);
  WriteMark("saving");
  WriteMark("saved");
  std::filesystem::rename(next, _file);

  WorldStorage& storage = _game.Storage();
  Listen(storage.Saving, [this](const Level& level) {
    NoteWhatIsSafe();
    Write("level", {DescribeLevel(ReadNbt(level.ToBytes())), {}});
    Write("player", NoteOfPlayer());
  });
  Listen(storage.StoringChunk(), [this](const Chunk& chunk) {
    if (!chunk.IsMakeshift()) Write(NameOf(chunk), NoteOf(chunk));
  });
  Listen(storage.SaveBegun(), [this] { OnSaveBegun(); });
}

SaveDiary::Note SaveDiary::NoteOf(const Chunk& chunk) const {
  return {WorldMemory::Describe(chunk), WorldMemory::CountThings(chunk)};
}

// Creative players get everything anew.
SaveDiary::Note SaveDiary::NoteOfPlayer() const {
  Player& player = _game.Player();
  return {WorldMemory::Describe(player),
          Globals::IsSurvival() ? WorldMemory::CountThings(player) : WorldMemory::Counts()};
}

// ---- What it says ----

// What is told belongs to the save that "saving" then begins. With "saved" all older ones are out of the question.
// Gives what the world may be, the oldest first; nothing for a new world.
std::vector<SaveDiary::Notes> SaveDiary::Read(const std::filesystem::path& file) {
  std::vector<Notes> possible;
  Notes notes;
  std::ifstream pages(file);
  for (std::string line; std::getline(pages, line) && !pages.eof();) {  // one without an end was cut off
    if (line == "saving") {
      possible.push_back(notes);
    } else if (line == "saved") {
      possible.erase(possible.begin(), possible.end() - 1);
    } else {
      std::istringstream words(line);
      std::string name;
      Note note;
      size_t kinds = 0;
      words >> name >> kinds;
      for (int id, count; kinds > 0 && words >> id >> count; --kinds) note.things[id] = count;
      std::getline(words >> std::ws, note.state);
      notes[name] = note;
    }
  }
  return possible;
}

SaveDiary::Notes SaveDiary::Now() const {
  Notes notes{{"level", {DescribeLevel(LevelFile::Read(_game.Storage().Game().LevelFile()).value()), {}}},
              {"player", NoteOfPlayer()}};
  for (const ChunkPtr& chunk : _game.Map().Chunks()) {
    if (!chunk->IsMakeshift()) notes[NameOf(*chunk)] = NoteOf(*chunk);
  }
  return notes;
}

// In the places that both know. Things are counted over all of them, for they may have gone from one to another since.
std::string SaveDiary::Differences(const Notes& saved, const Notes& now) {
  std::string text;
  WorldMemory::Counts more;
  for (const auto& [name, is] : now) {
    const auto was = saved.find(name);
    if (was == saved.end()) continue;
    if (was->second.state != is.state) text += "\n" + name + ", now " + is.state + "\n  and then " + was->second.state;
    for (auto [id, count] : is.things) more[id] += count;
    for (auto [id, count] : was->second.things) more[id] -= count;
  }
  for (auto [id, count] : more) {
    if (count != 0) text += fmt::format("\nthe number of item {}, by {}", id, count);
  }
  return text;
}

// ---- Going on with it ----

// At once, for the program may end here.
void SaveDiary::Write(const std::string& name, const Note& note) {
  std::string line = fmt::format("{} {} ", name, note.things.size());
  for (auto [id, count] : note.things) line += fmt::format("{} {} ", id, count);
  WriteMark(line + note.state);
}
void SaveDiary::WriteMark(const std::string& mark) {
  _pages << mark + '\n' << std::flush;
}

void SaveDiary::OnSaveBegun() {
  WriteMark("saving");
  _isUnderWay = true;
}

void SaveDiary::OnFrame() {
  NoteWhatIsSafe();
}
void SaveDiary::OnDestroyed() {
  NoteWhatIsSafe();  // the last save ends in the frame in which the world closes
}

void SaveDiary::NoteWhatIsSafe() {
  if (!_isUnderWay || !IsReady(_game.Storage().LastSave())) return;
  _game.Storage().LastSave().get();
  WriteMark("saved");
  _isUnderWay = false;
}
