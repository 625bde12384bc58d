// Bodies of creatures, and how they move.
#include <set>
#include <sstream>

#include "core/settings/OptionsStorage.h"
#include "engine/Errors.h"
#include "engine/animation/Clip.h"
#include "engine/drawing/Camera.h"
#include "engine/drawing/Mesh.h"
#include "engine/platform/Sound.h"
#include "entities/models/BodyPlan.h"
#include "entities/models/GeneratedModel.h"
#include "entities/models/HumanoidModel.h"
#include "entities/models/ImportedModel.h"
#include "entities/models/ModelAnimation.h"
#include "entities/models/SkeletonModel.h"
#include "support/Meadow.h"
#include "world/LightComputer.h"

namespace {

// The body "test", which may be like "adult".
BodyShape ShapeOf(const std::string& text, const std::string& adult = "") {
  // The reader asks for a text by its name: "test" gets the first text and another name gets the
  // second, so a line "like adult" needs no asset.
  return BodyShape::Read("test", [&](const std::string& name) { return name == "test" ? text : adult; });
}

// It runs whole frames, so the last one may pass the wanted time by a part of a frame. With zero
// or less no frame runs.
void LetPass(Meadow& meadow, float seconds) {
  for (; seconds > 0; seconds -= Time::FrameSeconds()) meadow.Frame();
}

// It looks at the origin.
SceneObject& AddWatcher() {
  // Tests that look at a pose need this camera, because an ImportedModel takes on its poses only
  // while it is seen.
  SceneObject& watcher = SceneObject::Create("Watcher");
  watcher.SetLocalPosition({0, 1, -10});
  watcher.Add<Camera>(Renderer::Layer::World);
  return watcher;
}

// Joins the bounds of the active layers only, since a hidden one would make the body look bigger.
// Without an active layer the result stays kEmptyBox.
Box BoundsOf(const ModelBase& model) {
  Box bounds = kEmptyBox;
  for (const Renderer* layer : model.Object().FindAllInChildren<Renderer>()) {
    if (layer->IsActive()) Include(bounds, layer->Bounds());
  }
  return bounds;
}

TEST(BodyPlan, HangsBoxesOnBones) {
  const BodyShape shape = ShapeOf(R"(
skins white black
bone Trunk 0 32 0
bone Head on Trunk 0 32 16
box face 4 4 4  0 32 18
layer Hat
box hat 2 2 2  0 36 18)");
  const BodyPlan plan = BodyPlan::FromShape(shape);
  EXPECT_EQ(plan.skinCount, 2);
  ASSERT_EQ(plan.bones.size(), 3);
  // The plan puts one bone of its own before those of the text, so Trunk is 1 and Head is 2.
  EXPECT_EQ(plan.bones[2].parent, 1);
  // A place is counted from the parent's joint, with 32 units of the text to one of the scene: (16
  // - 0) / 32 = 0.5.
  EXPECT_EQ(plan.bones[2].place, Vector3(0, 0, 0.5f));
  ASSERT_EQ(plan.layers.size(), 2);
  EXPECT_EQ(plan.layers[1].name, "Hat");

  // The front looks ahead, and its picture lies right of and below the first box of four by four.
  const MeshContent& mesh = plan.layers[0].mesh->Content();
  // Six sides with four corners each. The hat is not among them, as it belongs to the second
  // layer.
  EXPECT_EQ(mesh.positions.size(), 24);
  int front = 0;
  for (size_t i = 0; i < mesh.positions.size(); i += 4) {
    // The box reaches from z 16 to 20, so its front is (20 - 16) / 32 = 0.125 before the joint at
    // 16. The first and the last corner lie across from each other, so a side that only touches
    // the front with an edge fails this check.
    if (mesh.positions[i].z != 0.125f || mesh.positions[i + 3].z != 0.125f) continue;
    ++front;
    EXPECT_EQ(mesh.positions[i], Vector3(0.0625f, -0.0625f, 0.125f));  // its right, as seen from before it
    // Multiplied by the size of the skin, uv becomes pixels. Rounding lets it be off from a whole
    // pixel by a little.
    EXPECT_EQ(glm::round(mesh.uv[i] * shape.skinSize), Vector2(4, 0));
    EXPECT_EQ(glm::round(mesh.uv[i + 3] * shape.skinSize), Vector2(8, 4));
  }
  // Shows that the checks in the loop have run at all, and for one side only.
  EXPECT_EQ(front, 1);
}

TEST(BodyPlan, SaysWhichLineIsWrong) {
  for (const char* line : {"leg Trunk", "bone Head on Nowhere 0 0 0", "bone Head 0 1", "box face 1 1 1 0 0",
                           "box face 2 2 2 0 0 0 round 3", "box face 1 1 1 0 0 0 wavy", "rod leg 1 1 0 0 0 0 0 0",
                           "resize Tail 1 1 1", "without horn"}) {
    try {
      ShapeOf("skins white\nbone Trunk 0 0 0\n" + std::string(line));
      ADD_FAILURE() << line;
    } catch (const ArgumentError& error) {
      EXPECT_EQ(std::string(error.what()).find("models/test.txt: Line 3: "), 0) << error.what();
    }
  }
}

TEST(BodyPlan, AYoungOneStandsOnItsShorterLegsInTheAdultsSkin) {
  const std::string adult = R"(
skins fur
bone Trunk 0 20 0
  box body 8 8 8  0 20 0
  boxes horn 9 9 9  3 26 0
bones Leg on Trunk 3 16 0
  box leg 2 16 2  3 8 0)";
  // The leg keeps half of its height of 16, so whatever stands on it comes down by 8. Of the five
  // parts, a body and two each of horn and leg, three are left without the horns.
  const BodyShape young = ShapeOf("like adult\nresize Leg 1 0.5 1\nwithout horn", adult);
  EXPECT_EQ(young.skinsOf, "adult");
  EXPECT_EQ(young.clipsOf, "adult");
  // The young one wears the adult's skin, so its smaller leg must still find its picture at the
  // adult's corner.
  EXPECT_EQ(young.pictures.at("leg").corner, ShapeOf(adult).pictures.at("leg").corner);
  EXPECT_EQ(young.parts.size(), 3);
  // The trunk's joint goes from 20 to 20 - 8 = 12.
  EXPECT_EQ(young.bones[1].joint, Vector3(0, 12, 0));
  EXPECT_EQ(young.bones[3].name, "LegLeft");
  // "bones" makes a pair, and the left one has x mirrored to -3. Its joint is lowered from 16 to
  // 8.
  EXPECT_EQ(young.bones[3].joint, Vector3(-3, 8, 0));
  EXPECT_THROW(ShapeOf("like adult\non Trunk\nbox bell 1 1 1 0 0 0", adult), ArgumentError);  // nobody paints it
}

TEST(Bodies, EveryKindHasItsBodyClipsAndVoice) {
  // clang-format off
  const struct { const char *kinds, *clips; } kTable[] = {
      {"Zombie ZombieBaby ZombiePigman ZombiePigmanBaby Skeleton", "Idle Attack"},
      {"Spider Witch",                        "Idle1 Idle2 Attack"},
      {"Scorpion Blaze",                      "Idle IdleLoop Attack"},
      {"Enderman Ghast MagmaCube",            "Idle LoopIdle Attack"},
      {"Slime",                               "Attack"},
      {"Creeper",                             ""},
      {"PumpkinHead",                         "Idle1 Idle2 Idle3 AttackBegin AttackMiddle AttackEnd"},
      {"Sheep Lamb",                          "Idle1 Idle2 Eat EatEnd"},
      {"Cow Calf Pig Piglet Rabbit RabbitChild", "Idle1 Idle2"},
      {"Goat Goatling",                       "Idle IdleLoop Eat"},
      {"Camel CamelBaby Ostrich OstrichBaby", "Idle IdleLoop"},
      {"Chicken Chick",                       "Fall Idle IdleLoop"},
      {"Turkey",                              "FlyBegin Fly FlyEnd Idle"},
      {"Wolf Wolfling Ocelot OcelotKitten",   "Idle1 Idle2 Attack Sitting"},
      {"Dog Cat",                             "IdleBegin IdleDo IdleEnd"},
      {"Horse Foal",                          "Idle EatBegin EatDo EatEnd"},
  };
  // clang-format on
  Meadow meadow;
  for (const auto& row : kTable) {
    std::istringstream kinds(row.kinds);
    for (std::string kind; kinds >> kind;) {
      SCOPED_TRACE(kind);
      std::string name = kind;
      // Bodies are looked up in small letters, while the sounds below keep the kind's own
      // spelling.
      for (char& letter : name) letter = static_cast<char>(std::tolower(letter));
      ImportedModel& model = BodyModel::Make<ImportedModel>(SceneObject::Create(kind), name);
      const std::vector<Clip>& clips = ClipSet::FromAsset(BodyPlan::Get(name).clipsFile).clips;
      // Measured before a clip is played: the lowest point must be at the ground, or the creature
      // would sink in or float.
      EXPECT_NEAR(BoundsOf(model).min.y, 0, 0.04f);

      // Walk and Die are wanted of each kind, so the table holds only what comes on top. The
      // Creeper has nothing more.
      std::istringstream wanted(std::string("Walk Die ") + row.clips);
      for (std::string clip; wanted >> clip;) EXPECT_GT(model.Play(clip), 0) << clip;
      // With false as its last argument Play gives 0 for a clip that is not there, so kinds
      // without an attack pass too. An attack that is there has to be over within a second.
      EXPECT_LT(model.Play("Attack", 1, false), 1);
      for (const Clip& clip : clips) {
        // The mode decides what comes after the last picture of a clip. IdleLoop does not loop by
        // itself in spite of its name, and only Die may hold its end.
        EXPECT_EQ(clip.mode == Clip::Mode::Loop, clip.name == "Walk" || clip.name == "Sitting") << clip.name;
        EXPECT_EQ(clip.mode == Clip::Mode::Hold, clip.name == "Die") << clip.name;
      }

      for (const char* voice : {"Idle", "Hurt", "Die"}) EXPECT_FALSE(SoundClip::FindAll(kind + voice).empty()) << voice;
      // This looks for a part of the text, so AttackBegin counts as well and the PumpkinHead needs
      // its sound too.
      if (std::string_view(row.clips).find("Attack") != std::string_view::npos) {
        EXPECT_FALSE(SoundClip::FindAll(kind + "Attack").empty());
      }
    }
  }
}

// A leg on the ground has to swing back about as fast as the creature goes ahead.
TEST(ImportedModel, FeetDoNotSlide) {
  constexpr float kBlocksASecond = 4.4f;  // at a speed of 1
  const std::pair<const char*, float> kUsualSpeeds[] = {
      {"cow calf camel camelbaby horse foal turkey", 0.2f},
      {"sheep lamb goat goatling", 0.23f},
      {"pig piglet chicken chick ostrich ostrichbaby dog cat pumpkinhead", 0.25f},
      {"wolf wolfling ocelot ocelotkitten", 0.33f},
      {"zombie zombiebaby zombiepigman zombiepigmanbaby skeleton enderman witch blaze ghast", 0.3f}};
  Meadow meadow;
  // Without a camera the legs would not move and reach would stay 0.
  AddWatcher();
  for (const auto& [bodies, speed] : kUsualSpeeds) {
    std::istringstream names(bodies);
    for (std::string name; names >> name;) {
      SceneObject& object = SceneObject::Create(name);
      ImportedModel& model = BodyModel::Make<ImportedModel>(object, name);
      // Bodies without a LegRight are measured by a front leg. One of the two must be there,
      // because the leg is used without another check.
      const SceneObject* leg = object.FindBelow("LegRight");
      if (!leg) leg = object.FindBelow("LegFrontRight");
      // The body stands on the ground, so the height of the leg's joint is the length of the leg.
      // Play gives the seconds of one whole walk.
      const float length = leg->Position().y, seconds = model.Play("Walk");
      float reach = 0;
      for (int frame = 0; frame < 120; ++frame) {
        meadow.Frame();
        // Turns a leg that hangs straight down and takes how far its foot comes ahead. The
        // farthest of the frames counts.
        reach = std::max(reach, length * (leg->LocalRotation() * Vector3(0, -1, 0)).z);
      }
      // In half a walk the foot goes back from reach to -reach, which makes 4 * reach / seconds.
      // At a speed of 0.25 it should be near 0.25 * 4.4 = 1.1 blocks a second, and 0.72 to 1.48
      // still passes.
      EXPECT_NEAR(4 * reach / seconds / (speed * kBlocksASecond), 1, 0.35f) << name;
      object.Destroy();
    }
  }
}

TEST(ImportedModel, MovesOnlyWhileSeenAndStaysAsItFell) {
  Meadow meadow;
  ImportedModel& model = BodyModel::Make<ImportedModel>(SceneObject::Create("Zombie"), "zombie");
  const float standing = BoundsOf(model).max.y, length = model.Play("Die");
  // PlayDie starts the clip and gives its length with half a second on top.
  EXPECT_FLOAT_EQ(model.PlayDie(), length + 0.5f);
  LetPass(meadow, length + 2);
  // The clip has run out by now, but nobody saw it, so the body still has its standing pose.
  EXPECT_EQ(BoundsOf(model).max.y, standing);

  AddWatcher();
  // A tenth of a second is enough, because the time of the clip went on unseen and the body goes
  // straight to the pose that Die holds.
  LetPass(meadow, 0.1f);
  EXPECT_LT(BoundsOf(model).max.y, standing / 2);
}

TEST(SkeletonModel, FallsApartInTheLightItStoodIn) {
  Meadow meadow;
  AddWatcher();
  SkeletonModel& model = BodyModel::Make<SkeletonModel>(SceneObject::Create("Skeleton"), "skeleton");
  meadow.Frame();
  model.SetLight(5);
  // A copy, so that the colour of the standing skeleton can be compared with that of its pieces.
  const Color dim = model.Object().Find<Renderer>()->Materials()[0]->color;
  LetPass(meadow, model.PlayDie());
  // The heap must be lower than a standing body and yet not be flat.
  EXPECT_THAT(BoundsOf(model).max.y, testing::AllOf(testing::Gt(0.2f), testing::Lt(1)));
  for (const Renderer* layer : model.Object().FindAllInChildren<Renderer>())
    EXPECT_EQ(layer->Materials()[0]->color, dim);
}

// Nothing else moves it: at night the whole land has one level.
TEST(ModelBase, FollowsTheDarkThatThePlayerChooses) {
  Meadow meadow;
  GeneratedModel& item = GeneratedModel::Make(SceneObject::Create("Item"));
  item.SetMesh(nullptr, AtlasResources::GetItemMaterials());
  ModelBase* const models[] = {&item, &BodyModel::Make<ImportedModel>(SceneObject::Create("Sheep"), "sheep")};
  meadow.Frame();
  for (ModelBase* model : models) {
    // The level is 4 in each call and only the coefficient changes, so a model that skipped a
    // level it already has would keep its old grey.
    const auto grey = [&](float dark) {
      LightComputer::SetLightCoef(dark);
      model->SetLight(4);
      return int(model->Object().Find<Renderer>()->Materials()[0]->color.r);
    };
    const int usual = grey(OptionsStorage::DarkAreaBrightness());
    EXPECT_LT(grey(LightComputer::MinLightLevelFrom), usual - 10);
    // Besides checking the way back, this leaves the shared coefficient at the player's own
    // setting.
    EXPECT_EQ(grey(OptionsStorage::DarkAreaBrightness()), usual);
  }
}

TEST(ImportedModel, PlaysItsClipsByName) {
  Meadow meadow;
  SceneObject& object = SceneObject::Create("Sheep");
  ImportedModel& model = BodyModel::Make<ImportedModel>(object, "sheep");
  const float idle = model.Play("Idle2"), eat = model.Play("Eat");
  EXPECT_GT(idle, 0.5f);
  // The second argument is the speed, so at 2 the clip takes half its time.
  EXPECT_NEAR(model.Play("Idle2", 2), idle / 2, 0.001f);
  EXPECT_EQ(model.Play("Fly", 1, false), 0);
  EXPECT_THROW(model.Play(""), MissingArgumentError);
  model.Stop();
  EXPECT_FALSE(model.IsPlaying("Idle2"));

  // The clips wait for one another, so their lengths add up. The sheep has no Fly, which is left
  // out without an error.
  EXPECT_NEAR(model.PlayAll({"Eat", "Fly", "Idle2"}), eat + idle, 0.001f);
  EXPECT_TRUE(model.IsPlaying("Eat"));
  // Stops in the middle of Idle2, with half a clip to spare on both sides. No camera is needed, as
  // what is playing goes by time and not by pose.
  for (float end = eat + idle / 2; end > 0; end -= Time::FrameSeconds()) meadow.Frame();
  EXPECT_TRUE(model.IsPlaying("Idle2"));
  EXPECT_FALSE(model.IsPlaying("Eat"));
}

TEST(HumanoidModel, IsInOneStateAtATime) {
  Meadow meadow;
  SceneObject& object = SceneObject::Create("Sheep");
  HumanoidModel& model = BodyModel::Make<HumanoidModel>(object, "sheep");
  const float idle = model.Play("Idle2"), walk = model.Play("Walk");
  // Here only the first clip of the list is played and counted, while an ImportedModel plays them
  // one after another.
  EXPECT_NEAR(model.PlayAll({"Idle2", "Walk"}), idle, 0.001f);
  EXPECT_TRUE(model.IsPlaying("Idle2"));
  EXPECT_NEAR(model.Play("Walk", 2), walk / 2, 0.001f);
  // Walk has taken the place of Idle2 without a call of Stop.
  EXPECT_FALSE(model.IsPlaying("Idle2"));
  EXPECT_EQ(model.Play("Fly", 1, false), 0);
}

TEST(ModelAnimation, RepeatsTheMiddle) {
  std::set<size_t> lengths;
  // The number of repeats is drawn anew each time, so many draws are needed to meet all the
  // lengths.
  for (int i = 0; i < 100; ++i) {
    const ClipNames names = ComplexIdleAnimation("Idle").GetAnimation();
    EXPECT_EQ(names[0], "IdleBegin");
    EXPECT_EQ(names[1], "IdleDo");
    EXPECT_EQ(names[names.size() - 1], "IdleEnd");
    lengths.insert(names.size());
  }
  // A beginning and an end with one to three times IdleDo between them make 3, 4 or 5 names.
  EXPECT_EQ(lengths, (std::set<size_t>{3, 4, 5}));
  EXPECT_TRUE(ModelAnimation().GetAnimation().empty());
}

}  // namespace
