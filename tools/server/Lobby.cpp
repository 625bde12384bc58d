/*
 * Carries out what connected games ask for: logging in, finding, creating and joining rooms, and
 * passing moves, blocks and chat between a room's members. A received frame enters through Hear,
 * which works out how far the visitor has come and calls the matching handler. Handlers read their
 * payload, have the registry look up or change players and rooms, and reply through Answer, Refuse
 * or TellOthers. Enter and Leave keep a visitor's room pointer and the room's member list in step.
 * Replies that must wait for the disk are encoded at once and sent later.
 */
#include "server/Lobby.h"

#include <algorithm>

#include "core/settings/Constants.h"
#include "core/text/BadWordFilter.h"
#include "core/text/StringUtils.h"
#include "world/blocks/BlockSet.h"

using enum GameEvent;
using namespace GameError;

namespace {

constexpr int64_t kSilenceMs = 90'000, kSilenceWhileLoadingMs = 15 * 60'000, kMsToLogIn = 10'000;
constexpr size_t kMaxStrangers = 2000, kMuchUnread = 256 << 10;
constexpr size_t kMaxPlayerName = 16, kMaxRoomName = 64, kMaxChatLine = 256, kMaxAbuseReport = 1200;  // bytes
constexpr size_t kChangesInPacket = 1000;

template <typename Request>
Request Read(BEBinaryParser& payload) {
  // The check comes after the whole read, so no handler sees a half-filled request. Hear catches
  // the error and dismisses the sender.
  auto request = payload.Read<Request>();
  if (payload.IsShort()) throw MalformedError("A request ends too early");
  return request;
}

int8_t ErrorOfPlayerName(const std::string& name) {
  if (name.empty()) return ERROR_LOGIN_NULL_PLAYER_NAME;
  if (!StringUtils::IsStringAlphanumeric(name)) return ERROR_LOGIN_NAME_FORBIDDEN;
  if (name.size() > kMaxPlayerName) return ERROR_LOGIN_TOO_LONG;
  return BadWordFilter::Contains(name) ? ERROR_LOGIN_BAD_WORD : 0;
}

int8_t ErrorOfRoomName(const std::string& name) {
  if (!StringUtils::IsASCIIString(name) || !StringUtils::IsAllowedName(name)) return ERROR_CREATE_ROOM_NAME_FORBIDDEN;
  if (name.size() > kMaxRoomName) return ERROR_CREATE_ROOM_TOO_LONG;
  return BadWordFilter::Contains(name) ? ERROR_CREATE_ROOM_BAD_WORD : 0;
}

int8_t ErrorOfJoining(const Room* room, const std::string& password) {
  // A room whose world has not arrived yet looks to others as if it did not exist.
  if (!room || !room->hasWorld) return ERROR_JOIN_ROOM_DOESNT_EXIST;
  if (!room->Admits(password)) return ERROR_JOIN_ROOM_WRONG_PASSWORD;
  return std::ssize(room->members) >= Lobby::kMaxMembers ? ERROR_JOIN_ROOM_FAILED : 0;
}

PlayerUpdate ProfileOf(const Visitor& visitor) {
  return {visitor.player.id, {visitor.player.name, visitor.player.skinId}};
}

}  // namespace

// ---- Sending ----

std::span<const std::byte> Lobby::Frame(const EventHeader& header, const auto&... payload) {
  // The buffer is shared by all frames, so the returned span holds only until the next call of
  // Frame. Whoever needs the bytes longer must encode them elsewhere, as LaterAnswer does.
  _frame.clear();
  AppendFrame(_frame, header, payload...);
  return _frame;
}

void Lobby::Answer(Visitor& visitor, GameEvent type, const auto&... payload) {
  visitor.Write(Frame({type, visitor.player.id}, payload...));
}

// For any thread.
std::function<void()> Lobby::LaterAnswer(Visitor& visitor, GameEvent type, const auto&... payload) {
  // Encoded now into bytes of its own: by the time it is sent, _frame holds something else and the
  // visitor's id may have changed.
  Bytes frame;
  AppendFrame(frame, {type, visitor.player.id}, payload...);
  // The weak pointer lets a visitor go while his answer waits; the answer is then dropped.
  auto answer = [to = visitor.weak_from_this(), frame = std::move(frame)] {
    if (const auto stillThere = to.lock()) stillThere->Write(frame);
  };
  // The answer is moved out when this runs, so the returned function can be called only once.
  return [post = _post, answer = std::move(answer)]() mutable { post(std::move(answer)); };
}

void Lobby::AnswerWhenOnDisk(Visitor& visitor, GameEvent type, const auto&... payload) {
  _registry.WhenOnDisk(LaterAnswer(visitor, type, payload...));
}

void Lobby::Refuse(Visitor& visitor, GameEvent type, int8_t error, const auto&... payload) {
  visitor.Write(Frame({type, visitor.player.id, error}, payload...));
}

void Lobby::TellOthers(const Visitor& visitor, GameEvent type, const auto&... payload) {
  // Encoded once and written to each member. The visitor must be in a room, since the pointer is
  // not checked here.
  const auto frame = Frame({type, visitor.player.id}, payload...);
  for (Visitor* member : visitor.room->members) {
    if (member != &visitor) member->Write(frame);
  }
}

// ---- Connections ----

void Lobby::Arrive(std::shared_ptr<Visitor> visitor, int64_t now) {
  // Newcomers queue in order of arrival. Arrival 2001 pushes the oldest entry out, and that
  // visitor is dismissed only if he is still here and has not logged in. So a crowd of strangers
  // can't grow without limit, while players keep their connection.
  visitor->heardTime = now;
  _arrivals.push_back(visitor);
  _visitors.insert(std::move(visitor));
  if (_arrivals.size() <= kMaxStrangers) return;
  const std::shared_ptr<Visitor> first = _arrivals.front().lock();
  _arrivals.pop_front();
  if (first && first->player.id == 0) Dismiss(first);
}

void Lobby::Hear(const std::shared_ptr<Visitor>& visitor, std::span<const std::byte> frame, int64_t now) {
  // The order matters: a later stage includes the earlier ones, and the check below compares them
  // with >=.
  enum Stage { Connected, LoggedIn, InRoom };
  struct Request {
    GameEvent type;
    Stage needs;
    void (Lobby::*handle)(Visitor&, Payload&);
  };
  // clang-format off
  static constexpr Request kRequests[] = {
      {C_PLAYER_MOVE_REQ,            InRoom,    &Lobby::Move},
      {C_PLAYER_ACTION_REQ,          InRoom,    &Lobby::Act},
      {C_SET_BLOCK_TYPE_REQ,         InRoom,    &Lobby::SetBlock},
      {C_CHAT_MSG,                   InRoom,    &Lobby::Chat},
      {C_PLAYER_GRAPHICS_INITED_REQ, InRoom,    &Lobby::BeginToPlay},
      {C_LIKE_WORLD_REQ,             InRoom,    &Lobby::Like},
      {C_DISLIKE_WORLD_REQ,          InRoom,    &Lobby::Dislike},
      {C_REPORT_ABUSE_REQ,           InRoom,    &Lobby::ReportAbuse},
      {C_PING_REQ,                   LoggedIn,  &Lobby::Ping},
      {C_UPDATE_PROFILE_REQ,         LoggedIn,  &Lobby::UpdateProfile},
      {C_SAVE_PURCHASES_REQ,         LoggedIn,  &Lobby::SaveWallet},
      {C_LOAD_PURCHASES_REQ,         LoggedIn,  &Lobby::LoadWallet},
      {C_ROOM_LIST_REQ,              LoggedIn,  &Lobby::ListRooms},
      {C_ROOM_SEARCH_REQ,            LoggedIn,  &Lobby::SearchRooms},
      {C_CREATE_ROOM_REQ,            LoggedIn,  &Lobby::CreateRoom},
      {C_JOIN_ROOM_REQ,              LoggedIn,  &Lobby::JoinRoom},
      {C_CHECK_VERSION_REQ,          Connected, &Lobby::CheckVersion},
      {C_LOGIN_REQ,                  Connected, &Lobby::Login},
  };
  // clang-format on

  if (!_visitors.contains(visitor)) return;
  try {
    const ClientGameEvent event = EventParser::Parse(frame);
    // The creator of a room counts only as LoggedIn until its world is there, so requests such as
    // setting blocks or chatting are not handled for him yet.
    const Stage stage = visitor->player.id == 0                    ? Connected
                        : visitor->room && visitor->room->hasWorld ? InRoom
                                                                   : LoggedIn;
    const Request* request = std::ranges::find(kRequests, event.type, &Request::type);
    Payload payload(event.data);
    // An unknown request, or one that comes too early, is ignored without an answer, and the
    // connection stays.
    if (request != std::end(kRequests) && stage >= request->needs) (this->*request->handle)(*visitor, payload);
    // A stranger's time stays at his arrival, so sending frames does not prolong the time he has
    // to log in.
    if (visitor->player.id != 0) visitor->heardTime = now;
  } catch (const MalformedError&) {
    Dismiss(visitor);
  }
}

// NOLINTNEXTLINE(performance-unnecessary-value-param): the copy outlives the one that is erased
void Lobby::Dismiss(std::shared_ptr<Visitor> visitor) {
  // Erasing first makes a second call for the same visitor do nothing. Leave comes before the rest
  // because the room's members are told under his id.
  if (!_visitors.erase(visitor)) return;
  Leave(*visitor);
  _registry.SetConnected(visitor->player.id, false);
  visitor->Close();
}

void Lobby::DismissTheSilent(int64_t now) {
  // Goes over a copy, because Dismiss erases from _visitors.
  for (const auto& visitor : std::vector(_visitors.begin(), _visitors.end())) {
    const bool isStranger = visitor->player.id == 0 && !visitor->isOfferedUpdate;
    // Loading a world allows 900,000 ms of silence, a stranger gets 10,000 ms and everyone else
    // 90,000 ms. Who was offered an update is not treated as a stranger, so he has the longer time
    // although he never logs in.
    const int64_t patience = visitor->isLoading ? kSilenceWhileLoadingMs : isStranger ? kMsToLogIn : kSilenceMs;
    if (now - visitor->heardTime > patience) Dismiss(visitor);
  }
}

bool Lobby::AreOthersBehind(const Visitor& visitor) {
  // Besides the registry, only the other members' unread data counts; the visitor's own backlog
  // does not.
  if (_registry.IsBehind()) return true;
  return visitor.room && std::ranges::any_of(visitor.room->members, [&](const Visitor* member) {
           return member != &visitor && member->Unread() > kMuchUnread;
         });
}

// ---- Players ----

void Lobby::CheckVersion(Visitor& visitor, Payload& payload) {
  visitor.isOfferedUpdate = Read<VersionRequest>(payload).buildNumber < Constants::ClientBuildNumber;
  // Only a lower build number is turned down; an equal or higher one passes. The connection stays
  // open either way.
  if (visitor.isOfferedUpdate) return Refuse(visitor, S_CHECK_VERSION_RESP, ERROR_VERSION_UPDATE_AVAILABLE);
  Answer(visitor, S_CHECK_VERSION_RESP);
}

void Lobby::Login(Visitor& visitor, Payload& payload) {
  const auto login = Read<LoginRequest>(payload);
  const int8_t error = login.deviceId.empty() ? ERROR_LOGIN_NAME_FORBIDDEN : ErrorOfPlayerName(login.profile.name);
  if (error) return Refuse(visitor, S_LOGIN_RESP, error, LoginRefusal{});

  // The id belongs to the device, so a game that reconnects gets its old id back. Its earlier
  // connection may still be open here and is dismissed, which leaves one visitor for each id.
  const int32_t id = _registry.PlayerOf(login.deviceId);
  const auto old = std::ranges::find_if(_visitors, [&](const auto& other) { return other->player.id == id; });
  if (old != _visitors.end() && old->get() != &visitor) Dismiss(*old);
  // Must happen before the id changes, since Leave tells the others which player is gone. Logging
  // in again with the same id keeps the visitor in his room.
  if (id != visitor.player.id) Leave(visitor);

  _registry.SetConnected(visitor.player.id, false);  // another device, on the same connection
  // Set after the line above, so that a repeated login with the same id ends as connected.
  _registry.SetConnected(id, true);
  visitor.player.id = id;
  visitor.player.name = login.profile.name;
  visitor.player.skinId = login.profile.skin;
  if (visitor.room) TellOthers(visitor, SB_PLAYER_UPDATED, ProfileOf(visitor));  // or a new name would escape muting
  auto welcome = LaterAnswer(visitor, S_LOGIN_RESP, LoginResponse{id, login.profile.name});
  // A player already on the disk gets in even while the disk refuses writes. A new id is announced
  // only once it is stored.
  if (_registry.IsOnDisk(id)) return _registry.WhenTried(std::move(welcome));
  _registry.WhenOnDisk(std::move(welcome));  // nobody else ever gets this id
}

void Lobby::Ping(Visitor& visitor, Payload&) {
  Answer(visitor, S_PING_RESP);
}

void Lobby::UpdateProfile(Visitor& visitor, Payload& payload) {
  const auto profile = Read<Profile>(payload);
  if (const int8_t error = ErrorOfPlayerName(profile.name)) return Refuse(visitor, S_UPDATE_PROFILE_RES, error);
  visitor.player.name = profile.name;
  visitor.player.skinId = profile.skin;
  Answer(visitor, S_UPDATE_PROFILE_RES);
  if (visitor.room) TellOthers(visitor, SB_PLAYER_UPDATED, ProfileOf(visitor));
}

void Lobby::SaveWallet(Visitor& visitor, Payload& payload) {
  const bool isKept = _registry.SetWallet(visitor.player.id, Read<std::string>(payload));
  // A wallet that is not kept gets no answer at all, and a kept one is confirmed only after it is
  // on the disk.
  if (isKept) AnswerWhenOnDisk(visitor, S_SAVE_PURCHASES_RES);
}

void Lobby::LoadWallet(Visitor& visitor, Payload&) {
  Answer(visitor, S_LOAD_PURCHASES_RES, _registry.WalletOf(visitor.player.id));
}

// ---- Finding a room ----

void Lobby::ListRooms(Visitor& visitor, Payload& payload) {
  const auto request = Read<RoomlistRequest>(payload);
  std::vector<RoomPack> rooms = ListedRooms();
  switch (request.type) {
    case RoomType::RoomsByPlayerNumber:
      return SendPage(visitor, request, std::move(rooms), RoomComparatorByUsers);
    case RoomType::RoomsByRating:
      return SendPage(visitor, request, std::move(rooms), RoomComparatorByRaiting);
    case RoomType::RoomsReadOnly:
      std::erase_if(rooms, [](const RoomPack& room) { return !room.isReadOnly; });
      return SendPage(visitor, request, std::move(rooms), RoomComparatorByEntranceCount);
    default:
      // An unknown type still gets an answer: an empty page.
      return SendPage(visitor, request, {}, RoomComparatorByUsers);
  }
}

void Lobby::SearchRooms(Visitor& visitor, Payload& payload) {
  const auto request = Read<RoomSearchRequest>(payload);
  const std::string key = StringUtils::ToLower(request.searchString);
  std::vector<RoomPack> rooms = ListedRooms();
  // Both sides are in lower case, so case does not matter. An empty search text is found in every
  // name and lists all rooms.
  std::erase_if(rooms, [&](const RoomPack& room) { return StringUtils::ToLower(room.name).find(key) == key.npos; });
  SendPage(visitor, {RoomType::RoomsSearch, request.fromIndex}, std::move(rooms), RoomComparatorByName{key});
}

std::vector<RoomPack> Lobby::ListedRooms() const {
  std::vector<RoomPack> rooms;
  for (const auto& [id, room] : _registry.Rooms()) {
    if (!room.hasWorld) continue;
    rooms.push_back({id, room.name, !room.passwordDigest.empty(), int16_t(room.members.size()), kMaxMembers,
                     room.entrances, room.rating, room.isReadOnly});
  }
  return rooms;
}

// Sorts no farther than the page: it takes long to compare thousands of names.
void Lobby::SendPage(Visitor& visitor, const RoomlistRequest& request, std::vector<RoomPack> rooms,
                     const RoomOrder& order) {
  // The page is cut to what exists: with 5 rooms, index 7 becomes 5 and gives an empty page, and a
  // negative index becomes 0.
  const ptrdiff_t first = std::clamp<ptrdiff_t>(request.fromIndex, 0, std::ssize(rooms));
  const ptrdiff_t end = std::min(first + ptrdiff_t(RoomsPacket::kPageSize), std::ssize(rooms));
  std::ranges::partial_sort(rooms, rooms.begin() + end, [&](const RoomPack& a, const RoomPack& b) {
    // Rooms that compare equal are ordered by id. Each page is sorted anew, and without this a
    // room could show up on two pages or on none.
    return order(a, b) || (!order(b, a) && a.id < b.id);  // the same for all pages
  });
  // Counts all matching rooms, not just the page, and stops at 32767, the most the field holds.
  const auto total = int16_t(std::min<size_t>(rooms.size(), INT16_MAX));
  Answer(visitor, S_ROOM_LIST_RESP,
         RoomsPacket{1, 1, total, request.type, {rooms.begin() + first, rooms.begin() + end}});
}

void Lobby::CreateRoom(Visitor& visitor, Payload& payload) {
  const auto request = Read<RoomRequest>(payload);
  // Leaving comes first because it may drop an unfinished room of this visitor, which frees its
  // name for another try. He is out of his old room even if the new one is then refused.
  Leave(visitor);
  const int8_t error = _registry.FindRoom(request.name) ? ERROR_CREATE_ROOM_NAME_EXISTS : ErrorOfRoomName(request.name);
  if (error) return Refuse(visitor, S_CREATE_ROOM_RESP, error);

  Enter(visitor, _registry.AddRoom(request, visitor.player.id));
  // Set after entering, because Leave clears it. RedeemToken relies on this: whoever has a token
  // also has a room.
  visitor.uploadToken = RandomToken();
  Answer(visitor, S_CREATE_ROOM_RESP, WholeText{visitor.uploadToken});
}

void Lobby::JoinRoom(Visitor& visitor, Payload& payload) {
  const auto request = Read<RoomRequest>(payload);
  // Leaving can drop a room, so the pointer is looked up only afterwards. It also means that
  // joining the same room again does not list the visitor twice.
  Leave(visitor);
  Room* room = _registry.FindRoom(request.name);
  if (const int8_t error = ErrorOfJoining(room, request.password)) return Refuse(visitor, S_JOIN_ROOM_RESP, error);

  std::vector<PlayerInfo> others;
  // Gathered before Enter, so the visitor is not in his own list of others.
  for (const Visitor* member : room->members) others.push_back(member->player);
  Enter(visitor, *room);
  _registry.CountEntrance(*room);
  Answer(visitor, S_JOIN_ROOM_RESP, RoomResponse{room->ownerId == visitor.player.id, room->isReadOnly});
  Answer(visitor, S_PLAYERS_INFO, others);
  TellOthers(visitor, SB_PLAYER_JOINED_ROOM, visitor.player);
  TellOthers(visitor, SB_CHAT_MSG, ChatLine{ChatLine::Kind::Joined, visitor.player.name});
}

void Lobby::Enter(Visitor& visitor, Room& room) {
  // The first member wakes the changes and the last one to leave puts them to rest, so they can be
  // used as long as somebody is inside. The test must come before the visitor is added.
  if (room.members.empty()) room.changes.Wake();
  room.members.push_back(&visitor);
  visitor.room = &room;
  visitor.isLoading = true;
  visitor.player.camera = {visitor.player.id};
}

void Lobby::Leave(Visitor& visitor) {
  if (!visitor.room) return;
  // The others are told first, while the visitor still has a room. DropRoom comes after his last
  // use of the room, since the reference may not outlive it; only then is the pointer cleared.
  TellOthers(visitor, S_PLAYER_DISCONNECTED, visitor.player.id);
  TellOthers(visitor, SB_CHAT_MSG, ChatLine{ChatLine::Kind::Left, visitor.player.name});
  std::erase(visitor.room->members, &visitor);
  if (visitor.room->members.empty()) visitor.room->changes.Rest();
  // Without a world nobody else could join, so the room goes when its creator does.
  if (!visitor.room->hasWorld) _registry.DropRoom(*visitor.room);
  visitor.room = nullptr;
  visitor.isLoading = false;
  visitor.uploadToken.clear();
  visitor.refusalsShown.clear();
}

// ---- A room's world ----

std::optional<int32_t> Lobby::RedeemToken(const std::string& token) {
  for (const auto& visitor : _visitors) {
    // Visitors who have nothing to upload carry an empty token, so an empty one must never match.
    if (token.empty() || visitor->uploadToken != token) continue;
    // Cleared at once, so a token works a single time.
    visitor->uploadToken.clear();
    return visitor->room->id;
  }
  return std::nullopt;
}

bool Lobby::OpenRoom(int32_t roomId) {
  // The room may be gone by now: if its creator left before the world was kept, Leave has dropped
  // it.
  Room* room = _registry.FindRoom(roomId);
  if (room) _registry.KeepRoom(*room);
  return room != nullptr;
}

bool Lobby::MayDownload(int32_t roomId, const std::string& address) {
  const Room* room = _registry.FindRoom(roomId);
  // The download is tied to a member by his address, and it ends being allowed once he leaves the
  // room.
  return room && room->hasWorld &&
         std::ranges::any_of(room->members, [&](const Visitor* member) { return member->address == address; });
}

// ---- In a room ----

// The player gets the list of changes, and from the same moment on every new change, so none falls between.
void Lobby::BeginToPlay(Visitor& visitor, Payload& payload) {
  const auto camera = Read<MultiplayerCamera>(payload);
  // From here on SetBlock writes other players' changes to this visitor too.
  visitor.isLoading = false;
  if (camera.IsFinite()) visitor.player.camera.at = camera.eye;  // this request has the position in `eye`

  Answer(visitor, S_PLAYER_GRAPHICS_INITED_RESP);
  SendChanges(visitor);
  for (const Visitor* member : visitor.room->members) {
    if (member == &visitor) continue;
    Answer(visitor, SB_PLAYER_UPDATED, ProfileOf(*member));
    Answer(visitor, S_PLAYER_MOVE, member->player.camera);
  }
  TellOthers(visitor, S_PLAYER_MOVE, visitor.player.camera);  // who rejoins and stands still sends no move
}

void Lobby::SendChanges(Visitor& visitor) {
  visitor.room->changes.Disown(visitor.player.id);
  const auto& changes = visitor.room->changes.All();
  // Rounds up: 2500 changes make (2500 + 999) / 1000 = 3 packets of 1000, 1000 and 500. With no
  // changes the count is 0 and nothing is sent.
  ModifiedBlockPack pack{.packetCount = int32_t((changes.size() + kChangesInPacket - 1) / kChangesInPacket)};
  for (const ChangeList::Change& change : changes) {
    pack.blocks.push_back(change.block);
    // A packet goes out when it is full or when this is the last change, which is recognized by
    // its address in the list.
    if (pack.blocks.size() < kChangesInPacket && &change != &changes.back()) continue;
    pack.curPacket++;
    Answer(visitor, S_MODIFIED_BLOCKS, pack);
    pack.blocks.clear();
  }
}

void Lobby::Move(Visitor& visitor, Payload& payload) {
  auto camera = Read<MultiplayerCamera>(payload);
  Answer(visitor, S_PLAYER_MOVE_RESP);
  // Infinite or NaN positions are answered but neither stored nor passed on.
  if (!camera.IsFinite()) return;
  // The id in the request is overwritten, so nobody can move another player.
  camera.playerId = visitor.player.id;
  visitor.player.camera = camera;
  TellOthers(visitor, S_PLAYER_MOVE, camera);
}

void Lobby::Act(Visitor& visitor, Payload& payload) {
  const ActionType action = Read<PlayerAction>(payload).action;
  // Values outside the known actions are ignored without an answer.
  if (action < ActionType::Click || action > ActionType::HoldFinish) return;
  Answer(visitor, S_PLAYER_ACTION_RESP);
  TellOthers(visitor, S_PLAYER_ACTION, PlayerAction{visitor.player.id, action});
}

struct Lobby::Refusal {
  Popup::Kind kind;
  const char* text;
};

const Lobby::Refusal* Lobby::RefusalOf(const Visitor& visitor, const BlockInfo& block) {
  // Static, so each refusal keeps one address; SetBlock uses that address to tell which ones the
  // visitor has already seen.
  static constexpr Refusal kReadOnly{Popup::Kind::ReadOnly, ""},
      kOutside{Popup::Kind::Text, "This place is outside the room. The others don't see what you build here."},
      kUnknown{Popup::Kind::Text, "This block can't be used in a room. The others don't see it."},
      kFull{Popup::Kind::Text, "This room can't hold any more changes. The others don't see what you build here."};
  const Room& room = *visitor.room;
  if (room.isReadOnly && room.ownerId != visitor.player.id) return &kReadOnly;
  // Must precede HasPlaceFor, whose packed cell number has room only for limited coordinates.
  if (!block.IsInRoom()) return &kOutside;
  // Type 0 is let through without a look at the block set.
  if (block.blockType != 0 && !BlockSet::IsPresent(block.blockType)) return &kUnknown;
  return room.changes.HasPlaceFor(block) ? nullptr : &kFull;
}

void Lobby::SetBlock(Visitor& visitor, Payload& payload) {
  const auto request = Read<BlockRequest>(payload);
  const BlockInfo& block = request.block;
  if (const Refusal* refusal = RefusalOf(visitor, block)) {
    // Every refused block gets this error, but each kind of popup is shown once until the visitor
    // leaves the room.
    Refuse(visitor, S_SET_BLOCK_TYPE_RESP, ERROR_SET_BLOCK_TYPE_FAILED);
    // The game shows nothing for that error.
    if (!visitor.refusalsShown.insert(refusal).second) return;
    return Answer(visitor, S_POPUP_MESSAGE, Popup{.kind = refusal->kind, .text = refusal->text});
  }

  // Who is coming back sends what he has changed without a link. What others did there meanwhile stays.
  if (visitor.isLoading && visitor.room->changes.IsNewsTo(request)) {
    // Answered like a success although nothing is stored. He gets the block that stayed there with
    // the list of changes in BeginToPlay.
    return AnswerWhenOnDisk(visitor, S_SET_BLOCK_TYPE_RESP);
  }

  // Stored before anyone is told, so a member who begins to play later finds it in the list.
  const bool isContested = _registry.SetBlock(*visitor.room, block, visitor.player.id).isContested;
  AnswerWhenOnDisk(visitor, S_SET_BLOCK_TYPE_RESP);
  const auto frame = Frame({S_SET_BLOCK_TYPE, visitor.player.id}, block);
  for (Visitor* member : visitor.room->members) {
    // Loading members are skipped, as they get the whole list when they begin to play. The sender
    // hears of his own block only if the cell was contested, which settles whose change came last.
    if (!member->isLoading && (member != &visitor || isContested)) member->Write(frame);
  }
}

void Lobby::Chat(Visitor& visitor, Payload& payload) {
  const std::string text = Read<WholeText>(payload).text;
  // Empty lines and those over 256 bytes are dropped without an answer.
  if (text.empty() || text.size() > kMaxChatLine) return;
  const ChatLine line{ChatLine::Kind::Player, visitor.player.name, visitor.player.name + "> " + text};
  // The sender gets his own line back as well, in the same form as the others.
  Answer(visitor, SB_CHAT_MSG, line);
  TellOthers(visitor, SB_CHAT_MSG, line);
}

void Lobby::Like(Visitor& visitor, Payload&) {
  _registry.Vote(*visitor.room, visitor.player.id, 1);
}

void Lobby::Dislike(Visitor& visitor, Payload&) {
  _registry.Vote(*visitor.room, visitor.player.id, -1);
}

void Lobby::ReportAbuse(Visitor& visitor, Payload& payload) {
  const auto report = Read<AbuseReport>(payload);
  // A report of more than 1200 bytes is dropped whole, not shortened.
  if (report.text.size() <= kMaxAbuseReport) _registry.ReportAbuse(*visitor.room, visitor.player.id, report);
}
