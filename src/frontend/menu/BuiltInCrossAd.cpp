/*
 * Draws small looping scenes from pictures and tweens. Build lets the subclass set its scene and
 * answer the right actor, then starts Swing, which turns that actor's arm and calls itself the
 * other way round when the turn is done. Each half swing also calls OnSwing, where a subclass
 * moves whatever keeps time with the arm.
 */
#include "frontend/menu/BuiltInCrossAd.h"

#include <algorithm>
#include <utility>

#include "core/settings/Constants.h"

namespace {

constexpr float kUnitsPerTexel = 2;
constexpr float kSwingSeconds = 0.45f;
// From the middle of the tile.
constexpr float kGround = -44, kShoulder = 4, kCaption = -73;
constexpr float kShoulderWidth = 17;  // from the middle of a person

Quaternion Turned(float degrees) {
  return glm::angleAxis(glm::radians(degrees), Vector3(0, 0, 1));
}

}  // namespace

// ---- What they share ----

std::string BuiltInCrossAd::URL() const {
  return Constants::CrossAdsURL();
}

void BuiltInCrossAd::Build(Ui tile) {
  _rightActor = BuildScene(tile);
  const Ui caption = tile.Heading("Label", Term("MainMenu_ADVERTISEMENT")).TextSize(Theme::SmallText).Centred();
  caption.Free().Size({Size - Theme::Gap, Theme::ButtonText}).Object().SetLocalPosition({0, kCaption, 0});
  _rightActor.arm.Object().SetLocalRotation(Turned(_rightActor.start));
  // Starts the endless loop, so the scene must be complete: OnSwing may already use what
  // BuildScene stored.
  Swing(true);
}

Ui BuiltInCrossAd::AddPicture(Ui tile, std::string name, std::string_view picture, Vector2 place, Vector2 pivot) {
  const Ui image = tile.Image(std::move(name), picture).Free();
  // The pivot is the point that lands on the given place, and the one the picture turns around.
  image.Size(Pictures::SizeOf(Pictures::Get(picture)) * kUnitsPerTexel).GetWidget().SetPivot(pivot);
  image.Object().SetLocalPosition({place, 0});
  return image;
}

// Side decides which shoulder gets the tool: with x 56 and side -1 the hanging arm is at 73 and
// the other at 39. The colour is a suffix with its own dash, so "-red" gives "promo-person-red"
// and an empty one "promo-person".
Ui BuiltInCrossAd::AddPerson(Ui tile, float x, std::string_view colour, float side, std::string name,
                             std::string_view tool) {
  constexpr Vector2 kJoint{0.52f, 0.08f};
  auto picture = [&](std::string_view part) { return fmt::format("promo-{}{}", part, colour); };
  const Ui hanging = AddPicture(tile, "Arm", picture("hand"), {x - side * kShoulderWidth, kShoulder}, kJoint);
  hanging.Object().SetLocalRotation(Turned(180));
  AddPicture(tile, "Person", picture("person"), {x, kGround}, Side::Bottom);
  const Ui arm = AddPicture(tile, std::move(name), picture(tool), {x + side * kShoulderWidth, kShoulder}, kJoint);
  arm.Object().SetLocalRotation(Turned(180));
  return arm;
}

void BuiltInCrossAd::Turn(const Actor& actor, bool isForwards, std::function<void()> done) {
  SceneObject& arm = actor.arm.Object();
  // Backwards swaps the two angles: the miner's arm goes from 25 to 92 and then from 92 to 25.
  const float from = isForwards ? actor.start : actor.end, to = isForwards ? actor.end : actor.start;
  Tweens::Run(arm, kSwingSeconds,
              [&arm, from, to](float part) { arm.SetLocalRotation(Turned(std::lerp(from, to, part))); },
              {.easing = Easing::QuadInOut, .done = std::move(done)});
}

void BuiltInCrossAd::Swing(bool isForwards) {
  Turn(_rightActor, isForwards, [this, isForwards] { Swing(!isForwards); });
  OnSwing(isForwards);
}

// ---- The three ----

BuiltInCrossAd::Actor BuildCrossAd::BuildScene(Ui tile) {
  tile.SetPicture("promo-meadow");
  for (float x : {-14.0f, -42.0f, -70.0f})
    _blocks.push_back(AddPicture(tile, "Block", "promo-block", {x, kGround}, Side::Bottom));
  return {AddPerson(tile, 56, "", -1, "RightActor", "pick"), 25, 92};
}

void BuildCrossAd::OnSwing(bool isForwards) {
  // The way back begins when the blow has landed, so only then does a block go.
  if (isForwards) return;
  const auto block = std::ranges::find_if(_blocks, &Ui::IsShown);
  // Three blows take the blocks at -14, -42 and -70, the nearest to the miner first; the fourth
  // finds none and brings all three back.
  if (block == _blocks.end()) return ShowAllBlocks();
  block->Hide();
}

void BuildCrossAd::ShowAllBlocks() {
  for (const Ui& block : _blocks) block.Show();
}

BuiltInCrossAd::Actor MultiplayerCrossAd::BuildScene(Ui tile) {
  tile.SetPicture("promo-evening");
  AddPerson(tile, -58, "-yellow", 1, "Arm", "hand");
  AddPerson(tile, -10, "", 1, "Arm", "hand");
  return {AddPerson(tile, 38, "-red", 1, "RightActor", "hand"), -20, -75};
}

BuiltInCrossAd::Actor PVPCrossAd::BuildScene(Ui tile) {
  tile.SetPicture("promo-desert");
  // The two arms swing in opposite time: while the right one sinks from 15 to 70, the left one
  // rises from -70 to -15. The left has no loop of its own; OnSwing restarts it with each half
  // swing.
  _leftActor = {AddPerson(tile, -58, "", 1, "LeftActor", "sword"), -70, -15};
  return {AddPerson(tile, 58, "-red", -1, "RightActor", "sword"), 15, 70};
}
