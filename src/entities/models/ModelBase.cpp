/*
 * Keeps the light level of a body and has it show a colour only when that differs from the last
 * one shown.
 */
#include "entities/models/ModelBase.h"

#include <utility>

#include "world/LightComputer.h"

void ModelBase::OnStarted() {
  SetLight(LightComputer::MAX_LIGHT + LightComputer::SkyLightOffset());
}

void ModelBase::SetLight(int level) {
  // Stored first, since ShowLight may read it through GetLight.
  _light = level;
  const Color color = LightComputer::LightLevelToColor(level);
  // The first call gets through with any colour, as _shownLight is still empty.
  if (std::exchange(_shownLight, color) != color) ShowLight(color);
}
