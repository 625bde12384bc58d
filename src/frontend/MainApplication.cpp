#include "frontend/MainApplication.h"

#include "core/settings/Constants.h"
#include "engine/interface/Interface.h"
#include "engine/scene/Scenes.h"
#include "store/StoreService.h"
#include "windows/base/Backdrop.h"

void BuildMainApplication() {
  SceneObject::Create("MainApplication").Add<MainApplication>();
}

void MainApplication::OnCreated() {
  StoreService::Instance().Init();
  _uiRoot = Backdrop::AddTo(Ui(Interface::Root()));
}

Routine MainApplication::LoadMainMenu() {
  co_await EndOf(Scenes::LoadInAddition(Constants::Scenes::Menu));
  _uiRoot.Destroy();
  Object().Destroy();
}
