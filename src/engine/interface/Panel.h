// Holds everything below it together, such as a window or a list that scrolls: its widgets are drawn in the panel's
// turn, see Interface.h. A clipping panel shows them only inside the widget on the same object, and touches outside it
// don't reach them; clipping panels inside each other show what they have in common.
#pragma once

#include "engine/scene/Component.h"

class Panel : public Component {
 public:
  explicit Panel(int depth = 0, bool clips = false) : _depth(depth), _clips(clips) {}

  // Panels with a higher depth are drawn later. That of a panel inside another one counts within its window only.
  int Depth() const { return _depth; }
  void SetDepth(int depth);

  bool Clips() const { return _clips; }

  void OnCreated() override;

 private:
  int _depth;
  const bool _clips;
};
