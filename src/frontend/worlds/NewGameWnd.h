// The player names a new world and chooses its game type: for creative also the kind of map, for survival whether there
// are monsters. The window judges no name.
#pragma once

#include "core/settings/Globals.h"
#include "windows/base/InputWnd.h"

class NewGameWnd : public InputWnd {
 public:
  using InputWnd::Show;
  Answer<Entry> Ask();  // with an empty field, and the choices as they were

  ::GameType GameType() const;
  MapType Map() const;  // a survival world is always Random
  MobType Mob() const;  // a creative one always Peaceful

 protected:
  void BuildContent(Ui content) override;
  void OnShown() override;

 private:
  void ShowListOfType();

  Control<Toggle> _creative;
  Control<PopupList> _maps, _mobs;
};
