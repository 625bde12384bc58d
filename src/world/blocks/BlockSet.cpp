/*
 * Turns one list of rows into the two forms in which the program asks about a block id. At compile
 * time the rows become a flat array of flags that needs no block objects. At the first lookup they
 * become a table of Block objects, indexed by the same id. The stub for space that is not loaded
 * has no row, so it is put into both forms by hand, after the rows. Nothing is changed once it is
 * made, so readers share it without a lock.
 */
#include "world/blocks/BlockSet.h"

#include <array>
#include <memory>
#include <string>
#include <vector>

#include "engine/Errors.h"
#include "world/blocks/BedBlock.h"
#include "world/blocks/Doors.h"
#include "world/blocks/Fences.h"
#include "world/blocks/LowBlocks.h"
#include "world/blocks/Plants.h"
#include "world/blocks/SignBlocks.h"
#include "world/blocks/TableBlock.h"
#include "world/blocks/WaterBlock.h"
#include "world/blocks/WorkingBlocks.h"

namespace BlockSet {

namespace {

using Of = BlockMaterial;

// A block is a solid cube that drops itself, unless its row says otherwise: the kind that it is, what it drops (item,
// fewest, most), the light it sheds. Tiles are (column,row) of the atlas, in the order of Block::SetFaces, of
// DirectionalBlock, or of the kind itself.
// clang-format off
constexpr auto kRows = std::to_array<BlockRow>({
  //  id                     name                             material    hardness, resistance, tiles
  // Ground
  Row(DIRT_WITH_GRASS_ID,    "BlockSet_DIRT_WITH_GRASS",      Of::Ground,       0.6,     3, {{3,0}, {0,0}, {2,0}})
      .As<DirtWithGrassBlock>().Drops(DIRT_ID),
  Row(SAND_ID,               "BlockSet_SAND",                 Of::Sand,         0.5,   2.5, {{2,1}}),
  Row(GRAVEL_ID,             "BlockSet_GRAVEL",               Of::Sand,         0.6,     3, {{3,1}}),
  Row(FARMLAND_ID,           "BlockSet_FARMLAND",             Of::Ground,       0.6,     3, {{2,0}, {7,5}, {2,0}})
      .As<FarmlandBlock>().Drops(DIRT_ID).Ticks(),
  Row(CLAY_ORE_ID,           "BlockSet_CLAY",                 Of::Clay,         0.6,     3, {{8,4}})
      .Drops(CLAY_ORE_ID, 4),
  Row(DIRT_ID,               "BlockSet_DIRT",                 Of::Ground,       0.5,   2.5, {{2,0}}),
  Row(SnowId,                "BlockSet_SNOW",                 Of::Snow,         0.2,     1, {{2,4}})
      .As<SnowPlateBlock>(),
  Row(SnowBlockId,           "BlockSet_SNOW_BLOCK",           Of::CraftedSnow,  0.2,     1, {{2,4}})
      .Drops(SnowBlockId, 4),
  Row(ICE_ID,                "BlockSet_ICE",                  Of::Ice,          0.2,     1, {{3,4}}).Drops(0, 0),
  Row(SOUL_SAND_ID,          "BlockSet_SOULDSAND",            Of::Sand,         0.5,   2.5, {{8,6}}),
  Row(Bale,                  "BlockSet_BALE",                 Of::Ground,       0.1,   0.5, {{10,2}, {9,2}}),
  Row(Asphalt,               "BlockSet_Asphalt",              Of::Ground,         2,    30, {{15,11}}),
  Row(DirtRoad,              "BlockSet_DirtRoad",             Of::Ground,         1,    15, {{14,11}}),

  // Stone
  Row(STONE_ID,              "BlockSet_STONE",                Of::Rock,         1.5,    30, {{1,0}}).Drops(COBBLE_ID),
  Row(COBBLE_ID,             "BlockSet_COBBLESTONE",          Of::Rock,           2,    30, {{0,1}}),
  Row(BEDROCK_ID,            "BlockSet_BEDROCK",              Of::Rock,          -1, 1.8e7, {{1,1}}).NoItem(),
  Row(LAPIS_LAZULI_BLOCK_ID, "BlockSet_LAPISBLOCK",           Of::Rock,           3,    15, {{0,9}}),
  Row(SAND_STONE_ID,         "BlockSet_SANDSTONE",            Of::Rock,         0.8,     4, {{0,12}, {0,11}, {0,13}}),
  Row(BRICK_BLOCK_ID,        "BlockSet_BRICKS",               Of::Rock,           2,    30, {{7,0}}),
  Row(OBSIDIAN_ID,           "BlockSet_OBSIDIAN",             Of::Rock,          50,  6000, {{5,2}}),
  Row(NETHER_BRICK_ID,       "BlockSet_NETHER_BRICK",         Of::Rock,           2,    30, {{0,14}}),
  Row(MOSS_STONE_ID,         "BlockSet_MOSSSTONE",            Of::Rock,           2,    30, {{4,2}}),
  Row(NETHERRACK_ID,         "BlockSet_NETHERRACK",           Of::Rock,         0.4,     2, {{7,6}}),
  Row(STONE_BRICK_ID,        "BlockSet_STONE_BRICK",          Of::Rock,         1.5,    30, {{6,3}}),
  Row(BLACK_ROCK_ID,         "BlockSet_BLACK_ROCK",           Of::Rock,           2,    10, {{1,7}}).Drops(COBBLE_ID),
  Row(PAVING_STONE_ID,       "BlockSet_PAVING_STONE",         Of::Rock,           2,    10, {{2,7}}).Drops(COBBLE_ID),
  Row(WOOL_RED_ID,           "BlockSet_WOOL_RED",             Of::Rock,           2,    10, {{1,8}}).Drops(COBBLE_ID),
  Row(INLAID_BRICK_ID,       "BlockSet_INLAID_BRICK",         Of::Rock,           2,    10, {{2,8}}).Drops(COBBLE_ID),
  Row(WALLPAPER_ID,          "BlockSet_WALLPAPER",            Of::Rock,           2,    10, {{1,9}})
      .Drops(COBBLE_ID).NoItem(),
  Row(TILE_ID,               "BlockSet_TILE",                 Of::Rock,           2,    10, {{2,9}}).Drops(COBBLE_ID),
  Row(WOOL_BROWN_ID,         "BlockSet_WOOL_BROWN",           Of::Rock,           2,    10, {{1,10}}).Drops(COBBLE_ID),
  Row(WOOL_YELLOW_ID,        "BlockSet_WOOL_YELLOW",          Of::Rock,           2,    10, {{2,10}}).Drops(COBBLE_ID),
  Row(INLAID_MARBLE_ID,      "BlockSet_INLAID_MARBLE",        Of::Rock,           2,    10, {{1,12}, {1,11}})
      .Drops(COBBLE_ID),
  Row(MARBLE_ID,             "BlockSet_MARBLE",               Of::Rock,           2,    10, {{2,11}}).Drops(COBBLE_ID),
  Row(MOSSY_BRICK_ID,        "BlockSet_MOSSY_BRICK",          Of::Rock,           2,    10, {{2,12}}).Drops(COBBLE_ID),
  Row(PAVING_SANDSTONE_ID,   "BlockSet_PAVING_SANDSTONE",     Of::Rock,           2,    10, {{1,13}}).Drops(COBBLE_ID),
  Row(DALLE_RED_ID,          "BlockSet_DALLE_RED",            Of::Rock,           2,    10, {{2,13}}).Drops(COBBLE_ID),
  Row(STONEWORK_ID,          "BlockSet_STONEWORK",            Of::Rock,           2,    10, {{1,14}}).Drops(COBBLE_ID),
  Row(CHISELED_SANDSTONE_ID, "BlockSet_CHISELED_SANDSTONE",   Of::Rock,         0.8,     4, {{5,14}}),
  Row(MOSS_STONE2_ID,        "BlockSet_MOSSSTONE2",           Of::Rock,           2,    30, {{4,2}}).NoItem(),
  Row(STONE_BRICK_MOSSY_ID,  "BlockSet_STONEBRICKMOSSY",      Of::Rock,         1.5,    30, {{4,6}}),
  Row(DarkBricks,            "BlockSet_DarkBricks",           Of::Rock,           2,    30, {{7,14}}).Drops(COBBLE_ID),
  Row(Tabling,               "BlockSet_Tabling",              Of::Rock,           2,    30, {{8,14}}).Drops(COBBLE_ID),
  Row(BigStoneBricks,        "BlockSet_BigStoneBricks",       Of::Rock,           2,    30, {{9,14}}).Drops(COBBLE_ID),
  Row(BigBricks,             "BlockSet_BigBricks",            Of::Rock,           2,    30, {{10,14}}).Drops(COBBLE_ID),
  Row(ExtrudedBricks,        "BlockSet_ExtrudedBricks",       Of::Rock,           2,    30, {{11,14}}).Drops(COBBLE_ID),
  Row(LightGrayBricks,       "BlockSet_LightGrayBricks",      Of::Rock,           2,    30, {{12,14}}).Drops(COBBLE_ID),
  Row(SteelPlate,            "BlockSet_SteelPlate",           Of::Rock,           2,    30, {{7,13}}).Drops(COBBLE_ID),
  Row(MetalContainer,        "BlockSet_MetalContainer",       Of::Rock,           2,    30, {{8,13}}).Drops(COBBLE_ID),
  Row(BronzePlate,           "BlockSet_BronzePlate",          Of::Rock,           2,    30, {{9,13}}).Drops(COBBLE_ID),
  Row(ReliefStone,           "BlockSet_ReliefStone",          Of::Rock,           2,    30, {{10,13}}).Drops(COBBLE_ID),
  Row(Onyx,                  "BlockSet_Onyx",                 Of::Rock,           2,    30, {{11,13}}).Drops(COBBLE_ID),
  Row(DecoratedStone,        "BlockSet_DecoratedStone",       Of::Rock,           2,    30, {{12,13}}).Drops(COBBLE_ID),
  Row(StonePlate,            "BlockSet_StonePlate",           Of::Rock,           2,    30, {{13,13}}).Drops(COBBLE_ID),
  Row(MalachiteBlock,        "BlockSet_MalachiteBlock",       Of::Rock,           2,    30, {{12,11}}).Drops(COBBLE_ID),
  Row(StoneTile,             "BlockSet_StoneTile",            Of::Rock,           2,    30, {{9,3}}).Drops(COBBLE_ID),
  Row(BlackBricks,           "BlockSet_BlackBricks",          Of::Rock,           2,    30, {{10,3}}).Drops(COBBLE_ID),

  // Ores and what is made of them
  Row(GOLD_ORE_ID,           "BlockSet_GOLD",                 Of::Rock,           3,    15, {{0,2}}).Ore(),
  Row(IRON_ORE_ID,           "BlockSet_IRON",                 Of::Rock,           3,    15, {{1,2}}).Ore(),
  Row(COAL_ORE_ID,           "BlockSet_COAL",                 Of::Rock,           3,    15, {{2,2}}).Drops(Coal).Ore(),
  Row(LAPIS_LAZULI_ORE_ID,   "BlockSet_LAPISORE",             Of::Rock,           3,    15, {{0,10}})
      .Drops(LAPIS_LAZULI_ORE_ID, 4, 8).Ore(),
  Row(DIAMOND_ORE_ID,        "BlockSet_DIAMOND_ORE",          Of::Rock,           3,    15, {{2,3}})
      .Drops(DIAMOND_INGOT_ID).Ore(),
  Row(GOLD_BLOCK_ID,         "BlockSet_BLOCK_OF_GOLD",        Of::Iron,           3,    30, {{7,1}}),
  Row(IRON_BLOCK_ID,         "BlockSet_BLOCK_OF_IRON",        Of::Iron,           5,    30, {{6,1}}),
  Row(DIAMOND_BLOCK_ID,      "BlockSet_BLOCK_OF_DIAMOND",     Of::Iron,           5,    30, {{8,1}}),
  Row(REDSTONE_ORE_ID,       "BlockSet_REDSTONE_ORE",         Of::Rock,           3,    15, {{3,3}})
      .Drops(REDSTONE_ORE_ID, 4, 5),
  Row(GLOW_STONE_ID,         "BlockSet_GLOW_STONE",           Of::Ground,       0.3,   1.5, {{9,6}})
      .Drops(GLOW_STONE_ID, 2, 4).Shines(15),
  Row(EMERALD_ID,            "BlockSet_EMERALD",              Of::Iron,           5,    30, {{9,1}}),

  // Wood, glass, cloth and the like
  Row(WOODEN_PLANKS_ID,      "BlockSet_WOODEN_PLANKS",        Of::Wood,           2,    15, {{4,0}}),
  Row(WOOL_ID,               "BlockSet_WOOL",                 Of::Wood,         0.8,     4, {{0,4}}),
  Row(BOOKSHELF_ID,          "BlockSet_BOOKSHELF",            Of::Wood,         1.5,   7.5, {{3,2}})
      .Drops(BOOKSHELF_ID, 3),
  Row(WOOD_ID,               "BlockSet_WOOD",                 Of::Wood,           2,    10, {{4,1}, {5,1}}),
  Row(SPONGE_ID,             "BlockSet_SPONGE",               Of::Sponge,       0.6,     3, {{0,3}}),
  Row(GLASS_ID,              "BlockSet_GLASS",                Of::Glass,        0.3,   1.5, {{1,3}}).Drops(0, 0),
  Row(NOTE_BLOCK_ID,         "BlockSet_NOTEBLOCK",            Of::Wood,         0.8,     4, {{10,4}}),
  Row(JUKEBOX_ID,            "BlockSet_JUKEBOX",              Of::Wood,           2,    30, {{10,4}, {11,4}, {10,4}}),
  Row(WOOD_PLANK_PINE_ID,    "BlockSet_WOODEN_PLANKS_PINE",   Of::Wood,           2,    15, {{6,12}}),
  Row(WOOD_PLANK_JUNGLE_ID,  "BlockSet_WOODEN_PLANKS_JUNGLE", Of::Wood,           2,    15, {{7,12}}),

  // Plants
  Row(CACTUS_ID,             "BlockSet_CACTUS",               Of::Cactus,       0.4,     2, {{6,4}, {5,4}, {7,4}}),
  Row(MELON_ID,              "BlockSet_MELON",                Of::Pumpkin,        1,     5, {{8,8}, {9,8}})
      .Drops(MELON_ID, 3, 7),
  Row(LEAVES_ID,             "BlockSet_LEAVES",               Of::Leaves,       0.2,     1, {{5,3}})
      .As<LeavesBlock>().Drops(Apple),
  Row(CROPS_BLOCK_ID,        "BlockSet_CROPS",                Of::Plants,      0.01,  0.05, {{8,5}})
      .As<CropsBlock>().Ticks().NoItem(),
  Row(CARROT_BLOCK_ID,       "BlockSet_CARROT",               Of::Plants,      0.01,  0.05, {{8,5}})
      .As<RootCropsBlock>().Ticks().NoItem(),
  Row(POTATO_BLOCK_ID,       "BlockSet_POTATO",               Of::Plants,      0.01,  0.05, {{8,5}})
      .As<RootCropsBlock>().Ticks().NoItem(),
  Row(PUMPKIN_ID,            "BlockSet_PUMPKIN",              Of::Pumpkin,        1,     5, {{7,7}, {6,7}, {6,6}})
      .As<DirectionalBlock>(),
  Row(PumpkinLantern,        "BlockSet_LANTERN_PUMPKIN",      Of::Pumpkin,        1,     5, {{8,7}, {6,7}, {6,6}})
      .As<DirectionalBlock>().Shines(15),
  Row(PumpkinStem,           "BlockSet_PUMPKIN_STEM",         Of::Plants,         1,     5, {{8,5}})
      .As<StemBlock>().Ticks().NoItem(),
  Row(MelonStem,             "BlockSet_MELON_STEM",           Of::Plants,         1,     5, {{8,5}})
      .As<StemBlock>().Ticks().NoItem(),
  Row(LEAVES_JUNGLE_ID,      "BlockSet_JUNGLE_LEAVES",        Of::Leaves,         0,     0, {{5,12}})
      .As<LeavesBlock>().Drops(0),
  Row(FLOWER_ID,             "BlockSet_FLOWER",               Of::Plants,       0.1,   0.5, {{13,0}}).As<FlowerBlock>(),
  Row(GRASS_ID,              "BlockSet_GRASS",                Of::Grass,        0.1,   0.5, {{10,11}}).As<GrassBlock>(),

  // Fluids
  Row(WATER_ID,              "BlockSet_WATER",                Of::Water,        100,   500, {{15,12}})
      .As<WaterBlock>().Drops(0, 0),
  Row(STILL_WATER_ID,        "BlockSet_STILL_WATER",          Of::Water,        100,   500, {{15,12}})
      .As<WaterBlock>().Drops(0, 0).NoItem(),
  Row(LAVA_ID,               "BlockSet_LAVA",                 Of::Lava,           0,     0, {{15,15}})
      .Drops(0, 0).Shines(15),
  Row(STILL_LAVA_ID,         "BlockSet_STILL_LAVA",           Of::Lava,         100,   500, {{15,15}})
      .Drops(0, 0).Shines(15).NoItem(),

  // With slots, windows or sparks
  Row(TNT_ID,                "BlockSet_TNT",                  Of::Tnt,         0.01,  0.05, {{8,0}, {9,0}, {10,0}})
      .As<TntBlock>(),
  Row(DISPENSER_ID,          "BlockSet_DISPENSER",            Of::Rock,         3.5,  17.5, {{14,2}, {13,2}, {14,3}})
      .As<DirectionalBlock>(),
  Row(CHEST_ID,              "BlockSet_CHEST",                Of::Wood,         2.5,  12.5, {{11,1}, {10,1}, {8,2}})
      .As<ChestBlock>().TileEntity(),
  Row(WORK_BENCH_ID,         "BlockSet_WORKBENCH",            Of::Wood,         2.5,  12.5, {{11,3}, {12,3}, {11,3},
      {12,3}, {11,2}, {11,2}}).As<WorkbenchBlock>(),
  Row(FURNACE_ID,            "BlockSet_FURNACE",              Of::Rock,         3.5,  17.5, {{12,2}, {13,2}, {14,3}})
      .As<FurnaceBlock>().TileEntity(),
  Row(FURNACE_ACTIVE_ID,     "BlockSet_FURNACE_ACTIVE",       Of::Rock,         3.5,  17.5, {{13,3}, {13,2}, {14,3}})
      .As<FurnaceBlock>().Drops(FURNACE_ID).Shines(13).Sparks().TileEntity().NoItem(),
  Row(TORCH_ID,              "BlockSet_TORCH",                Of::Torch,       0.01,  0.05, {{8,11}})
      .As<TorchBlock>().Shines(14).Sparks(),
  Row(WallSignId,            "ItemSet_Sign",                  Of::Wood,           1,     5, {{4,0}})
      .As<WallSignBlock>().Drops(SignItemId).TileEntity().NoItem(),
  Row(StandingSignId,        "ItemSet_Sign",                  Of::Wood,           1,     5, {{4,0}})
      .As<StandingSignBlock>().Drops(SignItemId).TileEntity().NoItem(),

  // Doors and furniture
  Row(CLOSED_WOOD_DOOR_ID,   "BlockSet_WOODEN_DOOR",          Of::WoodDoor,       3,    15, {{1,5}, {1,6}})
      .As<DoorBlock>().Drops(WoodDoorItem).NoItem(),
  Row(OPENED_WOOD_DOOR_ID,   "BlockSet_WOODEN_DOOR_OPEN",     Of::WoodDoor,       3,    15, {{1,5}, {1,6}})
      .As<DoorBlock>().Drops(WoodDoorItem).NoItem(),
  Row(CLOSED_IRON_DOOR_ID,   "BlockSet_IRON_DOOR",            Of::IronDoor,       5,    25, {{2,5}, {2,6}})
      .As<DoorBlock>().Drops(IronDoorItem).NoItem(),
  Row(OPENED_IRON_DOOR_ID,   "BlockSet_IRON_DOOR_OPEN",       Of::IronDoor,       5,    25, {{2,5}, {2,6}})
      .As<DoorBlock>().Drops(IronDoorItem).NoItem(),
  Row(CellDoorId,            "BlockSet_CELL_DOOR",            Of::IronDoor,       4,    20, {{5,10}, {5,11}})
      .As<DoorBlock>().Drops(CellDoorItem).NoItem(),
  Row(WoodenTrapDoorId,      "BlockSet_WOODEN_TRAP_DOOR",     Of::WoodDoor,       3,    15, {{4,11}})
      .As<TrapDoorBlock>(),
  Row(IronTrapDoorId,        "BlockSet_IRON_TRAP_DOOR",       Of::IronDoor,       5,    25, {{4,10}})
      .As<TrapDoorBlock>(),
  Row(BED_ID,                "BlockSet_BED",                  Of::Bed,          0.2,     1, {{5,9}, {6,9}, {6,8},
      {8,9}, {7,9}, {7,8}, {6,12}}).As<BedBlock>().Drops(BedItem).NoItem(),
  Row(LADDER_ID,             "BlockSet_LADDER",               Of::Ladder,       0.4,     2, {{3,5}}).As<LadderBlock>(),
  Row(DOUBLE_SLAB_ID,        "BlockSet_DOUBLE_SLAB",          Of::Rock,           2,    30, {{5,0}, {6,0}})
      .As<SlabBlock>().Drops(SLAB_ID, 2).NoItem(),
  Row(SLAB_ID,               "BlockSet_SLAB",                 Of::Rock,           2,    30, {{6,0}, {6,0}})
      .As<SlabBlock>(),
  Row(FenceId,               "BlockSet_FENCE",                Of::Fence,          2,    10, {{4,0}})
      .As<FenceBlock>().Drops(FenceItem).NoItem(),
  Row(FenceGateId,           "BlockSet_FENCE_GATE",           Of::Fence,          2,    10, {{4,0}})
      .As<FenceGateBlock>().NoItem(),
});
// clang-format on

constexpr std::array<Traits, 256> CollectTraits() {
  // The braces set each entry to its defaults, so an id without a row stays unregistered, lets
  // entities through, gives no light and needs no case of its own below.
  std::array<Traits, 256> traits{};
  for (const BlockRow& row : kRows) {
    // This function runs during compilation, where reaching a throw is an error, so two rows with
    // one id never get into a built program. Without the check the later row would win silently,
    // here as well as in Table, where its block would replace the earlier one.
    if (traits[row.id].registered) throw "There is already such block id in the set.";  // stops the compiler
    // The flags come from the row alone, not from the Block made of it, so behaviour that a block
    // class overrides does not show up here. The fields have to be named in the order in which
    // Traits declares them, or the initializer does not compile.
    traits[row.id] = {.registered = true,
                      .opaque = !row.IsTransparent(),
                      .obstacle = row.IsObstacle(),
                      .randomTicks = row.needsRandomTicks,
                      .particles = row.needGenerateParticles,
                      .tileEntity = row.hasTileEntity,
                      .ore = row.isOre,
                      .luminous = row.luminous};
  }
  // The stub is solid but not opaque: entities stop at the edge of the loaded world instead of
  // walking into it. It is set after the loop, so no row may use StubBlockId; its traits would be
  // replaced here without tripping the check for duplicates.
  traits[StubBlockId] = {.registered = true, .obstacle = true};
  return traits;
}

// Owns the Block objects. The array finds a block by its id and holds null where there is none;
// the vector has plain pointers to the same objects, without gaps, for those who walk through
// them. The pointers stay good because the objects live on the heap and the one Table is neither
// changed nor destroyed after its constructor has run.
struct Table {
  std::array<std::unique_ptr<const Block>, 256> blocks;
  std::vector<const Block*> all;

  Table() {
    for (const BlockRow& row : kRows) {
      // The row carries the function that makes its kind of block, so no switch over ids is needed
      // here. The loop variable is a reference to the element of kRows itself, which lives as long
      // as the program, and not to a copy that would end with this round.
      std::unique_ptr<Block> block = row.make(row);
      // Only the tiles that the row fills in are passed on, as some kinds count them: a
      // DirectionalBlock throws unless it gets exactly three. The call is virtual and so has to
      // wait until the object is complete; from a base constructor it would not reach the
      // override. If it throws, the table is not finished, and the next lookup starts to make it
      // again.
      block->SetFaces(std::span(row.tiles).first(row.tileCount));
      // From here on the block is held as const. Whatever has to be set on it must be set before
      // this line.
      blocks[row.id] = std::move(block);
    }
    // Goes through the array instead of the rows, because the rows are grouped by theme while the
    // list has to rise by id. Ids without a block are null here and are left out, so users of the
    // list need no null check.
    for (const auto& block : blocks) {
      if (block) all.push_back(block.get());
    }
    // Comes after the list has been gathered, which keeps the stub out of All(). It is a plain
    // Block made from an id and a material; with no row behind it, it gets no tiles.
    blocks[StubBlockId] = std::make_unique<Block>(StubBlockId, BlockMaterial::Unused);
  }
};

// Never ends: workers may still ask while the program does.
const Table& GetTable() {
  // The language lets one thread run this initializer while others that arrive meanwhile wait for
  // it, so the first lookup may come from any thread. Code that runs while the table is being
  // made, such as a block's constructor or SetFaces, must not look up blocks itself: entering the
  // initializer again from the same thread is undefined behaviour.
  static const Table& table = *new Table;
  return table;
}

}  // namespace

// With constinit the array has its values before any code runs, so even the initializers of other
// globals may read it. It also forces CollectTraits to run in the compiler, which is what turns a
// duplicate id into a build error instead of a failure at the start.
constinit const std::array<Traits, 256> traits = CollectTraits();

// Takes an int rather than a byte so that -1 can be told from 255, though both lead to the stub.
// Ids such as -2 or 256 throw before they reach the array. Within the byte range the result may be
// null, which callers have to test.
const Block* Find(int id) {
  if (id == -1) return &StubBlock();
  if (id < 0 || id > 255) throw IndexOutOfRangeError("There is no block id " + std::to_string(id));
  return GetTable().blocks[static_cast<size_t>(id)].get();
}

// A byte cannot run past the 256 entries, but nothing checks for a gap: for an id without a block
// this dereferences null, which is undefined behaviour. Use Find, or test the registered trait
// first, when the id is not known to have a block.
const Block& Get(uint8_t id) {
  return *GetTable().blocks[id];
}

// Relies on the Table constructor having filled the entry of StubBlockId, so there is no null to
// handle.
const Block& StubBlock() {
  return Get(StubBlockId);
}

// The range is tested first, so a negative or too large id never indexes the array. Zero and the
// stub are refused even though the stub counts as registered: -1, 0 and 255 all give false. Only
// the traits are read, so the call does not cause the table to be made.
bool IsPresent(int id) {
  return id > 0 && id < StubBlockId && traits[static_cast<size_t>(id)].registered;
}

// The span looks into the table's own vector and stays valid until the program ends. A position in
// it is not an id, because gaps are left out; ask each block for its Id().
std::span<const Block* const> All() {
  return GetTable().all;
}

// The four blocks named here are marked NoItem in their rows, and the item returned is the one
// that the row drops, such as BedItem for BED_ID. Keep the two in step when either changes. An id
// that is not listed comes back as it is, without a check that it names a block.
uint8_t BlockToItem(uint8_t id) {
  switch (id) {
    case BED_ID:
      return BedItem;
    case CLOSED_WOOD_DOOR_ID:
      return WoodDoorItem;
    case CLOSED_IRON_DOOR_ID:
      return IronDoorItem;
    case CellDoorId:
      return CellDoorItem;
    default:
      return id;
  }
}

}  // namespace BlockSet
