// A room server that the journey plays in literal bytes, and a web site for its worlds.

#include <fmt/ranges.h>

#include <optional>

#include "core/settings/Constants.h"
#include "core/settings/OnlineSettings.h"
#include "driver/Journey.h"
#include "engine/Patience.h"
#include "engine/platform/Folders.h"
#include "net/Multiplayer.h"
#include "support/ScriptedSite.h"
#include "support/ScriptedWeb.h"

using namespace Literal;
using Journey::Words;

namespace {

struct Script {
  ScriptedListener listener;
  ScriptedPeer game;
  ScriptedSite site;
  ScriptedListener deafSite;
  std::string unsent;
};
std::optional<Script> script;

Script& TheScript() {
  if (!script) throw Journey::NotPossibleError("No server is scripted");
  return *script;
}

void SetPatience(int milliseconds) {
  NetworkWorker::PingTimeoutMs = milliseconds;
  NetworkWorker::ConnectTimeoutMs = milliseconds / Patience::Factor;
}

// No ping comes between the lines of the script, however slowly they are played.
void BeginScript(Words&) {
  script.emplace();
  OnlineSettings::Set(OnlineSettings::Rooms, fmt::format("127.0.0.1:{}", script->listener.Port()));
  OnlineSettings::Set(OnlineSettings::Web, script->site.Address());
  SetPatience(600'000);
  Journey::SetWebSilent(false);
  Journey::Do("real time on");
}

// ---- Requests and answers ----

void Flush() {
  TheScript().game.Send(std::exchange(TheScript().unsent, ""));
}

// What the server says between two frames leaves in one piece, so that the game hears it in one frame.
void Say(const std::string& frame) {
  if (TheScript().unsent.empty()) Completions::Post(Flush);
  TheScript().unsent += frame;
}

void HangUp() {
  Flush();
  TheScript().game.Close();
}

// "i32 7 str Ann u8 0", "text all the rest". A lone - is an empty str.
std::string NextPayload(Words& words) {
  std::string payload;
  while (!words.IsEmpty()) {
    if (words.Take("u8")) {
      payload += U8(words.NextInt());
    } else if (words.Take("i32")) {
      payload += I32(words.NextInt());
    } else if (words.Take("str")) {
      payload += Str(words.Take("-") ? "" : words.Next());
    } else if (words.Take("text")) {
      payload += words.Rest();
    } else {
      throw ArgumentError("words", "No field begins with " + words.Next());
    }
  }
  return payload;
}

void ExpectRequest(Words& words) {
  constexpr int kCheckVersion = 21;  // the first on each connection
  Script& server = TheScript();
  const int type = words.NextInt();
  if (type == kCheckVersion) {
    Flush();
    Journey::RunUntil([&] { return server.listener.HasCaller(); }, "The game did not connect");
    server.game = server.listener.Accept();
  }
  Journey::RunUntil([&] { return IsReadable(server.game.Socket()); }, "No request came");
  const std::string frame = server.game.Next(), payload = NextPayload(words);
  if (TypeOf(frame) == type && (payload.empty() || frame.ends_with(I32(int(payload.size())) + payload))) return;
  const std::vector<uint8_t> bytes(frame.begin(), frame.end());
  throw InvalidOperationError(fmt::format("Another request came: {:02x}", fmt::join(bytes, " ")));
}

void Answer(Words& words) {
  const int type = words.NextInt(), error = words.Take("error") ? words.NextInt() : 0;
  const bool hangsUp = words.Take("and hangs up");
  Say(Frame(type, NextPayload(words), 0, error));
  if (hangsUp) HangUp();
}

// Room 7 is "Room007"; each third has a password, and each fifth is read-only.
void ListRooms(Words& words) {
  std::string page = I32(1) + I32(1) + I16(0) + U8(words.NextInt());
  if (words.Take("rooms")) {
    const int first = words.NextInt(), last = words.Take("to") ? words.NextInt() : first;
    for (int id = first; id <= last; id++) {
      page += I32(id) + Str(fmt::format("Room{:03}", id)) + U8(id % 3 == 0) + I16(2) + I16(20) + I32(0) + I32(4) +
              U8(id % 5 == 0);
    }
  }
  Say(Frame(25, page));
}

// ---- Lines that journeys would repeat ----

Journey::Step Lines(std::vector<std::string> lines) {
  return [lines](Words&) {
    for (const std::string& line : lines) Journey::Do(line);
  };
}

void ShowOnePage(Words& words) {
  for (const char* list : {"1", "4", "3"}) Journey::Do(fmt::format("server gets 24 u8 {} i32 0", list));
  Journey::Do("server lists 1 " + words.Rest());
}

// ---- Worlds ----

void OfferArchive(Words& words) {
  const std::string path = fmt::format("/tarnwick-web/rooms/{}/game.tar.gz", words.NextInt());
  TheScript().site.Put(path, Tar(Folders::Persistent(), words.Rest()));
}

// ---- The store ----

void OfferPrices(Words&) {
  const std::string path = fmt::format("/trnw/purchases-{}.txt", BuildSettings::BundleId);
  const Bytes file = Folders::ReadAsset("documents/quiet" + path);
  std::string prices(reinterpret_cast<const char*>(file.data()), file.size());
  prices.replace(prices.find("{web}"), 5, TheScript().site.Address());
  TheScript().site.Put(path, prices);
}

const Journey::Steps kSteps([] {
  Journey::AddStep("script server", BeginScript);
  Journey::AddStep("server gets", ExpectRequest);
  Journey::AddStep("server says", Answer);
  Journey::AddStep("server lists", ListRooms);
  Journey::AddStep("server lets him in",
                   Lines({"server gets 21", "server says 22", "server gets 1", "server says 2 i32 7 str Ann u8 0"}));
  Journey::AddStep("join the first room", Lines({"press MainMenu/MultiPlayer", "server lets him in",
                                                 "server shows rooms 1", "wait until rooms in Online = 1",
                                                 "press Online/00000", "server gets 18", "server says 19 u8 0 u8 0"}));
  Journey::AddStep("expect the connection message",
                   Lines({"wait until is connected = false", "wait 3 frames",
                          "expect text MessageWnd/Message contains can't be reached", "press MessageWnd/Ok",
                          "expect top window = none", "expect is shown MainMenu/Loader = false",
                          "expect is shown MainMenu/MultiPlayer = true"}));
  Journey::AddStep("server leaves it unanswered",
                   Lines({"real time off", "wait 31 seconds", "real time on", "expect the connection message"}));
  Journey::AddStep("drop the link unheard", [](Words&) { Multiplayer::Instance().HardDisconnect(); });
  Journey::AddStep("server shows", ShowOnePage);
  Journey::AddStep("server hangs up", [](Words&) { HangUp(); });
  Journey::AddStep("set patience", [](Words& words) { SetPatience(words.NextInt()); });
  Journey::AddStep("web offers the prices", OfferPrices);
  Journey::AddStep("web offers room", OfferArchive);
  Journey::AddStep("web stands still", [](Words&) {
    OnlineSettings::Set(OnlineSettings::Web, fmt::format("http://127.0.0.1:{}", TheScript().deafSite.Port()));
    Journey::SetWebSilent(true);
  });
});

}  // namespace
