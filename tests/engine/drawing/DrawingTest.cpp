// Looks at single pixels of small scenes, drawn in software.
#include <SDL.h>
#include <gmock/gmock.h>

#include "engine/Time.h"
#include "engine/drawing/Body.h"
#include "engine/drawing/Camera.h"
#include "engine/drawing/GpuObject.h"
#include "engine/drawing/Graphics.h"
#include "engine/drawing/MeshRenderer.h"
#include "engine/drawing/Particles.h"
#include "engine/drawing/SystemWindow.h"
#include "engine/drawing/Texture.h"
#include "engine/drawing/WorldText.h"
#include "engine/interface/Interface.h"
#include "engine/interface/Label.h"
#include "engine/interface/Panel.h"
#include "engine/interface/Sprite.h"
#include "engine/platform/Device.h"
#include "engine/scene/SceneObject.h"
#include "engine/scene/SceneTree.h"
#include "support/Allocations.h"

// Zero stands for an ordinary window. All tests of the program share it, so whoever sets it must
// put it back.
static Uint32 windowFlags = 0;
Uint32 SDL_GetWindowFlags(SDL_Window*) {  // stands in front of SDL's
  return windowFlags;
}

// Lets a failed check print a colour as numbers. It has to stand outside the unnamed namespace
// below, because GoogleTest finds it through the namespace of Color. Alpha is not printed, so two
// colours that differ only there look alike in the message.
void PrintTo(Color color, std::ostream* out) {
  *out << "(" << int(color.r) << ", " << int(color.g) << ", " << int(color.b) << ")";
}

namespace {

constexpr Color kRed{255, 0, 0, 255}, kGreen{0, 255, 0, 255}, kBlue{0, 0, 255, 255}, kBlack{0, 0, 0, 255};
constexpr Color kWhite{255, 255, 255, 255}, kYellow{255, 255, 0, 255};
constexpr int kSize = 90;  // of the window: 8 units of the interface to a pixel

// For mixed colours, where rounding may move a channel by a step or two. Alpha is not compared;
// EXPECT_EQ is used where a colour must come through unchanged.
MATCHER_P(Near, expected, "") {
  auto isNear = [](int a, int b) { return std::abs(a - b) <= 2; };
  return isNear(arg.r, expected.r) && isNear(arg.g, expected.g) && isNear(arg.b, expected.b);
}

// A camera at the origin that looks along z into black fog, far away.
class DrawingTest : public testing::Test {
 protected:
  // Runs once for each suite, so again for the interface tests that derive from this one. The
  // screen size is set before Graphics starts, so that pictures come out kSize pixels wide and
  // high.
  static void SetUpTestSuite() {
    Device::Facts facts = Device::Get();
    facts.screenWidth = facts.screenHeight = kSize;
    Device::Set(facts);
    Graphics::Start(Graphics::Output::Memory);
  }
  static void TearDownTestSuite() {
    Graphics::Stop();
    Device::Set({});
  }

  DrawingTest() {
    // Fog belongs to Graphics and not to the scene, so it is set anew for each test; otherwise the
    // fog of one test would tint the next. From 1000 on it is too far to touch the walls used
    // here.
    Graphics::SetFog({.start = 1000, .end = 2000, .color = kBlack});
    eye.Add<Camera>(Renderer::Layer::World);
  }
  ~DrawingTest() override {
    // Destroying and freeing both happen here, while Graphics still runs: it stops only after the
    // last test of the suite.
    SceneTree::DestroyAll();
    SceneTree::FreeDestroyed();
  }

  static std::shared_ptr<Mesh> Face(float size = 1) {
    MeshContent face;
    float half = size / 2;
    // The corners go lower left, upper left, upper right, lower right, which is clockwise for an
    // eye that looks along z. That makes this the visible side; a half turn about y shows the
    // back.
    face.AddFace({Vector3(-half, -half, 0), Vector3(-half, half, 0), Vector3(half, half, 0), Vector3(half, -half, 0)},
                 {0, 0, 1, 1});
    return std::make_shared<Mesh>(face);
  }

  static std::shared_ptr<Material> Paint(Color color, Shader shader = Shader::Opaque) {
    return std::make_shared<Material>(Material{.shader = shader, .color = color});
  }

  // A wall that fills the view and faces the camera.
  static MeshRenderer& Wall(float z, std::shared_ptr<Material> material, SceneObject* parent = nullptr) {
    SceneObject& wall = SceneObject::Create("Wall", parent);
    // The distance is along the parent's z, so a wall below the eye stays in front of it however
    // the eye turns. The face is four times as wide as it is far, 20 units at z = 5, and therefore
    // looks equally large at any distance.
    wall.SetLocalPosition({0, 0, z});
    return wall.Add<MeshRenderer>(Face(z * 4), std::move(material));
  }

  // At a place on the screen: (0, 0) is the lower left corner, (1, 1) the upper right one.
  static Color PixelAt(Vector2 place) {
    // Asks for a new picture at every call, so changes to the scene since the last look are seen.
    // Tests that compare many pixels of one scene fetch the picture once instead. The middle is
    // int(0.5 * 89) = 44 in both directions.
    auto picture = Graphics::Picture();
    return picture->Pixel(int(place.x * (kSize - 1)), int(place.y * (kSize - 1)));
  }
  static Color Middle() { return PixelAt({0.5f, 0.5f}); }

  SceneObject& eye = SceneObject::Create("Eye");
};

TEST_F(DrawingTest, ShowsTheClockwiseSideOfATriangle) {
  MeshRenderer& wall = Wall(5, Paint(kRed));
  EXPECT_EQ(Middle(), kRed);
  // Turns the back to the eye. An opaque wall then vanishes and leaves the black background, while
  // the additive one that follows must still show.
  wall.Object().SetLocalRotation(FromEuler({0, 180, 0}));
  EXPECT_EQ(Middle(), kBlack);
  wall.SetMaterial(Paint(kRed, Shader::Additive));
  EXPECT_EQ(Middle(), kRed) << "water is seen from both sides";
}

TEST_F(DrawingTest, FogTakesTheWorldButNotTheSky) {
  Graphics::SetFog({.start = 10, .end = 30, .color = kBlue});
  struct Case {
    float distance;
    Shader shader;
    Color expected;
  };
  // Fog begins at 10 and is full at 30, so at 20 half is left: red falls from 255 to 128 and the
  // blue of the fog rises to 128. At 5 there is none yet, at 40 nothing but fog. The sky shader
  // stays red even there.
  for (const Case& test : std::vector<Case>{{5, Shader::Opaque, kRed},
                                            {20, Shader::Opaque, {128, 0, 128, 255}},
                                            {40, Shader::Opaque, kBlue},
                                            {20, Shader::Cutout, {128, 0, 128, 255}},
                                            {20, Shader::Transparent, {128, 0, 128, 255}},
                                            {40, Shader::Sky, kRed},
                                            {20, Shader::Additive, {128, 0, 178, 255}}}) {
    MeshRenderer& wall = Wall(test.distance, Paint(kRed, test.shader));
    EXPECT_THAT(Middle(), Near(test.expected)) << test.distance << " " << int(test.shader);
    // A wall left standing at 5 would hide the later ones at 20 and 40.
    wall.Object().Destroy();
  }
}

TEST_F(DrawingTest, WhatIsBrighterThanTheSkyCanMakeItStandsInLamplight) {
  Graphics::SetFog({.start = 1000, .end = 2000, .light = kBlue, .brightest = 0.5f, .lamplight = kYellow});
  struct Case {
    uint8_t grey;
    Shader shader;
    Color expected;
  };
  // Up to half of full brightness, 127, a grey takes only the blue light: 120 gives (0, 0, 120).
  // 159 stands in between and gets half of each light, which makes about 79 in every channel. 220
  // is lit by the yellow lamplight alone, and the sky shader keeps its own grey.
  for (const Case& test : std::vector<Case>{{120, Shader::Opaque, {0, 0, 120, 255}},
                                            {159, Shader::Opaque, {79, 79, 80, 255}},
                                            {220, Shader::Opaque, {220, 220, 0, 255}},
                                            {220, Shader::Sky, {220, 220, 220, 255}}}) {
    MeshRenderer& wall = Wall(5, Paint({test.grey, test.grey, test.grey, 255}, test.shader));
    EXPECT_THAT(Middle(), Near(test.expected)) << int(test.grey) << " " << int(test.shader);
    wall.Object().Destroy();
  }
}

TEST_F(DrawingTest, ClearTexelsAreHolesThatHideNothing) {
  auto material = Paint(kWhite, Shader::Cutout);
  // The clear texel is the second of row 0, so the hole is at the lower right.
  material->texture = std::make_shared<Texture>(2, 2, std::vector<Color>{kRed, {0, 0, 0, 0}, kGreen, kYellow});
  Wall(2, material);
  Wall(5, Paint(kBlue));
  EXPECT_EQ(PixelAt({0.1f, 0.1f}), kRed) << "row 0 is at the bottom";
  // Blue shows that the hole writes no depth: the wall behind it is still drawn, though the nearer
  // one was made first.
  EXPECT_EQ(PixelAt({0.9f, 0.1f}), kBlue);
  EXPECT_EQ(PixelAt({0.1f, 0.9f}), kGreen);
}

TEST_F(DrawingTest, WhatIsHalfClearOnASolidThingIsShadeOnItsSidesOnly) {
  auto material = Paint(kWhite);
  material->texture = std::make_shared<Texture>(1, 1, std::vector<Color>{{255, 255, 255, 128}});
  MeshRenderer& face = Wall(5, material);
  // Upright, the face counts as a side, and alpha darkens it instead of letting the background
  // through: 255 * 128 / 255 = 128.
  EXPECT_THAT(Middle(), Near(Color{128, 128, 128}));
  // Looks straight down on the same face, now laid flat 5 units below. Its front points up, so the
  // same half clear texel leaves it white.
  eye.SetLocalRotation(FromEuler({90, 0, 0}));
  face.Object().SetLocalRotation(FromEuler({90, 0, 0}));
  face.Object().SetLocalPosition({0, -5, 0});
  EXPECT_THAT(Middle(), Near(kWhite));
}

TEST_F(DrawingTest, TheOpenSkyIsDeepestAboveAndBelow) {
  Graphics::SetFog({.start = 1, .end = 2, .color = {200, 200, 250}, .overhead = {100, 100, 200, 255}});
  // The fog is full from 2 on, so the red wall at 9 shows only the colour of the open sky in that
  // direction. A pitch of -90 looks up and finds the overhead colour; 90 looks down and finds 0.7
  // of it, 100 becoming 70 and 200 becoming 140.
  for (auto [pitch, expected] : std::vector<std::pair<float, Color>>{
           {-90, {100, 100, 200}}, {0, {200, 200, 250}}, {5, {200, 200, 250}}, {90, {70, 70, 140}}}) {
    eye.SetLocalRotation(FromEuler({pitch, 0, 0}));
    MeshRenderer& land = Wall(9, Paint(kRed), &eye);
    EXPECT_THAT(Middle(), Near(expected)) << pitch;
    land.Object().Destroy();
  }
}

TEST_F(DrawingTest, TheGlowOfTheSunOutshinesStarsButNoClouds) {
  Graphics::SetFog({.color = kBlack, .glow = {255, 150, 100, 255}, .sun = {0, 0, 1}});
  // The sun stands along z, so pitch 0 looks right into it and -80 far above it. The star is white
  // there but gone before the sun, while the same wall with the sky shader, as clouds have it,
  // stays white in the glow.
  for (auto [shader, pitch, expected] : std::vector<std::tuple<Shader, float, Color>>{
           {Shader::Stars, 0, kBlack}, {Shader::Sky, 0, kWhite}, {Shader::Stars, -80, kWhite}}) {
    eye.SetLocalRotation(FromEuler({pitch, 0, 0}));
    MeshRenderer& star = Wall(9, Paint(kWhite, shader), &eye);
    EXPECT_THAT(Middle(), Near(expected)) << int(shader) << " " << pitch;
    star.Object().Destroy();
  }
}

TEST_F(DrawingTest, SplintersCloseToTheEyeAreSmall) {
  // Without speed or radius the one splinter stays exactly at its place, so its width can be
  // counted along the middle row.
  const ParticleLook look{.size = {1, 1}, .speed = {0, 0}, .radius = 0, .widest = 0.1f};
  SceneObject& place = SceneObject::Create("Splinter");
  auto& splinter = place.Add<Particles>(Paint(kYellow), look);
  const auto width = [&](float distance) {
    // Removes the splinter of the previous distance, which would otherwise be counted too.
    splinter.Clear();
    place.SetLocalPosition({0, 0, distance});
    splinter.Emit(1);
    int pixels = 0;
    for (int x = 0; x < kSize; x++) pixels += Graphics::Picture()->Pixel(x, kSize / 2) == kYellow;
    return pixels;
  };
  const int close = width(1);
  // Without this, three widths of zero would pass the checks below.
  EXPECT_GT(close, 0);
  // One unit would look five times as wide at 1 as at 5, but at both distances the limit of 0.1
  // decides. At 20 the splinter is smaller than the limit and shrinks with distance again.
  EXPECT_NEAR(width(5), close, 1);
  EXPECT_NEAR(width(20), close / 2, 1);
}

TEST_F(DrawingTest, SeeThroughThingsMixFromFarToNearOverSolidOnes) {
  // Made from near to far on purpose, so the order of creation cannot give the right answer. Half
  // red over blue is (128, 0, 127), and half green over that is (64, 128, 64). The other way
  // round, red would end up strongest.
  Wall(2, Paint({0, 255, 0, 128}, Shader::Transparent));
  Wall(5, Paint({255, 0, 0, 128}, Shader::Transparent));
  Wall(9, Paint(kBlue));
  EXPECT_THAT(Middle(), Near(Color{64, 128, 64}));
}

TEST_F(DrawingTest, WaterCoversNothingThatStandsBeforeIt) {
  // A lake round the eye: its middle is nearer than the flame, but not what is seen behind the flame.
  SceneObject& lake = SceneObject::Create("Lake");
  lake.SetLocalPosition({0, -2, 0});
  lake.SetLocalRotation(FromEuler({90, 0, 0}));
  lake.Add<MeshRenderer>(Face(100), Paint(kBlue, Shader::Additive));
  const Vector2 belowTheHorizon(0.5f, 0.4f);
  EXPECT_EQ(PixelAt(belowTheHorizon), kBlue);
  // Sorted by its middle, the lake would come after the flame and add its blue to the red. Pure
  // red shows that it is drawn first.
  Wall(4, Paint(kRed, Shader::Transparent));
  EXPECT_EQ(PixelAt(belowTheHorizon), kRed);
}

TEST_F(DrawingTest, TheSkyLiesBehindTheWorld) {
  SceneObject::Create("Sky").Add<Camera>(Renderer::Layer::Sky).SetBackground(kBlue);
  MeshRenderer& sun = Wall(3, Paint(kYellow, Shader::Sky));
  sun.SetLayer(Renderer::Layer::Sky);
  // Shrinks the sun from 12 units to 2.4, so that the corner of the picture stays free for the sky
  // camera's blue background.
  sun.Object().SetLocalScale(Vector3(0.2f));
  EXPECT_EQ(Middle(), kYellow);
  EXPECT_EQ(PixelAt({0, 0}), kBlue);
  // At 50 it is much farther than the sun at 3, yet covers it: layers decide before distance does.
  Wall(50, Paint(kRed));
  EXPECT_EQ(Middle(), kRed);
}

TEST_F(DrawingTest, BodiesFollowTheirBones) {
  MeshContent content, face = Face()->Content();
  // Builds one mesh of two equal faces, the first tied wholly to bone 0 and the second to bone 1.
  // The numbers index the list given to Body below: 0 is the trunk, 1 the head.
  for (uint8_t bone : {0, 1}) {
    face.bones.assign(face.positions.size(), bone);
    content.Append(face, Matrix4(1));
  }
  SceneObject& animal = SceneObject::Create("Animal");
  SceneObject& trunk = SceneObject::Create("Trunk", &animal);
  SceneObject& head = SceneObject::Create("Head", &trunk);
  animal.SetLocalPosition({0, 0, 5});
  trunk.SetLocalPosition({-1, 0, 0});
  head.SetLocalPosition({2, 0, 0});
  animal.Add<Body>(std::make_shared<Mesh>(content), Paint(kRed, Shader::Body),
                   std::vector<Handle<SceneObject>>{trunk, head});
  // The head hangs on the trunk, so its x is -1 + 2 = 1. The two faces stand left and right of the
  // middle with a gap between them.
  Vector2 left{0.33f, 0.5f}, right{0.67f, 0.5f};
  auto isShown = [](Vector2 place) { return PixelAt(place).r > 100; };
  EXPECT_TRUE(isShown(left) && isShown(right) && !isShown({0.5f, 0.5f}));
  // Now the head is at -10 + 10 = 0, in the middle, and the trunk far outside the view.
  trunk.SetLocalPosition({-10, 0, 0});
  head.SetLocalPosition({10, 0, 0});
  EXPECT_TRUE(isShown({0.5f, 0.5f}) && !isShown(left) && !isShown(right));
  // The body keeps a handle to the bone and outlives it; the part that followed the bone is no
  // longer shown.
  head.Destroy();
  EXPECT_FALSE(isShown({0.5f, 0.5f}));
}

TEST_F(DrawingTest, ARayThroughAPixelMeetsWhatIsDrawnThere) {
  // Away from the origin and turned about two axes, so a ray that left out the place or the
  // rotation of the camera would miss.
  eye.SetLocalPosition({300, 20, -100});
  eye.SetLocalRotation(FromEuler({30, 120, 0}));
  Ray ray = eye.Find<Camera>()->RayThrough({70, 20});
  SceneObject& mark = SceneObject::Create("Mark");
  mark.SetLocalPosition(ray.origin + ray.direction * 20.0f);
  mark.SetLocalRotation(eye.Rotation());
  mark.Add<MeshRenderer>(Face(), Paint(kRed));
  auto picture = Graphics::Picture();
  EXPECT_EQ(picture->Pixel(70, 20), kRed);
  // The same numbers exchanged, which is also nearly the pixel opposite the middle: a mark here
  // would mean swapped or flipped axes.
  EXPECT_EQ(picture->Pixel(20, 70), kBlack);
}

TEST_F(DrawingTest, ALostContextIsMadeAgainWithAllThatWasInIt) {
  auto material = Paint(kWhite);
  material->texture = std::make_shared<Texture>(1, 1, std::vector<Color>{kRed});
  Wall(5, material);
  SceneObject::Create("Title", &Interface::Root()).Add<Label>("Tarnwick", 200);
  auto before = Graphics::Picture();
  SystemWindow::LoseContext();
  // Mesh, texture and the glyphs of the label all have to be there again, as every pixel is
  // compared.
  EXPECT_EQ(Graphics::Picture()->Pixels(), before->Pixels());
  // Two empty pictures would be equal as well; the red corner shows that something was drawn.
  EXPECT_EQ(before->Pixel(0, 0), kRed);
}

TEST_F(DrawingTest, NothingIsDrawnWhileTheWindowIsMinimised) {
  const uint32_t lost = GpuObject::Context();
  SystemWindow::LoseContext();
  windowFlags = SDL_WINDOW_MINIMIZED;
  // Must return before it makes a new context, so the number stays the one from before the loss.
  // The next frame with the window back makes up for it.
  Graphics::DrawFrame();
  EXPECT_EQ(GpuObject::Context(), lost);
  windowFlags = 0;
  Graphics::DrawFrame();
  EXPECT_NE(GpuObject::Context(), lost);
}

TEST_F(DrawingTest, AFrameThatChangesNothingAllocatesNothing) {
  // Opaque and transparent walls take turns at 20 distances, so that sorting has work to do in
  // both kinds.
  for (int i = 0; i < 20; i++) Wall(5 + float(i), Paint(kRed, i % 2 ? Shader::Opaque : Shader::Transparent));
  SceneObject::Create("Sign").Add<WorldText>("Home");
  SceneObject::Create("Sparks").Add<Particles>(Paint(kYellow), ParticleLook{}).Emit(5);
  SceneObject& window = SceneObject::Create("Window", &Interface::Root());
  window.Add<Sprite>().SetAnchors({.left = {&Interface::Root(), 0, 10}, .right = {&Interface::Root(), 1, -10}});
  SceneObject::Create("Label", &window).Add<Label>("Hello");
  SceneObject::Create("Figure", &window).Add<MeshRenderer>(Face(), Paint(kRed));
  auto frame = [] {
    Interface::Layout();
    Graphics::DrawFrame();
  };
  // The first frames may still allocate, as buffers grow to the size of the scene; only then is it
  // counted.
  for (int i = 0; i < 3; i++) frame();
  EXPECT_EQ(CountAllocations(frame), 0);
  // Making the new sparks may allocate, for that happens outside the count. Their very first frame
  // may not, so it gets no frames to warm up.
  SceneObject::Create("More sparks").Add<Particles>(Paint(kYellow), ParticleLook{}).Emit(4);
  EXPECT_EQ(CountAllocations(frame), 0) << "torches begin to flicker all the time";
}

// ---- The interface ----

class InterfaceDrawingTest : public DrawingTest {
 protected:
  // A square of the interface in the middle of the screen.
  static SceneObject& Square(SceneObject& parent, Color color, float size, Vector3 place = Vector3(0)) {
    SceneObject& square = SceneObject::Create("Square", &parent);
    square.SetLocalPosition(place);
    // An empty picture with a tint gives a plain square. At 8 units to a pixel, a size of 100
    // covers about 12 pixels round the middle.
    square.Add<Sprite>(SpritePicture{}, Vector2(size)).SetTint(color);
    return square;
  }

  SceneObject& root = Interface::Root();
};

TEST_F(InterfaceDrawingTest, PanelsDecideThenWindowsThenWidgets) {
  SceneObject& low = Square(root, kRed, 100);
  Square(root, kGreen, 100);
  EXPECT_EQ(Middle(), kGreen) << "the later one";
  // Depth orders widgets within one panel only. The blue window below has a panel of its own and
  // covers red in spite of this 1.
  low.Find<Widget>()->SetDepth(1);
  EXPECT_EQ(Middle(), kRed) << "the higher one";
  SceneObject& window = Square(root, kBlue, 100, {0, 0, -1});
  window.Add<Panel>();
  EXPECT_EQ(Middle(), kBlue) << "the nearer window";
  SceneObject& notice = Square(root, kYellow, 100, {0, 0, 5});
  // Lies farther back than the blue window, at 5 against -1, but the number of a panel counts
  // before its distance.
  notice.Add<Panel>(1);
  EXPECT_EQ(Middle(), kYellow) << "the higher panel";
}

TEST_F(InterfaceDrawingTest, PanelsInsideEachOtherClipToWhatTheyShare) {
  SceneObject& outer = SceneObject::Create("Outer", &root);
  // Outer reaches in x from -300 to 100. Inner lies 200 to the right of it, at 100, and reaches
  // from -100 to 300.
  outer.SetLocalPosition({-100, 0, 0});
  outer.Add<Widget>(Vector2(400, 400));
  outer.Add<Panel>(0, true);
  SceneObject& inner = SceneObject::Create("Inner", &outer);
  inner.SetLocalPosition({200, 0, 0});
  inner.Add<Widget>(Vector2(400, 400));
  inner.Add<Panel>(0, true);
  // Larger than the whole screen, so every edge of the red comes from clipping. The blue wall
  // behind shows where it was cut.
  Square(inner, kRed, 2000);
  Wall(5, Paint(kBlue));
  // Both show x from -100 to 100 and y from -200 to 200: pixels 32.5 to 57.5 and 20 to 70.
  auto picture = Graphics::Picture();
  for (auto [x, y, expected] : std::vector<std::tuple<int, int, Color>>{{45, 45, kRed},
                                                                        {34, 45, kRed},
                                                                        {31, 45, kBlue},
                                                                        {56, 45, kRed},
                                                                        {59, 45, kBlue},
                                                                        {45, 21, kRed},
                                                                        {45, 19, kBlue},
                                                                        {45, 71, kBlue}}) {
    EXPECT_EQ(picture->Pixel(x, y), expected) << x << " " << y;
  }
}

TEST_F(InterfaceDrawingTest, LaterThingsCoverFiguresHoweverNearTheyStand) {
  auto figure = [&](SceneObject& owner, Color color, float z, float scale) -> SceneObject& {
    SceneObject& object = SceneObject::Create("Figure", &owner);
    object.SetLocalPosition({0, 0, z});
    object.SetLocalScale(Vector3(scale));
    object.Add<MeshRenderer>(Face(), Paint(color));
    return object;
  };
  SceneObject& first = Square(root, kBlue, 600);
  figure(first, kRed, -500, 400);
  EXPECT_EQ(Middle(), kRed) << "over its own widget";
  // Larger than the red one but 100 units behind it, so red stays in the middle although yellow
  // was made later.
  figure(first, kYellow, -400, 500);
  EXPECT_EQ(Middle(), kRed) << "parts of one figure hide each other by depth";
  // A later widget covers all that belongs to the earlier one, even a figure 500 units nearer.
  // Depth counts anew for each widget, which is why green at 300 will show over this square.
  SceneObject& second = Square(root, kBlue, 100);
  EXPECT_EQ(Middle(), kBlue);
  SceneObject& green = figure(second, kGreen, 300, 80);
  EXPECT_EQ(Middle(), kGreen) << "though it lies behind the red one";
  green.SetLocalRotation(FromEuler({0, 180, 0}));
  EXPECT_EQ(Middle(), kBlue) << "fronts are clockwise here too";
}

TEST_F(InterfaceDrawingTest, BordersOfSpritesKeepTheirWidth) {
  std::vector<Color> frame(9, kRed);
  // The fifth of nine texels is the middle one; the eight red ones round it are the border.
  frame[4] = kGreen;
  SpritePicture picture{.texture = std::make_shared<Texture>(3, 3, frame), .border = 1, .borderScale = 80};
  SceneObject::Create("Frame", &root).Add<Sprite>(picture, Vector2(720, 400));
  auto shown = Graphics::Picture();  // the border is 10 pixels wide, the sprite 90 x 50
  // The border is 1 texel * 80 = 80 units, or 10 pixels. Simply stretched, the texture would have
  // 30 pixels of red on the left, and pixel 12 would be red too. Upwards the sprite begins at
  // pixel 20, so 28 is border, 32 inside and 18 below it.
  EXPECT_EQ(shown->Pixel(8, 45), kRed);
  EXPECT_EQ(shown->Pixel(12, 45), kGreen);
  EXPECT_EQ(shown->Pixel(45, 28), kRed);
  EXPECT_EQ(shown->Pixel(45, 32), kGreen);
  EXPECT_EQ(shown->Pixel(45, 18), kBlack);
}

TEST_F(InterfaceDrawingTest, FadingCountsForAllBelow) {
  SceneObject& window = SceneObject::Create("Window", &root);
  window.Add<Widget>().SetAlpha(0.5f);
  Square(window, kWhite, 100).Find<Widget>()->SetAlpha(0.5f);
  // Both halves multiply: 255 * 0.5 * 0.5 is about 64 over black.
  EXPECT_THAT(Middle(), Near(Color{64, 64, 64}));
}

}  // namespace
