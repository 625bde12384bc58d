// The light of the world. Each cell has two levels from 0 to 15: what reaches it from the sky and what reaches it from
// blocks that shine. Light loses one level from cell to cell and never passes opaque blocks. A cell at or above the
// height of its column stands in the open sky.
//
//   ComputeLightForChunk     once for each chunk, on a worker
//   ComputeLightOfChanges    what a placed or removed block changes round it; Map calls it
//
// Any thread may call any of these. They change light only, and only of cells whose block is still the one they saw.
// Chunks that are not loaded take and give no light.
#pragma once

#include <mutex>
#include <span>

#include "core/maths/Vector2i.h"
#include "core/maths/Vector3i.h"
#include "engine/Maths.h"
#include "world/BlockData.h"
#include "world/Chunklet.h"

namespace LightComputer {

inline constexpr int MAX_LIGHT = 15;
inline constexpr int MIN_LIGHT = 1;      // the least that is ever computed
inline constexpr int UNKNOWN_LIGHT = 0;  // never computed
inline constexpr int AlphaBlockLight_SolidCase = 255;

// ---- Whole chunks ----
// Sections whose light changed are marked: for colours only, or for a whole new mesh.
void ComputeLightForChunk(Vector2i chunk, Chunklet::DirtyStatus mark);

// ---- Changed blocks ----
// While this is held, no other thread changes light: to be held while a cell and the height of its column change.
[[nodiscard]] std::unique_lock<std::mutex> HoldLight();

struct Change {
  Vector3i position;
  BlockData before;
  int heightBefore;  // of the column
};
void ComputeLightOfChanges(std::span<const Change> changes);

// ---- Questions about a place ----
bool IsSunLight(Vector3i position);  // in the open sky
// What a cell is lit by at this time of day, 1 to 15.
int GetBlockLightLevel(Vector3i position);
// The same for bodies and held items: 255 inside opaque blocks, 0 where light was never computed.
int GetAlphaBlockLightLevel(Vector3i position);

// ---- Time of day ----
// How much darker the sky is than at noon: 0 by day to -11 at night. The sun sets it.
int SkyLightOffset();
void SetSkyLightOffset(int offset);

// ---- How bright a level looks ----
// The dark of the player's choice, which works the more the less light there is. A lower factor is darker.
inline constexpr float MinLightLevelFrom = 0.8f, MinLightLevelTo = 0.845f, MinLightLevelStep = 0.005f;
void SetLightCoef(float factor);
float LightCoef(int level);
Color LightLevelToColor(int level);
float GetLightIntensity(int skyLightOffset);  // of the whole scene
void SetUnknownLightIntensity(int skyLightOffset);

}  // namespace LightComputer
