// An entity as it lives in the scene: a component on an object of its own. A child of that object shows its body and
// turns with it; the object itself never turns.
//
//   SceneEntity& cow = EntityList::Instance()->Instantiate("Cow", {0.5f, 64, 7});
//   cow.AddVelocity({0, 0.4f, 0});
//   cow.Dispose();
//
// It lives by two clocks. What it does happens on each of the 20 ticks a second, in OnEntityUpdate, which moves its box
// and NextPosition. In every frame its object glides on towards there, also while the game is paused.
//
// It belongs to the chunk that its object stands in: it rests while its chunklet is out of view and is stored with the
// chunk. Main thread only; other threads see its records.
#pragma once

#include <memory>
#include <string_view>
#include <vector>

#include "core/maths/Vector3i.h"
#include "engine/scene/Component.h"
#include "engine/scene/SceneObject.h"
#include "world/Chunk.h"
#include "world/Entity.h"

class Actor;
class Map;
class ModelBase;

class SceneEntity : public Component, public Entity {
 public:
  // Every entity of the world is one.
  static SceneEntity& Of(Entity& entity) { return static_cast<SceneEntity&>(entity); }

  // ---- What it is ----
  virtual std::string_view Id() const = 0;  // its kind in the registry and in records
  virtual float EyeHeight() const { return 0; }
  virtual bool CanBePushed() const { return false; }        // by others that stand in its way
  virtual bool CanBeCollidedWith() const { return false; }  // by what is thrown
  virtual bool CanBeSaved() const { return true; }          // with its chunk
  int MetaData = -1;                                        // its variant; -1 is not chosen yet

  float Width() const { return _width; }
  // Does nothing when it has that size; else keeps the lowest corner of the box.
  void SetSize(float width, float height);

  // ---- Where it is ----
  Vector3 Position() const override { return Object().Position(); }
  // At once, with its box and without gliding; then MakeRoom. Outside the loaded world it is disposed.
  virtual void SetPosition(Vector3 position);
  AABB BoxAt(Vector3 feet) const { return AABB(0, 0, 0, _width, _height, _width).TranslateEntityBB(feet); }
  Vector3 NextPosition() const { return _nextPosition; }  // of the last tick
  // The cell of the last tick. It may lie a block ahead of the one that its body is shown in.
  Vector3i Position3i() const { return Vector3i::Scene2MapPosition(_nextPosition); }

  // The way its body faces: Euler angles, and the turn that moving follows. The player overrides the second with its
  // head.
  Vector3 Rotation() const;
  void SetRotation(Vector3 euler);
  virtual Quaternion Facing() const;

  float GetDistanceSqrToEntity(const Entity& other) const { return GetDistanceSqr(other.Position()); }
  float GetDistanceSqr(Vector3 point) const;

  // The chunk that lists it, or did so last; none before it was placed.
  const ChunkPtr& OwnerChunk() const { return _chunk; }
  // Throws InvalidOperationError when it has none.
  ModelBase& Model() const;

  // ---- What moves it ----
  bool IsGravity = true;    // only flying players are without
  bool IsSneaking = false;  // only players do
  bool NoClip = false;      // passes through blocks
  float StepHeight = 0;     // climbs ledges up to there without a jump

  // ---- Results of the last MoveEntity and HandleWaterMovement ----
  bool IsGrounded = false;
  bool IsCollidedHorizontally = false, IsCollidedVertically = false;
  bool IsInWater = false;
  float FallDistance = 0;  // blocks since it last stood

  // ---- Moving, on ticks ----
  // Moves the box as far as blocks allow, up steps too, and stops the motion where they don't.
  void MoveEntity(Vector3 way);
  // Moves the box out of the blocks that it was put into, or that have come to it. Between walls that leave too little
  // room it is smaller until there is more. By itself this happens with the next move.
  void MakeRoom();
  // Whether nothing is in its way so far.
  bool CanMove(Vector3 way) const;
  // Speeds up by `strength`, as seen from where it faces.
  void MoveFlying(float ahead, float left, float strength);
  // Whether it touches water, whose current pushes it.
  bool HandleWaterMovement();
  bool HandleLavaMovement() const;   // whether it touches lava
  float GroundSlipperiness() const;  // of the block that it stands on
  // Whether the box, moved so far, touches neither blocks nor liquids.
  bool IsOffsetPositionInLiquid(Vector3 way) const;
  // Whether the point lies in a block; then its motion leads to the nearest way out.
  bool PushOutOfBlocks(Vector3 point);

  // ---- Coming and going ----
  bool Enabled() const override { return _isEnabled; }
  // Its chunk calls these as its chunklet comes into view and leaves it: the object is switched on and off too. The
  // player, whom the view follows, ignores both, and Dispose as well, but for LeaveChunk.
  void Enable() override;
  void Disable() override;

  // Out of the chunk's list and the ticks for good: no longer found, stored or hurt, but still seen, as a dying one.
  void LeaveWorld();
  void Dispose() override;

  // ---- Records ----
  std::shared_ptr<const NbtCompound> Record() const override;
  // What a kind adds to its record, and what it takes out of it again before its first frame. Call the base's first.
  virtual void Write(NbtCompound& record) const;
  virtual void Read(const NbtCompound& record);

  // ---- For kinds to extend ----
  virtual void OnEntityUpdate();                           // on each tick while enabled; the base sets IsInWater
  virtual void Fall(float /*distance*/) {}                 // landed after so many blocks
  virtual void ApplyEntityCollision(Entity& /*other*/) {}  // the other one wants to get past
  virtual void OnCollideWithPlayer(Actor& /*player*/) {}   // on each tick that the player touches it
  virtual void MapPositionChanged() {}                     // its body came into another cell

  // Overrides call the base's.
  void OnCreated() override;
  void OnStarted() override;
  void OnFrame() override;
  void OnDestroyed() override;

 protected:
  // Whether it takes part in ticks and queries, with its object left as it is.
  void SetTakesPart(bool takesPart) { _isEnabled = takesPart; }
  // Puts its object there and lists it in the chunk there.
  void PlaceObject(Vector3 position);
  virtual void ProcessEntityLighting();
  // Leaves the list of its chunk; the next frame looks for another one.
  void LeaveChunk();

 private:
  friend class EntityList;
  void OnTickUpdate();
  void FindChunk();
  void JoinChunk(ChunkPtr chunk);
  void CalculateFallDistance(float y);

  float _width = 0, _height = 0;
  bool _needsRoom = true;  // was put somewhere, or has had too little room there
  Vector3 _nextPosition{0};
  ChunkPtr _chunk;
  bool _isEnabled = true;
  bool _hasLeftWorld = false;
  mutable Handle<ModelBase> _model;
};
