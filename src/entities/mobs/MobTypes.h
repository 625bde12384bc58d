// The family tree of creatures, for tests of type. The name of a kind is its id in the registry and in records.
//
//   if (entity.Type().Is(MobTypes::Chicken)) ...     // chicks and ostriches too
#pragma once

#include "world/Entity.h"

namespace MobTypes {

// clang-format off
// ---- Bases: no mob has one of these as its own type ----
inline constexpr EntityType Hostile         {"EntityMob",        &EntityType::Mob};
// A sibling of Hostile, so no monster passes a test for Ageable, not even ZombieBaby.
inline constexpr EntityType Ageable         {"AgeableEntity",    &EntityType::Mob};
inline constexpr EntityType Animal          {"AnimalEntity",     &Ageable};
// Above both the pets and the spiders; the farm animals hang directly on Animal and fail this
// test.
inline constexpr EntityType Passive         {"PassiveMob",       &Animal};
inline constexpr EntityType Tameable        {"TameableEntity",   &Passive};

// ---- Animals ----
inline constexpr EntityType Sheep           {"Sheep",            &Animal};
inline constexpr EntityType Lamb            {"Lamb",             &Sheep};
inline constexpr EntityType Cow             {"Cow",              &Animal};
// A young kind hangs on its adult, so a test for Cow accepts calves too. To tell adults from
// young, test for the young type.
inline constexpr EntityType Calf            {"Calf",             &Cow};
inline constexpr EntityType Camel           {"Camel",            &Cow};
// Its parent is Calf and not Camel: it passes for Calf and Cow but fails a test for Camel.
inline constexpr EntityType CamelBaby       {"CamelBaby",        &Calf};
inline constexpr EntityType Pig             {"Pig",              &Animal};
inline constexpr EntityType Piglet          {"Piglet",           &Pig};
inline constexpr EntityType Chicken         {"Chicken",          &Animal};
inline constexpr EntityType Chick           {"Chick",            &Chicken};
inline constexpr EntityType Ostrich         {"Ostrich",          &Chicken};
// Like the camel's baby, it hangs on the other young kind: it is a Chick and a Chicken, but not an
// Ostrich.
inline constexpr EntityType OstrichBaby     {"OstrichBaby",      &Chick};
inline constexpr EntityType Turkey          {"Turkey",           &Animal};
inline constexpr EntityType Goat            {"Goat",             &Animal};
inline constexpr EntityType Goatling        {"Goatling",         &Goat};
inline constexpr EntityType Rabbit          {"Rabbit",           &Animal};
inline constexpr EntityType RabbitChild     {"RabbitChild",      &Rabbit};
inline constexpr EntityType Horse           {"Horse",            &Animal};
inline constexpr EntityType Foal            {"Foal",             &Horse};
inline constexpr EntityType Wolf            {"Wolf",             &Tameable};
inline constexpr EntityType Wolfling        {"Wolfling",         &Wolf};
inline constexpr EntityType Ocelot          {"Ocelot",           &Tameable};
inline constexpr EntityType OcelotKitten    {"OcelotKitten",     &Ocelot};
// Not under Hostile, which is why MobKind::CreatureType() counts spiders as creatures although
// they attack.
inline constexpr EntityType Spider          {"Spider",           &Passive};
inline constexpr EntityType Scorpion        {"Scorpion",         &Spider};
// Directly under Mob, as is Cat: neither Animal nor Ageable nor Hostile. CreatureType() makes it a
// creature, since it asks only about Hostile.
inline constexpr EntityType Dog             {"Dog",              &EntityType::Mob};
inline constexpr EntityType Cat             {"Cat",              &EntityType::Mob};

// ---- Monsters ----
inline constexpr EntityType Zombie          {"Zombie",           &Hostile};
inline constexpr EntityType ZombieBaby      {"ZombieBaby",       &Zombie};
inline constexpr EntityType ZombiePigman    {"ZombiePigman",     &Zombie};
// Passes for ZombieBaby and Zombie, but not for ZombiePigman.
inline constexpr EntityType ZombiePigmanBaby{"ZombiePigmanBaby", &ZombieBaby};
// Its row is copied from the zombie's, but a test for Zombie does not accept it: kinship of types
// is set here alone.
inline constexpr EntityType Skeleton        {"Skeleton",         &Hostile};
inline constexpr EntityType Creeper         {"Creeper",          &Hostile};
inline constexpr EntityType Enderman        {"Enderman",         &Hostile};
inline constexpr EntityType Witch           {"Witch",            &Hostile};
inline constexpr EntityType Slime           {"Slime",            &Hostile};
// No kin of Slime by type, although the slime's row is copied from this kind's.
inline constexpr EntityType MagmaCube       {"MagmaCube",        &Hostile};
inline constexpr EntityType Ghast           {"Ghast",            &Hostile};
inline constexpr EntityType Blaze           {"Blaze",            &Hostile};
inline constexpr EntityType PumpkinHead     {"PumpkinHead",      &Hostile};
// clang-format on

}  // namespace MobTypes
