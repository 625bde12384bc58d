// Where files live, and the few things done to whole files and trees of them. Any thread may use them.
//
// Every failure is an IoError that names the file. If the disk has refused something it is a DiskError; a full disk is
// a DiskFullError, a refused access an AccessDeniedError.
#pragma once

#include <cstddef>
#include <filesystem>
#include <initializer_list>
#include <span>
#include <string>
#include <string_view>
#include <system_error>
#include <vector>

using Bytes = std::vector<std::byte>;

namespace Folders {

// ---- Places ----

// What the player made: worlds and settings.
const std::filesystem::path& Persistent();
// Files that nobody misses when they go. On the same disk as Persistent, so a finished file can be renamed into it.
const std::filesystem::path& Temporary();
// Where the player looks for pictures.
const std::filesystem::path& Pictures();
// Moves all three into this folder: for tests, and for a second player. Call it before anything else uses them.
void SetPersistent(const std::filesystem::path& folder);

// ---- What ships with the game ----

// An asset by name, such as "texts/en.txt". On a phone these are not files, so ask here and nowhere else. They lie in
// the folder `assets` beside the program, or where the environment variable TARNWICK_ASSETS says. Names that lead
// out of there are an ArgumentError.
Bytes ReadAsset(std::string_view name);
bool HasAsset(std::string_view name);

// ---- Whole files and trees ----

// Whether there is such a file or folder. When the disk cannot tell, that is an IoError: whoever deletes, replaces or
// makes anew what is "not there" must not take one for the other.
bool Exists(const std::filesystem::path& path);
// All that lies in a folder; nothing when there is no such folder. Any other failure is an IoError too.
std::vector<std::filesystem::path> EntriesOf(const std::filesystem::path& folder);
Bytes ReadFile(const std::filesystem::path& path);
// Written beside, synced and renamed: afterwards the file has its old or its new content, never a part.
void ReplaceFile(const std::filesystem::path& path, std::span<const std::byte> content);

// These make the folders above `to`, and replace the files that are already there.
void CopyTree(const std::filesystem::path& from, const std::filesystem::path& to);
void MoveTree(const std::filesystem::path& from, const std::filesystem::path& to);
// Copies a folder with all below it, but only files whose names end in one of the texts. The old destination goes.
void CopyTo(const std::filesystem::path& source, const std::filesystem::path& destination,
            std::initializer_list<std::string_view> including);
// Fine when there is nothing.
void DeleteTree(const std::filesystem::path& path);

// Throws the exception for a failed operation: `what` says what could not be done, such as "Cannot write " + path.
[[noreturn]] void Fail(const std::string& what, std::error_code reason);

}  // namespace Folders
