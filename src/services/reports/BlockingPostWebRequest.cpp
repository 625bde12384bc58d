/*
 * Builds a multipart form in memory and hands it to a WebTransfer. The boundary is made once for
 * each request, because the header has to announce the very string that separates the parts of the
 * body. The transfer's completion handler sorts the answer into not arrived, refused or taken, and
 * only the last runs the callback.
 */
#include "services/reports/BlockingPostWebRequest.h"

#include <chrono>
#include <span>

#include <fmt/format.h>

#include "engine/Log.h"
#include "services/reports/LocalTime.h"

namespace {

constexpr int64_t kMaxAnswerBytes = 64 << 10;  // it is dropped

// Ends in the local time, as tenths of microseconds since the year 1.
std::string NewBoundary() {
  using namespace std::chrono;
  using Ticks = duration<int64_t, std::ratio<1, 10'000'000>>;
  // 1969 years of 365 days and 477 leap days: 718,685 + 477 = 719,162.
  constexpr Ticks kBefore1970 = days(719'162);
  const Ticks sinceYear1 =
      duration_cast<Ticks>(system_clock::now().time_since_epoch()) + seconds(SecondsAheadOfUtc()) + kBefore1970;
  return fmt::format("{}{:x}", std::string(28, '-'), sinceYear1.count());
}

Bytes BodyOf(const BlockingPostWebRequest::Fields& data, const std::string& text, const std::string& boundary) {
  std::string body;
  for (const auto& [name, value] : data) {
    // The line break in front of the boundary belongs to the separator, not to the value before
    // it.
    body += fmt::format("\r\n--{}\r\nContent-Disposition: form-data; name=\"{}\";\r\n\r\n{}", boundary, name, value);
  }
  body += fmt::format(
      "\r\n--{0}\r\nContent-Disposition: form-data; name=\"data\"; filename=\"data\"\r\n"
      "Content-Type: application/octet-stream\r\n\r\n{1}\r\n--{0}--\r\n",
      boundary, text);
  const auto bytes = std::as_bytes(std::span(body));
  return Bytes(bytes.begin(), bytes.end());
}

}  // namespace

WebTransfer BlockingPostWebRequest::SendDataAsync(const std::string& url, const Fields& data, const std::string& text,
                                                  std::function<void()> callback, float timeoutSeconds) {
  const std::string boundary = NewBoundary();
  WebRequest request;
  request.address = url;
  request.headers = {{"Content-Type", "multipart/form-data; boundary=" + boundary}, {"Connection", "keep-alive"}};
  request.body = BodyOf(data, text, boundary);
  request.timeoutSeconds = timeoutSeconds;
  request.maxBytes = kMaxAnswerBytes;
  return WebTransfer(std::move(request), [callback = std::move(callback)](const WebAnswer& answer) {
    if (!answer.HasArrived()) return Log::Error("The problem report was not sent: " + answer.error);
    // Any status below 400 counts as taken, a 302 too.
    if (answer.status >= 400) return Log::Error(fmt::format("The problem report was refused: {}", answer.status));
    if (callback) callback();
  });
}
