// Frames in both directions. An input is the stream of bytes as it crosses the wire.

#include <mutex>
#include <utility>

#include "core/settings/OptionsStorage.h"
#include "engine/interface/Interface.h"
#include "engine/interface/InterfaceDrawing.h"
#include "fuzz/Land.h"
#include "fuzz/Target.h"
#include "game/room/Avatars.h"
#include "game/room/SharedBlocks.h"
#include "hud/chat/ChatHistory.h"
#include "hud/chat/OnScreenMessagesScrollableWnd.h"
#include "net/Multiplayer.h"
#include "server/Lobby.h"
#include "support/ScriptedPeer.h"
#include "support/TemporaryFolder.h"

using enum GameEvent;

namespace {

// ---- Streams ----

Bytes Frame(const EventHeader& header, const auto&... payload) {
  Bytes frame;
  AppendFrame(frame, header, payload...);
  return frame;
}

Bytes Joined(const std::vector<Bytes>& frames) {
  Bytes stream;
  for (const Bytes& frame : frames) stream.insert(stream.end(), frame.begin(), frame.end());
  return stream;
}

// Changes, repeats, drops or moves one frame, or brings in one of those known.
Bytes MutateStream(std::span<const std::byte> stream, Chance& chance, const std::vector<Bytes>& known) {
  std::vector<Bytes> frames;
  FrameQueue queue;
  queue.Append(stream);
  while (const auto frame = queue.Next()) frames.emplace_back(frame->begin(), frame->end());
  // Without one whole frame there is nothing to change, so the known frames become the stream. An
  // unfinished frame at the end of a longer stream is dropped.
  if (frames.empty()) return Joined(known);

  const auto anywhere = [&] { return frames.begin() + ptrdiff_t(Pick(chance, frames.size())); };
  const auto one = anywhere();
  const Bytes old = *one;
  ClientGameEvent event = EventParser::Parse(old);
  // The payload is framed anew, so a change of its length does not upset the frames that follow.
  const auto rewrite = [&](std::span<const std::byte> payload) { *one = Frame(event, payload); };
  // clang-format off
  switch (Pick(chance, 10)) {
    case 0:  frames.erase(one); break;
    case 1:  frames.insert(anywhere(), old); break;
    case 2:  frames.insert(anywhere(), known[Pick(chance, known.size())]); break;
    case 3:  std::iter_swap(one, anywhere()); break;
    // The error becomes 0 to -9 while the payload stays, which leads to the paths for refusals
    // with data made for success, and the other way round.
    case 4:  event.error = int8_t(-int(Pick(chance, 10))); rewrite(event.data); break;
    // In a client stream this hands the frame to another caller, since Serve picks the caller by
    // this number.
    case 5:  event.playerId = int32_t(Pick(chance, 32)); rewrite(event.data); break;
    // Four of the ten choices end here, so payloads change more often than anything else.
    default: rewrite(MutateBytes(event.data));
  }
  // clang-format on
  return Joined(frames);
}

const MultiplayerCamera kPose{8, {9, 65.1f, 6}, {0.6f, 0, -0.8f}};
const BlockInfo kTorch{3, 64, 5, 0, 0, BlockSet::TORCH_ID, 5}, kHole{3, 63, 6, 0, 0, 0, 0};

// ---- From the server: through socket, worker and session ----

const std::vector<Bytes>& ServerFrames() {
  const RoomPack hut{1, "Hut", true, 2, 20, 7, -1}, hall{2, "hall", false, 2, 20, 7, 3, true};
  // Built once, as the list is both the seed and the stock from which MutateStream brings in
  // frames. The order follows a session from the version check through login and the list of rooms
  // to play inside a room, so that later frames meet the state they need.
  static const std::vector<Bytes> frames{
      Frame({S_CHECK_VERSION_RESP, 0, -1}, WholeText{"Too old"}),
      Frame({S_LOGIN_RESP, 0, -4}, LoginRefusal{90'000, 1, "No"}),
      Frame({S_LOGIN_RESP}, LoginResponse{7, "Ann"}),
      Frame({S_LOAD_PURCHASES_RES}, "{\nCoins: 5,\n}"),
      Frame({S_SAVE_PURCHASES_RES}),
      Frame({S_UPDATE_PROFILE_RES}),
      Frame({S_ROOM_LIST_RESP}, RoomsPacket{1, 2, 3, RoomType::RoomsByRating, {hut, hall}}),
      Frame({S_ROOM_LIST_RESP}, RoomsPacket{2, 2, 3, RoomType::RoomsByRating, {hall}}),
      Frame({S_CREATE_ROOM_RESP}, WholeText{"token"}),
      Frame({S_JOIN_ROOM_RESP}, RoomResponse{false, true}),
      Frame({S_PLAYERS_INFO}, std::vector<PlayerInfo>{{8, "Bob", 3, kPose}, {9, "Cy", 200, {9}}}),
      Frame({S_PLAYER_GRAPHICS_INITED_RESP}),
      Frame({S_MODIFIED_BLOCKS}, ModifiedBlockPack{1, 1, {kTorch, kHole}}),
      Frame({SB_PLAYER_JOINED_ROOM}, PlayerInfo{10, "Di", 1, {10}}),
      Frame({SB_PLAYER_UPDATED}, PlayerUpdate{8, {"Rob", 4}}),
      Frame({S_PLAYER_MOVE}, MultiplayerCamera{8, kPose.at + 0.3f, kPose.eye}),
      Frame({S_PLAYER_MOVE_RESP}),
      Frame({S_PLAYER_ACTION}, PlayerAction{8, ActionType::HoldStart}),
      Frame({S_SET_BLOCK_TYPE}, BlockInfo{8, 64, 8, 0, 0, BlockSet::CHEST_ID, 2}),
      Frame({SB_CHAT_MSG}, ChatLine{ChatLine::Kind::Player, "Rob", "Rob> [ff8800]Hello, Rob"}),
      Frame({SB_CHAT_MSG}, ChatLine{ChatLine::Kind::Left, "Cy"}),
      Frame({S_POPUP_MESSAGE}, Popup{Popup::Kind::Removed, 120'000, "Cy", "Words"}),
      Frame({S_PLAYER_DISCONNECTED}, int32_t(9)),
      Frame({S_PING_RESP})};
  return frames;
}

// A server says this and hangs up. A stream of odd length arrives while a room loads.
void Hear(Multiplayer& session, std::span<const std::byte> stream) {
  // One listener serves all runs of the process, so each run connects to the same port.
  static ScriptedListener listener;
  bool isLost = false;
  // The subscriptions are declared after isLost and so end before it, which keeps a callback from
  // writing to a variable that has gone.
  const Subscription lost = session.ConnectionLost.Subscribe([&] { isLost = true; });
  const auto requireInRoom = [](const BlockInfo& block) { Require(block.IsInRoom(), "Changes lie within the room"); };
  const Subscription one = session.ModifiedBlock.Subscribe(requireInRoom);
  const Subscription many =
      session.ModifiedBlocks.Subscribe([&](const auto& blocks) { std::ranges::for_each(blocks, requireInRoom); });

  // With processing off, the whole stream and the end of the link come in before the game handles
  // events again, as when a room takes long to load.
  const bool isLoading = stream.size() % 2 == 1;
  session.SetProcessEvents(!isLoading);
  session.Connect("127.0.0.1", listener.Port());
  ScriptedPeer server = listener.Accept();
  DeliverUntil([&] { return session.IsConnected(); });
  server.Send(AsText(stream));
  server.Close();
  // The end of the link shows first in IsConnected. ConnectionLost is awaited separately, and only
  // after processing is on again, because the event may be held back until then.
  DeliverUntil([&] { return !session.IsConnected(); });
  if (isLoading) session.SetProcessEvents(true);
  DeliverUntil([&] { return isLost; });

  for (const auto& enemy : session.Enemies()) Require(enemy.second.camera.IsFinite(), "Poses are finite");
}

void HearInMenu(std::span<const std::byte> stream) {
  static const TemporaryFolder folder;
  Multiplayer session({.handOverMs = 0});
  Hear(session, stream);
}

// The link of a room has broken. Whoever answers the session's attempts to come back says this, and hangs up.
void HearOnTheWayBack(std::span<const std::byte> stream) {
  static const TemporaryFolder folder;
  static ScriptedListener listener;
  Multiplayer session({.handOverMs = 0, .reconnectMs = 0});
  bool isLost = false;
  const Subscription lost = session.ConnectionLost.Subscribe([&] { isLost = true; });
  // There is no scene here to load the room, so this reports the graphics as ready whenever the
  // session is let back in.
  const Subscription back = session.Rejoined.Subscribe([&] { session.GraphicsInitialized({}, {}); });
  session.Connect("127.0.0.1", listener.Port());
  ScriptedPeer server = listener.Accept();
  DeliverUntil([&] { return session.IsConnected(); });
  session.Login("Ann", 3, "3.8.7", "device");
  server.Send(AsText(Frame({S_LOGIN_RESP}, LoginResponse{7, "Ann"})));
  // The login must be answered before the room is joined, and the id 7 from the answer shows that
  // it was.
  DeliverUntil([&] { return session.PlayerId() == 7; });
  session.JoinRoom("Hut", "key");
  // Set only once the player is in, and taken back at the end: these are globals and would
  // otherwise leak into the next run.
  Globals::IsGameMode = Globals::IsMultiplayerMode = true;

  constexpr int kEnough = 6;  // one who lets the player in each time is never given up
  // Each turn breaks the link, waits for the session to call again and gives it the stream as the
  // answer. The link just accepted is the one that the next turn closes.
  for (int attempt = 0; attempt < kEnough && !isLost; attempt++) {
    server.Close();
    DeliverUntil([&] { return isLost || listener.HasCaller(); });
    // If the session gave up there is no caller, and Accept would be left waiting for one.
    if (isLost) break;
    server = listener.Accept();
    server.Send(AsText(stream));
  }
  session.HardDisconnect();
  Globals::IsGameMode = Globals::IsMultiplayerMode = false;
}

void HearInRoom(std::span<const std::byte> stream) {
  static const TemporaryFolder folder;
  Multiplayer session({.handOverMs = 0});
  Land land({.position = Land::kMiddle}, GameType::Creative);
  // The blocks, avatars and chat are in place before the stream arrives, so they see its events
  // from the first one on.
  const SharedBlocks blocks(land.map(), session);
  const Avatars& avatars = SceneObject::Create("Enemies").Add<Avatars>(session, *land.player.Head);
  auto& chat = *Ui(Interface::Root()).Child<OnScreenMessagesScrollableWnd>("Chat");
  chat.Init(400, 200, 3, 2, {0, 1});
  chat.SetEnabled(true);
  const Subscription lines = session.ChatMsgReceived.Subscribe([&](const std::string& line, bool) {
    chat.Add(line);
    ChatHistory::Add(line);
  });

  Hear(session, stream);
  // What was heard now goes through the game's own work: two ticks, the meshes of the changed land
  // and the drawing of the interface, where bad blocks, names or chat lines would show.
  land.Tick(2);
  land.BuildMeshes();
  InterfaceDrawing::Collect();
  Require(avatars.Enemies().size() == session.Enemies().size(), "Each other player has an avatar");
  // The history is shared by the whole process, so it is emptied for the next run.
  ChatHistory::Clear();
}

std::vector<Bytes> ServerStreams() {
  // The second stream has one byte more, so whatever the length of the first, one of the two is
  // odd and is heard while loading.
  return {Joined(ServerFrames()), Joined({Joined(ServerFrames()), Bytes(1)})};
}
Bytes MutateServerStream(std::span<const std::byte> stream, Chance& chance) {
  return MutateStream(stream, chance, ServerFrames());
}

// The three targets share seeds and mutations and differ in where the session is when it hears
// them: in the menu, in a room with its land, or on its way back after a broken link.
const Target kSession({"session", ServerStreams, HearInMenu, MutateServerStream});
const Target kRoom({"room", ServerStreams, HearInRoom, MutateServerStream});
const Target kWayBack({"way-back", ServerStreams, HearOnTheWayBack, MutateServerStream});

// ---- From clients: into the server's lobby. The player in a frame's header, which it ignores, tells who says it ----

constexpr int kCallers = Lobby::kMaxMembers + 2;
// Types that the lobby skips stand for what happens beside the frames.
constexpr GameEvent kUpload{100}, kHangUp{101}, kMinutePasses{102};

Bytes Login(int caller) {
  // Caller 1 is Ann1 with "b" as the last field, caller 2 is Ann2 with "c", so no two callers are
  // taken for the same player.
  return Frame({C_LOGIN_REQ, caller}, LoginRequest{{fmt::format("Ann{}", caller), 3}, "3.8.7", {char('a' + caller)}});
}
Bytes Join(int caller) {
  return Frame({C_JOIN_ROOM_REQ, caller, 0, "Hut"}, RoomRequest{"Hut", "key"});
}

const std::vector<Bytes>& ClientFrames() {
  // Read in order, this is the story of two callers: each makes a room and uploads a world, then
  // caller 1 joins Hut, plays, chats and hangs up, and the other goes on to Hall. Dropping or
  // moving a frame thus gives requests that come too early, too late or twice.
  static const std::vector<Bytes> frames{Frame({C_CHECK_VERSION_REQ}, VersionRequest{"Market", 72}),
                                         Login(0),
                                         Frame({C_SAVE_PURCHASES_REQ}, "{\nCoins: 5,\n}"),
                                         Frame({C_LOAD_PURCHASES_REQ}),
                                         Frame({C_CREATE_ROOM_REQ}, RoomRequest{"Hut", "key", false}),
                                         Frame({kUpload}),
                                         Frame({C_PLAYER_GRAPHICS_INITED_REQ}, kPose),
                                         Frame({C_SET_BLOCK_TYPE_REQ}, BlockRequest{kTorch}),
                                         Login(1),
                                         Frame({C_CREATE_ROOM_REQ, 1}, RoomRequest{"Hall", "", true}),
                                         Frame({kUpload, 1}),
                                         Frame({C_ROOM_LIST_REQ, 1}, RoomlistRequest{RoomType::RoomsByRating, 0}),
                                         Frame({C_ROOM_SEARCH_REQ, 1}, RoomSearchRequest{"h", 0}),
                                         Join(1),
                                         Frame({C_PLAYER_GRAPHICS_INITED_REQ, 1}, kPose),
                                         Frame({C_SET_BLOCK_TYPE_REQ, 1}, BlockRequest{kTorch}),
                                         Frame({C_PLAYER_MOVE_REQ, 1}, kPose),
                                         Frame({C_PLAYER_ACTION_REQ, 1}, PlayerAction{1, ActionType::Click}),
                                         Frame({C_CHAT_MSG, 1}, WholeText{"Hello"}),
                                         Frame({C_UPDATE_PROFILE_REQ, 1}, Profile{"Rob", 4}),
                                         Frame({C_LIKE_WORLD_REQ, 1}),
                                         Frame({C_DISLIKE_WORLD_REQ}),
                                         Frame({C_REPORT_ABUSE_REQ, 1}, AbuseReport{1, "Rude"}),
                                         Frame({kMinutePasses}),
                                         Frame({C_PING_REQ}, true),
                                         Frame({kHangUp, 1}),
                                         Frame({C_JOIN_ROOM_REQ}, RoomRequest{"Hall"}),
                                         Frame({C_SET_BLOCK_TYPE_REQ}, BlockRequest{kHole})};
  return frames;
}

std::vector<Bytes> ClientStreams() {
  std::vector<Bytes> crowd{Login(0), Frame({C_CREATE_ROOM_REQ}, RoomRequest{"Hut"}), Frame({kUpload})};
  // With the owner there are kMaxMembers + 2 callers for one room, so the last two who ask find it
  // full.
  for (int caller = 1; caller < kCallers; caller++) crowd.insert(crowd.end(), {Login(caller), Join(caller)});
  return {Joined(ClientFrames()), Joined(crowd)};
}

// Stands in for a client's connection and checks each frame at the moment the lobby writes it, so
// a failure points at the request that caused it.
struct Caller : Visitor {
  void Write(std::span<const std::byte> frame) override {
    const ClientGameEvent event = EventParser::Parse(frame);
    Require(IsReadByGame(event.type), "The server says only what the game knows");
    BEBinaryParser payload(event.data);
    if (event.type == S_SET_BLOCK_TYPE) Require(payload.Read<BlockInfo>().IsInRoom(), "Changes lie within the room");
    if (event.type == S_PLAYER_MOVE) Require(payload.Read<MultiplayerCamera>().IsFinite(), "Poses are finite");
  }
  // Closing only leaves a mark; Serve puts a new caller in this place when the next frame for it
  // comes.
  void Close() override { isClosed = true; }
  bool isClosed = false;
};

void RequireOrder(const Registry& registry) {
  // Shared by all rooms, so a player who is in two of them, or twice in one, fails at the second
  // insert.
  std::set<int32_t> players;
  for (const auto& [id, room] : registry.Rooms()) {
    Require(std::ssize(room.members) <= Lobby::kMaxMembers, "No room is too full");
    Require(room.hasWorld || room.members.size() == 1, "A room without a world has only its owner");
    for (Visitor* member : room.members) {
      // The room's list and the member's own pointer must agree. The cast holds because Serve lets
      // nobody but a Caller arrive.
      Require(member->room == &room && !static_cast<Caller*>(member)->isClosed, "Members are there");
      Require(member->player.id > 0 && players.insert(member->player.id).second, "A player is in one room, once");
    }
    for (const ChangeList::Change& change : room.changes.All()) {
      // Changes that carry the player id 0 are allowed as well as the owner's.
      Require(!room.isReadOnly || change.playerId == 0 || change.playerId == room.ownerId,
              "Only the owner changes a read-only room");
    }
  }
}

void Serve(std::span<const std::byte> stream) {
  std::array<std::shared_ptr<Caller>, kCallers> callers;
  std::vector<std::function<void()>> answers;  // the ledger's until the registry has gone
  {
    // The database lives in memory, so each run starts with an empty one.
    Registry registry(":memory:");
    Lobby lobby(registry, [&](std::function<void()> answer) { answers.push_back(std::move(answer)); });
    FrameQueue frames(Lobby::kMaxEventSize);
    frames.Append(stream);
    const auto next = [&]() -> std::optional<std::span<const std::byte>> {
      try {
        return frames.Next();
      } catch (const MalformedError&) {
        // A frame that cannot be cut from the stream ends the run like the end of the stream,
        // since nothing tells where the next frame would begin.
        return std::nullopt;
      }
    };
    int64_t now = 0;
    while (const auto frame = next()) {
      EventHeader header;
      BEBinaryParser(frame->subspan(kFrameHeaderSize)).Get(header.type, header.error, header.playerId);
      // The cast keeps the index in range for negative ids as well: -1 becomes 4294967295 before
      // the remainder is taken.
      auto& caller = callers[uint32_t(header.playerId) % kCallers];
      // A caller arrives with the first frame in its name, and again as a new visitor after the
      // lobby has closed it.
      if (!caller || caller->isClosed) lobby.Arrive(caller = std::make_shared<Caller>(), now);
      lobby.Hear(caller, *frame, now);

      if (header.type == kHangUp) lobby.Dismiss(caller);
      // Time stands still except here, where it moves on by a minute before the silent are looked
      // for, so runs do not depend on the real clock.
      if (header.type == kMinutePasses) lobby.DismissTheSilent(now += 60'000);
      if (header.type == kUpload) {
        // A caller without a valid token gets no room, which is fine; a room that is given must
        // open and allow a download.
        const std::optional<int32_t> room = lobby.RedeemToken(std::string(caller->uploadToken));
        Require(!room || (lobby.OpenRoom(*room) && lobby.MayDownload(*room, "")), "A token opens its room");
      }
      RequireOrder(registry);
    }
    // This adds an empty function as a marker behind the answers, once all that was written before
    // has reached the database.
    registry.WhenOnDisk([&] { answers.emplace_back(); });
  }
  // The registry has gone by now, so its work is done. If the marker is missing or is not the
  // last, a write failed or an answer came after it.
  Require(!answers.empty() && !answers.back(), "The database takes all that is written");
  // The marker has to go first, as calling an empty std::function throws.
  answers.pop_back();
  // The answers run after the lobby and the registry have gone, so they must cope with arriving
  // that late.
  for (const auto& answer : answers) answer();
}

const Target kLobby({"lobby", ClientStreams, Serve, [](std::span<const std::byte> stream, Chance& chance) {
                       return MutateStream(stream, chance, ClientFrames());
                     }});

}  // namespace
