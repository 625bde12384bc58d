// Plays as somebody does who never plays nicely: everything at once, in odd places, for too long, and away in the
// middle of it. What he does are steps of journeys, drawn from a table of whims; a new whim is one more row.
//
//   play at random for 10 minutes
//
// The same --seed leads to the same play. It ends at the first thing that goes wrong and tells the last steps. All of
// them lie beside the journey's pictures, as a journey that leads there again.

#include <fmt/format.h>
#include <fmt/ranges.h>

#include <algorithm>
#include <array>
#include <charconv>
#include <deque>
#include <filesystem>
#include <fstream>
#include <iterator>
#include <map>
#include <numeric>
#include <sstream>
#include <string>
#include <string_view>
#include <vector>

#include "core/maths/Randomizer.h"
#include "driver/GameSteps.h"
#include "driver/Journey.h"
#include "engine/Errors.h"
#include "engine/Random.h"
#include "engine/Time.h"
#include "engine/drawing/Graphics.h"
#include "entities/EntityList.h"
#include "game/Game.h"
#include "player/Player.h"
#include "ui/Window.h"
#include "world/Block.h"
#include "world/items/Item.h"
#include "world/items/ItemSet.h"

namespace {

struct Whim {
  int weight;
  const char* steps;
};

// Steps of journeys, with ";" between them. In braces stands what chance fills in: "2..5" is a number, "A|B" one of the
// two, and a name is what Draw knows; within a whim it stays the same. x, y and z are a block near the player.
// clang-format off
constexpr Whim kWhims[] = {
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
    {2,  "set language {en|de|ru|ukr|it|tr|es|pt|fr|zh|ja|ko}"},
    {2,  "set {split controls|invert y|autojump} {0|1}"},
    {3,  "pause for {0..60} frames"},
    {1,  "screenshot whim"},

    // ---- Leaving in the middle of it ----
    {4,  "open the menu; wait 10 frames; stop the clock; wait 4 seconds;"  // who is dying leaves its loot
         "wait until tasks = 0; wait 2 frames; wait until tasks = 0;"  // a respawn moves the land first, then him
         "remember; leave; come back; expect what has changed = nothing"},
    {3,  "leave; open {world}"},
};
// clang-format on

// "open" knows which are there already.
constexpr const char* kWorlds[] = {"world Home seed 12", "flat world Field", "creative world Castle seed 3",
                                   "creative flat world Garden"};

template <typename Items>
decltype(auto) OneOf(Randomizer& random, const Items& items) {
  return items[static_cast<size_t>(random.Next(static_cast<int32_t>(std::size(items))))];
}

std::vector<std::string> Split(const std::string& text, char separator) {
  std::vector<std::string> parts;
  std::istringstream rest(text);
  for (std::string part; std::getline(rest >> std::ws, part, separator);) parts.push_back(part);
  return parts;
}

// ---- What stands in braces ----

class Blanks {
 public:
  explicit Blanks(Randomizer& random) : _random(random) {}

  std::string Fill(std::string_view text) {
    std::string filled;
    while (true) {
      const size_t open = text.find('{'), close = text.find('}');
      filled += text.substr(0, open);
      if (open == text.npos) return filled;
      filled += Find(std::string(text.substr(open + 1, close - open - 1)));
      text.remove_prefix(close + 1);
    }
  }

 private:
  std::string Find(const std::string& blank) {
    if (blank.find('|') != blank.npos) return OneOf(_random, Split(blank, '|'));
    if (const size_t dots = blank.find(".."); dots != blank.npos && !std::isalpha(blank[0])) {
      return std::to_string(_random.Next(std::stoi(blank), std::stoi(blank.substr(dots + 2)) + 1));
    }
    if (blank[0] >= 'x' && blank[0] <= 'z') return std::to_string(Coordinate(blank));
    if (!_drawn.contains(blank)) _drawn[blank] = Draw(blank);
    return _drawn[blank];
  }

  // "x", "x+3", "x+1..6"
  int Coordinate(const std::string& blank) {
    if (!_hasPlace) _place = NearPlayer();
    _hasPlace = true;
    const int own = blank[0] == 'x' ? _place.x : blank[0] == 'y' ? _place.y : _place.z;
    if (blank.size() == 1) return own;
    const size_t dots = blank.find("..");
    const int from = std::stoi(blank.substr(1));
    return own + (dots == blank.npos ? from : _random.Next(from, std::stoi(blank.substr(dots + 2)) + 1));
  }

  Vector3i NearPlayer() {
    constexpr int kNear = 4;
    const auto step = [this] { return _random.Next(-kNear, kNear + 1); };
    const Player* player = Player::Instance();
    const Vector3i own = player ? player->Position3i() : Vector3i::Zero;
    const int x = step(), y = _random.Next(-2, 3), z = step();
    return own + Vector3i(x, y, z);
  }

  std::string Draw(const std::string& name) {
    if (name == "item") return std::to_string(OneOf(_random, ItemSet::All())->Id());
    if (name == "block") return std::to_string(DrawBlock());
    if (name == "mob") return DrawMob();
    if (name == "baby") return OneOf(_random, std::array{"Calf", "Foal", "Wolfling", "OstrichBaby"});
    if (name == "pet") return OneOf(_random, std::array{"Wolf", "Ocelot"});
    if (name == "horse") return OneOf(_random, std::array{"Horse", "Horse", "Foal"});
    if (name == "rummage")
      return fmt::format("{}", fmt::join(std::vector<std::string>(size_t(_random.Next(3, 15)), "press anything"), ";"));
    if (name == "world") return OneOf(_random, kWorlds);
    if (name == "middle") return fmt::format("{} {}", Graphics::Width() / 2, Graphics::Height() / 2);
    if (name.starts_with("pixel")) {
      const int x = _random.Next(Graphics::Width()), y = _random.Next(Graphics::Height());
      return fmt::format("{} {}", x, y);
    }
    throw ArgumentError("name", "A whim asks for {" + name + "}");
  }

  int DrawBlock() {
    while (true) {
      const int id = _random.Next(1, BlockSet::StubBlockId);
      const bool isOld =
          id == BlockSet::OPENED_WOOD_DOOR_ID || id == BlockSet::OPENED_IRON_DOOR_ID;  // loads as another
      if (BlockSet::IsPresent(id) && !isOld) return id;
    }
  }

  std::string DrawMob() {
    std::vector<std::string_view> mobs;
    for (const EntityList::Kind& kind : EntityList::AllEntities()) {
      if (kind.type.Is(EntityType::Mob)) mobs.push_back(kind.id);
    }
    return std::string(OneOf(_random, mobs));
  }

  Randomizer& _random;
  std::map<std::string, std::string> _drawn;
  Vector3i _place;
  bool _hasPlace = false;
};

// ---- The play ----

class RandomPlay {
 public:
  RandomPlay() : _random(Random::Int(0, 1 << 24)), _played(Journey::PictureFolder() / "played.txt") {
    Do(fmt::format("chance {}", _random.Next(1 << 20)));  // so that the steps alone lead there again
  }

  void PlayFor(int frames) {
    if (!Player::Instance()) Do("open " + std::string(OneOf(_random, kWorlds)));
    while (_playedFrames < frames) {
      FollowWhim();
      Do(fmt::format("wait {} frames", _random.Next(1, 15)));
      if (IsOutOfTheGame() || _random.Next(4) == 0) Do("back to the game");
    }
  }

 private:
  // Pauses, or has pressed his way out of the world.
  static bool IsOutOfTheGame() {
    const Window* top = Window::Top();
    return !Player::Instance() || !Playing().IsPlaying() || (top && top->GetRole() == Window::Role::Modal);
  }

  void FollowWhim() {
    static const int total = std::accumulate(std::begin(kWhims), std::end(kWhims), 0,
                                             [](int sum, const Whim& whim) { return sum + whim.weight; });
    int left = _random.Next(total);
    const Whim* whim = kWhims;
    while (left >= whim->weight) left -= whim++->weight;
    Blanks blanks(_random);
    for (const std::string& step : Split(blanks.Fill(whim->steps), ';')) Do(step);
  }

  void Do(const std::string& step) {
    const int64_t start = Time::FrameCount();
    Try(step);
    if (Journey::CountFailures() > _failures) throw Error("Something went wrong" + Describe());
    if (step != "leave" && step != "back to the game") _playedFrames += Time::FrameCount() - start;
  }

  void Try(const std::string& step) {
    const auto start = _played.tellp();
    _played << " " << step << std::endl;  // at once, in case the program ends here
    _last.push_back(step);
    if (_last.size() > 20) _last.pop_front();
    try {
      Journey::Do(step);
    } catch (const Journey::NotPossibleError&) {
      _played.seekp(start) << "#";  // makes a comment of it
      _played.seekp(0, std::ios::end);
    } catch (const std::exception& error) {
      throw Error(error.what() + Describe());
    }
  }

  std::string Describe() const {
    std::string text = "\nThe last steps were:";
    for (const std::string& step : _last) text += "\n  " + step;
    return text;
  }

  Randomizer _random;
  const int _failures = Journey::CountFailures();
  std::ofstream _played;
  std::deque<std::string> _last;
  int64_t _playedFrames = 0;  // without those that wait for the disk
};

}  // namespace

static const Journey::Steps kSteps([] {
  Journey::AddStep("play at random for", [](Journey::Words& words) {
    std::filesystem::create_directories(Journey::PictureFolder());
    RandomPlay().PlayFor(words.NextFrames());
  });
});
