#include "engine/web/Web.h"

#include <SDL.h>
#include <curl/curl.h>
#include <fmt/format.h>

#include <algorithm>
#include <atomic>
#include <cctype>
#include <cstdio>

#include "engine/Completions.h"
#include "engine/Errors.h"
#include "engine/Log.h"
#include "engine/Patience.h"
#include "engine/web/CurlJob.h"

// One thread moves all transfers. It owns a transfer's CURL parts and its answer until the answer is posted to the main
// thread; from then on only the main thread looks at it.

struct WebTransfer::State {
  // Must stay unchanged while the transfer runs: curl reads the raw body straight from here,
  // without a copy.
  WebRequest request;
  std::function<void(const WebAnswer&)> done;
  WebAnswer answer;
  bool isDone = false;  // main thread

  // Set on the main thread and read on the transfer's; the two fractions below go the other way.
  // Hence the atomics.
  std::atomic<bool> isCancelled = false;
  std::atomic<float> sent = 0, received = 0;
};

namespace {

using TransferState = std::shared_ptr<WebTransfer::State>;

constexpr long kRedirects = 10;

// ---- One transfer, on the thread that moves them ----

class Job : public CurlJob {
 public:
  explicit Job(TransferState state) : _state(std::move(state)) {
    const WebRequest& request = _state->request;
    Set(CURLOPT_URL, request.address.c_str());
    // Neither the address nor a redirect may lead curl to another scheme, such as file or ftp.
    Set(CURLOPT_PROTOCOLS_STR, "http,https");
    Set(CURLOPT_REDIR_PROTOCOLS_STR, "http,https");
    Set(CURLOPT_FOLLOWLOCATION, 1L);
    Set(CURLOPT_MAXREDIRS, kRedirects);
    Set(CURLOPT_USERAGENT, "Tarnwick");
    Set(CURLOPT_ACCEPT_ENCODING, "");
    // Curl counts in whole milliseconds, so a stretched limit of 2.5 seconds becomes 2500. It
    // takes 0 as no limit.
    Set(CURLOPT_TIMEOUT_MS, long(Patience::Stretch(request.timeoutSeconds) * 1000));
    Set(CURLOPT_ERRORBUFFER, _error);
    Set(CURLOPT_WRITEFUNCTION, &Job::OnBody);
    Set(CURLOPT_WRITEDATA, this);
    Set(CURLOPT_NOPROGRESS, 0L);
    Set(CURLOPT_XFERINFOFUNCTION, &Job::OnProgress);
    Set(CURLOPT_XFERINFODATA, this);
    SetHeaders(request);
    SetContent(request);
    if (!request.saveTo.empty()) OpenFile();
  }

  // Curl keeps pointers to the form and the headers, so both are freed only after CleanUp.
  // DropFile removes the part file of a job that goes without reaching End.
  ~Job() override {
    CleanUp();
    curl_mime_free(_form);
    curl_slist_free_all(_headers);
    DropFile();
  }

  bool IsCancelled() const override { return _state->isCancelled; }

  void End(CURLcode result) override {
    WebAnswer& answer = _state->answer;
    long status = 0;
    const char* address = nullptr;
    curl_easy_getinfo(Curl(), CURLINFO_RESPONSE_CODE, &status);
    curl_easy_getinfo(Curl(), CURLINFO_EFFECTIVE_URL, &address);
    answer.status = int(status);
    answer.address = address ? address : "";
    // A reason that Fail has left goes first: curl itself would only report that a callback
    // stopped the transfer.
    if (result != CURLE_OK && answer.error.empty()) answer.error = *_error ? _error : curl_easy_strerror(result);
    // KeepFile may still fail and set the error, so the body is cleared only after it. For an
    // error or a status from 400 on, the file is still open here and DropFile removes it.
    if (answer.error.empty() && status < 400 && _file) KeepFile();
    if (!answer.error.empty()) answer.body.clear();
    DropFile();
    // The lambda holds the State and not the Job, which may be gone before the main thread gets to
    // it.
    Completions::Post([state = _state] { Deliver(*state); });
  }

 private:
  void SetHeaders(const WebRequest& request) {
    for (const auto& [name, value] : request.headers) {
      _headers = curl_slist_append(_headers, fmt::format("{}: {}", name, value).c_str());
    }
    Set(CURLOPT_HTTPHEADER, _headers);
  }

  // The first kind that is present wins: body, then files with the fields, then fields alone. With
  // none of them curl keeps to its GET.
  void SetContent(const WebRequest& request) {
    if (!request.body.empty()) {
      // The size is told apart because the body may hold zero bytes, at which curl would otherwise
      // end it.
      Set(CURLOPT_POSTFIELDSIZE_LARGE, curl_off_t(request.body.size()));
      Set(CURLOPT_POSTFIELDS, request.body.data());
    } else if (!request.files.empty()) {
      SetForm(request);
    } else if (!request.fields.empty()) {
      std::string form;
      for (const auto& [name, value] : request.fields) {
        form += (form.empty() ? "" : "&") + PercentEncoded(name) + "=" + PercentEncoded(value);
      }
      // Curl must copy this one, as `form` goes at the end of the block. The fields q = "a b" and
      // n = "1" give "q=a%20b&n=1".
      Set(CURLOPT_COPYPOSTFIELDS, form.c_str());
    }
  }

  void SetForm(const WebRequest& request) {
    _form = curl_mime_init(Curl());
    for (const auto& [name, value] : request.fields) {
      curl_mimepart* part = curl_mime_addpart(_form);
      curl_mime_name(part, name.c_str());
      curl_mime_data(part, value.data(), value.size());
    }
    for (const WebFile& file : request.files) {
      curl_mimepart* part = curl_mime_addpart(_form);
      curl_mime_name(part, file.field.c_str());
      if (file.path.empty()) {
        curl_mime_data(part, reinterpret_cast<const char*>(file.content.data()), file.content.size());
      } else {
        curl_mime_filedata(part, file.path.c_str());
      }
      // After curl_mime_filedata, which sets the name from the path; this one replaces it.
      curl_mime_filename(part, file.name.c_str());
      if (!file.contentType.empty()) curl_mime_type(part, file.contentType.c_str());
    }
    Set(CURLOPT_MIMEPOST, _form);
  }

  void OpenFile() {
    _filePath = _state->request.saveTo;
    // Appended to the name itself: "maps/a.zip" is written as "maps/a.zip.part". In the same
    // folder, the later rename needs no copying.
    _filePath += ".part";
    _file = std::fopen(_filePath.c_str(), "wb");
    // The transfer starts all the same; Keep ends it at the first bytes of a body, and End reports
    // this error.
    if (!_file) Fail("Cannot write " + _filePath.string());
  }

  void KeepFile() {
    // Closing writes out what is still buffered, so a full disk may show only here. The pointer is
    // emptied even on failure, as a FILE must not be closed twice.
    bool isWritten = std::fclose(std::exchange(_file, nullptr)) == 0;
    std::error_code error;
    if (isWritten) std::filesystem::rename(_filePath, _state->request.saveTo, error);
    if (!isWritten || error) Fail("Cannot write " + _state->request.saveTo.string());
  }

  void DropFile() {
    if (_file) std::fclose(std::exchange(_file, nullptr));
    std::error_code error;
    if (!_filePath.empty()) std::filesystem::remove(_filePath, error);  // gone already when all went well
  }

  // Curl ends the transfer when a callback returns less than it was given.
  size_t Fail(const std::string& reason) {
    _state->answer.error = reason;
    return 0;
  }

  static size_t OnBody(char* data, size_t, size_t length, void* self) {
    return static_cast<Job*>(self)->Keep(data, length);
  }

  size_t Keep(const char* data, size_t length) {
    _length += length;
    // Checked before anything is stored. With a limit of 10, pieces of 6 and 5 bytes end the
    // transfer at the second, while exactly 10 bytes pass.
    if (_length > _state->request.maxBytes) return Fail("The answer is too long");
    if (_state->request.saveTo.empty()) {
      auto bytes = reinterpret_cast<const std::byte*>(data);
      _state->answer.body.insert(_state->answer.body.end(), bytes, bytes + length);
      return length;
    }
    if (!_file || std::fwrite(data, 1, length, _file) != length) return Fail("Cannot write " + _filePath.string());
    return length;
  }

  static int OnProgress(void* self, curl_off_t toReceive, curl_off_t received, curl_off_t toSend, curl_off_t sent) {
    WebTransfer::State& state = *static_cast<Job*>(self)->_state;
    // Curl gives a total of 0 while it does not know the length; the fraction then stays as it
    // was. 250 of 1000 bytes give 0.25.
    if (toReceive > 0) state.received = float(received) / float(toReceive);
    if (toSend > 0) state.sent = float(sent) / float(toSend);
    return 0;
  }

  static void Deliver(WebTransfer::State& state) {
    if (state.isCancelled) return;
    // Set before the call, so that `done` can already ask for Answer, and a Cancel from within it
    // changes nothing.
    state.isDone = true;
    if (auto done = std::exchange(state.done, nullptr)) done(state.answer);
  }

  TransferState _state;
  curl_slist* _headers = nullptr;
  curl_mime* _form = nullptr;
  std::filesystem::path _filePath;
  FILE* _file = nullptr;
  int64_t _length = 0;
  char _error[CURL_ERROR_SIZE] = "";
};

bool IsWebAddress(std::string_view address) {
  auto startsWith = [&](std::string_view scheme) {
    return address.size() > scheme.size() && SDL_strncasecmp(address.data(), scheme.data(), scheme.size()) == 0;
  };
  // Blanks, control characters and 127 are refused. Without the cast, bytes from 128 on would be
  // negative where char is signed, and be refused too.
  return (startsWith("http://") || startsWith("https://")) &&
         std::ranges::none_of(address, [](char c) { return static_cast<unsigned char>(c) <= ' ' || c == 127; });
}

void CheckWebAddress(const std::string& address) {
  if (!IsWebAddress(address)) throw ArgumentError("address", "Not the address of a web page: " + address);
}

std::function<void(const std::string&)>& Browser() {
  // Never destroyed, so it can still be used while other static objects go at the end of the
  // program.
  static auto& browser = *new std::function<void(const std::string&)>;
  return browser;
}

void HandToSystem(const std::string& address) {
  if (Browser()) return Browser()(address);
  if (SDL_OpenURL(address.c_str()) != 0) Log::Warning("Cannot open the browser: " + std::string(SDL_GetError()));
}

}  // namespace

std::string PercentEncoded(std::string_view text) {
  // Curl takes a length of 0 as "measure it yourself" and would read on past an empty view.
  if (text.empty()) return "";
  const std::unique_ptr<char, void (*)(void*)> encoded(curl_easy_escape(nullptr, text.data(), int(text.size())),
                                                       curl_free);
  return encoded ? encoded.get() : "";
}

WebTransfer::WebTransfer(WebRequest request, std::function<void(const WebAnswer&)> done)
    : _state(std::make_shared<State>()) {
  // Before anything starts: a refused address leaves no transfer behind.
  CheckWebAddress(request.address);
  _state->request = std::move(request);
  _state->done = std::move(done);
  CurlJob::Start([state = _state]() -> std::unique_ptr<CurlJob> {
    return state->isCancelled ? nullptr : std::make_unique<Job>(state);
  });
}

WebTransfer& WebTransfer::operator=(WebTransfer&& other) noexcept {
  if (this != &other) {
    // The old request must be cancelled by hand. Merely replacing the pointer would let it run on
    // and call its `done`.
    Cancel();
    _state = std::move(other._state);
  }
  return *this;
}

bool WebTransfer::IsDone() const {
  return _state && _state->isDone;
}

const WebAnswer& WebTransfer::Answer() const {
  if (!IsDone()) throw InvalidOperationError("The answer has not arrived yet");
  return _state->answer;
}

float WebTransfer::Sent() const {
  return _state ? _state->sent.load() : 0;
}
float WebTransfer::Received() const {
  return _state ? _state->received.load() : 0;
}

void WebTransfer::Cancel() {
  if (!_state || _state->isDone) return;
  // Taken out first: if clearing `done` destroys the owner of this transfer, the Cancel in its
  // destructor finds nothing left to do. A finished transfer never gets here and keeps its answer.
  const std::shared_ptr<State> state = std::move(_state);
  state->isCancelled = true;
  state->done = nullptr;  // what it captured goes here, not on the thread that lets go last
  CurlJob::TellOfCancellation();
}

Wait EndOf(const WebTransfer& transfer) {
  // Holds the State itself, so the wait outlasts the WebTransfer. Deliver never marks a cancelled
  // one as done, so that case must end the wait as well.
  return Until([state = transfer._state] { return !state || state->isDone || state->isCancelled; });
}

bool IsWebBusy() {
  return CurlJob::IsAnyUnderWay();
}

void OpenInBrowser(const std::string& address) {
  CheckWebAddress(address);
  HandToSystem(address);
}

void ShowFolder(const std::filesystem::path& folder) {
  std::string address = "file://";
  for (const auto& name : std::filesystem::absolute(folder).relative_path()) {
    address += "/" + PercentEncoded(name.string());
  }
  HandToSystem(address);
}

void SetBrowser(std::function<void(const std::string&)> browser) {
  // An empty function brings the system's browser back.
  Browser() = std::move(browser);
}
