#include "hud/toolbox/ToolboxWnd.h"

#include "core/Audio.h"
#include "player/InventoryPlayer.h"
#include "services/ads/AdsManager.h"
#include "world/blocks/TileEntity.h"

void ToolboxWnd::SetEnabled(bool enabled) {
  if (enabled == Enabled()) return;
  AdsManager::HideAllBannerAds(true);
  enabled ? Show() : Hide();
}

void ToolboxWnd::OnFrame() {
  if (Subject() && !Subject()->OwnerChunk()) CloseButtonClicked.Raise();
}

// The close button does more than the back key: it clicks, and a sign keeps its text.
SheetUi ToolboxWnd::MakeSheet(const Ui& ui, Caption title) {
  return ui.Sheet(std::move(title), [this] { OnCloseButtonClicked(); });
}

void ToolboxWnd::OnCloseButtonClicked() {
  Audio::PlayButtonClick();
  CloseButtonClicked.Raise();
}

std::vector<SharedStack> ToolboxWnd::StacksOf(InventoryPlayer& inventory, bool (*fits)(const ItemStack*)) {
  std::vector<SharedStack> stacks;
  for (const SharedStack& stack : inventory.Contents()) {
    if (stack && fits(stack.get())) stacks.push_back(stack);
  }
  return stacks;
}
