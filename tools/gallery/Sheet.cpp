#include "Sheet.h"

#include <algorithm>
#include <utility>

#include "engine/drawing/Camera.h"
#include "engine/drawing/Texture.h"
#include "engine/platform/Folders.h"
#include "engine/scene/SceneObject.h"

Sheet::Sheet(const Eye& eye) : _width(1600), _height(1000) {
  Add(eye);
}

void Sheet::Add(const Eye& eye) {
  SceneObject& object = SceneObject::Create("Eye");
  object.SetLocalPosition(eye.place);
  object.SetLocalRotation(FromEuler(eye.angles));
  Camera& camera = object.Add<Camera>(Renderer::Layer::World);
  camera.SetVerticalAngle(eye.width);
  _pictures.push_back(camera.Picture(_width, _height));
  object.Destroy();
}

void Sheet::Save(const std::filesystem::path& file) const {
  const int count = static_cast<int>(_pictures.size()), rows = (count + _columns - 1) / _columns;
  const int width = std::min(count, _columns) * _width, height = rows * _height;
  std::vector<Color> pixels(static_cast<size_t>(width) * static_cast<size_t>(height));
  for (int i = 0; i < count; ++i) {
    const int left = i % _columns * _width, bottom = (rows - 1 - i / _columns) * _height;
    for (int y = 0; y < _height; ++y)
      for (int x = 0; x < _width; ++x)
        pixels[static_cast<size_t>((bottom + y) * width + left + x)] = _pictures[static_cast<size_t>(i)]->Pixel(x, y);
  }
  Folders::ReplaceFile(file, Texture(width, height, std::move(pixels)).ToPng());
}
