/*
 * Turns the codes, kinds and numbers that the server sends into words for the player. A switch or
 * a small table picks a term, the language wrapper gives its text, and the arguments are filled
 * in. Where the server sent words of its own, some answers pass them on unchanged. Nothing is kept
 * between calls, so each text is looked up anew.
 */
#include "net/ServerTexts.h"

#include <algorithm>
#include <initializer_list>
#include <utility>

#include <fmt/format.h>

#include "core/text/LanguageWrapper.h"
#include "core/text/ReplaceAll.h"
#include "core/text/StringUtils.h"
#include "net/wire/GameEvent.h"

using namespace GameError;

namespace {

// Arguments may be numbers or strings, as fmt makes a string of each. FormatTexts gets them in the
// order given here, which must suit the term.
std::string Text(const std::string& term, const auto&... arguments) {
  return StringUtils::FormatTexts(LanguageWrapper::Get(term), {fmt::to_string(arguments)...});
}

// The table belongs to the answer to one request, since codes repeat: -3 is a blacklisted address
// at login, a wrong password on joining and a taken name on creating. A code without a row gets
// the term in other.
std::string ErrorText(int8_t error, std::initializer_list<std::pair<int8_t, const char*>> terms, const char* other) {
  const auto row = std::ranges::find(terms, error, &std::pair<int8_t, const char*>::first);
  return Text(std::string("Constants.Errors.") + (row == terms.end() ? other : row->second));
}

// Reason 0 means that the server wrote the words itself. 1 to 4 pick a row, so 2 gives
// kReasons[1], "InappropriateBehavior". From 5 on the reason is empty, and the ban is still told
// with its time.
std::string ReasonOfBan(const LoginRefusal& refusal) {
  constexpr const char* kReasons[] = {"BadWords", "InappropriateBehavior", "BadWordsInName", "AbuseReported"};
  if (refusal.reason == 0) return refusal.text;
  if (refusal.reason > std::size(kReasons)) return "";
  return Text(std::string("Constants.BanMessages.") + kReasons[refusal.reason - 1]);
}

}  // namespace

std::string ServerTexts::OfVersionError(int8_t error, std::string serverText) {
  if (error == ERROR_VERSION_UPDATE_REQUIRED) return Text("Constants.Messages.CriticalUpdateAvailable");
  if (error == ERROR_VERSION_UPDATE_AVAILABLE) return Text("Constants.Messages.UpdateAvailable");
  return serverText;
}

std::string ServerTexts::OfLoginRefusal(int8_t error, const LoginRefusal& refusal) {
  const int64_t seconds = refusal.bannedMilliseconds / 1000;
  // The time is cut to whole seconds and split: 125900 ms is 125 s, passed as 2 minutes and 5
  // seconds. The reason is looked up only when a ban is chosen below.
  const auto ban = [&](const char* term) { return Text(term, seconds / 60, seconds % 60, ReasonOfBan(refusal)); };
  switch (error) {
    case ERROR_LOGIN_DEVICE_ID_BLACKLISTED:
      return ban("Constants.Errors.ErrorLoginDeviceIdBlacklistedFormat");
    case ERROR_LOGIN_IP_BLACKLISTED:
      return ban("Constants.Errors.ErrorLoginIpBlacklistedFormat");
    case ERROR_LOGIN_NAME_FORBIDDEN:
    case ERROR_LOGIN_TOO_LONG:
    case ERROR_LOGIN_BAD_WORD:
      return OfLoginError(error);
    default:
      return Text("Constants.Errors.ErrorLoginUnknownError");
  }
}

std::string ServerTexts::OfPlayerLine(std::string_view line, std::string_view name) {
  const std::string underlined = fmt::format("[u]{}[/u]", name);
  // The words may begin with a colour mark, "[FFAA00]", which a name such as "F" must not tear apart.
  const size_t words = name.size() + std::string_view("> [RRGGBB]").size();
  // The length is tested first, as the other tests would reach beyond a short line. For "F" words
  // is 11, so in "F> [FFAA00]Hi F" the mark ends at index 10, and only "Hi F" is searched for the
  // name.
  const bool hasColor = line.size() >= words && line.substr(name.size(), 3) == "> [" && line[words - 1] == ']';
  if (!hasColor) return ReplaceAll(line, name, underlined);
  return underlined + std::string(line.substr(name.size(), words - name.size())) +
         ReplaceAll(line.substr(words), name, underlined);
}

std::string ServerTexts::OfSystemLine(const ChatLine& line) {
  // clang-format off
  switch (line.kind) {
    case ChatLine::Kind::Joined:       return Text("ChatMessageType.PLAYER_JOINED_ROOM", line.name);
    case ChatLine::Kind::Warned:       return Text("ChatMessageType.PLAYER_GETS_A_WARNING", line.name);
    case ChatLine::Kind::Left:         return Text("ChatMessageType.PLAYER_LEFT_ROOM_MESSAGE", line.name);
    case ChatLine::Kind::NoPermission: return Text("ChatMessageType.PERMISSION_FOR_AREA");
    default:                           return "";
  }
  // clang-format on
}

std::string ServerTexts::OfPopup(const Popup& popup) {
  // Whole minutes, rounded down: 150000 ms gives 2, and less than 60000 gives 0.
  const int64_t minutes = popup.milliseconds / 1000 / 60;
  // clang-format off
  switch (popup.kind) {
    case Popup::Kind::Text:           return popup.text;
    case Popup::Kind::ReadOnly:       return Text("Constants.Messages.ReadOnly");
    case Popup::Kind::Reported:       return Text("PopupMessageType.REPORTED_ABUSE", popup.argument);
    case Popup::Kind::Removed:        return Text("PopupMessageType.ABUSE_AND_REMOVED", popup.argument, minutes);
    case Popup::Kind::WillBeBanned:   return Text("PopupMessageType.PLAYER_WILL_BE_BANNED", minutes);
    case Popup::Kind::TooManyReports: return Text("PopupMessageType.ABUSE_TOO_OFTEN");
    case Popup::Kind::ReportTooLong:  return Text("PopupMessageType.ABUSE_TEXT_IS_TOO_LONG");
    default:                          return "";
  }
  // clang-format on
}

// Only the code is at hand here, so the two bans get terms without time or reason; OfLoginRefusal
// has the longer ones.
std::string ServerTexts::OfLoginError(int8_t error) {
  return ErrorText(error,
                   {{ErrorLoginConnection, "ErrorConnection"},
                    {ERROR_LOGIN_NULL_PLAYER_NAME, "ErrorLoginNullPlayerName"},
                    {ERROR_LOGIN_NAME_FORBIDDEN, "ErrorLoginNameForbidden"},
                    {ERROR_LOGIN_TOO_LONG, "ErrorLoginTooLong"},
                    {ERROR_LOGIN_BAD_WORD, "ErrorLoginBadWord"},
                    {ERROR_LOGIN_DEVICE_ID_BLACKLISTED, "ErrorLoginDeviceIdBlacklisted"},
                    {ERROR_LOGIN_IP_BLACKLISTED, "ErrorLoginIpBlacklisted"}},
                   "ErrorLoginUnknownError");
}

std::string ServerTexts::OfJoinRoomError(int8_t error) {
  return ErrorText(error, {{ERROR_JOIN_ROOM_WRONG_PASSWORD, "EnterRoomFailedWrongPassword"}}, "EnterRoomFailed");
}

// ERROR_CREATE_ROOM_FAILED has no row and so gets the general words.
std::string ServerTexts::OfCreateRoomError(int8_t error) {
  return ErrorText(error,
                   {{ERROR_CREATE_ROOM_NAME_FORBIDDEN, "CreateRoomFailedNameContainsForbiddenCharacters"},
                    {ERROR_CREATE_ROOM_TOO_LONG, "CreateRoomFailedNameIsTooLong"},
                    {ERROR_CREATE_ROOM_BAD_WORD, "CreateRoomFailedNameContainsBadWord"},
                    {ERROR_CREATE_ROOM_NAME_EXISTS, "CreateRoomFailedExist"}},
                   "CreateRoomFailed");
}
