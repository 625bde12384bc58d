/*
 * Carries a stack of items through the world until a player takes it, a neighbour absorbs it or it
 * grows too old. Initialize, called directly or by Read, must supply the stack, and an update
 * without one disposes of the entity. Each update moves the item, tries Merge and then checks the
 * age, which is counted from _createTime in ticks of the TimeController. A touch starts a tween
 * that ends in ReachPlayer; until then _isMovingToPlayer turns away further touches and stops the
 * turning.
 */
#include "entities/things/DroppableItem.h"

#include <utility>

#include "core/Nbt.h"
#include "core/TimeController.h"
#include "engine/Errors.h"
#include "engine/Random.h"
#include "engine/Time.h"
#include "engine/animation/Tween.h"
#include "entities/LivingEntity.h"
#include "entities/models/GeneratedModel.h"
#include "render/building/ItemModels.h"
#include "world/Map.h"
#include "world/items/Actor.h"
#include "world/items/Item.h"

namespace {

int64_t Now() {
  return TimeController::Instance() ? TimeController::Instance()->Ticks() : 0;
}

}  // namespace

Event<DroppableItem&>& DroppableItem::ItemPickedUp() {
  // Made with new and never deleted, so it can still be used while other statics are destroyed at
  // exit.
  static auto& event = *new Event<DroppableItem&>;
  return event;
}

void DroppableItem::AddBody(SceneObject& object) {
  GeneratedModel& model = GeneratedModel::Make(object);
  model.Object().SetLocalRotation(FromEuler({0, Random::Float(0, 360), 0}));
}

void DroppableItem::OnCreated() {
  SceneEntity::OnCreated();
  Motion = {Random::Float(-0.1f, 0), 0.1f, Random::Float(-0.1f, 0)};
}

void DroppableItem::Initialize(SharedStack stack, bool isDrop, int64_t createTime) {
  _stack = std::move(stack);
  // A negative tick means that the item is new, so its age starts now; 0 is a real tick and is
  // kept.
  _createTime = createTime >= 0 ? createTime : Now();
  _isDrop = isDrop;

  const Item& item = *_stack->GetItem();
  auto& model = static_cast<GeneratedModel&>(Model());
  const Vector3 scale = item.DroppabelItemScale();
  model.SetMesh(ItemModels::GetDrop(item, _stack->ItemDurability() & 255), ItemModels::GetMaterials(item));
  model.Object().SetLocalScale(scale);
  model.Object().SetLocalPosition({0, scale.y / 2, 0});
}

// ---- Lying ----

void DroppableItem::OnEntityUpdate() {
  constexpr float kGravity = 0.04f, kDrag = 0.98f, kBounce = -0.5f;
  if (!_stack) return Dispose();

  SceneEntity::OnEntityUpdate();
  Motion.y -= kGravity;
  const Vector3 feet = NextPosition();
  NoClip = PushOutOfBlocks({feet.x, BoundingBox.Center().y, feet.z});
  const float fallSpeed = Motion.y;
  MoveEntity(Motion);
  Merge();
  // Merge may have given the stack away and disposed of this item, so nothing below may run for
  // it.
  if (Object().IsDestroyed()) return;

  float friction = kDrag;
  if (IsGrounded) {
    friction *= GroundSlipperiness();
    // Half the landing speed turns upwards: a fall of -0.4 becomes 0.2, and the drag below leaves
    // 0.196.
    Motion.y = fallSpeed * kBounce;  // the move has stopped it
  }
  Motion *= Vector3(friction, kDrag, friction);

  // While the player lies dead, what he lost waits for him: once he could take it, it gets no older.
  const LivingEntity* player = LivingEntity::LocalPlayer.Get();
  // Moving the creation tick on by one cancels the tick that has just passed, so the age stands
  // still.
  if (player && player->IsDead() && Now() - _createTime > InactivePeriod) ++_createTime;
  if (Now() - _createTime > LivePeriod) Dispose();
}

// The whole stack moves or none of it: with a limit of 64, 40 and 20 become one stack of 60, but
// 40 and 30 stay apart. This item is the one that goes, so the neighbour keeps its own age and
// place. It returns at once, or the same items would be given to a second neighbour too.
void DroppableItem::Merge() {
  static std::vector<Entity*> neighbours;
  if (_stack->StackSize() >= _stack->MaxStackSize()) return;
  Map::Instance()->GetEntitiesWithinAABB(Type(), BoundingBox.Expand(0.5f, 0, 0.5f), neighbours);
  for (Entity* neighbour : neighbours) {
    auto& other = static_cast<DroppableItem&>(*neighbour);
    if (&other == this || !other._stack || other._stack->ItemId() != _stack->ItemId()) continue;
    if (_stack->StackSize() + other._stack->StackSize() > _stack->MaxStackSize()) continue;
    other._stack->IncreaseItemCount(_stack->StackSize());
    return Dispose();
  }
}

// ---- Picked up ----

void DroppableItem::OnCollideWithPlayer(Actor& player) {
  constexpr float kSeconds = 0.3f;
  // Holds only for what was dropped: at an age of 30 ticks it is still refused, at 31 it can be
  // taken.
  const bool isTooEarly = _isDrop && Now() - _createTime <= InactivePeriod;
  if (isTooEarly || _isMovingToPlayer || !_stack || !player.Inventory().CanPutToInventory(*_stack)) return;

  _isMovingToPlayer = true;
  Object().AttachInPlace(&Of(player.Body()).Object());  // so it ends with the player
  Tweens::Move(Object(), Vector3(0), kSeconds,
               {.easing = Easing::QuadOut, .done = [this, &player] { ReachPlayer(player); }});
}

void DroppableItem::ReachPlayer(Actor& player) {
  _isMovingToPlayer = false;
  player.Inventory().AddItemStackToInventory(*_stack);
  if (_stack->StackSize() > 0) {
    Object().AttachInPlace(nullptr);
    SetPosition(player.Body().Position() + Vector3(0, 0.5f, 0));
  }
  // Raised before Dispose, so listeners meet an item that still exists; its stack now holds only
  // what did not fit.
  ItemPickedUp().Raise(*this);
  if (_stack->StackSize() == 0) Dispose();
}

// Turns, since a flat thing cannot be seen from its edge.
void DroppableItem::OnFrame() {
  constexpr float kDegreesPerSecond = 45;
  if (_isMovingToPlayer) return;
  SceneObject& body = Model().Object();
  // Scaled by the frame's length, so a full turn takes 8 seconds at any frame rate.
  body.SetLocalRotation(body.LocalRotation() * FromEuler({0, kDegreesPerSecond * Time::FrameSeconds(), 0}));
  SceneEntity::OnFrame();
}

// ---- Records ----

bool DroppableItem::CanBeSaved() const {
  // Write reads the stack without a check, so an item must pass this before it is saved.
  return _stack != nullptr;
}

void DroppableItem::Write(NbtCompound& record) const {
  SceneEntity::Write(record);
  record.Add<int16_t>("ItemId", _stack->ItemId());
  record.Add<int8_t>("Count", static_cast<int8_t>(_stack->StackSize()));
  record.Add<int16_t>("Damage", _stack->ItemDurability());
  record.Add<int64_t>("CreateTime", _createTime);
}

void DroppableItem::Read(const NbtCompound& record) {
  SceneEntity::Read(record);
  auto stack = std::make_shared<ItemStack>(record.Number<uint8_t>("ItemId"), record.Number<uint8_t>("Count"),
                                           record.Number<int16_t>("Damage"));
  if (!stack->GetItem() || stack->StackSize() == 0)
    throw IoError("There is no item " + std::to_string(stack->ItemId()));
  // A creation tick later than now is cut to now, else the item would have a negative age and
  // outlive its period. It is not marked as a drop, so it can be taken without the wait.
  Initialize(std::move(stack), false, std::min(record.Number<int64_t>("CreateTime"), Now()));
}
