// What web requests and mails share: one thread moves them all. A job is made, ended and destroyed on that thread.
// For this folder only.
#pragma once

#include <curl/curl.h>

#include <functional>
#include <memory>

class CurlJob {
 public:
  // May answer none, for what was cancelled meanwhile.
  using Maker = std::function<std::unique_ptr<CurlJob>()>;
  static void Start(Maker make);
  static void TellOfCancellation();
  static bool IsAnyUnderWay();

  CurlJob(const CurlJob&) = delete;
  CurlJob& operator=(const CurlJob&) = delete;
  virtual ~CurlJob() = default;

  CURL* Curl() const { return _curl; }
  virtual bool IsCancelled() const { return false; }  // then it is dropped, and never ended
  virtual void End(CURLcode /*result*/) {}

 protected:
  CurlJob();
  // Each subclass's destructor begins with this, while all that it has lent to curl is still there.
  void CleanUp();

  template <typename Value>
  void Set(CURLoption option, Value value) {
    curl_easy_setopt(_curl, option, value);
  }

 private:
  CURL* _curl;
};
