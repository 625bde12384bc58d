// A creative world with the same small things in each of its 1,024 chunks, as a stranger could offer it for a room: its
// file has some hundred kilobytes.
//
//   CrowdedWorld::Make(folder, "signs", 100);
#pragma once

#include "support/OldWorld.h"

namespace CrowdedWorld {

inline NbtCompound ChunkWith(const std::string& thing, int count) {
  using namespace OldWorld;
  static const std::map<std::string, uint8_t> kBlocks{{"signs", BlockSet::StandingSignId},
                                                      {"chests", BlockSet::CHEST_ID},
                                                      {"torches", BlockSet::TORCH_ID},
                                                      {"gates", BlockSet::FenceGateId}};
  const auto block = kBlocks.find(thing);
  NbtCompound level = MeadowAt({0, 0});
  Bytes blocks = level.Get<Bytes>("Blocks");
  std::vector<NbtCompound> tileEntities, entities;
  for (int i = 0; i < count; i++) {
    const Vector3i cell(i / 16 % 16, kFloor + i / 256, i % 16);
    if (block == kBlocks.end()) {
      entities.push_back(EntityOf(thing, cell));
      entities.back().Add<NbtList>("Motion", NbtList::Of<double>({0, 0, 0}));
      continue;
    }
    blocks[IndexOf(cell)] = std::byte{block->second};
    if (thing == "signs") {
      tileEntities.push_back(TileEntityOf("Sign", cell));
      tileEntities.back().Add<std::string>("Title", std::string(400, 'W'));
    } else if (thing == "chests") {
      tileEntities.push_back(TileEntityOf("Chest", cell));
    }
  }
  level.Set("Blocks", std::move(blocks));
  level.Add<int8_t>("LightCalculated", 1);
  level.Add<NbtList>("TileEntities", ListOf(tileEntities));
  level.Add<NbtList>("Entities", ListOf(entities));
  return Holding("Level", std::move(level));
}

// "signs", "chests", "torches", "gates", or a kind of creature such as "Sheep".
inline void Make(const std::filesystem::path& folder, const std::string& thing, int count) {
  const SavedGame game(folder, folder.filename());
  Level level;
  level.player.position = Vector3i::Map2ScenePosition({250, OldWorld::kFloor + 20, 250});
  LevelFile::Write(game.LevelFile(), level.ToBytes());
  const Bytes packed = Deflate::ToZlib(WriteNbt(ChunkWith(thing, count)), 9);
  RegionFileCache files;
  for (int x = 0; x < 32; x++) {
    for (int z = 0; z < 32; z++) files.WritePacked(game.RegionDirectory(), {x, z}, packed);
  }
}

}  // namespace CrowdedWorld
