#include "frontend/worlds/SinglePlayerFlow.h"

#include "core/Audio.h"
#include "core/log/SLogger.h"
#include "core/settings/Constants.h"
#include "core/text/StringUtils.h"
#include "core/text/WorldName.h"
#include "engine/Random.h"
#include "engine/platform/Folders.h"
#include "frontend/menu/GameLauncher.h"
#include "frontend/menu/MainMenu.h"
#include "frontend/menu/MenuPrompts.h"
#include "frontend/worlds/PremadeMaps.h"
#include "services/reports/AnalyticsWrapper.h"
#include "storage/SaveFailureText.h"

using Button = DefaultWnd::Result;

namespace {

// The term that tells the player what went wrong; none when all is well.
const char* FaultOnDisk(const std::function<void()>& work) {
  try {
    work();
    return nullptr;
  } catch (const std::exception& error) {
    SLogger::LogException(error);
    const char* remedy = RemedyOf(error);
    return remedy ? remedy : "Constants.Errors.ErrorLoginUnknownError";
  }
}

void MakeFolder(SavedGame& game) {
  if (!Globals::IsGenerated()) return PremadeMaps::CopyTo(game, Random::Int(1, PremadeMaps::Count + 1));
  std::error_code error;
  std::filesystem::create_directories(game.RegionDirectory(), error);
  if (error) Folders::Fail("Cannot make " + game.RegionDirectory().string(), error);
  game.Init();
}

bool IsRegionWithoutLand(const std::filesystem::directory_entry& entry) {
  constexpr uintmax_t kHeaderBytes = 8192;
  std::error_code error;
  return entry.path().extension() == ".mcr" && entry.file_size(error) <= kHeaderBytes && !error;
}

// A new world that was cancelled while it loaded leaves only folders and empty regions. In doubt the answer is yes.
bool HasAnythingToLose(const SavedGame& game) {
  if (!game.Exists()) return false;
  std::error_code error;
  std::filesystem::recursive_directory_iterator entry(game.Path(), error), end;
  while (!error && entry != end && (entry->is_directory(error) || IsRegionWithoutLand(*entry))) entry.increment(error);
  return error || entry != end;
}

void Select(const SavedGame& game) {
  Globals::WorldName = game.GameName();
  Globals::GameType = game.GameType();
  Globals::MapType = MapType::Saved;
}

const char* NameOf(MapType map) {
  return map == MapType::Random ? "Random" : map == MapType::Flat ? "Flat" : "Saved";
}

}  // namespace

void SinglePlayerFlow::OnCreated() {
  Listen(_menu.SinglePlayerClicked, [this] {
    _menu.SetMainButtonsState(false);
    _menu.SetFadeSpriteState(true, MainMenu::Fade::Light);
    _prompts.RateUs([this] { ShowWorlds(); });
  });
  Listen(_menu.ClosingAllWindows, [this] { CloseWindows(); });
}

void SinglePlayerFlow::CloseWindows() {
  StopRoutines();
  if (_worlds) _worlds->Hide();
  if (_newGame) _newGame->Hide();
}

// ---- The list ----

void SinglePlayerFlow::ShowWorlds() {
  Start(ChooseWorld());
}

Routine SinglePlayerFlow::ChooseWorld() {
  using Result = SinglePlayerWnd::Result;
  SinglePlayerWnd& worlds = MainMenu::Page(_worlds);
  worlds.Show();
  const Result result = co_await Next(worlds.Closed);
  Audio::PlayButtonClick();
  switch (result) {
    case Result::Cancel:
      _menu.SetMainButtonsState(true);
      break;
    case Result::NewGame:
      Start(NameNewWorld());
      break;
    case Result::DeleteGame:
      Start(AskToDelete(worlds.SelectedGame()));
      break;
    case Result::UploadOnline:
      _prompts.EnterMultiplayer(worlds.SelectedGame());
      break;
    case Result::LoadLevel:
      Select(worlds.SelectedGame());
      _launcher.OpenWorld(worlds.SelectedGame());
      break;
    case Result::ConvertMap:
      AnalyticsWrapper::LogEvent("StartConvertMap");
      Select(worlds.SelectedGame());
      _launcher.ConvertMap(worlds.SelectedGame());
      break;
  }
}

Routine SinglePlayerFlow::AskToDelete(SavedGame game) {
  const Caption question = Term("Constants.Messages.DeleteRoomConfirm", game.GameName());
  const Button answer = co_await _menu.DialogWnd().Show(Term("MainMenu_DELETEWORLD"), question);
  const char* fault = answer == Button::LeftButton ? FaultOnDisk([&game] { game.Delete(); }) : nullptr;
  if (fault) co_await _menu.MessageWnd().Show(Term("MainMenu_DELETEWORLD"), Term(fault));
  ShowWorlds();
}

// ---- A new world ----

Routine SinglePlayerFlow::NameNewWorld() {
  Window::MakeOnce(_newGame);
  std::string name;
  while (true) {
    const InputWnd::Entry entry = co_await _newGame->Ask();
    SLogger::LogWarning("MainMenu NewGameWndOnClosed");
    if (entry.result != Button::LeftButton) co_return ShowWorlds();
    name = StringUtils::Trim(entry.text);
    const char* fault = FaultOfWorldName(name);
    if (!fault) break;
    co_await _menu.MessageWnd().Show(Term("MainMenu_NEWGAME"), Term(fault));
  }
  Globals::GameType = _newGame->GameType();
  Globals::MapType = _newGame->Map();
  Globals::MobType = _newGame->Mob();
  Globals::WorldName = name;
  Start(CreateNewWorld(SavedGame(Constants::SavePathMap(name), name)));
}

Routine SinglePlayerFlow::CreateNewWorld(SavedGame game) {
  if (HasAnythingToLose(game)) {
    const Caption question = Term("Constants.Messages.OverwriteRoomConfirm", game.GameName());
    const Button answer = co_await _menu.DialogWnd().Show(Term("Constants.Messages.OverwriteRoom"), question);
    if (answer != Button::LeftButton) co_return ShowWorlds();
  }
  AnalyticsWrapper::LogEventWithParameters("StartSinglePlayer", {{"MapType", NameOf(Globals::MapType)}});
  const char* fault = FaultOnDisk([&game] {
    if (game.Exists()) game.Delete();
    MakeFolder(game);
  });
  if (!fault) co_return _launcher.OpenWorld(game);
  co_await _menu.MessageWnd().Show(Term("MainMenu_NEWGAME"), Term(fault));
  ShowWorlds();
}
