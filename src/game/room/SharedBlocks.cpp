#include "game/room/SharedBlocks.h"

#include "net/Multiplayer.h"
#include "world/Map.h"

SharedBlocks::SharedBlocks(Map& map, Multiplayer& session) : _map(map) {
  _own = map.SetBlockEvent.Subscribe([&session](const BlockChange& change) {
    if (session.IsReadOnly() && !session.IsOwner()) return;
    session.SetBlock(change.position, change.id, change.previousId, change.data, change.previousData);
  });
  _one = session.ModifiedBlock.Subscribe([this](const BlockInfo& change) { Apply({&change, 1}); });
  _many = session.ModifiedBlocks.Subscribe([this](const std::vector<BlockInfo>& changes) { Apply(changes); });
}

// However many they are, they are lit together, and each chunklet asks for one new mesh.
void SharedBlocks::Apply(std::span<const BlockInfo> changes) {
  const Map::LightLater later(_map);
  for (const BlockInfo& change : changes) {
    const Vector3i position = Chunk::ToWorldPosition({change.chunkX, change.chunkZ}, {change.x, change.y, change.z});
    if (!_map.IsLoaded(position)) continue;
    const BlockData cell = _map.GetBlockData(position);
    const bool isSame = cell.Id() == change.blockType && (change.blockType == 0 || cell.Data() == change.blockData);
    if (isSame) continue;  // most are, after a broken link
    if (change.blockType == 0) {
      _map.RemoveBlock(position);
    } else {
      _map.SetBlockAndRecompute(BlockData(change.blockType, change.blockData, 1, 1), position, Announce::Yes);
    }
  }
}
