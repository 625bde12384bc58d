#include "game/Flight.h"

#include <algorithm>
#include <cmath>
#include <memory>
#include <optional>

#include "core/Constants.h"
#include "core/Globals.h"
#include "core/OptionsStorage.h"
#include "core/ScriptHost.h"
#include "core/ThreadProcessor.h"
#include "core/TimeController.h"
#include "engine/Input.h"
#include "engine/Journey.h"
#include "engine/SceneObject.h"
#include "engine/Time.h"
#include "engine/drawing/Camera.h"
#include "render/sky/Environment.h"
#include "render/sky/SunLightController.h"
#include "render/streaming/ChunkletViews.h"
#include "render/streaming/MapOptimizer.h"
#include "storage/WorldStorage.h"
#include "terrain/MapGenerator.h"
#include "world/Map.h"

namespace {

constexpr float kFullSpeed = 11;  // blocks a second, as players fly

class Flight : public Component {
 public:
  static constexpr int kFrameOrder = -800;

  void OnCreated() override {
    _head = &SceneObject::Create("Head");
    auto& camera = _head->Add<Camera>(Renderer::Layer::World);
    camera.SetRange(0.1f, static_cast<float>(OptionsStorage::MainCameraFarClip()));

    SceneObject& world = SceneObject::Create("Map");
    _views = &world.Add<ChunkletViews>(_map);
    _streamer = &world.Add<MapOptimizer>(_map, *_views);
    Listen(_streamer->StartFound, [this](Vector3 point, std::optional<Vector3i>) { MoveTo(point + kEyes); });
    Listen(_streamer->InitialBuildCompleted, [this] { _isFlying = true; });

    constexpr int kSeed = 12;  // meadows, woods and snow
    auto generator = std::make_unique<MapGenerator>(MapGenerator::GeneratorType::CavesAndWood, kSeed, false);
    _streamer->Init(_storage.Open(_map, std::move(generator)), kSeed, {}, Bounds2i::Infinite);
    _sunLight.emplace(*_views, _clock);
    SceneObject::Create("Environment").Add<Environment>(_map, *_head).Init(true);
    AddSteps();
  }

  void OnEarly() override {
    if (_isFlying) _clock.Advance(Time::FrameSeconds());
  }

  void OnFrame() override {
    if (!_isFlying) return;
    for (const Touch& touch : Input::Touches()) {
      if (touch.phase == Touch::Phase::Held) Turn(0.25f * Vector2(touch.movement.x, -touch.movement.y));
    }
    const auto way = [](Key forth, Key back) { return float(Input::IsHeld(forth)) - float(Input::IsHeld(back)); };
    Fly({way(Key::D, Key::A), way(Key::Space, Key::LeftShift), way(Key::W, Key::S)});
    _streamer->SetViewpoint({_head->Position(), _head->Rotation()});
  }

 private:
  static constexpr Vector3 kEyes{0, 1.62f, 0};

  void MoveTo(Vector3 point) { _head->SetPosition(point); }
  void Turn(Vector2 degrees) {
    _angles.y += degrees.x;
    _angles.x = std::clamp(_angles.x + degrees.y, -89.0f, 89.0f);
    _head->SetRotation(FromEuler(_angles));
  }
  void Fly(Vector3 way) {
    const Vector3 step = FromEuler({0, _angles.y, 0}) * way * (kFullSpeed * Time::FrameSeconds());
    MoveTo(_head->Position() + step);
  }

  // Straight on and round bends, up and down, and now and then right back.
  void FlyByItself(float seconds) {
    constexpr int kFramesPerSecond = 60;
    const int frames = static_cast<int>(seconds * kFramesPerSecond);
    for (int frame = 0; frame < frames; ++frame) {
      const float now = static_cast<float>(frame) / kFramesPerSecond;
      const bool turnsBack = frame % (20 * kFramesPerSecond) == 19 * kFramesPerSecond;
      Turn({turnsBack ? 180 : 0.9f * std::sin(now * 0.6f), 0.2f * std::cos(now * 0.9f)});
      Fly({0, 0.7f * std::sin(now * 0.25f), 1});
      Journey::RunFrames(1);
      _mostMissing = std::max(_mostMissing, _streamer->CountMissing());
    }
  }

  void AddSteps() {
    Journey::AddStep("fly for", [this](Journey::Words& words) {
      FlyByItself(words.NextNumber());
      words.Take("seconds");
    });
    Journey::AddStep("fly to", [this](Journey::Words& words) {
      MoveTo(Vector3i::Map2ScenePosition(Vector3i(words.NextPoint())));
      Journey::RunFrames(3);
    });
    Journey::AddStep("look", [this](Journey::Words& words) {
      _angles = Vector3(0);
      Turn(words.NextPixel());
      Journey::RunFrames(1);
    });
    Journey::AddStep("time", [this](Journey::Words& words) {
      const int hours = words.NextInt(), minutes = words.IsEmpty() ? 0 : words.NextInt();
      _clock.Init(TimeDate(hours, minutes, 0).Ticks());
      Journey::RunFrames(5);
    });
    Journey::AddStep("put", [this](Journey::Words& words) {
      const int block = words.NextInt();
      const Vector3i from(words.NextPoint()), to = words.Take("to") ? Vector3i(words.NextPoint()) : from;
      for (int x = from.x; x <= to.x; ++x)
        for (int y = from.y; y <= to.y; ++y)
          for (int z = from.z; z <= to.z; ++z) _map.SetBlockAndRecompute(BlockData(block, 0, 0, 0), {x, y, z}, true);
      Journey::RunFrames(3);
    });
    Journey::AddStep("texture pack", [](Journey::Words& words) { OptionsStorage::TexturePack.Set(words.NextInt()); });
    Journey::AddValue("flying", [this](Journey::Words&) { return _isFlying; });
    Journey::AddValue("shown sections", [this](Journey::Words&) { return _views->ShownCount(); });
    Journey::AddValue("missing sections", [this](Journey::Words&) { return _streamer->CountMissing(); });
    Journey::AddValue("most missing sections", [this](Journey::Words&) { return _mostMissing; });
    Journey::AddTextValue(
        "place", [this](Journey::Words&) { return Vector3i::Scene2MapPosition(_head->Position()).ToString(); });
  }

  Map _map;
  TimeController _clock;
  WorldStorage _storage{SavedGame(Constants::SavePathMap("Flight"), "Flight")};
  std::optional<SunLightController> _sunLight;
  SceneObject* _head = nullptr;
  ChunkletViews* _views = nullptr;
  MapOptimizer* _streamer = nullptr;
  Vector3 _angles{0};
  bool _isFlying = false;
  int _mostMissing = 0;
};

}  // namespace

void BuildFlight() {
  SceneObject& game = SceneObject::Create("Game");
  game.Add<ScriptHost>();
  game.Add<ThreadProcessor>();
  game.Add<Flight>();
}
