// What the slots of the toolbox show, and what the player has put where.
#include "driver/GameSteps.h"
#include "driver/WindowSteps.h"
#include "hud/toolbox/ToolBtn.h"
#include "player/Player.h"
#include "world/Map.h"
#include "world/blocks/SignTileEntity.h"
#include "world/items/Item.h"

namespace {

using Journey::Words;

// The slots and the hand share this wording, so an empty place reads "nothing" in either, and a
// full one its count before the name, such as "12 Coal".
std::string Describe(const SharedStack& stack) {
  return stack ? fmt::format("{} {}", int(stack->StackSize()), stack->DisplayItemName()) : "nothing";
}

std::string StackIn(Words& words) {
  const ToolBtn* slot = NextWidget(words).FindInChildren<ToolBtn>();
  // A widget may be named rightly and still hold no ToolBtn beneath it; that fails the step
  // instead of passing for an empty slot.
  if (!slot) throw Journey::NotPossibleError("That is no slot");
  return Describe(slot->Stack());
}

std::string TextOfSign(Words& words) {
  const Vector3i block = NextBlock(words);
  const auto sign = TheMap().GetChunk(Chunk::ToChunkPosition(block))->GetChunkBlockTileEntity<SignTileEntity>(block);
  if (!sign) throw Journey::NotPossibleError("There is no sign");
  std::string text = sign->Title();
  // Line breaks turn into bars so that the value stays on one line: a title of "Home" and "sweet"
  // on two lines reads "Home|sweet".
  std::replace(text.begin(), text.end(), '\n', '|');
  return text.empty() ? "empty" : text;
}

const Journey::Steps kSteps([] {
  Journey::AddTextValue("stack in", StackIn);
  Journey::AddTextValue("stack in hand", [](Words&) { return Describe(ThePlayer().Inventory().CurrentItem()); });
  Journey::AddTextValue("words on", TextOfSign);
});

}  // namespace
