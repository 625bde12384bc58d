// Writes down the events of a session, one line each.
#pragma once

#include <fmt/format.h>

#include "net/Multiplayer.h"
#include "support/ScriptedPeer.h"

using Lines = std::vector<std::string>;

// Turns each raised event into a line with the event's name and its arguments, in the order of
// arrival, so that a test can compare a whole exchange at once. The handlers hold this, so a diary
// must stay where it was made.
class Diary {
 public:
  explicit Diary(Multiplayer& session) {
// The name is spelled by the preprocessor, so a line begins exactly as the member is called.
#define NOTE(event) Note(session.event, #event)
    NOTE(ConnectionLost), NOTE(CheckVersionOk), NOTE(CheckVersionFail), NOTE(LoginOk), NOTE(LoginFail);
    NOTE(PurchasesLoaded), NOTE(PurchasesSaved), NOTE(RoomListed), NOTE(SearchRoomListed), NOTE(CreateRoomOk);
    NOTE(CreateRoomFailed), NOTE(RoomJoined), NOTE(RoomJoinFailed), NOTE(GraphicsInitializedResponse), NOTE(Rejoined);
    NOTE(PlayersListReceived), NOTE(PlayerJoinedRoom), NOTE(PlayerInfoUpdated), NOTE(PlayerLeftRoom);
    NOTE(PlayerMovedResponse), NOTE(EnemyMoved), NOTE(EnemyActioned), NOTE(ModifiedBlock), NOTE(ModifiedBlocks);
    NOTE(ChatMsgReceived), NOTE(PopupMessage);
#undef NOTE
  }

  Lines Take() {
    return std::exchange(_lines, {});
  }
  // Waits for a line that begins so, and takes all up to it.
  Lines Until(std::string_view beginning) {
    // Searched anew on each call, because delivering can append lines and so invalidate iterators.
    // Lines after the found one stay for the next call.
    Lines::iterator last;
    DeliverUntil([&] {
      last = std::ranges::find_if(_lines, [&](const std::string& line) { return line.starts_with(beginning); });
      return last != _lines.end();
    });
    Lines taken(_lines.begin(), last + 1);
    _lines.erase(_lines.begin(), last + 1);
    return taken;
  }

 private:
  // Also takes bool arguments, which promote to int and are written as 0 or 1.
  static std::string Text(int number) {
    return std::to_string(number);
  }
  static std::string Text(const std::string& text) {
    return "'" + text + "'";
  }
  static std::string Text(RoomType type) {
    return Text(int(type));
  }
  static std::string Text(const RoomPack& room) {
    return room.name;
  }
  static std::string Text(const PlayerAction& it) {
    return fmt::format("{}:{}", it.playerId, int(it.action));
  }
  static std::string Text(const PlayerInfo& it) {
    return fmt::format("{}:{}:{}", it.id, it.name, it.skinId);
  }
  static std::string Text(const MultiplayerCamera& it) {
    return fmt::format("{}@{:g},{:g},{:g}", it.playerId, it.at.x, it.at.y, it.at.z);
  }
  static std::string Text(const BlockInfo& it) {
    // Turns chunk and offset into world coordinates: chunk 3 with x 5 gives 3 * 16 + 5 = 53.
    return fmt::format("{},{},{}={}:{}", it.chunkX * 16 + it.x, it.y, it.chunkZ * 16 + it.z, it.blockType,
                       it.blockData);
  }
  template <typename Item>
  static std::string Text(const std::vector<Item>& items) {
    std::string text;
    for (const Item& item : items) text += (text.empty() ? "" : " ") + Text(item);
    return "[" + text + "]";
  }

  template <typename... Args>
  void Note(Event<Args...>& event, const char* name) {
    // The fold puts a space and the text of each argument behind the name; an event without
    // arguments gives the bare name.
    _subscriptions.push_back(event.Subscribe(
        [this, name](Args... args) { _lines.push_back((std::string(name) + ... + (" " + Text(args)))); }));
  }

  // Declared before the subscriptions and so destroyed after them, since their handlers write
  // here.
  Lines _lines;
  std::vector<Subscription> _subscriptions;
};
