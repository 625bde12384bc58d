// Small pictures that fly off a place and fade: crumbs, sparks, smoke. They live in world space, so the emitter may
// move on.
//
//   Particles& crumbs = stone.Add<Particles>(blockMaterial, ParticleLook{.speed = {1, 3}, .gravity = -9});
//   crumbs.SetFragment({0.25f, 0.5f, 0.02f, 0.02f});
//   crumbs.Emit(7);
#pragma once

#include "engine/drawing/Mesh.h"
#include "engine/drawing/Renderer.h"

struct Range {
  float min = 0, max = 0;
};

struct ParticleLook {
  Range life{0.4f, 0.8f};   // seconds
  Range size{0.1f, 0.15f};  // width in the scene
  Range speed{0.5f, 1.5f};  // away from the emitter, units a second
  float spread = 180;       // degrees around the emitter's forward direction; 180 is all around
  float radius = 0.1f;      // how far from the emitter they begin
  float gravity = 0;        // units a second squared, negative falls
  float perSecond = 10;     // while streaming
  float endSize = 1;        // share of the size that is left at the end of life
  bool fades = false;       // becomes clear towards the end of life
};

class Particles : public Renderer {
 public:
  Particles(std::shared_ptr<Material> material, ParticleLook look);

  ParticleLook look;

  // For particles that begin from now on.
  void SetColor(Color color) { _color = color; }
  void SetFragment(const Rectangle& uv) { _fragment = uv; }

  void Emit(int count);
  void SetStreaming(bool on);
  bool IsStreaming() const { return _streaming; }
  void Clear();
  // Whether any particle lives or will come.
  bool IsAlive() const { return _streaming || !_alive.empty(); }
  int Count() const { return int(_alive.size()); }

  Box Bounds() const override;
  void OnLateFrame() override;
  void OnDisabled() override;

 protected:
  void DrawList(int list) const override;
  bool HasList(int list) const override;
  const Matrix4& Place() const override;

 private:
  struct Particle {
    Vector3 position, velocity;
    float age, life, size;
    Color color;
    Rectangle fragment;
  };
  std::vector<Particle> _alive;
  Color _color;
  Rectangle _fragment{0, 0, 1, 1};
  bool _streaming = false;
  float _owed = 0;  // parts of a particle that streaming still has to send
};
