/*
 * Casts a ray into the map, keeps the cell it hits as the marked one and lays a box over it, plain
 * or cracked. Mark chooses the cell and places the box, Show picks the material and restarts the
 * clock, and OnFrame moves the cracks on while a break time is set. OnCreated has to run first,
 * since the other methods use the renderer and materials it makes.
 */
#include "render/BlockCursor.h"

#include "core/settings/Globals.h"
#include "engine/Time.h"
#include "engine/drawing/MeshRenderer.h"
#include "engine/drawing/Texture.h"
#include "engine/scene/SceneObject.h"
#include "render/building/BlockBuilder.h"
#include "world/Block.h"
#include "world/Map.h"
#include "world/RayBoxCollision.h"

namespace {

constexpr int kPictures = 10;               // of a block that breaks
constexpr float kPictureWidth = 1 / 16.0f;  // of the texture that holds them side by side

std::shared_ptr<const Mesh> MakeBox() {
  MeshContent box;
  for (CubeFace side : kFaces) box.AddFace(SideOf({Vector3(-0.5f), Vector3(0.5f)}, side), {0, 0, 1, 1});
  return std::make_shared<Mesh>(box);
}

}  // namespace

void BlockCursor::OnCreated() {
  _plain = std::make_shared<Material>(
      Material{.shader = Shader::Transparent, .texture = Texture::FromAsset("textures/cursor.png")});
  _cracks = std::make_shared<Material>(Material{.shader = Shader::Transparent,
                                                .texture = Texture::FromAsset("textures/cracks.png"),
                                                .scale = {kPictureWidth, 1}});
  _box = &Object().Add<MeshRenderer>(MakeBox(), _plain);
  _box->SetEnabled(false);
}

bool BlockCursor::Mark(const Ray& ray, bool isDigging) {
  const auto hit = RayBoxCollision::Cast(_map, ray, Globals::InteractionDistance());
  if (!hit) {
    Hide();
    return false;
  }
  const BlockData cell = _map.GetBlockData(hit->block);
  const Block* block = cell.Block();
  if (!block) return false;

  // An empty mark differs from every hit, so the first block after Hide counts as new.
  const bool isNew = _marked != hit->block;
  if (isNew) {
    // The old box goes first: a block that cannot be destroyed gets no Show below and would
    // otherwise wear it.
    Hide();
    _marked = hit->block;
    Object().SetLocalScale(block->GetCursorSize(cell, _map, hit->block));
    Object().SetPosition(Vector3i::Map2ScenePosition(hit->block) +
                         block->GetCursorCenterOffset(cell, _map, hit->block));
  }
  if ((isNew || isDigging) && !cell.IsUndestroyable()) Show(isDigging ? _digTime(*block) : 0);
  return isNew;
}

void BlockCursor::Show(float breakTime) {
  _breakTime = breakTime;
  _seconds = 0;
  _cracks->offset.x = 0;
  _box->SetMaterial(breakTime > 0 ? _cracks : _plain);
  _box->SetEnabled(true);
}

void BlockCursor::Hide() {
  _marked.reset();
  _breakTime = 0;
  _box->SetEnabled(false);
}

void BlockCursor::HideUnlessHit(const Ray& ray) {
  const auto hit = RayBoxCollision::Cast(_map, ray, Globals::InteractionDistance());
  if (!hit || _marked != hit->block) return Hide();
  // A marked block without a box has a break time of 0, so it is not given one here.
  if (_breakTime > 0) Show(0);
}

void BlockCursor::OnFrame() {
  if (_breakTime <= 0) return;
  _seconds += Time::FrameSeconds();
  // With a break time of 2 s, 0.5 s give 2.5 and so picture 2, at offset 0.125; after 2 s the
  // remainder starts again at 0.
  const int picture = static_cast<int>(_seconds / _breakTime * kPictures) % kPictures;
  _cracks->offset.x = static_cast<float>(picture) * kPictureWidth;
}
