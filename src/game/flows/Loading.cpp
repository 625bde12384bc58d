#include "game/flows/Loading.h"

#include "core/settings/Constants.h"
#include "engine/scene/Scenes.h"
#include "game/Game.h"
#include "game/GameSceneLoader.h"
#include "net/Multiplayer.h"
#include "windows/base/Backdrop.h"
#include "windows/base/DefaultWnd.h"
#include "windows/base/ProgressBar.h"

void Loading::OnCreated() {
  if (!_game.IsOpen()) return void(Start(TellWhyNotOpen()));
  ProgressBar& bar = ProgressBar::Get();
  if (!bar.Enabled()) bar.SetProgress(0, Term("MainMenu_LOADING"));
  _startProgress = bar.Progress;
  Listen(bar.CancelButtonClicked, [this] { ProgressBarOnCancelButtonClicked(); });
  Listen(_game.ProgressChanged, [this](int percent) { ShowProgress(percent); });
  Listen(_game.LandShown, [this, &bar] {
    if (!_isCancelled) bar.SetProgress(bar.Progress, Term("MapGenerator_BUILDING_WORLD"));
  });
  Listen(_game.LandReady, [this, &bar] {
    if (!_isCancelled) bar.SetLabel(Verbatim("loading..."));
  });
  Listen(_game.Started, [this] { Finish(); });
}

void Loading::ShowProgress(int percent) {
  if (!_isCancelled) ProgressBar::Get().SetProgress(_startProgress + (100 - _startProgress) * percent / 100);
}

void Loading::ProgressBarOnCancelButtonClicked() {
  _isCancelled = true;
  Multiplayer::Instance().HardDisconnect();
  Scenes::Load(Constants::Scenes::MainApplication);
}

void Loading::Finish() {
  ProgressBar& bar = ProgressBar::Get();
  bar.SetEnabled(false);
  bar.Object().Destroy();  // with its pictures
  GameSceneLoader::Destroy();
}

Routine Loading::TellWhyNotOpen() {
  if (ProgressBar* bar = ProgressBar::Instance()) bar->SetEnabled(false);
  Multiplayer::Instance().HardDisconnect();
  Backdrop::AddTo(Ui(Interface::Root()).Layers("NotOpen").FullScreen());
  co_await Window::Make<MessageWnd>().Show(Term("Constants.Errors.Error"), Term(_game.WhyNotOpen()));
  Scenes::Load(Constants::Scenes::MainApplication);
}
