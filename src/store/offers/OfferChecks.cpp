/*
 * Builds the social network's page addresses and runs three coroutines, each of which puts a
 * question to the web and hands yes or no to a callback. The two social checks first trade key and
 * secret for a bearer token and send it with their API requests. A step that fails there throws,
 * and the handler around the steps logs the error and leaves the result at false. Each transfer
 * must be awaited with EndOf before its answer is read.
 */
#include "store/offers/OfferChecks.h"

#include <fmt/format.h>

#include <algorithm>
#include <nlohmann/json.hpp>
#include <set>

#include "core/log/SLogger.h"
#include "core/settings/OnlineSettings.h"
#include "core/text/LanguageWrapper.h"
#include "engine/Errors.h"
#include "engine/platform/Crypto.h"
#include "engine/web/Web.h"

namespace {

using Json = nlohmann::json;

// ---- Texts ----

bool IsAlphanumeric(char character) {
  // Plain ASCII ranges, so the result does not depend on the locale.
  return (character >= '0' && character <= '9') || (character >= 'a' && character <= 'z') ||
         (character >= 'A' && character <= 'Z');
}

bool IsOfWord(char character) {
  // In UTF-8, bytes from 0x80 up are parts of characters outside ASCII. The cast is needed because
  // char may be signed, which would make these bytes negative.
  return IsAlphanumeric(character) || character == '_' || static_cast<unsigned char>(character) >= 0x80;
}

// How long the link is with which the text begins; 0 when it begins with none.
size_t LinkLength(std::string_view text) {
  for (std::string_view start : {"http://", "https://", "www."}) {
    if (!text.starts_with(start)) continue;
    size_t end = std::min(text.find_first_of(" \t\r\n"), text.size());
    while (end > start.size() && !IsOfWord(text[end - 1])) --end;
    return end > start.size() ? end : 0;
  }
  return 0;
}

std::string SocialPage(const std::string& path) {
  const std::string site = OnlineSettings::Get(OnlineSettings::Social);
  return site.empty() ? "" : site + path;
}

// ---- Requests ----

WebRequest Request(std::string address) {
  if (address.starts_with("www.")) address.insert(0, "http://");
  // 8 << 20 bytes are 8 MiB.
  return {.address = std::move(address), .timeoutSeconds = 10, .maxBytes = 8 << 20};
}

WebRequest ApiRequest(const std::string& path, std::string authorization) {
  WebRequest request = Request(OnlineSettings::Get(OnlineSettings::SocialApi) + path);
  request.headers.emplace_back("Authorization", std::move(authorization));
  return request;
}

WebRequest TokenRequest() {
  const std::string key = OnlineSettings::Get(OnlineSettings::SocialKey);
  const std::string secret = OnlineSettings::Get(OnlineSettings::SocialSecret);
  // Both callers build this request inside their try, so the check ends as not done before
  // anything is sent.
  if (key.empty() || secret.empty()) throw InvalidOperationError("The social network's key or secret is not set");
  // Each half is encoded by itself, so a colon within the key cannot pass for the one that
  // separates the two.
  const std::string credentials = PercentEncoded(key) + ":" + PercentEncoded(secret);
  WebRequest request = ApiRequest("/oauth2/token", "Basic " + Crypto::ToBase64(std::as_bytes(std::span(credentials))));
  request.headers.emplace_back("Content-Type", "application/x-www-form-urlencoded;charset=UTF-8");
  request.fields.emplace_back("grant_type", "client_credentials");
  return request;
}

// ---- Answers ----

// Its errors never quote the answer, which may hold the token.
Json JsonOf(const WebTransfer& transfer) {
  const WebAnswer& answer = transfer.Answer();
  // An answer that never arrived has no status to report, so the transfer's own error stands in.
  if (!answer.HasSucceeded()) throw IoError(answer.HasArrived() ? std::to_string(answer.status) : answer.error);
  // With false, parse returns a discarded value instead of throwing an exception whose message
  // could quote the answer.
  Json json = Json::parse(answer.Text(), nullptr, false);
  if (json.is_discarded()) throw IoError("The answer is no JSON");
  return json;
}

std::string BearerOf(const WebTransfer& token) {
  const auto text = JsonOf(token).at("access_token").get<std::string>();
  // The token becomes part of a header line, which a line break would end early.
  if (text.empty() || text.find_first_of("\r\n") != text.npos) throw IoError("The answer holds no token");
  return "Bearer " + text;
}

int64_t UserIdOf(const WebTransfer& lookup) {
  int64_t id = 0;
  // An entry without an id keeps the one found before; an empty list leaves 0.
  for (const Json& user : JsonOf(lookup)) id = user.value("id", id);
  if (id == 0) throw IoError("There is no such user");
  return id;
}

void Log(const std::exception& error) {
  SLogger::Log(LogComponents::Store, std::string(" error ") + error.what());
}

}  // namespace

std::string OfferChecks::AccountPage(std::string_view account) {
  return SocialPage("/" + PercentEncoded(account));
}

std::string OfferChecks::PostPage(std::string_view message) {
  const std::string language = LanguageWrapper::LanguageNameToCode(Device::Get().language);
  return SocialPage("/intent/tweet?text=" + PercentEncoded(message) + "&lang=" + PercentEncoded(language));
}

// The parameters are taken by value because a coroutine keeps its own copies while suspended; a
// reference could outlast the caller's string.
Routine OfferChecks::CheckPage(std::string address, Verdict verdict) {
  const WebTransfer page(Request(address));
  co_await EndOf(page);
  verdict(page.Answer().HasSucceeded() && !page.Answer().body.empty());
}

Routine OfferChecks::CheckFollow(std::string account, std::string player, Verdict verdict) {
  bool isFound = false;
  try {
    const WebTransfer token(TokenRequest());
    co_await EndOf(token);
    const std::string bearer = BearerOf(token);

    const WebTransfer lookup(ApiRequest("/1.1/users/lookup.json?screen_name=" + PercentEncoded(player), bearer));
    co_await EndOf(lookup);
    const int64_t userId = UserIdOf(lookup);

    const std::string followers = "/1.1/followers/ids.json?screen_name=" + PercentEncoded(account) + "&cursor=";
    std::set<int64_t> seen{0};  // 0 follows the last page
    // The walk starts at cursor -1 and stops when insert meets a cursor it already holds: cursors
    // -1, 1500, 0 load two pages. A repeated cursor ends it too, so it cannot go round in circles.
    for (int64_t cursor = -1; !isFound && seen.insert(cursor).second;) {
      const WebTransfer page(ApiRequest(followers + std::to_string(cursor), bearer));
      co_await EndOf(page);
      const Json answer = JsonOf(page);
      const Json& ids = answer.at("ids");
      isFound = std::find(ids.begin(), ids.end(), userId) != ids.end();
      // An answer without next_cursor counts as the last page.
      cursor = answer.value("next_cursor", int64_t{0});
    }
  } catch (const std::exception& error) {
    Log(error);
  }
  // Success and failure both arrive here. An exception from the callback itself lies outside the
  // try and is not logged as a failed check.
  verdict(isFound);
}

// The links lead anywhere, so the token does not go with them.
Routine OfferChecks::CheckPost(std::string message, std::string player, Verdict verdict) {
  constexpr size_t kPosts = 3;
  bool isFound = false;
  try {
    const WebTransfer token(TokenRequest());
    co_await EndOf(token);

    const WebTransfer timeline(
        ApiRequest(fmt::format("/1.1/statuses/user_timeline.json?include_rts=true&screen_name={}&count={}",
                               PercentEncoded(player), kPosts),
                   BearerOf(token)));
    co_await EndOf(timeline);
    const Json posts = JsonOf(timeline);

    // The answer may hold fewer posts than asked for; the first match ends the search.
    for (size_t i = 0; i < std::min(posts.size(), kPosts) && !isFound; ++i) {
      const std::string link = LinksOf(posts.at(i).value("text", ""));
      if (link.empty()) continue;
      const WebTransfer posted(Request(link));
      co_await EndOf(posted);
      // A dead link only rules out this post, whereas an exception would end the whole check.
      if (!posted.Answer().HasSucceeded()) continue;

      const WebTransfer expected(Request(LinksOf(message)));
      co_await EndOf(expected);
      // Compares where both transfers ended, so a shortened link in the post matches the full one
      // in the message.
      isFound = expected.Answer().HasSucceeded() && expected.Answer().address == posted.Answer().address;
    }
  } catch (const std::exception& error) {
    Log(error);
  }
  verdict(isFound);
}

std::string OfferChecks::LinksOf(std::string_view text) {
  std::string links;
  for (size_t i = 0; i < text.size(); ++i) {
    if (i > 0 && IsOfWord(text[i - 1])) continue;
    const size_t length = LinkLength(text.substr(i));
    links += text.substr(i, length);
    // The loop's own step then skips the character that ended the link, which is not part of a
    // word and so cannot begin another link.
    i += length;
  }
  return links;
}
