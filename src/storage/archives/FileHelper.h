// Brings the world of a room to the server and back. The host of a new room:
//
//   files.CompressMap(game.Path());           // MapCompressed(archive)          or FileUploadFail
//   files.UploadMapFile(archive, token);      // FileUploadOk                    or FileUploadFail
//   SavedGame(FileHelper::UploadedWorld(), name)
//
// and a guest:
//
//   files.DownloadMapFile(room);              // DownloadFileCompleted(archive)  or DownloadFileFailed
//   files.DecompressMap(archive);             // MapDecompressed(folder)         or DownloadFileFailed
//   SavedGame(folder, name)
//
// Each step runs in the background and ends with one of its two events, never inside the call. Main thread only; the
// events arrive there. With the component ends all that it does.
#pragma once

#include <filesystem>
#include <functional>
#include <string>

#include "engine/Event.h"
#include "engine/scene/Component.h"
#include "engine/web/Web.h"
#include "storage/Worker.h"

class FileHelper : public Component {
 public:
  // None while there is none. A second one is an InvalidOperationError.
  static FileHelper* Instance();

  // For a whole transfer: as long as the server keeps a place in the room. One that stands still ends after a minute.
  float TimeoutSeconds = 15 * 60;

  // ---- To the server ----

  // Copies what travels of a world that is not open, and packs the copy.
  void CompressMap(const std::filesystem::path& mapPath);
  // That copy. The host plays in it, so that nothing the room does can touch the saved world.
  static std::filesystem::path UploadedWorld();
  void UploadMapFile(const std::filesystem::path& file, const std::string& token);
  // Of both steps. No event follows.
  void StopUploadMapFile();

  Event<std::filesystem::path> MapCompressed;
  Event<int> UploadProgressChanged;  // as the loading bar shows it: from 10 to 20
  Event<> FileUploadOk, FileUploadFail;

  // ---- From the server ----

  // Deletes all earlier downloads. False when the right to do so is missing; nothing begins then.
  [[nodiscard]] bool DownloadMapFile(int id);
  // Unpacks beside the archive, deletes it, and prepares the world for WorldStorage.
  void DecompressMap(const std::filesystem::path& gzipFile);
  // Of both steps. No event follows.
  void StopDownloadMapFile();

  Event<int> DownloadProgressChanged;  // percent
  Event<std::filesystem::path> DownloadFileCompleted;
  Event<> DecompressProgressEvent;  // for each file
  Event<std::filesystem::path> MapDecompressed;
  Event<> DownloadFileFailed;

  void OnCreated() override;
  void OnFrame() override;
  void OnDestroyed() override;

 private:
  void EndUpload(const WebAnswer& answer);
  void EndDownload(const WebAnswer& answer, const std::filesystem::path& file);
  void ShowUploadProgress(int progress);
  void ShowDownloadProgress(int percent);

  WebTransfer _upload, _download;
  int _uploadProgress = 0, _downloadProgress = 0;  // as last told
  Worker _packing, _unpacking;
};
