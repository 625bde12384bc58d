// The room protocol, as docs/rooms.md has it: what each request does and who hears of it. It knows no sockets.
//
// Only on the rooms' thread, see RoomServer. Times are milliseconds of a monotonic clock.
#pragma once

#include <deque>
#include <functional>
#include <memory>
#include <optional>
#include <set>

#include "server/Registry.h"
#include "server/Visitor.h"

class Lobby {
 public:
  static constexpr int32_t kMaxEventSize = 40 << 10;
  static constexpr int16_t kMaxMembers = 20;

  // `post` runs a task on the rooms' thread, and is called from others.
  using Post = std::function<void(std::function<void()>)>;
  Lobby(Registry& registry, Post post) : _registry(registry), _post(std::move(post)) {}

  // ---- For RoomServer ----

  void Arrive(std::shared_ptr<Visitor> visitor, int64_t now);
  // Handles one request. A visitor that sends a malformed frame is dismissed.
  void Hear(const std::shared_ptr<Visitor>& visitor, std::span<const std::byte> frame, int64_t now);
  // Takes the visitor out of its room and closes its connection.
  void Dismiss(std::shared_ptr<Visitor> visitor);
  void DismissTheSilent(int64_t now);
  // Whether members of its room, or the disk, cannot take as much as comes.
  bool AreOthersBehind(const Visitor& visitor);

  // ---- For WebServer ----

  // The room for which the token was made. It is good for one call.
  std::optional<int32_t> RedeemToken(const std::string& token);
  // The room's archive is stored. False when its owner has gone meanwhile.
  bool OpenRoom(int32_t roomId);
  bool MayDownload(int32_t roomId, const std::string& address);

 private:
  using Payload = BEBinaryParser;
  using RoomOrder = std::function<bool(const RoomPack&, const RoomPack&)>;
  struct Refusal;

  void CheckVersion(Visitor& visitor, Payload& payload);
  void Login(Visitor& visitor, Payload& payload);
  void Ping(Visitor& visitor, Payload& payload);
  void UpdateProfile(Visitor& visitor, Payload& payload);
  void SaveWallet(Visitor& visitor, Payload& payload);
  void LoadWallet(Visitor& visitor, Payload& payload);

  void ListRooms(Visitor& visitor, Payload& payload);
  void SearchRooms(Visitor& visitor, Payload& payload);
  std::vector<RoomPack> ListedRooms() const;
  void SendPage(Visitor& visitor, const RoomlistRequest& request, std::vector<RoomPack> rooms, const RoomOrder& order);
  void CreateRoom(Visitor& visitor, Payload& payload);
  void JoinRoom(Visitor& visitor, Payload& payload);
  void Enter(Visitor& visitor, Room& room);
  void Leave(Visitor& visitor);

  void BeginToPlay(Visitor& visitor, Payload& payload);
  void SendChanges(Visitor& visitor);
  void Move(Visitor& visitor, Payload& payload);
  void Act(Visitor& visitor, Payload& payload);
  void SetBlock(Visitor& visitor, Payload& payload);
  static const Refusal* RefusalOf(const Visitor& visitor, const BlockInfo& block);
  void Chat(Visitor& visitor, Payload& payload);
  void Like(Visitor& visitor, Payload& payload);
  void Dislike(Visitor& visitor, Payload& payload);
  void ReportAbuse(Visitor& visitor, Payload& payload);

  std::span<const std::byte> Frame(const EventHeader& header, const auto&... payload);
  void Answer(Visitor& visitor, GameEvent type, const auto&... payload);
  std::function<void()> LaterAnswer(Visitor& visitor, GameEvent type, const auto&... payload);
  void AnswerWhenOnDisk(Visitor& visitor, GameEvent type, const auto&... payload);
  void Refuse(Visitor& visitor, GameEvent type, int8_t error, const auto&... payload);
  void TellOthers(const Visitor& visitor, GameEvent type, const auto&... payload);

  Registry& _registry;
  const Post _post;
  std::set<std::shared_ptr<Visitor>> _visitors;
  std::deque<std::weak_ptr<Visitor>> _arrivals;  // the latest; who came before them and has not logged in is dismissed
  Bytes _frame;
};
