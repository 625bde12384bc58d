/*
 * Turns the tick of the day into an offset in LightComputer and has the shown sections recoloured
 * when it changes. That offset is shared state which outlives this object, so the destructor sets
 * it back to 0.
 */
#include "render/sky/SunLightController.h"

#include "core/TimeController.h"
#include "render/streaming/ChunkletViews.h"
#include "world/LightComputer.h"

namespace {

void Apply(int offset) {
  LightComputer::SetSkyLightOffset(offset);
  LightComputer::SetUnknownLightIntensity(offset);
}

}  // namespace

SunLightController::SunLightController(ChunkletViews& views, TimeController& clock) : _views(views), _clock(clock) {
  Apply(GetLightOffset(clock.DayTicks()));
  _tick = clock.Tick.Subscribe([this] { OnTick(); });
}

SunLightController::~SunLightController() {
  Apply(0);
}

int SunLightController::GetLightOffset(int dayTicks) {
  constexpr int kNight = -11, kTicksPerStep = 200;
  if (dayTicks < TimeController::EveningStart) return 0;
  // Division drops the fraction, so 11999 still gives 0, 12000 gives -1 and 12800 gives -5.
  if (dayTicks < TimeController::NightStart) return (11800 - dayTicks) / kTicksPerStep;
  if (dayTicks < TimeController::MorningStart) return kNight;
  return (dayTicks - 22000) / kTicksPerStep + kNight;
}

void SunLightController::OnTick() {
  const int offset = GetLightOffset(_clock.DayTicks());
  if (offset == LightComputer::SkyLightOffset()) return;
  // The offset must be set before Relight, so that the new colours are made with it.
  Apply(offset);
  _views.Relight();
}
