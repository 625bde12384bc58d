// Darkens the world at night. The light that is stored in the cells never changes with the time of day; what is seen is
// darker by an offset, which this follows the clock with:
//
//   SunLightController sunLight(views, clock);     // in survival, as long as the world is open
//
// When it is gone, it is day.
#pragma once

#include "engine/Event.h"

class ChunkletViews;
class TimeController;

class SunLightController {
 public:
  SunLightController(ChunkletViews& views, TimeController& clock);
  ~SunLightController();

  // From 0 by day to -11 at night, in 20 steps a day, by the tick of the day.
  static int GetLightOffset(int dayTicks);

 private:
  void OnTick();

  ChunkletViews& _views;
  TimeController& _clock;
  Subscription _tick;
};
