// The real server on loopback: how long a move takes to the others in full rooms, beside one bare hop between two
// sockets, and how long a placed block takes to the other game's handler.

#include <benchmark/benchmark.h>

#include <algorithm>
#include <chrono>
#include <random>
#include <thread>

#include "net/Multiplayer.h"
#include "support/RealServer.h"
#include "support/ScriptedWeb.h"
#include "support/TemporaryFolder.h"

namespace {

using Clock = std::chrono::steady_clock;
using namespace std::chrono_literals;

double MillisecondsSince(Clock::time_point start) {
  return std::chrono::duration<double, std::milli>(Clock::now() - start).count();
}

void Report(benchmark::State& state, std::vector<double> times) {
  std::ranges::sort(times);
  state.counters["median_ms"] = times[times.size() / 2];
  state.counters["p99_ms"] = times[times.size() * 99 / 100];
  state.counters["samples"] = double(times.size());
}

double CpuSecondsOf(pid_t process) {
  clockid_t clock;
  timespec used{};
  if (clock_getcpuclockid(process, &clock) == 0) clock_gettime(clock, &used);
  return double(used.tv_sec) + double(used.tv_nsec) / 1e9;
}

// The first of each room makes it.
ScriptedPeer Enter(const RealServer& server, int number, int perRoom, const std::string& archive) {
  using namespace Literal;
  const std::string name = "P" + std::to_string(number), room = Str(std::to_string(number / perRoom)) + Str("") + U8(0);
  ScriptedPeer player = ScriptedPeer::To(server.RoomsPort());
  player.Send(Frame(1, Str(name) + I16(0) + Str("") + Str(name) + Str("") + Str("") + Str("") + Str("")));
  player.NextOf(2);
  player.Send(Frame(number % perRoom == 0 ? 14 : 18, room));
  if (number % perRoom == 0) Ask(server.WebPort(), Upload(player.NextOf(15).substr(20), archive));
  player.Send(Frame(37, Cam(0)));
  player.NextOf(38);
  return player;
}

// 5 rooms of 20, each player moving 10 times a second. A move carries its number as its height.
void RelayInFullRooms(benchmark::State& state) {
  constexpr int kPlayers = 100, kPerRoom = 20, kMoves = 5000;
  TemporaryFolder folder;
  RealServer server;
  const std::string archive = Literal::Tar(folder.Path());
  std::vector<ScriptedPeer> players;
  std::vector<pollfd> sockets;
  for (int i = 0; i < kPlayers; i++)
    sockets.push_back({players.emplace_back(Enter(server, i, kPerRoom, archive)).Socket(), POLLIN});

  std::vector<FrameQueue> arrived(kPlayers);
  std::vector<Clock::time_point> sent;
  std::vector<double> times;
  const auto read = [&](int player) {
    std::byte bytes[8192];
    const ssize_t length = recv(sockets[player].fd, bytes, sizeof bytes, 0);
    if (length <= 0) throw IoError("The server has closed a connection");
    arrived[player].Append(std::span(bytes, size_t(length)));
    while (const auto frame = arrived[player].Next()) {
      const ClientGameEvent event = EventParser::Parse(*frame);
      if (event.type != GameEvent::S_PLAYER_MOVE) continue;
      const auto number = size_t(BEBinaryParser(event.data).Read<MultiplayerCamera>().at.y);
      if (number > 0) times.push_back(MillisecondsSince(sent[number - 1]));
    }
  };

  for (auto _ : state) {
    const Clock::time_point start = Clock::now();
    const double cpu = CpuSecondsOf(server.Process());
    while (times.size() < kMoves * (kPerRoom - 1)) {
      while (sent.size() < kMoves && MillisecondsSince(start) >= double(sent.size())) {
        Bytes frame;
        AppendFrame(frame, {GameEvent::C_PLAYER_MOVE_REQ}, MultiplayerCamera{0, {0, float(sent.size() + 1), 0}});
        sent.push_back(Clock::now());
        players[sent.size() % kPlayers].Send({reinterpret_cast<const char*>(frame.data()), frame.size()});
      }
      poll(sockets.data(), sockets.size(), 1);
      for (int i = 0; i < kPlayers; i++) {
        if (sockets[i].revents) read(i);
      }
    }
    state.counters["server_cores"] = (CpuSecondsOf(server.Process()) - cpu) * 1000 / MillisecondsSince(start);
  }
  Report(state, times);
}
BENCHMARK(RelayInFullRooms)->Iterations(1)->Unit(benchmark::kMillisecond);

void BareHop(benchmark::State& state) {
  ScriptedListener listener;
  const ScriptedPeer from = ScriptedPeer::To(listener.Port()), to = listener.Accept();
  char move[60] = {};
  for (auto _ : state) {
    send(from.Socket(), move, sizeof move, 0);
    recv(to.Socket(), move, sizeof move, MSG_WAITALL);
  }
}
BENCHMARK(BareHop)->Unit(benchmark::kMicrosecond);

// At 60 frames a second, while the builder walks, so that the hand-over always has to wait for its turn.
void BlockToTheOtherGame(benchmark::State& state) {
  TemporaryFolder folder;
  RealServer server;
  const ScriptedPeer owner = Enter(server, 0, 1, Literal::Tar(folder.Path()));
  Multiplayer builder, watcher;
  for (Multiplayer* game : {&builder, &watcher}) {
    const char* name = game == &builder ? "Ann" : "Bob";
    game->Connect([=](bool) { game->Login(name, 0, "", name); });
    DeliverUntil([=] { return game->PlayerId() != -1; });
    game->JoinRoom("0", "");
    game->GraphicsInitialized({}, {});
  }
  bool hasArrived = false;
  const Subscription block = watcher.ModifiedBlock.Subscribe([&](const BlockInfo&) { hasArrived = true; });
  const auto runFrame = [&] {
    builder.MyLocationChanged({}, {});
    std::this_thread::sleep_for(16'667us);
    Completions::Deliver();
  };

  std::mt19937 random;
  std::vector<double> times;
  for (auto _ : state) {
    for (auto frames = 10 + random() % 7; frames > 0; frames--) runFrame();
    const Clock::time_point start = Clock::now();
    builder.SetBlock({1, 2, 3}, 1, 0, 0, 0);
    while (!std::exchange(hasArrived, false)) runFrame();
    times.push_back(MillisecondsSince(start));
  }
  Report(state, times);
}
BENCHMARK(BlockToTheOtherGame)->Iterations(30)->Unit(benchmark::kMillisecond);

}  // namespace
