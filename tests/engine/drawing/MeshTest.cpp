// Meshes, textures and visibility as data, without any drawing.
#include "engine/drawing/Mesh.h"

#include <gmock/gmock.h>
#include <sys/resource.h>
#include <zlib.h>

#include <glm/gtc/matrix_transform.hpp>

#include "engine/Errors.h"
#include "engine/drawing/Camera.h"
#include "engine/drawing/Font.h"
#include "engine/drawing/Graphics.h"
#include "engine/drawing/MeshRenderer.h"
#include "engine/drawing/PictureSize.h"
#include "engine/drawing/Texture.h"
#include "engine/scene/SceneObject.h"
#include "engine/scene/SceneTree.h"

using testing::ElementsAre;

namespace {

// Puts one triangle of three vertices into the chosen list and leaves the others empty. It has
// neither colours nor uv, so tests can add a wrong number of them.
MeshContent Triangle(int list) {
  MeshContent content;
  content.positions = {{0, 0, 0}, {0, 1, 0}, {1, 0, 0}};
  content.triangles[size_t(list)] = {0, 1, 2};
  return content;
}

TEST(Mesh, CombinesOthersListToList) {
  MeshContent combined = Triangle(0);
  MeshContent colored = Triangle(2);
  colored.colors.assign(3, Color{1, 2, 3, 4});
  combined.Append(colored, glm::translate(Matrix4(1), {10, 0, 0}));
  EXPECT_THAT(combined.triangles[0], ElementsAre(0, 1, 2));
  // The three vertices already there shift the appended indices by 3, while the triangle stays in
  // list 2.
  EXPECT_THAT(combined.triangles[2], ElementsAre(3, 4, 5));
  EXPECT_EQ(combined.positions[5], Vector3(11, 0, 0));
  EXPECT_EQ(combined.colors[2], Color{}) << "white where there was none";
  EXPECT_EQ(combined.colors[3], (Color{1, 2, 3, 4}));
}

TEST(Mesh, RefusesWhatDoesNotFitTogether) {
  Mesh mesh(Triangle(0));
  EXPECT_THROW(mesh.SetColors(std::vector<Color>(2)), ArgumentError);
  MeshContent content = Triangle(1);
  // The three vertices have the indices 0 to 2, so 3 points past the end.
  content.triangles[1].back() = 3;
  EXPECT_THROW(mesh.Set(content), ArgumentError);
  content = Triangle(0);
  content.uv.resize(2);
  EXPECT_THROW(mesh.Set(content), ArgumentError);
  EXPECT_EQ(mesh.VertexCount(), 3) << "and stays as it was";
}

TEST(Mesh, AViewWritesIntoItsOwn) {
  auto shared = std::make_shared<Mesh>(Triangle(0));
  MeshRenderer one(shared), other(shared);
  one.OwnMesh().Clear();
  EXPECT_EQ(other.SharedMesh()->VertexCount(), 3);
  // The copy is made once: asking again returns the mesh that the renderer now holds, with what
  // was written into it.
  EXPECT_EQ(&one.OwnMesh(), one.SharedMesh().get());
}

TEST(Texture, PngKeepsPixelsAndRows) {
  // No two pixels are alike and the sides differ, so swapped sides or rows in the wrong order
  // would show.
  std::vector<Color> pixels{{1, 2, 3, 255},    {4, 5, 6, 255},    {7, 8, 9, 255},
                            {10, 11, 12, 255}, {13, 14, 15, 255}, {0, 0, 0, 255}};
  // Once all pixels are opaque and once the first is not. Its colour must come back as 1, 2, 3
  // either way, not multiplied by alpha.
  for (uint8_t alpha : {255, 100}) {
    pixels[0].a = alpha;
    auto copy = Texture::FromPicture(Texture(2, 3, pixels).ToPng());
    EXPECT_EQ(copy->Width(), 2);
    EXPECT_EQ(copy->Pixels(), pixels);
  }
}

// A small file must not unpack to gigabytes, whatever other kinds of picture the decoder knows.
TEST(Texture, TakesOnlyThePicturesThatItsHeaderTells) {
  const std::string smallJpeg = "\xFF\xD8\xFF\xC0\x11\x11\x08\1\1\1\1";
  const std::string drawing = "<svg width=\"20000\" height=\"20000\"><rect/></svg>";
  // The third file opens as a small JPEG and goes on as a huge drawing; the small size at its
  // front must not let it in.
  for (const std::string& file : {std::string(100, '\7'), drawing, smallJpeg + drawing, std::string("GIF89a")})
    EXPECT_THROW(Texture::FromPicture(std::as_bytes(std::span(file))), IoError) << file;

  const auto png = [](int width, int height) {
    return Texture(width, height, std::vector<Color>(size_t(width * height))).ToPng();
  };
  // Only 4097 pixels in all, but too long on one side. The limit of 100 in the next lines counts
  // pixels: 10 * 11 is refused, 10 * 10 just fits.
  EXPECT_THROW(Texture::FromPicture(png(4097, 1)), IoError);
  EXPECT_THROW(Texture::FromPicture(png(10, 11), 100), IoError);
  EXPECT_EQ(Texture::FromPicture(png(10, 10), 100)->Width(), 10);
}

// Nor may what stands in it beside its pixels.
TEST(Texture, DoesNotUnpackTheTextsOfAPicture) {
  // Unpacked together the texts would take 60 * 7.9 = 474 megabytes, far above the 100 allowed at
  // the end. Packed they are small, as each is one letter repeated.
  constexpr size_t kTexts = 60, kLength = 7'900'000;
  const Bytes png = Texture(1, 1, {Color{1, 2, 3, 4}}).ToPng(), text(kLength, std::byte{'a'});
  Bytes chunk(8 + 3 + compressBound(kLength) + 4);  // length and type; name and method; the text; checksum
  // The literal's closing zero is copied too and ends the name "n". Byte 10 stays zero and is the
  // method, so the packed text begins at 11.
  std::ranges::copy(std::as_bytes(std::span("zTXtn")), chunk.begin() + 4);
  uLongf length = chunk.size();
  compress(reinterpret_cast<Bytef*>(&chunk[11]), &length, reinterpret_cast<const Bytef*>(text.data()), kLength);
  // PNG stores its numbers with the highest byte first.
  const auto put = [&](size_t at, uLong number) {
    for (size_t i = 0; i < 4; i++) chunk[at + i] = std::byte(number >> (24 - 8 * i));
  };
  // The length counts only the data, 3 + length. The checksum also covers the 4 letters of the
  // type, hence 7 + length from byte 4 on.
  put(0, 3 + length);
  put(11 + length, crc32(0, reinterpret_cast<const Bytef*>(&chunk[4]), uInt(7 + length)));
  chunk.resize(15 + length);

  // The signature of 8 bytes and the header chunk of 25, which has to come first. The texts go in
  // right after it, before the pixels.
  constexpr ptrdiff_t kHeader = 33;
  Bytes file(png.begin(), png.begin() + kHeader);
  for (size_t i = 0; i < kTexts; i++) file.insert(file.end(), chunk.begin(), chunk.end());
  file.insert(file.end(), png.begin() + kHeader, png.end());
  const auto mostMegabytes = [] {
    rusage usage{};
    getrusage(RUSAGE_SELF, &usage);
    // A peak that never falls, so memory freed again still counts. Linux gives it in kilobytes.
    return usage.ru_maxrss >> 10;
  };
  // Taken after the file is built, so that the test's own buffers are not counted.
  const long before = mostMegabytes();
  EXPECT_EQ(Texture::FromPicture(file)->Pixels(), std::vector({Color{1, 2, 3, 4}}));
  EXPECT_LT(mostMegabytes() - before, 100);
}

// Where a chunk breaks off, the decoder reads it again and again. A scan of a JPEG takes a few bytes, and the decoder a
// millisecond.
TEST(Texture, TakesNoPictureThatNeverEnds) {
  Bytes png = Texture(1, 1, {Color()}).ToPng();
  constexpr size_t kHeader = 33;
  png.resize(kHeader);
  // Announces a text of far more bytes than follow, for the file ends here.
  for (char byte : std::string_view("\x7F\xFF\xFF\xFFtEXt")) png.push_back(std::byte(byte));
  EXPECT_THROW(Texture::FromPicture(png), IoError);

  // A million scans take only 2 megabytes of file, so their number has to be limited and not the
  // file's size. Ten are still accepted.
  for (int scans : {10, 1'000'000}) {
    std::string file = "\xFF\xD8\xFF\xC2\x11\x11\x08\1\1\1\1";
    for (int i = 0; i < scans; i++) file += "\xFF\xDA";
    EXPECT_EQ(SizeOfPicture(std::as_bytes(std::span(file))).has_value(), scans == 10);
  }
}

TEST(Font, ReadsBrokenTextsToTheirEnd) {
  std::string_view text = "a\xC3\xA4\xE4\xB8\xAD\xF0\x9F\x98\x80\xC3(\x80\xE4\xB8";
  std::vector<char32_t> characters;
  // NextCharacter moves at itself and has to do so for broken bytes too, or this loop would not
  // end.
  for (size_t at = 0; at < text.size();) characters.push_back(NextCharacter(text, at));
  // A start byte followed by "(" gives one 0xFFFD and keeps the bracket. The stray 0x80 gives
  // another, and the two bytes of the unfinished last character give one together.
  EXPECT_THAT(characters, ElementsAre('a', 0xE4, 0x4E2D, 0x1F600, 0xFFFD, '(', 0xFFFD, 0xFFFD));
}

TEST(Renderer, TellsWhenItComesIntoViewAndLeaves) {
  SceneObject& eye = SceneObject::Create("Eye");
  eye.Add<Camera>(Renderer::Layer::World).SetRange(0.1f, 50);
  SceneObject& stone = SceneObject::Create("Stone");
  MeshRenderer& renderer = stone.Add<MeshRenderer>(std::make_shared<Mesh>(Triangle(0)), std::make_shared<Material>());
  std::vector<bool> told;
  Subscription hearing = renderer.InViewChanged.Subscribe([&](bool isInView) { told.push_back(isInView); });
  for (auto [place, isInView] : std::vector<std::pair<Vector3, bool>>{
           {{0, 0, -5}, false}, {{0, 0, 5}, true}, {{0, 0, 60}, false}, {{0, 20, 30}, false}, {{0, 16, 30}, true}}) {
    stone.SetPosition(place);
    // Works out what is in view without drawing, so no Graphics::Start is needed here.
    Graphics::SkipFrame();
    EXPECT_EQ(renderer.IsInView(), isInView) << place.y << " " << place.z;
  }
  stone.SetActive(false);
  // Only changes are told: nothing for the first place, which is behind the eye, and nothing for
  // the fourth, as the stone was already out of view. The last false comes from switching it off,
  // without another frame.
  EXPECT_THAT(told, ElementsAre(true, false, true, false));
  SceneTree::DestroyAll();
  SceneTree::FreeDestroyed();
}

}  // namespace
