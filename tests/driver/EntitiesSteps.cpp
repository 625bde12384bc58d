// The creatures of an open world.

#include "driver/GameSteps.h"
#include "entities/EntityList.h"

using Journey::Words;

namespace {

const Journey::Steps kSteps([] {
  Journey::AddStep("spawn", [](Words& words) {
    const std::string id = words.Next();
    EntityList::Instance()->Instantiate(id, NextScenePoint(words));
  });
});

}  // namespace
