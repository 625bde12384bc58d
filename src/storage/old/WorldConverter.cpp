#include "storage/old/WorldConverter.h"

#include <utility>
#include <vector>

#include "core/Deflate.h"
#include "core/log/SLogger.h"
#include "storage/ChunkRecord.h"
#include "storage/LevelFile.h"
#include "storage/RegionFileCache.h"
#include "storage/old/ChunkProcessorOld.h"
#include "storage/old/WorldBackup.h"

namespace fs = std::filesystem;

namespace {

constexpr size_t kLargestChunkList = 16 << 20;  // unpacked

// Whatever build saved the world: slabs from before 1.7 are renewed when it opens, and must not be twice.
constexpr float kReadAsVersion = 3.4f;

std::vector<Vector2i> ReadSavedChunks(const fs::path& file) {
  const NbtCompound root = ReadNbt(Deflate::Unpack(Folders::ReadFile(file), kLargestChunkList));
  std::vector<Vector2i> positions;
  for (const NbtValue& value : root.Get<NbtCompound>("Data").Get<NbtList>("Coords").Values()) {
    const auto* pair = value.As<NbtList>();
    if (!pair || pair->Values().size() < 2) throw IoError(file.string() + " is damaged");
    positions.emplace_back(NumberIn<int32_t>(pair->Values()[0]), NumberIn<int32_t>(pair->Values()[1]));
  }
  return positions;
}

NbtCompound RenewLevel(const fs::path& file) {
  std::optional<NbtCompound> root = LevelFile::Read(file);
  if (!root) throw IoError("There is no " + file.string());
  NbtCompound data = root->Get<NbtCompound>("Data");
  data.Set("MapVersion", SavedGame::CurrentMapVersion);
  root->Set("Data", std::move(data));
  return std::move(*root);
}

// Region by region, so that each file is opened once.
void ConvertChunks(const SavedGame& old, const SavedGame& renewed, const std::function<void(int)>& tell) {
  const std::vector<Vector2i> positions = ReadSavedChunks(old.SavedChunks());
  std::error_code error;
  fs::create_directory(renewed.RegionDirectory(), error);
  if (error) Folders::Fail("Cannot make the folder " + renewed.RegionDirectory().string(), error);

  ChunkProcessorOld reader(old.RegionDirectory(), VersionPlatform{kReadAsVersion});
  size_t done = 0;
  for (const std::vector<Vector2i>& region : ChunkProcessorOld::GroupCoordsByRegion(positions)) {
    RegionFileCache files;
    for (const Vector2i& position : region) {
      const std::vector<ChunkPtr> chunks = reader.LoadChunks({&position, 1});
      if (chunks.empty()) throw IoError("There is no record of chunk " + position.ToString());
      files.Write(renewed.RegionDirectory(), chunks[0]->Position(), ChunkRecord(chunks[0]).ToBytes());
      tell(static_cast<int>(++done * WorldConverter::FullProgress / positions.size()));
    }
    files.Flush();
  }
}

void Convert(const fs::path& world, const std::function<void(int)>& tell) {
  const SavedGame old(WorldBackup::FolderOf(world), ""), renewed(world, "");
  const NbtCompound level = RenewLevel(old.LevelFile());
  if (Folders::Exists(old.Screenshot()))
    Folders::ReplaceFile(renewed.Screenshot(), Folders::ReadFile(old.Screenshot()));
  ConvertChunks(old, renewed, tell);
  LevelFile::Write(renewed.LevelFile(), WriteNbt(level));  // last: it tells that all is there
}

// When this fails too, the next listing of the worlds tries again.
void TryToRestore(const fs::path& world) {
  try {
    WorldBackup::Restore(world);
  } catch (const IoError& error) {
    SLogger::LogException(error);
  }
}

void ConvertOrRestore(const fs::path& world, const std::function<void(int)>& tell) {
  WorldBackup::RestoreIfUnfinished(WorldBackup::FolderOf(world));
  if (const SavedGame game(world, ""); !game.Exists() || game.MapVersion() >= SavedGame::CurrentMapVersion) {
    throw InvalidOperationError("This is no old world: " + world.string());
  }
  try {
    WorldBackup::Make(world);
    Convert(world, tell);
  } catch (...) {
    TryToRestore(world);
    throw;
  }
}

}  // namespace

ConvertMapState ConvertWorld(const fs::path& world, const std::function<void(int)>& tell) {
  try {
    ConvertOrRestore(world, tell);
    return ConvertMapState::Ok;
  } catch (const std::exception& error) {
    SLogger::LogException(error);
    return dynamic_cast<const DiskFullError*>(&error) ? ConvertMapState::DiskFull : ConvertMapState::Error;
  }
}

void WorldConverter::Start(const SavedGame& game) {
  Cancel();
  _worker.Start([this, world = game.Path()] {
    int told = 0;
    const ConvertMapState state = ConvertWorld(world, [&](int progress) {
      _worker.ThrowIfStopped();
      if (std::exchange(told, progress) != progress) _worker.Tell([=, this] { ProgressChanged.Raise(progress); });
    });
    if (state == ConvertMapState::Ok) _converted = world;
    _worker.Tell([=, this] {
      _converted.reset();
      Finished.Raise(state);
    });
  });
}

void WorldConverter::Cancel() {
  _worker.Stop();
  if (_converted) TryToRestore(*std::exchange(_converted, std::nullopt));
}
