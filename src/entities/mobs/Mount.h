// What the player can ride. Horse implements it.
#pragma once

#include "engine/Event.h"
#include "engine/Maths.h"

class LivingEntity;
class SceneEntity;

class Mount {
 public:
  static constexpr Vector3 kPassengerOffset{0, 0.45f, 0};  // of the rider on a mount without a saddle

  virtual ~Mount() = default;
  virtual SceneEntity& Body() = 0;
  // The rider steers it. Without a saddle it carries the rider where it likes.
  virtual bool IsSaddled() const = 0;
  virtual bool IsBeingRidden() const = 0;

  virtual void MountTo(LivingEntity& rider) = 0;
  virtual void DismountRidingEntity() = 0;

  // It dies or is about to be disposed: the rider gets off at once, or would be destroyed with it.
  Event<> RiderMustLeave;
  // One was stored with the player on its back.
  static Event<Mount&>& RestoredWithRider() {
    static Event<Mount&> event;
    return event;
  }
};
