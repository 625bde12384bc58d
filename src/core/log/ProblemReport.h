// The interface of the sender of problem reports. The logger hands over what it has kept; the sender itself lives
// above.
#pragma once

#include <cstdint>
#include <string>

#include "engine/Event.h"

enum class ProblemReportType : int32_t { General, Update, Auto, Feedback, FPSLog };

class IProblemReportSender {
 public:
  virtual ~IProblemReportSender() = default;

  // Whether the logger should keep its entries for the reports.
  virtual bool AccumulateLogs() const = 0;

  // True when the report went off, false when it was skipped or failed.
  virtual bool SendProblemReport(const std::string& fromEmail, const std::string& message, ProblemReportType type,
                                 const std::string& logDump, const std::string& subjectSuffix,
                                 const std::string& stacktrace) = 0;

  Event<> ReportSent;
};
