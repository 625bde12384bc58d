// The land at dusk behind the menu and the loading screen: three layers of hills that drift slowly, a hut, a sheep.
// All backdrops drift alike, so one takes over from another without a jump.
#pragma once

#include <vector>

#include "ui/Ui.h"

class Backdrop : public Component {
 public:
  // Over the whole screen. Add it first.
  static Ui AddTo(const Ui& ui);

  void OnCreated() override;
  void OnLateFrame() override;

 private:
  struct Layer {
    Handle<SceneObject> object;
    float reach;  // units to either side
  };
  void BuildSky(const Ui& ui);
  Ui AddLayer(const Ui& ui, const char* name, float reach);
  void FitHills();

  std::vector<Layer> _layers;
  std::vector<Ui> _hills;
};
