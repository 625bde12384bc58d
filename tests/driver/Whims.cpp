/*
 * Makes up the next thing that a random player does. Draw picks a row of a table by its weight,
 * lets a Blanks fill what stands in braces, and cuts the result into single steps at the
 * semicolons. Each whim has a Blanks of its own, so names and places agree within a whim and
 * differ between whims. All chance comes from the Randomizer handed in, so equal seeds give equal
 * steps as long as the player's place, the screen and the lists of items, blocks and mobs are
 * equal too.
 */
#include "driver/Whims.h"

#include <fmt/format.h>
#include <fmt/ranges.h>

#include <array>
#include <iterator>
#include <map>
#include <span>
#include <sstream>
#include <string_view>

#include "core/settings/Constants.h"
#include "engine/Errors.h"
#include "engine/drawing/Graphics.h"
#include "entities/EntityList.h"
#include "player/Player.h"
#include "world/Block.h"
#include "world/blocks/BlockIds.h"
#include "world/items/Item.h"
#include "world/items/ItemSet.h"

namespace {

// A weight counts only against the sum of its own table: a row of 5 in a table of 50 comes up once
// in ten draws. Rows can thus be added without touching the others, though each makes the rest a
// little rarer.
struct Whim {
  int weight;
  const char* steps;
};

// Steps of journeys, with ";" between them. In braces stands what chance fills in: "2..5" is a number, "A|B" one of the
// two, and a name is what Draw knows; within a whim it stays the same. x, y and z are a block near the player.
// clang-format off
constexpr Whim kInAWorld[] = {
    // ---- Fingers and keys, in any order ----
    {40, "finger down {0..2} {pixel}"},
    {30, "finger move {0..2} {pixel}"},
    {50, "finger up {0..2} {pixel}"},
    {20, "key down {W|W|A|S|D|Space|Left Shift}"},
    {30, "key up {W|A|S|D|Space|Left Shift}"},
    {10, "key {F|F|1|2|3|4|5|6|7|8|9}"},
    {5,  "wheel {-3..3}"},
    {20, "touch {pixel} for {1..30} frames"},
    {10, "drag {pixel} to {pixel2} in {1..40} frames"},
    {10, "finger down 0 {pixel}; finger down 1 {pixel2}; wait {1..40} frames; finger up 0 {pixel2}; finger up 1 {pixel}"},

    // ---- Looking, going, digging ----
    {20, "look {0..359} {-89..89}"},
    {20, "look at {x} {y} {z}"},
    {15, "key down W; key down Space; wait {1..4} seconds; key up Space; key up W"},
    {10, "look at {x} {y} {z}; finger down 0 {middle}; wait {1..9} seconds; finger up 0 {middle}"},
    {1,  "finger down 0 {middle}; wait {10..40} seconds"},
    {2,  "go to {x} {y} {z}"},

    // ---- Things ----
    {40, "give {item} {1..9}; hold {item}; tap {x} {y} {z}; tap {x+1} {y} {z}"},
    {20, "give {item}; hold {item}; look at {x} {y} {z}; touch {middle} for {1..5} seconds"},
    {10, "give {item}; wear {item}"},
    {10, "craft {item}"},
    {10, "tap {x} {y} {z}; tap {x} {y} {z}; tap {x} {y} {z}"},
    {5,  "give BOW; give ARROW 9; hold BOW; touch {middle} for {1..3} seconds"},
    {5,  "hunger {0..20}"},

    // ---- Blocks in odd places ----
    {20, "put {block} {x} {y} {z}"},
    {10, "put {block} data {0..15} {x} {y} {z}"},
    {5,  "put {block} {x} {y} {z} to {x+3} {y+2} {z+3}"},
    {5,  "put 0 {x} {y} {z} to {x+4} {y+4} {z+4}"},
    {5,  "put {8|10|12|13} {x} {y+6} {z} to {x+2} {y+7} {z+2}"},
    {10, "go to {x} {y+1} {z-3}; give WOOD_DOOR; hold WOOD_DOOR; tap {x} {y} {z}; tap {x} {y+1} {z}; tap {x} {y+1} {z}"},
    {5,  "put 61 {x} {y} {z}; put into {x} {y} {z} slot 0 {item} {1..9}; put into {x} {y} {z} slot 1 COAL 5"},
    {5,  "put 54 {x} {y} {z}; put into {x} {y} {z} slot {0..26} {item} {1..9}; tap {x} {y} {z}"},
    {5,  "put into {x} {y} {z} slot {0..30} {item}; take from {x} {y} {z} slot {0..30}"},
    {5,  "put 46 {x} {y} {z} to {x+6} {y} {z}; put 61 {x} {y} {z+1} to {x+2} {y} {z+1}; put 54 {x+3} {y} {z+1};"
         "put 246 {x+4} {y} {z+1} to {x+6} {y} {z+1}; light {x+1..6} {y} {z}; wait {0..3} seconds"},

    // ---- Others ----
    {5,  "spawn {mob} {x} {y+2} {z}"},
    {5,  "spawn {mob} {x} {y+1} {z}; look at {x} {y+1} {z}; touch {middle} for 3 frames; touch {middle} for 3 frames"},
    {4,  "spawn {mob} {x} {y+1} {z}; give {item} 3; hold {item}; tap the {mob} {1..3} times"},
    {3,  "spawn {mob} {x} {y+1} {z}; spawn {mob} {x+1} {y+1} {z}; feed every {mob}; wait {1..5} seconds"},
    {2,  "spawn {baby} {x} {y+1} {z}; let every {baby} come of age"},
    {2,  "spawn {pet} {x} {y+1} {z}; give Bone 9; give RAW_FISH 9; hold {Bone|RAW_FISH}; tap the {pet} {1..5} times"},
    {3,  "spawn {horse} {x} {y+1} {z}; give Saddle; {hold Saddle|hold nothing}; tap the {horse}; hold nothing; tap the {horse}"},
    {2,  "hurt every {mob} {1..20}"},
    {1,  "hurt every {horse} 20"},

    // ---- Whatever is on the screen; the toolbox's windows must keep the count of all items ----
    {15, "press anything; press anything; press anything"},
    {8,  "give {item} {1..64}; give {WOOD|STICK|IRON_INGOT|COAL} {1..64}; press Hotkeys/Bag; {rummage}"},
    {12, "give {item} {1..64}; give {COAL|IRON|COBBLESTONE|WOODEN_PLANKS} {1..64}; put {54|58|61} {x} {y} {z};"
         "go to {x} {y+1} {z}; tap {x} {y} {z}; {rummage}"},
    {3,  "key Escape; wait 10 frames; {rummage}"},

    // ---- Life and death ----
    {5,  "hurt {1..30}"},
    {3,  "hurt 100; wait {0..90} frames; {press DieWnd/Respawn|set resurrections 1; press DieWnd/Resurrect|leave; come back}"},
    {2,  "back to the game; wait 8 frames; key up Left Shift; wait 2 frames; key Left Shift;"  // off the horse: it would stay in rock
         "go to {x} {-30..160} {z}"},
    {10, "press DieWnd/Respawn"},

    // ---- Time, windows, settings, the program itself ----
    {5,  "time {0..23} {0..59}"},
    {10, "key {Escape|E}; finger up {0..2} {pixel}; wait {0..60} frames; key Escape"},
    {2,  "set radius {1..7}"},
    {1,  "set texture pack {0..3}"},
    {2,  "set language {language}"},
    {2,  "set {split controls|invert y|autojump} {0|1}"},
    {3,  "pause for {0..60} frames"},
    {1,  "screenshot whim"},

    // ---- Leaving in the middle of it ----
    {4,  "open the menu; wait 10 frames; stop the clock; wait 4 seconds;"  // who is dying leaves its loot
         "wait until tasks = 0; wait 2 frames; wait until tasks = 0;"  // a respawn moves the land first, then the player
         "remember; leave; come back; expect what has changed = nothing"},
    {3,  "leave; open {world}"},
};

// The ways out of a world and into its windows, and the others in a room.
constexpr Whim kAroundAWorld[] = {
    {10, "regain control"},
    {6,  "regain control; press HUD/Menu; press anything"},
    {3,  "regain control; press HUD/Menu; press GameMenuWnd/Options; {rummage}"},
    {4,  "regain control; press HUD/Store; wait while busy; {rummage}"},
    {2,  "regain control; press HUD/Store; wait while busy; press anything; hurt {3|100}"},
    {4,  "regain control; press HUD/Store; wait while busy; press StoreWnd/MoreCoins; wait while busy; press StoreWnd/{coins1|free_coins};"
         "press FreeCoinsWnd/sponsored_video; {pop up Hello|feel a blow|lose the link|pause for 9 frames}"},
    {2,  "regain control; press RemoveAds; wait while busy; {rummage}"},
    {3,  "regain control; hurt 100; wait 30 frames; press DieWnd/{Resurrect|Buy}; press DialogWnd/Ok; wait while busy; {rummage}"},
    {6,  "{clearing}; give {item} 9; put {54|58|61} {x} {y+1} {z}; hold nothing; tap {x} {y+1} {z}; {rummage}"},
    {2,  "{clearing}; give STICK 9; put 58 {x} {y+1} {z}; hold nothing; tap {x} {y+1} {z}; press CraftWnd/Tools;"
         "press recipe {GOLD_PICKAXE|DIAMOND_PICKAXE}; press CraftWnd/Craft; press BuyItemWnd/Buy; wait while busy; {rummage}"},
    {2,  "regain control; press Hotkeys/Bag; press InventoryWnd/{Armor|Craft}; {rummage}"},
    {3,  "{clearing}; give 245; hold 245; tap {x} {y} {z}; wait 10 frames; type {text}; key Return; type {text}"},
    {3,  "{clearing}; give ItemSet_BED; hold ItemSet_BED; tap {x} {y} {z}; time 23 0; tap {x} {y+1} {z}; wait {0..4} seconds"},
    {1,  "set debug mode 1; regain control; key /; wait 10 frames; type {command}; key Return; set debug mode {0|0|1}"},
};

// The name {other} is drawn once for a whim, so whoever walks to the block is also the one who
// then digs or rests. A choice such as {digs|rests} may hold a whole step, as in the first row.
constexpr Whim kInARoom[] = {
    {6,  "regain control; {press HUD/Chat|key T}; wait 10 frames; type {text}; {key Return|press anything}"},
    {4,  "regain control; press HUD/Players; {rummage}"},
    {3,  "regain control; press HUD/Menu; press GameMenuWnd/{ReportMap|PlayersList|ClearChat}; type {text}; press anything"},
    {6,  "other {other} follows"},
    {6,  "other {other} says {text}"},
    {4,  "other {other} goes to {x} {y} {z} facing {0..359}; other {other} {digs|rests}"},
    {4,  "other {other} puts {block} {x} {y} {z} to {x+2} {y+2} {z}"},
    {2,  "other {other} is now {name} in skin {0..320}"},
    {2,  "other {other} leaves"},
    {2,  "pop up {text}"},
    {1,  "lose the link; regain the link; wait for the link"},
};

// Whatever shows.
constexpr Whim kAnywhere[] = {
    {120, "press anything; wait while busy"},
    {30, "press anything"},
    {12, "rest finger 1 on anything; rest finger 2 on anything; wait {1..3} frames; lift finger 1; wait {0|0|1|5} frames; lift finger 2"},
    {6,  "rest finger 1 on anything; wait 1 frame; lift finger 1; wait 1 frame; rest finger 1 on anything; wait 1 frame; lift finger 1"},
    {5,  "rest finger 1 on anything; wait 2 frames; {key Escape|press anything|pause for 5 frames|key Return}; lift finger 1"},
    {14, "type {text}"},
    {6,  "type {name}; key Return"},
    {6,  "key {Return|Tab|Backspace|Delete|Home|End|Left|Right|Up|E|T}"},
    {10, "key Escape"},
    {3,  "key Escape; key Escape; key Escape"},
    {6,  "touch {pixel} for {1..30} frames"},
    {8,  "drag {pixel} to {pixel2} in {1..40} frames"},
    {3,  "wheel {-9..9}"},
    {3,  "wait {1..6} seconds"},
    {6,  "pause for {0..120} frames"},
    {2,  "press RemoveAds"},
    {1,  "run low on memory"},
    {3,  "{pop up Hello|feel a blow}"},
    {2,  "lose the link"},
    {1,  "lose the link silently"},
    {1,  "lose the link; regain the link"},
};

// From the main menu to where chance alone would seldom lead.
constexpr Whim kErrands[] = {
    {5,  "press MainMenu/SinglePlayer; {no rating}; press SinglePlayerWnd/NewGame; type {name}; press NewGameWnd/{Creative|Survival};"
         "press NewGameWnd/{Map|Mobs}; press Popup/{0..2}; press NewGameWnd/Ok; press DialogWnd/Ok; {load}"},
    {5,  "press MainMenu/SinglePlayer; {no rating}; press SinglePlayerWnd/0000{0..3}; {load}"},
    {2,  "press MainMenu/SinglePlayer; {no rating}; press SinglePlayerWnd/0000{0..5}/Delete; press DialogWnd/Ok"},
    {1,  "make old world Old{1..9} of {9|60} chunks; press MainMenu/SinglePlayer; {no rating}; press SinglePlayerWnd/00000; {load}"},
    {3,  "{to the rooms}; press MultiPlayerWnd/Upload; retype CreateRoomWnd/Name {name}{0..9}; press CreateRoomWnd/{Name|Name|ReadOnly|Password};"
         "type sesame; press CreateRoomWnd/Ok; {load}"},
    {5,  "{to the rooms}; press MultiPlayerWnd/{Online|Entrance|Rating|Rating}/0000{0|0|1}; retype InputWnd/Input sesame; press InputWnd/Ok; {load}"},
    {2,  "{to the rooms}; press MultiPlayerWnd/Search; type {name}; press SearchWnd/Ok; wait while busy; press anything"},
    {1,  "other Cy hosts Museum{0..999999} read-only on map {1..9}"},
    {3,  "press MainMenu/Store; {give a name}; press StoreWnd/MoreCoins; wait while busy; press StoreWnd/coins{1..3}; press TestTillWnd/{Buy|Buy|Fail}"},
    {2,  "press MainMenu/Store; {give a name}; press StoreWnd/MoreCoins; wait while busy; press StoreWnd/free_coins; press anything; wait {1..6} seconds"},
    {2,  "press MainMenu/Store; {give a name}; {rummage}"},
    {3,  "press MainMenu/Skin; {give a name}; press SkinListWnd/Packs; press Popup/{0..12}; press SkinListWnd/{000|003|Export|BuyPack}; {rummage}"},
    {2,  "press MainMenu/Options; {rummage}"},
    {2,  "press MainMenu/Options; press OptionsWnd/MultiplayerTab; press OptionsWnd/ParentalControl; retype Password sesame; retype Confirm sesame;"
         "retype ParentalControlInputWnd/Input sesame; key Return; {rummage}"},
    {1,  "press MainMenu/ProblemReport; retype ProblemReportWindow/Email {text}; retype ProblemReportWindow/Message {text}; press anything"},
    {3,  "{rummage}"},
};

// Steps that several whims share.
constexpr std::pair<std::string_view, const char*> kPhrases[] = {
    {"clearing", "regain control; press DieWnd/Respawn; regain control; put 1 {x-1} {y} {z-2} to {x+1} {y} {z+3};"
                 "put 0 {x-1} {y+1} {z-2} to {x+1} {y+3} {z+3}; go to {x} {y+1} {z+2}"},
    {"no rating", "press DialogWnd/Cancel"},
    {"give a name", "wait 8 frames; retype InputWnd/Input Ann; press InputWnd/Ok; wait while busy"},
    {"to the rooms", "press MainMenu/MultiPlayer; {no rating}; {give a name}"},
    {"load", "wait while busy; press PlaceholderAdWnd/Close; wait while busy"},
};

// Some of these meet names used elsewhere: Home is also in kWorlds, Old1 is one that the errand
// with old worlds can make, and sesame is the password that the errands type. So chance can hit on
// a name that is taken, or on the right password.
constexpr const char* kNames[] = {"Ann", "Home", "Hut", "Museum", "sesame", "Old1", "Home_temp", "x"};
// Awkward input for any field: markup, path characters, format signs, other scripts, a very long
// word. No text may hold a semicolon, because the whim is split at semicolons after the filling
// and the rest would become a step. Braces do no harm: what was filled in is not searched again,
// so "{0} {" is typed as it stands.
constexpr const char* kTexts[] = {
    "Ann", "sesame", "mum@example.org", "1234", "Hütte", "城の門", "🙂", "../..", "a/b\\c:*?", ".", "{0} {", "%s%n", "'\"<&>", "[FF0000]red[u]",
    "[-][/u][", "Bob> hello", "WWWWWWWWWWWWWWWWWWWWWWWWWWWWWWWWWWWWWWWWWWWWWWWWWWWWWWWWWWWWWWWWWWWWWWWWWWWWWWWWWWWWWWWW and so on"};
// clang-format on

// "open" knows which are there already.
constexpr const char* kWorlds[] = {"world Home seed 12", "flat world Field", "creative world Castle seed 3",
                                   "creative flat world Garden"};

// Picks each item with the same chance, so an item listed twice comes up twice as often. The list
// must not be empty. What comes back can be a reference into the list, so a caller that passes a
// temporary has to copy the result within the same statement.
template <typename Items>
decltype(auto) OneOf(Randomizer& random, const Items& items) {
  return items[static_cast<size_t>(random.Next(static_cast<int32_t>(std::size(items))))];
}

// Cuts the text at the separator and drops the blanks before each part, so "look 0 0; key E" gives
// "look 0 0" and "key E". A separator at the very end adds no empty part, but two in a row do.
// Blanks before a separator stay.
std::vector<std::string> Split(const std::string& text, char separator) {
  std::vector<std::string> parts;
  std::istringstream rest(text);
  for (std::string part; std::getline(rest >> std::ws, part, separator);) parts.push_back(part);
  return parts;
}

// ---- What stands in braces ----

class Blanks {
 public:
  // Holds on to the caller's generator instead of a copy, so that the next whim carries on where
  // this one stopped.
  explicit Blanks(Randomizer& random) : _random(random) {}

  // Works from left to right and copies what stands between the braces. Each opening brace needs a
  // closing one after it, and braces cannot be nested, since the first closing one ends the blank.
  std::string Fill(std::string_view text) {
    std::string filled;
    while (true) {
      const size_t open = text.find('{'), close = text.find('}');
      filled += text.substr(0, open);
      // With no brace left, substr has just added the whole rest, so nothing is missing.
      if (open == text.npos) return filled;
      filled += Find(std::string(text.substr(open + 1, close - open - 1)));
      // Cutting off the closing brace as well matters: the next search starts at the front and
      // would otherwise find this one again.
      text.remove_prefix(close + 1);
    }
  }

 private:
  // The order of the tests decides what a blank means. Choices come first, as they may contain
  // anything else; ranges come before coordinates and must not begin with a letter, so that
  // "x+1..6" is left for Coordinate. Only what reaches the end is remembered; choices and ranges
  // are drawn anew each time they occur.
  std::string Find(const std::string& blank) {
    // Repeating an alternative raises its chance: {0|0|1} gives 0 twice in three times. The
    // alternatives are taken as they stand, so a name such as item would not be filled in here.
    // The string is copied out before the temporary list dies.
    if (blank.find('|') != blank.npos) return OneOf(_random, Split(blank, '|'));
    for (const auto& [name, steps] : kPhrases) {
      // The phrase is filled by the same Blanks, so the ground that "clearing" lays is at the very
      // x, y and z that the rest of the whim uses. Phrases may use others, as "to the rooms" does,
      // but never themselves, or this would not end.
      if (name == blank) return Fill(steps);
    }
    if (const size_t dots = blank.find(".."); dots != blank.npos && !std::isalpha(blank[0])) {
      // The first stoi stops at the dots: "-30..160" gives -30, then 160 from behind them. Next
      // leaves out its upper end, hence the 1 added: "0..2" can be 0, 1 or 2.
      return std::to_string(_random.Next(std::stoi(blank), std::stoi(blank.substr(dots + 2)) + 1));
    }
    // Anything that begins with x, y or z is taken for a coordinate, so no name that Draw knows
    // may begin with one of these.
    if (blank[0] >= 'x' && blank[0] <= 'z') return std::to_string(Coordinate(blank));
    // The first draw is kept under the full name, so "spawn {mob}" and a later "feed every {mob}"
    // mean the same kind.
    if (!_drawn.contains(blank)) _drawn[blank] = Draw(blank);
    return _drawn[blank];
  }

  // "x", "x+3", "x+1..6"
  int Coordinate(const std::string& blank) {
    // The place is drawn when first asked for and then kept, so x, y and z in all steps of the
    // whim mean one block, even if the player moves meanwhile.
    if (!_hasPlace) _place = NearPlayer();
    _hasPlace = true;
    const int own = blank[0] == 'x' ? _place.x : blank[0] == 'y' ? _place.y : _place.z;
    if (blank.size() == 1) return own;
    const size_t dots = blank.find("..");
    // The sign is read along with the number: "x+3" gives 3 and "z-2" gives -2. For "x+1..6" it
    // stops at the dots, so with x at 10 the result lies from 11 to 16.
    const int from = std::stoi(blank.substr(1));
    return own + (dots == blank.npos ? from : _random.Next(from, std::stoi(blank.substr(dots + 2)) + 1));
  }

  // Stays within 4 blocks to each side and 2 up or down, which keeps most targets near the player.
  // Without a player it counts from the origin, so a whim with coordinates can still be filled.
  Vector3i NearPlayer() {
    constexpr int kNear = 4;
    const auto step = [this] { return _random.Next(-kNear, kNear + 1); };
    const Player* player = Player::Instance();
    const Vector3i own = player ? player->Position3i() : Vector3i::Zero;
    // Drawn one after another, not as arguments of the constructor, where the compiler may choose
    // the order and the same seed could give another place.
    const int x = step(), y = _random.Next(-2, 3), z = step();
    return own + Vector3i(x, y, z);
  }

  // Gives a fresh value at every call; that it stays the same within a whim is the work of Find.
  std::string Draw(const std::string& name) {
    // Items and blocks are given as ids, so each can be named without knowing how the steps spell
    // it.
    if (name == "item") return std::to_string(OneOf(_random, ItemSet::All())->Id());
    if (name == "block") return std::to_string(DrawBlock());
    if (name == "mob") return DrawMob();
    if (name == "baby") return OneOf(_random, std::array{"Calf", "Foal", "Wolfling", "OstrichBaby"});
    if (name == "pet") return OneOf(_random, std::array{"Wolf", "Ocelot"});
    // Horse stands here twice, so it comes up two times in three and Foal once. Bob is favoured
    // over Cy below in the same way.
    if (name == "horse") return OneOf(_random, std::array{"Horse", "Horse", "Foal"});
    // One blank becomes 3 to 14 steps, joined by semicolons that are split along with those of the
    // table.
    if (name == "rummage")
      return fmt::format("{}", fmt::join(std::vector<std::string>(size_t(_random.Next(3, 15)), "press anything"), ";"));
    if (name == "world") return OneOf(_random, kWorlds);
    if (name == "name") return OneOf(_random, kNames);
    if (name == "text") return OneOf(_random, kTexts);
    if (name == "language") return std::string(OneOf(_random, Constants::Languages).code);
    if (name == "other") return OneOf(_random, std::array{"Bob", "Bob", "Cy"});
    // Commands and arguments are paired blindly, so senseless ones such as "/hunger pig" turn up
    // beside sound ones.
    if (name == "command") return Fill("{/spawn|/giveme|/hunger} {pig|1|3 5 0|300|nothing}");
    if (name == "middle") return fmt::format("{} {}", Graphics::Width() / 2, Graphics::Height() / 2);
    // Only the beginning is compared, so {pixel} and {pixel2} both end here. As Find remembers
    // them under their full names, they are two points, and a drag can go from one to the other.
    if (name.starts_with("pixel")) {
      // The ends are left out, so the point lies on the screen: at a width of 800, x is at most
      // 799.
      const int x = _random.Next(Graphics::Width()), y = _random.Next(Graphics::Height());
      return fmt::format("{} {}", x, y);
    }
    // A misspelt name in a table is noticed only when chance picks its row, not when the program
    // is built or started.
    throw ArgumentError("name", "A whim asks for {" + name + "}");
  }

  // Draws again until an id fits, so every block that fits has the same chance, however the gaps
  // lie. Id 0 is never drawn; the whims that want it write it out.
  int DrawBlock() {
    while (true) {
      const int id = _random.Next(1, BlockSet::StubBlockId);
      // A block that loads as another would differ after leaving and coming back, and the whim
      // that expects no change would fail through no fault of the game.
      const bool isOld =
          id == BlockSet::OPENED_WOOD_DOOR_ID || id == BlockSet::OPENED_IRON_DOOR_ID;  // loads as another
      if (BlockSet::IsPresent(id) && !isOld) return id;
    }
  }

  // The list is gathered from the game's own entities, so a new kind of mob takes part without a
  // change here. Those of other types are left out.
  std::string DrawMob() {
    std::vector<std::string_view> mobs;
    for (const EntityList::Kind& kind : EntityList::AllEntities()) {
      if (kind.type.Is(EntityType::Mob)) mobs.push_back(kind.id);
    }
    // The list holds only views, so the chosen name is copied into a string of its own.
    return std::string(OneOf(_random, mobs));
  }

  Randomizer& _random;
  // What each name has stood for since this whim began; a new whim starts empty.
  std::map<std::string, std::string> _drawn;
  Vector3i _place;
  bool _hasPlace = false;
};

// The kind serves as an index, so the tables must stand in the order of Whims::Kind, and a new
// kind needs its table at the same position.
std::span<const Whim> TableOf(Whims::Kind kind) {
  const std::span<const Whim> tables[] = {kInAWorld, kAroundAWorld, kInARoom, kAnywhere, kErrands};
  return tables[size_t(kind)];
}

}  // namespace

// The tables are summed afresh at each call, so no total has to be kept in step with the weights.
std::vector<std::string> Whims::Draw(Kind kind, Randomizer& random) {
  int total = 0;
  for (const Whim& whim : TableOf(kind)) total += whim.weight;
  // The number falls into the stretch of one row. With 11 among the errands, the first two rows
  // take off 5 each, and the 1 that is left is below the third row's 2, so that row is chosen. As
  // the number is less than the total, the walk ends within the table.
  int left = random.Next(total);
  const Whim* whim = TableOf(kind).data();
  while (left >= whim->weight) left -= whim++->weight;
  // Filling comes before splitting, because phrases and {rummage} bring semicolons of their own.
  return Split(Blanks(random).Fill(whim->steps), ';');
}

// Draws from the same list as the blank {world}, so a play starts in one of the worlds that its
// whims can later return to.
std::string Whims::DrawWorld(Randomizer& random) {
  return OneOf(random, kWorlds);
}
