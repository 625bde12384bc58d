// The table of creatures. MobKind.h tells what the fields mean.
#include <algorithm>
#include <cctype>
#include <concepts>
#include <string>
#include <utility>

#include "entities/ai/CombatTasks.h"
#include "entities/ai/LookTasks.h"
#include "entities/ai/MovementTasks.h"
#include "entities/ai/SocialTasks.h"
#include "entities/ai/TargetTasks.h"
#include "entities/mobs/Chicken.h"
#include "entities/mobs/Creeper.h"
#include "entities/mobs/Horse.h"
#include "entities/mobs/MobKind.h"
#include "entities/mobs/PumpkinHead.h"
#include "entities/mobs/Sheep.h"
#include "entities/mobs/Slime.h"
#include "entities/mobs/TameableEntity.h"
#include "entities/mobs/Witch.h"
#include "entities/models/ImportedModel.h"
#include "entities/models/SkeletonModel.h"
#include "world/blocks/BlockIds.h"

namespace {

using namespace BlockSet;
using Attack = MobKind::Attack;
using Tasks = std::vector<MobKind::Task>;

// ---- Helpers for writing rows ----

// A body first, so that the mob finds it when it is created.
template <typename Class, typename Model = ImportedModel>
Mob& Make(SceneObject& object, const MobKind& kind) {
  // The body's name comes from the row's own type, so a row copied by Like or Young loads the body
  // of its own id and not that of the row it was copied from.
  BodyModel::Make<Model>(object, kind.BodyName());
  return object.Add<Class>(kind);
}

// A mob as whichever class a task asks for.
struct TaskOwner {
  Mob& mob;
  // Class is deduced from the first parameter of the task's constructor, so a task may ask for Mob
  // or for a class built on it without the row saying which.
  template <std::derived_from<Mob> Class>
  operator Class&() const {
    // Throws std::bad_cast if the mob is not of the class that the task asks for. This shows when
    // the task is made for a mob, not when the table is built, so a row's make and its tasks must
    // be changed together.
    return dynamic_cast<Class&>(mob);
  }
};

// After the priority stands what the task's constructor takes after its mob.
template <typename Task, typename... Arguments>
MobKind::Task Do(int priority, Arguments... arguments) {
  // The arguments are captured by value, because the lambda stays in the row and runs long after
  // Do has returned. Each call makes a new task, so two mobs of a kind do not share one. Whatever
  // a pointer argument such as kPlayer points to must live as long as the table.
  return {priority, [=](Mob& mob) { return std::make_unique<Task>(TaskOwner{mob}, arguments...); }};
}

// Joins tasks, clips or drops, keeping their order. The first list is a copy, so shared constants
// such as kSwims stay as they are. Item can't be deduced from bare braces, which is why the rows
// name the list type, as in Tasks or Drops.
template <typename Item>
std::vector<Item> operator+(std::vector<Item> first, const std::vector<Item>& second) {
  first.insert(first.end(), second.begin(), second.end());
  return first;
}

std::vector<ModelAnimation> Clips(std::initializer_list<const char*> names) {
  std::vector<ModelAnimation> animations;
  for (const char* name : names) animations.push_back(SimpleIdleAnimation(name));
  return animations;
}

// Another row, with a few fields changed.
MobKind Like(MobKind kind, const EntityType& type, void (*change)(MobKind&)) {
  // The row was passed by value, so its source is not touched. Whatever the change leaves alone,
  // such as foods, tasks or loot, stays as it was in the source.
  kind.type = &type;
  change(kind);
  return kind;
}

// What an adult kind bears: it is smaller, keeps near adults and grows up.
MobKind Young(
    const MobKind& adult, const EntityType& type, MobKind::Size size, int health, float followSpeed,
    void (*change)(MobKind&) = [](MobKind&) {}) {
  // The change runs before the lines below, so an adult, size or health set in it would be
  // overwritten. Tasks that it replaces still get the follow task added.
  MobKind young = Like(adult, type, change);
  young.adult = adult.Id();
  young.size = size;
  young.health = health;
  // FarmLife leaves priority 4 free for this, between being lured at 3 and grazing at 5. In the
  // pets' lists the number is shared: with the chase of the wolf and with the avoiding of the
  // ocelot.
  young.tasks.push_back(Do<EntityAiFollowParent>(4, followSpeed));
  return young;
}

// Given to Young for a kind that should lose the idle clips of its adult and keep the rest.
void NeverIdles(MobKind& kind) {
  kind.idle = {};
}

constexpr const EntityType* kPlayer = &EntityType::Player;
// kDark ends at 8, one below the least light of 9 that a row has by default, so the two ranges do
// not overlap. kAnyLight spans both.
constexpr MobKind::Light kDark{1, 8}, kAnyLight{1, 15};

// clang-format off

// ---- The farm ----

struct Speeds { float panic, walk, lured; };
// The grazing goes in ahead of wandering. With kGrazing and then kLookingRound added, the
// priorities run 0, 1, 2, 3, 5, 6, 7, 8; without grazing, 5 is missing as well as 4.
Tasks FarmLife(Speeds speeds, const Tasks& grazing = {}) {
  return Tasks{Do<EntityAiSwimming>(0),
               Do<EntityAiPanic>(1, speeds.panic),
               Do<EntityAiMate>(2, speeds.walk),
               Do<EntityAiTempt>(3, speeds.lured, EntityAiTempt::Nerves::Calm)}
       + grazing
       + Tasks{Do<EntityAiWander>(6, speeds.walk)};
}
// Lists that rows share must stand above them: objects in one file are initialized from top to
// bottom, and a row would otherwise copy a list that is not built yet.
const Tasks kGrazing{Do<EntityAiEatGrass>(5)};
// Both come after the wandering at 6, so they matter least in the farm animals' lists.
const Tasks kLookingRound{Do<EntityAiWatchClosest>(7, kPlayer, 6.0f), Do<EntityAiLookIdle>(8)};
const Loot::Drop kSomeLeather{.item = Leather, .odds = {2, 3}};

// The child is given as an id because the lamb's row is built from this one and comes later. The
// three speeds are panic 0.58, walk 0.23 and lured 0.25; they go to the tasks, while moveSpeed
// keeps its default of 0.7.
const MobKind kSheep{
    .type = &MobTypes::Sheep, .make = Make<Sheep>, .size = {0.9f, 1}, .health = 7,
    .foods = {Wheat}, .child = "Lamb",
    .idle = Clips({"Idle1", "Idle2"}), .eat = EatSimpleAnimation(),
    .tasks = FarmLife({0.58f, 0.23f, 0.25f}, kGrazing) + kLookingRound,
    .loot = {{{WOOL_ID}, {RawMutton, 1, 2}}}};
// Made as a Sheep too, with the same grazing and eating clip. Only its idle clips and loot are
// cleared.
const MobKind kLamb = Young(kSheep, MobTypes::Lamb, {0.7f, 0.7f}, 4, 0.25f, [](MobKind& lamb) {
    lamb.idle = {};
    lamb.loot = {};
});

const MobKind kCow{
    .type = &MobTypes::Cow, .make = Make<AnimalEntity>, .size = {1.2f, 1.2f}, .health = 10,
    .givesMilk = true, .foods = {Wheat}, .child = "Calf",
    .idle = Clips({"Idle1", "Idle2"}),
    .tasks = FarmLife({0.48f, 0.2f, 0.25f}) + kLookingRound,
    .loot = {{{RAW_BEEF_ID, 1, 3}, kSomeLeather}}};
// With no change given, the calf's row keeps the cow's foods, idle clips and loot, and differs in
// type, adult, size, health and the follow task.
const MobKind kCalf = Young(kCow, MobTypes::Calf, {0.8f, 0.8f}, 6, 0.25f);

// Size, health, foods, speeds and loot stay those of the cow. The child must be replaced, or a
// camel would bear a calf.
const MobKind kCamel = Like(kCow, MobTypes::Camel, [](MobKind& camel) {
    camel.child = "CamelBaby";
    camel.idle = Clips({"Idle", "IdleLoop"});
});
// Built from the camel and not from the calf, so that it grows into a Camel; the size and health
// are the same as the calf's.
const MobKind kCamelBaby = Young(kCamel, MobTypes::CamelBaby, {0.8f, 0.8f}, 6, 0.25f);

const MobKind kPig{
    .type = &MobTypes::Pig, .make = Make<AnimalEntity>, .size = {0.6f, 0.56f}, .health = 7,
    .foods = {Carrot}, .child = "Piglet",
    .idle = Clips({"Idle1", "Idle2"}),
    .tasks = FarmLife({0.48f, 0.25f, 0.3f}) + kLookingRound,
    .loot = {{{RAW_PORKCHOP_ID, 1, 3}}}};
const MobKind kPiglet = Young(kPig, MobTypes::Piglet, {0.45f, 0.45f}, 4, 0.28f, NeverIdles);

// kAnyHeight is 1 << 20, or 1,048,576 blocks, far more than a fall can measure here. The flying
// animation stands first in the idle list, before the two clips.
const MobKind kChicken{
    .type = &MobTypes::Chicken, .make = Make<Chicken>, .size = {0.5f, 0.7f}, .health = 5,
    .safeFall = MobKind::kAnyHeight, .foods = {Seeds}, .child = "Chick",
    .idle = std::vector{IdleSimpleFlyAnimation()} + Clips({"Idle", "IdleLoop"}),
    .tasks = FarmLife({0.48f, 0.25f, 0.25f}) + kLookingRound,
    .loot = {{{RawChicken}, {.item = Feather, .odds = {2, 3}}}}};
// As large as the hen, with 3 health instead of 5. It keeps the flying animation but loses the two
// idle clips.
const MobKind kChick = Young(kChicken, MobTypes::Chick, {0.5f, 0.7f}, 3, 0.28f, [](MobKind& chick) {
    chick.idle = {IdleSimpleFlyAnimation()};
    chick.loot = {};
});

// Still made as a Chicken, with its safe fall, foods, speeds, health of 5 and loot. Its idle list
// is replaced, which drops the flying animation.
const MobKind kOstrich = Like(kChicken, MobTypes::Ostrich, [](MobKind& ostrich) {
    ostrich.size = {0.9f, 1.7f};
    ostrich.child = "OstrichBaby";
    ostrich.idle = Clips({"Idle", "IdleLoop"});
});
// Takes its idle clips from the ostrich, so unlike the chick it has no flying animation.
const MobKind kOstrichBaby = Young(kOstrich, MobTypes::OstrichBaby, {0.5f, 0.7f}, 3, 0.28f, [](MobKind& baby) {
    baby.loot = {};
});

// There is no young kind for it: the child is its own id, so what it bears is another turkey.
const MobKind kTurkey{
    .type = &MobTypes::Turkey, .make = Make<AnimalEntity>, .size = {0.8f, 1}, .health = 5,
    .foods = {Seeds}, .child = "Turkey",
    .idle = {IdleComplexFlyAnimation(), SimpleIdleAnimation("Idle")},
    .tasks = FarmLife({0.48f, 0.2f, 0.25f}) + kLookingRound,
    .loot = {{{RawChicken}}}};

const MobKind kGoat{
    .type = &MobTypes::Goat, .make = Make<AnimalEntity>, .size = {0.9f, 1.3f}, .health = 7,
    .foods = {Wheat}, .child = "Goatling",
    .idle = Clips({"Idle", "IdleLoop"}), .eat = EatSimpleAnimation(),
    .tasks = FarmLife({0.58f, 0.23f, 0.25f}, kGrazing) + kLookingRound,
    .loot = {{{Leather, 0, 2}}}};
const MobKind kGoatling = Young(kGoat, MobTypes::Goatling, {0.7f, 0.7f}, 4, 0.25f);

// Does not take kLookingRound: it watches the player from 10 blocks instead of 6 and has no idle
// looking. Its safe fall is one block above the default of 3.
const MobKind kRabbit{
    .type = &MobTypes::Rabbit, .make = Make<AnimalEntity>, .size = {0.7f, 0.7f}, .health = 3,
    .safeFall = 4, .foods = {Carrot, GoldenCarrot}, .child = "RabbitChild",
    .idle = Clips({"Idle1", "Idle2"}),
    .tasks = FarmLife({0.48f, 0.25f, 0.3f}) + Tasks{Do<EntityAiWatchClosest>(11, kPlayer, 10.0f)},
    .loot = {.drops = {{.item = RabbitHide, .orElse = RawRabbit}}, .rare = {{RabbitFoot}}}};
// Half as wide and high as the adult, 0.35 to 0.7, with the same 3 health.
const MobKind kRabbitChild = Young(kRabbit, MobTypes::RabbitChild, {0.35f, 0.35f}, 3, 0.28f);

const MobKind kHorse{
    .type = &MobTypes::Horse, .make = Make<Horse>, .size = {1.4f, 1.75f}, .health = 10,
    .foods = {Wheat}, .child = "Foal",
    .idle = Clips({"Idle"}), .eat = EatComplexAnimation(),
    .tasks = FarmLife({0.58f, 0.2f, 0.25f}, kGrazing) + kLookingRound,
    .loot = {{kSomeLeather, {.item = Saddle, .odds = {1, 5}}}}};
const MobKind kFoal = Young(kHorse, MobTypes::Foal, {0.8f, 1.3f}, 6, 0.25f);

// ---- Pets ----

constexpr float kPetSpeed = 0.3f, kPetChase = kPetSpeed * 1.4f;
using Chase = EntityAiAttackOnCollide::Chase;
using Help = EntityAiHurtByTarget::Help;

// It walks at 0.3 and chases at kPetChase, 0.3 * 1.4 = 0.42. Sitting at 2 matters more than
// leaping, chasing and following, so those must keep larger numbers. Among the targets, whoever
// hurt the owner comes first, then whom the owner hurt, then the wolf's own revenge.
const MobKind kWolf{
    .type = &MobTypes::Wolf, .make = Make<TameableEntity>, .size = {1.2f, 1.1f}, .health = 8, .moveSpeed = kPetSpeed,
    .attack = Attack::Bite, .attackPoints = 2, .spawnLight = kAnyLight,
    .foods = {STEAK_ID, CookedMutton, RawMutton, ROTTEN_FLESH_ID, RAW_PORKCHOP_ID, COOKED_PORKCHOP_ID, RAW_BEEF_ID,
              CookedChicken, RawChicken, RawRabbit, CookedRabbit},
    .child = "Wolfling",
    .tamingItems = {BoneItem}, .handsOnOwner = true, .spares = {&MobTypes::Creeper, &MobTypes::Ghast, &MobTypes::Horse},
    .idle = Clips({"Idle1", "Idle2"}),
    .tasks = {Do<EntityAiSwimming>(1),
              Do<EntityAISit>(2),
              Do<EntityAiLeapAtTarget>(3, 0.4f),
              Do<EntityAiAttackOnCollide>(4, kPetChase, Chase::ToTheEnd),
              Do<EntityAIFollowOwner>(5, 10.0f, 2.0f),
              Do<EntityAiMate>(6, kPetSpeed),
              Do<EntityAiWander>(7, kPetSpeed),
              Do<EntityAIBeg>(8, 8.0f),
              Do<EntityAiWatchClosest>(9, kPlayer, 8.0f),
              Do<EntityAiLookIdle>(9)},
    .targetTasks = {Do<EntityAIOwnerHurtByTarget>(1, 16.0f),
                    Do<EntityAIOwnerHurtTarget>(2, 16.0f),
                    Do<EntityAiHurtByTarget>(3, Help::CallsPack),
                    Do<EntityAITargetNonTamed>(4, &MobTypes::Ageable, &MobTypes::Sheep, 10.0f),
                    Do<EntityAiNearestAttackableTargetByLightLevel>(5, kPlayer, 16.0f, 9)}};
// Keeps the wolf's attack, taming items and target tasks, and has the same 8 health in a far
// smaller body.
const MobKind kWolfling = Young(kWolf, MobTypes::Wolfling, {0.3f, 0.425f}, 8, 0.28f, NeverIdles);

// One list for both foods and taming items, so whatever tames an ocelot also lures it and makes it
// breed.
const std::vector<uint8_t> kFish{Fish, CookedFish, ClownFish, CookedClownFish};
// Being tempted at 3 matters more than avoiding the player at 4, so fish can bring a wild one
// near. The avoiding stands last in the list, but its rank is its priority and not its place.
const MobKind kOcelot{
    .type = &MobTypes::Ocelot, .make = Make<TameableEntity>, .size = {0.6f, 0.7f}, .health = 5, .moveSpeed = kPetSpeed,
    .attack = Attack::Bite, .spawnLight = kAnyLight, .safeFall = MobKind::kAnyHeight,
    .foods = kFish, .child = "OcelotKitten", .tamingItems = kFish,
    .idle = Clips({"Idle1", "Idle2"}),
    .tasks = {Do<EntityAiSwimming>(1),
              Do<EntityAISit>(2),
              Do<EntityAiTempt>(3, 0.25f, EntityAiTempt::Nerves::ScaredByMovement),
              Do<EntityAIFollowOwner>(5, 10.0f, 2.0f),
              Do<EntityAiLeapAtTarget>(7, 0.3f),
              Do<EntityAiAttackOnCollide>(8, kPetChase, Chase::ToTheEnd),
              Do<EntityAiMate>(9, kPetSpeed),
              Do<EntityAiWander>(10, kPetSpeed),
              Do<EntityAiWatchClosest>(11, kPlayer, 8.0f),
              Do<WhileWild<EntityAIAvoidEntity>>(4, kPlayer, 16.0f)},
    .targetTasks = {Do<EntityAITargetNonTamed>(1, &MobTypes::Chicken, &MobTypes::Chicken, 10.0f)}};
const MobKind kOcelotKitten = Young(kOcelot, MobTypes::OcelotKitten, {0.5f, 0.36f}, 5, 0.28f);

// A plain Mob without foods, child, target tasks or loot: it can't be bred or tamed by its row,
// and it attacks nobody.
const MobKind kDog{
    .type = &MobTypes::Dog, .make = Make<Mob>, .size = {0.9f, 1.2f}, .health = 7,
    .idle = {ComplexIdleAnimation("Idle")},
    .tasks = {Do<EntityAiSwimming>(0),
              Do<EntityAiPanic>(1, 0.48f),
              Do<EntityAiWander>(2, 0.25f),
              Do<EntityAiWatchClosest>(3, kPlayer, 6.0f),
              Do<EntityAiLookIdle>(4)}};
const MobKind kCat = Like(kDog, MobTypes::Cat, [](MobKind& cat) {
    cat.size = {0.5f, 0.46f};
    cat.health = 5;
});

// ---- Spiders: they attack the player, but spawn and count as animals ----

const MobKind kSpider{
    .type = &MobTypes::Spider, .make = Make<PassiveMob>, .size = {1.2f, 0.4f}, .health = 16, .moveSpeed = 0.5f,
    .attack = Attack::Bite, .attackPoints = 2, .spawnLight = kAnyLight, .climbsWalls = true,
    .idle = Clips({"Idle1", "Idle2"}),
    .tasks = {Do<EntityAiSwimming>(1),
              Do<EntityAiLeapAtTarget>(3, 0.4f),
              Do<EntityAiAttackOnCollide>(4, 0.5f, Chase::ToTheEnd),
              Do<EntityAiWander>(7, 0.5f),
              Do<EntityAiLookIdle>(9)},
    .targetTasks = {Do<EntityAiHurtByTarget>(1, Help::None),
                    Do<EntityAiNearestAttackableTargetByLightLevel>(2, kPlayer, 16.0f, 9)},
    .loot = {.drops = {{Silk, 0, 2}}, .rare = {{SpiderEye}}, .rareOdds = {1, 3}}};
// Only the clips differ, because the scorpion's body names them otherwise. Attack, wall climbing,
// targets and loot are the spider's.
const MobKind kScorpion = Like(kSpider, MobTypes::Scorpion, [](MobKind& scorpion) {
    scorpion.idle = Clips({"Idle", "IdleLoop"});
});

// ---- Monsters ----

constexpr float kShamble = 0.23f;

// Chases at 0.23 * 1.5 = 0.345. Unlike the pets, which chase to the end, it uses the mode
// WhileItHasAWay.
MobKind::Task HuntsPlayer(int priority) {
  return Do<EntityAiAttackOnCollide>(priority, kShamble * 1.5f, Chase::WhileItHasAWay, kPlayer);
}
// The smaller number wins, so the order of the arguments' values decides between revenge and
// sight: (1, 2) puts revenge first, (2, 1) puts sight first, and (1, 1) ranks them alike.
Tasks PicksPlayer(int revengePriority, int sightPriority) {
  return {Do<EntityAiHurtByTarget>(revengePriority, Help::None),
          Do<EntityAiNearestAttackableTarget>(sightPriority, kPlayer, 16.0f)};
}
// Takes up two priorities: Roams(6) wanders at 6, and both watches the player and looks round at
// 7.
Tasks Roams(int wanderPriority, float speed = kShamble) {
  return {Do<EntityAiWander>(wanderPriority, speed),
          Do<EntityAiWatchClosest>(wanderPriority + 1, kPlayer, 8.0f),
          Do<EntityAiLookIdle>(wanderPriority + 1)};
}
// Uses priorities 1 and 2, between swimming at 0 and breaking doors at 3. It belongs in rows that
// burn in sunlight.
Tasks ShunsSun(float speed) {
  return {Do<EntityAiRestrictSun>(1), Do<EntityAiFleeSun>(2, speed)};
}
const Tasks kSwims{Do<EntityAiSwimming>(0)};
// Priorities 4 to 7 are taken here, which leaves 1 to 3 for what a kind puts before the hunt, such
// as fleeing the sun or exploding.
const Tasks kProwls = Tasks{HuntsPlayer(4), Do<EntityAiMoveTowardsRestriction>(5, kShamble)} + Roams(6);
const Tasks kBreaksIn = Tasks{Do<EntityAiBreakDoor>(3)} + kProwls;

using Drops = std::vector<Loot::Drop>;
const Drops kEmbers{{GlowstoneDust, 0, 3}, {BlazeRodId, 0, 1}, {NetherWartId, 0, 1}};
const Drops kEmbersAndFish = kEmbers + Drops{{.item = Fish, .odds = {1, 4}}};
const Drops kFinds{{IRON_INGOT_ID}, {Carrot}, {Potato}, {GhastTear}, {MagmaCream}};
// Seven finds in all: the five of kFinds and two more. Adding makes a new list, so rows that use
// kFinds itself are not affected.
const Drops kAllFinds = kFinds + Drops{{Beetroot, 2, 2}, {ClownFish}};

// The parts fit together without a gap: swimming 0, sun 1 and 2, doors 3, hunting 4, restriction
// 5, roaming 6 and 7. The kinds copied from this row below depend on what it sets.
const MobKind kZombie{
    .type = &MobTypes::Zombie, .make = Make<EntityMob>, .size = {0.6f, 1.8f}, .health = 20, .moveSpeed = kShamble,
    .attack = Attack::Strike, .attackPoints = 3, .spawnLight = kDark, .burnsInSunlight = true, .breaksDoors = true,
    .idle = Clips({"Idle"}),
    .tasks = kSwims + ShunsSun(kShamble) + kBreaksIn, .targetTasks = PicksPlayer(1, 2),
    .loot = {Drops{{ROTTEN_FLESH_ID, 0, 2}} + kEmbers, kAllFinds}};
const MobKind kZombiePigman = Like(kZombie, MobTypes::ZombiePigman, [](MobKind& pigman) {
    pigman.attackPoints = 5;
    pigman.burnsInSunlight = false;
    // The list is built anew without ShunsSun, since this kind does not burn and has no need to
    // hide by day.
    pigman.tasks = kSwims + kBreaksIn;
});
// Made with Like and not with Young, although it is small: it has no adult to grow into and
// follows no parent.
const MobKind kZombieBaby = Like(kZombie, MobTypes::ZombieBaby, [](MobKind& baby) {
    baby.size = {0.6f, 0.975f};
    baby.attackPoints = 2;
    baby.burnsInSunlight = false;
    // Goes with the next line: kBreaksIn holds no swimming task, and this flag lets the baby find
    // its way in water all the same.
    baby.swimsWithoutTask = true;
    baby.tasks = kBreaksIn;
});
// Like needs a change, so an empty one is passed. The row comes from the zombie's baby, so its
// attack is 2 and not the 5 of the grown pigman.
const MobKind kZombiePigmanBaby = Like(kZombieBaby, MobTypes::ZombiePigmanBaby, [](MobKind&) {});
// Burns in sunlight, breaks doors and strikes for 3, all as the zombie does.
const MobKind kSkeleton = Like(kZombie, MobTypes::Skeleton, [](MobKind& skeleton) {
    // The zombie's make would give it an ImportedModel; this one builds a SkeletonModel and still
    // adds an EntityMob.
    skeleton.make = Make<EntityMob, SkeletonModel>;
    skeleton.size = {0.6f, 1.99f};
    skeleton.loot = {Drops{{BoneItem, 0, 2}, {ArrowId, 0, 2}} + kEmbersAndFish, kFinds};
});

// The explosion at 1 matters more than hunting at 4, so a creeper close enough to explode need not
// finish its chase first.
const MobKind kCreeper{
    .type = &MobTypes::Creeper, .make = Make<Creeper>, .size = {0.6f, 0.6f}, .health = 20, .moveSpeed = kShamble,
    .attack = Attack::Touch, .spawnLight = kDark,
    .tasks = kSwims + Tasks{Do<EntityAICreeperExplosion>(1)} + kProwls, .targetTasks = PicksPlayer(1, 2),
    .loot = {Drops{{Gunpowder, 0, 2}} + kEmbersAndFish, kAllFinds}};

// Hunts at 2, and picks a player it sees before one who hurt it. It is put together without
// kProwls, so it has no restriction task.
const MobKind kEnderman{
    .type = &MobTypes::Enderman, .make = Make<EntityMob>, .size = {0.6f, 2.9f}, .health = 10, .moveSpeed = kShamble,
    .attack = Attack::Pounce, .attackPoints = 3, .spawnLight = kDark,
    .idle = Clips({"Idle", "LoopIdle"}),
    .tasks = kSwims + Tasks{HuntsPlayer(2)} + Roams(7), .targetTasks = PicksPlayer(2, 1),
    .loot = {kEmbersAndFish, kAllFinds}};

const MobKind kWitch{
    .type = &MobTypes::Witch, .make = Make<Witch>, .size = {0.6f, 1.99f}, .health = 20, .moveSpeed = kShamble,
    .attack = Attack::Pounce, .attackPoints = 3, .spawnLight = kDark,
    .idle = Clips({"Idle1", "Idle2"}),
    .tasks = kSwims + kProwls, .targetTasks = PicksPlayer(1, 2),
    .loot = {{{Gunpowder, 0, 2}, {SpiderEye, 0, 2}, {STICK_ID, 0, 2}, {GlowstoneDust, 0, 2}}}};

// Swimming is at 1 here instead of 0, still ahead of hunting at 2. Revenge and sight share
// priority 1.
const MobKind kMagmaCube{
    .type = &MobTypes::MagmaCube, .make = Make<EntityMob>, .size = {1, 1}, .health = 4, .moveSpeed = kShamble,
    .attack = Attack::Pounce, .attackPoints = 5, .spawnLight = kDark, .safeFall = 5,
    .idle = Clips({"Idle", "LoopIdle"}),
    .tasks = Tasks{Do<EntityAiSwimming>(1), HuntsPlayer(2)} + Roams(7), .targetTasks = PicksPlayer(1, 1),
    .loot = {Drops{{Slimeball, 0, 2}} + kEmbersAndFish, {{GhastTear}, {MagmaCream}, {ClownFish}}}};
// Keeps the tasks, targets, loot and safe fall of 5 of the magma cube.
const MobKind kSlime = Like(kMagmaCube, MobTypes::Slime, [](MobKind& slime) {
    slime.make = Make<Slime>;  // which knows size, health and attack points; here it is as the spawner measures it
    slime.size = {0.6f, 1.8f};
    slime.idle = {};
});

const MobKind kGhast{
    .type = &MobTypes::Ghast, .make = Make<EntityMob>, .size = {4, 4}, .health = 10, .moveSpeed = kShamble,
    .attack = Attack::Pounce, .attackPoints = 3, .spawnLight = kDark, .safeFall = MobKind::kAnyHeight,
    .idle = Clips({"Idle", "LoopIdle"}),
    .tasks = kSwims + kProwls, .targetTasks = PicksPlayer(1, 2),
    .loot = {{{Gunpowder, 0, 2}, {GhastTear, 0, 1}}}};

// Its light reaches 11, so at 9 to 11 it overlaps the default range of the animals, which kDark
// does not.
const MobKind kBlaze{
    .type = &MobTypes::Blaze, .make = Make<EntityMob>, .size = {0.6f, 1.8f}, .health = 9, .moveSpeed = kShamble,
    .attack = Attack::Scorch, .attackPoints = 6, .spawnLight = {1, 11},
    .idle = Clips({"Idle", "IdleLoop"}),
    .tasks = kProwls, .targetTasks = PicksPlayer(1, 2),
    .loot = {kEmbersAndFish, kFinds + Drops{{Beetroot, 2, 2}}}};

// Shoots instead of closing in: the arrow attack at 4 stands where other monsters have
// HuntsPlayer. It flees the sun at 0.7 but wanders at 0.25. The attack style stays None, as it has
// no melee clip.
const MobKind kPumpkinHead{
    .type = &MobTypes::PumpkinHead, .make = Make<PumpkinHead>, .size = {0.6f, 1.8f}, .health = 20, .moveSpeed = 0.25f,
    .attackPoints = 3, .spawnLight = kDark, .burnsInSunlight = true,
    .idle = Clips({"Idle1", "Idle2", "Idle3"}),
    .tasks = kSwims + ShunsSun(0.7f) + Tasks{Do<EntityAiArrowAttack>(4, 0.7f, 20, 60, 15.0f)} + Roams(6, 0.25f),
    .targetTasks = PicksPlayer(1, 2),
    .loot = {.drops = {{.item = PUMPKIN_ID, .least = 0, .most = 2, .alongWith = Gunpowder}},
             .rare = {{IRON_INGOT_ID}, {Carrot}, {Potato}, {Beetroot}}}};

// clang-format on

const MobKind kKinds[] = {kTurkey,   kCat,       kDog,     kCow,         kCalf,        kSheep,        kLamb,
                          kPig,      kPiglet,    kHorse,   kFoal,        kZombie,      kPumpkinHead,  kWolf,
                          kSpider,   kChicken,   kChick,   kRabbit,      kRabbitChild, kOcelot,       kOcelotKitten,
                          kEnderman, kScorpion,  kSlime,   kZombieBaby,  kWolfling,    kZombiePigman, kZombiePigmanBaby,
                          kCamel,    kCamelBaby, kOstrich, kOstrichBaby, kGoat,        kGoatling,     kMagmaCube,
                          kSkeleton, kCreeper,   kBlaze,   kGhast,       kWitch};

}  // namespace

// ZombiePigmanBaby becomes zombiepigmanbaby. Two ids that differ only in case would therefore
// share one body.
std::string MobKind::BodyName() const {
  std::string name(Id());
  // std::tolower works on int, hence the cast back. It does not accept negative values other than
  // EOF, so ids must stay plain ASCII, as those in MobTypes.h are.
  for (char& letter : name) letter = static_cast<char>(std::tolower(letter));
  return name;
}

// The array is filled while the program starts, since rows hold vectors and functions. Another
// file's static initializer must not read it, as the order between files is not fixed. The span
// stays valid until exit.
std::span<const MobKind> MobKind::All() {
  return kKinds;
}
