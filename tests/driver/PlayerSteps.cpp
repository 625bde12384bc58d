// What the player does in an open world, and what can be asked of the player.

#include "driver/GameSteps.h"
#include "driver/Thumbs.h"
#include "driver/WindowSteps.h"
#include "engine/drawing/Graphics.h"
#include "engine/platform/Input.h"
#include "entities/things/DroppableItem.h"
#include "game/Game.h"
#include "game/GameActions.h"
#include "hud/toolbox/ItemMoves.h"
#include "player/Player.h"
#include "player/PlayerInput.h"
#include "world/Block.h"
#include "world/blocks/BlockIds.h"
#include "world/items/CraftingFactory.h"
#include "world/items/Item.h"

using Journey::NotPossibleError;
using Journey::Words;

namespace {

// ---- Moving and looking ----

// In degrees, as fingers turn the player: a positive pitch looks down.
void Look(float yaw, float pitch) {
  // Once thumbs are in use, the turn is left to them and the player's direction is not set
  // directly.
  if (Thumbs::AreUsed()) return Thumbs::Turn({yaw, pitch});
  // Mind the order: the Euler angles have the pitch first, the input's rotation the yaw.
  ThePlayer().Look(FromEuler({pitch, yaw, 0}));
  Playing().Input().SetRotationAngle({yaw, pitch});  // fingers go on from there
  Journey::RunFrames(1);
}

// Aims from the head and not from the feet. The pitch may come as an angle below 360 for a look
// upwards, and Look wants that negative: 350 becomes -10.
void LookAt(Vector3 point) {
  const Vector3 angles = ToEuler(LookRotation(point - ThePlayer().Head->Position()));
  Look(angles.y, angles.x > 90 ? angles.x - 360 : angles.x);
}

void WalkTo(Vector3 goal) {
  if (Thumbs::AreUsed()) return Thumbs::WalkTo(goal);
  constexpr float kNear = 0.25f;
  // Only the distance along the ground counts, so the goal may have any height.
  const auto way = [&] { return (goal - ThePlayer().NextPosition()) * Vector3(1, 0, 1); };
  // Checks and steers at once: whenever it is asked, it turns the player to the goal again and
  // keeps him walking. That corrects the course after a slide along a wall. The distance is tested
  // first, because a way of almost no length gives no direction to look in.
  const auto isThere = [&] {
    if (glm::length(way()) < kNear) return true;
    ThePlayer().Look(LookRotation(way()));
    TheActions().Move({0, 1});
    return false;
  };
  Journey::RunUntil(isThere, "The player did not get there");
  // Without this the last movement would still be in force. The 20 frames after it let the player
  // come to rest before the next step measures or aims.
  TheActions().Move({0, 0});
  Journey::RunFrames(20);
}

std::vector<DroppableItem*> LyingItems() {
  std::vector<DroppableItem*> items;
  for (const ChunkPtr& chunk : TheMap().Chunks()) {
    for (Entity* entity : chunk->Entities()) {
      // The type is checked before the cast, which checks nothing itself.
      if (entity->Type().Is(EntityType::DroppableItem)) items.push_back(static_cast<DroppableItem*>(entity));
    }
  }
  return items;
}

// Walks to whatever lies about, one after another.
void Collect(Words&) {
  constexpr float kNear = 16;
  // Looks for the nearest thing anew after each walk, because things vanish as they are picked up
  // and others may be taken on the way. Things 16 or more away do not count. The limit of 20 walks
  // ends the search when something nearby stays lying.
  for (int i = 0; i < 20; ++i) {
    DroppableItem* nearest = nullptr;
    // Distances are compared as squares, so the limit starts at 256.
    float distance = kNear * kNear;
    for (DroppableItem* item : LyingItems()) {
      if (item->GetDistanceSqr(ThePlayer().Position()) >= distance) continue;
      nearest = item;
      distance = item->GetDistanceSqr(ThePlayer().Position());
    }
    if (!nearest) return;
    WalkTo(nearest->Position());
  }
  throw InvalidOperationError("Some things cannot be picked up");
}

// ---- Hands ----

Vector2 Middle() {
  return Graphics::Size() * 0.5f;
}

// Touches the spot that LookAt has turned to the middle of the screen. The frames between down and
// up let the game see the finger, and those after it let the game act on the tap.
void TapMiddle() {
  Input::SimulateTouchDown(0, Middle());
  Journey::RunFrames(2);
  Input::SimulateTouchUp(0, Middle());
  Journey::RunFrames(2);
}

// Rests a finger on a block until it is another one, and keeps the seconds that it took.
float digSeconds = 0;
void Dig(Words& words) {
  const Vector3 point = NextScenePoint(words);
  const Vector3i block = Vector3i::Scene2MapPosition(point);
  const int id = TheMap().GetBlockData(block).Id();
  LookAt(point);
  int frames = 0;
  Input::SimulateTouchDown(0, Middle());
  // Counts the frames while it waits, as the condition is asked once a frame. At 60 simulated
  // frames a second, 90 of them make 1.5 seconds.
  const auto isBroken = [&] {
    ++frames;
    // Any other id ends the digging, not just that of air.
    return TheMap().GetBlockData(block).Id() != id;
  };
  Journey::RunUntil(isBroken, "The block did not break");
  // The finger stays down until the block has changed, since lifting it earlier would end the
  // digging.
  Input::SimulateTouchUp(0, Middle());
  Journey::RunFrames(2);
  digSeconds = static_cast<float>(frames) / 60;
}

void Give(Words& words) {
  Thumbs::Refuse();
  const Item& item = NextItem(words);
  // One piece when the line names no number.
  ItemStack stack(item, static_cast<uint8_t>(words.IsEmpty() ? 1 : words.NextInt()));
  ThePlayer().Inventory().AddItemStackToInventory(stack);
  // Raised before the check below, so that what did fit is shown even when the step then fails.
  ThePlayer().Inventory().NotifyInventoryChanged.Raise();
  // Adding takes from the stack what found room, so a rest means that the inventory could not hold
  // everything.
  if (stack.StackSize() > 0) throw NotPossibleError("The inventory is full");
}

void Hold(Words& words) {
  // "hold" has two meanings, and " for " tells them apart. The search uses a copy of the words, so
  // the original still has them all for whichever branch reads them.
  if (Words(words).Rest().find(" for ") != std::string::npos) return HoldWidget(words);
  if (Thumbs::AreUsed()) return Thumbs::Take(NextItem(words));
  const int slot = ThePlayer().Inventory().GetInventorySlotContainItem(NextItem(words).Id());
  // A negative slot means that the item was not found.
  if (slot < 0) throw NotPossibleError("The player has none");
  ThePlayer().SetCurrentItem(ThePlayer().Inventory().GetItem(slot));
}

void Wear(Words& words) {
  Thumbs::Refuse();
  const Item& item = NextItem(words);
  if (!InventoryPlayer::IsArmor(item)) throw NotPossibleError("Nobody can wear that");
  const int slot = ThePlayer().Inventory().GetInventorySlotContainItem(item.Id());
  if (slot < 0) throw NotPossibleError("The player has none");
  ThePlayer().Inventory().WearArmor(ThePlayer().Inventory().GetItem(slot));
}

// Searches the blocks around the player, 4 to each side, 2 down and 3 up, and stops at the first
// workbench.
bool IsAtWorkbench() {
  const Vector3i own = ThePlayer().Position3i();
  for (int x = -4; x <= 4; ++x)
    for (int y = -2; y <= 3; ++y)
      for (int z = -4; z <= 4; ++z)
        if (TheMap().GetBlockData(own + Vector3i(x, y, z)).Id() == BlockSet::WORK_BENCH_ID) return true;
  return false;
}

void Craft(Words& words) {
  Thumbs::Refuse();
  const Item& item = NextItem(words);
  InventoryPlayer& inventory = ThePlayer().Inventory();
  for (const Recipe* recipe : IsAtWorkbench() ? CraftingFactory::AllRecipes() : CraftingFactory::SimpleRecipes()) {
    // The first recipe with this result decides. If its ingredients are missing, the step fails
    // there and no later recipe is tried.
    if (recipe->result.id != item.Id()) continue;
    if (!recipe->CanBeCrafted(inventory)) throw NotPossibleError("Something is missing");
    return ItemMoves::Craft(*recipe, inventory);
  }
  throw NotPossibleError("It cannot be crafted here");
}

// Builds one of each block that the player carries, in rows on flat ground that begin at a block, two apart and 20 in a
// row. Tells which could not stand there.
std::string notBuilt;
void BuildAll(Words& words) {
  constexpr int kInRow = 20;
  const Vector3i first = NextBlock(words);
  notBuilt.clear();
  int count = 0;
  // Goes through a copy, because building uses up stacks and so changes the inventory during the
  // loop. The shared pointers in the copy keep the stacks alive.
  for (const SharedStack& stack :
       std::vector(ThePlayer().Inventory().Contents().begin(), ThePlayer().Inventory().Contents().end())) {
    const Item* item = stack ? stack->GetItem() : nullptr;
    // Empty slots, items without a block and tools are passed over before the count goes up, so
    // they leave no gaps in the rows.
    if (!item || !BlockSet::IsPresent(item->GetBlockId()) || item->Tool()) continue;
    // Number 23, counted from 0, stands at 6 along x in the second row, 2 further along z.
    const Vector3i site = first + Vector3i(count % kInRow * 2, 0, count / kInRow * 2);
    ++count;
    // The middle of the lower face of the site, which is where a tap puts a block on the ground.
    // The player is set 2 back and above it, so that he does not stand in the site.
    const Vector3 ground = Vector3i::Map2ScenePosition(site) - Vector3(0, 0.5f, 0);
    ThePlayer().SetPosition(ground + Vector3(0, 1.5f, -2));
    ThePlayer().SetCurrentItem(stack);
    LookAt(ground);
    TapMiddle();
    // Asked of the map after the tap, so a block that the game refused is named whatever the
    // reason.
    if (TheMap().GetBlockData(site).IsEmpty()) notBuilt += (notBuilt.empty() ? "" : " ") + item->Name();
  }
}

const Journey::Steps kSteps([] {
  Journey::AddStep("walk to", [](Words& words) {
    const Vector2 column = words.NextPixel();
    // The line gives x and z as the map counts them. The x axis of the scene runs the other way,
    // hence the minus, and the height of 0 plays no part in the distance.
    WalkTo({-column.x, 0, column.y});
  });
  Journey::AddStep("collect", Collect);
  Journey::AddStep("look at", [](Words& words) { LookAt(NextScenePoint(words)); });
  Journey::AddStep("look", [](Words& words) {
    const Vector2 angles = words.NextPixel();
    Look(angles.x, angles.y);
  });
  Journey::AddStep("go to", [](Words& words) {
    // Called before the position is touched, as in the other steps that reach past the fingers.
    Thumbs::Refuse();
    ThePlayer().SetPosition(NextScenePoint(words));
    Journey::RunFrames(5);
  });
  Journey::AddStep("tap", [](Words& words) {
    LookAt(NextScenePoint(words));
    TapMiddle();
  });
  Journey::AddStep("dig", Dig);
  Journey::AddStep("give", Give);
  Journey::AddStep("hold", Hold);
  Journey::AddStep("wear", Wear);
  Journey::AddStep("craft", Craft);
  Journey::AddStep("build one of each", BuildAll);
  Journey::AddTextValue("not built", [](Words&) { return notBuilt; });
  Journey::AddStep("hunger", [](Words& words) { ThePlayer().SetFoodLevel(words.NextInt()); });
  Journey::AddStep("hurt", [](Words& words) { ThePlayer().DamageEntity(words.NextInt(), nullptr); });
  Journey::AddValue("health", [](Words&) { return ThePlayer().Health(); });
  Journey::AddValue("food", [](Words&) { return ThePlayer().FoodLevel(); });
  Journey::AddValue("armour", [](Words&) { return ThePlayer().Inventory().TotalArmorValue(); });
  Journey::AddValue("flying", [](Words&) { return !ThePlayer().IsGravity; });
  Journey::AddValue("in water", [](Words&) { return ThePlayer().IsInWater; });
  Journey::AddValue("place", [](Words&) { return ThePlayer().Position3i().ToString(); });
  Journey::AddValue("height", [](Words&) { return ThePlayer().NextPosition().y; });
  Journey::AddValue("count",
                    [](Words& words) { return ThePlayer().Inventory().GetItemCount(NextItem(words).Id(), 0); });
  Journey::AddValue("dig seconds", [](Words&) { return digSeconds; });
  Journey::AddValue("lying items", [](Words&) { return LyingItems().size(); });
});

}  // namespace
