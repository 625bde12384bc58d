/*
 * Converts the world in Globals::SavedGame while the loading bar shows progress. The converter
 * reports through events, and each outcome ends in loading another scene: the world's after
 * success, the menu's after a failure or a cancel.
 */
#include "frontend/worlds/ConvertMap.h"

#include "core/log/SLogger.h"
#include "core/settings/Constants.h"
#include "engine/platform/Device.h"
#include "engine/scene/Scenes.h"
#include "game/MemoryController.h"
#include "services/reports/AnalyticsWrapper.h"
#include "windows/base/Backdrop.h"
#include "windows/base/ProgressBar.h"

void BuildConvertMap() {
  Backdrop::AddTo(Ui(Interface::Root()));  // for the moment after a cancel
  SceneObject::Create("ConvertMap").Add<ConvertMap>();
}

void ConvertMap::OnCreated() {
  Globals::IsGameMode = true;
  Device::KeepScreenOn(true);
  _memoryWarning = MemoryController::Instance().ReportNextWarning();
  ProgressBar& bar = ProgressBar::Get();
  Listen(bar.CancelButtonClicked, [this] { LoadMenu(); });
  // The bar's value at this moment is kept as the base: if it stands at 5, a report of 10 shows
  // 15.
  Listen(_converter.ProgressChanged, [&bar, start = bar.Progress](int progress) { bar.SetProgress(start + progress); });
  Listen(_converter.Finished, [this](ConvertMapState state) {
    state == ConvertMapState::Ok ? OpenConvertedWorld() : ProcessConvertError(state);
  });
  // Started last, so that no progress or result can come before its listener is in place.
  _converter.Start(*Globals::SavedGame);
}

void ConvertMap::OpenConvertedWorld() {
  Globals::SavedGame->Init();
  ProgressBar::Get().SetProgress(0, Marked("{0}...", Term("MainMenu_LOADING")));
  AnalyticsWrapper::LogEvent("FinishConvertMap");
  Scenes::Load(Constants::Scenes::Empty);
}

// The next menu tells the player.
void ConvertMap::ProcessConvertError(ConvertMapState state) {
  // Stored before the scene changes, since this component does not carry the result over.
  Globals::ConvertMapStateValue = state;
  SLogger::SendAutoProblemReport("ConvertMapFailed");
  Scenes::Load(Constants::Scenes::MainApplication);
}

void ConvertMap::LoadMenu() {
  _converter.Cancel();
  Scenes::Load(Constants::Scenes::MainApplication);
}
