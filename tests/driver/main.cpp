// The real game without a window, played from a text file: see tests/journeys/README.md.

#include <algorithm>
#include <fstream>

#include "core/ThreadProcessor.h"
#include "core/settings/OnlineSettings.h"
#include "driver/Journey.h"
#include "driver/Showcase.h"
#include "engine/Errors.h"
#include "engine/Patience.h"
#include "engine/platform/Folders.h"
#include "engine/scene/Scenes.h"
#include "frontend/Application.h"
#include "standins/StandIns.h"
#include "support/WaitFor.h"

namespace {

// A journey begins as a new player would, whatever was played before.
std::filesystem::path EmptyFolder() {
  std::string folder = (std::filesystem::temp_directory_path() / "tarnwick-XXXXXX").string();
  if (!mkdtemp(folder.data())) throw IoError("Cannot make a folder for the journey in " + folder);
  return folder;
}

// Without a server the game would show ads by its built-in rules, whenever the network has refused it.
class OnlineWithAServer : public IReachability {
 public:
  bool IsInternetReachable() const override { return OnlineSettings::Get(OnlineSettings::Ads) != _nowhere; }

 private:
  const std::string _nowhere = OnlineSettings::Get(OnlineSettings::Ads);  // before the settings are loaded
};

int PlayJourney(const CommandLine& given) {
  if (given.journey.empty()) throw ArgumentError("--journey", "Which journey? --journey FILE says it");
  CommandLine options = given;
  if (given.data.empty()) options.data = EmptyFolder();
  options.online.insert(options.online.begin(), "server=");  // never the one that somebody plays on
  ThreadProcessor::SetSimulated(true);
  Patience::Factor = kPatienceOfTests;
  PlatformServices phone = StandIns();
  phone.reachability = std::make_shared<OnlineWithAServer>();
  StartApplication(options, {.output = Graphics::Output::Memory, .isSimulated = true}, std::move(phone));
  Scenes::Register("Showcase", BuildShowcase);
  LoadFirstScene(options);
  Journey::Play(options.journey, options.pictures);
  Engine::Stop();
  if (given.data.empty()) Folders::DeleteTree(options.data);
  return Journey::CountFailures() == 0 ? 0 : 1;
}

// The first line of a journey may be "# options: --device tablet". Those of the command line come later, and win.
std::vector<std::string> OptionsOfJourney(const std::vector<std::string>& words) {
  const auto option = std::find(words.begin(), words.end(), "--journey");
  std::string line;
  if (words.end() - option > 1) std::getline(std::ifstream(option[1]), line);
  std::vector<std::string> options;
  Journey::Words first(line);
  if (!first.Take("# options:")) return options;
  while (!first.IsEmpty()) options.push_back(first.Next());
  return options;
}

}  // namespace

int main(int count, char** words) {
  std::vector<std::string> options = OptionsOfJourney({words, words + count});
  std::vector<char*> all{words[0]};
  for (std::string& option : options) all.push_back(option.data());
  all.insert(all.end(), words + 1, words + count);
  return RunWithCommandLine(int(all.size()), all.data(), PlayJourney);
}
