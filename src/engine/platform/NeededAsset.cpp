#include "engine/platform/NeededAsset.h"

#include <atomic>

#include "engine/Errors.h"

namespace {
std::atomic<void (*)(const std::string&)> missingListener = nullptr;
}

Bytes NeededAsset::Read(std::string_view name) {
  try {
    return Folders::ReadAsset(name);
  } catch (const IoError& error) {
    if (const auto listener = missingListener.load()) listener(error.what());
    throw;
  }
}

void NeededAsset::SetMissingListener(void (*listener)(const std::string& message)) {
  missingListener = listener;
}
