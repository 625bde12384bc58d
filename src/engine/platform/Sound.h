// Sounds and where they come from.
//
//   static const SoundClip* opening = SoundClip::Find("DoorOpen");   // the asset sounds/DoorOpen.wav
//
//   SoundSource _voice;                                              // a member of who makes the noise
//   _voice.SetPosition(door);
//   _voice.Play(opening);
//
// Music is a source that loops and fades:
//
//   _music.SetLooping(true);
//   _music.SetVolume(0);
//   _music.Play(SoundClip::Find("Music"));
//   _music.FadeTo(0.8f, 2);
//
// Main thread only. Where there is no sound device, everything goes its way unheard. When one is unplugged, the next
// takes over.
#pragma once

#include <cstdint>
#include <optional>
#include <span>
#include <string>
#include <string_view>
#include <vector>

#include "engine/Event.h"
#include "engine/Maths.h"

// A recorded sound. Clips live as long as the program, so tables may refer to them.
class SoundClip {
 public:
  // One that is missing or damaged is logged at the first call and none at each.
  static const SoundClip* Find(std::string_view name);
  // Variants of one sound, so that it never repeats like a machine: NAME1, NAME2 and so on, or NAME alone.
  static const std::vector<const SoundClip*>& FindAll(std::string_view name);

  const std::string& Name() const { return _name; }
  float Seconds() const { return _seconds; }

 private:
  friend class SoundSource;
  SoundClip(std::string_view name);
  unsigned Buffer() const;

  std::string _name;
  float _seconds = 0;
  int _channels = 1, _frequency = 44100;
  std::vector<int16_t> _samples;
  mutable unsigned _buffer = 0, _device = 0;  // the library's copy, and the number of the device that has it
};

// Plays one clip at a time, and falls silent when it goes.
class SoundSource {
 public:
  SoundSource() = default;
  ~SoundSource() { Stop(); }
  SoundSource(const SoundSource&) = delete;
  SoundSource& operator=(const SoundSource&) = delete;

  // From its beginning, after a delay in seconds; what it played before ends. Returns the clip's length. No clip plays
  // nothing and returns 0. While all sounds are paused only loops begin: the others would all be heard at once later.
  float Play(const SoundClip* clip, float delay = 0);
  void Stop();
  // Also during the delay and while all sounds are paused.
  bool IsPlaying() const { return _state != State::Silent; }
  const SoundClip* Clip() const { return _clip; }  // the last one played

  float Volume() const { return _volume; }
  void SetVolume(float volume);  // 0 to 1; ends a fade
  void FadeTo(float volume, float seconds);
  void SetPitch(float pitch);  // 1 plays as recorded, 2 twice as fast and an octave higher
  void SetLooping(bool looping);

  // A place in the scene, from where it is heard up to 24 blocks away. Without one it is everywhere.
  void SetPosition(std::optional<Vector3> position);

 private:
  friend class SoundOutput;
  enum class State { Silent, Waiting, Sounding };

  void Advance(float seconds);
  void Begin();
  void Apply();

  const SoundClip* _clip = nullptr;
  State _state = State::Silent;
  unsigned _voice = 0;  // the library's source, while it is sounding
  float _delay = 0;
  float _volume = 1, _fadeTarget = 1, _fadeSeconds = 0;
  float _pitch = 1;
  bool _isLooping = false;
  std::optional<Vector3> _position;
};

namespace Sounds {

// Opens the sound device, which takes a moment, beside the running program. The first sound does it by itself.
void Start();
// Instead: nothing is heard, and each Advance renders what would be. For tests and simulated runs, before any sound.
void StartInMemory();

// Once a frame, with the frame's length.
void Advance(float seconds);

// Where the player's ears are.
void SetListener(Vector3 position, Quaternion rotation);

// The sounds of a program that has left the screen are paused by themselves.
void PauseAll();
void ResumeAll();

// A source begins to sound.
inline Event<const SoundClip&> Begun;

// Loses the device on purpose, as when a headset is unplugged. For tests.
void LoseDevice();

// What the last Advance rendered in memory: left and right by turns, 44100 of each a second, from -1 to 1.
std::span<const float> Rendered();

}  // namespace Sounds
