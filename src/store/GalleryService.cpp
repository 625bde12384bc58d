#include "store/GalleryService.h"

#include "core/log/SLogger.h"
#include "engine/platform/Device.h"
#include "services/platform/PlatformServices.h"

Routine GalleryService::SaveFileToGallery(std::filesystem::path filePath) {
  SLogger::LogForcibly("Save existing file to gallery " + filePath.string());
  for (bool isKnown = Device::Get().platform != Device::Platform::Android; !isKnown;) {
    isKnown = PlatformServices::Get().gallery->ScanMedia(filePath);
    co_await EndOfFrame();
  }
  FileSaved.Raise();
}

void GalleryService::OpenGallery() {
  PlatformServices::Get().gallery->Open();
}
