#include "ui/Toggle.h"

#include "engine/scene/SceneObject.h"

void Toggle::OnCreated() {
  UIButtonAdv::OnCreated();
  Show(false);
}

void Toggle::JoinSiblings() {
  Show(ChosenSibling() == nullptr);
  _isInGroup = true;
}

Toggle* Toggle::ChosenSibling() const {
  for (const SceneObject* sibling : Object().Parent()->Children()) {
    auto* toggle = sibling->Find<Toggle>();
    if (toggle && toggle != this && toggle->_isInGroup && toggle->_isOn) return toggle;
  }
  return nullptr;
}

void Toggle::SetOn(bool on) {
  if (on == _isOn || (_isInGroup && !on)) return;
  Toggle* before = _isInGroup ? ChosenSibling() : nullptr;
  Show(on);
  if (before) {
    before->Show(false);
    before->Changed.Raise(false);
  }
  Changed.Raise(on);
}

void Toggle::Show(bool on) {
  _isOn = on;
  SetChosen(on);
  if (SceneObject* tick = Object().FindBelow("Tick")) tick->SetActive(on);
}

void Toggle::OnClick() {
  const bool before = _isOn;
  SetOn(!before);
  if (_isOn != before) Toggled.Raise(_isOn);
  UIButtonAdv::OnClick();
}
