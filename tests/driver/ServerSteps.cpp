// A server of the journey's own, and frames that take their time while there is somebody to wait for.

#include "driver/ServerSteps.h"

#include <sqlite3.h>

#include <chrono>
#include <optional>
#include <thread>

#include "driver/Journey.h"
#include "engine/Completions.h"
#include "engine/Patience.h"
#include "net/Multiplayer.h"
#include "services/reports/ProblemReportInitializer.h"

namespace {

using Clock = std::chrono::steady_clock;

std::optional<RealServer> server;
bool isFrozen = false;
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
  isFrozen = false;
  Journey::SetWebSilent(false);
  ProblemReportInitializer::Install();  // its sender knows the address of the program's start
  SetRealTime(true);
}

// ---- The link ----

void SetFrozen(bool freezes) {
  if (!TheServer().Process()) throw Journey::NotPossibleError("The server does not run");
  freezes ? TheServer().Freeze() : TheServer().Thaw();
  Journey::SetWebSilent(freezes);
  isFrozen = freezes;
}

// The others go first: they are no games, and would come back under the player's name.
void LoseTheLink(Journey::Words& words) {
  RequireLink();
  Journey::Do("all others leave");
  if (!words.Take("silently")) return TheServer().Kill();
  SetFrozen(true);
  Patience::Factor = 1;  // the game is to notice it as soon as for a player
}

void RegainTheLink(Journey::Words&) {
  Patience::Factor = kPatienceOfTests;
  TheServer().Process() ? SetFrozen(false) : TheServer().Start();
  isFrozen = false;
}

// ---- What it has kept ----

// The one text that a query of the server's database answers. A server that runs lets nobody else read it.
std::string AskDatabase(const char* query) {
  if (TheServer().Process()) throw Journey::NotPossibleError("Stop the server first");
  std::string answer;
  const auto keep = [](void* text, int, char** row, char**) {
    if (row[0]) *static_cast<std::string*>(text) = row[0];
    return 0;
  };
  sqlite3* database = nullptr;
  if (sqlite3_open_v2((TheServer().Folder() / "server.db").c_str(), &database, SQLITE_OPEN_READONLY, nullptr) ==
      SQLITE_OK)
    sqlite3_exec(database, query, keep, &answer, nullptr);
  sqlite3_close(database);
  return answer;
}

const Journey::Steps kSteps([] {
  using Journey::Words;
  Journey::AddStep("start server", StartServer);
  Journey::AddStep("stop server", [](Words&) {
    if (!TheServer().Stop()) throw InvalidOperationError("The server did not end well");
  });
  Journey::AddStep("kill server", [](Words&) { TheServer().Kill(); });
  Journey::AddStep("freeze server", [](Words&) { SetFrozen(true); });
  Journey::AddStep("thaw server", [](Words&) { SetFrozen(false); });
  Journey::AddStep("lose the link", LoseTheLink);
  Journey::AddStep("regain the link", RegainTheLink);
  Journey::AddStep("real time on", [](Words&) { SetRealTime(true); });
  Journey::AddStep("the web may be silent", [](Words&) { Journey::SetWebSilent(true); });
  Journey::AddStep("real time off", [](Words&) { SetRealTime(false); });

  Journey::AddValue("reports on the server", [](Words&) { return TheServer().Reports().size(); });
  Journey::AddTextValue("likes on the server", [](Words&) { return AskDatabase("SELECT sum(vote) FROM votes"); });
  Journey::AddTextValue("abuse on the server", [](Words&) {
    return AskDatabase("SELECT group_concat(replace(text, ' ' || char(10), ''), ' | ') FROM abuse");
  });
  Journey::AddValue("is connected", [](Words&) { return Multiplayer::Instance().IsConnected(); });
  Journey::AddStep("wait for a failed attempt", [](Words&) {
    bool hasFailed = false;
    const Subscription failure =
        Multiplayer::Instance().LoginFail.Subscribe([&](int8_t, const std::string&) { hasFailed = true; });
    Journey::RunUntil([&] { return hasFailed; }, "The game did not try to connect");
  });
});

}  // namespace

RealServer& TheServer() {
  if (!server) throw Journey::NotPossibleError("No server was started");
  return *server;
}

bool IsLinkLost() {
  return server && (!server->Process() || isFrozen);
}

void RequireLink() {
  if (IsLinkLost()) throw Journey::NotPossibleError("The server does not answer");
  if (TheServer().HasEnded()) throw InvalidOperationError("The server has ended by itself");
}
