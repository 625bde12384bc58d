/*
 * Builds the catalogue out of constant tables and keeps two lists over it. _all owns the packs and
 * is filled once, in the constructor; _offered holds pointers into it and is what the lookups
 * search. Reset puts the offer back to the whole catalogue and the skins to their first state,
 * while UpdateAvailableSkinPacks narrows the offer and leaves the skins alone. The default pack
 * comes first in both lists, and the fallbacks count on that. Since _offered points into _all,
 * nothing may be added to or removed from _all after construction.
 */
#include "skins/SkinPackSet.h"

#include <algorithm>

namespace {

// Wallets hold these ids, and settings and rooms the places of packs and skins: neither may ever change.
// clang-format off
constexpr std::string_view kDefault[] = {
    "red",                   "sensei",                "military",              "pirate",
    "cop",                   "eagleeye",              "Flash",                 "fireman",
    "robo",                  "tux",                   "emily",                 "diana",
    "jessica",               "victoria",              "rachel",                "jennifer",
    "lily",                  "mary",                  "caroline",              "vanessa",
    "vampire",               "zombie",                "king",                  "queen",
};
// A skin's place is its position in the table: "Santa" is 0, "Penguin" at the head of the second
// line is 4, "Xmas Tree" is 23. A name put in or taken out in the middle would shift those after
// it, and stored places would then mean other skins.
constexpr std::string_view kChristmas[] = {
    "Santa",                 "Snow Maiden",           "Xmas Thief",            "Snowman",
    "Penguin",               "Elf Boy",               "Jack The Fear",         "Bear",
    "Snowflake",             "Cookie",                "Elf Girl",              "Xmas Bear",
    "Jingle Bells",          "Xmas Candy",            "Xmas Pine",             "Deer",
    "Winter Penguin",        "Winter Santa",          "Xmas Snowman",          "Xmas Toy",
    "Gift",                  "Garland",               "Xmas Sock",             "Xmas Tree",
};
constexpr std::string_view kValorak[] = {
    "Captain",               "Cat",                   "Sharp Blade",           "Villainess",
    "Stereo",                "Emma",                  "Mutant",                "Gwen",
    "Ice Cube",              "Susan",                 "Sledgehammer",          "Magnetic",
    "Lora",                  "Spiderboy",             "Jane",                  "Rock",
    "Jean",                  "Hammer",                "Carol",                 "Toxin",
    "MJ",                    "Spike",                 "Steelman",              "Bat",
};
constexpr std::string_view kFuturistic[] = {
    "Engineer",              "Blaire",                "Astronaut",             "Cyber Girl",
    "Reptilians",            "Cat Girl",              "Skin Diver",            "Elis",
    "Ecologist",             "Electric Girl",         "Slayer",                "Fatal Girl",
    "Teenager",              "Jess",                  "Dj",                    "Sara",
    "Sorcerer",              "Melisa",                "Soldier",               "Stewardess",
    "Warlord",               "Tron Girl",             "Warrior",               "Lisa",
};
constexpr std::string_view kCartoon[] = {
    "Adventurer",            "Annet",                 "Whishmaster",           "Ice Lady",
    "Jacob",                 "Gabriella",             "Beast",                 "Mousy",
    "George",                "Bee",                   "Tortoise",              "Savannah",
    "Jack",                  "Mia",                   "Rikato",                "Mila",
    "Snook",                 "Elizabeth",             "Bruin",                 "Katherine",
    "Super Hedgehog",        "Mr Cat",                "Green Man",             "Alyssa",
};
// "King" and "Queen" differ from the default pack's "king" and "queen" only in case. Comparing ids
// without regard to case would take one for the other.
constexpr std::string_view kMedieval[] = {
    "Archer",                "Girl Knight",           "Crusader",              "Hunter Girl",
    "Farmer",                "Huntress",              "Guard",                 "Medieval Girl",
    "Hunter",                "Paladin Girl",          "King",                  "Peasant Girl",
    "Knight",                "Princess",              "Mage",                  "Queen",
    "Ranger",                "Ranger Girl",           "Swordsman",             "Robber Girl",
    "Templar",               "Sorceress",             "Thief",                 "Witch",
};
// The spelling is part of the key: if an entry such as "Zues" were respelled, wallets that hold it
// would no longer match. What players read can be changed in the texts instead.
constexpr std::string_view kMisc[] = {
    "Tina",                  "Assassin",              "Wookie mechanic",       "Dark Lord",
    "Athena",                "Gangster",              "Jones",                 "Bob",
    "Angel",                 "Elf",                   "Prophet",               "Kenny",
    "Lara",                  "Mario Girl",            "Ben",                   "Penguin Girl",
    "Phoenix Girl",          "Popstar",               "Pumpkin",               "Rainbow Girl",
    "Rapper",                "Scorpion",              "Spartan",               "Zues",
};
constexpr std::string_view kMonsters[] = {
    "Yeti",                  "Werewolf",              "Red Dragon",            "Naga",
    "Mummy",                 "Minotaur",              "Magma Golem",           "Loch Ness Monster",
    "Kraken",                "King Kong",             "Hydra",                 "Gremlin",
    "Gorgon",                "Gnoll",                 "Gargoyle",              "Frankenstein",
    "Echidna",               "Cyclops",               "Cthulhu",               "Chupacabra",
    "Chimera",               "Cerberus",              "Basilisk",              "Alien",
};
constexpr std::string_view kSport[] = {
    "Ballplayer",            "Athletic Artist",       "Boxer",                 "Baseball Player Girl",
    "Fighter",               "Boxer Girl",            "Footballer",            "Cheerleader",
    "Golfer",                "Girl Football Player",  "Hockey Player",         "Karate Girl",
    "Karate Guy",            "Martial Artist",        "NFL Player",            "Racer Girl",
    "Parkour Guy",           "Skater Girl",           "Skateboarder",          "Snowboard Girl",
    "Snowboarder",           "Soccer Girl Player",    "Speed Racer",           "Volleyball Player",
};
// Blanks count in an id but not in the term made from it: "Step Sister" is looked up as
// "SKIN_StepSister", and shown as "Step Sister" if there is no such term.
constexpr std::string_view kFamily[] = {
    "Father",                "Mother",                "Son",                   "Daughter",
    "Baby",                  "Grandfather",           "Grandmother",           "Uncle",
    "Aunt",                  "Brother",               "Sister",                "Wife",
    "Husband",               "Cousin",                "SisterInLaw",           "BrotherInLaw",
    "Nephew",                "Niece",                 "Grandson",              "Granddaughter",
    "Groom",                 "Bride",                 "Step Sister",           "Step Brother",
};
constexpr std::string_view kAnimal[] = {
    "Bizon",                 "Boar",                  "Fox",                   "Frog",
    "Giraffe",               "Hippo",                 "Iguana",                "Lemur",
    "Lion",                  "Monkey",                "Owl",                   "Panda",
    "Parrot",                "Racoon",                "Rhino",                 "Shark",
    "Squirrel",              "Toucan",                "Turtle",                "Walrus",
    "Wasp",                  "Zebra",                 "Koala",                 "Panther",
};
// Only 16 skins. The longer ids "Halloween Pumpkin" and "Halloween Frankenstein" stay distinct
// from "Pumpkin" in kMisc and "Frankenstein" in kMonsters; "Pirate" differs from the default
// "pirate" by case alone.
constexpr std::string_view kHalloween[] = {
    "Clown",                 "Joker",                 "Skull",                 "Halloween Pumpkin",
    "Mask",                  "Halloween Frankenstein","Saw",                   "Ghost",
    "Santa Muerte",          "Rose Witch",            "Green Witch",           "Buffoon",
    "Adams",                 "Death Angel",           "Harley Queen",          "Pirate",
};
// 18 skins, so the last place is 17. Code that walks a pack must ask for its size and not count on
// 24.
constexpr std::string_view kAchiever[] = {
    "Man Carpenter",         "Woman Carpenter",       "Man Hunter",            "Woman Hunter",
    "Man Farmer",            "Woman Farmer",          "Man Taster",            "Woman Taster",
    "Man Miner",             "Woman Miner",           "Man Warrior",           "Woman Warrior",
    "Man Wizard",            "Woman Wizard",          "Man Digger",            "Woman Digger",
    "Man Super",             "Woman Super",
};
// clang-format on

struct Row {
  std::string_view id;
  // Views one of the tables above, which last as long as the program, and takes its length from
  // it: 24, 16 or 18.
  std::span<const std::string_view> skins;
};
// The order here is the order of _all, and so of the offer after Reset. The default pack must stay
// first: DefaultSkinPack() returns the front of _all, and UpdateAvailableSkinPacks searches only
// behind it.
constexpr Row kCatalogue[] = {
    {SkinPack::kDefaultId, kDefault},
    {"christmas", kChristmas},
    {"valorak", kValorak},
    {"futuristic", kFuturistic},
    {"cartoon", kCartoon},
    {"medieval", kMedieval},
    {"misc", kMisc},
    {"monsters", kMonsters},
    {"sport", kSport},
    {"family", kFamily},
    {"animal", kAnimal},
    {"halloween", kHalloween},
    {"achiever", kAchiever},
};

}  // namespace

// Made at the first call and never deleted, so references to it still hold while other static
// objects are destroyed at exit.
SkinPackSet& SkinPackSet::Instance() {
  static auto& instance = *new SkinPackSet;
  return instance;
}

SkinPackSet::SkinPackSet() {
  // The vector may move its packs as it grows, so pointers into it can be taken only after this
  // loop, as Reset does.
  for (const Row& row : kCatalogue) _all.emplace_back(row.id, row.skins);
  Reset();
}

// Can be called again at any time: packs and skins are written over where they stand, so pointers
// to them keep their target. A pack's own Id, Name and picture are left as they are.
void SkinPackSet::Reset() {
  _offered.clear();
  for (SkinPack& pack : _all) {
    _offered.push_back(&pack);
    for (Skin& skin : pack.Skins) {
      // A fresh Skin brings back the defaults, such as a price of 100, listed and not sold, and
      // Name equal to Id. A field added to Skin is thus reset too. The temporary has its own copy
      // of the id before the old one is overwritten.
      skin = Skin(skin.Index, skin.Id);
      // Compared by address, so it holds for the front of _all alone.
      skin.IsUnlocked = &pack == &DefaultSkinPack();
    }
  }
}

SkinPack& SkinPackSet::GetSkinPackAt(int index) {
  // With three packs on offer 0 to 2 are valid; -1 and 3 both give the default pack, so a stale or
  // foreign index still yields something to show.
  return index >= 0 && index < std::ssize(_offered) ? *_offered[static_cast<size_t>(index)] : DefaultSkinPack();
}

// Searches the offer, not _all: a pack of the catalogue that is not on offer gives nullptr like an
// unknown id.
SkinPack* SkinPackSet::GetSkinPackById(std::string_view id) const {
  const auto found = std::find_if(_offered.begin(), _offered.end(), [&](SkinPack* pack) { return pack->Id == id; });
  return found == _offered.end() ? nullptr : *found;
}

int SkinPackSet::GetSkinPackIndex(const SkinPack& pack) const {
  // Goes by id, so a pack object from another set is found as well. For a pack not on offer the
  // inner search gives nullptr, which _offered never holds, and the result is 0, the default
  // pack's place.
  const auto found = std::find(_offered.begin(), _offered.end(), GetSkinPackById(pack.Id));
  return found == _offered.end() ? 0 : static_cast<int>(found - _offered.begin());
}

// Builds the offer anew from the ids. For "sport", "default", "misc" it becomes default, sport,
// misc, so "sport" moves from index 8 in the full list to 1. An index taken before the call may
// name another pack after it.
void SkinPackSet::UpdateAvailableSkinPacks(std::span<const std::string_view> soldIds) {
  _offered = {&DefaultSkinPack()};
  for (std::string_view id : soldIds) {
    // Starts behind the default pack, which is already in the list; otherwise "default" among the
    // ids would enter it a second time.
    const auto pack = std::find_if(_all.begin() + 1, _all.end(), [&](const SkinPack& each) { return each.Id == id; });
    // An id that the catalogue does not know is passed over.
    if (pack != _all.end()) _offered.push_back(&*pack);
  }
}
