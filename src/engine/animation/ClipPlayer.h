// Plays clips on the object it belongs to and on those below it.
//
//   ClipPlayer& moves = sheep.Add<ClipPlayer>(ClipSet::FromAsset("clips/sheep.txt"));
//   moves.CrossFade("Walk");
//   float seconds = moves.Queue("Graze");     // after what plays now
//   Listen(moves.Called, [this](const std::string& name) { if (name == "Step") MakeNoise(); });
//
// Clips of one layer take turns; those of a higher layer cover what they move. What no clip moves any more returns
// gently to the pose that it had by itself. Clips advance in each frame before the late calls, on frame time.
//
// A name that is no clip is an ArgumentError; ask Has first.
#pragma once

#include <memory>
#include <string>
#include <string_view>
#include <vector>

#include "engine/animation/Clip.h"
#include "engine/scene/Component.h"

class ClipPlayer : public Component {
 public:
  explicit ClipPlayer(const ClipSet& clips);

  // ---- Playing ----
  // Each returns how long the clip lasts at its speed. One that plays already goes on; Rewind lets it begin anew.
  float Play(std::string_view name);
  float CrossFade(std::string_view name, float seconds = kFade);
  // Begins from the start when everything that plays or waits now is over. Behind a loop it waits until that is stopped
  // or switched to play once.
  float Queue(std::string_view name, float fadeSeconds = kFade);

  void Rewind(std::string_view name);
  void Stop(std::string_view name);
  void StopAll();  // what is queued too

  // ---- Each clip ----
  bool Has(std::string_view name) const;
  bool IsPlaying(std::string_view name) const;
  bool IsPlaying() const;  // any
  float Length(std::string_view name) const;
  // How much has played, in lengths of the clip: goes on rising while it loops.
  float NormalizedTime(std::string_view name) const;

  // A loop that is switched to Once plays its cycle to the end.
  void SetMode(std::string_view name, Clip::Mode mode);
  void SetSpeed(std::string_view name, float speed);
  void SetLayer(std::string_view name, int layer);

  // While nobody sees the object its clips go on and call, but move nothing.
  void SetSeen(bool isSeen) { _isSeen = isSeen; }

  // Names called by the clips as they play.
  Event<const std::string&> Called;

  static constexpr float kFade = 0.2f;
  static constexpr int kFrameOrder = -1000;
  void OnCreated() override;
  void OnLateFrame() override;

 private:
  struct Track {
    const Clip* clip;
    Clip::Mode mode;
    int layer;
    float speed = 1;
    bool isPlaying = false;
    float seconds = 0;         // within the clip
    float direction = 1;       // -1 on the way back of PingPong
    float played = 0;          // seconds since it began
    float weight = 0;          // how much of it is seen, also while it fades after its end
    float fade = 0;            // how fast that changes, a second
    std::vector<int> targets;  // of each channel
  };
  struct Blend {
    Vector3 sum{0}, value{0};
    float weight = 0;
    bool isUsed = false;
  };
  struct Target {
    std::string name;
    Handle<SceneObject> object;
    Blend parts[3];  // turn, move, size
    // The pose that it has by itself, while clips move it.
    bool isMoved = false;
    Vector3 position{0}, scale{1};
    Quaternion rotation{1, 0, 0, 0};
  };
  struct Waiting {
    Track* track;
    float fadeSeconds;
  };

  Track* Find(std::string_view name) const;
  Track& Get(std::string_view name) const;
  void SortByLayer();
  void Begin(Track& track, float fadeSeconds);
  void BeginNext();
  void Fade(Track& track, float weight, float seconds);
  void Rewind(Track& track);
  void Stop(Track& track);
  void FindTargets(Track& track);
  void Advance(Track& track, float seconds);
  void Collect(const Track& track, float from, bool isAtEnd);
  void Show();
  void EndLayer();
  void Show(Target& target);

  std::vector<std::unique_ptr<Track>> _tracks;  // lower layers first
  std::vector<Target> _targets;
  std::vector<Waiting> _queue;
  std::vector<const std::string*> _calls;  // of this frame
  bool _isSeen = true;
  bool _isPoseDue = false;  // the clips went on since the objects were last moved
};
