/*
 * Shows the bodies of creatures on the meadow without spawning the creatures themselves. Make
 * builds a body from its name, measures it and sets it on the stage as an Exhibit, which can then
 * change its skin and work out a viewpoint that fits its size. DrawCreatures lines up all rows for
 * one picture, while DrawBodies and DrawClips keep one body on the stage at a time and destroy it
 * before the next. The meadow is shown first in each of the three.
 */
#include "Creatures.h"

#include <cctype>

#include "MovingThings.h"
#include "engine/animation/Clip.h"
#include "engine/drawing/Camera.h"
#include "engine/platform/Folders.h"
#include "entities/models/BodyPlan.h"
#include "entities/models/ImportedModel.h"

namespace {

constexpr Vector3 kStage{0, kGround, 0};

// The model is not owned here: it goes with its scene object, so an Exhibit is of no use once that
// object is destroyed.
struct Exhibit {
  std::string name;
  BodyModel* model;
  Box bounds;  // at rest, from its feet

  // The saddle goes with the second half of the skins, the collar with the last one.
  void Dress(int skin) const {
    model->SetSkin(skin);
    // With four skins the saddle shows on 2 and 3 and the collar on 3. With a single skin both
    // conditions hold for skin 0.
    model->SetLayerVisible("Saddle", skin >= model->SkinCount() / 2);
    model->SetLayerVisible("Collar", skin == model->SkinCount() - 1);
  }

  Eye SeenFrom(Vector3 way, float distance = 1.75f) const {
    const Vector3 middle = kStage + bounds.Center();
    // The distance counts in diagonals of the bounds, so large and small bodies fill the picture
    // alike. A box of 1 by 2 by 2 has a diagonal of 3 and is seen from 5.25 away. This holds only
    // while the body is where Make put it.
    return Eye::Towards(middle + Normalized(way) * glm::length(bounds.Size()) * distance, middle);
  }
};

Exhibit Make(std::string name) {
  // The name is a copy and may be changed. The cast to unsigned char is needed because tolower is
  // undefined for negative values.
  for (char& letter : name) letter = static_cast<char>(std::tolower(static_cast<unsigned char>(letter)));
  SceneObject& stand = SceneObject::Create(name);
  const bool moves = Folders::HasAsset(BodyPlan::Get(name).clipsFile);
  Exhibit exhibit{name, moves ? &BodyModel::Make<ImportedModel>(stand, name) : &BodyModel::Make<BodyModel>(stand, name),
                  kEmptyBox};
  SceneObject& object = exhibit.model->Object();
  // The box starts empty and grows around each layer. It is measured before the body moves to the
  // stage, as SeenFrom adds kStage itself.
  for (const Renderer* layer : object.FindAllInChildren<Renderer>()) Include(exhibit.bounds, layer->Bounds());
  // Brings the lowest point to height 0: a body whose box begins at 0.4 is moved down by 0.4.
  const Vector3 lift(0, -exhibit.bounds.min.y, 0);  // of what flies
  exhibit.bounds = {exhibit.bounds.min + lift, exhibit.bounds.max + lift};
  object.SetLocalPosition(kStage + lift);
  exhibit.Dress(0);
  exhibit.model->SetLight(15);
  return exhibit;
}

struct Row {
  // The depth is a z from the stage, and larger is nearer to the camera of DrawCreatures. The gap
  // is added to the width of each body.
  float depth, gap;
  std::vector<std::string> names;
};
// clang-format off
const Row kRows[] = {
    { 3.4f, 0.30f, {"chick", "chicken", "ostrichbaby", "rabbitchild", "rabbit", "piglet", "pig", "cat", "ocelotkitten", "ocelot", "wolfling"}},
    { 1.0f, 0.25f, {"turkey", "lamb", "goatling", "calf", "camelbaby", "dog", "wolf", "scorpion", "spider", "creeper"}},
    {-2.0f, 0.30f, {"sheep", "goat", "cow", "foal", "zombiebaby", "zombiepigmanbaby", "slime", "magmacube", "blaze"}},
    {-6.0f, 0.45f, {"ostrich", "camel", "horse", "zombie", "zombiepigman", "skeleton", "pumpkinhead", "witch", "enderman", "ghast"}},
};
// clang-format on

void LineUp(const Row& row) {
  std::vector<Exhibit> exhibits;
  float width = 0;
  for (const std::string& name : row.names) {
    exhibits.push_back(Make(name));
    width += exhibits.back().bounds.Size().x + row.gap;
  }
  // The camera looks from positive z, where larger x is to the left, so the first name starts
  // there. The widths had to be summed before, to centre the row. With rooms of 2 and 1, left is
  // 1.5 and the bodies stand at 0.5 and -1.
  float left = width / 2;
  for (const Exhibit& exhibit : exhibits) {
    const float room = exhibit.bounds.Size().x + row.gap, x = left - room / 2;
    exhibit.model->Object().SetLocalPosition(kStage + Vector3(x, 0, row.depth));
    // The turn changes along the row: 12 degrees at x 4, 32 at x -4.
    exhibit.model->Object().SetLocalRotation(FromEuler({0, 22 - x * 2.5f, 0}));
    left -= room;
  }
}

}  // namespace

Sheet DrawCreatures(Meadow& meadow) {
  meadow.Show();
  for (const Row& row : kRows) LineUp(row);
  Sheet sheet(1, 2000, 1200);
  sheet.Add(Eye::Towards(kStage + Vector3(0, 7.5f, 15), kStage + Vector3(0, 1, -1.6f), 29));
  return sheet;
}

Sheet DrawBodies(Meadow& meadow, const std::vector<std::string>& names) {
  meadow.Show();
  Sheet sheet(6, 330, 330);
  for (const std::string& name : names) {
    const Exhibit exhibit = Make(name);
    for (Vector3 way : {Vector3(0.55f, 0.25f, 1), {1, 0.1f, 0}, {-0.7f, 0.6f, -0.8f}}) sheet.Add(exhibit.SeenFrom(way));
    for (int skin = 1; skin < exhibit.model->SkinCount(); ++skin) {
      exhibit.Dress(skin);
      // Skin 1 is pictured without its fleece, which is put back right after, so that later skins
      // have it again.
      if (skin == 1) exhibit.model->SetLayerVisible("Fleece", false);
      sheet.Add(exhibit.SeenFrom({-0.5f, 0.15f, 1}));
      exhibit.model->SetLayerVisible("Fleece", true);
    }
    exhibit.model->Object().Destroy();
  }
  return sheet;
}

Sheet DrawClips(Meadow& meadow, const std::vector<std::string>& names, const std::string& clip) {
  constexpr int kPictures = 6;
  meadow.Show();
  SceneObject& watcher = SceneObject::Create("Watcher");  // bodies move only while they are seen
  watcher.SetLocalPosition(kStage + Vector3(0, 1, -10));
  watcher.Add<Camera>(Renderer::Layer::World);

  Sheet sheet(2 * kPictures, 165, 165);
  for (const std::string& name : names) {
    const Exhibit exhibit = Make(name);
    // Clips that do not match are passed over, so an unknown name adds no pictures for that body.
    for (const Clip& known : ClipSet::FromAsset(BodyPlan::Get(exhibit.name).clipsFile).clips) {
      if (clip != "all" && clip != known.name) continue;
      exhibit.model->Stop();
      LetPass(0.3f);
      const float seconds = exhibit.model->Play(known.name);
      for (int i = 0; i < kPictures; ++i) {
        // The half step more keeps the last picture short of the end: a clip of 1.3 seconds is
        // seen from 0.2 to about 1.2.
        LetPass(seconds / (kPictures + 0.5f));
        sheet.Add(exhibit.SeenFrom({1, 0.25f, 0.6f}, 2));
      }
    }
    exhibit.model->Object().Destroy();
  }
  return sheet;
}
