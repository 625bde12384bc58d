// Posts problem reports: the player's words or the reason of a failure, with the log between two blocks of lines about
// the device. Secrets in the log are masked. The game sends through SLogger, not through this class.
//
// Main thread only; ReportSent is raised there. Posts that are still on their way end with the sender.
#pragma once

#include <list>
#include <memory>
#include <set>
#include <string>

#include "core/log/ProblemReport.h"
#include "engine/web/Web.h"
#include "services/reports/ProblemReportDataProvider.h"

class ProblemReportSender : public IProblemReportSender {
 public:
  // So much of an automatic report's message goes into its subject, in 16-bit units.
  static constexpr size_t ReasonMaxLength = 50;

  // The provider may be none.
  ProblemReportSender(std::string projectName, std::string clientBuildNumber, std::string problemReportServerUrl,
                      std::unique_ptr<IProblemReportDataProvider> problemReportDataProvider);

  bool AccumulateLogs() const override { return true; }

  // An automatic report goes once in a run for each stack trace or, without one, for each subject.
  bool SendProblemReport(const std::string& fromEmail, const std::string& message, ProblemReportType type,
                         const std::string& logDump, const std::string& subjectSuffix,
                         const std::string& stacktrace) override;

 private:
  void SendData(std::string_view serverType, const std::string& fromEmail, const std::string& subject,
                const std::string& message, const std::string& logDump);

  std::string _projectName, _clientBuildNumber, _problemReportServerUrl;
  std::unique_ptr<IProblemReportDataProvider> _problemReportDataProvider;
  std::set<std::string> _sentAutomatically;
  std::list<WebTransfer> _posts;
};

// For builds that report to nobody: it only says so in the log.
class DummyProblemReportSender : public IProblemReportSender {
 public:
  bool AccumulateLogs() const override { return false; }
  bool SendProblemReport(const std::string& fromEmail, const std::string& message, ProblemReportType type,
                         const std::string& logDump, const std::string& subjectSuffix,
                         const std::string& stacktrace) override;
};
