// One world that is open, from loading it to leaving it saved. Globals say which world it is, and how a
// new one is to be made; an old one knows that itself.
//
//   Scenes::Register(std::string(Constants::Scenes::Game), BuildGame);
//   ChooseWorld("Home", GameType::Survival, MapType::Random);
//   Scenes::Load(Constants::Scenes::Game);
//
//   game.SetInputState(false);     // a window opens
//   game.QuitToTitle();            // saves everything, then loads the menu
//
// First the land round the player is loaded while the clock stands still. Then he is enabled, and the clock runs.
#pragma once

#include <cstdint>
#include <future>
#include <memory>
#include <optional>
#include <string>

#include "core/TimeController.h"
#include "engine/scene/Component.h"
#include "render/sky/SunLightController.h"
#include "storage/WorldStorage.h"
#include "world/Map.h"
#include "world/blocks/BlockKeeper.h"

class AutoSaver;
class ChunkletViews;
class GameActions;
class MapOptimizer;
class Player;
class PlayerInput;

// Tells Globals which world is to be played.
void ChooseWorld(const std::string& name, GameType game, MapType map);

class Game : public Component {
 public:
  // For new worlds; without one, chance decides.
  static inline std::optional<int32_t> NewWorldSeed;

  // ---- What it holds ----
  ::Map& Map() { return _map; }
  ::Player& Player() { return *_player; }
  PlayerInput& Input() { return *_input; }
  GameActions& Actions() { return *_actions; }
  TimeController& Clock() { return _clock; }
  WorldStorage& Storage() { return *_storage; }

  bool IsOpen() const { return _player; }                       // not when the world is damaged
  bool IsPlaying() const { return _isPlaying && !_isLeaving; }  // loaded, and not being left

  // ---- What happens to it ----
  Event<int> ProgressChanged;               // of loading, in percent
  Event<> Started;                          // the land is there; the player is enabled right after it
  Event<const std::exception&> SaveFailed;  // see SaveFailureText
  static inline Event<> WorldDamaged;       // while it is created: the menu comes next

  // ---- While it is played ----
  // Off while a window is open.
  void SetInputState(bool state);
  // Takes over the settings for the picture and the controls.
  void InitOptions();

  // The two ways on after death: where he fell, or at his bed or the start of the world.
  void Resurrect();
  void Respawn();

  // When the world cannot be saved, the game goes on and says so. While it is still being loaded, nothing is saved.
  void QuitToTitle();

  static constexpr int kFrameOrder = -800;  // the clock, after what has arrived from workers
  void OnCreated() override;
  void OnEarly() override;
  void OnLateFrame() override;
  void OnDestroyed() override;

 private:
  void OpenWorld();
  void MakePlayer();
  void MakeSurroundings();
  void LoadLand();
  Bounds2i Limits() const;
  void OnInitialBuildCompleted();
  void OnPlayerDie();
  void ShowWhatHeSees();
  std::shared_future<void> Save();
  void SetSaveTimer(bool isRunning);
  Routine SaveGameRoutine();

  ::Map _map;
  TimeController _clock;
  std::optional<WorldStorage> _storage;
  Bounds2i _limits{{}, {}};
  std::optional<BlockKeeper> _blocks;
  std::optional<SunLightController> _sunLight;
  Subscription _blockTicks;

  ::Player* _player = nullptr;
  PlayerInput* _input = nullptr;
  GameActions* _actions = nullptr;
  ChunkletViews* _views = nullptr;
  MapOptimizer* _mapOptimizer = nullptr;
  AutoSaver* _autoSaver = nullptr;
  float _darkAreaBrightness = 0;  // the light hears of it only when it changes
  bool _isPlaying = false, _isRespawning = false, _isLeaving = false;
};
