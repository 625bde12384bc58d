// A creature whose logic names the clips that it plays, one after another.
#pragma once

#include "entities/models/BodyModel.h"

class ClipPlayer;

class ImportedModel : public BodyModel {
 public:
  using BodyModel::BodyModel;

  float Play(std::string_view name, float speed = 1, bool checkExistence = true) override;
  float PlayAll(const ClipNames& names) override;
  bool IsPlaying(std::string_view name) const override;
  void Stop() override;
  void OnCreated() override;

 private:
  ClipPlayer* _player = nullptr;  // on the same object
};
