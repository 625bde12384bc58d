// One world that is open, from loading it to leaving it saved. Globals say which world it is, and how a
// new one is to be made; an old one knows that itself.
//
//   ChooseWorld("Home", GameType::Survival, MapType::Random);
//   Scenes::Load(Constants::Scenes::Empty);                  // which adds the game's scene: see BuildGame.cpp
//
//   game.Close();
//   const std::optional<std::string> failure = co_await game.SaveGame();
//
// First the land round the player is loaded while the clock stands still; then he is enabled. The Game knows no window,
// and leaves input, HUD and clock to PlayState. A room is always creative; its land is neither generated nor saved by
// itself.
#pragma once

#include <cstdint>
#include <future>
#include <memory>
#include <optional>
#include <string>

#include "core/TimeController.h"
#include "engine/scene/Answer.h"
#include "engine/scene/Component.h"
#include "render/sky/SunLightController.h"
#include "storage/WorldStorage.h"
#include "world/Map.h"
#include "world/blocks/BlockKeeper.h"

class AutoSaver;
class BlockCursor;
class ChunkletViews;
class FingerGesturesWrapper;
class HeldItem;
class MapGenerator;
class MapOptimizer;
class Player;
class PlayerInput;
class SurvivalController;

// Tells Globals which world a single player is to play.
void ChooseWorld(const std::string& name, GameType game, MapType map);

class Game : public Component {
 public:
  // For new worlds; without one, chance decides.
  static inline std::optional<int32_t> NewWorldSeed;

  // ---- What it holds ----
  ::Map& Map() { return _map; }
  ::Player& Player() { return *_player; }
  PlayerInput& Input() { return *_input; }
  FingerGesturesWrapper& Gestures() { return *_gestures; }
  HeldItem& Hand() { return *_hand; }
  BlockCursor& Cursor() { return *_cursor; }
  SurvivalController* Survival() { return _survival; }  // none in creative games
  TimeController& Clock() { return _clock; }
  WorldStorage& Storage() { return *_storage; }

  bool IsOpen() const { return _player; }
  const char* Fault() const { return _fault; }                 // the term that tells why it is not open
  bool IsPlaying() const { return _isPlaying && !_isClosed; }  // loaded, and not being left
  bool IsReadOnly() const;                                     // for a guest of such a room

  // ---- What happens to it, in this order ----
  Event<int> ProgressChanged;               // of loading, in percent
  Event<> LandShown, LandReady;             // the first view is built; and two seconds later
  Event<> Started;                          // right after that; then the player is enabled
  Event<const std::exception&> SaveFailed;  // during play; see SaveFailureText
  Event<> Closing;                          // what is not to be in the world's picture hides now

  // ---- While it is played ----
  // Takes over the settings for the picture and the player's steps.
  void InitOptions();
  // For what is to be paid for: saves as the auto-saver would, and returns only when that has ended. The answer is
  // none, or what to tell the player when the disk has refused the world. While the world loads nobody can pay, and
  // nothing is saved: what a restored wallet brings then belongs to the next save.
  std::optional<std::string> SaveAndWait();
  // A sleeping player lies in the floor below the bed, and is stored as standing where he will get up.
  struct Pose {
    Vector3 position;
    Quaternion rotation;
  };
  std::optional<Pose> PoseBeforeSleep;

  // After death. Resurrect is where the player fell, and saves that with SaveAndWait; after a refusal he is as dead as
  // before. Respawn is at the bed or the start of the world: it loads the land there first, and then raises the
  // player's RespawnAction.
  std::optional<std::string> Resurrect();
  void Respawn();

  // ---- Leaving ----
  // For good: nothing hurts the player, and no land is loaded or saved by itself any more.
  void Close();
  // After Close: takes the picture and saves everything. A room's world then becomes `keepAs`, in place of the one that
  // is there. The answer is none, or what to tell the player; it may be tried again.
  Answer<std::optional<std::string>> SaveGame(std::optional<SavedGame> keepAs = {});

  static constexpr int kFrameOrder = -800;  // the clock, after what has arrived from workers
  void OnCreated() override;
  void OnEarly() override;
  void OnLateFrame() override;
  void OnQuit() override;
  void OnDestroyed() override;

 private:
  PlayerState StoredPlayer() const;
  void OpenWorld();
  void MakePlayer();
  void MakeSurroundings();
  void LoadLand();
  std::unique_ptr<MapGenerator> MakeGenerator(int32_t seed);
  Bounds2i Limits() const;
  void OnInitialBuildCompleted();
  void FollowCamera();
  void SetSaveTimer(bool isRunning);
  std::shared_future<void> Save();
  void SaveScreenshot();
  Routine SaveGameRoutine(std::optional<SavedGame> keepAs);
  void Keep(const SavedGame& game);

  ::Map _map;
  TimeController _clock;
  std::optional<WorldStorage> _storage;
  Bounds2i _limits{{}, {}};
  std::optional<BlockKeeper> _blocks;
  std::optional<SunLightController> _sunLight;
  Subscription _blockTicks, _memoryWarning;
  Question<std::optional<std::string>> _lastSave;

  const char* _fault = nullptr;
  ::Player* _player = nullptr;
  PlayerInput* _input = nullptr;
  FingerGesturesWrapper* _gestures = nullptr;
  HeldItem* _hand = nullptr;
  BlockCursor* _cursor = nullptr;
  SurvivalController* _survival = nullptr;
  ChunkletViews* _views = nullptr;
  MapOptimizer* _mapOptimizer = nullptr;
  AutoSaver* _autoSaver = nullptr;
  float _darkAreaBrightness = 0;  // the light hears of it only when it changes
  bool _isPlaying = false, _isClosed = false;
};
