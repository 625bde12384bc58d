// The body of a creature, built by a plan: bones to move, a skin, and layers such as a fleece. All of it takes its
// colour from the light.
//
//   ImportedModel& model = BodyModel::Make<ImportedModel>(object, "sheep");    // models/sheep.txt, clips/sheep.txt
//   model.SetLayerVisible("Fleece", false);
#pragma once

#include <memory>
#include <string>
#include <string_view>
#include <vector>

#include "engine/drawing/Material.h"
#include "engine/scene/SceneObject.h"
#include "entities/models/ModelBase.h"

class Body;
class ClipPlayer;
struct BodyPlan;
struct ClipSet;

class BodyModel : public ModelBase {
 public:
  explicit BodyModel(std::string_view name) : _name(name) {}
  // On a new child of an entity's object.
  template <typename Model>
  static Model& Make(SceneObject& entity, std::string_view name) {
    return SceneObject::Create("Model", &entity).Add<Model>(name);
  }

  void SetLayerVisible(std::string_view name, bool isVisible);
  // Plain white in place of its skin, for blinking.
  void SetWhite(bool isWhite);

  int SkinCount() const override;
  void SetSkin(int index) override;
  void SetColor(Color color) override;
  // It lies there for half a second after its clip, and then stays as it is.
  float PlayDie() override;
  void OnCreated() override;

 protected:
  const std::string& Name() const { return _name; }
  const ClipSet& Clips() const;
  float PaceOf(std::string_view clip) const;  // the young walk with quicker steps
  // Lets the player move the bones only while a camera sees the body.
  void PoseWhileInView(ClipPlayer& player);
  void Hide();
  void RequireName(std::string_view clip) const;  // throws MissingArgumentError for an empty one
  void WarnOfMissing(std::string_view clip) const;

 private:
  Material& MaterialOf(size_t layer) const;

  std::string _name;
  const BodyPlan* _plan = nullptr;
  std::vector<Body*> _layers;  // as in the plan; on the same object
};
