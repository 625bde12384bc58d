#include "store/items/ResourcesStoreItem.h"

#include <algorithm>

#include "core/text/StringUtils.h"
#include "store/Account.h"
#include "world/blocks/BlockIds.h"
#include "world/items/ItemStack.h"

namespace {

constexpr std::string_view kGoldKey = "gold";
constexpr std::pair<std::string_view, uint8_t> kResources[] = {
    {kGoldKey, BlockSet::GOLD_INGOT_ID}, {"diamond", BlockSet::DIAMOND_INGOT_ID}, {"saddle", BlockSet::Saddle}};

}  // namespace

std::string ResourcesStoreItem::Name() const {
  return WithAmount(TextOfId("RESOURCES_"));
}

std::string ResourcesStoreItem::Description() const {
  return StringUtils::ToLower(Id).find(kGoldKey) != Id.npos ? TextOfId("RESOURCES_", "_DESCRIPTION") : "";
}

uint8_t ResourcesStoreItem::GetResourceType() const {
  for (const auto& [word, item] : kResources) {
    if (Id.find(word) != Id.npos) return item;
  }
  return 0;
}

bool ResourcesStoreItem::HandOver(Account& account) const {
  const uint8_t item = GetResourceType();
  if (item == 0) return true;
  const int most = ItemStack(item).MaxStackSize();
  std::vector<ItemStack> stacks;
  for (int left = PurchasedAmount; left > 0; left -= most) {
    stacks.emplace_back(item, static_cast<uint8_t>(std::min(left, most)));
  }
  return account.TakeResources(stacks);
}

void ResourcesStoreItem::TakeEffect(Account& account, bool isRestored) const {
  if (isRestored) HandOver(account);
}
