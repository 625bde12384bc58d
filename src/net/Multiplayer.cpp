#include "net/Multiplayer.h"

#include <algorithm>
#include <utility>

#include <fmt/format.h>

#include "core/log/SLogger.h"
#include "core/settings/Globals.h"
#include "core/settings/OnlineSettings.h"
#include "core/settings/OptionsStorage.h"
#include "core/settings/PlatformDependentConstants.h"
#include "core/text/FirstCharacters.h"
#include "engine/platform/Device.h"
#include "net/ServerTexts.h"

using enum GameEvent;

namespace {

constexpr size_t kMaxAbuseLength = 300;
constexpr size_t kMaxEnemies = 200;  // ten full rooms; each gets an avatar, so a server must not name any number

// A list that never ends must not fill the memory, nor one of names that do not.
constexpr size_t kMaxBytesOfBlocks = 64 << 20;  // every cell of a room
constexpr size_t kMaxBytesOfRooms = 4 << 20;
size_t BytesOf(const BlockInfo& block) {
  return sizeof block;
}
size_t BytesOf(const RoomPack& room) {
  return sizeof room + room.name.size();
}

// In the order in which they are raised.
struct RoomList {
  RoomType type;
  bool (*order)(const RoomPack&, const RoomPack&);
};
constexpr RoomList kRoomLists[] = {{RoomType::RoomsSearch, nullptr},
                                   {RoomType::RoomsReadOnly, RoomComparatorByEntranceCount},
                                   {RoomType::RoomsByPlayerNumber, RoomComparatorByUsers},
                                   {RoomType::RoomsByRating, RoomComparatorByRaiting}};

void LogNetwork(std::string_view text) {
  SLogger::Log(LogComponents::Network, text);
}

void PutIntoScene(PlayerInfo& player) {
  player.camera = (player.camera.IsFinite() ? player.camera : MultiplayerCamera{player.id}).InScene();
}

}  // namespace

Multiplayer& Multiplayer::Instance() {
  static auto& session = *new Multiplayer;  // the end of the program closes its connection
  return session;
}

Multiplayer::Multiplayer(NetworkWorker::Periods periods) : _worker(*this, periods) {}

std::string Multiplayer::GetErrorLoginMessage(int8_t code) {
  return ServerTexts::OfLoginError(code);
}
std::string Multiplayer::GetErrorCreateRoomMessage(int8_t code) {
  return ServerTexts::OfCreateRoomError(code);
}
std::string Multiplayer::GetErrorJoinRoomMessage(int8_t code) {
  return ServerTexts::OfJoinRoomError(code);
}

// ---- The connection ----

void Multiplayer::Connect(std::function<void(bool)> done) {
  const OnlineSettings::Endpoint server = OnlineSettings::RoomServer();
  Connect(server.host, server.port, std::move(done));
}

void Multiplayer::Connect(const std::string& host, int port, std::function<void(bool)> done) {
  _worker.Connect(host, port, std::move(done));
}

void Multiplayer::Disconnect() {
  _worker.Disconnect();
  ResetRoomState();
}

void Multiplayer::HardDisconnect() {
  _worker.HardDisconnect();
  ResetRoomState();
}

// Also before each room: the last one may have ended with a loss, and without a disconnect.
void Multiplayer::ResetRoomState() {
  _enemies.clear();
  _unanswered.clear();
  _graphicsInnited = false;
  _rejoinStep = RejoinStep::None;
}

// ---- Requests ----

void Multiplayer::RequireLogin() const {
  if (PlayerId() == -1) throw InvalidOperationError("The player is not logged in");
}

void Multiplayer::Send(const EventHeader& header, const auto&... payload) {
  _frame.clear();
  AppendFrame(_frame, header, payload...);
  _worker.Send(header.type, _frame);
}

void Multiplayer::Request(GameEvent type, const auto&... payload) {
  RequireLogin();
  Send({type, PlayerId()}, payload...);
}

void Multiplayer::CheckVersion(std::string_view marketName, int buildNumber) {
  Send({C_CHECK_VERSION_REQ}, VersionRequest{std::string(marketName), buildNumber});
  LogNetwork(fmt::format("CheckVersion [marketName: {}; buildNumber {}]", marketName, buildNumber));
}

void Multiplayer::Login(std::string_view name, int skin, std::string_view clientVersion, std::string_view deviceId) {
  _login = {.profile = {std::string(name), int16_t(skin)},
            .clientVersion = std::string(clientVersion),
            .deviceId = std::string(deviceId),
            .deviceName = Device::Get().model,
            .osVersion = Device::Get().system,
            .marketName = std::string(PlatformDependentConstants::MarketName)};
  Login();
}

void Multiplayer::Login() {
  _blocks = {};  // half a transfer of an earlier connection would hold up all later ones
  _rooms = {};
  Send({C_LOGIN_REQ}, _login);
  LogNetwork(fmt::format("Login [name: {}; skin: {}; version: {}; deviceId: ***; device: {}; system: {}; market: {}]",
                         _login.profile.name, _login.profile.skin, _login.clientVersion, _login.deviceName,
                         _login.osVersion, _login.marketName));
}

void Multiplayer::UpdateProfile(std::string_view name, int skin) {
  const Profile profile{std::string(name), int16_t(skin)};
  Request(C_UPDATE_PROFILE_REQ, profile);
  _login.profile = profile;  // or a broken link would bring the old skin back
}

void Multiplayer::LoadPurchasedItems() {
  Request(C_LOAD_PURCHASES_REQ);
}

void Multiplayer::SavePurchasedItems(std::string_view purchasedItems) {
  Request(C_SAVE_PURCHASES_REQ, purchasedItems);
}

void Multiplayer::PersistPurchases(std::string_view purchasedItems) {
  if (IsConnected() && PlayerId() != -1) SavePurchasedItems(purchasedItems);
}

void Multiplayer::ListRooms(RoomType type, int fromIndex) {
  Request(C_ROOM_LIST_REQ, RoomlistRequest{type, fromIndex});
}

void Multiplayer::RoomSearch(std::string_view searchText, int fromIndex) {
  Request(C_ROOM_SEARCH_REQ, RoomSearchRequest{std::string(searchText), fromIndex});
}

void Multiplayer::CreateRoom(std::string_view roomName, std::string_view password, bool isReadOnly) {
  RequireLogin();
  ResetRoomState();
  _room = {std::string(roomName), std::string(password)};
  _isReadOnly = isReadOnly;
  _isOwner = true;
  Request(C_CREATE_ROOM_REQ, RoomRequest{_room.name, _room.password, isReadOnly});
}

void Multiplayer::JoinRoom(std::string_view roomName, std::string_view password) {
  ResetRoomState();
  _room = {std::string(roomName), std::string(password)};
  JoinRoom();
}

void Multiplayer::JoinRoom() {
  RequireLogin();
  Send({.type = C_JOIN_ROOM_REQ, .playerId = PlayerId(), .message = _room.name}, _room);
}

void Multiplayer::GraphicsInitialized(Vector3 at, Vector3 eye) {
  Request(C_PLAYER_GRAPHICS_INITED_REQ, MultiplayerCamera{PlayerId(), at, eye});
  _graphicsInnited = true;
  StartPing();
}

void Multiplayer::MyLocationChanged(Vector3 at, Vector3 eye) {
  Request(C_PLAYER_MOVE_REQ, MultiplayerCamera{PlayerId(), at, eye});
}

void Multiplayer::ActionPerform(ActionType action) {
  Request(C_PLAYER_ACTION_REQ, PlayerAction{PlayerId(), action});
}

void Multiplayer::SetBlock(Vector3i position, uint8_t blockId, uint8_t prevBlockId, uint8_t blockData,
                           uint8_t prevBlockData) {
  const BlockRequest request{BlockInfo::At(position, blockId, blockData), prevBlockId, prevBlockData};
  if (_rejoinStep == RejoinStep::None) Request(C_SET_BLOCK_TYPE_REQ, request);  // else when the player is back
  _unanswered.push_back(request);
}

void Multiplayer::SendChatMessage(std::string_view message) {
  Request(C_CHAT_MSG, WholeText{std::string(message)});
}

void Multiplayer::Like() {
  Request(C_LIKE_WORLD_REQ);
}

void Multiplayer::Dislike() {
  Request(C_DISLIKE_WORLD_REQ);
}

bool Multiplayer::ReportAbuse(int enemyId, std::string_view abuseText) {
  Request(C_REPORT_ABUSE_REQ, AbuseReport{enemyId, std::string(FirstCharacters(abuseText, kMaxAbuseLength))});
  return IsConnected() && _rejoinStep == RejoinStep::None;
}

// ---- What the server says ----

void Multiplayer::OnReceived(const ClientGameEvent& event) {
  if (event.error < 0) ErrorReceived.Raise(event);
  BEBinaryParser payload(event.data);
  try {
    Dispatch(event, payload);
  } catch (const MalformedError& error) {
    SLogger::LogError(LogComponents::Network, fmt::format("Event {} is skipped: {}", int(event.type), error.what()));
  }
  if (payload.IsShort()) {
    SLogger::LogError(LogComponents::Network,
                      fmt::format("Don't pass binary parser Check! Event ID={}. {}!={}", int(event.type),
                                  payload.PackageLength(), payload.CurrentIndex()));
  }
}

void Multiplayer::Dispatch(const ClientGameEvent& event, BEBinaryParser& payload) {
  const int8_t error = event.error;
  switch (event.type) {
    case S_CHECK_VERSION_RESP:
      if (!error) return CheckVersionOk.Raise();
      return CheckVersionFail.Raise(error, ServerTexts::OfVersionError(error, payload.Read<WholeText>().text));
    case S_LOGIN_RESP:
      if (!error) return OnLogin(payload.Read<LoginResponse>());
      return OnLoginRefused(error, payload.Read<LoginRefusal>());
    case S_UPDATE_PROFILE_RES:
      return SLogger::Log(LogComponents::Player, "Profile updated");
    case S_SAVE_PURCHASES_RES:
      SLogger::Log(LogComponents::Store, "All purchases saved");
      return PurchasesSaved.Raise();
    case S_LOAD_PURCHASES_RES:
      return PurchasesLoaded.Raise(std::string(payload.ReadText(std::max<int16_t>(payload.Read<int16_t>(), 0))));
    case S_ROOM_LIST_RESP:
      return OnRooms(payload.Read<RoomsPacket>());
    case S_CREATE_ROOM_RESP:
      return error ? CreateRoomFailed.Raise(error) : CreateRoomOk.Raise(payload.Read<WholeText>().text);
    case S_JOIN_ROOM_RESP:
      return error ? OnJoinRefused(error, payload.Read<WholeText>().text) : OnJoined(payload.Read<RoomResponse>());
    case S_PLAYER_GRAPHICS_INITED_RESP:
      return GraphicsInitializedResponse.Raise();
    case S_PLAYERS_INFO:
      return OnPlayers(payload.Read<std::vector<PlayerInfo>>());
    case SB_PLAYER_JOINED_ROOM:
      return OnPlayerJoined(payload.Read<PlayerInfo>());
    case SB_PLAYER_UPDATED:
      return OnPlayerUpdated(payload.Read<PlayerUpdate>());
    case S_PLAYER_DISCONNECTED:
      return OnPlayerLeft(payload.Read<int32_t>());
    case S_PLAYER_MOVE_RESP:
      return PlayerMovedResponse.Raise();
    case S_PLAYER_MOVE:
      return OnMove(payload.Read<MultiplayerCamera>());
    case S_PLAYER_ACTION:
      return EnemyActioned.Raise(payload.Read<PlayerAction>());
    case S_SET_BLOCK_TYPE_RESP:
      if (!_unanswered.empty()) _unanswered.pop_front();
      return;
    case S_SET_BLOCK_TYPE:
      return OnBlock(event.playerId, payload);
    case S_MODIFIED_BLOCKS:
      return OnBlocks(payload.Read<ModifiedBlockPack>());
    case SB_CHAT_MSG:
      return OnChat(payload.Read<ChatLine>());
    case S_POPUP_MESSAGE:
      return PopupMessage.Raise(ServerTexts::OfPopup(payload.Read<Popup>()));
    default:
      return;
  }
}

void Multiplayer::OnLogin(const LoginResponse& response) {
  if (response.loginId == -1) return OnLoginRefused(-1, {});  // with that id every request would throw
  _worker.Heartbeat().playerId = response.loginId;
  if (response.playerName != OptionsStorage::PlayerName()) OptionsStorage::PlayerName.Hold(response.playerName);
  LogNetwork(fmt::format("LoginOk [id: {}; name: {}]", response.loginId, response.playerName));
  LoginOk.RaiseToAll(response.loginId);
  if (_rejoinStep != RejoinStep::LoggingIn) return;
  _rejoinStep = RejoinStep::Joining;
  JoinRoom();
  _worker.AwaitAnswer();
}

void Multiplayer::OnLoginRefused(int8_t error, const LoginRefusal& refusal) {
  const std::string message = ServerTexts::OfLoginRefusal(error, refusal);
  LogNetwork(fmt::format("LoginFail: [errorId: {}; message: {}]", error, message));
  const bool isRejoining = _rejoinStep == RejoinStep::LoggingIn;
  LoginFail.RaiseToAll(error, message);
  if (isRejoining) GiveUpRejoining();
}

void Multiplayer::OnJoined(RoomResponse response) {
  _isOwner = response.isOwner;
  _isReadOnly = response.isReadOnly;
  RoomJoined.RaiseToAll();
  if (_rejoinStep != RejoinStep::Joining) return;
  _rejoinStep = RejoinStep::None;
  _worker.OnRejoined();
  for (const BlockRequest& request : _unanswered) Request(C_SET_BLOCK_TYPE_REQ, request);
  Rejoined.Raise();
}

void Multiplayer::OnJoinRefused(int8_t error, const std::string& message) {
  const bool isRejoining = _rejoinStep == RejoinStep::Joining;
  RoomJoinFailed.RaiseToAll(error, message);
  if (isRejoining) GiveUpRejoining();
}

template <typename Item>
void Multiplayer::Transfer<Item>::Add(const std::vector<Item>& more, int packetCount) {
  constexpr size_t kMost = std::is_same_v<Item, BlockInfo> ? kMaxBytesOfBlocks : kMaxBytesOfRooms;
  for (const Item& item : more) {
    if (bytes + BytesOf(item) > kMost) break;
    bytes += BytesOf(item);
    items.push_back(item);
  }
  if (++packets >= packetCount) packets = 0;
}

void Multiplayer::OnRooms(const RoomsPacket& packet) {
  const RoomList* list = std::ranges::find(kRoomLists, packet.sortType, &RoomList::type);
  if (list != std::end(kRoomLists)) _rooms[size_t(list - kRoomLists)].Add(packet.rooms, packet.packetCount);
  if (std::ranges::any_of(_rooms, [](const auto& transfer) { return transfer.packets != 0; })) return;

  auto finished = std::exchange(_rooms, {});
  SearchRoomListed.Raise(finished[0].items);
  for (size_t i = 1; i < finished.size(); i++) {
    std::vector<RoomPack>& rooms = finished[i].items;
    std::ranges::stable_sort(rooms, kRoomLists[i].order);
    if (!rooms.empty()) RoomListed.Raise(kRoomLists[i].type, rooms);
  }
}

void Multiplayer::OnBlock(int authorId, BEBinaryParser& payload) {
  const auto block = payload.Read<BlockInfo>();
  if (payload.IsShort() || !block.IsInRoom()) return;  // a short payload would read as air
  for (BlockRequest& own : _unanswered) {
    if (own.block == block && authorId == PlayerId()) break;  // what follows is newer than this news
    if (own.block.Position() != block.Position() || own.block == block) continue;
    own.block = block;
    if (authorId == PlayerId()) continue;  // it came after the others', and replaces theirs
    own.prevBlockType = block.blockType;
    own.prevBlockData = block.blockData;
  }
  ModifiedBlock.Raise(block);
}

void Multiplayer::OnBlocks(const ModifiedBlockPack& pack) {
  _blocks.Add(pack.blocks, pack.packetCount);
  if (_blocks.packets != 0) return;
  std::vector<BlockInfo> blocks = std::exchange(_blocks, {}).items;
  std::erase_if(blocks, [](const BlockInfo& block) { return !block.IsInRoom(); });
  ModifiedBlocks.Raise(blocks);
}

void Multiplayer::OnPlayers(std::vector<PlayerInfo> players) {
  for (PlayerInfo& player : players) {
    PutIntoScene(player);
    if (player.id != PlayerId() && _enemies.size() < kMaxEnemies) _enemies.try_emplace(player.id, player);
  }
  std::erase_if(players, [&](const PlayerInfo& one) { return one.id != PlayerId() && !_enemies.contains(one.id); });
  PlayersListReceived.Raise(players);
}

void Multiplayer::OnPlayerJoined(PlayerInfo player) {
  if (_enemies.size() >= kMaxEnemies) return;
  PutIntoScene(player);
  _enemies.try_emplace(player.id, player);
  PlayerJoinedRoom.Raise(player);
}

void Multiplayer::OnPlayerUpdated(const PlayerUpdate& update) {
  if (const auto enemy = _enemies.find(update.id); enemy != _enemies.end()) {
    enemy->second.name = update.profile.name;
    enemy->second.skinId = update.profile.skin;
  }
  PlayerInfoUpdated.Raise({update.id, update.profile.name, update.profile.skin});
}

void Multiplayer::OnPlayerLeft(int playerId) {
  _enemies.erase(playerId);
  PlayerLeftRoom.Raise(playerId);
}

void Multiplayer::OnMove(MultiplayerCamera camera) {
  if (!camera.IsFinite()) return;
  camera = camera.InScene();
  if (const auto enemy = _enemies.find(camera.playerId); enemy != _enemies.end()) enemy->second.camera = camera;
  EnemyMoved.Raise(camera);
}

void Multiplayer::OnChat(const ChatLine& line) {
  const bool isSystemMessage = line.kind != ChatLine::Kind::Player;
  const std::string text = isSystemMessage ? ServerTexts::OfSystemLine(line) : LineOfPlayer(line.text);
  if (!text.empty()) ChatMsgReceived.Raise(text, isSystemMessage);
}

// Empty when its author is muted.
std::string Multiplayer::LineOfPlayer(const std::string& text) const {
  const size_t end = text.find('>');
  if (end == text.npos || end == 0) return text;
  const std::string name = text.substr(0, end);
  const auto author = std::ranges::find_if(_enemies, [&](const auto& enemy) { return enemy.second.name == name; });
  const std::vector<int64_t>& muted = OptionsStorage::MutedEnemyIds();
  if (author != _enemies.end() && std::ranges::find(muted, author->first) != muted.end()) return "";
  return ServerTexts::OfPlayerLine(text, name);
}

// ---- A lost connection, and rejoining the room ----

void Multiplayer::WorkerOnConnectFailed() {
  LoginFail.RaiseToAll(GameError::ErrorLoginConnection, "");
}

void Multiplayer::WorkerOnConnectionLost() {
  _rejoinStep = RejoinStep::None;
  ConnectionLost.RaiseToAll();
}

void Multiplayer::WorkerOnReconnected() {
  _rejoinStep = RejoinStep::LoggingIn;
  while (!_enemies.empty()) RunGuarded([this] { OnPlayerLeft(_enemies.begin()->first); });
  Login();
  _worker.AwaitAnswer();
}

bool Multiplayer::IsPlayingInRoom() const {
  return !_room.name.empty() && Globals::IsGameMode && Globals::IsMultiplayerMode;
}

void Multiplayer::GiveUpRejoining() {
  HardDisconnect();
  ConnectionLost.RaiseToAll();
}
