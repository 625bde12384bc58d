/*
 * Builds one item for each id from the constant rows below and answers lookups by id, by name or
 * as a list. The first lookup makes the Table, whose constructor adds the block items first, then
 * the rows, then a few single items, while Add refuses an id that is already taken. The public
 * functions reach the items through GetTable. Find(int) puts checks on the range and on signs in
 * multiplayer in front of it; All and the search by name go through that check, whereas Get goes
 * straight to the table.
 */
#include "world/items/ItemSet.h"

#include <array>
#include <memory>

#include "core/log/SLogger.h"
#include "core/settings/Globals.h"
#include "engine/Errors.h"
#include "world/Block.h"
#include "world/blocks/BlockIds.h"
#include "world/items/ItemArmor.h"
#include "world/items/ItemBlock.h"
#include "world/items/ItemFood.h"
#include "world/items/ItemTool.h"
#include "world/items/Utensils.h"

using namespace BlockSet;

namespace {

// clang-format off
struct ToolRow { ItemRow item; ToolKind kind; const ToolMaterial& material; };
// A row holds its material by reference, so a constexpr table needs ToolMaterial objects with
// static storage. Diamond tools use the material called Emerald here, although the armor rows say
// Diamond. In the pairs of numbers, apart from the shears, the first follows the material and the
// second the kind: swords have 4, hoes 8.
constexpr ToolRow kTools[] = {
  {{WOOD_SWORD_ID,     "ItemSet_WOOD_SWORD",      {0, 4}},  ToolKind::Sword,   ToolMaterial::Wood},
  {{WOOD_SHOVEL_ID,    "ItemSet_WOOD_SHOVEL",     {0, 5}},  ToolKind::Shovel,  ToolMaterial::Wood},
  {{WOOD_PICK_ID,      "ItemSet_WOOD_PICKAXE",    {0, 6}},  ToolKind::Pickaxe, ToolMaterial::Wood},
  {{WOOD_AXE_ID,       "ItemSet_WOOD_AXE",        {0, 7}},  ToolKind::Axe,     ToolMaterial::Wood},
  {{WoodHoe,           "ItemSet_WOOD_HOE",        {0, 8}},  ToolKind::Hoe,     ToolMaterial::Wood},
  {{STONE_SWORD_ID,    "ItemSet_STONE_SWORD",     {1, 4}},  ToolKind::Sword,   ToolMaterial::Stone},
  {{STONE_SHOVEL_ID,   "ItemSet_STONE_SHOVEL",    {1, 5}},  ToolKind::Shovel,  ToolMaterial::Stone},
  {{STONE_PICK_ID,     "ItemSet_STONE_PICKAXE",   {1, 6}},  ToolKind::Pickaxe, ToolMaterial::Stone},
  {{STONE_AXE_ID,      "ItemSet_STONE_AXE",       {1, 7}},  ToolKind::Axe,     ToolMaterial::Stone},
  {{StoneHoe,          "ItemSet_STONE_HOE",       {1, 8}},  ToolKind::Hoe,     ToolMaterial::Stone},
  {{IRON_SWORD_ID,     "ItemSet_IRON_SWORD",      {2, 4}},  ToolKind::Sword,   ToolMaterial::Iron},
  {{IRON_SHOVEL_ID,    "ItemSet_IRON_SHOVEL",     {2, 5}},  ToolKind::Shovel,  ToolMaterial::Iron},
  {{IRON_PICK_ID,      "ItemSet_IRON_PICKAXE",    {2, 6}},  ToolKind::Pickaxe, ToolMaterial::Iron},
  {{IRON_AXE_ID,       "ItemSet_IRON_AXE",        {2, 7}},  ToolKind::Axe,     ToolMaterial::Iron},
  {{IronHoe,           "ItemSet_IRON_HOE",        {2, 8}},  ToolKind::Hoe,     ToolMaterial::Iron},
  {{DIAMOND_SWORD_ID,  "ItemSet_DIAMOND_SWORD",   {3, 4}},  ToolKind::Sword,   ToolMaterial::Emerald},
  {{DIAMOND_SHOVEL_ID, "ItemSet_DIAMOND_SHOVEL",  {3, 5}},  ToolKind::Shovel,  ToolMaterial::Emerald},
  {{DIAMOND_PICK_ID,   "ItemSet_DIAMOND_PICKAXE", {3, 6}},  ToolKind::Pickaxe, ToolMaterial::Emerald},
  {{DIAMOND_AXE_ID,    "ItemSet_DIAMOND_AXE",     {3, 7}},  ToolKind::Axe,     ToolMaterial::Emerald},
  {{DiamondHoe,        "ItemSet_DIAMOND_HOE",     {3, 8}},  ToolKind::Hoe,     ToolMaterial::Emerald},
  {{GOLD_SWORD_ID,     "ItemSet_GOLD_SWORD",      {4, 4}},  ToolKind::Sword,   ToolMaterial::Gold},
  {{GOLD_SHOVEL_ID,    "ItemSet_GOLD_SHOVEL",     {4, 5}},  ToolKind::Shovel,  ToolMaterial::Gold},
  {{GOLD_PICK_ID,      "ItemSet_GOLD_PICKAXE",    {4, 6}},  ToolKind::Pickaxe, ToolMaterial::Gold},
  {{GOLD_AXE_ID,       "ItemSet_GOLD_AXE",        {4, 7}},  ToolKind::Axe,     ToolMaterial::Gold},
  {{GoldHoe,           "ItemSet_GOLD_HOE",        {4, 8}},  ToolKind::Hoe,     ToolMaterial::Gold},
  {{SHEARS_ID,         "ItemSet_SHEARS",          {13, 5}}, ToolKind::Shears,  ToolMaterial::Custom},
};

struct ArmorRow { ItemRow item; ArmorPiece armor; };
// The pairs follow the same scheme as the tools': the first number goes with the material, the
// second with the piece, from 0 for helmets to 3 for boots. A new material therefore needs four
// rows that share their first number.
constexpr ArmorRow kArmor[] = {
  {{LeatherHelmet,     "ItemSet_LEATHER_HELMET", {0, 0}}, {ArmorType::Helmet,     ArmorMaterial::Leather}},
  {{LeatherChestPlate, "ItemSet_LEATHER_CHEST",  {0, 1}}, {ArmorType::ChestPlate, ArmorMaterial::Leather}},
  {{LeatherLeggins,    "ItemSet_LEATHER_LEGS",   {0, 2}}, {ArmorType::Leggins,    ArmorMaterial::Leather}},
  {{LeatherBoots,      "ItemSet_LEATHER_BOOTS",  {0, 3}}, {ArmorType::Boots,      ArmorMaterial::Leather}},
  {{GoldHelmet,        "ItemSet_GOLD_HELMET",    {4, 0}}, {ArmorType::Helmet,     ArmorMaterial::Gold}},
  {{GoldChestPlate,    "ItemSet_GOLD_CHEST",     {4, 1}}, {ArmorType::ChestPlate, ArmorMaterial::Gold}},
  {{GoldLeggins,       "ItemSet_GOLD_LEGS",      {4, 2}}, {ArmorType::Leggins,    ArmorMaterial::Gold}},
  {{GoldBoots,         "ItemSet_GOLD_BOOTS",     {4, 3}}, {ArmorType::Boots,      ArmorMaterial::Gold}},
  {{IronHelmet,        "ItemSet_IRON_HELMET",    {2, 0}}, {ArmorType::Helmet,     ArmorMaterial::Iron}},
  {{IronChestPlate,    "ItemSet_IRON_CHEST",     {2, 1}}, {ArmorType::ChestPlate, ArmorMaterial::Iron}},
  {{IronLeggins,       "ItemSet_IRON_LEGS",      {2, 2}}, {ArmorType::Leggins,    ArmorMaterial::Iron}},
  {{IronBoots,         "ItemSet_IRON_BOOTS",     {2, 3}}, {ArmorType::Boots,      ArmorMaterial::Iron}},
  {{DiamondHelmet,     "ItemSet_DIAMOND_HELMET", {3, 0}}, {ArmorType::Helmet,     ArmorMaterial::Diamond}},
  {{DiamondChestPlate, "ItemSet_DIAMOND_CHEST",  {3, 1}}, {ArmorType::ChestPlate, ArmorMaterial::Diamond}},
  {{DiamondLeggins,    "ItemSet_DIAMOND_LEGS",   {3, 2}}, {ArmorType::Leggins,    ArmorMaterial::Diamond}},
  {{DiamondBoots,      "ItemSet_DIAMOND_BOOTS",  {3, 3}}, {ArmorType::Boots,      ArmorMaterial::Diamond}},
};

// A row that leaves plantedBlock out gets 0, which ItemFood takes as nothing to plant; its
// GetBlockId then answers the item's own id.
struct FoodRow { ItemRow item; Food food; uint8_t plantedBlock = 0; };
// The saturation column is a factor, not the amount gained: ItemFood::OnEaten multiplies it by the
// food points and by 2. Rotten flesh, {4, 0.1f, Potion::Hunger, 30, 0.8f}, adds 4 food points and
// up to 4 * 0.1 * 2 = 0.8 saturation, and with a chance of 0.8 brings hunger for 30 * 20 = 600
// ticks.
constexpr FoodRow kFood[] = {
  // food points, saturation, perhaps an effect with its seconds and its chance; perhaps the block that grows from it
  {{Apple,              "ItemSet_Apple",           {10, 0}}, {4, 2.4f}},
  {{GoldenApple,        "ItemSet_GoldenApple",     {11, 0}}, {4, 9.6f}},
  {{RawRabbit,          "ItemSet_RAW_RABBIT",      {6, 10}}, {2, 1.8f}},
  {{CookedRabbit,       "ItemSet_COOKED_RABBIT",   {6, 11}}, {5, 6}},
  {{Fish,               "ItemSet_RAW_FISH",        {8, 10}}, {2, 0.4f}},
  {{CookedFish,         "ItemSet_COOKED_FISH",     {8, 9}},  {5, 6}},
  {{ClownFish,          "ItemSet_ClownFish",       {9, 5}},  {1, 0.2f}},
  {{CookedClownFish,    "ItemSet_CookedClownFish", {10, 5}}, {3, 0.6f}},
  {{GoldenCarrot,       "ItemSet_GOLDEN_CARROT",   {9, 12}}, {6, 14.4f}},
  {{RAW_BEEF_ID,        "ItemSet_RAW_BEEF",        {9, 6}},  {3, 0.3f}},
  {{RAW_PORKCHOP_ID,    "ItemSet_RAW_PORKCHOP",    {7, 5}},  {3, 0.3f}},
  {{ROTTEN_FLESH_ID,    "ItemSet_ROTTEN_FLESH_ID", {11, 5}}, {4, 0.1f, Potion::Hunger, 30, 0.8f}},
  {{STEAK_ID,           "ItemSet_STEAK",           {10, 6}}, {8, 0.8f}},
  {{COOKED_PORKCHOP_ID, "ItemSet_COOKED_PORKCHOP", {8, 5}},  {8, 0.8f}},
  {{Bread,              "ItemSet_BREAD",           {9, 2}},  {5, 0.6f}},
  {{RawChicken,         "ItemSet_RAW_CHICKEN",     {9, 7}},  {2, 0.3f, Potion::Hunger, 30, 0.3f}},
  {{CookedChicken,      "ItemSet_COOKED_CHICKEN",  {10, 7}}, {6, 0.6f}},
  {{RawMutton,          "ItemSet_RawMutton",       {7, 12}}, {2, 1.2f}},
  {{CookedMutton,       "ItemSet_CookedMutton",    {6, 12}}, {6, 9.6f}},
  {{Beetroot,           "ItemSet_Beetroot",        {9, 13}}, {1, 1.2f}},
  {{BeetrootSoup,       "ItemSet_BeetrootSoup",    {8, 13}}, {6, 7.2f}},
  {{RabbitStew,         "ItemSet_RabbitStew",      {7, 13}}, {10, 12}},
  {{Cookie,             "ItemSet_Cookie",          {12, 5}}, {2, 0.4f}},
  {{PumpkinPie,         "ItemSet_PumpkinPie",      {7, 11}}, {8, 4.8f}},
  {{Carrot,             "ItemSet_Carrot",          {6, 6}},  {4, 0.6f}, CARROT_BLOCK_ID},
  {{Potato,             "ItemSet_Potato",          {6, 7}},  {1, 0.3f}, POTATO_BLOCK_ID},
  {{CookedPotato,       "ItemSet_CookedPotato",    {7, 7}},  {6, 0.6f}},
  {{PoisonousPotato,    "ItemSet_PoisonousPotato", {8, 7}},  {2, 0.3f, Potion::Poison, 5, 0.6f}},
  {{SpiderEye,          "ItemSet_SpiderEye",       {13, 7}}, {2, 0.8f, Potion::Poison, 5, 1}},
};

// Nothing happens when these are used.
constexpr ItemRow kMaterials[] = {
  {Gunpowder,        "ItemSet_GUNPOWDER",       {8, 2}},
  {FlintAndSteel,    "ItemSet_FLINT_AND_STEEL", {5, 0}},
  {Flint,            "ItemSet_FLINT",           {6, 0}},
  {STICK_ID,         "ItemSet_STICK",           {5, 3}},
  {IRON_INGOT_ID,    "ItemSet_IRON_INGOT",      {7, 1}},
  {GOLD_INGOT_ID,    "ItemSet_GOLD_INGOT",      {7, 2}},
  {DIAMOND_INGOT_ID, "ItemSet_DIAMOND_INGOT",   {7, 3}},
  {Coal,             "ItemSet_COAL",            {7, 0}},
  {CocoaBeans,       "ItemSet_CocoaBeans",      {14, 7}},
  {Sugar,            "ItemSet_Sugar",           {13, 0}},
  {Leather,          "ItemSet_LEATHER",         {7, 6}},
  {RabbitHide,       "ItemSet_RABBIT_HIDE",     {6, 9}},
  {RabbitFoot,       "ItemSet_RABBIT_FOOT",     {6, 8}},
  {GlowstoneDust,    "ItemSet_GLOWSTONE_DUST",  {12, 13}},
  {BlazeRodId,       "ItemSet_BLAZE_ROD",       {12, 6}},
  {NetherWartId,     "ItemSet_NETHER_WART",     {10, 12}},
  {GhastTear,        "ItemSet_GHAST_TEAR",      {8, 12}},
  {MagmaCream,       "ItemSet_MAGMA_CREAM",     {11, 12}},
  {Slimeball,        "ItemSet_SLIMEBALL",       {12, 12}},
  {Wheat,            "ItemSet_WHEAT",           {9, 1}},
  {BoneItem,         "ItemSet_Bone",            {8, 11}},
  {Feather,          "ItemSet_FEATHER",         {8, 1}},
  {Silk,             "ItemSet_Silk",            {8, 0}},
  {Bowl,             "ItemSet_Bowl",            {7, 4}},
  {BowId,            "ItemSet_BOW",             {5, 9}},
  {ArrowId,          "ItemSet_ARROW",           {5, 10}},
  {BucketWater,      "ItemSet_BUCKET_WATER",    {11, 4}, 1},
  {BucketLava,       "ItemSet_BUCKET_LAVA",     {12, 4}, 1},
};

struct PlacerRow { ItemRow item; uint8_t block; };
// The two ids in a row have different jobs: the table files the item under the first, while
// GetBlockId and placing use the second. A stack of seeds thus holds the id Seeds, but what
// appears in the world is CROPS_BLOCK_ID.
constexpr PlacerRow kPlacers[] = {
  {{WoodDoorItem,  "ItemSet_WOOD_DOOR",     {11, 2},  1, true},   CLOSED_WOOD_DOOR_ID},
  {{IronDoorItem,  "ItemSet_IRON_DOOR",     {12, 2},  1, true},   CLOSED_IRON_DOOR_ID},
  {{CellDoorItem,  "ItemSet_CELL_DOOR",     {9, 11},  1, true},   CellDoorId},
  {{BedItem,       "ItemSet_BED",           {13, 2},  1, true},   BED_ID},
  {{FenceItem,     "ItemSet_FENCE",         {13, 11}, 64, true},  FenceId},
  {{FenceGateItem, "ItemSet_FENCE_GATE",    {13, 12}, 64, true},  FenceGateId},
  {{Seeds,         "ItemSet_SEEDS",         {9, 0},   64, false}, CROPS_BLOCK_ID},
  {{PumpkinSeeds,  "ItemSet_PUMPKIN_SEEDS", {13, 3},  64, false}, PumpkinStem},
  {{MelonSeeds,    "ItemSet_MELON_SEEDS",   {14, 3},  64, false}, MelonStem},
};
// clang-format on

class Table {
 public:
  // Blocks and other items share one range of 256 ids, so the order of the steps matters. An item
  // that replaces the plain one of a block has to be added before the loop over the blocks, as the
  // slab is. What comes after the loop must use ids that are still free, or Add throws and no
  // table is made.
  Table() {
    Add(std::make_unique<ItemSlab>(BlockSet::Get(SLAB_ID)));
    for (const Block* block : BlockSet::All()) {
      // Blocks that answer true to DontAddToPalette get no item from this loop, and an id that
      // already has one, such as the slab's, is passed over. Find is the member of Table here.
      // ItemSet::Find would call GetTable again while its static is still being initialised, which
      // the language does not allow.
      if (!block->DontAddToPalette() && !Find(block->Id())) Add(std::make_unique<ItemBlock>(*block));
    }
    // Unlike the loop above, these do not ask Find first. An id that stands in two rows, or in a
    // row and among the block items, is a mistake in the data and ends in the exception from Add.
    for (const ToolRow& row : kTools) Add(std::make_unique<ItemTool>(row.item, row.kind, row.material));
    for (const ArmorRow& row : kArmor) Add(std::make_unique<ItemArmor>(row.item, row.armor));
    for (const FoodRow& row : kFood) Add(std::make_unique<ItemFood>(row.item, row.food, row.plantedBlock));
    for (const ItemRow& row : kMaterials) Add(std::make_unique<Item>(row));
    // This uses the other constructor of ItemBlock, which takes the item's id from the row and
    // keeps the placed block apart from it.
    for (const PlacerRow& row : kPlacers) Add(std::make_unique<ItemBlock>(row.item, row.block));

    // The sign is put in whatever the mode. ItemSet::Find hides it in multiplayer at the time of
    // the call, so the table need not change when the mode does.
    Add(std::make_unique<ItemSign>(ItemRow{SignItemId, "ItemSet_Sign", {0, 9}, 16, true}));
    Add(std::make_unique<ItemBucket>(ItemRow{BucketEmpty, "ItemSet_BUCKET_EMPTY", {10, 4}, 1}));
    Add(std::make_unique<ItemBucketMilk>(ItemRow{BucketMilk, "ItemSet_BUCKET_MILK", {13, 4}, 1}));
    Add(std::make_unique<ItemSaddle>(ItemRow{Saddle, "ItemSet_Saddle", {8, 6}, 1}));
    Add(std::make_unique<ItemThrown>(ItemRow{Egg, "ItemSet_EGG", {9, 9}, 16}));
    Add(std::make_unique<ItemThrown>(ItemRow{MobSpawnerId, "Mob_Spawner", {0, 15}}));
  }

  // Gives null for a free slot. The type of the parameter keeps the index inside the array, so a
  // caller with a wider number has to check it before narrowing: 256 would turn into 0 and find
  // another item.
  const Item* Find(uint8_t id) const { return _items[id].get(); }

 private:
  // Takes the item over and files it under its own Id. The test comes before the move, so a second
  // item with the same id never replaces the first. The exception leaves the constructor of Table,
  // and the static in GetTable then stays unset, so the next lookup tries to build the table
  // again.
  void Add(std::unique_ptr<const Item> item) {
    std::unique_ptr<const Item>& slot = _items[item->Id()];
    if (slot) throw InvalidOperationError("There is already such item id in the set.");
    slot = std::move(item);
  }

  // Indexed by item id, with null where there is no item. The table owns the items, and the
  // pointers handed out elsewhere only borrow them.
  std::array<std::unique_ptr<const Item>, 256> _items;
};

// Never ends, as the table of blocks.
const Table& GetTable() {
  // The object is never deleted, so pointers to items stay valid even while other statics are
  // destroyed at exit. Initialisation of a local static happens once, at the first call.
  static const Table& table = *new Table;
  return table;
}

}  // namespace

// Takes an int so that numbers outside the ids, such as -1 or 256, can be turned down before the
// cast would wrap them. The multiplayer flag is read at each call, so the answer for SignItemId
// can differ from one call to the next.
const Item* ItemSet::Find(int id) {
  bool isKnown = id >= 0 && id <= 255 && !(id == SignItemId && Globals::IsMultiplayerMode);
  return isKnown ? GetTable().Find(static_cast<uint8_t>(id)) : nullptr;
}

// Compares the whole key, with upper and lower case told apart, and goes by rising id, so the
// lowest id wins if two items share a name. Each call builds the full list first, which makes it
// dearer than a lookup by id. In multiplayer the sign's key counts as unknown and is logged.
const Item* ItemSet::Find(std::string_view name) {
  for (const Item* item : All()) {
    if (item->Name() == name) return item;
  }
  SLogger::LogWarning("Unknown tool name: " + std::string(name));
  return nullptr;
}

// The id must have an item, since the pointer is dereferenced without a test. The multiplayer
// check is not applied either: Get(SignItemId) gives the sign in a room, where Find gives null.
const Item& ItemSet::Get(uint8_t id) {
  return *GetTable().Find(id);
}

// The list is made anew for the caller, but the items in it still belong to the table. As it asks
// Find, it leaves the sign out in multiplayer.
std::vector<const Item*> ItemSet::All() {
  std::vector<const Item*> items;
  // The counter is an int because a uint8_t could not pass 255, and the loop would not end.
  for (int id = 0; id <= 255; ++id) {
    if (const Item* item = Find(id)) items.push_back(item);
  }
  return items;
}
