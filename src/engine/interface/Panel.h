// Holds the widgets below it together: they are drawn in the panel's turn and, when it clips, only inside its
// rectangle; touches outside it don't reach them either. Clipping panels inside each other clip to what they have in
// common.
#pragma once

#include "engine/interface/Widget.h"

class Panel : public Widget {
 public:
  explicit Panel(Vector2 size = {0, 0}, bool clips = false) : Widget(size), _clips(clips) {}

  bool Clips() const { return _clips; }
  void SetClips(bool clips) { _clips = clips; }

  // Of all panels, before anything else counts. Widget depths compare inside one panel only.
  int PanelDepth() const { return _panelDepth; }
  void SetPanelDepth(int depth) { _panelDepth = depth; }

 private:
  bool _clips;
  int _panelDepth = 0;
};
