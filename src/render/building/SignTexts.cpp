#include "render/building/SignTexts.h"

#include "engine/drawing/WorldText.h"
#include "engine/scene/SceneObject.h"
#include "world/Block.h"
#include "world/Map.h"
#include "world/blocks/SignBlocks.h"
#include "world/blocks/SignTileEntity.h"

void SignTexts::OnCreated() {
  Listen(_map.TileEntityArrived, [this](const SharedTileEntity& tileEntity) { Add(tileEntity); });
  Listen(_map.TileEntityLeft, [this](const SharedTileEntity& tileEntity) { Hide(tileEntity->WorldPosition()); });
  Listen(SignTileEntity::TitleChanged(), [this](const SignTileEntity& sign) { Show(sign); });
  for (const ChunkPtr& chunk : _map.Chunks()) {
    for (const SharedTileEntity& tileEntity : chunk->TileEntities()) Add(tileEntity);
  }
}

void SignTexts::Add(const SharedTileEntity& tileEntity) {
  if (auto* sign = dynamic_cast<const SignTileEntity*>(tileEntity.get())) Show(*sign);
}

void SignTexts::Show(const SignTileEntity& sign) {
  constexpr float kLineHeight = 0.11f;  // four lines of 15 letters fill a board
  constexpr Color kInk{48, 32, 20, 255};

  Vector3i position = sign.WorldPosition();
  Hide(position);
  BlockData cell = _map.GetBlockData(position);
  auto* block = dynamic_cast<const ISignBlock*>(cell.Block());
  if (!block || sign.Title().empty()) return;

  SceneObject& object = SceneObject::Create("Text", &Object());
  object.SetLocalPosition(Vector3i::Map2ScenePosition(position) + block->TextPositionOffset());
  object.SetLocalRotation(FromEuler({0, block->GetRotationAngle(cell.Data()), 0}));
  WorldText& text = object.Add<WorldText>(sign.Title());
  text.SetLineHeight(kLineHeight);
  text.SetColor(kInk);
  text.SetDistance(block->TextOffsetZ());
  _texts[position] = object;
}

void SignTexts::Hide(Vector3i position) {
  auto text = _texts.find(position);
  if (text == _texts.end()) return;
  if (SceneObject* object = text->second.Get()) object->Destroy();
  _texts.erase(text);
}
