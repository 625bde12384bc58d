/*
 * Checks where the game finds its servers. Load starts from defaults, then takes the files in the
 * folder and last its arguments, and a later value replaces an earlier one. Addresses that are not
 * given are derived from the server's name. The settings are global, so the fixture resets them
 * after each test.
 */
#include "core/settings/OnlineSettings.h"

#include <gmock/gmock.h>

#include <fstream>

#include "core/settings/Constants.h"
#include "engine/Errors.h"
#include "support/TemporaryFolder.h"

using namespace OnlineSettings;

namespace {

class OnlineSettingsTest : public testing::Test {
 protected:
  ~OnlineSettingsTest() override { Reset(); }
  TemporaryFolder folder;
};

TEST_F(OnlineSettingsTest, LeadNowhereUntilAServerIsNamed) {
  // Before the first Load, port 1 stands for no server; an empty name leads there again.
  EXPECT_EQ(RoomServer().port, 1);
  Load({});
  EXPECT_EQ(Get(Rooms), "127.0.0.1:7443");
  EXPECT_EQ(Constants::WorldUploadURL(), "http://127.0.0.1:7080/tarnwick-web/upload");
  EXPECT_EQ(PageOf("market://details?id=x"), "http://127.0.0.1:7080/site/store/details?id=x");
  EXPECT_EQ(Get(Mail) + Get(SocialApi) + Get(MailPassword), "");
  Load({"server="});
  EXPECT_EQ(Get(Ads), "http://127.0.0.1:1");
}

TEST_F(OnlineSettingsTest, TheLaterSourceHolds) {
  // Comments, blank lines, Windows line ends and spaces around the sign are accepted, and the
  // slash that ends an address is dropped.
  std::ofstream(folder / "online.txt")
      << "# ours\r\nserver = attic\r\n\r\nads = https://ads.example/\nmail-sender = game@example";
  // Only the first = divides key and value, and a # inside a value starts no comment.
  std::ofstream(folder / "secrets.txt") << "mail-password = a#b=c\n";
  Load({});
  EXPECT_EQ(Constants::ProblemReportServerUrl(), "http://attic:7080/send/");
  Load({"server=cellar", "server=::1"});
  EXPECT_EQ(RoomServer().host, "::1");
  // An IPv6 host needs brackets in a URL, but RoomServer gives it without them.
  EXPECT_EQ(Get(Site), "http://[::1]:7080/site");
  EXPECT_EQ(Get(Ads), "https://ads.example");
  // No mail user is given, so the sender's address serves.
  EXPECT_EQ(Get(MailUser), "game@example");
  EXPECT_EQ(Get(MailPassword), "a#b=c");
}

TEST_F(OnlineSettingsTest, RefuseMistakesWithoutShowingSecrets) {
  // The password is refused here although secrets.txt may hold it.
  for (const char* given : {"colour=red", "server", "server=host:80", "rooms=host", "rooms=host:0", "ads=host",
                            "mail-port=x", "mail-password=x"}) {
    EXPECT_THROW(Load({given}), ArgumentError) << given;
  }
  for (const char* line : {"hidden", "hidden=x", "server=hidden"}) {
    // Each round overwrites the file. The error must not repeat any part of the line, since a
    // mistyped line may hold a secret.
    std::ofstream(folder / "secrets.txt") << line;
    EXPECT_THAT([] { Load({}); }, testing::ThrowsMessage<ArgumentError>(testing::Not(testing::HasSubstr("hidden"))));
  }
}

}  // namespace
