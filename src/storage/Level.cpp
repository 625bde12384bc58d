/*
 * Turns the tags of a level file into a Level and back. FromTags reads the version before the rest
 * that depends on it, the game type and the player's rotation, and then settles position and spawn
 * together, as each can stand in for the other. Many damaged numbers are clamped or replaced, so
 * that the world still opens. The map's x is the scene's x with its sign turned: the player's
 * position changes sign on the way in and out, while spawn points stay in the map's terms.
 */
#include "storage/Level.h"

#include <algorithm>
#include <cmath>
#include <memory>
#include <utility>

#include "core/settings/Constants.h"
#include "core/text/StringUtils.h"
#include "engine/Errors.h"
#include "storage/LevelFile.h"
#include "storage/Tags.h"

namespace {

constexpr int32_t kMapVersion = 2;
constexpr std::string_view kPlatform = "u";
constexpr int kFirstArmorSlot = 100;

// Nobody has walked farther, as a step is lost in rounding there: who woke up beyond could never leave.
constexpr int32_t kFarthest = 1 << 22, kHighestSpawn = 1000;
// What is read is held far above all that play can reach, and far below where sums overflow.
constexpr float kHighestPlayer = 10'000;
constexpr int64_t kLatestTime = int64_t{1} << 50;
constexpr float kMostFood = 1000;
constexpr int32_t kLongestTimer = 1'000'000'000;

constexpr float kDegreesToRadians = 0.017453292f, kRadiansToDegrees = 57.29578f;

// The first number stands before the point, all others behind it: "3.8.7" is 3.87.
std::optional<float> ReadVersion(std::string_view text) {
  // Stays 0 until the first point, and then holds what the last digit was worth: 0.1 for the 8 of
  // "3.8.7" and 0.01 for the 7, as the second point changes nothing. So "3.10" equals "3.1" and
  // comes before "3.9".
  double value = 0, digitValue = 0;  // behind the point
  for (char letter : text) {
    if (letter == '.') {
      if (digitValue == 0) digitValue = 1;
    } else if (letter < '0' || letter > '9') {
      return std::nullopt;
    } else if (digitValue == 0) {
      value = value * 10 + (letter - '0');
    } else {
      digitValue /= 10;
      value += (letter - '0') * digitValue;
    }
  }
  return static_cast<float>(value);
}

// ---- Writing ----

void AddSpawn(NbtCompound& tag, Vector3i position) {
  tag.Add<int32_t>("SpawnX", position.x);
  tag.Add<int32_t>("SpawnY", position.y);
  tag.Add<int32_t>("SpawnZ", position.z);
}

NbtList CreateInventory(const PlayerState& player, bool isSurvival) {
  NbtList inventory(NbtType::Compound);
  const auto& hotBar = player.hotBar;
  // Outside survival the main inventory is left out, but the armor below is stored all the same.
  for (size_t slot = 0; isSurvival && slot < player.mainInventory.size(); slot++) {
    const SharedStack& stack = player.mainInventory[slot];
    if (!stack) continue;
    NbtCompound tag = CreateItemTag(static_cast<uint8_t>(slot), *stack);
    // The hot bar shares its stacks with the main inventory, so a stack's place in it is stored as
    // an extra number on the item.
    const auto hotkey = std::find(hotBar.begin(), hotBar.end(), stack);
    if (hotkey != hotBar.end()) tag.Add<int8_t>("HotkeySlot", static_cast<int8_t>(hotkey - hotBar.begin()));
    inventory.Add(std::move(tag));
  }
  for (size_t slot = 0; slot < player.armorInventory.size(); slot++) {
    const SharedStack& stack = player.armorInventory[slot];
    // Armor goes into the same list, told apart by its numbers: the second piece gets 100 + 1 =
    // 101, and ReadInventory takes the 100 off again.
    if (stack) inventory.Add(CreateItemTag(static_cast<uint8_t>(kFirstArmorSlot + slot), *stack));
  }
  return inventory;
}

NbtCompound CreatePlayer(const PlayerState& player, bool isSurvival) {
  const Vector3 angles = ToEuler(player.rotation);
  NbtList effects(NbtType::Compound);
  for (const PotionEffect& effect : player.activeEffects) {
    NbtCompound tag;
    tag.Add<int8_t>("Id", static_cast<int8_t>(effect.potionId));
    tag.Add<int32_t>("Duration", effect.duration);
    tag.Add<int8_t>("Amplifier", static_cast<int8_t>(effect.amplifier));
    effects.Add(std::move(tag));
  }

  NbtCompound tag;
  tag.Add<int64_t>("SleepTimer", 0);
  tag.Add<int8_t>("OnGround", player.isGravity);
  tag.Add<int16_t>("HurtTime", 0);
  tag.Add<int16_t>("Health", static_cast<int16_t>(player.health));
  tag.Add<int16_t>("foodLevel", player.foodLevel);
  tag.Add<float>("foodSaturationLevel", player.foodSaturationLevel);
  tag.Add<float>("foodExhaustionLevel", player.foodExhaustionLevel);
  tag.Add<int32_t>("foodTimer", player.foodTimer);
  tag.Add<int32_t>("Dimension", 0);
  tag.Add<int16_t>("Air", 300);
  // Fixed here; the player's real choice is stored beside this tag by ToBytes, where FromTags
  // reads it.
  tag.Add<int16_t>("CurrentItem", -1);
  AddSpawn(tag, player.spawnBedPosition);
  tag.Add<int16_t>("AttackTime", 0);
  tag.Add<int8_t>("Sleeping", 0);
  tag.Add<int16_t>("Fire", 0);
  tag.Add<float>("FallDistance", 0);
  tag.Add<int32_t>("Score", 0);
  tag.Add<int16_t>("DeathTime", 0);
  const Vector3 position = player.position, motion = player.motion;
  tag.Add<NbtList>("Pos", NbtList::Of<double>({-position.x, position.y, position.z}));
  tag.Add<NbtList>("Motion", NbtList::Of<double>({motion.x, motion.y, motion.z}));
  // The turn around y comes first and with its sign changed, in radians. Angles of x = 10 and y =
  // 90 degrees give about -1.571 and 0.175, which ReadPlayer turns back into 10 and 90; the third
  // angle is not kept.
  tag.Add<NbtList>("Rotation", NbtList::Of<float>({-angles.y * kDegreesToRadians, angles.x * kDegreesToRadians}));
  tag.Add<NbtList>("Inventory", CreateInventory(player, isSurvival));
  tag.Add<NbtList>("ActiveEffects", std::move(effects));
  return tag;
}

// ---- Reading ----

bool HasAll(const NbtCompound& tag, std::initializer_list<std::string_view> names) {
  const auto has = [&](std::string_view name) {
    return std::any_of(tag.Tags().begin(), tag.Tags().end(), [=](const NbtTag& other) { return other.name == name; });
  };
  return std::all_of(names.begin(), names.end(), has);
}

Vector3i ReadSpawn(const NbtCompound& tag, Vector3i otherwise) {
  // All three or none, so that a point is never mixed from stored and other numbers.
  if (!HasAll(tag, {"SpawnX", "SpawnY", "SpawnZ"})) return otherwise;
  const Vector3i spawn(tag.Number<int32_t>("SpawnX"), tag.Number<int32_t>("SpawnY"), tag.Number<int32_t>("SpawnZ"));
  // Compares with both ends instead of using std::abs, which overflows for the lowest int32_t.
  const auto isWithin = [](int32_t number, int32_t most) { return -most < number && number < most; };
  const bool isSomewhere =
      isWithin(spawn.x, kFarthest) && isWithin(spawn.y, kHighestSpawn) && isWithin(spawn.z, kFarthest);
  return isSomewhere ? spawn : otherwise;
}

float ReadFood(const NbtCompound& tag, const char* name) {
  const auto level = tag.Number<float>(name);
  // Infinity is held at 1000, and a negative level becomes 0.
  return level > 0 ? std::min(level, kMostFood) : 0;  // also when it is not a number
}

int32_t ReadTimer(const NbtCompound& tag, const char* name) {
  return std::clamp(tag.Number<int32_t>(name), 0, kLongestTimer);
}

void ReadInventory(const NbtCompound& tag, PlayerState& player) {
  ForEachTag(tag, "Inventory", [&](const NbtCompound& item) {
    const SharedStack stack = ReadItemTag(item);
    // An item without a hotkey gets 255, which the size check below then turns away.
    const size_t slot = item.Number<uint8_t>("Slot"), hotkey = item.Number<uint8_t>("HotkeySlot", 255);
    if (slot < kFirstArmorSlot) {
      // A slot beyond the inventory makes at() throw instead of writing past its end.
      player.mainInventory.at(slot) = stack;
    } else {
      player.armorInventory.at(slot - kFirstArmorSlot) = stack;
    }
    if (hotkey < player.hotBar.size()) player.hotBar[hotkey] = stack;
  });
}

void ReadPlayer(const NbtCompound& tag, PlayerState& player, bool hasRotation) {
  if (const auto* rotation = tag.Find<NbtList>("Rotation"); rotation && hasRotation) {
    const Vector2 angles = ToVector2(*rotation) * kRadiansToDegrees;
    // The sum is not finite as soon as one of the angles is not, so one check covers both; the
    // rotation then stays as it was.
    if (std::isfinite(angles.x + angles.y)) player.rotation = FromEuler({angles.y, -angles.x, 0});
  }
  player.isGravity = tag.Number<int>("OnGround", 1) == 1;
  player.health = tag.Number<int16_t>("Health", 20);
  // Taken only as a whole: if one of the four is missing, the player keeps the values from the
  // start.
  if (HasAll(tag, {"foodLevel", "foodSaturationLevel", "foodExhaustionLevel", "foodTimer"})) {
    player.foodLevel = tag.Number<int16_t>("foodLevel");
    player.foodSaturationLevel = ReadFood(tag, "foodSaturationLevel");
    player.foodExhaustionLevel = ReadFood(tag, "foodExhaustionLevel");
    player.foodTimer = ReadTimer(tag, "foodTimer");
  }
  player.spawnBedPosition = ReadSpawn(tag, player.spawnBedPosition);
  ReadInventory(tag, player);
  ForEachTag(tag, "ActiveEffects", [&](const NbtCompound& effect) {
    player.activeEffects.push_back(
        {effect.Number<uint8_t>("Id"), ReadTimer(effect, "Duration"), effect.Number<uint8_t>("Amplifier")});
  });
}

}  // namespace

// ---- Versions ----

VersionPlatform VersionPlatform::Parse(std::string_view buildVersion) {
  const size_t border = buildVersion.find('_');
  if (border == std::string_view::npos) return {};
  const std::string_view version = buildVersion.substr(0, border), rest = buildVersion.substr(border + 1);
  // Ends at the next underscore, if there is one: "3.8.7_u" and "3.8.7_u_x" both give 3.87 and
  // "u".
  const std::string platform(rest.substr(0, rest.find('_')));
  // With nothing before the underscore the platform alone decides: "_J" counts as 2.8 and any
  // other as 1.2. Its letters are kept as they were, since the lower case serves the comparison
  // only.
  if (version.empty()) return {StringUtils::ToLower(platform) == "j" ? 2.8f : 1.2f, platform};
  const std::optional<float> number = ReadVersion(version);
  return number ? VersionPlatform{*number, platform} : VersionPlatform();
}

// ---- The whole ----

std::optional<Level> Level::Load(const std::filesystem::path& levelFile) {
  const std::optional<NbtCompound> root = LevelFile::Read(levelFile);
  return root ? std::optional(FromTags(*root)) : std::nullopt;
}

Level Level::FromTags(const NbtCompound& root) {
  const auto& data = root.Get<NbtCompound>("Data");
  const auto& playerTag = data.Get<NbtCompound>("Player");
  Vector3 stored = ToVector3(playerTag.Get<NbtList>("Pos"));  // in the map
  // Keeps a great height from spoiling the check of the whole position below. A value that is not
  // a number passes through here and fails there.
  stored.y = std::clamp(stored.y, -kHighestPlayer, kHighestPlayer);
  Level level;
  level.time = std::clamp<int64_t>(data.Number<int64_t>("Time", 0), 0, kLatestTime);
  level.seed = data.Number<int32_t>("RandomSeed", 0);
  level.mapVersion = data.Number<int32_t>("MapVersion", -1);
  if (const auto* version = data.Find<std::string>("BuildVersion")) level.version = VersionPlatform::Parse(*version);

  // Numbers that name nothing come from damage.
  const int mapType = data.Number<uint8_t>("MapType", static_cast<uint8_t>(MapType::Saved));
  // Relies on Saved being the highest number of the enumeration; whatever lies above it becomes
  // Saved.
  level.mapType = mapType <= static_cast<int>(MapType::Saved) ? static_cast<MapType>(mapType) : MapType::Saved;
  level.mobType = data.Number<uint8_t>("MobType", 0) == 0 ? MobType::Peaceful : MobType::Normal;
  // Needs the version from above: a world of another version opens as creative whatever its
  // GameType says.
  const bool isSurvival = level.version.IsCurrent() && data.Number<int32_t>("GameType", 0) == 0;
  level.gameType = isSurvival ? GameType::Survival : GameType::Creative;

  ReadPlayer(playerTag, level.player, level.version.IsCurrent());
  level.player.currentItem = data.Number<int16_t>("CurrentItem", -1);
  // The three are summed, so x = 3,000,000 and z = 2,000,000 are already too far for the limit of
  // 4,194,304. A value that is not a number makes the comparison false as well. The check must
  // precede the conversion to whole numbers, which is undefined for floats out of range.
  const bool isSomewhere = std::abs(stored.x) + std::abs(stored.y) + std::abs(stored.z) < float{kFarthest};
  level.player.spawnWorldPosition = ReadSpawn(data, isSomewhere ? Vector3i(stored) : Vector3i());
  // The spawn is settled first, as it replaces a position that cannot be used; the position in
  // turn replaced a spawn that was missing or out of range.
  level.player.position = isSomewhere ? Vector3(-stored.x, stored.y, stored.z)
                                      : Vector3i::Map2ScenePosition(level.player.spawnWorldPosition);
  return level;
}

Bytes Level::ToBytes() const {
  NbtCompound data;
  data.Add<int64_t>("Time", time);
  // Number, underscore, platform: the form that VersionPlatform::Parse takes apart again.
  data.Add<std::string>("BuildVersion", std::string(Constants::ClientVersion) + "_" + std::string(kPlatform));
  data.Add<int64_t>("RandomSeed", seed);
  data.Add<int32_t>("MapVersion", kMapVersion);
  data.Add<NbtCompound>("Player", CreatePlayer(player, gameType == GameType::Survival));
  data.Add<int16_t>("CurrentItem", static_cast<int16_t>(player.currentItem));
  data.Add<int32_t>("MapType", static_cast<int32_t>(mapType));
  data.Add<int32_t>("MobType", static_cast<int32_t>(mobType));
  data.Add<int32_t>("GameType", static_cast<int32_t>(gameType));
  AddSpawn(data, player.spawnWorldPosition);
  // FromTags looks for everything below this one "Data" tag, so the names and the nesting must
  // stay the same on both sides.
  NbtCompound root;
  root.Add<NbtCompound>("Data", std::move(data));
  return WriteNbt(root);
}
