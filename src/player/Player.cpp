/*
 * Puts the body from PlayerEntity at the player's command: it builds the scene object with its
 * head and camera, follows look and move input, and handles riding and coming back. Make comes
 * first, then Restore, which creates the inventory that the hand and the attack use. OnCreated
 * leaves the body out of the ticks; RestorePlayerPosition brings it in. On a saddled horse the
 * horse follows the player; on another one the player hangs on the horse.
 */
#include "player/Player.h"

#include <algorithm>
#include <cmath>
#include <utility>

#include "core/TimeController.h"
#include "core/maths/MathUtils.h"
#include "core/settings/Globals.h"
#include "engine/Errors.h"
#include "engine/drawing/Camera.h"
#include "engine/scene/SceneObject.h"
#include "entities/models/ModelBase.h"
#include "player/RespawnPlace.h"
#include "world/Block.h"
#include "world/Map.h"
#include "world/blocks/BlockIds.h"

namespace {

constexpr float kHeight = 1.8f, kRidingHeight = 2.75f;
constexpr Vector3 kHead{0, 1.6f, 0};

}  // namespace

Player& Player::Make() {
  if (Instance()) throw InvalidOperationError("Duplicate Player");
  SceneObject& object = SceneObject::Create("Player");
  SceneObject::Create("PlayerModel", &object).Add<ModelBase>();
  SceneObject& head = SceneObject::Create("Head", &object);
  head.SetLocalPosition(kHead);
  head.Add<::Camera>(Renderer::Layer::World);
  return object.Add<Player>();
}

Player* Player::Instance() {
  return static_cast<Player*>(LocalPlayer.Get());
}

void Player::OnCreated() {
  constexpr int kTicksBetweenSteps = 6;
  LocalPlayer = this;
  MaxWalkSpeedMultiplier = 1;  // the last world may have been left on horseback
  Head = Object().FindPath("Head");
  PlayerEntity::OnCreated();
  SetTakesPart(false);
  Listen(TimeController::Instance()->TickCustom(kTicksBetweenSteps), [this] { Step(); });
  // Once the bed is gone, the negative y makes HasBed false, and GetRespawnPosition falls back to
  // the start of the world.
  Listen(Map::Instance()->BlockRemoved, [this](Vector3i position, BlockData old) {
    if (position == SpawnBedPosition && old.Id() == BlockSet::BED_ID) SpawnBedPosition = {-1, -1, -1};
  });
}

void Player::OnDestroyed() {
  MaxWalkSpeedMultiplier = 1;
  PlayerEntity::OnDestroyed();
}

// ---- Its state ----

void Player::Restore(const PlayerState& state) {
  RestoreBody(state);
  SetPosition(state.position);
  Look(state.rotation);
  IsGravity = Globals::IsSurvival() || state.isGravity;
}

PlayerState Player::State() const {
  PlayerState state;
  StoreBody(state);
  // A passenger hangs on the horse, so the horse's position is the one to store; a rider who
  // steers has his own.
  state.position = _horseBody && !_isSteering ? _horseBody->NextPosition() : NextPosition();
  state.rotation = HeadRotation();
  state.motion = Motion;
  state.isGravity = IsGravity;
  return state;
}

// ---- The hand ----

void Player::SetCurrentItem(SharedStack stack) {
  Inventory().SetCurrentItem(std::move(stack));
}

void Player::SetCurrentItem(int hotBarIndex) {
  const auto hotBar = Inventory().HotBar();
  const auto index = static_cast<size_t>(hotBarIndex);  // below zero is past the end
  SetCurrentItem(index < hotBar.size() ? hotBar[index] : nullptr);
}

// ---- Looking ----

Camera& Player::Camera() const {
  return *Head->Find<::Camera>();
}

Quaternion Player::HeadRotation() const {
  return Head->LocalRotation();
}

Quaternion Player::Facing() const {
  return Head->Rotation();
}

void Player::Look(Quaternion rotation) {
  Head->SetLocalRotation(rotation);
  if (!_isSteering || !_horseBody) return;
  _horseBody->Model().Object().SetLocalRotation(FromEuler({0, Yaw(), 0}));
  LetHorseWalk();
}

float Player::Yaw() const {
  return ToEuler(HeadRotation()).y;
}

float Player::GetCurrentRotation() const {
  constexpr float kRadians = 0.017453292f, kWhole = 6.28f;
  // Yaw 90 gives 1.5708, then 157 after scaling and rounding, then 1.57. The remainder by 6.28
  // brings a full turn of 6.2832 back to 0.
  return std::nearbyint(std::fmod(Yaw() * kRadians, kWhole) * 100) / 100;
}

CardinalDirections Player::GetPlayerDirection() const {
  const float rotation = GetCurrentRotation();
  // The bounds are 45, 135, 225 and 315 degrees in radians. North lies on both sides of zero: yaw
  // 350 gives 6.11, past 5.495.
  if (rotation < 0.785f) return CardinalDirections::North;
  if (rotation < 2.355f) return CardinalDirections::East;
  if (rotation < 3.925f) return CardinalDirections::South;
  return rotation < 5.495f ? CardinalDirections::West : CardinalDirections::North;
}

Vector2i Player::FaceDirection() const {
  const float yaw = Yaw();
  if (yaw > 45 && yaw < 135) return Vector2i::Left;
  if (yaw > 135 && yaw < 225) return Vector2i::Back;
  return yaw > 225 && yaw < 315 ? Vector2i::Right : Vector2i::Forward;
}

// ---- Moving ----

void Player::SetStrafingAndForward(float ahead, float left) {
  constexpr float kStanding = 0.001f;
  PlayerEntity::SetStrafingAndForward(ahead, left);
  _isWalking = std::abs(ahead) >= kStanding || std::abs(left) >= kStanding;
}

void Player::OnFrame() {
  if (!Enabled()) return;
  PlaceHead();
  if (_isRiding && !_isSteering) return ProcessEntityLighting();  // it hangs on the horse
  PlayerEntity::OnFrame();
}

// Under a low roof the rider stoops.
void Player::PlaceHead() {
  // The eyes stay 0.19 below the top of the body: when steering at height 2.75 they sit at 2.53,
  // at height 2.25 they sink to 2.06. A passenger's object is already raised by the seat, so that
  // comes off the limit.
  constexpr float kRidingHead = 2.53f, kCrown = 0.19f;
  const float seat = _isRiding && !_isSteering ? Mount::kPassengerOffset.y : 0;
  const float usual = _isSteering ? kRidingHead : kHead.y;
  Head->SetLocalPosition({0, std::min(usual, Height() - kCrown - seat), 0});
}

void Player::MapPositionChanged() {
  if (!_isSteering || !_horseBody) return;
  _horseBody->SetPosition(Position());
  LetHorseWalk();
}

void Player::Step() {
  constexpr float kSlowest = 0.01f;
  // The square of the speed is compared, so 0.01 means a speed of 0.1. Without ground or gravity
  // there is no step.
  if (!IsGrounded || !IsGravity || glm::dot(Motion, Motion) <= kSlowest) return;
  if (const Block* ground = Map::Instance()->GetBlock(Position3i() + Vector3i::Down)) Stepped.Raise(ground->Id());
}

// ---- Fighting, falling, dying ----

void Player::AttackTarget(SceneEntity& target) {
  constexpr int kTicksBetween = 20;
  constexpr float kExhaustion = 0.3f;
  if (!IsAttackTimeout() || (_isRiding && &target == _horseBody.Get())) return;
  _attackTicks = kTicksBetween;
  AddFoodExhaustion(kExhaustion);

  const SharedStack weapon = Inventory().CurrentItem();
  // A bare hand does 1 damage. The weapon wears on a living target even when DamageEntity answers
  // false, but the revenge target is set only when it answers true.
  const bool isHurt = target.DamageEntity(weapon ? weapon->GetDamageVsEntity() : 1, this);
  if (!target.Type().Is(EntityType::Living)) return;
  if (isHurt) SetRevengeTarget(static_cast<LivingEntity*>(&target));
  if (weapon) weapon->OnEntityHit();
}

bool Player::DamageEntity(int damage, Entity* source) {
  return !IsAttackOnPlayerDisabled && PlayerEntity::DamageEntity(damage, source);
}

void Player::Fall(float distance) {
  if (!_isSteering) PlayerEntity::Fall(distance);
}

void Player::Die() {
  DismountRidingEntity();
  AnimationsStopped.Raise();
  PlayerEntity::Die();
}

// ---- Riding ----

void Player::StartRiding(Mount& horse) {
  DismountRidingEntity();
  SceneEntity& body = horse.Body();
  _horse = &horse;
  _horseBody = body;
  _horseLeaves = horse.RiderMustLeave.Subscribe([this] { DismountRidingEntity(); });
  _isRiding = true;
  // Read once, at mounting: the dismount relies on the flag staying the same for the whole ride.
  _isSteering = horse.IsSaddled();
  MaxWalkSpeedMultiplier = _isSteering ? 2 : 1;

  SceneObject& back = body.Model().Object();
  const float yaw = ToEuler(back.Rotation()).y;
  SetSize(Width(), kRidingHeight);
  if (!_isSteering) Object().AttachInPlace(&back);
  SetPosition(body.Position());
  MakeRoom();
  PlaceHead();
  if (!_isSteering) Object().SetLocalPosition(Mount::kPassengerOffset);
  Look(FromEuler({0, yaw, 0}));
  IsGravity = true;
  SetStrafingAndForward(0, 0);
}

void Player::DismountRidingEntity() {
  if (!_isRiding) return;
  // Cleared first, so that a call coming back from the horse's own dismount would return at once.
  _isRiding = false;
  _horseLeaves = {};
  SceneEntity* horse = _horseBody.Get();
  // _horse is a bare pointer and may be used only while the handle still finds the body.
  if (horse) _horse->DismountRidingEntity();
  SetSize(Width(), kHeight);
  Head->SetLocalPosition(kHead);
  if (!_isSteering) Object().AttachInPlace(nullptr);
  Object().SetLocalRotation(Quaternion(1, 0, 0, 0));
  if (horse) StandBeside(*horse);
  // Only now, since the detaching and StandBeside above depend on it.
  _isSteering = false;
  MaxWalkSpeedMultiplier = 1;
  _horse = nullptr;
  _horseBody = nullptr;
}

// To its right, its left, behind or before it, where nothing is in the way; else where it stands.
void Player::StandBeside(const SceneEntity& horse) {
  const Vector3 middle = _isSteering ? NextPosition() : horse.NextPosition();
  // The start is set before CanMove is asked, so that each side is tried from there. If all four
  // are blocked, he stays on this spot.
  SetPosition(middle);
  for (Vector3 side : {Vector3(1, 0, 0), Vector3(-1, 0, 0), Vector3(0, 0, -1), Vector3(0, 0, 1)}) {
    const Vector3 way = horse.Facing() * side;
    if (CanMove(way)) return SetPosition(middle + way);
  }
}

void Player::LetHorseWalk() {
  // Callers must have checked _horseBody. An animation that is already running is left alone, so
  // that it does not begin anew with each move.
  ModelBase& model = _horseBody->Model();
  if (!model.IsPlaying("Walk")) model.Play("Walk");
}

// ---- Coming back after death ----

Vector3i Player::GetRespawnPosition() const {
  const Map& map = *Map::Instance();
  return HasBed() ? RespawnPlace::NearBed(map, SpawnBedPosition) : RespawnPlace::NearStart(map, SpawnWorldPosition);
}

void Player::RestorePlayerPosition(Vector3i block) {
  // Dismounting moves the body beside the horse, so it must come before the new position. The new
  // life comes before the ticks, or the next survival tick would find the body dead.
  DismountRidingEntity();
  SetPosition(block);
  SetStrafingAndForward(0, 0);
  StartNewLife();
  SetTakesPart(true);
}

// ---- For rooms ----

bool Player::GetCurrentPositionAndRotation(Vector3& position, float& yaw) {
  constexpr float kStep = 0.1f, kTurn = 0.01f;
  const Vector3 feet = Object().Position();
  position = {0.5f - feet.x, feet.y + kHead.y, feet.z + 0.5f};
  yaw = GetCurrentRotation();
  // Compared with the last pose reported, so slow drift adds up: at 0.04 a call, the third one, at
  // 0.12, is reported. The outputs are filled in either way.
  const Vector3 way = glm::abs(position - _lastSentPosition);
  const bool isSame = way.x < kStep && way.y < kStep && way.z < kStep && std::abs(yaw - _lastSentYaw) < kTurn;
  if (isSame) return false;
  _lastSentPosition = position;
  _lastSentYaw = yaw;
  return true;
}
