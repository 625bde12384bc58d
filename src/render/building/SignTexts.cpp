#include "render/building/SignTexts.h"

#include <algorithm>
#include <climits>
#include <utility>

#include "engine/drawing/WorldText.h"
#include "engine/scene/SceneObject.h"
#include "world/Block.h"
#include "world/Map.h"
#include "world/blocks/SignBlocks.h"
#include "world/blocks/SignTileEntity.h"

namespace {

// A letter takes up to 200 bytes, and a world may have thousands of signs.
constexpr int kFarthest = 40;  // blocks; there a line is a few pixels high
constexpr int kStep = 4;       // that the viewer goes before signs are looked for again
constexpr size_t kMostTexts = 500;

}  // namespace

void SignTexts::OnCreated() {
  Listen(_map.TileEntityArrived, [this](const SharedTileEntity&) { _place.reset(); });
  Listen(_map.TileEntityLeft, [this](const SharedTileEntity& tileEntity) { Hide(tileEntity->WorldPosition()); });
  Listen(SignTileEntity::TitleChanged(), [this](const SignTileEntity& sign) {
    Hide(sign.WorldPosition());
    _place.reset();
  });
}

void SignTexts::OnLateFrame() {
  if (!_viewer) return;
  const Vector3i place = Vector3i::Scene2MapPosition(_viewer->Position());
  if (_place && _place->DistanceSquared(place) < kStep * kStep) return;
  _place = place;

  Texts before = std::exchange(_texts, {});
  for (const SharedTileEntity& sign : FindNearest()) {
    if (Texts::node_type shown = before.extract(sign->WorldPosition())) {
      _texts.insert(std::move(shown));
    } else {
      Show(static_cast<const SignTileEntity&>(*sign));
    }
  }
  for (auto& [position, text] : before) text->Destroy();
}

std::vector<SharedTileEntity> SignTexts::FindNearest() const {
  std::vector<std::pair<int, SharedTileEntity>> found;
  std::vector<Vector2i> chunks;
  Bounds2i(Chunk::ToChunkPosition(*_place), kFarthest / Chunk::SIZE_X + 1).GetVectorsIntoList(chunks);
  for (Vector2i chunk : chunks) {
    for (const SharedTileEntity& tileEntity : _map.GetChunk(chunk)->TileEntities()) {
      const auto* sign = dynamic_cast<const SignTileEntity*>(tileEntity.get());
      const int distance = sign && sign->OwnerChunk() ? _place->DistanceSquared(sign->WorldPosition()) : INT_MAX;
      if (distance <= kFarthest * kFarthest && !sign->Title().empty()) found.emplace_back(distance, tileEntity);
    }
  }
  std::ranges::sort(found, {}, [](const auto& one) { return one.first; });
  found.resize(std::min(found.size(), kMostTexts));
  std::vector<SharedTileEntity> nearest;
  nearest.reserve(found.size());
  for (auto& [distance, sign] : found) nearest.push_back(std::move(sign));
  return nearest;
}

void SignTexts::Show(const SignTileEntity& sign) {
  constexpr float kLineHeight = 0.11f;  // four lines of 15 letters fill a board, unless they are as wide as W
  constexpr float kMostReach = 0.46f;   // of a line from its middle; the edge of the board is at 0.5
  constexpr Color kInk{48, 32, 20, 255};

  Vector3i position = sign.WorldPosition();
  BlockData cell = _map.GetBlockData(position);
  auto* block = dynamic_cast<const ISignBlock*>(cell.Block());
  if (!block) return;

  SceneObject& object = SceneObject::Create("Text", &Object());
  WorldText& text = object.Add<WorldText>(sign.Title());
  text.SetLineHeight(kLineHeight);
  text.SetColor(kInk);
  text.SetDistance(block->TextOffsetZ());
  const Box letters = text.Bounds();  // before the object is moved and turned
  const float reach = std::max(-letters.min.x, letters.max.x);
  if (reach > kMostReach) text.SetLineHeight(kLineHeight * kMostReach / reach);
  object.SetLocalPosition(Vector3i::Map2ScenePosition(position) + block->TextPositionOffset());
  object.SetLocalRotation(FromEuler({0, block->GetRotationAngle(cell.Data()), 0}));
  _texts.emplace(position, object);
}

void SignTexts::Hide(Vector3i position) {
  auto text = _texts.find(position);
  if (text == _texts.end()) return;
  if (text->second) text->second->Destroy();
  _texts.erase(text);
}
