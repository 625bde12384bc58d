/*
 * Runs each request as a coroutine that waits for a transfer frame by frame and then raises an
 * event with the caller's tag. Download keeps a refused address as an answer with an error, so
 * both routines treat it like a failed transfer. Texts are raised as they come, while pictures are
 * first decoded on another thread by ImageOf, which turns failures into a DownloadedImage without
 * a texture.
 */
#include "services/Downloader.h"

#include <chrono>
#include <future>
#include <utility>

#include "core/log/SLogger.h"
#include "engine/Engine.h"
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

  // A refusal still waits for one frame, so its event is never raised inside the call that made
  // the request.
  Wait End() const { return _refusal.error.empty() ? EndOf(_transfer) : NextFrame(); }
  const WebAnswer& Answer() const { return _refusal.error.empty() ? _transfer.Answer() : _refusal; }

 private:
  WebTransfer _transfer;
  WebAnswer _refusal;
};

// Any thread.
DownloadedImage ImageOf(const WebAnswer& answer) {
  if (!answer.HasArrived()) return {nullptr, answer.error};
  if (answer.status >= 400) return {nullptr, "Status " + std::to_string(answer.status)};
  try {
    return {Texture::FromPicture(answer.body, Downloader::MaxImagePixels), ""};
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
  // The thread reads the answer inside download, so that must outlive it. Should the routine be
  // destroyed while it waits, image goes first, being declared later, and the destructor of a
  // future from std::async blocks until the thread has ended.
  std::future<DownloadedImage> image = std::async(std::launch::async, ImageOf, std::cref(download.Answer()));
  // Simulated frames may pass faster than the decoding, so the picture is finished within this
  // one.
  if (Engine::IsSimulated()) image.wait();
  while (image.wait_for(std::chrono::seconds(0)) != std::future_status::ready) co_await NextFrame();
  ImageDownloaded.Raise(image.get(), meta);
}
