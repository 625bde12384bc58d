// What the options have stored and brought about, a mail server for parental control, and their windows in the sweep.

#include <SDL_hints.h>

#include <cmath>
#include <fstream>
#include <optional>
#include <sstream>

#include "core/settings/OptionsStorage.h"
#include "driver/GameSteps.h"
#include "driver/ServerSteps.h"
#include "driver/Sweep.h"
#include "driver/WindowSteps.h"
#include "engine/drawing/Body.h"
#include "engine/drawing/Graphics.h"
#include "engine/drawing/Texture.h"
#include "engine/platform/Preferences.h"
#include "entities/models/PersonModel.h"
#include "game/Game.h"
#include "player/Player.h"
#include "render/AtlasResources.h"
#include "skins/SkinHelper.h"
#include "support/MailServer.h"
#include "windows/options/OnlineHelpWnd.h"
#include "windows/options/OptionsWnd.h"
#include "windows/options/ParentalControlRegisterWnd.h"
#include "windows/options/ParentalControlWnd.h"
#include "windows/options/ProblemReportWindow.h"

using Journey::Words;

namespace {

// ---- Settings ----

void StartAnew(Words&) {
  Preferences::Load();
  OptionsStorage::Load();
  Journey::Do("open menu");
}

// The line does not say which type an option has, so whole number, fraction and text are tried in
// turn. An answer of kNone means that there is no value of that type. It is a whole number that a
// float holds exactly, so the second comparison works too. A stored 0.5 reads "0.500".
std::string StoredOption(Words& words) {
  constexpr int kNone = -12345;
  const std::string key = words.Next();
  if (const int whole = Preferences::GetInt(key, kNone); whole != kNone) return std::to_string(whole);
  if (const float number = Preferences::GetFloat(key, kNone); number != kNone) return fmt::format("{:.3f}", number);
  return Preferences::GetText(key);
}

// Goes by the picture and not by the setting: the pixels of the first block material are compared
// with the sheet of each pack. "none" means that no sheet is the same, pixel for pixel.
std::string DrawnTexturePack(Words&) {
  for (const char* pack : {"classic", "medieval", "modern", "technology"}) {
    const auto sheet = Texture::FromAsset(fmt::format("textures/blocks_{}.png", pack));
    if (sheet->Pixels() == AtlasResources::GetBlockMaterials().front()->texture->Pixels()) return pack;
  }
  return "none";
}

// Which skin of its pack the figure is drawn with.
int SkinOfFigure(Words& words) {
  // The figure is the first PersonModel inside the widget. Without one, at(0) throws and the line
  // of the journey fails.
  const Material& material = *NextWidget(words).FindAllInChildren<PersonModel>().at(0)->SkinRenderer().Materials()[0];
  for (int skin = 0; skin < 32; skin++) {
    // The material's offset lies one scale.y below the skin's offset: a skin at (0.25, 0.75) with
    // a scale of 0.125 is drawn from (0.25, 0.625). The comparison is exact, so a change in how
    // the figure's offset is calculated has to be followed here, or the answer becomes -1.
    if (material.offset == SkinHelper::GetSkinOffset(skin) - Vector2(0, material.scale.y)) return skin;
  }
  return -1;
}

// ---- Mail and reports ----

std::optional<MailServer> mailServer;

// A second start replaces the server, and the mails that the first one received go with it.
void StartMailServer(Words& words) {
  mailServer.emplace(words.Take("with a wrong certificate") ? MailServer::Untrusted : MailServer::Usual);
}

std::string LastMail(Words&) {
  // Without a server value() throws, so asking before "start mail server" fails the journey
  // instead of answering "none".
  const std::vector<MailServer::Received> mails = mailServer.value().Mails();
  return mails.empty() ? "none" : fmt::format("{} / {} / {}", mails.back().to, mails.back().subject, mails.back().body);
}

void TypeMailedCode(Words& words) {
  // The code is the last word of the mail: from "Your code is 4711" the part after the last space
  // is "4711". The recipient and subject in front do not matter. The mail has to have arrived, as
  // otherwise the word "none" is typed.
  const std::string body = LastMail(words);
  Journey::Do("type " + body.substr(body.rfind(' ') + 1));
}

std::string LastReport(Words&) {
  const std::vector<std::filesystem::path> reports = TheServer().Reports();
  if (reports.empty()) return "none";
  std::stringstream text;
  // Takes the report whose path sorts last, so the names decide which one is the latest, not the
  // times of the files.
  text << std::ifstream(*std::max_element(reports.begin(), reports.end())).rdbuf();
  return text.str();
}

const Journey::Steps kSteps([] {
  Journey::AddStep("start anew", StartAnew);
  Journey::AddTextValue("option", StoredOption);
  Journey::AddValue("debug mode", [](Words&) { return OptionsStorage::IsDebugBuild(); });
  Journey::AddValue("fog end", [](Words&) { return Graphics::CurrentFog().end; });
  Journey::AddValue("step height", [](Words&) { return Playing().Player().StepHeight; });
  Journey::AddValue("pitch", [](Words&) {
    // The y of the head's forward direction is the sine of its angle above the horizon. The sign
    // is turned so that down is positive, as in the step "look": a y of -0.5 gives 30. Rounding to
    // whole degrees lets a journey compare with "=".
    return std::lround(-glm::degrees(std::asin((ThePlayer().Head->Rotation() * Vector3(0, 0, 1)).y)));
  });
  Journey::AddTextValue("orientations", [](Words&) { return SDL_GetHint(SDL_HINT_ORIENTATIONS); });
  Journey::AddValue("alpha of", [](Words& words) { return NextWidget(words).Find<Widget>()->Alpha(); });
  Journey::AddValue("skin of", SkinOfFigure);
  Journey::AddTextValue("texture pack", DrawnTexturePack);

  Journey::AddStep("start mail server", StartMailServer);
  Journey::AddStep("type the mailed code", TypeMailedCode);
  Journey::AddValue("mails", [](Words&) { return mailServer.value().Mails().size(); });
  Journey::AddValue("mail visits", [](Words&) { return mailServer.value().Visits(); });
  Journey::AddTextValue("last mail", LastMail);
  Journey::AddTextValue("last report", LastReport);
});

// ---- The sweep ----

void ShowOptions(const std::string& row) {
  OptionsStorage::PlayerName.Hold("WWWWWWWWWWWWWWWW");
  OptionsStorage::ParentalControlPassword.Hold("secret");
  Window::Make<OptionsWnd>().Show();
  Journey::Do("press OptionsWnd/" + row);
}

void ShowProblemReport() {
  Window::Make<ProblemReportWindow>().ShowProblemReport();
  // The message field is pressed first, so that the typing goes into it.
  Journey::Do("press ProblemReportWindow/Message");
  Journey::Do("type When I ride my horse through the gate of my castle, it stands still and I go on alone.");
}

const Journey::Steps kWindows([] {
  // Loads the stored values over the held ones. It covers the mail address too, which only the
  // entry for ParentalControlWnd holds, so the same undo serves each entry that changes one of the
  // three.
  const Sweep::Options undoing{.undo = [] {
    OptionsStorage::PlayerName.Load();
    OptionsStorage::ParentalControlPassword.Load();
    OptionsStorage::ParentalControlEmail.Load();
  }};
  Sweep::Add(
      "OptionsWnd", [] { ShowOptions("MultiplayerTab"); }, undoing);
  Sweep::Add("OptionsWnd-graphics", [] { Window::Make<OptionsWnd>().OpenViewDistanceSlider(); });
  Sweep::Add(
      "OptionsWnd-controls", [] { ShowOptions("ControlsTab"); }, undoing);
  Sweep::Add(
      "OptionsWnd-textures", [] { ShowOptions("TexturePackTab"); }, undoing);
  Sweep::Add(
      "ParentalControlInputWnd", [] { ShowOptions("ParentalControl"); }, undoing);
  Sweep::Add(
      "ParentalControlWnd",
      [] {
        OptionsStorage::ParentalControlEmail.Hold("the.parent.of.a.player.with.a.long.name@somewhere.example");
        Window::Make<ParentalControlWnd>().Show();
      },
      undoing);
  Sweep::Add("ParentalControlRegisterWnd", [] { Window::Make<ParentalControlRegisterWnd>().ShowWnd(false); });
  Sweep::Add("OnlineHelpWnd", [] { Window::Make<OnlineHelpWnd>().Show(); });
  Sweep::Add("ProblemReportWindow", ShowProblemReport);
});

}  // namespace
