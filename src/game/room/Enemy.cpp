#include "game/room/Enemy.h"

#include <algorithm>
#include <numeric>
#include <utility>

#include "core/maths/Vector3i.h"
#include "core/text/FirstCharacters.h"
#include "engine/Time.h"
#include "engine/animation/ClipPlayer.h"
#include "engine/drawing/Body.h"
#include "engine/drawing/WorldText.h"
#include "engine/scene/SceneObject.h"
#include "entities/models/PersonModel.h"
#include "game/room/Angles.h"
#include "hud/chat/Muting.h"
#include "ui/Theme.h"
#include "world/LightComputer.h"

namespace {

constexpr float kEyeHeight = 1.6f;
constexpr float kNameHeight = 0.3f, kNameAboveHead = 0.3f;  // blocks
constexpr float kSlowest = 4.65f, kTooFast = 22;            // blocks a second

}  // namespace

void Enemy::OnCreated() {
  _person = &PersonModel::Make(Object());
  _person->Object().SetLocalPosition({0, -kEyeHeight, 0});

  SceneObject& name = SceneObject::Create("NickName", &Object());
  name.SetLocalPosition({0, PersonModel::kHeight - kEyeHeight + kNameAboveHead, 0});
  _nickName = &name.Add<WorldText>();
  _nickName->SetLineHeight(kNameHeight);
  _nickName->SetColor(Theme::Text);
  _nickName->SetOutline(Theme::Outline);

  Listen(_person->SkinRenderer().InViewChanged, [this](bool isInView) {
    _nickName->SetEnabled(isInView);
    _person->Clips().SetSeen(isInView);
  });
}

void Enemy::OnGetFromPool() {
  Object().SetLocalPosition(Vector3(0));
  Object().SetActive(true);
  _person->Clips().Play(PersonModel::Idle);
}

void Enemy::OnPutToPool() {
  _speed = 0;
  _pace = {};
  _person->Clips().StopAll();
  Object().SetName("Enemy");
  Object().SetActive(false);
}

// ---- Who it is ----

void Enemy::SetInfo(const PlayerInfo& info) {
  _info = info;
  Init();
}

void Enemy::UpdateInfo(const PlayerInfo& info) {
  _info.name = info.name;
  _info.skinId = info.skinId;
  Init();
}

void Enemy::Init() {
  _person->Wear(_info.skinId);
  ShowName();
  Object().SetName("Enemy " + _info.name);
  if (!TurnAndCheckPlace()) Jump();
}

void Enemy::ShowName() {
  constexpr size_t kLongestName = 40;  // a server may tell any
  _nickName->SetText(IsEnemyMuted(_info.id) ? "*******" : std::string(FirstCharacters(_info.name, kLongestName)));
}

// ---- Moving ----

void Enemy::MoveTo(const MultiplayerCamera& camera) {
  _info.camera = camera;
  if (TurnAndCheckPlace()) return;
  const float distance = glm::distance(Object().LocalPosition(), camera.at);
  if (distance >= kTooFast * _pace.MoveTime()) return Jump();
  _speed = std::max(distance / _pace.MoveTime(), kSlowest);
  _pace.OnGlide();
  _person->Clips().CrossFade(PersonModel::Walk);
}

// Turns it to where the player looks. True when it is at the player's place already; then it stands still.
bool Enemy::TurnAndCheckPlace() {
  constexpr float kSamePlace = 0.00001f;
  const MultiplayerCamera& camera = _info.camera;
  Object().SetLocalRotation(FromEuler({0, glm::degrees(Angles::GetAngle(camera.eye.x, camera.eye.z)), 0}));
  const bool isThere = glm::distance(Object().LocalPosition(), camera.at) < kSamePlace;
  if (isThere) StandStill();
  return isThere;
}

void Enemy::Jump() {
  Object().SetLocalPosition(_info.camera.at);
  _pace.OnJump();
  StandStill();
}

void Enemy::StandStill() {
  if (std::exchange(_speed, 0.0f) > 0) _person->Clips().CrossFade(PersonModel::Idle);
}

// Moves that arrive in one batch say nothing about the pace.
void Enemy::Pace::OnGlide() {
  constexpr float kShortest = 0.05f, kLongest = 0.5f;
  const auto interval = float(Time::Seconds() - std::exchange(_lastMoveTime, Time::Seconds()));
  if (interval > kLongest) {
    _moveTime = 3 * _average;
  } else if (interval >= kShortest) {
    _intervals[_count++ % _intervals.size()] = interval;
    _average = std::accumulate(_intervals.begin(), _intervals.end(), 0.0f) / float(std::min(_count, _intervals.size()));
    _moveTime = interval + 2 * _average;
  }
}

void Enemy::Action(ActionType action) {
  ClipPlayer& clips = _person->Clips();
  if (action == ActionType::HoldFinish) return clips.Stop(PersonModel::Dig);
  if (action != ActionType::Click && action != ActionType::HoldStart) return;
  clips.SetMode(PersonModel::Dig, action == ActionType::Click ? Clip::Mode::Once : Clip::Mode::Loop);
  clips.Play(PersonModel::Dig);
}

// ---- Each frame ----

void Enemy::OnFrame() {
  TakeLight();
  if (_speed == 0) return;
  const Vector3 way = _info.camera.at - Object().LocalPosition();
  const float step = _speed * Time::FrameSeconds(), distance = glm::length(way);
  Object().SetLocalPosition(step < distance ? Object().LocalPosition() + way * (step / distance) : _info.camera.at);
  if (step >= distance) StandStill();
}

void Enemy::TakeLight() {
  constexpr float kBeyondAnyRoom = 10'000;  // a peer may tell any place
  const Vector3 place = Object().LocalPosition();
  if (!(glm::length(place) < kBeyondAnyRoom)) return;
  const int level = LightComputer::GetAlphaBlockLightLevel(Vector3i::Scene2MapPosition(place));
  const bool isKnown = level != LightComputer::AlphaBlockLight_SolidCase && level != LightComputer::UNKNOWN_LIGHT;
  if (isKnown) _person->SetLight(level);
}

void Enemy::OnLateFrame() {
  if (_viewer && _nickName->IsActive()) _nickName->Object().SetRotation(_viewer->Rotation());
}
