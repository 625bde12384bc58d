// Another player on the real server, without a game: a session that a test steers, and all that it has heard.
//
//   OtherPlayer bob("Bob");
//   bob.Host("Hut");
//   bob.GoTo({3, 63.5f, 7}, 90);
//   bob.session.SendChatMessage("hello");
//
// Calls that need an answer deliver the game's completions until it is there.
#pragma once

#include <optional>
#include <string>
#include <vector>

#include "core/settings/OptionsStorage.h"
#include "game/room/Angles.h"
#include "net/Multiplayer.h"
#include "support/RealServer.h"
#include "support/ScriptedWeb.h"

namespace RoomEntry {

// Hears only what is raised after the call. So a request may be sent just before it, as long as
// its answer comes with a later delivery.
template <typename... Args>
void Await(Event<Args...>& event) {
  bool isRaised = false;
  const Subscription heard = event.Subscribe([&](Args...) { isRaised = true; });
  DeliverUntil([&] { return isRaised; });
}

// Logging in waits for the connection, and events are switched on before the request. Only LoginOk
// ends the last wait; a refusal is not listened for.
inline void LogIn(Multiplayer& session, const std::string& name, int skin) {
  session.Connect();
  DeliverUntil([&] { return session.IsConnected(); });
  session.SetProcessEvents(true);
  session.Login(name, skin, "3.8.7", "device of " + name);
  Await(session.LoginOk);
}

// The room gets that premade map; with 0, a world that nobody can open.
inline void Create(Multiplayer& session, const RealServer& server, const std::string& room, bool isReadOnly,
                   int map = 0) {
  std::string token;
  // Subscribed before the request, so that the answer cannot be missed. An empty token means that
  // none has come yet.
  const Subscription heard = session.CreateRoomOk.Subscribe([&](const std::string& given) { token = given; });
  session.CreateRoom(room, "", isReadOnly);
  DeliverUntil([&] { return !token.empty(); });
  const auto maps = std::filesystem::read_symlink("/proc/self/exe").parent_path() / "assets/Maps";
  const std::string from = map ? (maps / std::to_string(map)).string() : ".";
  // Only the level and the region at (0, 0) are sent, so nothing of a map that lies in other
  // regions reaches the room.
  const std::string archive = Literal::Tar(server.Folder(), "tar cz -C '" + from + "' level.dat region/r.0.0.mcr");
  if (Literal::Ask(server.WebPort(), Literal::Upload(token, archive)).body != "OK") throw IoError("The upload failed");
}

inline bool TryToJoin(Multiplayer& session, const std::string& room) {
  // Empty until one of the two answers arrives, then true or false.
  std::optional<bool> isIn;
  const Subscription joined = session.RoomJoined.Subscribe([&] { isIn = true; });
  const Subscription refused = session.RoomJoinFailed.Subscribe([&](int8_t, const std::string&) { isIn = false; });
  session.JoinRoom(room, "");
  DeliverUntil([&] { return isIn.has_value(); });
  return *isIn;
}

inline void Join(Multiplayer& session, const std::string& room) {
  if (!TryToJoin(session, room)) throw InvalidOperationError("Nobody is let into " + room);
}

}  // namespace RoomEntry

class OtherPlayer {
 public:
  explicit OtherPlayer(std::string name, int skin = 0) : name(std::move(name)) {
    const std::string ownName = OptionsStorage::PlayerName();  // which each login replaces
    // The parameter of the same name has been moved from, so the member must be named.
    RoomEntry::LogIn(session, this->name, skin);
    OptionsStorage::PlayerName.Hold(ownName);
  }

  // Whoever creates a room needs no JoinRoom and can appear at once.
  void Host(const RealServer& server, const std::string& room, bool isReadOnly = false, int map = 0) {
    RoomEntry::Create(session, server, room, isReadOnly, map);
    Appear();
  }
  void Join(const std::string& room) {
    RoomEntry::Join(session, room);
    Appear();
  }
  bool TryToJoin(const std::string& room) {
    const bool isIn = RoomEntry::TryToJoin(session, room);
    if (isIn) Appear();
    return isIn;
  }

  // With the feet to a point of the scene; the yaw is in degrees.
  void GoTo(Vector3 feet, float yaw = 0) {
    // Turns feet in the scene into a place of the eyes, with x mirrored and both x and z moved by
    // half a block: {3, 63.5, 7} becomes {-2.5, 65.1, 7.5}. The pose is kept, and a later Appear
    // sends it too.
    _pose = {0.5f - feet.x, feet.y + 1.6f, feet.z + 0.5f};
    session.MyLocationChanged(_pose, Angles::GetAt(glm::radians(yaw)));
  }

  const std::string name;
  Multiplayer session{{.handOverMs = 0}};
  // These four grow while completions are delivered, and nothing here empties them. A test that
  // wants only what is new must clear them first.
  std::vector<std::string> lines;
  std::vector<BlockInfo> changes;
  std::vector<ActionType> actions;
  int moves = 0;

 private:
  // Returns only when the session has answered, so that a test can go on at once after Host or
  // Join.
  void Appear() {
    session.GraphicsInitialized({1, 1, 1}, _pose);
    RoomEntry::Await(session.GraphicsInitializedResponse);
  }

  Vector3 _pose{0};
  // Declared last, so these end first, before the session and the lists that they write to. They
  // exist before the constructor logs in.
  Subscription _heard[4] = {
      session.ChatMsgReceived.Subscribe([this](const std::string& line, bool) { lines.push_back(line); }),
      session.ModifiedBlock.Subscribe([this](const BlockInfo& change) { changes.push_back(change); }),
      session.EnemyActioned.Subscribe([this](const PlayerAction& action) { actions.push_back(action.action); }),
      session.EnemyMoved.Subscribe([this](const MultiplayerCamera&) { moves++; })};
};
