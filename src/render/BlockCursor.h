// The box round the block that the player aims at, and the cracks that grow on it while he digs.
//
//   auto digTime = [&](const Block& block) { return inventory.GetCurrentToolDigTime(block); };
//   auto& cursor = SceneObject::Create("BlockCursor").Add<BlockCursor>(map, digTime);
//   if (cursor.Highlight(ray)) ...     // another block than before
//   cursor.Crack(ray);                 // the same, as he begins to dig it
//   cursor.Hide();                     // it is broken, or he has stopped
//
// Blocks that cannot be broken are chosen without a box.
#pragma once

#include <functional>
#include <memory>
#include <optional>

#include "core/maths/Vector3i.h"
#include "engine/Maths.h"
#include "engine/scene/Component.h"

class Block;
class Map;
class MeshRenderer;
struct Material;

class BlockCursor : public Component {
 public:
  // Asks how many seconds the player needs for a block, with what is in his hand.
  using DigTime = std::function<float(const Block&)>;
  BlockCursor(const Map& map, DigTime digTime) : _map(map), _digTime(std::move(digTime)) {}

  // The first block within reach along a ray of the scene. True when it is another one than before.
  bool Highlight(const Ray& ray) { return Mark(ray, false); }
  bool Crack(const Ray& ray) { return Mark(ray, true); }

  void Hide();
  // Only if the ray has left the block; else the cracks go and the box stays.
  void HideUnlessHit(const Ray& ray);

  const std::optional<Vector3i>& MarkedBlock() const { return _marked; }

  void OnCreated() override;
  void OnFrame() override;

 private:
  bool Mark(const Ray& ray, bool isDigging);
  void Show(float breakTime);  // 0 for the plain box

  const Map& _map;
  DigTime _digTime;
  MeshRenderer* _box = nullptr;  // on the same object
  std::shared_ptr<Material> _plain, _cracks;
  std::optional<Vector3i> _marked;
  float _breakTime = 0, _seconds = 0;  // of digging
};
