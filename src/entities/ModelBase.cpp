/*
 * Starts a model at the greatest light level plus the sky light's offset.
 */
#include "entities/ModelBase.h"

#include "world/LightComputer.h"

void ModelBase::OnStarted() {
  SetLight(LightComputer::MAX_LIGHT + LightComputer::SkyLightOffset());
}
