/*
 * Writes a save twice, first whole into one journal file and then piece by piece into the region
 * files and the level file. Store and Finish both call FinishWith, which replays a journal left
 * behind; Apply does the writing for both and removes the journal as its last step. As it writes
 * full records and no differences, a replay after an interruption ends in the same state.
 */
#include "storage/WorldJournal.h"

#include "core/Deflate.h"
#include "core/Nbt.h"
#include "core/log/SLogger.h"
#include "core/settings/Constants.h"
#include "engine/Errors.h"
#include "storage/LevelFile.h"
#include "storage/RegionFileCache.h"
#include "storage/old/RegionJournals.h"

namespace fs = std::filesystem;

namespace {

fs::path JournalOf(const fs::path& world) {
  return world / "journal";
}

Bytes ToBytes(const WorldJournal::Save& save) {
  NbtList chunks(NbtType::Compound);
  for (const auto& [position, record] : save.chunks) {
    NbtCompound chunk;
    chunk.Add<int32_t>("x", position.X);
    chunk.Add<int32_t>("z", position.Z);
    chunk.Add<Bytes>("Record", *record);
    chunks.Add(std::move(chunk));
  }
  NbtCompound root;
  root.Add<NbtList>("Chunks", std::move(chunks));
  root.Add<Bytes>("Level", save.level);
  return Deflate::ToGzip(WriteNbt(root), 0);  // for its checksum: the records are packed already
}

// Older builds packed no journal, and had no checksum.
WorldJournal::Save FromBytes(const Bytes& bytes) {
  const NbtCompound root = ReadNbtFile(bytes, bytes.size());
  WorldJournal::Save save{{}, root.Get<Bytes>("Level")};
  for (const NbtValue& value : root.Get<NbtList>("Chunks").Values()) {
    const auto* chunk = value.As<NbtCompound>();
    // One wrong entry makes the whole journal invalid, so that half a save is not applied.
    if (!chunk) throw IoError("Its list holds no chunks");
    save.chunks.emplace_back(Vector2i(chunk->Number<int32_t>("x"), chunk->Number<int32_t>("z")),
                             std::make_shared<const Bytes>(chunk->Get<Bytes>("Record")));
  }
  return save;
}

// Does no harm when some of it, or all, is there already.
void Apply(const fs::path& world, const WorldJournal::Save& save, RegionFileCache& files) {
  for (const auto& [position, record] : save.chunks) {
    files.WritePacked(world / Constants::RegionDirName, position, *record);
  }
  // The records must be out of the cache before the journal goes, since a replay could not bring
  // them back afterwards.
  files.Flush();
  if (!save.level.empty()) LevelFile::Write(world / Constants::LevelDatName, save.level);
  std::error_code ignored;  // else it is applied again
  fs::remove(JournalOf(world), ignored);
}

void FinishWith(const fs::path& world, RegionFileCache& files) {
  if (!Folders::Exists(JournalOf(world))) return;
  // Read outside the try: a journal that the disk cannot give now throws and stays, while one that
  // FromBytes rejects is dropped by applying an empty save.
  const Bytes journal = Folders::ReadFile(JournalOf(world));
  WorldJournal::Save save;  // stays empty when the journal is damaged
  try {
    save = FromBytes(journal);
  } catch (const IoError& error) {
    SLogger::LogError("The journal of " + world.string() + " is damaged: " + error.what());
  }
  Apply(world, save, files);
}

}  // namespace

void WorldJournal::Store(const fs::path& world, const Save& save, RegionFileCache& files,
                         const std::function<void()>& onSafe) {
  // A journal left by an earlier save goes first: the new one takes its place, and parts not yet
  // delivered would be lost.
  FinishWith(world, files);
  std::error_code ignored;  // the file tells what is wrong
  fs::create_directories(world, ignored);
  Folders::ReplaceFile(JournalOf(world), ToBytes(save));
  if (onSafe) onSafe();
  Apply(world, save, files);
}

void WorldJournal::Finish(const fs::path& world) {
  FinishRegionJournals(world / Constants::RegionDirName);
  RegionFileCache files;
  FinishWith(world, files);
}
