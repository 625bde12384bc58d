// Fetches small texts and pictures from the web while frames go on. Every listener gets every result, with the tag
// (`meta`) of its request, and ignores those with other tags.
//
//   Downloader& downloader = Downloader::Instance();
//   Listen(downloader.GetRequestSent, [this](const std::string& text, const std::string& tag) {
//     if (tag == kNotice) Show(text);
//   });
//   downloader.SendGetRequest(address, kNotice);
//
// Results come in a later frame, on the main thread. Requests end, unheard, with the downloader's scene.
#pragma once

#include <cstdint>
#include <memory>
#include <string>

#include "engine/Event.h"
#include "engine/Handle.h"
#include "engine/scene/Component.h"

class Texture;

struct DownloadedImage {
  std::shared_ptr<Texture> texture;  // none after an error
  std::string error;
};

class Downloader : public Component {
 public:
  // A longer answer or a larger picture is an error.
  static constexpr int64_t MaxTextBytes = 4 << 20;
  static constexpr int64_t MaxImageBytes = 8 << 20;
  static constexpr int MaxImagePixels = 2 << 20;  // 8 MB in memory, and there may be twenty

  // The first one of the scene; made when there is none.
  static Downloader& Instance();

  void SendGetRequest(std::string url, std::string meta);
  Routine SendGetRequestRoutine(std::string url, std::string meta);
  Event<const std::string&, const std::string&> GetRequestSent;   // text and tag, whatever the status: also 404
  Event<const std::string&, const std::string&> GetRequestError;  // error and tag, when no whole answer came

  // PNG or JPEG.
  float ImageTimeoutSeconds = 15;
  void DownloadImage(std::string uri, std::string meta);
  Routine DownloadImageRoutine(std::string uri, std::string meta);
  Event<const DownloadedImage&, const std::string&> ImageDownloaded;  // also after an error

  void OnCreated() override;

 private:
  static inline Handle<Downloader> _instance;
};
