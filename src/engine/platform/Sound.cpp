#include "engine/platform/Sound.h"

#define AL_ALEXT_PROTOTYPES
#include <SDL.h>
#include <al.h>
#include <alc.h>
#include <alext.h>
#include <fmt/format.h>

#include <algorithm>
#include <chrono>
#include <cstdlib>
#include <future>
#include <map>
#include <memory>
#include <utility>

#include "engine/Errors.h"
#include "engine/Log.h"
#include "engine/platform/Folders.h"
#include "engine/platform/Input.h"

// ---- The device ----

// The one device that all sources share, and the list of those that have something to do.
class SoundOutput {
 public:
  static SoundOutput& Instance() {
    static auto& output = *new SoundOutput;  // static sources may go after it would
    return output;
  }

  void Start();
  void StartInMemory();
  // False while the first device is still being opened.
  bool IsReady();
  // Another one after each loss.
  unsigned DeviceNumber() const { return _deviceNumber; }
  void LoseDevice() { Use(OpenMemory()); }

  void Advance(float seconds);
  void SetPaused(bool paused);
  bool IsPaused() const { return _isPaused || Input::IsAway(); }
  std::span<const float> Rendered() const { return _rendered; }

  void Add(SoundSource& source);
  void Remove(SoundSource& source) { std::erase(_sources, &source); }

 private:
  struct Device {
    ALCdevice* device = nullptr;
    ALCcontext* context = nullptr;
    bool isInMemory = false;
  };
  static Device OpenSpeakers();  // none when there are none
  static Device OpenMemory();
  void LookForSpeakers();
  bool IsLost() const;
  void Use(Device device);
  void Close();
  void ApplyPause();
  void Render(float seconds);

  bool _isStarted = false;
  std::future<Device> _opening;
  float _untilNextLook = 0;  // seconds
  Device _device;
  unsigned _deviceNumber = 0;
  std::vector<SoundSource*> _sources;
  bool _isPaused = false;
  Subscription _pauseOfProgram = Input::PauseChanged.Subscribe([this](bool) { ApplyPause(); });
  double _samplesDue = 0;
  std::vector<float> _rendered;
};

namespace {

constexpr int kFrequency = 44100;
constexpr float kNear = 2, kFar = 24;    // blocks: full volume, and none
constexpr float kMasterGain = 1 / 0.3f;  // players hear all at a volume of 0.3: there a clip is as loud as recorded

// What would be too loud together is turned down instead of cut off.
constexpr ALCint kSpeakerFormat[] = {ALC_OUTPUT_LIMITER_SOFT, ALC_TRUE, 0};

// OpenAL is right-handed.
struct AlVector {
  explicit AlVector(Vector3 v) : x(v.x), y(v.y), z(-v.z) {}
  float x, y, z;
};

}  // namespace

SoundOutput::Device SoundOutput::OpenSpeakers() {
  Device result;
  result.device = alcOpenDevice(nullptr);
  if (result.device) result.context = alcCreateContext(result.device, kSpeakerFormat);
  if (result.context) return result;
  if (result.device) alcCloseDevice(result.device);
  return {};
}

SoundOutput::Device SoundOutput::OpenMemory() {
  const ALCint format[] = {ALC_FORMAT_CHANNELS_SOFT,
                           ALC_STEREO_SOFT,
                           ALC_FORMAT_TYPE_SOFT,
                           ALC_FLOAT_SOFT,
                           ALC_FREQUENCY,
                           kFrequency,
                           ALC_HRTF_SOFT,
                           ALC_FALSE,
                           ALC_OUTPUT_LIMITER_SOFT,
                           ALC_TRUE,
                           0};
  Device result;
  result.isInMemory = true;
  result.device = alcLoopbackOpenDeviceSOFT(nullptr);
  if (result.device) result.context = alcCreateContext(result.device, format);
  return result;
}

void SoundOutput::Start() {
  if (std::exchange(_isStarted, true)) return;
  LookForSpeakers();
  std::atexit([] { Instance().Close(); });
}

void SoundOutput::StartInMemory() {
  if (std::exchange(_isStarted, true)) return;
  setenv("ALSOFT_DRIVERS", "null", 0);  // the library need not look for a sound server either
  Use(OpenMemory());
  std::atexit([] { Instance().Close(); });
}

void SoundOutput::LookForSpeakers() {
  constexpr float kSecondsBetween = 5;
  _untilNextLook = kSecondsBetween;
  _opening = std::async(std::launch::async, OpenSpeakers);
}

// As when a headset is unplugged, or when the system's sound server ends: what plays on it then ends at once.
bool SoundOutput::IsLost() const {
  ALCint isConnected = ALC_TRUE;
  if (!_device.isInMemory) alcGetIntegerv(_device.device, ALC_CONNECTED, 1, &isConnected);
  return isConnected == ALC_FALSE;
}

bool SoundOutput::IsReady() {
  Start();
  if (_opening.valid() && _opening.wait_for(std::chrono::seconds(0)) == std::future_status::ready) {
    const Device speakers = _opening.get();
    if (speakers.context) {
      Use(speakers);
    } else if (!_device.context) {
      Log::Info("There is no sound device: the game plays without sound.");
      Use(OpenMemory());
    }
  }
  return _device.context != nullptr;
}

// What sounds on the device before ends with it.
void SoundOutput::Use(Device device) {
  for (size_t i = _sources.size(); i-- > 0;) {
    if (_sources[i]->_voice != 0) _sources[i]->Stop();
  }
  const Device before = std::exchange(_device, device);
  _deviceNumber++;
  alcMakeContextCurrent(device.context);
  alcDestroyContext(before.context);
  alcCloseDevice(before.device);
  if (!device.context) return;
  alDistanceModel(AL_LINEAR_DISTANCE_CLAMPED);
  alListenerf(AL_GAIN, kMasterGain);
  ApplyPause();
}

// The library must not be at work any more when the program's end takes it apart.
void SoundOutput::Close() {
  if (_opening.valid()) Use(_opening.get());
  Use({});
}

void SoundOutput::SetPaused(bool paused) {
  _isPaused = paused;
  ApplyPause();
}

void SoundOutput::ApplyPause() {
  if (!_device.context || _device.isInMemory) return;
  if (IsPaused()) {
    alcDevicePauseSOFT(_device.device);
  } else {
    alcDeviceResumeSOFT(_device.device);
  }
}

void SoundOutput::Add(SoundSource& source) {
  if (std::ranges::find(_sources, &source) == _sources.end()) _sources.push_back(&source);
}

void SoundOutput::Advance(float seconds) {
  _rendered.clear();
  if (!IsReady() || IsPaused()) return;
  _untilNextLook -= seconds;
  if (_untilNextLook <= 0 && !_opening.valid() && IsLost()) LookForSpeakers();
  for (size_t i = _sources.size(); i-- > 0;) {               // backwards: those that end leave the list
    if (i < _sources.size()) _sources[i]->Advance(seconds);  // who hears of a beginning may end others
  }
  if (_device.isInMemory) Render(seconds);
}

void SoundOutput::Render(float seconds) {
  _samplesDue += double(seconds) * kFrequency;
  auto samples = ALCsizei(_samplesDue);
  _samplesDue -= samples;
  _rendered.resize(size_t(samples) * 2);
  alcRenderSamplesSOFT(_device.device, _rendered.data(), samples);
}

// ---- Clips ----

const SoundClip* SoundClip::Find(std::string_view name) {
  static auto& clips = *new std::map<std::string, std::unique_ptr<SoundClip>, std::less<>>;
  auto known = clips.find(name);
  if (known != clips.end()) return known->second.get();
  std::unique_ptr<SoundClip> clip;
  try {
    clip.reset(new SoundClip(name));
  } catch (const IoError& error) {
    Log::Warning(error.what());
  }
  return clips.emplace(name, std::move(clip)).first->second.get();
}

const std::vector<const SoundClip*>& SoundClip::FindAll(std::string_view name) {
  static auto& all = *new std::map<std::string, std::vector<const SoundClip*>, std::less<>>;
  auto known = all.find(name);
  if (known != all.end()) return known->second;
  std::vector<const SoundClip*> variants;
  while (Folders::HasAsset(fmt::format("sounds/{}{}.wav", name, variants.size() + 1))) {
    variants.push_back(Find(fmt::format("{}{}", name, variants.size() + 1)));
  }
  if (variants.empty() && Folders::HasAsset(fmt::format("sounds/{}.wav", name))) variants.push_back(Find(name));
  return all.emplace(name, std::move(variants)).first->second;
}

SoundClip::SoundClip(std::string_view name) : _name(name) {
  const std::string asset = fmt::format("sounds/{}.wav", name);
  Bytes file = Folders::ReadAsset(asset);
  SDL_AudioSpec format{};
  Uint8* data = nullptr;
  Uint32 length = 0;
  if (!SDL_LoadWAV_RW(SDL_RWFromConstMem(file.data(), int(file.size())), 1, &format, &data, &length)) {
    throw IoError("Cannot read the sound " + asset + ": " + SDL_GetError());
  }
  std::unique_ptr<Uint8, void (*)(Uint8*)> owner(data, SDL_FreeWAV);
  if (format.format != AUDIO_S16SYS || format.channels > 2) {
    throw IoError("The sound " + asset + " is neither mono nor stereo with 16 bits");
  }
  auto samples = reinterpret_cast<const int16_t*>(data);
  _samples.assign(samples, samples + length / sizeof(int16_t));
  _channels = format.channels;
  _frequency = format.freq;
  _seconds = float(_samples.size()) / float(_channels) / float(_frequency);
}

unsigned SoundClip::Buffer() const {
  const unsigned device = SoundOutput::Instance().DeviceNumber();
  if (std::exchange(_device, device) != device) {
    alGenBuffers(1, &_buffer);
    alBufferData(_buffer, _channels == 1 ? AL_FORMAT_MONO16 : AL_FORMAT_STEREO16, _samples.data(),
                 ALsizei(_samples.size() * sizeof(int16_t)), _frequency);
  }
  return _buffer;
}

// ---- Sources ----

float SoundSource::Play(const SoundClip* clip, float delay) {
  Stop();
  _clip = clip;
  if (!clip) return 0;
  SoundOutput& output = SoundOutput::Instance();
  if (output.IsPaused() && !_isLooping) return clip->Seconds();
  _state = State::Waiting;
  _delay = delay;
  output.Add(*this);
  return clip->Seconds();
}

void SoundSource::Stop() {
  if (_state == State::Silent) return;
  _state = State::Silent;
  if (_voice != 0) alDeleteSources(1, &_voice);
  _voice = 0;
  SoundOutput::Instance().Remove(*this);
}

void SoundSource::Advance(float seconds) {
  if (_fadeSeconds > 0) {
    float part = std::min(seconds / _fadeSeconds, 1.0f);
    _volume += (_fadeTarget - _volume) * part;
    _fadeSeconds -= seconds;
    Apply();
  }
  if (_state == State::Waiting) {
    _delay -= seconds;
    if (_delay <= 0) Begin();
    return;
  }
  ALint state = AL_STOPPED;
  alGetSourcei(_voice, AL_SOURCE_STATE, &state);
  if (state == AL_STOPPED) Stop();
}

void SoundSource::Begin() {
  alGetError();
  alGenSources(1, &_voice);
  if (alGetError() != AL_NO_ERROR) {  // hundreds are sounding already: nobody misses this one
    _voice = 0;
    return Stop();
  }
  _state = State::Sounding;
  alSourcei(_voice, AL_BUFFER, ALint(_clip->Buffer()));
  Apply();
  alSourcePlay(_voice);
  Sounds::Begun.Raise(*_clip);
}

void SoundSource::Apply() {
  if (_voice == 0) return;
  AlVector place(_position.value_or(Vector3(0)));
  alSourcei(_voice, AL_SOURCE_RELATIVE, !_position);
  alSource3f(_voice, AL_POSITION, place.x, place.y, place.z);
  alSourcef(_voice, AL_REFERENCE_DISTANCE, kNear);
  alSourcef(_voice, AL_MAX_DISTANCE, kFar);
  alSourcef(_voice, AL_GAIN, _volume);
  alSourcef(_voice, AL_PITCH, _pitch);
  alSourcei(_voice, AL_LOOPING, _isLooping);
}

void SoundSource::SetVolume(float volume) {
  _volume = std::clamp(volume, 0.0f, 1.0f);
  _fadeSeconds = 0;
  Apply();
}

void SoundSource::FadeTo(float volume, float seconds) {
  if (seconds <= 0) return SetVolume(volume);
  _fadeTarget = std::clamp(volume, 0.0f, 1.0f);
  _fadeSeconds = seconds;
}

void SoundSource::SetPitch(float pitch) {
  _pitch = std::clamp(pitch, 0.1f, 4.0f);
  Apply();
}

void SoundSource::SetLooping(bool looping) {
  _isLooping = looping;
  Apply();
}

void SoundSource::SetPosition(std::optional<Vector3> position) {
  _position = position;
  Apply();
}

// ---- All of them ----

namespace Sounds {

void Start() {
  SoundOutput::Instance().Start();
}
void StartInMemory() {
  SoundOutput::Instance().StartInMemory();
}
void Advance(float seconds) {
  SoundOutput::Instance().Advance(seconds);
}
void PauseAll() {
  SoundOutput::Instance().SetPaused(true);
}
void ResumeAll() {
  SoundOutput::Instance().SetPaused(false);
}
void LoseDevice() {
  SoundOutput::Instance().LoseDevice();
}
std::span<const float> Rendered() {
  return SoundOutput::Instance().Rendered();
}

void SetListener(Vector3 position, Quaternion rotation) {
  if (!SoundOutput::Instance().IsReady()) return;
  AlVector place(position), forward(rotation * Vector3(0, 0, 1)), up(rotation * Vector3(0, 1, 0));
  const float directions[] = {forward.x, forward.y, forward.z, up.x, up.y, up.z};
  alListener3f(AL_POSITION, place.x, place.y, place.z);
  alListenerfv(AL_ORIENTATION, directions);
}

}  // namespace Sounds
