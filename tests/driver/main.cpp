// The real game without a window, played from a text file: see tests/journeys/README.md.

#include "core/ThreadProcessor.h"
#include "core/settings/Constants.h"
#include "driver/Journey.h"
#include "driver/Showcase.h"
#include "engine/Errors.h"
#include "engine/platform/Folders.h"
#include "engine/scene/Scenes.h"
#include "frontend/Application.h"
#include "standins/StandIns.h"

namespace {

// A journey begins as a new player would, whatever was played before.
std::filesystem::path EmptyFolder() {
  std::string folder = (std::filesystem::temp_directory_path() / "tarnwick-XXXXXX").string();
  if (!mkdtemp(folder.data())) throw IoError("Cannot make a folder for the journey in " + folder);
  return folder;
}

int PlayJourney(const CommandLine& given) {
  if (given.journey.empty()) throw ArgumentError("--journey", "Which journey? --journey FILE says it");
  CommandLine options = given;
  if (given.data.empty()) options.data = EmptyFolder();
  options.online.insert(options.online.begin(), "server=");  // never the one that somebody plays on
  ThreadProcessor::SetSimulated(true);
  StartApplication(options, {.output = Graphics::Output::Memory, .isSimulated = true}, StandIns());
  const std::string menu(Constants::Scenes::MainApplication);
  Scenes::Register(menu, [] {});  // journeys leave worlds and open others
  Scenes::Register("Showcase", BuildShowcase);
  Scenes::Load(options.scene.empty() ? menu : options.scene);
  const bool isFine = Journey::Play(options.journey, options.pictures);
  Engine::Stop();
  if (given.data.empty()) Folders::DeleteTree(options.data);
  return isFine ? 0 : 1;
}

}  // namespace

int main(int count, char** words) {
  return RunWithCommandLine(count, words, PlayJourney);
}
