/*
 * Keeps an entity's box, its scene object and its chunk in step. A tick runs OnEntityUpdate, where
 * kinds move the box and _nextPosition; a frame then carries the object part of the way there and
 * looks up the chunk under it, which may switch the entity off or dispose it. SetSize and
 * SetPosition only mark the box as needing room and leave the rest to a later move. Once
 * _hasLeftWorld is set, chunk lookups, switching on and off, and records all stop, though the
 * object can still be drawn and moved.
 */
#include "entities/SceneEntity.h"

#include <algorithm>
#include <cmath>
#include <utility>

#include "core/Nbt.h"
#include "core/TimeController.h"
#include "engine/Errors.h"
#include "engine/Time.h"
#include "entities/models/ModelBase.h"
#include "world/LightComputer.h"
#include "world/Map.h"

namespace {

// Reaches two cells past the chunk's sides: a local x or z from -2 to 17 passes, 18 does not.
bool IsBeside(Vector3i cell, const Chunk& chunk) {
  constexpr int kReach = 2, kSide = 16;
  const Vector3i local = cell - Chunk::ToWorldPosition(chunk.Position(), {0, 0, 0});
  return std::min(local.x, local.z) >= -kReach && std::max(local.x, local.z) < kSide + kReach;
}

}  // namespace

// ---- What it is ----

void SceneEntity::SetSize(float width, float height) {
  if (NearlyEqual(width, _width) && NearlyEqual(height, _height)) return;
  _width = width;
  _height = height;
  AABB& box = BoundingBox;
  // The box grows from its lowest corner, so its middle shifts: from width 1 to 2 it moves half a
  // block along x and z.
  box.SetBounds(box.MinX, box.MinY, box.MinZ, box.MinX + width, box.MinY + height, box.MinZ + width);
  _needsRoom = true;
}

ModelBase& SceneEntity::Model() const {
  // Searched for on first use and then kept, which is why _model is mutable.
  if (!_model) _model = Object().FindInChildren<ModelBase>();
  if (!_model) throw InvalidOperationError("Entity must contains a model");
  return *_model;
}

// ---- Where it is ----

void SceneEntity::SetPosition(Vector3 position) {
  BoundingBox = BoxAt(position);
  _needsRoom = true;
  // With both positions equal, the next frame has no way left to glide.
  _nextPosition = position;
  PlaceObject(position);
}

void SceneEntity::PlaceObject(Vector3 position) {
  Object().SetPosition(position);
  FindChunk();
}

Vector3 SceneEntity::Rotation() const {
  return ToEuler(Model().Object().Rotation());
}

void SceneEntity::SetRotation(Vector3 euler) {
  Model().Object().SetRotation(FromEuler(euler));
}

Quaternion SceneEntity::Facing() const {
  return Model().Object().Rotation();
}

float SceneEntity::GetDistanceSqr(Vector3 point) const {
  Vector3 way = point - Position();
  return glm::dot(way, way);
}

// ---- Its chunk ----

void SceneEntity::FindChunk() {
  // A chunk that has just left the window stores its entities before it ends them.
  if (_hasLeftWorld || (_chunk && !_chunk->IsPlaced())) return;
  const Vector3i cell = Vector3i::Scene2MapPosition(Position());
  const Vector2i place = Chunk::ToChunkPosition(cell);
  // While the entity stays within its chunk, the map is not asked for another one.
  if (!_chunk || _chunk->Position() != place) {
    const Map& map = *Map::Instance();
    if (!map.IsCorrectChunkPosition(place)) {
      // The window may just have left the chunk that an animal was stepping into: its old one stores it.
      const bool waits = _chunk && CanBeSaved() && IsBeside(cell, *_chunk) && map.Limits().Contains(place);
      return waits ? void() : Dispose();
    }
    ChunkPtr next = map.GetChunk(place);
    if (next->IsStub() || next->IsMakeshift()) return;  // stays in its old one until this one is there
    JoinChunk(std::move(next));
  }
  // As unsigned, a negative height becomes huge, so one comparison rules out cells below and above
  // the chunk. Only then may the height pick a chunklet: 70 >> 4 gives number 4.
  const bool isInHeight = static_cast<unsigned>(cell.y) < Chunk::SIZE_Y;
  if (isInHeight && _isEnabled && _chunk->GetChunklet(cell.y >> 4).IsDisabled()) Disable();
}

void SceneEntity::JoinChunk(ChunkPtr chunk) {
  // Leaves the old list first, so that two chunks never list the entity at once.
  LeaveChunk();
  _chunk = std::move(chunk);
  _chunk->AddEntity(*this);
}

void SceneEntity::LeaveChunk() {
  // Empties _chunk before the chunk is told. After LeaveWorld there is nothing to do, since the
  // entity is already off the list.
  if (_chunk && !_hasLeftWorld) std::exchange(_chunk, nullptr)->RemoveEntity(*this);
}

// ---- Coming and going ----

void SceneEntity::OnCreated() {
  // Called for its exception: an entity without a model fails here and not in some later frame.
  Model();
  _nextPosition = Position();
  BoundingBox = BoxAt(_nextPosition);
}

void SceneEntity::OnStarted() {
  if (TimeController* clock = TimeController::Instance()) Listen(clock->Tick, [this] { OnTickUpdate(); });
}

void SceneEntity::Enable() {
  if (_hasLeftWorld) return;
  _isEnabled = true;
  Object().SetActive(true);
}

void SceneEntity::Disable() {
  if (_hasLeftWorld) return;
  _isEnabled = false;
  Object().SetActive(false);
}

void SceneEntity::LeaveWorld() {
  if (_hasLeftWorld) return;
  // Removes itself directly and keeps _chunk, so that OwnerChunk still answers. LeaveChunk would
  // clear it.
  if (_chunk) _chunk->RemoveEntity(*this);
  _hasLeftWorld = true;
  _isEnabled = false;
}

void SceneEntity::Dispose() {
  Object().Destroy();
}

void SceneEntity::OnDestroyed() {
  LeaveChunk();
}

// ---- Ticks and frames ----

void SceneEntity::OnTickUpdate() {
  // Where nothing is loaded, nothing holds a body up: it waits. The player never does.
  const bool canMove = Type().Is(EntityType::Player) || Map::Instance()->IsLoaded(Position3i());
  if (Enabled() && canMove) OnEntityUpdate();
}

void SceneEntity::OnEntityUpdate() {
  IsInWater = HandleWaterMovement();
}

void SceneEntity::OnFrame() {
  const TimeController* clock = TimeController::Instance();
  if (!clock || !Map::Instance()) return;
  const Vector3 position = Position();
  // Goes on from where the object is now: at x 2, with 3 ahead and a part of 0.25, it comes to
  // 2.25.
  PlaceObject(position + (_nextPosition - position) * clock->GlidePart());  // so that one who rests is exactly there
  // Looking up the chunk may have disposed the entity, and then neither its cell nor its light
  // matters any more.
  if (Object().IsDestroyed()) return;
  if (Vector3i::Scene2MapPosition(Position()) != Vector3i::Scene2MapPosition(position)) MapPositionChanged();
  ProcessEntityLighting();
}

void SceneEntity::ProcessEntityLighting() {
  constexpr int kFramesBetween = 5;
  // Light is looked up on every fifth frame only, and on the same frames for all entities.
  if (Time::FrameCount() % kFramesBetween != 0) return;
  const int level = LightComputer::GetAlphaBlockLightLevel(Vector3i::Scene2MapPosition(Position()));
  // For the solid case the model keeps the light it had.
  if (level != LightComputer::AlphaBlockLight_SolidCase) Model().SetLight(level);
}

// ---- Records ----

std::shared_ptr<const NbtCompound> SceneEntity::Record() const {
  if (!CanBeSaved() || _hasLeftWorld) return nullptr;
  auto record = std::make_shared<NbtCompound>();
  Write(*record);
  return record;
}

void SceneEntity::Write(NbtCompound& record) const {
  const Vector3 euler = Rotation();
  record.Add<std::string>("id", std::string(Id()));
  record.Add<int32_t>("MetaData", MetaData);
  // Stores where the last tick put the entity, not the point its object has glided to.
  record.Add<NbtList>("Pos", NbtList::Of<double>({_nextPosition.x, _nextPosition.y, _nextPosition.z}));
  // The third angle is not stored; Read sets it to 0.
  record.Add<NbtList>("Rotation", NbtList::Of({euler.x, euler.y}));
  record.Add<NbtList>("Motion", NbtList::Of({Motion.x, Motion.y, Motion.z}));
  record.Add<int8_t>("OnGround", IsGrounded);
}

void SceneEntity::Read(const NbtCompound& record) {
  constexpr float kFastest = 10;  // a file may say anything, but a move looks at every block on its way
  const Vector2 turn = ToVector2(record.Get<NbtList>("Rotation"));
  // One angle that is not finite discards both, and the model keeps the way it faces.
  if (std::isfinite(turn.x) && std::isfinite(turn.y)) SetRotation({turn.x, turn.y, 0});
  const Vector3 motion = ToVector3(record.Get<NbtList>("Motion"));
  // Each axis is limited by itself: 25 becomes 10, while NaN or infinity becomes 0.
  for (int axis = 0; axis < 3; ++axis)
    Motion[axis] = std::isfinite(motion[axis]) ? std::clamp(motion[axis], -kFastest, kFastest) : 0;
  MetaData = record.Number<int32_t>("MetaData", -1);
}
