#include "net/wire/GameEvent.h"

#include <algorithm>

using enum GameEvent;

std::string_view NameOfServerEvent(GameEvent type) {
  // clang-format off
  switch (type) {
    case S_LOGIN_RESP:                   return "S_LOGIN_RESP";
    case SB_CHAT_MSG:                    return "SB_CHAT_MSG";
    case S_CREATE_ROOM_RESP:             return "S_CREATE_ROOM_RESP";
    case S_JOIN_ROOM_RESP:               return "S_JOIN_ROOM_RESP";
    case S_CHECK_VERSION_RESP:           return "S_CHECK_VERSION_RESP";
    case S_ROOM_LIST_RESP:               return "S_ROOM_LIST_RESP";
    case S_SET_BLOCK_TYPE_RESP:          return "S_SET_BLOCK_TYPE_RESP";
    case S_SET_BLOCK_TYPE:               return "S_SET_BLOCK_TYPE";
    case S_PLAYER_MOVE_RESP:             return "S_PLAYER_MOVE_RESP";
    case S_PLAYER_MOVE:                  return "S_PLAYER_MOVE";
    case S_PLAYER_DISCONNECTED:          return "S_PLAYER_DISCONNECTED";
    case S_PLAYER_ACTION_RESP:           return "S_PLAYER_ACTION_RESP";
    case S_PLAYER_ACTION:                return "S_PLAYER_ACTION";
    case S_PLAYER_GRAPHICS_INITED_RESP:  return "S_PLAYER_GRAPHICS_INITED_RESP";
    case S_MODIFIED_BLOCKS:              return "S_MODIFIED_BLOCKS";
    case S_PLAYERS_INFO:                 return "S_PLAYERS_INFO";
    case SB_PLAYER_JOINED_ROOM:          return "SB_PLAYER_JOINED_ROOM";
    case S_PING_RESP:                    return "S_PING_RESP";
    case S_POPUP_MESSAGE:                return "S_POPUP_MESSAGE";
    case S_UPDATE_PROFILE_RES:           return "S_UPDATE_PROFILE_RES";
    case SB_PLAYER_UPDATED:              return "SB_PLAYER_UPDATED";
    case S_SAVE_PURCHASES_RES:           return "S_SAVE_PURCHASES_RES";
    case S_LOAD_PURCHASES_RES:           return "S_LOAD_PURCHASES_RES";
    default:                             return "";
  }
  // clang-format on
}

bool UsefullGameEvents::Contains(GameEvent type) {
  constexpr GameEvent kUseful[] = {
      C_LOGIN_REQ,      C_CHAT_MSG,           C_MOVE_REQ,        C_CREATE_ROOM_REQ,   C_JOIN_ROOM_REQ,
      C_ROOM_LIST_REQ,  C_SET_BLOCK_TYPE_REQ, C_PLAYER_MOVE_REQ, C_PLAYER_ACTION_REQ, C_PLAYER_GRAPHICS_INITED_REQ,
      C_ROOM_SEARCH_REQ};
  return std::ranges::find(kUseful, type) != std::end(kUseful);
}
