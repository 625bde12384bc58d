/*
 * Follows messages through the logger to two places: the output, watched through Log::Written, and
 * the kept log that goes into problem reports. What is printed depends on SetEnabled and the
 * enabled components, while errors are also kept with printing off, as long as a sender that
 * accumulates logs is set. The logger's state is static, so the fixture sets it up and puts it
 * back around each test.
 */
#include "core/log/SLogger.h"

#include <gmock/gmock.h>
#include <gtest/gtest.h>

#include <algorithm>
#include <string>
#include <vector>

#include "core/log/LogContainer.h"
#include "engine/Errors.h"
#include "engine/Log.h"

using testing::ElementsAre;
using testing::HasSubstr;
using testing::Not;

namespace {

struct Sender : IProblemReportSender {
  bool AccumulateLogs() const override { return true; }
  bool SendProblemReport(const std::string&, const std::string& message, ProblemReportType type,
                         const std::string& logDump, const std::string&, const std::string&) override {
    // The type's number goes directly before the message, so the space in the expected "2 Uncaught
    // exception" is part of the message that the logger passes on.
    reports.push_back(std::to_string(int(type)) + message);
    lastDump = logDump;
    return true;
  }
  std::vector<std::string> reports;
  std::string lastDump;
};

class SLoggerTest : public testing::Test {
 protected:
  SLoggerTest() {
    SLogger::SetProblemReportSenderInstance(&_sender);
    SLogger::SetEnabledComponents(LogComponents::Network | LogComponents::Warnings);
  }
  // The logger holds a pointer to _sender, so it has to be taken back before the member is
  // destroyed.
  ~SLoggerTest() override {
    SLogger::SetProblemReportSenderInstance(nullptr);
    SLogger::SetEnabled(false);
    SLogger::SetEnabledComponents(_components);
  }

  // How often the kept log holds a text.
  static int Kept(const std::string& text) {
    std::string dump = LogContainer::Dump();
    int count = 0;
    // Searching on from at + 1 finds the next match. The fixture does not empty the kept log, so
    // each test looks for texts of its own.
    for (size_t at = dump.find(text); at != std::string::npos; at = dump.find(text, at + 1)) ++count;
    return count;
  }

  Sender _sender;
  std::vector<std::string> _printed;

 private:
  // Initialised before the constructor's body changes the components, so it holds the earlier ones
  // for the destructor.
  LogComponents _components = SLogger::EnabledComponents();
  // Declared after _printed, which its callback fills: the list exists before the first message
  // and is destroyed after the subscription.
  Subscription _listening = Log::Written.Subscribe(
      [this](Log::Kind, const std::string& message, const std::string&) { _printed.push_back(message); });
};

}  // namespace

TEST_F(SLoggerTest, PrintsTheEnabledComponents) {
  SLogger::SetEnabled(true);
  SLogger::Log(LogComponents::Network, "online");
  SLogger::Log("quiet at first");
  SLogger::LogWarning("careful");
  SLogger::LogError("broken");
  SLogger::SetEnabledComponents(LogComponents::All);
  SLogger::Log("heard");
  // The error is printed although only Network and Warnings were enabled at that time. The plain
  // message belongs to Messages and appears only after All is set.
  EXPECT_THAT(_printed,
              ElementsAre("S>Network: online", "W>Warnings: careful", "W>Errors: broken", "S>Messages: heard"));
  EXPECT_EQ(Kept("║Network\t\t║online\n"), 1);
  EXPECT_EQ(Kept("quiet at first"), 0);
}

TEST_F(SLoggerTest, KeepsErrorsAlsoWhenNothingIsPrinted) {
  SLogger::LogError("kept error");
  SLogger::LogWarning("lost warning");
  SLogger::LogToReport(LogComponents::Ads, "kept message");
  int built = 0;
  // A message may be given as a function, so that a costly text is built only if it is used. With
  // printing off the first call must not run it; the last argument, true, keeps the message for
  // the report and so needs the text.
  auto text = [&] {
    ++built;
    return std::string("costly");
  };
  SLogger::Log(LogComponents::Map, text);
  EXPECT_EQ(built, 0);
  SLogger::Log(LogComponents::Map, text, true);
  EXPECT_EQ(built, 1);

  EXPECT_TRUE(_printed.empty());
  EXPECT_EQ(Kept("kept error"), 1);
  EXPECT_EQ(Kept("lost warning"), 0);
  EXPECT_EQ(Kept("kept message"), 1);
  EXPECT_EQ(Kept("costly"), 1);

  SLogger::SetProblemReportSenderInstance(nullptr);
  SLogger::LogError("nobody asks");
  EXPECT_EQ(Kept("nobody asks"), 0);
}

TEST_F(SLoggerTest, ForgetsTheOldestOfFourThousandAndOne) {
  LogContainer::EnqueueLog("Test", "the oldest");
  // With the entry before the loop this makes one more than fits, so exactly the first must go.
  // The dump has one line for each entry, the newest on top.
  for (int i = 0; i < LogContainer::MaxQueueCapacity; ++i)
    LogContainer::EnqueueLog("Test", "entry " + std::to_string(i));
  std::string dump = LogContainer::Dump();
  EXPECT_EQ(std::ranges::count(dump, '\n'), LogContainer::MaxQueueCapacity);
  EXPECT_THAT(dump.substr(0, dump.find('\n')), HasSubstr("entry 3999"));
  EXPECT_THAT(dump, Not(HasSubstr("the oldest")));
}

TEST_F(SLoggerTest, ReportsCarryTheLogAndTheTraceOfExceptions) {
  try {
    throw IoError("no such file");
  } catch (const IoError& error) {
    SLogger::LogException(error);
  }
  SLogger::SendAutoProblemReport("Uncaught exception");
  EXPECT_THAT(_sender.reports, ElementsAre("2 Uncaught exception"));
  EXPECT_THAT(_sender.lastDump, HasSubstr("IoError: no such file"));
}
