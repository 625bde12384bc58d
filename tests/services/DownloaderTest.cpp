#include "services/Downloader.h"

#include "engine/drawing/Texture.h"
#include "engine/scene/SceneObject.h"
#include "support/ScriptedPeer.h"
#include "support/ServicesTest.h"

using testing::HasSubstr;
using testing::Pair;
using testing::UnorderedElementsAre;

namespace {

class DownloaderTest : public ServicesTest {
 protected:
  static std::string Png(int width, int height) {
    const Bytes file = Texture(width, height, std::vector<Color>(size_t(width * height))).ToPng();
    return {reinterpret_cast<const char*>(file.data()), file.size()};
  }

  Downloader& downloader = Downloader::Instance();
  std::map<std::string, std::string> heard;  // by tag
};

}  // namespace

TEST_F(DownloaderTest, AnyStatusIsAnAnswerAndAllElseAnError) {
  downloader.Listen(downloader.GetRequestSent,
                    [&](const std::string& text, const std::string& tag) { heard[tag] = text; });
  downloader.Listen(downloader.GetRequestError,
                    [&](const std::string&, const std::string& tag) { heard[tag] = "error"; });
  site.Put("/news", "Good news");
  site.Put("/long", std::string(Downloader::MaxTextBytes + 1, 'a'));
  for (std::string page : {"/news", "/long", "/none"}) downloader.SendGetRequest(site.Address() + page, page);
  downloader.SendGetRequest("http://127.0.0.1:1/", "closed");
  downloader.SendGetRequest("file:///etc/passwd", "file");
  EXPECT_TRUE(heard.empty());
  ASSERT_TRUE(FramesUntil([&] { return heard.size() == 5; }));
  EXPECT_THAT(heard, UnorderedElementsAre(Pair("/news", "Good news"), Pair("/none", "Not here"), Pair("/long", "error"),
                                          Pair("closed", "error"), Pair("file", "error")));
}

TEST_F(DownloaderTest, DeliversPicturesAndWhyThereIsNone) {
  downloader.Listen(downloader.ImageDownloaded, [&](const DownloadedImage& image, const std::string& tag) {
    heard[tag] = image.texture ? std::to_string(image.texture->Width()) : image.error;
  });
  using namespace std::string_literals;
  const std::vector<std::pair<std::string, std::string>> cases{
      {Png(4096, 2), "4096"},
      {Png(2, 4097), "too large"},
      {Png(2048, 1025), "too large"},
      {"\xFF\xD8\xFF\xE0\0\4ab\xFF\xFF\xC2\0\x11\x08\xFF\xFF\0\1"s, "too large"},
      {Png(64, 64).substr(0, 40), "Not a picture"},
      {"GIF89a", "Not a picture"},
      {Png(2, 2) + std::string(Downloader::MaxImageBytes, ' '), "too long"}};
  for (size_t i = 0; i < cases.size(); ++i) {
    site.Put("/" + std::to_string(i), cases[i].first);
    downloader.DownloadImage(site.Address() + "/" + std::to_string(i), std::to_string(i));
  }
  ASSERT_TRUE(FramesUntil([&] { return heard.size() == cases.size(); }));
  for (size_t i = 0; i < cases.size(); ++i) EXPECT_THAT(heard[std::to_string(i)], HasSubstr(cases[i].second)) << i;
}

TEST_F(DownloaderTest, GivesUpOnAPictureThatNeverComes) {
  const ScriptedListener deafSite;
  downloader.Listen(downloader.ImageDownloaded,
                    [&](const DownloadedImage& image, const std::string& tag) { heard[tag] = image.error; });
  downloader.ImageTimeoutSeconds = 0.05f;
  downloader.DownloadImage("http://127.0.0.1:" + std::to_string(deafSite.Port()), "tile");
  ASSERT_TRUE(FramesUntil([&] { return !heard.empty(); }));
  EXPECT_THAT(heard["tile"], testing::ContainsRegex("[Tt]imed? ?out"));
}
