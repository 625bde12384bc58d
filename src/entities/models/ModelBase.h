// The body of an entity, on a child of its object: all that its logic knows of how it looks.
//
//   model.SetLight(12);
//   float seconds = model.Play("Walk");
//
// A model that cannot do something does nothing and answers 0. Kinds: ImportedModel and HumanoidModel for creatures,
// GeneratedModel for items and blocks.
#pragma once

#include <optional>
#include <string>
#include <string_view>

#include "engine/Maths.h"
#include "engine/scene/Component.h"
#include "entities/models/ModelAnimation.h"

class ModelBase : public Component {
 public:
  // ---- Light ----
  // 0 to 15. The body is tinted when that looks different: the player may choose another dark.
  void SetLight(int level);
  int GetLight() const { return _light; }
  // Until the light changes.
  virtual void SetColor(Color /*color*/) {}

  // ---- Movements; each returns how many seconds they take ----
  // Warns of a missing one when asked to.
  virtual float Play(std::string_view /*name*/, float /*speed*/ = 1, bool /*checkExistence*/ = true) { return 0; }
  // One after another.
  virtual float PlayAll(const ClipNames& /*names*/) { return 0; }
  virtual float PlayDie() { return 0; }
  virtual bool IsPlaying(std::string_view /*name*/) const { return false; }
  virtual void Stop() {}

  // ---- Skins ----
  virtual int SkinCount() const { return 0; }
  virtual void SetSkin(int /*index*/) {}

  void OnStarted() override;  // takes the light of the day

 protected:
  virtual void ShowLight(Color color) { SetColor(color); }

 private:
  int _light = 0;
  std::optional<Color> _shownLight;
};
