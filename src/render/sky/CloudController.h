// Twenty clouds that drift across a square of sky. One that leaves it is followed by a new one on the other side.
#pragma once

#include <vector>

#include "engine/Maths.h"
#include "engine/scene/Component.h"

class MeshRenderer;

class CloudController : public Component {
 public:
  static constexpr int MaxClouds = 20;
  static constexpr int SkySize = 100;  // from the middle to each side
  static constexpr int MinCloudSize = 10, MaxCloudSize = 30;

  // The larger ones are darker and thinner.
  void SetColor(Color color) { _color = color; }

  void OnCreated() override;
  void OnFrame() override;

 private:
  struct CloudInfo {
    MeshRenderer* cloud;
    float size;  // from 0 to 1
  };

  CloudInfo BuildCloud(Vector2 place);
  void Paint(const CloudInfo& info) const;

  std::vector<CloudInfo> _clouds;
  Color _color;
};
