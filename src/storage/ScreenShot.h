// The screenshot that the list of saved worlds shows for each.
#pragma once

#include <filesystem>

class Camera;

// Main thread. What the camera sees, 512 pixels high and shaped like the screen, as a PNG file. Nothing when nothing is
// drawn. Throws an IoError.
void TakeScreenShot(const Camera& camera, const std::filesystem::path& path);
