// The fragments that fly off a block: a few where something strikes it, many as it breaks. They are cut out of its own
// picture. One for a game:
//
//   auto& fragments = SceneObject::Create("Fragments").Add<BlockCrushParticles>(map);   // blocks that break are seen
//   fragments.ShowHit(ray);                                                    // a swing lands on the block there
//   fragments.ShowCrashParticles(point, ItemSet::Get(EggId), 1);                    // something thrown is shattered
#pragma once

#include <cstdint>
#include <memory>

#include "core/Vector3i.h"
#include "engine/Component.h"
#include "engine/Event.h"
#include "engine/Maths.h"
#include "world/BlockData.h"
#include "world/RayBoxCollision.h"

class Item;
class Map;
class Particles;
struct Material;

class BlockCrushParticles : public Component {
 public:
  explicit BlockCrushParticles(Map& map) : _map(map) {}
  static BlockCrushParticles* Instance();  // none between games

  // Strikes the first block within reach.
  void ShowHit(const Ray& ray);
  Event<uint8_t> Hit;  // a block of that id: whoever makes the sound listens

  // A burst, in place of the last one. Brightness is from 0 to 1.
  void ShowCrashParticles(Vector3i position, BlockData cell, float brightness);
  void ShowCrashParticles(Vector3 point, const Item& item, float brightness);

  // The piece of an item's icon that a fragment of it shows: another one each time.
  static Rectangle GetCrashParticleFace(const Item& item);
  // How brightly the struck side of a block is lit.
  static float BrightnessAt(const Map& map, const RayBoxCollision::Hit& hit);

  void OnCreated() override;

 private:
  template <typename Fragment>
  void Burst(Vector3 point, const std::shared_ptr<Material>& material, float brightness, Fragment nextFragment);

  Map& _map;
  Particles* _burst = nullptr;
  Particles* _chips = nullptr;
};
