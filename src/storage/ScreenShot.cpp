/*
 * Stores the camera's view as a PNG of fixed height in place of the file at the path.
 */
#include "storage/ScreenShot.h"

#include <system_error>

#include "engine/drawing/Camera.h"
#include "engine/drawing/Graphics.h"
#include "engine/drawing/Texture.h"
#include "engine/platform/Folders.h"

void TakeScreenShot(const Camera& camera, const std::filesystem::path& path) {
  constexpr int kHeight = 512;
  // The scale to 512 lines: a 1920 by 1080 screen gives about 0.474 and a picture 910 pixels wide.
  const float widthOfALine = static_cast<float>(kHeight) / static_cast<float>(Graphics::Height());
  const auto picture = camera.Picture(static_cast<int>(widthOfALine * static_cast<float>(Graphics::Width())), kHeight);
  if (!picture) return;
  std::error_code ignored;  // the file tells what is wrong
  std::filesystem::create_directories(path.parent_path(), ignored);
  Folders::ReplaceFile(path, picture->ToPng());
}
