#include "game/flows/Sleep.h"

#include <fmt/format.h>

#include "core/log/SLogger.h"
#include "core/text/LanguageWrapper.h"
#include "engine/Random.h"
#include "entities/mobs/Mob.h"
#include "entities/mobs/MobTypes.h"
#include "game/Game.h"
#include "game/PlayState.h"
#include "hud/HUD.h"
#include "hud/chat/OnScreenMessagesWnd.h"
#include "player/Player.h"
#include "player/SurvivalController.h"
#include "world/blocks/BedBlock.h"
#include "world/blocks/BlockIds.h"

void Sleep::OnCreated() {
  if (!_game.Survival()) return;
  Listen(Block::Clicked(), [this](uint8_t id, Vector3i position, int metadata) {
    if (id == BlockSet::BED_ID) OnBedClicked(position, metadata);
  });
  Listen(_game.Survival()->PlayerDie, [this] {
    if (!IsSleeping()) return;
    _night.Stop();
    GetUp();
  });
}

void Sleep::OnBedClicked(Vector3i bed, int metadata) {
  const Player& player = _game.Player();
  if (IsSleeping()) return;
  if (player.CanSleep()) return void(_night = Start(Night(bed, metadata)));
  const char* reason = player.IsEnemyNearby() ? "Constants.Messages.YouCantSleepMonstersNearby"
                                              : "Constants.Messages.YouCanOnlySleepAtNight";
  _hud.SystemMessagesWnd().Add(LanguageWrapper::Get(reason), Theme::Accent);
}

Routine Sleep::Night(Vector3i bed, int metadata) {
  constexpr float kFallingAsleep = 1.5f, kAsleep = 0.5f;
  constexpr int kDawn = 23399;
  LieDown(bed, metadata);
  _hud.Fading(true, kFallingAsleep);
  const bool isDisturbed = NeedToWakeUp();
  TimeController& clock = _game.Clock();
  const int64_t dawn = clock.Ticks() - clock.DayTicks() + kDawn;
  co_await Seconds(kFallingAsleep);
  if (!isDisturbed) clock.Init(dawn);
  co_await Seconds(kAsleep);
  GetUp();
}

void Sleep::LieDown(Vector3i bed, int metadata) {
  Player& player = _game.Player();
  _playState.SetInputState(false);
  player.DismountRidingEntity();
  _game.PoseBeforeSleep = {player.Position(), player.HeadRotation()};
  player.SetPosition(bed - Vector3i(0, 1, 0));
  player.NoClip = true;  // he lies in the floor
  player.SpawnBedPosition = bed;
  player.Look(LookRotation(-Vector3i::Map2ScenePosition(BedBlock::GetDirectionV3i(metadata))));
  player.IsGravity = false;
  player.Motion = Vector3(0);
}

void Sleep::GetUp() {
  constexpr float kWakingUp = 0.5f;
  Player& player = _game.Player();
  if (_visitor) _visitor->SetActive(true);
  _visitor = nullptr;
  const Game::Pose pose = *std::exchange(_game.PoseBeforeSleep, std::nullopt);
  player.SetPosition(pose.position);
  player.NoClip = false;
  player.Look(pose.rotation);
  player.IsGravity = true;
  _hud.Fading(false, kWakingUp);
  _playState.SetInputState(true);
}

// ---- The visitor ----

bool Sleep::NeedToWakeUp() {
  constexpr float kChance = 0.05f;
  constexpr int kNearest = 3, kFarthest = 9;
  Mob* mob = Random::Float(0, 1) < kChance ? GetFirstAggressiveMob() : nullptr;
  if (!mob) return false;
  SLogger::Log("Moving: " + mob->Object().Name());

  const Player& player = _game.Player();
  if (!player.OwnerChunk()) return false;
  const int dx = player.OwnerChunk()->Randomizer().Next(kNearest, kFarthest + 1);
  const int dz = player.OwnerChunk()->Randomizer().Next(kNearest, kFarthest + 1);
  const Vector3 place = player.Position() + Vector3(dx, 0, dz);
  const Vector3i column = Vector3i::Scene2MapPosition(place);
  const ChunkPtr chunk = _game.Map().GetChunk(Chunk::ToChunkPosition(column));
  if (chunk->IsStub()) return false;
  const Vector3i local = Chunk::ToLocalPosition(column);
  const int height = chunk->Height(local.x, local.z);
  SLogger::Log(fmt::format("DeltaX: {}; DeltaY: {}; DeltaZ: {}", dx, height, dz));
  mob->SetPosition(Vector3(place.x, height, place.z));
  _visitor = &mob->Object();
  _visitor->SetActive(false);
  return true;
}

Mob* Sleep::GetFirstAggressiveMob() const {
  for (const ChunkPtr& chunk : _game.Map().Chunks()) {
    for (Entity* entity : chunk->Entities()) {
      if (!entity->Type().Is(MobTypes::Hostile)) continue;
      auto* mob = static_cast<Mob*>(entity);
      if (!mob->IsDead() && mob->Senses().CanSee(_game.Player())) return mob;
    }
  }
  return nullptr;
}
