// A body that falls apart when it dies: a second one of loose bones, NAME-bones, takes its place.
#pragma once

#include "entities/models/ImportedModel.h"

class SkeletonModel : public ImportedModel {
 public:
  using ImportedModel::ImportedModel;

  void SetSkin(int index) override;
  void SetColor(Color color) override;
  float PlayDie() override;

 private:
  int _skin = 0;
  Color _color;
  ImportedModel* _looseBones = nullptr;  // below this object, once it has died
};
