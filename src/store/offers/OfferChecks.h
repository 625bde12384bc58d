// Asks the web whether the player has done what an offer pays for. The social network's addresses, key and secret are
// OnlineSettings; without them its checks fail.
#pragma once

#include <functional>
#include <string>
#include <string_view>

#include "engine/scene/Routine.h"

namespace OfferChecks {

// ---- Where the player is sent; empty when there is no social network ----
std::string AccountPage(std::string_view account);
std::string PostPage(std::string_view message);

// ---- Each check gives its verdict once. Any failure counts as not done. ----
using Verdict = std::function<void(bool isDone)>;

// The page is there and not empty.
Routine CheckPage(std::string address, Verdict verdict);
// The player is among the followers of the account.
Routine CheckFollow(std::string account, std::string player, Verdict verdict);
// A link in one of the player's last three posts ends, after redirects, where the message's link does.
Routine CheckPost(std::string message, std::string player, Verdict verdict);

// The web links of a text, joined without anything between them.
std::string LinksOf(std::string_view text);

}  // namespace OfferChecks
