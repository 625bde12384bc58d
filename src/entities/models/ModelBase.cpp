#include "entities/models/ModelBase.h"

#include "world/LightComputer.h"

void ModelBase::OnStarted() {
  SetLight(LightComputer::MAX_LIGHT + LightComputer::SkyLightOffset());
}
