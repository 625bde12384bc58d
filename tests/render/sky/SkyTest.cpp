/*
 * Checks what the time of day does to the sky: the light offset, the sun, the moon and its phases,
 * the stars, the clouds and the fog. Part of the tests ask static functions about a given time,
 * others build scene objects, run them and read the material or mesh that results. Those others
 * clean up after themselves, by destroying the object or by stopping the engine. The sky light
 * offset is shared static state, so a test that changes it has to put it back to 0.
 */
#include <gtest/gtest.h>

#include <algorithm>
#include <tuple>
#include <vector>

#include "core/TimeController.h"
#include "core/settings/OptionsStorage.h"
#include "engine/Engine.h"
#include "engine/drawing/MeshRenderer.h"
#include "engine/scene/SceneObject.h"
#include "render/sky/CloudGenerator.h"
#include "render/sky/Environment.h"
#include "render/sky/SkyBody.h"
#include "render/sky/StarsController.h"
#include "render/sky/SunLightController.h"
#include "support/World.h"

namespace {

TEST(SunLightController, DarkensInSteps) {
  // The rows sit on both sides of the steps, which are 200 ticks long: 13799 lies in the ninth
  // step after 12000, as 1799 / 200 = 8, and gives -9. At 13800 the offset leaps to -11, and in
  // the morning the climb from -10 ends at -2 before the next day starts at 0.
  for (auto [tick, offset] : std::vector<std::pair<int, int>>{{0, 0},
                                                              {11999, 0},
                                                              {12000, -1},
                                                              {12199, -1},
                                                              {12200, -2},
                                                              {13799, -9},
                                                              {13800, -11},
                                                              {22199, -11},
                                                              {22200, -10},
                                                              {23999, -2}})
    EXPECT_EQ(SunLightController::GetLightOffset(tick), offset) << tick;
}

TEST(SkyBody, RisesShinesAndSets) {
  struct Case {
    const SkyBody::Kind& kind;
    TimeDate time;
    bool isVisible;
    float angle, scale;
    Color color;
  };
  // The sun's angles fit 180 degrees spread over the 14 hours from 5:00 to 19:00: at 5:15 it is
  // 0.25 / 14 * 180 = 3.2. The moon's fit 15 degrees an hour from 19:00 on, so 4:30 gives 9.5 * 15
  // = 142.5.
  for (const Case& at : {Case{SkyBody::Sun, {4, 0, 0}, false, 0, 0, {}},
                         {SkyBody::Sun, {5, 15, 0}, true, 3.2f, 1.5f, {255, 165, 0}},
                         {SkyBody::Sun, {12, 0, 0}, true, 90, 1, {}},
                         {SkyBody::Sun, {18, 45, 0}, true, 176.8f, 1.5f, {255, 165, 0}},
                         {SkyBody::Sun, {21, 0, 0}, false, 0, 0, {}},
                         {SkyBody::Moon, {12, 0, 0}, false, 0, 0, {}},
                         {SkyBody::Moon, {20, 0, 0}, true, 15, 1.5f, {255, 255, 255, 127}},
                         {SkyBody::Moon, {1, 0, 0}, true, 90, 1, {}},
                         {SkyBody::Moon, {4, 30, 0}, true, 142.5f, 1.5f, {255, 255, 255, 127}}}) {
    const SkyBody::Look look = at.kind.at(at.time);
    EXPECT_EQ(look.isVisible, at.isVisible) << at.time.ToString();
    // The angle, scale and color in the rows of hidden bodies are fillers and are not compared.
    if (!look.isVisible) continue;
    EXPECT_NEAR(look.angle, at.angle, 0.1f) << at.time.ToString();
    EXPECT_NEAR(look.scale, at.scale, 0.01f) << at.time.ToString();
    EXPECT_EQ(look.color, at.color) << at.time.ToString();
  }
}

TEST(SkyBody, NeitherBlinksNorJumps) {
  const auto expectAlike = [](const SkyBody::Look& look, const SkyBody::Look& next, uint32_t tick) {
    // A hidden body counts as fully transparent. One that vanished while still opaque would fail
    // here, so it has to fade out before it goes.
    const int alpha = look.isVisible ? look.color.a : 0, nextAlpha = next.isVisible ? next.color.a : 0;
    ASSERT_NEAR(alpha, nextAlpha, 2) << tick;
    // Angle and scale may leap while the body cannot be seen.
    if (!look.isVisible || !next.isVisible) return;
    ASSERT_NEAR(look.scale, next.scale, 0.002f) << tick;
    ASSERT_NEAR(look.angle, next.angle, 0.02f) << tick;
    // Orange (255, 165, 0) is furthest from white in blue, so a jump in the tint shows most in
    // this channel.
    ASSERT_NEAR(look.color.b, next.color.b, 1) << tick;
  };
  // Compares each tick of the day with the next; the last pair reaches across the end of the day.
  // A failed ASSERT leaves just the lambda, so the loop goes on to the following ticks.
  for (const SkyBody::Kind* kind : {&SkyBody::Sun, &SkyBody::Moon})
    for (uint32_t tick = 0; tick < TimeDate::TicksPerDay; ++tick)
      expectAlike(kind->at(TimeDate(tick)), kind->at(TimeDate(tick + 1)), tick);
}

TEST(SkyBody, ShowsAnotherMoonEachNight) {
  TimeController clock;
  SceneObject& sky = SceneObject::Create("Sky");
  SkyBody::Add(sky, SkyBody::Moon);
  auto* moon = sky.FindInChildren<SkyBody>();
  std::vector<float> phases;
  for (int night = 0; night < 9; ++night) {
    // Gives the moon a frame at two times of the night and reads its phase after the later one.
    // Night 3 ends at 24000 * 3 + 18000 = 90000.
    for (int64_t time : {12000, 18000}) {
      clock.Init(24000 * night + time);
      moon->OnFrame();
    }
    // The phases lie side by side in the texture, an eighth apart, so an offset of 0.5 is phase 4.
    // Eighths are exact as floats, which allows the plain comparison below.
    phases.push_back(8 * sky.FindInChildren<MeshRenderer>()->OwnMaterial().offset.x);
  }
  // The phase is (night + 1) % 8: night 7 wraps to 0 and night 8 is back at 1.
  EXPECT_EQ(phases, (std::vector<float>{1, 2, 3, 4, 5, 6, 7, 0, 1}));
  sky.Destroy();
}

TEST(StarsController, ShinesAtNight) {
  for (auto [time, brightness] : std::vector<std::pair<TimeDate, float>>{
           {{12, 0, 0}, 0}, {{19, 30, 0}, 0.5f}, {{23, 0, 0}, 1}, {{4, 15, 0}, 0.75f}, {{5, 30, 0}, 0}})
    EXPECT_EQ(StarsController::BrightnessAt(time), brightness) << time.ToString();
}

TEST(CloudGenerator, MakesPatchesRoundTheirMiddle) {
  for (int size = 10; size <= 30; ++size) {
    const std::vector<uint8_t> cloud = CloudGenerator::GenerateCloud(size, 0.5f);
    ASSERT_EQ(cloud.size(), static_cast<size_t>(size * size));
    // Cells are stored row by row. For size 10 the middle is 5 * 10 + 5 = 55; an odd size has a
    // true middle cell, 60 for size 11.
    EXPECT_TRUE(cloud[static_cast<size_t>(size / 2 * size + size / 2)]);

    // As large as its cells.
    const MeshContent mesh = CloudGenerator::RenderCloud(cloud, size);
    float area = 0;
    for (size_t i = 0; i < mesh.positions.size(); i += 4) {
      // Corners 0 and 2 lie diagonally across a quad, so x times z is its area, and upright quads
      // add 0. With cells of 1 by 1 the sum must equal the number of filled cells, however they
      // are joined into quads.
      const Vector3 across = mesh.positions[i + 2] - mesh.positions[i];
      area += across.x * across.z;
    }
    EXPECT_EQ(area, std::ranges::count(cloud, 1));
  }
}

TEST(Environment, DimsFogAndCloudsWithTheLight) {
  LightComputer::SetSkyLightOffset(-11);
  const float light = LightComputer::GetLightIntensity(-11);
  const Color fog = Environment::FogIn(EnvironmentType::Air, SkyColors::At({0, 0, 0})).color;
  const Color clouds = Environment::CloudsColor();
  // The offset is static and would darken the tests that run after this one.
  LightComputer::SetSkyLightOffset(0);
  // The fog is the noon color from the last test times the light, even at midnight, and the clouds
  // lose alpha along with their color. The tolerance of 1 is for rounding to whole bytes.
  for (auto [channel, byDay] :
       {std::pair(fog.r, 183), {fog.g, 212}, {fog.b, 236}, {clouds.r, 255}, {clouds.b, 255}, {clouds.a, 255}})
    EXPECT_NEAR(channel, byDay * light, 1);
}

TEST(Environment, HasTheStarsOfItsWorld) {
  const auto starsOf = [](int seed) {
    // Starts a new engine for each call, so nothing is carried over from one seed to the next.
    Engine::Start({.output = Graphics::Output::Nothing, .isSimulated = true});
    Map map;
    SceneObject& object = SceneObject::Create("Environment");
    object.Add<Environment>(map, SceneObject::Create("Head")).Init(true);
    // The seed arrives after the environment was set up, so the stars have to be made from what
    // the map says then.
    map.Init(Bounds2i({0, 0}, 1), Bounds2i::Infinite, seed);
    Engine::RunFrame();
    // Copies the positions, as the mesh may not outlive the engine's stop.
    const std::vector<Vector3> stars =
        object.FindInChildren<StarsController>()->Object().Find<MeshRenderer>()->SharedMesh()->Content().positions;
    Engine::Stop();
    return stars;
  };
  EXPECT_TRUE(starsOf(5) == starsOf(5));
  EXPECT_FALSE(starsOf(5) == starsOf(6));
}

TEST(Environment, HidesTheDistanceInWaterAndLava) {
  const auto distance = static_cast<float>(OptionsStorage::FogDistance());
  const SkyColors noon = SkyColors::At({12, 0, 0});
  // A head inside stone keeps the fog of air. Water's fog shrinks with the chosen distance, while
  // lava's ends after 2 blocks whatever the setting.
  for (auto [block, start, end, color] : std::vector<std::tuple<int, float, float, Color>>{
           {BlockSet::AIR_ID, 0.9f * distance, distance, {183, 212, 236}},
           {BlockSet::STONE_ID, 0.9f * distance, distance, {183, 212, 236}},
           {BlockSet::WATER_ID, 0, 0.3f * distance, {107, 158, 158}},
           {BlockSet::STILL_WATER_ID, 0, 0.3f * distance, {107, 158, 158}},
           {BlockSet::LAVA_ID, 0, 2, {185, 50, 50}}}) {
    const Graphics::Fog fog = Environment::FogIn(Environment::GetEnvironment(Cell(block)), noon);
    EXPECT_FLOAT_EQ(fog.start, start);
    EXPECT_FLOAT_EQ(fog.end, end);
    EXPECT_EQ(fog.color, color);
  }
}

}  // namespace
