/*
 * Swaps the body for one of loose bones when it dies. SetSkin and SetColor remember their values,
 * because the bones are made only in PlayDie and must then look the same.
 */
#include "entities/models/SkeletonModel.h"

namespace {

// Takes its colour from the skeleton, not from the day.
class LooseBones : public ImportedModel {
 public:
  using ImportedModel::ImportedModel;
  // The base would put the light of the day over the colour that PlayDie gave.
  void OnStarted() override {}
};

}  // namespace

void SkeletonModel::SetSkin(int index) {
  _skin = index;
  ImportedModel::SetSkin(index);
}

void SkeletonModel::SetColor(Color color) {
  _color = color;
  ImportedModel::SetColor(color);
  if (_looseBones) _looseBones->SetColor(color);
}

float SkeletonModel::PlayDie() {
  // Dying again replays the clip on the same bones.
  if (!_looseBones) {
    Hide();
    _looseBones = &Make<LooseBones>(Object(), Name() + "-bones");
    _looseBones->SetSkin(_skin);
    _looseBones->SetColor(_color);
  }
  return _looseBones->PlayDie();
}
