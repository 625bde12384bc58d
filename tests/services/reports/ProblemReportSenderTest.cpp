/*
 * Sends problem reports to a small scripted web site and inspects the bytes that arrive. A sender
 * builds a multipart form from the message, log and device data and posts it in the background, so
 * tests must run frames until the request or the outcome shows up. Uncaught exceptions take the
 * same road through ProblemReportInitializer. Failures along the way end in the log, not in the
 * ReportSent event.
 */
#include "services/reports/ProblemReportSender.h"

#include <thread>

#include "core/log/LogContainer.h"
#include "engine/Log.h"
#include "services/reports/BlockingPostWebRequest.h"
#include "services/reports/ProblemReportInitializer.h"
#include "support/ScriptedPeer.h"
#include "support/ServicesTest.h"

using testing::AllOf;
using testing::HasSubstr;
using testing::Not;

namespace {

class ProblemReportSenderTest : public ServicesTest {
 protected:
  ProblemReportSenderTest() { site.Put("/send/", "OK"); }

  // Runs frames until the site has more than index requests. If the wait fails, at() throws, which
  // ends the test instead of reading past the end.
  ScriptedSite::Request Report(size_t index) {
    EXPECT_TRUE(FramesUntil([&] { return site.Requests().size() > index; }));
    return site.Requests().at(index);
  }

  // Without a data provider the log is sent with no device header, and the brackets in the subject
  // stay empty.
  ProblemReportSender bare{"trnw", "72", site.Address() + "/send/", nullptr};
};

}  // namespace

TEST_F(ProblemReportSenderTest, PostsAPlayersReportByteForByte) {
  ProblemReportSender sender("trnw", "72", site.Address() + "/send/", std::make_unique<ProblemReportDataProvider>());
  bool isSent = false;
  Subscription sent = sender.ReportSent.Subscribe([&] { isSent = true; });
  EXPECT_TRUE(sender.SendProblemReport("", "Ein Bär", ProblemReportType::General, "the log\n", "!", ""));
  ASSERT_TRUE(FramesUntil([&] { return isSent; }));

  const ScriptedSite::Request request = Report(0);
  // The body starts with a line break and two dashes, four characters, before the boundary of 28
  // dashes and 15 hex digits.
  const std::string boundary = request.body.substr(4, 28 + 15);
  EXPECT_THAT(boundary, testing::MatchesRegex("-{28}8[d-f][0-9a-f]{13}"));  // the years 2025 to 2045
  EXPECT_THAT(request.head, AllOf(testing::StartsWith("POST /send/ "), Not(HasSubstr("Authorization")),
                                  HasSubstr("Content-Type: multipart/form-data; boundary=" + boundary + "\r\n")));

  // The zone depends on the machine, so it is cut out of the body, checked for its form and put
  // into the expected header. 11 is the length of "TimeZone = ".
  const size_t zoneAt = request.body.find("TimeZone = ") + 11;
  const std::string zone = request.body.substr(zoneAt, request.body.find('\n', zoneAt) - zoneAt);
  EXPECT_THAT(zone, testing::MatchesRegex("-?[01][0-9]:[0-5][05]:00"));
  // The title has 11 letters between twice 26 signs, 63 in all, as many as the closing line.
  const std::string header = std::string(26, '=') + "DEVICE INFO" + std::string(26, '=') +
                             "\nApp Version: 3.8.7\nTimeZone = " + zone +
                             "\nDevice = Android\nModel = Brick 3\nOS = Oak 11\nBundleId = com.tarnwick.game\n"
                             "DEVICE PIN = ********\n" +
                             std::string(63, '=') + "\n";
  // The line break before the dashes belongs to the delimiter, so a part's value must not end with
  // one of its own.
  const std::string part = "\r\n--" + boundary + "\r\nContent-Disposition: form-data; name=";
  // clang-format off
  EXPECT_EQ(request.body,
            part + "\"tarnwick\";\r\n\r\ntarnwick" +
            part + "\"type\";\r\n\r\nmanual" +
            part + "\"build\";\r\n\r\n72" +
            part + "\"project\";\r\n\r\ntrnw" +
            part + "\"subject\";\r\n\r\nGeneral problem report (com.tarnwick.game v.3.8.7 - Brick 3 (Android: Oak 11))!" +
            part + "\"fromEmail\";\r\n\r\n" +
            part + "\"message\";\r\n\r\nEin Bär" +
            part + "\"data\"; filename=\"data\"\r\nContent-Type: application/octet-stream\r\n\r\n" +
            header + "the log\n" + header + "\r\n--" + boundary + "--\r\n");
  // clang-format on
}

TEST_F(ProblemReportSenderTest, AnAutomaticReportGoesOnceForEachReason) {
  // These are 50 characters but 51 bytes, as "ä" takes two in UTF-8. The subject keeps the whole
  // letter and drops "first", so the cut counts characters.
  const std::string reason = std::string(49, 'a') + "ä";
  auto send = [&](const std::string& message, const std::string& trace) {
    return bare.SendProblemReport("", message, ProblemReportType::Auto, "log", "", trace);
  };
  EXPECT_TRUE(send(reason + "first", ""));
  EXPECT_THAT(Report(0).body, AllOf(HasSubstr("\r\n\r\n" + reason + " [APR ()]\r\n"), HasSubstr("\r\n\r\nauto\r\n"),
                                    HasSubstr("octet-stream\r\n\r\nlog\r\n--")));
  // The first 50 characters match the earlier report, so it is not sent again. Once a trace is
  // given, the trace decides: a new one passes despite the known message, and a known one blocks a
  // new message.
  EXPECT_FALSE(send(reason + "second", ""));
  EXPECT_TRUE(send(reason, "a trace"));
  EXPECT_FALSE(send("another reason", "a trace"));
}

TEST_F(ProblemReportSenderTest, AnUncaughtExceptionIsReportedWithTheLogAndWithoutSecrets) {
  OnlineSettings::Set(OnlineSettings::MailPassword, "open-sesame");
  // Written before the exception so that it is part of the log in the report, where password, pin
  // and device id must each turn into asterisks.
  SLogger::LogError("Mailing with open-sesame from the-pin-of-this-phone as " + OptionsStorage::DeviceId());
  // The exception is thrown on another thread, while the report is awaited on this one.
  std::thread([] { RunGuarded([] { throw IoError("The roof fell in"); }); }).join();
  EXPECT_THAT(Report(0).body,
              AllOf(HasSubstr("\r\n\r\n Uncaught exception [APR (com.tarnwick.game"),
                    HasSubstr("Exception: IoError: The roof fell in\n"),
                    HasSubstr("Mailing with ******** from ******** as ********\n"), Not(HasSubstr("the-pin"))));
}

TEST_F(ProblemReportSenderTest, AHarmlessExceptionIsNotEvenKept) {
  // The entry matches the start of the test's name although the case differs, so upper and lower
  // case do not count.
  ProblemReportInitializer::Install({"aharmlessEXCEPTION"});  // this test's function
  RunGuarded([] { throw IoError("A leaf fell"); });
  EXPECT_THAT(LogContainer::Dump(), Not(HasSubstr("A leaf fell")));
}

TEST_F(ProblemReportSenderTest, AReportThatIsRefusedOrNeverArrivesIsOnlyLogged) {
  site.Put("/send/", "", 500);
  // One sender has a port where nobody is expected to listen, the other an address that is no URL
  // at all.
  ProblemReportSender lost("trnw", "72", "http://127.0.0.1:1/send/", nullptr), misled("trnw", "72", "nowhere", nullptr);
  int errors = 0;
  Subscription log = Log::Written.Subscribe(
      [&](Log::Kind kind, const std::string&, const std::string&) { errors += kind == Log::Kind::Error; });
  Subscription first = bare.ReportSent.Subscribe([] { ADD_FAILURE(); });
  Subscription second = lost.ReportSent.Subscribe([] { ADD_FAILURE(); });
  // True means the report was accepted, not that it was delivered: this one has an empty log and
  // is not posted, as the count of requests at the end shows.
  EXPECT_TRUE(bare.SendProblemReport("", "Empty, so not posted", ProblemReportType::General, "", "", ""));
  EXPECT_TRUE(bare.SendProblemReport("", "", ProblemReportType::Feedback, "log", "", ""));
  EXPECT_TRUE(lost.SendProblemReport("", "", ProblemReportType::General, "log", "", ""));
  // An unusable address is noticed at once, so this call is the one that returns false.
  EXPECT_FALSE(misled.SendProblemReport("", "", ProblemReportType::General, "log", "", ""));
  EXPECT_TRUE(FramesUntil([&] { return errors >= 3; }));
  EXPECT_THAT(Report(0).body, HasSubstr("\r\n\r\nfeedback\r\n"));
  EXPECT_EQ(site.Requests().size(), 1u);
}

TEST_F(ProblemReportSenderTest, GivesUpOnAServerThatNeverAnswers) {
  const ScriptedListener deafSite;
  // The short timeout of 0.05 ends the transfer, since the listener accepts no conversation; the
  // callback for success must stay silent.
  const WebTransfer report = BlockingPostWebRequest::SendDataAsync(
      "http://127.0.0.1:" + std::to_string(deafSite.Port()), {}, "the log", [] { ADD_FAILURE(); }, 0.05f);
  ASSERT_TRUE(FramesUntil([&] { return report.IsDone(); }));
  EXPECT_THAT(report.Answer().error, testing::ContainsRegex("[Tt]imed? ?out"));
}
