// Bodies of creatures, and how they move.
#include <set>

#include "engine/Errors.h"
#include "engine/drawing/Mesh.h"
#include "entities/models/BodyPlan.h"
#include "entities/models/HumanoidModel.h"
#include "entities/models/ImportedModel.h"
#include "entities/models/ModelAnimation.h"
#include "support/Meadow.h"

namespace {

TEST(BodyPlan, HangsBoxesOnBones) {
  const BodyPlan plan = BodyPlan::FromText(R"(
skins 32 16 white black
bone Trunk 0 32 0
bone Head on Trunk 0 0 16
box face Head 4 4 4  0 0 2  at 0 0
layer Hat
box hat Head 2 2 2  0 4 2  at 16 0)");
  EXPECT_EQ(plan.skinCount, 2);
  ASSERT_EQ(plan.bones.size(), 2);
  EXPECT_EQ(plan.bones[1].parent, 0);
  EXPECT_EQ(plan.bones[1].place, Vector3(0, 0, 0.5f));
  ASSERT_EQ(plan.layers.size(), 2);
  EXPECT_EQ(plan.layers[1].name, "Hat");

  // The front looks ahead, and its picture lies right of and below the first box of four by four.
  const MeshContent& mesh = plan.layers[0].mesh->Content();
  EXPECT_EQ(mesh.positions.size(), 24);
  int front = 0;
  for (size_t i = 0; i < mesh.positions.size(); i += 4) {
    if (mesh.positions[i].z != 0.125f || mesh.positions[i + 2].z != 0.125f) continue;
    ++front;
    EXPECT_EQ(mesh.positions[i], Vector3(0.0625f, -0.0625f, 0.125f));  // its right, as seen from before it
    EXPECT_EQ(mesh.uv[i], Vector2(4 / 32.0f, 8 / 16.0f));
    EXPECT_EQ(mesh.uv[i + 2], Vector2(8 / 32.0f, 12 / 16.0f));
  }
  EXPECT_EQ(front, 1);
}

TEST(BodyPlan, SaysWhichLineIsWrong) {
  for (const char* line :
       {"leg Trunk", "bone Head on Nowhere 0 0 0", "bone Head 0 1", "box face Head 1 1 1 0 0 0 at 0 0",
        "box face Trunk 9 9 9 0 0 0 at 0 0", "box face Trunk 1 1 1 0 0 0"}) {
    try {
      BodyPlan::FromText("skins 32 16 white\nbone Trunk 0 0 0\n" + std::string(line));
      ADD_FAILURE() << line;
    } catch (const ArgumentError& error) {
      EXPECT_EQ(std::string(error.what()).find("Line 3: "), 0) << error.what();
    }
  }
}

TEST(ImportedModel, PlaysItsClipsByName) {
  Meadow meadow;
  SceneObject& object = SceneObject::Create("Sheep");
  ImportedModel& model = BodyModel::Make<ImportedModel>(object, "sheep");
  const float idle = model.Play("Idle2"), eat = model.Play("Eat");
  EXPECT_GT(idle, 0.5f);
  EXPECT_NEAR(model.Play("Idle2", 2), idle / 2, 0.001f);
  EXPECT_EQ(model.Play("Fly", 1, false), 0);
  model.Stop();
  EXPECT_FALSE(model.IsPlaying("Idle2"));

  EXPECT_NEAR(model.PlayAll({"Eat", "Fly", "Idle2"}), eat + idle, 0.001f);
  EXPECT_TRUE(model.IsPlaying("Eat"));
  for (float end = eat + idle / 2; end > 0; end -= Time::FrameSeconds()) meadow.Frame();
  EXPECT_TRUE(model.IsPlaying("Idle2"));
  EXPECT_FALSE(model.IsPlaying("Eat"));
}

TEST(HumanoidModel, IsInOneStateAtATime) {
  Meadow meadow;
  SceneObject& object = SceneObject::Create("Sheep");
  HumanoidModel& model = BodyModel::Make<HumanoidModel>(object, "sheep");
  const float idle = model.Play("Idle2"), walk = model.Play("Walk");
  EXPECT_NEAR(model.PlayAll({"Idle2", "Walk"}), idle, 0.001f);
  EXPECT_TRUE(model.IsPlaying("Idle2"));
  EXPECT_NEAR(model.Play("Walk", 2), walk / 2, 0.001f);
  EXPECT_FALSE(model.IsPlaying("Idle2"));
  EXPECT_EQ(model.Play("Fly", 1, false), 0);
}

TEST(ModelAnimation, RepeatsTheMiddle) {
  std::set<size_t> lengths;
  for (int i = 0; i < 100; ++i) {
    const std::vector<std::string> names = ComplexIdleAnimation("Idle").GetAnimation();
    EXPECT_EQ(names.front(), "IdleBegin");
    EXPECT_EQ(names[1], "IdleDo");
    EXPECT_EQ(names.back(), "IdleEnd");
    lengths.insert(names.size());
  }
  EXPECT_EQ(lengths, (std::set<size_t>{3, 4, 5}));
  EXPECT_TRUE(ModelAnimation().GetAnimation().empty());
}

}  // namespace
