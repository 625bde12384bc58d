#include "engine/web/CurlJob.h"

#include <atomic>
#include <cstdlib>
#include <filesystem>
#include <map>
#include <mutex>
#include <string>
#include <thread>
#include <utility>
#include <vector>

#include "engine/platform/Folders.h"

namespace {

constexpr long kConnectSeconds = 30;
constexpr long kStalledSeconds = 60;

std::atomic<bool> isAnyUnderWay = false;  // changes under the lock of the mover

// This machine itself, besides those that the environment names.
std::string HostsWithoutProxy() {
  const char* named = getenv("no_proxy") ? getenv("no_proxy") : getenv("NO_PROXY");
  if (named && std::string_view(named) == "*") return named;
  return std::string("localhost,127.0.0.0/8,::1,") + (named ? named : "");
}

// A PC's curl knows where the system keeps its certificates, a phone's does not: there the game brings its own.
Bytes OwnCertificates() {
  constexpr const char* kAsset = "certificates.pem";
  const curl_version_info_data& curl = *curl_version_info(CURLVERSION_NOW);
  for (const char* place : {curl.cainfo, curl.capath}) {
    if (place && std::filesystem::exists(place)) return {};
  }
  return Folders::HasAsset(kAsset) ? Folders::ReadAsset(kAsset) : Bytes();
}

// The thread that moves all jobs.
class Mover {
 public:
  static Mover& Instance() {
    static auto& mover = *new Mover;  // static transfers may still be cancelled after its end
    return mover;
  }

  void Add(CurlJob::Maker make) {
    {
      std::lock_guard lock(_mutex);
      _new.push_back(std::move(make));
      isAnyUnderWay = true;
    }
    Wake();
  }

  void Wake() { curl_multi_wakeup(_multi); }

 private:
  Mover() {
    curl_global_init(CURL_GLOBAL_DEFAULT);
    _multi = curl_multi_init();
    _thread = std::thread([this] { Run(); });
    std::atexit([] { Instance().End(); });  // before the libraries' own ends, which are known by now
  }

  void End() {
    _isEnding = true;
    Wake();
    _thread.join();
  }

  void Run() {
    while (!_isEnding) {
      StartNew();
      int running = 0;
      curl_multi_perform(_multi, &running);
      EndFinished();
      DropCancelled();
      if (std::lock_guard lock(_mutex); _jobs.empty() && _new.empty()) isAnyUnderWay = false;
      curl_multi_poll(_multi, nullptr, 0, 1000, nullptr);
    }
    for (auto& [curl, job] : _jobs) curl_multi_remove_handle(_multi, curl);
    _jobs.clear();
  }

  void StartNew() {
    std::vector<CurlJob::Maker> makers;
    {
      std::lock_guard lock(_mutex);
      makers.swap(_new);
    }
    DropCancelled();  // first, since a new one may be saved to the same file
    for (const CurlJob::Maker& make : makers) {
      std::unique_ptr<CurlJob> job = make();
      if (!job) continue;
      curl_multi_add_handle(_multi, job->Curl());
      _jobs[job->Curl()] = std::move(job);
    }
  }

  void EndFinished() {
    int left = 0;
    while (CURLMsg* message = curl_multi_info_read(_multi, &left)) {
      if (message->msg != CURLMSG_DONE) continue;
      CURL* curl = message->easy_handle;
      CURLcode result = message->data.result;
      curl_multi_remove_handle(_multi, curl);
      _jobs[curl]->End(result);
      _jobs.erase(curl);
    }
  }

  void DropCancelled() {
    std::erase_if(_jobs, [&](auto& entry) {
      if (!entry.second->IsCancelled()) return false;
      curl_multi_remove_handle(_multi, entry.first);
      return true;
    });
  }

  CURLM* _multi = nullptr;
  std::map<CURL*, std::unique_ptr<CurlJob>> _jobs;
  std::mutex _mutex;
  std::vector<CurlJob::Maker> _new;
  std::atomic<bool> _isEnding = false;
  std::thread _thread;
};

}  // namespace

void CurlJob::Start(Maker make) {
  Mover::Instance().Add(std::move(make));
}

void CurlJob::TellOfCancellation() {
  Mover::Instance().Wake();
}

bool CurlJob::IsAnyUnderWay() {
  return isAnyUnderWay;
}

CurlJob::CurlJob() : _curl(curl_easy_init()) {
  Set(CURLOPT_NOPROXY, HostsWithoutProxy().c_str());
  Set(CURLOPT_NOSIGNAL, 1L);
  Set(CURLOPT_QUICK_EXIT, 1L);  // a name that is still looked up does not keep the program from ending
  Set(CURLOPT_CONNECTTIMEOUT, kConnectSeconds);
  Set(CURLOPT_LOW_SPEED_LIMIT, 1L);
  Set(CURLOPT_LOW_SPEED_TIME, kStalledSeconds);
  static auto& certificates = *new Bytes(OwnCertificates());
  curl_blob lent{certificates.data(), certificates.size(), CURL_BLOB_NOCOPY};
  if (lent.len > 0) Set(CURLOPT_CAINFO_BLOB, &lent);
}

void CurlJob::CleanUp() {
  curl_easy_cleanup(std::exchange(_curl, nullptr));
}
