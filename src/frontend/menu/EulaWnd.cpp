/*
 * Lays out the agreement as scrolling text, with links to the terms and the privacy policy and two
 * buttons for the answer. The links open in the browser and leave the window up; either button
 * ends in OnClosed.
 */
#include "frontend/menu/EulaWnd.h"

#include "core/Audio.h"
#include "core/settings/Constants.h"
#include "core/settings/PlatformDependentConstants.h"
#include "services/platform/PlatformServices.h"

void EulaWnd::Build(Ui ui) {
  const Ui card = ui.Card(Theme::WideCard);
  card.Title("Title", Term("EulaWnd_TITLE"));
  const Ui paper = card.ScrollColumn("Agreement").Inset().Padding({Theme::Padding, Theme::Gap});
  paper.Text("Draft", Term("EulaWnd_DRAFT")).Tint(Theme::Accent);
  paper.Text("Text", Term("EulaWnd_TEXT"));

  const auto open = [](const std::string& link) { PlatformServices::Get().browser->Open(link); };
  const Ui links = card.Buttons("Links");
  links.Link("Terms", Term("EulaWnd_TERMS"), [open] { open(Constants::Links::WebSite() + "terms"); });
  links.Link("Privacy", Term("MainMenu_PRIVACY"), [open] { open(PlatformDependentConstants::PrivacyPolicy()); });

  const Ui buttons = card.Buttons();
  buttons.MainButton("Accept", Term("EulaWnd_ACCEPT"), [this] { OnClosed(Result::Accept); });
  buttons.Button("Decline", Term("EulaWnd_DECLINE"), [this] { OnClosed(Result::Decline); });
}

// The answer is only passed on, not stored, so whoever listens must remember it.
void EulaWnd::OnClosed(Result result) {
  Audio::PlayButtonClick();
  Hide();
  Closed.Raise(result);
}
