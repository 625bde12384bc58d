/*
 * Keeps whether the sheep is shorn, and lets the fleece layer, the eating clips, the loot and the
 * record follow from that. Shearing, a meal and loading change it through SetSheared, so that flag
 * and fleece agree.
 */
#include "entities/mobs/Sheep.h"

#include "core/Nbt.h"
#include "engine/Errors.h"
#include "engine/Random.h"
#include "entities/models/BodyModel.h"
#include "world/blocks/BlockIds.h"

void Sheep::SetSheared(bool isSheared) {
  _isSheared = isSheared && !IsLamb();
  Figure().SetLayerVisible("Fleece", !_isSheared);
}

bool Sheep::TakeItem(uint8_t itemId) {
  // Asks first what Shear would refuse, so that a tap on a shorn sheep does not end in its error.
  if (itemId != BlockSet::SHEARS_ID || _isSheared || IsChild()) return false;
  Shear();
  return true;
}

void Sheep::Shear() {
  if (_isSheared) throw InvalidOperationError("Sheep already sheared");
  if (IsChild()) return;
  SetSheared(true);
  // Raised last, so that listeners find the sheep already shorn.
  Harvested().Raise(*this);
}

ClipNames Sheep::EatAnimation() const {
  ClipNames clips = AnimalEntity::EatAnimation();
  if (_isSheared) clips.Add("EatEnd");
  return clips;
}

void Sheep::EatGrassBonus() {
  SetSheared(false);
  AnimalEntity::EatGrassBonus();
}

std::vector<ItemStack> Sheep::GetLoot() const {
  std::vector<ItemStack> loot = AnimalEntity::GetLoot();
  if (_isSheared) std::erase_if(loot, [](const ItemStack& stack) { return stack.ItemId() == BlockSet::WOOL_ID; });
  return loot;
}

std::vector<ItemStack> Sheep::GetResources() const {
  if (IsLamb()) return {};
  // One to three pieces, as Random::Int leaves out its upper bound.
  return {ItemStack(BlockSet::WOOL_ID, static_cast<uint8_t>(Random::Int(1, 4)))};
}

void Sheep::Write(NbtCompound& record) const {
  AnimalEntity::Write(record);
  if (!IsLamb()) record.Add<int8_t>("Sheared", _isSheared);
}

void Sheep::Read(const NbtCompound& record) {
  AnimalEntity::Read(record);
  SetSheared(record.Number<int8_t>("Sheared", 0) == 1);
}
