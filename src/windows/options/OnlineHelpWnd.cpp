/*
 * Builds one row button for each entry of a fixed table; a click plays the button sound, asks the
 * entry for its address and hands the result to the platform's browser. Showing the window also
 * asks for the help banner. Closing hides the window first and raises Closed afterwards.
 */
#include "windows/options/OnlineHelpWnd.h"

#include "core/Audio.h"
#include "core/settings/Constants.h"
#include "services/ads/AdsManager.h"
#include "services/platform/PlatformServices.h"

namespace {

namespace Links = Constants::Links;

// By HelpType.
constexpr struct {
  // The address is a function, called at the click and not when the row is built. The name also
  // makes the row's term: Wiki looks up OnlineHelpWnd_Wiki.
  const char *name, *icon;
  std::string (*address)();
} kPages[] = {
    {"Wiki", "info", Links::Wiki},
    {"Forum", "chat", Links::Forum},
    {"Videos", "video", Links::Videos},
    {"WebSite", "globe", Links::WebSite},
    {"Updates", "gift", Links::Updates},
    {"Facebook", "people", Links::Facebook},
    {"Twitter", "wing", Links::Twitter},
    {"Support", "help", [] { return Links::WebSite() + "content/support-form?platform=googleplay"; }},
};

}  // namespace

void OnlineHelpWnd::Build(Ui ui) {
  const PageUi page = ui.Page(Term("OptionsWnd_HELP"));
  page.back.Set(Term("HelpWnd_BACK"));
  const Ui list = page.content.ScrollColumn("Pages").Flex().Gap(Theme::OptionGap);
  for (const auto& link : kPages) {
    const auto open = [address = link.address] {
      Audio::PlayButtonClick();
      PlatformServices::Get().browser->Open(address());
    };
    list.RowButton(link.name, link.icon, Term(std::string("OnlineHelpWnd_") + link.name), open)
        .Icon("Arrow", "arrow-right", Theme::SmallIcon);
  }
}

void OnlineHelpWnd::OnShown() {
  AdsManager::ShowBannerAd(LocationType::Help);
}

void OnlineHelpWnd::Close() {
  Audio::PlayButtonClick();
  Hide();
  Closed.Raise();
}
