/*
 * Plays the clips of a set by giving each one a Track with its own time, weight and settings.
 * Play, CrossFade and Queue only change tracks or the queue; OnLateFrame does the rest. It
 * advances the tracks, begins what waits, poses the objects if they are seen and raises the calls
 * last. A Track and its fade outlive isPlaying, so a stopped clip goes on blending until its
 * weight is 0. Tracks point to their clips, so the ClipSet must live as long as the player.
 */
#include "engine/animation/ClipPlayer.h"

#include <algorithm>

#include "engine/Errors.h"
#include "engine/Time.h"
#include "engine/scene/SceneObject.h"

ClipPlayer::ClipPlayer(const ClipSet& clips) {
  for (const Clip& clip : clips.clips) {
    // Mode and layer are copied, so changing them here leaves the shared clip alone. Each Track
    // has its own place in memory, which keeps pointers in the queue valid when the list is
    // sorted.
    _tracks.push_back(std::make_unique<Track>(Track{&clip, clip.mode, clip.layer}));
  }
  SortByLayer();
}

// Takes its memory now, so that beginning a clip needs none.
void ClipPlayer::OnCreated() {
  constexpr size_t kUsualQueue = 16;
  _queue.reserve(kUsualQueue);
  for (const auto& track : _tracks) FindTargets(*track);
}

void ClipPlayer::SortByLayer() {
  // Show needs the tracks of a layer side by side. The stable sort keeps the former order within a
  // layer.
  std::stable_sort(_tracks.begin(), _tracks.end(), [](const auto& a, const auto& b) { return a->layer < b->layer; });
}

// ---- Playing ----

float ClipPlayer::Play(std::string_view name) {
  return CrossFade(name, 0);
}

float ClipPlayer::CrossFade(std::string_view name, float seconds) {
  Track& track = Get(name);
  // A clip that plays already is left alone, its fade included. The result is at the clip's speed:
  // 1.5 seconds at speed 2 last 0.75.
  if (!track.isPlaying) Begin(track, seconds);
  return track.clip->seconds / track.speed;
}

float ClipPlayer::Queue(std::string_view name, float fadeSeconds) {
  Track& track = Get(name);
  _queue.push_back({&track, fadeSeconds});
  // Begins the one at the front, which is the new one only if nothing else waited.
  if (!IsPlaying()) BeginNext();
  return track.clip->seconds / track.speed;
}

void ClipPlayer::BeginNext() {
  // Copied before the entry is erased. The queue must not be empty.
  const Waiting next = _queue.front();
  _queue.erase(_queue.begin());
  Begin(*next.track, next.fadeSeconds);
}

// Takes the place of what plays on its layer.
void ClipPlayer::Begin(Track& track, float fadeSeconds) {
  for (const auto& other : _tracks) {
    if (other->layer != track.layer || other.get() == &track) continue;
    // The others lose their weight in the same time as the new one gains it, each from where it
    // stands now.
    other->isPlaying = false;
    Fade(*other, 0, fadeSeconds);
  }
  Rewind(track);
  track.isPlaying = true;
  Fade(track, 1, fadeSeconds);
  // Looks again for objects that were missing or have gone since the last time.
  FindTargets(track);
}

void ClipPlayer::Fade(Track& track, float weight, float seconds) {
  if (seconds <= 0) track.weight = weight;
  // Weight per second, from the present weight: from 0.4 to 1 in 0.2 seconds is a rate of 3.
  // Advance clamps the result, so the rate may stay set afterwards.
  track.fade = seconds > 0 ? (weight - track.weight) / seconds : 0;
}

void ClipPlayer::Rewind(Track& track) {
  track.seconds = track.played = 0;
  track.direction = 1;
}

void ClipPlayer::Rewind(std::string_view name) {
  Rewind(Get(name));
}

void ClipPlayer::Stop(Track& track) {
  // A clip that is already stopped keeps the fade it has; a new one would start from its smaller
  // weight and take longer.
  if (!std::exchange(track.isPlaying, false)) return;
  Fade(track, 0, kFade);
}

void ClipPlayer::Stop(std::string_view name) {
  Stop(Get(name));
  if (!IsPlaying() && !_queue.empty()) BeginNext();
}

void ClipPlayer::StopAll() {
  // Without this, OnLateFrame would begin the next waiting clip as soon as nothing plays.
  _queue.clear();
  for (const auto& track : _tracks) Stop(*track);
}

// ---- Each clip ----

ClipPlayer::Track* ClipPlayer::Find(std::string_view name) const {
  for (const auto& track : _tracks) {
    if (track->clip->name == name) return track.get();
  }
  return nullptr;
}

ClipPlayer::Track& ClipPlayer::Get(std::string_view name) const {
  Track* track = Find(name);
  if (!track) throw ArgumentError("name", "There is no clip \"" + std::string(name) + "\"");
  return *track;
}

bool ClipPlayer::Has(std::string_view name) const {
  return Find(name) != nullptr;
}
bool ClipPlayer::IsPlaying(std::string_view name) const {
  return Get(name).isPlaying;
}

bool ClipPlayer::IsPlaying() const {
  return std::any_of(_tracks.begin(), _tracks.end(), [](const auto& track) { return track->isPlaying; });
}

float ClipPlayer::Length(std::string_view name) const {
  return Get(name).clip->seconds;
}

float ClipPlayer::NormalizedTime(std::string_view name) const {
  const Track& track = Get(name);
  // Counts clip time, with speed applied: 3 seconds played of a 1.5 second clip give 2.
  return track.played / track.clip->seconds;
}

void ClipPlayer::SetMode(std::string_view name, Clip::Mode mode) {
  Get(name).mode = mode;
}
void ClipPlayer::SetSpeed(std::string_view name, float speed) {
  Get(name).speed = speed;
}

void ClipPlayer::SetLayer(std::string_view name, int layer) {
  Get(name).layer = layer;
  // Clips already playing on the new layer are not stopped; both blend there until another one
  // begins.
  SortByLayer();
}

// ---- In each frame ----

void ClipPlayer::OnLateFrame() {
  for (const auto& track : _tracks) {
    // Skips what is neither seen nor coming in. A track that starts at weight 0 passes because its
    // fade is above 0.
    if (track->weight <= 0 && track->fade <= 0) continue;
    _isPoseDue = true;
    Advance(*track, Time::FrameSeconds());
  }
  if (!_isPoseDue) return;
  // Comes after advancing, so that a clip which ended in this frame is followed at once.
  if (!_queue.empty() && !IsPlaying()) BeginNext();
  if (_isSeen) {
    // While unseen, the pose stays due. Objects are brought up to date when seen again, even if
    // all clips have ended meanwhile.
    Show();
    _isPoseDue = false;
  }

  // Raised after the loop over the tracks, so listeners may start or stop clips without disturbing
  // it.
  for (size_t i = 0; i < _calls.size(); ++i) Called.Raise(*_calls[i]);
  _calls.clear();
}

void ClipPlayer::Advance(Track& track, float frameSeconds) {
  // Fading runs on plain frame time; the speed affects only the clip's own time.
  track.weight = std::clamp(track.weight + track.fade * frameSeconds, 0.0f, 1.0f);
  const float length = track.clip->seconds;
  float seconds = std::max(frameSeconds * track.speed, 0.0f);
  // Each pass goes to the end at most and carries the remainder on. A loop of 0.8 at 0.7 with 0.25
  // to go uses 0.1, returns to 0 and ends at 0.15.
  while (seconds > 0) {
    const float from = track.seconds;
    const float room = track.direction > 0 ? length - from : from;
    const float step = std::min(seconds, room);
    track.seconds += step * track.direction;
    track.played += step;
    // A clip that is fading out calls nothing. One that holds takes steps of 0 at its end, which
    // would otherwise raise a call there in every frame.
    if (track.isPlaying && (step > 0 || track.mode != Clip::Mode::Hold)) Collect(track, from, step == room);
    if (seconds < room) return;

    seconds -= step;
    if (track.mode == Clip::Mode::Once) return Stop(track);
    if (track.mode == Clip::Mode::Hold) return;
    if (track.mode == Clip::Mode::Loop) {
      track.seconds = 0;
      // Matters when a PingPong clip was switched to Loop on its way back.
      track.direction = 1;
    } else {
      track.direction = -track.direction;
    }
  }
}

// Remembers the calls that the clip passed. One at the very end or turn is called once.
void ClipPlayer::Collect(const Track& track, float from, bool isAtEnd) {
  for (const Clip::Call& call : track.clip->calls) {
    // The start of a step counts and its end does not, so a call between two frames comes once. On
    // the way back, one at the end was already raised on arrival, and one at 0 is left for the
    // next way forward.
    const bool isPassed = track.direction > 0
                              ? call.seconds >= from && (call.seconds < track.seconds || isAtEnd)
                              : call.seconds < from && call.seconds >= track.seconds && call.seconds > 0;
    if (isPassed) _calls.push_back(&call.name);
  }
}

// ---- Poses ----

void ClipPlayer::FindTargets(Track& track) {
  track.targets.clear();
  for (const Clip::Channel& channel : track.clip->channels) {
    auto target = std::find_if(_targets.begin(), _targets.end(),
                               [&](const Target& known) { return known.name == channel.object; });
    if (target == _targets.end()) target = _targets.insert(target, Target{channel.object});
    if (!target->object) {
      // Clips that name the same object share one target, so their movements can blend. For a
      // newly found object isMoved is cleared, so that Show takes that object's own pose and not
      // the old one's.
      target->object = channel.object == "." ? &Object() : Object().FindBelow(channel.object);
      target->isMoved = false;
    }
    // An index rather than a pointer, because adding targets can move the others in memory.
    track.targets.push_back(int(target - _targets.begin()));
  }
}

// Adds up what the tracks of each layer want, then lays the layers over each other.
void ClipPlayer::Show() {
  // There is at least one track here, since only an advanced track makes a pose due.
  int layer = _tracks.front()->layer;
  for (const auto& track : _tracks) {
    if (track->weight <= 0) continue;
    if (track->layer != layer) EndLayer();
    layer = track->layer;
    for (size_t i = 0; i < track->targets.size(); ++i) {
      const Clip::Channel& channel = track->clip->channels[i];
      Blend& blend = _targets[size_t(track->targets[i])].parts[int(channel.part)];
      const Vector3 neutral(channel.part == Clip::Part::Size ? 1 : 0);
      // Sums differences from rest, so that 0 means no change for sizes too: 1.1 at weight 0.5
      // adds 0.05.
      blend.sum += (channel.At(track->seconds) - neutral) * track->weight;
      blend.weight += track->weight;
    }
  }
  EndLayer();
  for (Target& target : _targets) Show(target);
}

void ClipPlayer::EndLayer() {
  for (Target& target : _targets) {
    for (Blend& blend : target.parts) {
      if (blend.weight <= 0) continue;
      const float covered = std::min(blend.weight, 1.0f);
      // A weighted average of this layer covers what lies below by its weight, at most fully. A
      // turn of 30 at weight 0.4 over a lower 10 gives 10 * 0.6 + 12 = 18.
      blend.value = blend.value * (1 - covered) + blend.sum * (covered / blend.weight);
      blend.isUsed = true;
      blend.sum = Vector3(0);
      blend.weight = 0;
    }
  }
}

void ClipPlayer::Show(Target& target) {
  // The names follow the order of Clip::Part, by which the parts are indexed.
  auto& [turn, move, size] = target.parts;
  const bool isMoved = turn.isUsed || move.isUsed || size.isUsed;
  SceneObject* object = target.object.Get();
  // Also runs once after the last movement ends: all values are 0 then, which puts the object back
  // into its own pose.
  if (object && (isMoved || target.isMoved)) {
    // Taken only when movement begins; later the object's pose already contains the clips.
    if (!target.isMoved) {
      target.position = object->LocalPosition();
      target.rotation = object->LocalRotation();
      target.scale = object->LocalScale();
    }
    object->SetLocalPosition(target.position + move.value);
    object->SetLocalRotation(target.rotation * FromEuler(turn.value));
    object->SetLocalScale(target.scale * (Vector3(1) + size.value));
  }
  target.isMoved = isMoved;
  for (Blend& blend : target.parts) blend = Blend();
}
