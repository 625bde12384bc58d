#include "services/Downloader.h"

#include <chrono>
#include <future>
#include <optional>
#include <span>
#include <utility>

#include "core/log/SLogger.h"
#include "engine/Errors.h"
#include "engine/drawing/Texture.h"
#include "engine/scene/SceneObject.h"
#include "engine/web/Web.h"

namespace {

// A transfer, or why it could not begin.
class Download {
 public:
  Download(const std::string& address, int64_t maxBytes, float timeoutSeconds) {
    try {
      _transfer = WebTransfer({.address = address, .timeoutSeconds = timeoutSeconds, .maxBytes = maxBytes});
    } catch (const ArgumentError& error) {
      _refusal.error = error.what();
    }
  }

  Wait End() const { return _refusal.error.empty() ? EndOf(_transfer) : NextFrame(); }
  const WebAnswer& Answer() const { return _refusal.error.empty() ? _transfer.Answer() : _refusal; }

 private:
  WebTransfer _transfer;
  WebAnswer _refusal;
};

// ---- Pictures: a small file can unpack to gigabytes, so its size is read before it is opened ----

struct Size {
  uint32_t width, height;
};

// Big-endian; what lies past the end counts as 0.
uint32_t NumberAt(std::span<const std::byte> file, size_t at, size_t length) {
  uint32_t number = 0;
  for (size_t i = at; i < at + length; ++i) number = number << 8 | (i < file.size() ? uint32_t(file[i]) : 0);
  return number;
}

// A JPEG is a row of segments, each a marker and a length. The one that begins the frame has the size.
std::optional<Size> SizeOfJpeg(std::span<const std::byte> file) {
  for (size_t at = 2; NumberAt(file, at, 1) == 0xFF;) {
    const uint32_t marker = NumberAt(file, at + 1, 1);
    const bool beginsFrame = marker >= 0xC0 && marker <= 0xCF && marker != 0xC4 && marker != 0xC8 && marker != 0xCC;
    if (beginsFrame) return Size{NumberAt(file, at + 7, 2), NumberAt(file, at + 5, 2)};
    if (marker < 0xC0 || (marker >= 0xD0 && marker <= 0xDA)) break;  // these have no length, or end the header
    at += marker == 0xFF ? 1 : 2 + NumberAt(file, at + 2, 2);
  }
  return std::nullopt;
}

std::optional<Size> SizeOfPicture(std::span<const std::byte> file) {
  constexpr uint32_t kPng = 0x89504E47, kPngHeader = 0x49484452, kJpeg = 0xFFD8;
  if (NumberAt(file, 0, 2) == kJpeg) return SizeOfJpeg(file);
  if (NumberAt(file, 0, 4) != kPng || NumberAt(file, 12, 4) != kPngHeader) return std::nullopt;
  return Size{NumberAt(file, 16, 4), NumberAt(file, 20, 4)};
}

// Any thread.
DownloadedImage ImageOf(const WebAnswer& answer) {
  if (!answer.HasArrived()) return {nullptr, answer.error};
  if (answer.status >= 400) return {nullptr, "Status " + std::to_string(answer.status)};
  const std::optional<Size> size = SizeOfPicture(answer.body);
  if (!size) return {nullptr, "Not a picture"};
  if (std::max(size->width, size->height) > Downloader::MaxImageSide) return {nullptr, "The picture is too large"};
  try {
    return {Texture::FromPicture(answer.body), ""};
  } catch (const IoError& error) {
    return {nullptr, error.what()};
  }
}

}  // namespace

Downloader& Downloader::Instance() {
  return _instance ? *_instance : SceneObject::Create("Downloader").Add<Downloader>();
}

void Downloader::OnCreated() {
  if (!_instance) _instance = this;
}

void Downloader::SendGetRequest(std::string url, std::string meta) {
  Start(SendGetRequestRoutine(std::move(url), std::move(meta)));
}

Routine Downloader::SendGetRequestRoutine(std::string url, std::string meta) {
  const Download download(url, MaxTextBytes, 0);
  co_await download.End();
  const WebAnswer& answer = download.Answer();
  if (!answer.HasArrived()) {
    GetRequestError.Raise(answer.error, meta);
    SLogger::LogError("Error during get request: " + answer.error);
    co_return;
  }
  const std::string text(answer.Text());
  GetRequestSent.Raise(text, meta);
  SLogger::Log("Get response code: " + text);
}

void Downloader::DownloadImage(std::string uri, std::string meta) {
  Start(DownloadImageRoutine(std::move(uri), std::move(meta)));
}

Routine Downloader::DownloadImageRoutine(std::string uri, std::string meta) {
  const Download download(uri, MaxImageBytes, ImageTimeoutSeconds);
  co_await download.End();
  std::future<DownloadedImage> image = std::async(std::launch::async, ImageOf, std::cref(download.Answer()));
  while (image.wait_for(std::chrono::seconds(0)) != std::future_status::ready) co_await NextFrame();
  ImageDownloaded.Raise(image.get(), meta);
}
