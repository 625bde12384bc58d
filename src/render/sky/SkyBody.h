// The sun and the moon: pictures that travel on a circle round the eye, each at its own times. While they rise and set
// they are larger and fade in or out.
//
//   SkyBody::Add(sky, SkyBody::Sun);
//   SkyBody::Add(sky, SkyBody::Moon);       // another phase each night
#pragma once

#include "core/TimeDate.h"
#include "engine/Maths.h"
#include "engine/scene/Component.h"

class MeshRenderer;

class SkyBody : public Component {
 public:
  // How it stands at a time of day.
  struct Look {
    bool isVisible = false;
    float angle = 0;  // degrees on its way: 0 rises, 90 stands overhead
    float scale = 1;
    Color color;
  };
  struct Kind {
    const char* texture;
    int phases;  // side by side in the picture
    float size;
    Look (*at)(TimeDate);
  };
  static const Kind Sun, Moon;

  static void Add(SceneObject& sky, const Kind& kind);

  // The point of the sky at an angle.
  static Vector3 WayTo(float angle);

  SkyBody(const Kind& kind, MeshRenderer& picture) : _kind(kind), _picture(picture) {}
  void OnFrame() override;

 private:
  const Kind& _kind;
  MeshRenderer& _picture;
  int _phase = 0;
  bool _isVisible = false;
};
