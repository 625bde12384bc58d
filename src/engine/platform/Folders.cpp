#include "engine/platform/Folders.h"

#include <SDL.h>
#include <fcntl.h>
#include <unistd.h>

#include <cerrno>
#include <cstdlib>
#include <memory>
#include <utility>

#include "engine/Errors.h"

namespace fs = std::filesystem;

namespace Folders {
namespace {

struct Places {
  fs::path persistent, temporary, pictures;
};

std::error_code LastError() {
  return {errno, std::generic_category()};
}

std::string Environment(const char* name) {
  const char* value = std::getenv(name);
  return value ? value : "";
}

fs::path PicturesOfThePlayer(const fs::path& persistent) {
  if (std::string folder = Environment("XDG_PICTURES_DIR"); !folder.empty()) return fs::path(folder) / "Tarnwick";
  if (std::string home = Environment("HOME"); !home.empty()) return fs::path(home) / "Pictures" / "Tarnwick";
  return persistent / "pictures";
}

Places PlacesOfThisMachine() {
  std::unique_ptr<char, void (*)(void*)> folder(SDL_GetPrefPath("", "tarnwick"), SDL_free);
  fs::path persistent = folder ? fs::path(folder.get()) : fs::current_path() / "tarnwick-data";
#ifdef __ANDROID__
  persistent /= "data";  // SDL looks for assets in the folder above first, where ours would hide those of the same name
#endif
  return {persistent, persistent / "temporary", PicturesOfThePlayer(persistent)};
}

Places& AllPlaces() {
  static auto& places = *new Places(PlacesOfThisMachine());  // threads may still write while the program ends
  return places;
}

const fs::path& Made(const fs::path& folder) {
  std::error_code error;
  fs::create_directories(folder, error);
  if (error) Fail("Cannot make the folder " + folder.string(), error);
  return folder;
}

// Empty on Android, where SDL finds assets by their bare names.
const std::string& AssetFolder() {
  static const auto& folder = *new std::string([] {
    if (std::string chosen = Environment("TARNWICK_ASSETS"); !chosen.empty()) return chosen + "/";
#ifdef __ANDROID__
    return std::string();
#else
    std::unique_ptr<char, void (*)(void*)> base(SDL_GetBasePath(), SDL_free);
    return std::string(base ? base.get() : "") + "assets/";
#endif
  }());
  return folder;
}

using AssetStream = std::unique_ptr<SDL_RWops, int (*)(SDL_RWops*)>;

AssetStream OpenAsset(std::string_view name) {
  fs::path path(name);
  bool leadsOut = path.is_absolute() || name.find('\\') != name.npos || name.find('\0') != name.npos;
  for (const fs::path& part : path) leadsOut |= part == "..";
  if (name.empty() || leadsOut) throw ArgumentError("name", "Not the name of an asset: " + std::string(name));
  std::string place = AssetFolder() + std::string(name);
  bool isFolder = !AssetFolder().empty() && fs::is_directory(place);  // SDL would open it as a file without end
  return {isFolder ? nullptr : SDL_RWFromFile(place.c_str(), "rb"), SDL_RWclose};
}

class OpenFile {
 public:
  OpenFile(const fs::path& path, int flags) : _file(open(path.c_str(), flags | O_CLOEXEC, 0666)) {}
  ~OpenFile() { Close(); }
  OpenFile(const OpenFile&) = delete;
  OpenFile& operator=(const OpenFile&) = delete;

  explicit operator bool() const { return _file >= 0; }
  int Number() const { return _file; }
  bool Close() { return _file < 0 || close(std::exchange(_file, -1)) == 0; }

 private:
  int _file;
};

bool WriteAll(int file, std::span<const std::byte> content) {
  while (!content.empty()) {
    ssize_t written = write(file, content.data(), content.size());
    if (written < 0 && errno != EINTR) return false;
    if (written > 0) content = content.subspan(written);
  }
  return true;
}

bool WriteSynced(const fs::path& path, std::span<const std::byte> content) {
  OpenFile file(path, O_WRONLY | O_CREAT | O_TRUNC);
  return file && WriteAll(file.Number(), content) && fsync(file.Number()) == 0 && file.Close();
}

}  // namespace

const fs::path& Persistent() {
  return Made(AllPlaces().persistent);
}
const fs::path& Temporary() {
  return Made(AllPlaces().temporary);
}
const fs::path& Pictures() {
  return Made(AllPlaces().pictures);
}

void SetPersistent(const fs::path& folder) {
  AllPlaces() = {folder, folder / "temporary", folder / "pictures"};
}

Bytes ReadAsset(std::string_view name) {
  AssetStream stream = OpenAsset(name);
  if (!stream) throw IoError("There is no asset " + std::string(name) + " in " + AssetFolder());
  Sint64 size = SDL_RWsize(stream.get());
  if (size < 0) throw IoError("Cannot read the asset " + std::string(name) + ": " + SDL_GetError());
  Bytes content(size);
  if (size > 0 && SDL_RWread(stream.get(), content.data(), content.size(), 1) != 1) {
    throw IoError("Cannot read the asset " + std::string(name) + ": " + SDL_GetError());
  }
  return content;
}

bool HasAsset(std::string_view name) {
  return OpenAsset(name) != nullptr;
}

bool Exists(const fs::path& path) {
  std::error_code error;
  const fs::file_status status = fs::status(path, error);
  if (status.type() == fs::file_type::none) Fail("Cannot look for " + path.string(), error);
  return status.type() != fs::file_type::not_found;
}

std::vector<fs::path> EntriesOf(const fs::path& folder) {
  std::vector<fs::path> entries;
  std::error_code error;
  for (fs::directory_iterator entry(folder, error), end; !error && entry != end; entry.increment(error)) {
    entries.push_back(entry->path());
  }
  if (error && error != std::errc::no_such_file_or_directory) Fail("Cannot list " + folder.string(), error);
  return entries;
}

Bytes ReadFile(const fs::path& path) {
  OpenFile file(path, O_RDONLY);
  if (!file) Fail("Cannot open " + path.string(), LastError());
  Bytes content;
  std::byte part[16384];
  for (;;) {
    ssize_t length = read(file.Number(), part, sizeof part);
    if (length == 0) return content;
    if (length > 0) {
      content.insert(content.end(), part, part + length);
    } else if (errno != EINTR) {
      Fail("Cannot read " + path.string(), LastError());
    }
  }
}

void ReplaceFile(const fs::path& path, std::span<const std::byte> content) {
  fs::path beside = path;
  beside += ".new";
  if (!WriteSynced(beside, content) || rename(beside.c_str(), path.c_str()) != 0) {
    std::error_code reason = LastError();
    unlink(beside.c_str());
    Fail("Cannot write " + path.string(), reason);
  }
  OpenFile folder(path.parent_path().empty() ? "." : path.parent_path(), O_RDONLY | O_DIRECTORY);
  if (folder) fsync(folder.Number());  // makes the new name last; where folders cannot be synced, the disk sees to it
}

void CopyTree(const fs::path& from, const fs::path& to) {
  std::error_code error;
  if (to.has_parent_path()) Made(to.parent_path());
  fs::copy(from, to, fs::copy_options::recursive | fs::copy_options::overwrite_existing, error);
  if (error) Fail("Cannot copy " + from.string() + " to " + to.string(), error);
}

void MoveTree(const fs::path& from, const fs::path& to) {
  if (to.has_parent_path()) Made(to.parent_path());
  std::error_code error;
  fs::rename(from, to, error);
  if (!error) return;
  // Another disk, or a folder that is already there.
  if (error != std::errc::cross_device_link && error != std::errc::directory_not_empty &&
      error != std::errc::file_exists) {
    Fail("Cannot move " + from.string() + " to " + to.string(), error);
  }
  CopyTree(from, to);
  DeleteTree(from);
}

void CopyTo(const fs::path& source, const fs::path& destination, std::initializer_list<std::string_view> including) {
  try {
    fs::remove_all(destination);
    fs::create_directories(destination);
    for (const fs::directory_entry& entry : fs::directory_iterator(source)) {
      std::string name = entry.path().filename().string();
      if (entry.is_directory()) {
        CopyTo(entry.path(), destination / name, including);
      } else if (std::any_of(including.begin(), including.end(), [&](auto ending) { return name.ends_with(ending); })) {
        fs::copy_file(entry.path(), destination / name);
      }
    }
  } catch (const fs::filesystem_error& error) {
    Fail("Cannot copy " + source.string() + " to " + destination.string(), error.code());
  }
}

void DeleteTree(const fs::path& path) {
  std::error_code error;
  fs::remove_all(path, error);
  if (error) Fail("Cannot delete " + path.string(), error);
}

void Fail(const std::string& what, std::error_code reason) {
  std::string text = what + ": " + reason.message();
  if (reason == std::errc::no_space_on_device || reason.value() == EDQUOT) throw DiskFullError(text);
  if (reason == std::errc::permission_denied || reason == std::errc::operation_not_permitted ||
      reason == std::errc::read_only_file_system) {
    throw AccessDeniedError(text);
  }
  throw DiskError(text);
}

}  // namespace Folders
