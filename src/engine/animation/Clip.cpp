/*
 * Turns the text of a clip file into a ClipSet and works out a channel's value at a given time.
 * ClipReader takes the text line by line: a clip line opens a clip, and the movements and calls
 * below it go into the clip opened last. Slopes are computed only when all lines are read, because
 * mirroring and borrowing still change the keys they depend on; Channel::At then relies on them.
 * Sets read from assets stay in one map for the whole process, so pointers into them can be kept.
 */
#include "engine/animation/Clip.h"

#include <algorithm>
#include <cctype>
#include <cmath>
#include <map>
#include <numbers>

#include "engine/Errors.h"
#include "engine/LineReader.h"

// ---- Movement between the keys ----

namespace {

// How fast a value passes a key between two others: not at all where it turns back, so that it never overshoots.
float SlopeBetween(float before, float after) {
  // The harmonic mean leans towards the slower side: 10 before and 30 after give 600 / 40 = 15,
  // not 20. The test also catches a 0 on either side, so the sum is never 0 where it divides.
  return before * after <= 0 ? 0 : 2 * before * after / (before + after);
}

// Sets each key's slope, axis by axis, from the rises on both sides of it. The times must strictly
// rise, as each rise divides by the time between two keys.
void SmoothOut(std::vector<Clip::Key>& keys, bool repeats) {
  const size_t count = keys.size();
  const auto rise = [&](size_t from) {
    return (keys[from + 1].value - keys[from].value) / (keys[from + 1].seconds - keys[from].seconds);
  };
  for (size_t i = 0; i < count; ++i) {
    const bool isEnd = i == 0 || i + 1 == count;
    keys[i].slope = Vector3(0);
    // An end key rests, unless the clip loops and closes on exactly the value it began with. Then
    // the last stretch counts as the one before the first key, and the first stretch as the one
    // after the last key. Both ends get the same slope, and the loop runs on without a halt.
    if (isEnd && (!repeats || count < 3 || keys.front().value != keys.back().value)) continue;
    const Vector3 before = rise(i == 0 ? count - 2 : i - 1), after = rise(i + 1 == count ? 0 : i);
    for (int axis = 0; axis < 3; ++axis) keys[i].slope[axis] = SlopeBetween(before[axis], after[axis]);
  }
}

}  // namespace

// Needs at least one key. Before the first and after the last key the value stays as it is there.
Vector3 Clip::Channel::At(float seconds) const {
  if (seconds <= keys.front().seconds) return keys.front().value;
  if (seconds >= keys.back().seconds) return keys.back().value;
  // The search ends within the keys, because the last one is known to lie later than this time.
  size_t next = 1;
  while (keys[next].seconds <= seconds) ++next;
  const Key &a = keys[next - 1], &b = keys[next];
  const float span = b.seconds - a.seconds;
  const float t = (seconds - a.seconds) / span, rest = 1 - t;
  // A cubic Hermite curve, which meets both keys with their slopes. Slopes are per second, so span
  // scales them to this stretch. Halfway between two resting keys, t = 0.5 gives half of a plus
  // half of b.
  return rest * rest * ((1 + 2 * t) * a.value + t * span * a.slope) +
         t * t * ((1 + 2 * rest) * b.value - rest * span * b.slope);
}

// ---- Reading ----

namespace {

// The value that leaves an object as it is, since sizes multiply while turns and moves are added.
Vector3 RestOf(Clip::Part part) {
  return Vector3(part == Clip::Part::Size ? 1 : 0);
}

void Put(Clip& clip, Clip::Channel channel) {
  // Keeps at most one channel for each object and part, so a later line replaces a borrowed
  // movement instead of adding to it.
  std::erase_if(clip.channels,
                [&](const auto& old) { return old.object == channel.object && old.part == channel.part; });
  clip.channels.push_back(std::move(channel));
}

void PutRightAndLeft(Clip& clip, Clip::Channel channel) {
  const std::string name = channel.object.substr(0, channel.object.size() - 1);
  channel.object = name + "Right";
  Put(clip, channel);
  channel.object = name + "Left";
  for (Clip::Key& key : channel.keys) {
    // The mirror image keeps the pitch and reverses yaw and roll: a roll of -20 on the right
    // becomes 20 on the left. A move reverses x alone, and a size stays. The slopes are still
    // unset here, so only values need this.
    if (channel.part == Clip::Part::Turn) key.value *= Vector3(1, -1, -1);
    if (channel.part == Clip::Part::Move) key.value.x = -key.value.x;
  }
  Put(clip, std::move(channel));
}

class ClipReader : public LineReader {
 public:
  ClipSet Read(std::string_view text) {
    ReadLines(text);
    for (Clip& clip : _set.clips) {
      // This also overwrites the slopes that came with borrowed keys, which belong to the other
      // clip's length and mode.
      for (Clip::Channel& channel : clip.channels) SmoothOut(channel.keys, clip.mode == Clip::Mode::Loop);
    }
    // Waits for the last line, so that a rule may stand above the clips it names.
    CheckRules();
    return std::move(_set);
  }

 private:
  void ReadLine(const std::string& first) override {
    if (first == "clip") return ReadClip();
    if (first == "use") return _used.push_back(&ClipSet::FromAsset("clips/" + Next<std::string>("The file") + ".txt"));
    const std::string second = Next<std::string>("What happens");
    if (second == "->") return ReadRule(first);
    if (_set.clips.empty()) Fail("A movement needs a clip above it");
    if (first == "call") return ReadCall(second);
    ReadChannel(first, second);
  }

  void ReadClip() {
    Clip clip;
    clip.name = Next<std::string>("The clip's name");
    clip.seconds = Next<float>("The clip's length");
    // Written as a negation so that NaN fails too. Borrowing divides by this length, and a looping
    // player uses up its frame time by it, which would never end at 0.
    if (!(clip.seconds > 0)) Fail("A clip needs a length above 0");
    // The words may come in different orders, but `with` takes the rest of the line, so a mode or
    // layer has to stand before it.
    for (std::string word; _words >> word;) {
      if (word == "loop") {
        clip.mode = Clip::Mode::Loop;
      } else if (word == "pingpong") {
        clip.mode = Clip::Mode::PingPong;
      } else if (word == "hold") {
        clip.mode = Clip::Mode::Hold;
      } else if (word == "with") {
        while (!IsAtEnd()) ReadBorrowed(clip);
      } else if (word == "layer") {
        clip.layer = Next<int>("The layer");
      } else {
        Fail("A clip has no \"" + word + "\"");
      }
    }
    _set.clips.push_back(std::move(clip));
  }

  void ReadBorrowed(Clip& clip) {
    const Clip& other = FindUsed(Next<std::string>("The other clip"));
    // Whatever does not begin with a letter is the share. In "Graze Wag 0.5", Graze is followed by
    // a W and counts fully, while Wag gets 0.5.
    const bool hasShare = !IsAtEnd() && !std::isalpha(_words.peek());
    const float share = hasShare ? Next<float>("How far it moves") : 1;
    for (Clip::Channel channel : other.channels) {
      for (Clip::Key& key : channel.keys) {
        // A key at 0.6 of a clip of 1.5 seconds moves to 0.8 in one of 2 seconds. The share is
        // measured from the rest value: at 0.5 a turn of 50 becomes 25, but a size of 1.1 becomes
        // 1.05.
        key.seconds *= clip.seconds / other.seconds;
        key.value = glm::mix(RestOf(channel.part), key.value, share);
      }
      Put(clip, std::move(channel));
    }
  }

  const Clip& FindUsed(const std::string& name) const {
    // Files are searched in the order of their use lines, and the first match wins. Clips of the
    // text being read are not found here.
    for (const ClipSet* set : _used) {
      for (const Clip& clip : set->clips)
        if (clip.name == name) return clip;
    }
    Fail("No file that is used has a clip \"" + name + "\"");
  }

  void ReadCall(const std::string& name) {
    Next<std::string>("\"at\"");
    _set.clips.back().calls.push_back({name, Next<float>("The time of the call")});
  }

  void ReadChannel(const std::string& object, const std::string& part) {
    static const std::map<std::string, Clip::Part> kParts = {
        {"turn", Clip::Part::Turn}, {"move", Clip::Part::Move}, {"size", Clip::Part::Size}};
    const auto known = kParts.find(part);
    if (known == kParts.end()) Fail("An object can turn, move or size, not \"" + part + "\"");

    Clip& clip = _set.clips.back();
    Clip::Channel channel{object, known->second, {}};
    if (Takes("swing")) {
      channel.keys = ReadSwing(clip.seconds, RestOf(channel.part));
    } else if (Takes("reach")) {
      channel.keys = ReadReach(clip.seconds, RestOf(channel.part));
    } else {
      channel.keys = ReadKeys();
    }
    // ReadKeys stops at the first thing that is no number, so anything left on the line is a
    // mistake.
    if (!IsAtEnd() || channel.keys.empty()) Fail("Expected keys like \"0.4: 30 0 0\"");
    object.ends_with('*') ? PutRightAndLeft(clip, std::move(channel)) : Put(clip, std::move(channel));
  }

  Vector3 NextValue() {
    Vector3 value;
    for (int axis = 0; axis < 3; ++axis) value[axis] = Next<float>("One of three values");
    return value;
  }

  std::vector<Clip::Key> ReadKeys() {
    std::vector<Clip::Key> keys;
    for (float seconds; _words >> seconds;) {
      if (Next<char>("A colon after the time") != ':') Fail("A colon is missing after a time");
      if (!keys.empty() && keys.back().seconds >= seconds) Fail("The times must rise");
      keys.push_back({seconds, NextValue(), {}});
    }
    return keys;
  }

  std::vector<Clip::Key> ReadSwing(float length, Vector3 rest) {
    constexpr int kKeysPerWave = 8;
    const Vector3 reach = NextValue(), middle = Takes("around") ? NextValue() : rest;
    // The options are looked for one after another, so they must be written in this order: around,
    // times, late.
    const int count = kKeysPerWave * (Takes("times") ? Next<int>("How often") : 1);
    const float late = Takes("late") ? Next<float>("How late") : 0;
    if (count <= 0) Fail("It must swing at least once");
    std::vector<Clip::Key> keys;
    for (int i = 0; i <= count; ++i) {
      // The remainder gives the first and last key the same phase and so exactly equal values,
      // which SmoothOut needs to close a loop. With "swing 0 0 9 around 0 0 -20 late 0.25" the
      // first key has the sine of -90 degrees, -1, and a roll of -20 - 9 = -29.
      const float wave = std::sin((float(i % kKeysPerWave) / kKeysPerWave - late) * 2 * std::numbers::pi_v<float>);
      keys.push_back({length * float(i) / float(count), middle + reach * wave, {}});
    }
    return keys;
  }

  std::vector<Clip::Key> ReadReach(float length, Vector3 rest) {
    const Vector3 value = NextValue();
    const float seconds = Takes("in") ? Next<float>("The time") : length / 4;
    // Keeps the four times below strictly rising. A length of 2 with "in 0.5" gives keys at 0,
    // 0.5, 1.5 and 2.
    if (!(seconds > 0 && seconds < length / 2)) Fail("There is no time to get there and back");
    return {{0, rest, {}}, {seconds, value, {}}, {length - seconds, value, {}}, {length, rest, {}}};
  }

  void ReadRule(const std::string& from) {
    // Without a condition the rule keeps Over and an empty parameter: it waits for the end of the
    // clip.
    ClipRule rule{from, Next<std::string>("The next clip"), ClipRule::When::Over, ""};
    std::string condition;
    if (_words >> condition) {
      static const std::map<std::string, ClipRule::When> kConditions = {
          {"if", ClipRule::When::Set}, {"unless", ClipRule::When::NotSet}, {"on", ClipRule::When::Fired}};
      const auto known = kConditions.find(condition);
      if (known == kConditions.end()) Fail("A clip follows if, unless or on something, not \"" + condition + "\"");
      rule.when = known->second;
      rule.parameter = Next<std::string>("The condition");
    }
    _set.rules.push_back(std::move(rule));
  }

  void CheckRules() {
    const auto isClip = [this](const std::string& name) {
      return std::any_of(_set.clips.begin(), _set.clips.end(), [&](const Clip& clip) { return clip.name == name; });
    };
    for (const ClipRule& rule : _set.rules) {
      // The words start and any are allowed only on the left; the right side must be a clip of
      // this text.
      const bool isFromKnown = rule.from == "start" || rule.from == "any" || isClip(rule.from);
      if (isFromKnown && isClip(rule.to)) continue;
      throw ArgumentError("text", "There is no clip for the rule \"" + rule.from + " -> " + rule.to + "\"");
    }
  }

  ClipSet _set;
  // Points into the sets that FromAsset keeps, so these outlive the reader.
  std::vector<const ClipSet*> _used;
};

}  // namespace

ClipSet ClipSet::FromText(std::string_view text) {
  return ClipReader().Read(text);
}

const ClipSet& ClipSet::FromAsset(std::string_view name) {
  // Never deleted, so references stay valid even while the process shuts down. A map does not move
  // its entries when others are added.
  static auto& sets = *new std::map<std::string, ClipSet, std::less<>>;
  const auto known = sets.find(name);
  if (known != sets.end()) return known->second;
  // The text is read before anything is inserted. A file that fails leaves no entry, and the next
  // call tries again.
  return sets.emplace(name, ReadTextAsset(std::string(name), FromText)).first->second;
}
