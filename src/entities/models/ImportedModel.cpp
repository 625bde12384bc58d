/*
 * Plays clips by name on a ClipPlayer of its own: Play fades to one at once, PlayAll queues
 * several. Both set the speed of a clip before they start it.
 */
#include "entities/models/ImportedModel.h"

#include "engine/animation/ClipPlayer.h"

void ImportedModel::OnCreated() {
  BodyModel::OnCreated();
  _player = &Object().Add<ClipPlayer>(Clips());
  if (_player->Has("Jump")) _player->SetLayer("Jump", 2);  // over the walk, which goes on
  PoseWhileInView(*_player);
}

float ImportedModel::Play(std::string_view name, float speed, bool checkExistence) {
  RequireName(name);
  if (!_player->Has(name)) {
    if (checkExistence) WarnOfMissing(name);
    return 0;
  }
  // The pace of the body multiplies the speed asked for: speed 2 at a pace of 1.8 gives 3.6.
  _player->SetSpeed(name, speed * PaceOf(name));
  // So that a clip which is still running starts over.
  _player->Rewind(name);
  return _player->CrossFade(name);
}

float ImportedModel::PlayAll(const ClipNames& names) {
  float seconds = 0;
  for (const std::string& name : names) {
    if (_player->Has(name)) {
      _player->SetSpeed(name, PaceOf(name));
      seconds += _player->Queue(name);
    } else {
      // A missing clip adds no time, and the rest are still queued.
      WarnOfMissing(name);
    }
  }
  return seconds;
}

bool ImportedModel::IsPlaying(std::string_view name) const {
  return _player->Has(name) && _player->IsPlaying(name);
}

void ImportedModel::Stop() {
  _player->StopAll();
}
