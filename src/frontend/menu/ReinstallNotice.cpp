/*
 * Sends one tagged request and acts on what Downloader's events bring back. An error leads to
 * another request after a pause, a notice leads to Tell, and any other answer ends the checking
 * until the component is created again.
 */
#include "frontend/menu/ReinstallNotice.h"

#include <fmt/format.h>

#include <algorithm>

#include "core/ComponentExtensions.h"
#include "core/log/SLogger.h"
#include "core/settings/Constants.h"
#include "core/settings/PlatformDependentConstants.h"
#include "core/text/StringUtils.h"
#include "engine/Engine.h"
#include "services/Downloader.h"
#include "services/platform/PlatformServices.h"
#include "windows/base/DefaultWnd.h"

namespace {

// Downloader's events are shared by all requests; the tag picks out the answers meant for this
// one.
constexpr const char* kTag = "reinstall";
constexpr float kRetrySeconds = 5;
constexpr size_t kLongestLink = 2000;

}  // namespace

void ReinstallNotice::OnCreated() {
  Downloader& downloader = Downloader::Instance();
  Listen(downloader.GetRequestSent, [this](const std::string& text, const std::string& tag) {
    // The routine gets a string of its own, because it outlives the text that the event lends.
    if (tag == kTag && IsNotice(text)) Start(Tell(std::string(StringUtils::Trim(text))));
  });
  Listen(downloader.GetRequestError, [this](const std::string& error, const std::string& tag) {
    if (tag != kTag) return;
    SLogger::LogError(LogComponents::Network, "error: " + error);
    ComponentExtensions::DelayedStartPause(
        *this, [this] { TryToCheckReinstall(); }, kRetrySeconds);
  });
  // Sent after both listeners are in place, so that no outcome can be missed.
  TryToCheckReinstall();
}

void ReinstallNotice::TryToCheckReinstall() {
  using namespace PlatformDependentConstants;
  const std::string address = fmt::format("{}/reinstall.php?market={}&bundle={}", Constants::AdsServerURL(),
                                          StringUtils::ToLower(MarketName), BundleId);
  SLogger::Log(LogComponents::Network, "Try to check reinstall needed by address: " + address);
  Downloader::Instance().SendGetRequest(address, kTag);
}

bool ReinstallNotice::IsNotice(std::string_view answer) {
  const std::string_view link = StringUtils::Trim(answer);
  const bool hasScheme = link.starts_with("http://") || link.starts_with("https://") || link.starts_with("market://");
  // Allows only visible ASCII without angle brackets or quotes. A space, a line break inside the
  // answer or a piece of HTML therefore disqualifies it.
  const bool isOneWord = std::all_of(link.begin(), link.end(), [](char character) {
    return character > ' ' && character <= '~' && character != '<' && character != '>' && character != '"';
  });
  // The cheap checks come first, so IsValidURL sees only a short single word with a known scheme.
  return hasScheme && isOneWord && link.size() <= kLongestLink && StringUtils::IsValidURL(link);
}

// It comes at any moment, so it has a window of its own and takes none away from a flow.
Routine ReinstallNotice::Tell(std::string link) {
  const Caption text = Verbatim("Please install game from this link: " + link);
  // The result is ignored: however the window is closed, the link opens and the game quits.
  co_await Window::Make<MessageWnd>().Show(Verbatim("Warning"), text);
  PlatformServices::Get().browser->Open(link);
  Engine::Quit();
}
