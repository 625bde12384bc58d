// Worlds on the disk.

#include <optional>

#include "core/settings/Constants.h"
#include "driver/Journey.h"
#include "storage/old/WorldBackup.h"
#include "storage/old/WorldConverter.h"
#include "support/CrowdedWorld.h"
#include "support/OldWorld.h"

using Journey::Words;

namespace {

SavedGame NextSurvivalWorld(Words& words) {
  const std::string name = words.Next();
  return {Folders::Persistent() / Constants::SaveDirName / Constants::SurvivalSaveDirName / name, name};
}

// "make old world Farm of 400 chunks damaged"
void MakeOldWorld(Words& words) {
  const SavedGame game = NextSurvivalWorld(words);
  const int chunks = words.Take("of") ? words.NextInt() : 9;
  words.Take("chunks");
  OldWorld::Make(game.Path(), chunks);
  if (words.Take("damaged")) OldWorld::Damage(game, chunks);
}

// "make crowded world Crowd of 100 signs": a creative one.
void MakeCrowdedWorld(Words& words) {
  const std::filesystem::path folder =
      Folders::Persistent() / Constants::SaveDirName / Constants::CreativeSaveDirName / words.Next();
  if (!words.Take("of")) throw ArgumentError("words", "Crowded with what?");
  const int count = words.NextInt();
  CrowdedWorld::Make(folder, words.Next(), count);
}

void ConvertOldWorld(Words& words) {
  WorldConverter converter;
  std::optional<ConvertMapState> result;
  const Subscription finished = converter.Finished.Subscribe([&](ConvertMapState state) { result = state; });
  converter.Start(NextSurvivalWorld(words));
  Journey::RunUntil([&] { return result.has_value(); }, "The conversion did not end");
}

const Journey::Steps kSteps([] {
  Journey::AddStep("make old world", MakeOldWorld);
  Journey::AddStep("make crowded world", MakeCrowdedWorld);
  Journey::AddStep("convert world", ConvertOldWorld);
  Journey::AddValue("map version", [](Words& words) { return NextSurvivalWorld(words).MapVersion(); });
  Journey::AddValue("has backup", [](Words& words) {
    return std::filesystem::exists(WorldBackup::FolderOf(NextSurvivalWorld(words).Path()));
  });
});

}  // namespace
