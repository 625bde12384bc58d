/*
 * Starts the store, puts up a backdrop and loads the menu's scene beside its own, then removes
 * itself.
 */
#include "frontend/MainApplication.h"

#include "core/settings/Constants.h"
#include "core/settings/OptionsStorage.h"
#include "engine/interface/Interface.h"
#include "engine/scene/Scenes.h"
#include "services/platform/SocialAuth.h"
#include "store/StoreService.h"
#include "windows/base/Backdrop.h"

void BuildMainApplication() {
  SceneObject::Create("MainApplication").Add<MainApplication>();
}

void MainApplication::OnCreated() {
  StoreService::Instance().Init();
  if (OptionsStorage::HasSignedIn()) SocialAuth::Authenticate();  // else the device's wallet would replace the user's
  _uiRoot = Backdrop::AddTo(Ui(Interface::Root()));
}

Routine MainApplication::LoadMainMenu() {
  co_await EndOf(Scenes::LoadInAddition(Constants::Scenes::Menu));
  // Only now that the menu has loaded; earlier, the screen would stand without a backdrop.
  _uiRoot.Destroy();
  Object().Destroy();
}
