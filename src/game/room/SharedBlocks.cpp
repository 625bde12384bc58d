#include "game/room/SharedBlocks.h"

#include "net/Multiplayer.h"
#include "world/Map.h"

SharedBlocks::SharedBlocks(Map& map, Multiplayer& session) : _map(map), _session(session) {
  _setBlock = map.SetBlockEvent.Subscribe([this](const BlockChange& change) { Send(change); });
  _modifiedBlock = session.ModifiedBlock.Subscribe([this](const BlockInfo& change) { Apply({&change, 1}); });
  _modifiedBlocks = session.ModifiedBlocks.Subscribe([this](const std::vector<BlockInfo>& changes) { Apply(changes); });
}

void SharedBlocks::Send(const BlockChange& change) {
  if (_session.IsReadOnly() && !_session.IsOwner()) return;
  _session.SetBlock(change.position, change.id, change.previousId, change.data, change.previousData);
}

// The changes are lit together, and each chunklet asks for one new mesh. The map raises no SetBlockEvent for them, so
// they are not sent back.
void SharedBlocks::Apply(std::span<const BlockInfo> changes) {
  const Map::LightLater later(_map);
  for (const BlockInfo& change : changes) {
    const Vector3i position = change.Position();
    if (!_map.IsLoaded(position)) continue;
    const BlockData cell = _map.GetBlockData(position);
    const bool isSame = cell.Id() == change.blockType && (change.blockType == 0 || cell.Data() == change.blockData);
    if (isSame) continue;  // most are, after a broken link
    // The list tells only what stands there now, not that a sign was dug before, and its text would stay.
    if (change.blockType == 0 || cell.HasTileEntity()) _map.RemoveBlock(position);
    if (change.blockType != 0) {
      _map.SetBlockAndRecompute(BlockData(change.blockType, change.blockData, 1, 1), position, Announce::Yes);
    }
  }
}
