// The label of all windows: light with a dark outline, and its caption follows the language.
#pragma once

#include "engine/interface/Label.h"
#include "ui/Caption.h"
#include "ui/Theme.h"

class UILabelAdvanced : public Label {
 public:
  explicit UILabelAdvanced(float lineHeight) : Label("", lineHeight) {}

  const Caption& GetCaption() const { return _caption; }
  void Set(Caption caption);

  Color TextColor() const { return _color; }
  void SetTextColor(Color color);  // dark ones get no outline
  // On a lit button every text is dark.
  void SetOnLight(bool isOnLight);

  void OnCreated() override;

 private:
  void Paint();

  Caption _caption;
  Color _color = Theme::Text;
  bool _isOnLight = false;
};
