// What players feel of a room, against the real server on loopback, without drawing.
//
//   LineIntoAFullChat    a frame in which it arrives and is laid out, beside one without
//   NineteenOthers       the main thread's work in a frame while they move and build, beside one in an empty room
//   BlockOfAnother       from his tap until the new mesh is here
//   OpenAChangedRoom     32 x 32 chunks and 100,000 changes: from the download until all of the first view shows them
#include <benchmark/benchmark.h>

#include <time.h>

#include <chrono>
#include <thread>

#include "core/ThreadProcessor.h"
#include "core/settings/Globals.h"
#include "engine/Engine.h"
#include "engine/drawing/Camera.h"
#include "engine/scene/Scenes.h"
#include "game/room/Avatars.h"
#include "game/room/SharedBlocks.h"
#include "hud/chat/OnScreenMessagesScrollableWnd.h"
#include "render/streaming/MapOptimizer.h"
#include "storage/ChunkStore.h"
#include "support/OtherPlayer.h"
#include "support/TemporaryFolder.h"
#include "terrain/MapGenerator.h"
#include "ui/Window.h"
#include "world/blocks/BlockIds.h"

namespace {

using Clock = std::chrono::steady_clock;

double SecondsSince(Clock::time_point start) {
  return std::chrono::duration<double>(Clock::now() - start).count();
}

double WorkedSeconds() {  // of this thread
  timespec time{};
  clock_gettime(CLOCK_THREAD_CPUTIME_ID, &time);
  return double(time.tv_sec) + double(time.tv_nsec) * 1e-9;
}

// Answers the work that it took.
double RunFrame() {
  const Clock::time_point start = Clock::now();
  const double before = WorkedSeconds();
  Engine::RunFrame();
  const double worked = WorkedSeconds() - before;
  std::this_thread::sleep_until(start + std::chrono::microseconds(16667));
  return worked;
}

// ---- The chat ----

class Corner : public Window {
 public:
  Control<OnScreenMessagesScrollableWnd> chat;
  void Build(Ui ui) override { chat = ui.Child<OnScreenMessagesScrollableWnd>("Chat").At(Side::TopLeft); }
};

void LineIntoAFullChat(benchmark::State& state, int lines) {
  Engine::Start({.output = Graphics::Output::Nothing, .isSimulated = true});
  Corner& corner = Window::Make<Corner>();
  corner.Show();
  corner.chat->Init(640, 300, 128, 1, Side::Left);
  corner.chat->SetEnabled(true);
  int said = 0;
  const auto frameWith = [&](int count) {
    while (count-- > 0) corner.chat->Add("[u]Bob[/u]> [FFD060]Come and see my tower, number " + std::to_string(said++));
    Engine::RunFrame();
  };
  frameWith(128);
  for (auto _ : state) frameWith(lines);
  Engine::Stop();
}
BENCHMARK_CAPTURE(LineIntoAFullChat, None, 0)->Unit(benchmark::kMicrosecond);
BENCHMARK_CAPTURE(LineIntoAFullChat, One, 1)->Unit(benchmark::kMicrosecond);

// ---- A room of the largest size ----

constexpr Vector3i kMiddle(256, 90, 256);

class Land : public Component {
 public:
  explicit Land(const std::filesystem::path& folder) : _folder(folder) {}

  void OnCreated() override {
    constexpr int kSeed = 12;
    constexpr bool kStoresAll = true;
    Object().Add<ThreadProcessor>();
    views = &Object().Add<ChunkletViews>();
    auto& streamer = Object().Add<MapOptimizer>(map, *views);
    store.emplace(map, _folder,
                  std::make_unique<MapGenerator>(MapGenerator::GeneratorType::CavesAndWood, kSeed, kStoresAll));
    SceneObject& eye = SceneObject::Create("Eye");
    eye.SetLocalPosition(Vector3i::Map2ScenePosition(kMiddle));
    eye.Add<Camera>(Renderer::Layer::World);
    SceneObject::Create("Enemies").Add<Avatars>(Multiplayer::Instance(), eye);
    Listen(streamer.InitialBuildCompleted, [this] { isBuilt = true; });
    streamer.Init(*store, kSeed, eye.Position(), {{0, 0}, {31, 31}});
  }

  Map map;
  SharedBlocks blocks{map, Multiplayer::Instance()};
  std::optional<ChunkStore> store;
  ChunkletViews* views = nullptr;
  bool isBuilt = false;

 private:
  std::filesystem::path _folder;
};

struct Room {
  Room() {
    Engine::Start({.output = Graphics::Output::Nothing});
    Scenes::Register("Land", [this] { land = &SceneObject::Create("Land").Add<Land>(folder.Path()); });
    Build();
    land->store->Save(ChunkStore::Which::All, {}).get();
    Globals::IsMultiplayerMode = true;
    host.emplace("Host");
    host->Host(server, "Hut");
  }
  ~Room() {
    session.HardDisconnect();
    Engine::Stop();
    Globals::IsMultiplayerMode = false;
  }

  void Build() {
    Scenes::Load("Land");
    do RunFrame();
    while (!land->isBuilt);
  }
  void Enter() {
    RoomEntry::LogIn(session, "Ann", 0);
    RoomEntry::Join(session, "Hut");
    session.GraphicsInitialized({1, 1, 1}, {0, 0, 0});
  }

  TemporaryFolder folder;
  RealServer server;
  Multiplayer& session = Multiplayer::Instance();
  std::optional<OtherPlayer> host;
  Land* land = nullptr;
};

// The work of the others' own sessions, which share this thread, is counted too.
void NineteenOthers(benchmark::State& state, int count) {
  Room room;
  room.Enter();
  std::vector<std::unique_ptr<OtherPlayer>> guests;
  std::vector<OtherPlayer*> others{&*room.host};
  while (int(others.size()) < count) {
    others.push_back(guests.emplace_back(std::make_unique<OtherPlayer>("Guest" + std::to_string(others.size()))).get());
    others.back()->Join("Hut");
  }
  for (OtherPlayer* other : others) other->session.SetProcessEvents(false);
  int frame = 0;
  for (auto _ : state) {
    for (int i = 0; i < count; i++) {
      const Vector3 feet = Vector3i::Map2ScenePosition(kMiddle + Vector3i(i - 9, -2, 12));
      if ((frame + i) % 6 == 0) others[size_t(i)]->GoTo(feet + Vector3(0, 0, float(frame) / 20), float(frame % 360));
      if ((frame + i) % 30 != 0) continue;
      others[size_t(i)]->session.ActionPerform(ActionType::Click);
      others[size_t(i)]->session.SetBlock(kMiddle + Vector3i(2 * i - 19, -4, frame / 30), 5, 0, 0, 0);
    }
    state.SetIterationTime(RunFrame());
    frame++;
  }
}
BENCHMARK_CAPTURE(NineteenOthers, None, 0)->Unit(benchmark::kMicrosecond)->UseManualTime()->Iterations(120);
BENCHMARK_CAPTURE(NineteenOthers, All, 19)->Unit(benchmark::kMicrosecond)->UseManualTime()->Iterations(600);

void BlockOfAnother(benchmark::State& state) {
  Room room;
  room.Enter();
  RoomEntry::Await(room.session.GraphicsInitializedResponse);
  const Vector3i place = kMiddle + Vector3i(2, 0, 4);
  const auto chunklet = room.land->map.GetChunkletData(Chunklet::ToChunkletPosition(place));
  int placed = 0;
  double longest = 0;
  for (auto _ : state) {
    for (int i = 0; i < placed % 7; i++) RunFrame();  // anywhere between two hand-overs
    const auto id = uint8_t(1 + placed++ % 5);
    const Clock::time_point start = Clock::now();
    room.host->session.SetBlock(place, id, 0, 0, 0);
    do RunFrame();
    while (room.land->map.GetBlockData(place).Id() != id || chunklet->Dirty() != Chunklet::DirtyStatus::None ||
           chunklet->IsBuilding());
    longest = std::max(longest, SecondsSince(start));
    state.SetIterationTime(SecondsSince(start));
  }
  state.counters["longest_ms"] = longest * 1000;
}
BENCHMARK(BlockOfAnother)->Unit(benchmark::kMillisecond)->UseManualTime()->Iterations(50);

// A hundred houses of ten by ten by ten, in and over the ground.
void OpenAChangedRoom(benchmark::State& state) {
  constexpr double kLastLabel = 2;
  Room room;
  for (int i = 0; i < 100'000; i++) {
    const int house = i / 1000, x = i % 10, y = i / 100 % 10, z = i / 10 % 10;
    const bool isWall = x % 9 == 0 || y % 9 == 0 || z % 9 == 0;
    const Vector3i corner(20 + house % 10 * 48, 62, 20 + house / 10 * 48);
    room.host->session.SetBlock(corner + Vector3i(x, y, z), isWall ? 5 : i % 97 == 0 ? BlockSet::TORCH_ID : 0, 0, 0, 0);
  }
  room.host->session.SendChatMessage("done");
  DeliverUntil([&] { return !room.host->lines.empty(); });

  size_t changes = 0;
  const Subscription heard = room.session.ModifiedBlocks.Subscribe([&](const auto& all) { changes = all.size(); });
  for (auto _ : state) {
    const Clock::time_point start = Clock::now();
    room.Build();
    state.counters["land_ms"] = (SecondsSince(start) - kLastLabel) * 1000;
    room.Enter();
    double longest = 0;
    do longest = std::max(longest, RunFrame());
    while (changes == 0 || ThreadProcessor::UnfinishedTasksCount() > 0 || room.land->views->WaitingCount() > 0);
    state.SetIterationTime(SecondsSince(start) - kLastLabel);
    state.counters["longest_frame_ms"] = longest * 1000;
    state.counters["changes"] = double(changes);
  }
}
BENCHMARK(OpenAChangedRoom)->Unit(benchmark::kMillisecond)->UseManualTime()->Iterations(1);

}  // namespace
