#include "ui/UILabelAdvanced.h"

#include "core/text/LanguageWrapper.h"

void UILabelAdvanced::OnCreated() {
  Label::OnCreated();
  Paint();
  Listen(LanguageWrapper::LanguageChanged, [this] {
    if (_caption.GetKind() != Caption::Kind::Verbatim) SetMarkedText(_caption.WithMarks());
  });
}

void UILabelAdvanced::Set(Caption caption) {
  _caption = std::move(caption);
  SetMarkedText(_caption.WithMarks());
}

void UILabelAdvanced::SetTextColor(Color color) {
  _color = color;
  Paint();
}

void UILabelAdvanced::SetOnLight(bool isOnLight) {
  _isOnLight = isOnLight;
  Paint();
}

void UILabelAdvanced::Paint() {
  const Color color = _isOnLight ? Theme::Dark : _color;
  const bool isDark = color.r + color.g + color.b < 128;
  SetTint(color);
  SetOutline(isDark ? Theme::Clear : Theme::Outline);
}
