/*
 * Adds a choice of game type and two lists to the name field, and turns what is chosen into the
 * game's enums. The creative tab decides which list is shown and which one the getters read; for
 * the other they return a fixed value.
 */
#include "frontend/worlds/NewGameWnd.h"

#include "core/Audio.h"
#include "core/settings/Constants.h"
#include "core/text/LanguageWrapper.h"
#include "services/ads/AdsManager.h"

namespace {

// In the order of their lists.
constexpr MapType kMaps[] = {MapType::Random, MapType::Flat, MapType::Saved};
// The order must match the items given to _mobs, as Mob uses the chosen index directly: 1 gives
// Peaceful. The same holds for kMaps and _maps.
constexpr MobType kMobs[] = {MobType::Normal, MobType::Peaceful};

}  // namespace

void NewGameWnd::BuildContent(Ui content) {
  InputWnd::BuildContent(content);
  _input->SetHint(Term("Constants.Messages.EnterWorldName"));

  const Ui types = content.Buttons("Types");
  _creative = types.Tab("Creative", "hammer", Term("NewGameWnd_CREATIVE"));
  types.Tab("Survival", "life-full", Term("NewGameWnd_SURVIVAL"));
  // Listening to one tab is enough, since the getters take creative being off as survival.
  Listen(_creative->Changed, [this](bool) {
    Audio::PlayButtonClick();
    ShowListOfType();
  });

  const auto click = [](int) { Audio::PlayButtonClick(); };
  _maps = content.Popup("Map", click);
  _maps->SetItems({Term("NewGameWnd_RANDOM_MAP"), Term("NewGameWnd_FLATMAP"), Term("NewGameWnd_PREDEFINED_MAP")});
  _mobs = content.Popup("Mobs", click);
  _mobs->SetItems({Term("NewGameWnd_NORMAL"), Term("NewGameWnd_PEACEFUL")});
  Listen(LanguageWrapper::LanguageChanged, [this] {
    _maps->Choose(0);
    _mobs->Choose(0);
  });
  // Sets the lists right for the first showing, before any change of tab.
  ShowListOfType();
}

void NewGameWnd::ShowListOfType() {
  _maps.SetShown(_creative->IsOn());
  _mobs.SetShown(!_creative->IsOn());
}

Answer<InputWnd::Entry> NewGameWnd::Ask() {
  return Show(Term("MainMenu_NEWGAME"), Term("MainMenu_WORLDNAME"), "", Ok(), Cancel(),
              {.maxChars = Constants::InputMaxLengths::RoomName});
}

void NewGameWnd::OnShown() {
  AdsManager::ShowBannerAd(LocationType::CreateWorld);
}

GameType NewGameWnd::GameType() const {
  // The method hides the enum of the same name inside the class, so the enum needs the leading
  // colons.
  return _creative->IsOn() ? ::GameType::Creative : ::GameType::Survival;
}

MapType NewGameWnd::Map() const {
  return _creative->IsOn() ? kMaps[_maps->Chosen()] : MapType::Random;
}

MobType NewGameWnd::Mob() const {
  return _creative->IsOn() ? MobType::Peaceful : kMobs[_mobs->Chosen()];
}
