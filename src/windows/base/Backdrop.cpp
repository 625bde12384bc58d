/*
 * Builds a dusk landscape from colour bands and layers of pictures, added from the farthest to the
 * nearest. AddLayer notes each layer with its reach, and OnLateFrame shifts them all by one shared
 * sine of real time. The hill pictures are also kept apart in `_hills`, so that FitHills can size
 * them again when the screen changes.
 */
#include "windows/base/Backdrop.h"

#include <cmath>

#include "engine/Time.h"
#include "engine/interface/Interface.h"

namespace {

constexpr Vector2 kHillsSize{1800, 460};
constexpr double kSecondsThereAndBack = 70;

// A band fades from its own colour to the top colour of the next, so neighbours meet without a
// seam.
struct Band {
  Color top;
  float height;
};
constexpr Band kSky[] = {
    {{38, 44, 98}, 150}, {{92, 80, 148}, 110}, {{196, 118, 146}, 80}, {{250, 168, 124}, 70}, {{255, 214, 150}, 310}};

// Places are units from the middle of the screen.
struct Thing {
  const char* picture;
  Vector2 place;
  float scale, alpha;
};
constexpr Thing kFarAway[] = {
    {"dusk-sun", {-470, -12}, 3, 1},     {"dusk-star", {-700, 310}, 2, 0.8f}, {"dusk-star", {-560, 240}, 1, 0.6f},
    {"dusk-star", {-420, 325}, 2, 0.9f}, {"dusk-star", {-300, 270}, 1, 0.6f}, {"dusk-star", {-120, 335}, 1, 0.8f},
    {"dusk-star", {90, 300}, 1, 0.6f},   {"dusk-star", {250, 340}, 1, 0.8f},  {"dusk-star", {370, 280}, 2, 0.8f},
    {"dusk-star", {520, 330}, 1, 0.9f},  {"dusk-star", {610, 235}, 1, 0.5f},  {"dusk-star", {730, 300}, 2, 0.8f},
};
constexpr Thing kClouds[] = {
    {"dusk-cloud", {-570, 150}, 4, 0.75f},
    {"dusk-cloud", {-190, 105}, 2.5f, 0.6f},
    {"dusk-cloud", {440, 180}, 4, 0.6f},
    {"dusk-cloud", {700, 110}, 3, 0.7f},
};
constexpr Thing kSheep{"dusk-sheep", {-420, -262}, 2.5f, 1};

// `scale` multiplies the picture's own size: one 40 units wide at 2.5 becomes 100 wide.
void Put(const Ui& layer, const Thing& thing) {
  const Vector2 size = Pictures::SizeOf(Pictures::Get(thing.picture)) * thing.scale;
  layer.Image(thing.picture, thing.picture)
      .Free()
      .Size(size)
      .Alpha(thing.alpha)
      .Object()
      .SetLocalPosition({thing.place, 0});
}

}  // namespace

Ui Backdrop::AddTo(const Ui& ui) {
  return ui.Layers("Backdrop").FullScreen().Add<Backdrop>();
}

void Backdrop::OnCreated() {
  const Ui ui(Object());
  BuildSky(ui);
  const auto addHills = [&](const char* picture, float reach) {
    const Ui layer = AddLayer(ui, picture, reach);
    _hills.push_back(layer.Image("Hills", picture).Free());
    return layer;
  };
  addHills("hills_far", 14);
  addHills("hills_middle", 32);
  // The sheep goes into the layer of the near hills and so drifts along with the ground under it.
  Put(addHills("hills_near", 64), kSheep);
  FitHills();
  Listen(ui.GetWidget().SizeChanged, [this] { FitHills(); });
}

// A screen may be wider than they are.
void Backdrop::FitHills() {
  // Up to a width of 1620 the factor is 1, which leaves at least (1800 - 1620) / 2 = 90 units to
  // either side, more than the largest reach of 64. At 1944 it is 1.2, for 2160 by 552.
  const Vector2 size = kHillsSize * std::max(1.0f, Interface::Size().x / 1620);
  for (const Ui& hills : _hills) {
    // Places count from the middle, so this puts the picture's lower edge at the bottom of the
    // design height.
    hills.Size(size).Object().SetLocalPosition({0, (size.y - Interface::kDesignHeight) / 2, 0});
  }
}

void Backdrop::BuildSky(const Ui& ui) {
  const Ui sky = ui.Column("Sky").Gap(0);
  for (size_t i = 0; i < std::size(kSky); i++) {
    // The index stops at the last band, which therefore keeps one colour throughout.
    sky.Child<Gradient>("Band", kSky[i].top, kSky[std::min(i + 1, std::size(kSky) - 1)].top).Height(kSky[i].height);
  }
  const Ui farAway = AddLayer(ui, "Far away", 0), clouds = AddLayer(ui, "Clouds", -40);
  for (const Thing& thing : kFarAway) Put(farAway, thing);
  for (const Thing& thing : kClouds) Put(clouds, thing);
}

Ui Backdrop::AddLayer(const Ui& ui, const char* name, float reach) {
  const Ui layer = ui.Layers(name).Free();
  _layers.push_back({layer.Object(), reach});
  return layer;
}

void Backdrop::OnLateFrame() {
  // At 17.5 seconds this is 1: the near hills stand at x 64 and the clouds at -40. At 35 seconds
  // all are back in the middle.
  const auto drift = float(std::sin(Time::RealSeconds() / kSecondsThereAndBack * glm::two_pi<double>()));
  for (const Layer& layer : _layers) layer.object->SetLocalPosition({layer.reach * drift, 0, 0});
}
