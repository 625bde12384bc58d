// The server sends kinds and codes; these are the words that the player reads for them. Main thread only.
#pragma once

#include <cstdint>
#include <string>

#include "net/wire/Payloads.h"

namespace ServerTexts {

std::string OfVersionError(int8_t error, std::string serverText);
std::string OfLoginRefusal(int8_t error, const LoginRefusal& refusal);
// A player's chat line, "name> words", with the name underlined wherever it stands.
std::string OfPlayerLine(std::string_view line, std::string_view name);

// These are empty for a kind that the game does not know.
std::string OfSystemLine(const ChatLine& line);
std::string OfPopup(const Popup& popup);

// For a code that came without words.
std::string OfLoginError(int8_t error);
std::string OfJoinRoomError(int8_t error);
std::string OfCreateRoomError(int8_t error);

}  // namespace ServerTexts
