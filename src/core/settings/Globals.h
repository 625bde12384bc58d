// What is being played: set by the menu, read by the whole game. Lives as long as the process.
//
// The main thread writes, mostly while no world is open; the first five may be read on any thread.
#pragma once

#include <atomic>
#include <cstdint>
#include <memory>
#include <string>

#include "engine/Errors.h"

class SavedGame;

enum class MapType : uint8_t { Random, Flat, Saved };  // generated, generated flat, loaded from its folder
enum class GameType : int32_t { Survival, Creative };
enum class MobType : uint8_t { Peaceful, Normal };  // without and with monsters
enum class ConvertMapState : int32_t { Ok, DiskFull, Error };

namespace Globals {

inline std::atomic<bool> IsMultiplayerMode = false;  // the world is a room of the room server
inline std::atomic<::MapType> MapType = ::MapType::Random;
inline std::atomic<::MobType> MobType = ::MobType::Normal;
inline std::atomic<::GameType> GameType = ::GameType::Survival;
inline std::atomic<bool> IsGameMode = false;  // a world is open or being converted; false in the menu

inline ConvertMapState ConvertMapStateValue = ConvertMapState::Ok;  // of the last conversion, until the menu shows it
inline std::shared_ptr<::SavedGame> SavedGame;                      // the world to load and save
inline std::string WorldName;                                       // as players see it

inline bool IsSurvival() {
  return GameType == ::GameType::Survival;
}

inline bool IsGenerated() {
  switch (MapType) {
    case ::MapType::Random:
    case ::MapType::Flat:
      return true;
    case ::MapType::Saved:
      return false;
  }
  throw ArgumentOutOfRangeError("MapType");
}

// How far the player reaches, in blocks.
inline float InteractionDistance() {
  return IsSurvival() ? 6 : 10;
}

// Seconds to dig any block in creative; in survival a factor of the block's own.
inline float DigTime() {
  if (IsSurvival()) return 0.75f;
  return IsMultiplayerMode ? 2.2f : 0.3f;
}

}  // namespace Globals
