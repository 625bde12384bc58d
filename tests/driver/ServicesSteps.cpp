// What the game hands to the machine outside itself.

#include "driver/Journey.h"
#include "engine/web/Web.h"

namespace {

std::string lastLink = "none";

const Journey::Steps kSteps([] {
  SetBrowser([](const std::string& address) { lastLink = address; });
  Journey::AddValue("last link", [](Journey::Words&) { return lastLink; });
});

}  // namespace
