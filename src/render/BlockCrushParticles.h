// The fragments that fly off a block: a few where something strikes it, many as it breaks. They are cut out of its own
// picture. One for a game:
//
//   auto& fragments = world.Add<BlockCrushParticles>(map);        // from now on, blocks that break are seen
//   fragments.ShowHit(ray);                                       // a swing lands on the block there
//   fragments.ShowCrashParticles(point, ItemSet::Get(Egg), 1);    // something thrown is shattered
#pragma once

#include <cstdint>

#include "core/maths/Vector3i.h"
#include "engine/Event.h"
#include "engine/Maths.h"
#include "engine/scene/Component.h"
#include "world/BlockData.h"
#include "world/RayBoxCollision.h"

class Item;
class Map;
class Particles;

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

  // What a fragment shows: a piece of the block's picture or of the item's icon, another one each time. Sizes are parts
  // of the whole texture, in which a picture is 0.0625 wide.
  static constexpr float SmallParticle = 0.0125f, LargeParticle = 0.0225f;
  static Rectangle GetCrashParticleFace(BlockData cell, float size = LargeParticle);
  static Rectangle GetCrashParticleFace(const Item& item, float size = LargeParticle);
  // How brightly the struck side of a block is lit.
  static float BrightnessAt(const Map& map, const RayBoxCollision::Hit& hit);

  void OnCreated() override;

 private:
  void BeginBurst(Vector3 point, float brightness);

  Map& _map;
  Particles* _burst = nullptr;
  Particles* _chips = nullptr;
};
