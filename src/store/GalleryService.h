// Makes pictures that the game has written known to the phone's photo gallery, and opens that. Main thread only.
#pragma once

#include <filesystem>

#include "engine/Event.h"
#include "engine/scene/Routine.h"

namespace GalleryService {

// Asks the gallery in each frame until it has the file; only Android needs asking.
Routine SaveFileToGallery(std::filesystem::path filePath);
inline Event<> FileSaved;

void OpenGallery();

}  // namespace GalleryService
