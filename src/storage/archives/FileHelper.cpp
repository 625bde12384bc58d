#include "storage/archives/FileHelper.h"

#include <utility>

#include "core/log/SLogger.h"
#include "core/settings/Constants.h"
#include "storage/WorldJournal.h"
#include "storage/WorldStorage.h"
#include "storage/archives/WorldArchive.h"

namespace fs = std::filesystem;

namespace {

constexpr int kHttpOk = 200;
constexpr int64_t kLargestDownload = 1'200'000'000;

// On the loading bar: the steps before the file, and where its bytes begin and end.
constexpr int kFormProgress[] = {10, 12, 15};
constexpr int kFirstByteProgress = 16, kLastByteProgress = 20;

FileHelper* instance = nullptr;

// Raises `done` with what the work returns, or `failed`.
void RunStep(Worker& worker, std::function<fs::path()> work, Event<fs::path>& done, Event<>& failed) {
  worker.Start([&worker, work = std::move(work), &done, &failed] {
    try {
      worker.Tell([&done, result = work()] { done.Raise(result); });
    } catch (const std::exception& error) {
      SLogger::LogException(error);
      worker.Tell([&failed] { failed.Raise(); });
    }
  });
}

// An address that is none fails like a server that is not there: later.
WebTransfer Transfer(WebRequest request, std::function<void(const WebAnswer&)> done, Worker& worker, Event<>& failed) {
  try {
    return WebTransfer(std::move(request), std::move(done));
  } catch (const ArgumentError& error) {
    SLogger::LogException(error);
    worker.Start([&worker, &failed] { worker.Tell([&failed] { failed.Raise(); }); });
    return {};
  }
}

// Logs why not.
bool HasSucceeded(const WebAnswer& answer) {
  if (answer.HasArrived() && answer.status == kHttpOk) return true;
  const std::string reason = answer.HasArrived() ? "status " + std::to_string(answer.status) : answer.error;
  SLogger::LogError("The transfer of a world failed: " + reason);
  return false;
}

// False only for want of rights.
bool PrepareDownloadFolder(const fs::path& folder) {
  try {
    Folders::DeleteTree(folder.parent_path());
    std::error_code error;
    fs::create_directories(folder, error);
    if (error) Folders::Fail("Cannot make the folder " + folder.string(), error);
  } catch (const IoError& error) {
    SLogger::LogException(error);
    return !dynamic_cast<const AccessDeniedError*>(&error);
  }
  return true;
}

// An old one may keep the game busy for a minute: here the player can cancel it.
void PrepareWorld(const fs::path& folder, const WorldArchive::Checkpoint& checkpoint) {
  try {
    WorldStorage::Prepare(SavedGame(folder, ""), checkpoint);
  } catch (const IoError& error) {
    SLogger::LogException(error);  // the game tells of it when it opens the world
  }
}

}  // namespace

FileHelper* FileHelper::Instance() {
  return instance;
}

void FileHelper::OnCreated() {
  if (instance) throw InvalidOperationError("There is already a FileHelper");
  instance = this;
}

void FileHelper::OnFrame() {
  if (const float sent = _upload.Sent(); sent > 0) {
    ShowUploadProgress(kFirstByteProgress + static_cast<int>(sent * (kLastByteProgress - kFirstByteProgress)));
  }
  ShowDownloadProgress(static_cast<int>(_download.Received() * 100));
}

void FileHelper::OnDestroyed() {
  StopUploadMapFile();
  StopDownloadMapFile();
  instance = nullptr;
}

// ---- To the server ----

void FileHelper::CompressMap(const fs::path& mapPath) {
  StopUploadMapFile();
  const auto pack = [this, mapPath, copy = UploadedWorld()] {
    WorldJournal::Finish(mapPath);
    Folders::CopyTo(mapPath, copy, {"r.0.0.mcr", ".dat"});
    const fs::path archive = copy.parent_path() / Constants::CompressedWorldName;
    WorldArchive::Pack(copy, archive, [this] { _packing.ThrowIfStopped(); });
    return archive;
  };
  RunStep(_packing, pack, MapCompressed, FileUploadFail);
}

fs::path FileHelper::UploadedWorld() {
  return Constants::UploadPathMap();
}

void FileHelper::UploadMapFile(const fs::path& file, const std::string& token) {
  StopUploadMapFile();
  WebRequest request;
  request.address = Constants::WorldUploadURL();
  request.fields = {{"uploadToken", token}};
  request.files = {{.field = "file", .name = file.filename(), .contentType = "gzip", .path = file}};
  request.timeoutSeconds = TimeoutSeconds;
  const auto end = [this](const WebAnswer& answer) { EndUpload(answer); };
  _upload = Transfer(std::move(request), end, _packing, FileUploadFail);
  _uploadProgress = 0;
  for (int progress : kFormProgress) ShowUploadProgress(progress);
}

void FileHelper::StopUploadMapFile() {
  _upload = {};
  _packing.Stop();
}

void FileHelper::EndUpload(const WebAnswer& answer) {
  const WebTransfer ended = std::move(_upload);
  if (!HasSucceeded(answer)) return FileUploadFail.Raise();
  ShowUploadProgress(kLastByteProgress);
  SLogger::Log(LogComponents::Network,
               "File uploaded, server response is: " + std::string(answer.Text().substr(0, 200)));
  (answer.Text() == "OK" ? FileUploadOk : FileUploadFail).Raise();
}

void FileHelper::ShowUploadProgress(int progress) {
  if (progress > _uploadProgress) UploadProgressChanged.Raise(_uploadProgress = progress);
}

// ---- From the server ----

bool FileHelper::DownloadMapFile(int id) {
  StopDownloadMapFile();
  const fs::path file = Constants::DownloadPathMap(std::to_string(id));
  if (!PrepareDownloadFolder(file.parent_path())) return false;
  WebRequest request;
  request.address = Constants::WorldDownloadURL() + std::to_string(id) + "/" + file.filename().string();
  request.saveTo = file;
  request.maxBytes = kLargestDownload;
  request.timeoutSeconds = TimeoutSeconds;
  const auto end = [this, file](const WebAnswer& answer) { EndDownload(answer, file); };
  _download = Transfer(std::move(request), end, _unpacking, DownloadFileFailed);
  _downloadProgress = 0;
  return true;
}

void FileHelper::DecompressMap(const fs::path& gzipFile) {
  StopDownloadMapFile();
  const auto unpack = [this, gzipFile] {
    const auto fileUnpacked = [this] { _unpacking.Tell([this] { DecompressProgressEvent.Raise(); }); };
    const auto checkpoint = [this] { _unpacking.ThrowIfStopped(); };
    if (!gzipFile.has_parent_path()) throw IoError("Exception: decompressedMapDir doesn't exist!");
    WorldArchive::Unpack(gzipFile, gzipFile.parent_path(), checkpoint, fileUnpacked);
    Folders::DeleteTree(gzipFile);
    PrepareWorld(gzipFile.parent_path(), checkpoint);
    return gzipFile.parent_path();
  };
  RunStep(_unpacking, unpack, MapDecompressed, DownloadFileFailed);
}

void FileHelper::StopDownloadMapFile() {
  _download = {};
  _unpacking.Stop();
}

void FileHelper::EndDownload(const WebAnswer& answer, const fs::path& file) {
  const WebTransfer ended = std::move(_download);
  if (!HasSucceeded(answer)) return DownloadFileFailed.Raise();
  ShowDownloadProgress(100);
  DownloadFileCompleted.Raise(file);
}

void FileHelper::ShowDownloadProgress(int percent) {
  if (percent > _downloadProgress) DownloadProgressChanged.Raise(_downloadProgress = percent);
}
