// A server of the journey's own, and frames that take their time while there is somebody to wait for.

#include "driver/ServerSteps.h"

#include <chrono>
#include <optional>
#include <thread>

#include "driver/Journey.h"
#include "engine/Completions.h"
#include "net/Multiplayer.h"
#include "services/reports/ProblemReportInitializer.h"

namespace {

using Clock = std::chrono::steady_clock;

std::optional<RealServer> server;
bool isRealTime = false, isPacing = false;

// Once in each frame.
void Pace(Clock::time_point lastFrame) {
  isPacing = isRealTime;
  if (!isPacing) return;
  std::this_thread::sleep_until(lastFrame + std::chrono::microseconds(1'000'000 / 60));
  Completions::Post([now = Clock::now()] { Pace(now); });
}

void SetRealTime(bool isOn) {
  isRealTime = isOn;
  if (!isPacing) Pace({});
}

void StartServer(Journey::Words& words) {
  if (words.Take("with")) {
    server.emplace(words.Next());
  } else if (server) {
    server->Start();
  } else {
    server.emplace();
  }
  ProblemReportInitializer::Install();  // its sender knows the address of the program's start
  SetRealTime(true);
}

const Journey::Steps kSteps([] {
  using Journey::Words;
  Journey::AddStep("start server", StartServer);
  Journey::AddStep("stop server", [](Words&) {
    if (!TheServer().Stop()) throw InvalidOperationError("The server did not end well");
  });
  Journey::AddStep("kill server", [](Words&) { TheServer().Kill(); });
  Journey::AddStep("real time on", [](Words&) { SetRealTime(true); });
  Journey::AddStep("real time off", [](Words&) { SetRealTime(false); });

  Journey::AddValue("reports on the server", [](Words&) { return TheServer().Reports().size(); });
  Journey::AddValue("is connected", [](Words&) { return Multiplayer::Instance().IsConnected(); });
});

}  // namespace

RealServer& TheServer() {
  if (!server) throw Journey::NotPossibleError("No server was started");
  return *server;
}
