/*
 * Checks how frames, delayed actions and scene changes reach components, in a simulated engine
 * without output. Each test lets its listeners write words into a list, runs the frames by hand
 * and compares the list with the expected order. The engine starts and stops around every test.
 */
#include "core/ScriptHost.h"

#include <gmock/gmock.h>
#include <gtest/gtest.h>

#include <string>
#include <thread>
#include <vector>

#include "core/ComponentExtensions.h"
#include "core/ThreadProcessor.h"
#include "core/Undestroyable.h"
#include "engine/Engine.h"
#include "engine/scene/Scenes.h"

using testing::ElementsAre;

namespace {

class SceneTest : public testing::Test {
 protected:
  SceneTest() { Engine::Start({.output = Graphics::Output::Nothing, .isSimulated = true}); }
  ~SceneTest() override { Engine::Stop(); }
};

}  // namespace

TEST_F(SceneTest, HostPassesFramesOnUntilItGoes) {
  SceneObject& object = SceneObject::Create("Host");
  ScriptHost& host = object.Add<ScriptHost>();
  SceneObject::Create("Second").Add<ScriptHost>();  // fails, which the log tells
  ASSERT_EQ(ScriptHost::Instance(), &host);

  std::vector<std::string> told;
  Subscription late;
  Subscription update = host.OnUpdate.Subscribe([&] {
    told.push_back("frame");
    // The late listener joins while the first frame is being told and hears only from the second
    // on. That gives "frame", then "frame" and "late frame".
    if (!late) late = host.OnUpdate.Subscribe([&] { told.push_back("late frame"); });
  });
  Subscription destroying = host.OnDestroying.Subscribe([&] { told.push_back("end"); });
  Engine::RunFrame();
  Engine::RunFrame();
  object.Destroy();
  Engine::RunFrame();
  EXPECT_THAT(told, ElementsAre("frame", "frame", "late frame", "end"));
}

TEST_F(SceneTest, DelayedActionsRunLaterAndOnlyWhileTheirObjectLives) {
  SceneObject& object = SceneObject::Create("Object");
  Component& component = object.Add<ScriptHost>();
  std::vector<std::string> done;
  auto write = [&](const char* entry) { return [&done, entry] { done.push_back(entry); }; };
  ComponentExtensions::DelayedStart(component, write("next frame"), 0);
  ComponentExtensions::DelayedStart(component, write("end of frame"), EndOfFrame());
  // Three frames must not reach 0.1 seconds, so this one still waits when its object is destroyed,
  // and the ten frames after that must not run it.
  ComponentExtensions::DelayedStart(component, write("much later"), 0.1f);
  ComponentExtensions::DelayedStartPause(component, write("at once"), 0);
  EXPECT_THAT(done, ElementsAre("at once"));
  for (int i = 0; i < 3; ++i) Engine::RunFrame();
  EXPECT_THAT(done, ElementsAre("at once", "next frame", "end of frame"));
  object.Destroy();
  for (int i = 0; i < 10; ++i) Engine::RunFrame();
  EXPECT_EQ(done.size(), 3u);
}

TEST_F(SceneTest, SceneChangesEndTheWorkersAndKeepTheUndestroyable) {
  std::vector<std::string> done;
  // Runs on each load, so the second load creates an Application while the first is still alive,
  // and the double has to go. The second "task" also needs a scheduler that works again after the
  // one of the former scene has ended.
  Scenes::Register("Start", [&] {
    SceneObject::Create("Application").Add<Undestroyable>();
    SceneObject::Create("Scheduler").Add<ThreadProcessor>();
    ThreadProcessor::AddTask([&] { done.push_back("task"); }, ThreadProcessor::Priority::Low);
  });
  for (int i = 0; i < 2; ++i) {
    Scenes::Load("Start");
    Engine::RunFrame();
    Engine::RunFrame();
  }
  EXPECT_THAT(done, ElementsAre("task", "task"));
  EXPECT_NE(Scenes::FindOnly<Undestroyable>(), nullptr);  // there are not two
}
