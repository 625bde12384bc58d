// Requests to web servers, in the background.
//
//   WebRequest request;
//   request.address = "https://example.org/news";
//
//   _news = WebTransfer(request, [this](const WebAnswer& answer) { Show(answer.Text()); });   // a member
//
//   WebTransfer transfer(request);                                                            // in a routine
//   co_await EndOf(transfer);
//   if (transfer.Answer().HasArrived()) ...
//
// Main thread only; everything arrives there, through Completions.
#pragma once

#include <cstdint>
#include <filesystem>
#include <functional>
#include <memory>
#include <string>
#include <string_view>
#include <utility>
#include <vector>

#include "engine/platform/Folders.h"
#include "engine/scene/Routine.h"

// For a part of an address or a form: all but letters, digits and -._~ becomes %20 and the like.
std::string PercentEncoded(std::string_view text);

struct WebFile {
  std::string field, name, contentType;
  Bytes content;
  std::filesystem::path path;  // read from here instead, when it is set
};

struct WebRequest {
  std::string address;  // http or https
  std::vector<std::pair<std::string, std::string>> headers;

  // What to send; without any of it this is a GET. Fields alone go as a web form, with files as multipart/form-data.
  std::vector<std::pair<std::string, std::string>> fields;
  std::vector<WebFile> files;
  Bytes body;  // goes as it is, in place of the others

  float timeoutSeconds = 0;     // for the whole transfer; 0 waits as long as something moves
  int64_t maxBytes = 64 << 20;  // a longer answer is an error

  // Where the answer's body goes instead of the memory. The file appears when it is whole, and never for a status from
  // 400 on.
  std::filesystem::path saveTo;
};

struct WebAnswer {
  // Why the server's answer did not arrive whole. Empty for every status, 404 and 500 too.
  std::string error;
  int status = 0;
  std::string address;  // where the answer came from in the end, after redirects
  Bytes body;

  bool HasArrived() const { return error.empty(); }
  bool HasSucceeded() const { return HasArrived() && status < 400; }
  std::string_view Text() const { return {reinterpret_cast<const char*>(body.data()), body.size()}; }
};

// A request on its way. It is cancelled when this object goes; `done` is never called then.
class WebTransfer {
 public:
  WebTransfer() = default;
  // Throws ArgumentError for an address that is neither http nor https.
  explicit WebTransfer(WebRequest request, std::function<void(const WebAnswer&)> done = {});
  WebTransfer(WebTransfer&& other) noexcept = default;
  WebTransfer& operator=(WebTransfer&& other) noexcept;
  ~WebTransfer() { Cancel(); }

  bool IsDone() const;
  const WebAnswer& Answer() const;  // once it is done

  // How much is through, from 0 to 1; 0 while the length is not known.
  float Sent() const;
  float Received() const;

  void Cancel();
  // Lets the request end on its own, when nobody waits for its answer.
  void LetGo() { _state.reset(); }

  struct State;

 private:
  friend Wait EndOf(const WebTransfer& transfer);
  std::shared_ptr<State> _state;
};

Wait EndOf(const WebTransfer& transfer);

// Whether a request or a mail is on its way. Once none is, all answers wait in Completions: for tests.
bool IsWebBusy();

// Shows a page in the system's browser. Any address but http and https is an ArgumentError.
void OpenInBrowser(const std::string& address);
// Shows a folder of this machine in the system's file manager.
void ShowFolder(const std::filesystem::path& folder);
// Takes the place of both: for tests.
void SetBrowser(std::function<void(const std::string& address)> browser);
