#include "driver/SaveDiary.h"

#include <fmt/format.h>

#include <algorithm>
#include <iterator>
#include <sstream>

#include "core/settings/Globals.h"
#include "driver/WorldMemory.h"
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
  States states = Read(_file);
  CompareWith(states);
  for (auto& [name, state] : Now()) states[name] = std::move(state);  // what is there now is what is on disk

  std::ostringstream first;
  for (const auto& [name, possible] : states) {
    for (const std::string& state : possible) first << name << ' ' << state << '\n';
  }
  const std::string text = first.str();
  Folders::ReplaceFile(_file, std::as_bytes(std::span(text)));
  _pages.open(_file, std::ios::app);

  WorldStorage& storage = _game.Storage();
  Listen(storage.Saving, [this](const Level& level) {
    NoteWhatIsSafe();
    Write("level", DescribeLevel(ReadNbt(level.ToBytes())));
    Write("player", WorldMemory::Describe(_game.Player()));
  });
  Listen(storage.StoringChunk(), [this](const Chunk& chunk) {
    if (!chunk.IsMakeshift()) Write(NameOf(chunk), WorldMemory::Describe(chunk));
  });
  Listen(storage.SaveBegun, [this] { OnSaveBegun(); });
}

// ---- What it says ----

// Lines are "NAME STATE", "saving 3" and "saved 3". With the last one, all that was older when that save began is gone.
SaveDiary::States SaveDiary::Read(const std::filesystem::path& file) {
  States states;
  std::map<std::string, std::map<std::string, size_t>> begun;  // by save: how many states each had
  std::ifstream pages(file);
  for (std::string line; std::getline(pages, line) && !pages.eof();) {  // one without an end was cut off
    const size_t blank = line.find(' ');
    const std::string name = line.substr(0, blank), state = line.substr(blank + 1);
    if (name == "saving") {
      for (const auto& [known, possible] : states) begun[state][known] = possible.size();
    } else if (name == "saved") {
      for (const auto& [known, count] : begun[state]) {
        std::vector<std::string>& possible = states[known];
        std::fill_n(possible.begin(), count - 1, "");
      }
    } else {
      states[name].push_back(state);
    }
  }
  for (auto& [name, possible] : states) std::erase(possible, "");
  return states;
}

SaveDiary::States SaveDiary::Now() const {
  States states{{"level", {DescribeLevel(LevelFile::Read(_game.Storage().Game().LevelFile()).value())}},
                {"player", {WorldMemory::Describe(_game.Player())}}};
  for (const ChunkPtr& chunk : _game.Map().Chunks()) {
    if (!chunk->IsMakeshift()) states[NameOf(*chunk)] = {WorldMemory::Describe(*chunk)};
  }
  return states;
}

void SaveDiary::CompareWith(const States& possible) const {
  for (const auto& [name, now] : Now()) {
    const auto known = possible.find(name);
    if (known == possible.end()) continue;
    const std::vector<std::string>& states = known->second;
    if (std::find(states.begin(), states.end(), now[0]) != states.end()) continue;
    std::string text = "What was saved of " + name + " is not there, but\n  " + now[0] + "\ninstead of";
    for (const std::string& state : states) text += "\n  " + state;
    throw IoError(text);
  }
}

// ---- Going on with it ----

// At once, for the program may end here.
void SaveDiary::Write(const std::string& name, const std::string& state) {
  _pages << name + ' ' + state + '\n' << std::flush;
}

void SaveDiary::OnSaveBegun() {
  Write("saving", std::to_string(++_saves));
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
  Write("saved", std::to_string(_saves));
  _isUnderWay = false;
}
