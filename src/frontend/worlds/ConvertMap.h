// The scene in which a world of an old build is converted, behind the loading screen. Afterwards the world opens; after
// a failure or a cancel the menu returns, and the world is as it was.
#pragma once

#include "engine/scene/Component.h"
#include "storage/old/WorldConverter.h"

// Of Globals::SavedGame.
void BuildConvertMap();

class ConvertMap : public Component {
 public:
  void OnCreated() override;

 private:
  void OpenConvertedWorld();
  static void ProcessConvertError(ConvertMapState state);
  void LoadMenu();

  Subscription _memoryWarning;
  WorldConverter _converter;
};
