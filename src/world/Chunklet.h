// A chunklet is a section of a chunk, 16 x 16 x 16 cells. It holds no cells; it knows whether it is worth drawing, and
// when it must be drawn again:
//
//   SetPriorityDirty, SetDirty, SetLightDirty   whoever changed cells or light asks for a new mesh
//   TakeDirty                                   once a frame, render gets those whose turn it is, and builds them
//   FinishBuild or FailBuild                    render tells how it went
//
// Requests that come during a build wait for its end. Requests are heard only near the player. Any thread may ask and
// tell; the questions answer at once, without a lock.
#pragma once

#include <atomic>
#include <cstdint>
#include <memory>
#include <vector>

#include "core/maths/Bounds3i.h"
#include "core/maths/Vector3i.h"

class Chunk;
struct DirtyChunklet;

class Chunklet {
 public:
  static constexpr int SIZE_X = 16, SIZE_Y = 16, SIZE_Z = 16, BLOCKS_COUNT = 4096;

  enum class DirtyStatus : uint8_t { None, PriorityDirty, Dirty, LightDirty };

  // ---- Requests for a new mesh ----
  void SetPriorityDirty();  // a block changed
  void SetDirty();          // unless a priority request waits
  void SetLightDirty();     // only colours; unless anything waits, or no mesh is there or under way

  // ---- What the streamer does with its view ----
  void Enable();   // near the player: requests are heard, entities move
  void Disable();  // out of view: its mesh goes, its entities rest

  // ---- Builds ----
  // A build that has begun. Its number tells whether its result still counts.
  struct Build {
    uint32_t number = 0;
    DirtyStatus status = DirtyStatus::None;
    bool IsUrgent() const { return status == DirtyStatus::PriorityDirty; }
    bool OnlyLight() const { return status == DirtyStatus::LightDirty; }
  };
  // Main thread. Begins the builds that were asked for: urgent ones first, then whole meshes, then colours; each in the
  // order of the requests. The list is filled anew.
  static void TakeDirty(std::vector<DirtyChunklet>& list);
  // Starts a build by hand, for a section that has no mesh yet. A number of 0 means that one is under way.
  Build BeginBuild();
  // Main thread, when the mesh is ready. False when the result is to be dropped: out of view, or built for a state that
  // is gone.
  bool FinishBuild(Build build, bool isMeshEmpty);
  void FailBuild(Build build);

  // ---- Questions ----
  Vector3i Position() const { return _position; }  // in chunklets
  ::Chunk& Chunk() const { return _chunk; }
  Bounds3i Bounds() const { return ToChunkletBounds(_position); }

  int SolidBlocksCount() const { return _solidBlocksCount.load(std::memory_order_relaxed); }
  int EmptyBlocksCount() const { return _emptyBlocksCount.load(std::memory_order_relaxed); }
  bool IsEmpty() const { return EmptyBlocksCount() == BLOCKS_COUNT; }
  bool IsSolid() const;  // also where nothing is loaded
  bool IsSurroundedBySolids() const;
  bool IsVisible() const { return !IsEmpty() && !IsSurroundedBySolids() && !IsHidden(); }

  DirtyStatus Dirty() const { return _dirty; }
  bool IsHidden() const { return _isHidden; }  // the last mesh was empty although there are blocks
  bool IsDisabled() const { return _isDisabled; }
  bool IsNearPlayer() const { return _nearPlayer; }
  bool IsBuilding() const { return _building != 0; }
  bool IsMeshEmpty() const { return !_hasMesh; }

  // ---- Positions ----
  static constexpr Vector3i ToChunkletPosition(Vector3i block) { return {block.x >> 4, block.y >> 4, block.z >> 4}; }
  static constexpr Vector3i ToLocalPosition(Vector3i block) { return {block.x & 15, block.y & 15, block.z & 15}; }
  static constexpr Vector3i ToWorldPosition(Vector3i chunklet, Vector3i local) { return chunklet * 16 + local; }
  static Bounds3i ToChunkletBounds(Vector3i chunklet) { return {chunklet * 16, chunklet * 16 + Vector3i(15, 15, 15)}; }

 private:
  friend class ::Chunk;
  Chunklet(::Chunk& chunk, Vector3i position) : _chunk(chunk), _position(position) {}

  void Request(DirtyStatus status);
  Build Begin(DirtyStatus status);
  void Show(bool isInView);

  ::Chunk& _chunk;
  Vector3i _position;
  std::atomic<int> _solidBlocksCount = 0;
  std::atomic<int> _emptyBlocksCount = BLOCKS_COUNT;

  // Changed under the lock of the dirty list.
  std::atomic<DirtyStatus> _dirty = DirtyStatus::None;
  std::atomic<bool> _isHidden = false, _isDisabled = false, _nearPlayer = false, _hasMesh = false;
  std::atomic<uint32_t> _building = 0;  // the number of the build under way, or 0
  bool _isWaiting = false;              // stands in the dirty list
};

struct DirtyChunklet {
  std::shared_ptr<Chunklet> chunklet;  // counted with its chunk
  Chunklet::Build build;               // already begun
};
