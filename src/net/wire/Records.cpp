/*
 * Derives, checks and orders the values in records. BlockInfo::At splits a position without
 * checking it, so IsInRoom has to be asked whether the result lies in the room. The room
 * comparators share IsBefore and differ only in the rank they give it.
 */
#include "net/wire/Records.h"

#include <algorithm>
#include <array>
#include <cmath>

#include "core/text/StringUtils.h"

namespace {

// The higher rank comes first, and equal ranks go by name without regard to case. Rooms that
// differ only in case are equivalent, neither before the other.
bool IsBefore(int64_t rankOfA, int64_t rankOfB, const RoomPack& a, const RoomPack& b) {
  if (rankOfA != rankOfB) return rankOfA > rankOfB;
  return StringUtils::ToLower(a.name) < StringUtils::ToLower(b.name);
}

}  // namespace

bool MultiplayerCamera::IsFinite() const {
  return std::ranges::all_of(std::array{at.x, at.y, at.z, eye.x, eye.y, eye.z},
                             [](float x) { return std::isfinite(x); });
}

// The low four bits are the place in the chunk and the rest is the chunk, also below zero: 35 is 3
// in chunk 2, and -1 is 15 in chunk -1.
BlockInfo BlockInfo::At(Vector3i position, uint8_t blockType, uint8_t blockData) {
  return {.x = int16_t(position.x & 15),
          .y = int16_t(position.y),
          .z = int16_t(position.z & 15),
          .chunkX = int16_t(position.x >> 4),
          .chunkZ = int16_t(position.z >> 4),
          .blockType = blockType,
          .blockData = blockData};
}

bool BlockInfo::IsInRoom() const {
  const auto isBelow = [](int value, int limit) { return value >= 0 && value < limit; };
  return isBelow(x, kBlocksPerChunk) && isBelow(z, kBlocksPerChunk) && isBelow(y, kHeight) &&
         isBelow(chunkX, kChunksAcross) && isBelow(chunkZ, kChunksAcross);
}

bool RoomComparatorByEntranceCount(const RoomPack& a, const RoomPack& b) {
  return IsBefore(a.entrancesNumber, b.entrancesNumber, a, b);
}

bool RoomComparatorByUsers(const RoomPack& a, const RoomPack& b) {
  return IsBefore(a.userCount, b.userCount, a, b);
}

bool RoomComparatorByRaiting(const RoomPack& a, const RoomPack& b) {
  return IsBefore(a.rating, b.rating, a, b);
}

bool RoomComparatorByName::operator()(const RoomPack& a, const RoomPack& b) const {
  const auto placeIn = [lowerKey = StringUtils::ToLower(key)](const RoomPack& room) -> int64_t {
    const std::string name = StringUtils::ToLower(room.name);
    const size_t place = name.find(lowerKey);
    return place == name.npos ? -1 : int64_t(StringUtils::ToUtf16(name.substr(0, place)).size());
  };
  return IsBefore(-placeIn(a), -placeIn(b), a, b);
}
