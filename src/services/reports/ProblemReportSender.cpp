/*
 * Turns a report into a subject, form fields and a masked log, and posts them. SendProblemReport
 * words the subject and stops repeated automatic reports; SendData wraps the log and starts the
 * transfer. _posts keeps the transfers alive, and ReportSent is raised when the server has taken
 * one. The result true thus means that nothing failed up to here, not that the report arrived.
 */
#include "services/reports/ProblemReportSender.h"

#include <utility>

#include <fmt/format.h>

#include "core/settings/OnlineSettings.h"
#include "core/text/FirstCharacters.h"
#include "engine/Errors.h"
#include "engine/Log.h"
#include "services/reports/BlockingPostWebRequest.h"
#include "services/reports/Secrets.h"

namespace {

// The name is for the log only; the server sees the other two.
struct Wording {
  std::string name, subjectPrefix;
  std::string_view serverType;
};

Wording WordingOf(ProblemReportType type) {
  using enum ProblemReportType;
  // clang-format off
  switch (type) {
    case General:  return {"General",  "General problem report",  "manual"};
    case Update:   return {"Update",   "Update problem report",   "manual"};
    case Auto:     return {"Auto",     "APR",                     "auto"};
    case Feedback: return {"Feedback", "Feedback problem report", "feedback"};
    case FPSLog:   return {"FPSLog",   "FPS record",              "manual"};
  }
  // clang-format on
  const std::string number = std::to_string(static_cast<int32_t>(type));
  // A value outside the enum still gets a wording: 42 becomes "42" in the log and the subject, and
  // "manual" for the server.
  return {number, number, "manual"};
}

}  // namespace

ProblemReportSender::ProblemReportSender(std::string projectName, std::string clientBuildNumber,
                                         std::string problemReportServerUrl,
                                         std::unique_ptr<IProblemReportDataProvider> problemReportDataProvider)
    : _projectName(std::move(projectName)),
      _clientBuildNumber(std::move(clientBuildNumber)),
      _problemReportServerUrl(std::move(problemReportServerUrl)),
      _problemReportDataProvider(std::move(problemReportDataProvider)) {}

bool ProblemReportSender::SendProblemReport(const std::string& fromEmail, const std::string& message,
                                            ProblemReportType type, const std::string& logDump,
                                            const std::string& subjectSuffix, const std::string& stacktrace) {
  const Wording wording = WordingOf(type);
  try {
    const std::string device = _problemReportDataProvider ? _problemReportDataProvider->GetDeviceInfo() : "";
    std::string subject = fmt::format("{} ({}){}", wording.subjectPrefix, device, subjectSuffix);
    if (type == ProblemReportType::Auto) {
      // The reason comes first: "Uncaught exception" gives "Uncaught exception [APR (device)]",
      // with a suffix, if there is one, after the round bracket.
      subject = fmt::format("{} [{}]", FirstCharacters(message, ReasonMaxLength), subject);
      // The key is stored before the post starts, so a report that then fails is not sent again by
      // this sender. The stack trace serves only as this key and is not put into the form.
      if (!_sentAutomatically.insert(stacktrace.empty() ? subject : stacktrace).second) return false;
    }
    SendData(wording.serverType, fromEmail, subject, message, logDump);
    return true;
  } catch (const std::exception& error) {
    Log::Error(
        fmt::format("Exception while sending {} problem report while SendData: {}", wording.name, Describe(error)));
    return false;
  }
}

void ProblemReportSender::SendData(std::string_view serverType, const std::string& fromEmail,
                                   const std::string& subject, const std::string& message, const std::string& logDump) {
  const std::string header = _problemReportDataProvider ? _problemReportDataProvider->GetHeader() : "";
  const std::string content = header + Secrets::Masked(logDump) + header;
  // Happens only without a provider and with an empty log, since the header has fixed lines.
  if (content.empty()) return;

  const std::string marker = OnlineSettings::Get(OnlineSettings::ReportField);
  const BlockingPostWebRequest::Fields fields{
      {marker, marker},     {"type", std::string(serverType)}, {"build", _clientBuildNumber}, {"project", _projectName},
      {"subject", subject}, {"fromEmail", fromEmail},          {"message", message},
  };
  // Destroying a transfer ends it, so only finished ones may go. They are cleared out here, when
  // the next report is sent.
  _posts.remove_if([](const WebTransfer& post) { return post.IsDone(); });
  // Capturing this is sound because the transfers are members and end with the sender.
  _posts.push_back(
      BlockingPostWebRequest::SendDataAsync(_problemReportServerUrl, fields, content, [this] { ReportSent.Raise(); }));
}

// Returns true although nothing is sent, so callers go on as after a real report. Without an
// address the line starts with "[Type:".
bool DummyProblemReportSender::SendProblemReport(const std::string& fromEmail, const std::string& message,
                                                 ProblemReportType type, const std::string&, const std::string&,
                                                 const std::string&) {
  Log::Warning(fmt::format("SendProblemReport: [{}Type:{}; '{}'] sent in DummyProblemReportSender",
                           fromEmail.empty() ? "" : "Email: " + fromEmail + "; ", WordingOf(type).name, message));
  return true;
}
