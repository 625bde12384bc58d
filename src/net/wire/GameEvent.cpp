/*
 * Holds one table of what each event is called and what the game does with it, and answers three
 * questions from it. RowOf is the only place that knows the table. Numbers that are no event fall
 * through its switch and get an empty row. The use in a row decides whether an arriving event is
 * let through and whether a sent one counts as a sign of the player, so a new event needs its use
 * chosen with care.
 */
#include "net/wire/GameEvent.h"

using enum GameEvent;

namespace {

// What the game does with it. Only what the player does is SentByPlayer.
enum Use : uint8_t { Nothing, Read, Sent, SentByPlayer };

struct Row {
  std::string_view name;
  // With this default a number that is no event, such as 13, is neither read nor taken for a sign
  // of the player.
  Use use = Nothing;
};

// Each event needs a row, or this does not compile. A peer may still send other numbers.
constexpr Row RowOf(GameEvent type) {
  // clang-format off
  switch (type) {
    case C_LOGIN_REQ:                    return {"C_LOGIN_REQ",                    SentByPlayer};
    case S_LOGIN_RESP:                   return {"S_LOGIN_RESP",                   Read};
    case C_CHAT_MSG:                     return {"C_CHAT_MSG",                     SentByPlayer};
    case SB_CHAT_MSG:                    return {"SB_CHAT_MSG",                    Read};
    // The row is needed although the game never sends this, because the enumerator exists.
    case C_MOVE_REQ:                     return {"C_MOVE_REQ",                     SentByPlayer};
    case C_CREATE_ROOM_REQ:              return {"C_CREATE_ROOM_REQ",              SentByPlayer};
    case S_CREATE_ROOM_RESP:             return {"S_CREATE_ROOM_RESP",             Read};
    case C_JOIN_ROOM_REQ:                return {"C_JOIN_ROOM_REQ",                SentByPlayer};
    case S_JOIN_ROOM_RESP:               return {"S_JOIN_ROOM_RESP",               Read};
    case C_CHECK_VERSION_REQ:            return {"C_CHECK_VERSION_REQ",            Sent};
    case S_CHECK_VERSION_RESP:           return {"S_CHECK_VERSION_RESP",           Read};
    case C_ROOM_LIST_REQ:                return {"C_ROOM_LIST_REQ",                SentByPlayer};
    case S_ROOM_LIST_RESP:               return {"S_ROOM_LIST_RESP",               Read};
    case C_SET_BLOCK_TYPE_REQ:           return {"C_SET_BLOCK_TYPE_REQ",           SentByPlayer};
    case S_SET_BLOCK_TYPE_RESP:          return {"S_SET_BLOCK_TYPE_RESP",          Read};
    case S_SET_BLOCK_TYPE:               return {"S_SET_BLOCK_TYPE",               Read};
    case C_PLAYER_MOVE_REQ:              return {"C_PLAYER_MOVE_REQ",              SentByPlayer};
    case S_PLAYER_MOVE_RESP:             return {"S_PLAYER_MOVE_RESP",             Read};
    case S_PLAYER_MOVE:                  return {"S_PLAYER_MOVE",                  Read};
    case S_PLAYER_DISCONNECTED:          return {"S_PLAYER_DISCONNECTED",          Read};
    case C_PLAYER_ACTION_REQ:            return {"C_PLAYER_ACTION_REQ",            SentByPlayer};
    case S_PLAYER_ACTION_RESP:           return {"S_PLAYER_ACTION_RESP",           Read};
    case S_PLAYER_ACTION:                return {"S_PLAYER_ACTION",                Read};
    case C_PLAYER_GRAPHICS_INITED_REQ:   return {"C_PLAYER_GRAPHICS_INITED_REQ",   SentByPlayer};
    case S_PLAYER_GRAPHICS_INITED_RESP:  return {"S_PLAYER_GRAPHICS_INITED_RESP",  Read};
    case S_MODIFIED_BLOCKS:              return {"S_MODIFIED_BLOCKS",              Read};
    case S_PLAYERS_INFO:                 return {"S_PLAYERS_INFO",                 Read};
    case SB_PLAYER_JOINED_ROOM:          return {"SB_PLAYER_JOINED_ROOM",          Read};
    // A ping leaves because a time has run out, not because the player did something. As
    // SentByPlayer it would make an idle player look present, and a lost connection would seem
    // worth making again.
    case C_PING_REQ:                     return {"C_PING_REQ",                     Sent};
    case S_PING_RESP:                    return {"S_PING_RESP",                    Read};
    case C_LIKE_WORLD_REQ:               return {"C_LIKE_WORLD_REQ",               Sent};
    case C_DISLIKE_WORLD_REQ:            return {"C_DISLIKE_WORLD_REQ",            Sent};
    case C_ROOM_SEARCH_REQ:              return {"C_ROOM_SEARCH_REQ",              SentByPlayer};
    case C_REPORT_ABUSE_REQ:             return {"C_REPORT_ABUSE_REQ",             Sent};
    case S_POPUP_MESSAGE:                return {"S_POPUP_MESSAGE",                Read};
    case C_UPDATE_PROFILE_REQ:           return {"C_UPDATE_PROFILE_REQ",           Sent};
    case S_UPDATE_PROFILE_RES:           return {"S_UPDATE_PROFILE_RES",           Read};
    case SB_PLAYER_UPDATED:              return {"SB_PLAYER_UPDATED",              Read};
    case C_SAVE_PURCHASES_REQ:           return {"C_SAVE_PURCHASES_REQ",           Sent};
    case S_SAVE_PURCHASES_RES:           return {"S_SAVE_PURCHASES_RES",           Read};
    case C_LOAD_PURCHASES_REQ:           return {"C_LOAD_PURCHASES_REQ",           Sent};
    case S_LOAD_PURCHASES_RES:           return {"S_LOAD_PURCHASES_RES",           Read};
  }
  // clang-format on
  return {};
}

}  // namespace

// The view points at a string literal, so it stays good after the row is gone.
std::string_view NameOf(GameEvent type) {
  return RowOf(type).name;
}

// Also false for what the client sends, so a C_ event that comes from the peer is not read: 48 is
// true, 47 is false.
bool IsReadByGame(GameEvent type) {
  return RowOf(type).use == Read;
}

// Goes by SentByPlayer alone: true for C_CHAT_MSG, false for C_PING_REQ. Changing a row between
// Sent and SentByPlayer therefore changes when a lost connection is worth making again.
bool ShowsThatPlayerIsThere(GameEvent type) {
  return RowOf(type).use == SentByPlayer;
}
