/*
 * Checks sounds and music by rendering them in memory and measuring the samples. The tests start
 * and stop clips through Audio and then call Listen, which moves the sound on frame by frame and
 * returns the loudest sample. Meanwhile _begun collects the names of the clips that start. A
 * result of 0 therefore means true silence, and the length of _begun tells how often something
 * began.
 */
#include "core/Audio.h"

#include <gmock/gmock.h>

#include <algorithm>
#include <cmath>
#include <functional>
#include <string>
#include <vector>

#include "core/settings/OptionsStorage.h"
#include "engine/platform/Sound.h"

using testing::ElementsAre;
using testing::StartsWith;

namespace {

constexpr float kOnItsWay = 0.02f;  // the last of a sound that was stopped

class AudioTest : public testing::Test {
 protected:
  AudioTest() {
    Sounds::StartInMemory();
    OptionsStorage::SoundVolume.Hold(0.3f);
    OptionsStorage::MusicVolume.Hold(0.8f);
  }
  // What still plays would be heard by the next test, so the music stops without a fade and two
  // more seconds are rendered.
  ~AudioTest() override {
    OptionsStorage::MusicVolume.Hold(0.8f);
    Audio::StopMusic(0);
    Listen(2);  // all is silent again
  }

  // The loudest moment from now on.
  float Listen(float seconds) {
    // Time goes in small steps because fades move on while the sound advances; Listen(1) takes
    // about 60 of them.
    constexpr float kFrame = 1 / 60.0f;
    float loudest = 0;
    for (float time = 0; time < seconds; time += kFrame) {
      Sounds::Advance(kFrame);
      for (float sample : Sounds::Rendered()) loudest = std::max(loudest, std::abs(sample));
    }
    return loudest;
  }

  const SoundClip* _door = SoundClip::Find("DoorOpen");
  std::vector<std::string> _begun;
  Subscription _hearing = Sounds::Begun.Subscribe([this](const SoundClip& clip) { _begun.push_back(clip.Name()); });
};

}  // namespace

TEST_F(AudioTest, IsHeardUnlessSoundIsOff) {
  struct Case {
    const char* clip;
    std::function<void()> play;
  };
  // Only the start of the name is compared, so "StepStone" would also accept a clip called
  // "StepStone1".
  for (const auto& [clip, play] : std::vector<Case>{
           {"ButtonClick", Audio::PlayButtonClick},
           {"PickupBlockDrop", Audio::PlayPickup},
           {"BowShot", Audio::PlayBowShot},
           {"DoorOpen", [this] { Audio::PlaySoundAudioClip(_door); }},
           {"StepStone", [] { Audio::PlayStep("Stone"); }},
           {"DigWood", [] { Audio::PlayHit("Wood"); }},
           {"PlaceGlass", [] { Audio::PlayAppeared("Glass"); }},
           {"StepEarth", [] { Audio::PlayStep("Earth"); }},
       }) {
    _begun.clear();
    play();
    EXPECT_GT(Listen(1), 0.08f) << clip << " can hardly be heard on a phone";
    EXPECT_THAT(_begun, ElementsAre(StartsWith(clip)));

    OptionsStorage::SoundVolume.Hold(0);
    play();
    EXPECT_EQ(Listen(1), 0) << clip;
    // Still the one entry of the audible round: with the sound off, a clip does not even begin.
    EXPECT_EQ(_begun.size(), 1u) << clip;
    OptionsStorage::SoundVolume.Hold(0.3f);
  }
  EXPECT_EQ(Audio::PlaySoundAudioClip(_door), _door->Seconds());
  EXPECT_EQ(Audio::PlaySoundAudioClip(nullptr), 0);
}

TEST_F(AudioTest, OnlyLoopsAreNotDoubled) {
  Audio::PlaySoundAudioClip(_door);
  Audio::PlaySoundAudioClip(_door);
  Listen(0.1f);
  EXPECT_EQ(_begun.size(), 2u);
  Listen(_door->Seconds());
  EXPECT_FALSE(Audio::IsPlaying(_door));

  Audio::PlaySoundAudioClip(_door, {.isLoop = true});
  Audio::PlaySoundAudioClip(_door, {.isLoop = true});
  Listen(_door->Seconds() * 2);
  // Two from the single plays and one for the loop, as the second request found it running
  // already.
  EXPECT_EQ(_begun.size(), 3u);

  Audio::StopSounds();
  Listen(kOnItsWay);
  EXPECT_EQ(Listen(1), 0);
  // Takes up the loop that StopSounds halted. After StopAudioClip the same call must bring nothing
  // back.
  Audio::PlaySounds();
  EXPECT_GT(Listen(1), 0.001f);
  Audio::StopAudioClip(_door);
  Audio::PlaySounds();
  EXPECT_FALSE(Audio::IsPlaying(_door));
  Listen(kOnItsWay);
  EXPECT_EQ(Listen(1), 0);
}

TEST_F(AudioTest, MusicFadesInAndOut) {
  const SoundClip* music = SoundClip::Find("Music");
  OptionsStorage::MusicVolume.Hold(0);
  Audio::PlayMusicAudioClip(music);
  EXPECT_EQ(Listen(3), 0);

  OptionsStorage::MusicVolume.Hold(0.8f);
  Audio::PlayMusicAudioClip(music);
  Listen(0.5f);
  // Half of 0.8 after half a second fits a fade of one second. The tolerance leaves room for a
  // frame more or less.
  EXPECT_NEAR(Audio::MusicVolume(), 0.4f, 0.05f);
  Audio::PlayMusicAudioClip(music);  // goes on
  EXPECT_GT(Listen(5), 0.01f);
  EXPECT_FLOAT_EQ(Audio::MusicVolume(), 0.8f);
  EXPECT_THAT(_begun, ElementsAre("Music"));

  Audio::StopMusic(1);
  // A little longer than the fade of one second, so that the next second can be checked for full
  // silence.
  Listen(1.1f);
  EXPECT_EQ(Listen(1), 0);
  Audio::PlayMusicAudioClip(music);  // also after it has faded
  EXPECT_GT(Listen(5), 0.01f);
}
