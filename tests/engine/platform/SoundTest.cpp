/*
 * Plays sounds in memory and measures the peaks of the rendered samples, so that what a player
 * would hear can be checked by numbers. Listen is the clock of these tests: it advances the mixer
 * frame by frame and returns the loudest moment of each side, so the order of Play, Listen and the
 * pause calls decides what is measured. The mixer, its listener and the pause state are static and
 * outlive each test, which is why the constructor sets the listener anew and lets one frame pass
 * unheard.
 */
#include "engine/platform/Sound.h"

#include <gtest/gtest.h>

#include <algorithm>
#include <cmath>

#include "engine/platform/Input.h"

namespace {

constexpr float kFrame = 1 / 60.0f;

class SoundTest : public testing::Test {
 protected:
  SoundTest() {
    Sounds::StartInMemory();
    Sounds::SetListener({0, 0, 0}, {1, 0, 0, 0});
    Listen(kFrame);  // the last of an earlier test's sound
  }

  // The loudest moment on the left and on the right, from now on.
  struct Levels {
    float left = 0, right = 0;
    float Both() const { return std::max(left, right); }
  };
  // Steps in whole frames and rounds up: a length of one and a half frames takes two steps. The
  // samples lie in pairs, left before right, hence the stride of two.
  Levels Listen(float seconds) {
    Levels levels;
    for (float time = 0; time < seconds; time += kFrame) {
      Sounds::Advance(kFrame);
      auto samples = Sounds::Rendered();
      for (size_t i = 0; i + 1 < samples.size(); i += 2) {
        levels.left = std::max(levels.left, std::abs(samples[i]));
        levels.right = std::max(levels.right, std::abs(samples[i + 1]));
      }
    }
    return levels;
  }

  static void SetAway(bool isAway) {
    Input::SimulatePause(isAway);
    // Polled at once, as no frame loop runs here to take up the simulated pause.
    Input::Poll();
  }

  const SoundClip* _clip = SoundClip::Find("DoorOpen");
  SoundSource _source;
};

}  // namespace

TEST_F(SoundTest, PlaysAClipToItsEnd) {
  ASSERT_TRUE(_clip);
  EXPECT_EQ(_source.Play(_clip), _clip->Seconds());
  EXPECT_GT(Listen(_clip->Seconds()).Both(), 0.05f);
  // Slack for the clip's end, which may fall in the middle of a frame.
  Listen(2 * kFrame);
  EXPECT_FALSE(_source.IsPlaying());
  EXPECT_LT(Listen(0.1f).Both(), 0.001f);

  _source.SetPitch(2);
  _source.Play(_clip);
  // At double pitch a clip of one second is over after half a second, again with a few frames of
  // slack.
  Listen(_clip->Seconds() / 2 + 3 * kFrame);
  EXPECT_FALSE(_source.IsPlaying());

  _source.SetLooping(true);
  _source.Play(_clip);
  // The pitch is still 2, so this is time enough for about four rounds.
  Listen(_clip->Seconds() * 2);
  EXPECT_TRUE(_source.IsPlaying());
  _source.Stop();
  EXPECT_FALSE(_source.IsPlaying());

  EXPECT_EQ(_source.Play(SoundClip::Find("NoSuchSound")), 0);
  EXPECT_FALSE(_source.IsPlaying());
}

TEST_F(SoundTest, WaitsForItsDelayAndForThePause) {
  _source.Play(_clip, 0.2f);
  // The delay ends at 0.2 s. The first 0.15 s must be silent though the source already counts as
  // playing, and the next 0.3 s reach across the start.
  EXPECT_LT(Listen(0.15f).Both(), 0.001f);
  EXPECT_TRUE(_source.IsPlaying());
  EXPECT_GT(Listen(0.3f).Both(), 0.05f);

  _source.Play(_clip);
  Sounds::PauseAll();
  // The wait is twice the clip's length: if its time ran on during the pause, nothing would be
  // left to hear after ResumeAll.
  EXPECT_EQ(Listen(_clip->Seconds() * 2).Both(), 0);
  EXPECT_TRUE(_source.IsPlaying());
  Sounds::ResumeAll();
  EXPECT_GT(Listen(_clip->Seconds()).Both(), 0.05f);

  _source.Play(_clip);
  SetAway(true);
  EXPECT_EQ(Listen(_clip->Seconds() * 2).Both(), 0) << "the program has left the screen";
  SetAway(false);
  EXPECT_GT(Listen(_clip->Seconds()).Both(), 0.05f);
}

TEST_F(SoundTest, NobodyHearsLaterWhatHappenedWhileHeWasAway) {
  SetAway(true);
  EXPECT_EQ(_source.Play(_clip), _clip->Seconds());
  SetAway(false);
  // Play gave the full length even while away, so callers who time something by it are not
  // disturbed, yet the sound itself is dropped. One that began before the pause is held instead,
  // as the test above shows.
  EXPECT_LT(Listen(_clip->Seconds()).Both(), 0.001f);

  SetAway(true);
  _source.SetLooping(true);
  _source.Play(_clip);
  SetAway(false);
  EXPECT_GT(Listen(_clip->Seconds()).Both(), 0.05f) << "what goes on is still there to be heard";
}

TEST_F(SoundTest, GoesOnWithTheNextDevice) {
  _source.Play(_clip);
  Listen(kFrame);
  SoundSource waiting;
  waiting.Play(_clip, 0.2f);
  // The sound that has begun is lost with the device. The one still in its delay has nothing to
  // lose and must be heard afterwards.
  Sounds::LoseDevice();
  EXPECT_FALSE(_source.IsPlaying());
  EXPECT_GT(Listen(0.5f).Both(), 0.05f);
}

TEST_F(SoundTest, IsHeardFromItsPlace) {
  struct Case {
    Vector3 place;
    Quaternion ears;
    bool isRight;
  };
  // Half a turn about the upright axis swaps the sides, so a source at x = 3 comes from the left.
  const Quaternion forward(1, 0, 0, 0), backward = FromEuler({0, 180, 0});
  for (auto [place, ears, isRight] :
       {Case{{3, 0, 0}, forward, true}, Case{{-3, 0, 0}, forward, false}, Case{{3, 0, 0}, backward, false}}) {
    Sounds::SetListener({0, 0, 0}, ears);
    _source.SetPosition(place);
    _source.Play(_clip);
    Levels levels = Listen(_clip->Seconds());
    // One side must be half as loud again as the other. Equal levels would fail one of the two
    // checks in each case.
    EXPECT_EQ(levels.right > levels.left * 1.5f, isRight) << place.x;
    EXPECT_EQ(levels.left > levels.right * 1.5f, !isRight) << place.x;
  }
  _source.SetPosition(Vector3(0, 0, 30));
  _source.Play(_clip);
  EXPECT_LT(Listen(_clip->Seconds()).Both(), 0.001f);
}

TEST_F(SoundTest, FadesAndTurnsDown) {
  _source.SetVolume(0);
  _source.SetLooping(true);
  _source.Play(_clip);
  // From 0 to 1 in two seconds: 0.5 after the first, and exactly 1 once the end is passed.
  _source.FadeTo(1, 2);
  Listen(1);
  EXPECT_NEAR(_source.Volume(), 0.5f, 0.02f);
  Listen(1.1f);
  EXPECT_EQ(_source.Volume(), 1);
  float loud = Listen(_clip->Seconds()).Both();
  _source.SetVolume(0.25f);
  // Lets the new volume settle before it is measured. Both measurements last a clip's length, so
  // that each covers the loudest moment of the loop.
  Listen(0.1f);
  EXPECT_NEAR(Listen(_clip->Seconds()).Both(), loud / 4, loud / 20);
}

TEST_F(SoundTest, IsLoudButNeverCutOff) {
  SoundSource sources[10];
  const auto explode = [&](int count) {
    for (int i = 0; i < count; ++i) {
      sources[i].SetVolume(0.3f);  // as players hear it
      sources[i].Play(SoundClip::Find("Explosion"));
    }
    return Listen(1).Both();
  };
  EXPECT_GT(explode(1), 0.3f);
  // One explosion alone peaks above 0.3, so ten in step would add up to more than 3. The mix has
  // to stay near full scale without passing it.
  const float allAtOnce = explode(10);
  EXPECT_GT(allAtOnce, 0.9f);
  EXPECT_LT(allAtOnce, 1.001f);
}

TEST_F(SoundTest, HasVariants) {
  EXPECT_GE(SoundClip::FindAll("StepGrass").size(), 3u);
  EXPECT_TRUE(SoundClip::FindAll("NoSuchSound").empty());
}
