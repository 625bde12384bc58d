// Where files live, and the few things done to whole trees of them.
#pragma once

#include <cstddef>
#include <filesystem>
#include <span>
#include <string>
#include <string_view>
#include <vector>

using Bytes = std::vector<std::byte>;

namespace Folders {

// What the player made: worlds and settings. Tests set another.
const std::filesystem::path& Persistent();
void SetPersistent(std::filesystem::path folder);
const std::filesystem::path& Temporary();
const std::filesystem::path& Pictures();

// What ships with the game, by name such as "texts/en.txt". On a phone these are not files, so ask here and nowhere
// else. Throws IoError when there is none.
Bytes ReadAsset(std::string_view name);
bool HasAsset(std::string_view name);

// Whole files. Errors are IoError, a full disk DiskFullError, a refused one AccessDeniedError.
Bytes ReadFile(const std::filesystem::path& path);
// Written beside, synced and renamed: afterwards the file has its old or its new content, never a part.
void ReplaceFile(const std::filesystem::path& path, std::span<const std::byte> content);

void CopyTree(const std::filesystem::path& from, const std::filesystem::path& to);
void DeleteTree(const std::filesystem::path& path);

}  // namespace Folders
