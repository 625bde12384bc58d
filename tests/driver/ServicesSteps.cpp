// Ads and tiles without the menu, and what the game hands to the machine outside itself.

#include <algorithm>

#include "driver/Journey.h"
#include "engine/Completions.h"
#include "engine/interface/Interface.h"
#include "engine/platform/Input.h"
#include "engine/scene/Scenes.h"
#include "engine/web/Web.h"
#include "frontend/menu/CrossAdContainer.h"
#include "services/ads/AdsManager.h"
#include "services/platform/PlatformServices.h"
#include "store/StoreService.h"
#include "windows/base/AdsService.h"
#include "windows/base/Backdrop.h"

namespace {

// It stays "none" until a first address is opened. Each later address replaces the one before, so
// two openings in a row leave only the second.
std::string lastLink = "none";
// Empty until BuildBillboard has run, so the steps below test it before they use it.
Handle<CrossAdContainer> tiles;

void BuildBillboard() {
  Backdrop::AddTo(Ui(Interface::Root()));
  AdsService::Make();
  const Ui safe = Ui(Interface::Root()).Layers("Billboard");
  SceneObject* area = &Interface::SafeArea();
  const float margin = Theme::ScreenMargin;
  // Each edge hangs on the safe area: a fraction of its extent, 0 or 1, and then an offset that
  // pulls the edge inwards by the margin.
  safe.GetWidget().SetAnchors({{area, 0, margin}, {area, 1, -margin}, {area, 0, margin}, {area, 1, -margin}});
  tiles = CrossAdContainer::Make(safe);
  tiles->Listen(tiles->Clicked, [](CrossAd& tile) { PlatformServices::Get().browser->Open(tile.URL()); });
}

void OpenBillboard(Journey::Words&) {
  Scenes::Register("Billboard", BuildBillboard);
  Scenes::Load("Billboard");
  StoreService::Instance().Init();
  // The condition is asked again until it holds, and each time it asks for the session too. The
  // test for an empty list is needed because all_of is true for no tiles at all and would end the
  // wait too early.
  Journey::RunUntil(
      [] {
        AdsManager::StartSession();
        return AdsManager::IsSessionStarted() && StoreService::Instance().IsConfigLoaded() && tiles &&
               !tiles->AllAds().empty() && std::ranges::all_of(tiles->AllAds(), &CrossAd::IsReady);
      },
      "Ads, prices or tiles did not come");
}

// Calls Show at most as often as there are tiles, until the named one exists and is active, then
// gives it 45 frames. The name is the whole rest of the step. Without a billboard the loop is
// skipped and the step fails.
void SlideIn(Journey::Words& words) {
  const std::string name = words.Rest();
  for (size_t turn = 0; tiles && turn < tiles->AllAds().size(); ++turn) {
    tiles->Show();
    const SceneObject* tile = tiles->Object().FindBelow(name);
    if (tile && tile->IsActive()) return Journey::RunFrames(45);
  }
  throw Journey::NotPossibleError("No tile " + name + " is on offer");
}

// The phone's game service, for a player who gives the right password.
class WillingSignIn : public ISignIn {
 public:
  explicit WillingSignIn(const std::string& name) : _name(name) {}

  User LocalUser() const override { return _user; }
  // The user is filled in before the answer is posted, so whoever hears "true" already finds the
  // name and id in LocalUser.
  void Authenticate(std::function<void(bool)> done) override {
    _user.isAuthenticated = true;
    _user.id = "id-of-" + _name;
    _user.name = _name;
    Completions::Post([done = std::move(done)] { done(true); });
  }

 private:
  const std::string _name;
  User _user;
};

// Works on a copy of the present services and changes the sign-in alone, so the browser and the
// others stay as they were.
void AllowSignIn(Journey::Words& words) {
  PlatformServices phone = PlatformServices::Get();
  phone.signIn = std::make_shared<WillingSignIn>(words.Next());
  PlatformServices::Set(std::move(phone));
}

// The focus is lost first and then regained, with two frames after each change for the game to
// respond.
void LookAtTheBrowser(Journey::Words&) {
  for (const bool hasFocus : {false, true}) {
    Input::FocusChanged.Raise(hasFocus);
    Journey::RunFrames(2);
  }
}

const Journey::Steps kSteps([] {
  using Journey::Words;
  SetBrowser([](const std::string& address) { lastLink = address; });
  Journey::AddValue("last link", [](Words&) { return lastLink; });
  Journey::AddStep("look at the browser", LookAtTheBrowser);
  Journey::AddStep("allow signing in as", AllowSignIn);

  Journey::AddStep("open billboard", OpenBillboard);
  Journey::AddStep("slide in", SlideIn);
  Journey::AddStep("ask for a banner", [](Words&) { AdsManager::ShowBannerAd(LocationType::MainMenu); });
  Journey::AddStep("ask for a full-screen ad", [](Words&) { AdsManager::ShowFullscreenAd(LocationType::MainMenu); });
  Journey::AddValue("tiles", [](Words&) { return tiles ? tiles->AllAds().size() : 0; });
  Journey::AddValue("banner cover",
                    [](Words&) { return Interface::SafeInsets().top + Interface::SafeInsets().bottom; });
});

}  // namespace
