// Small pictures that fly off a place and are gone soon: crumbs, sparks, smoke. They live in the world, so their
// emitter may move on.
//
//   Particles& crumbs = stone.Add<Particles>(blockMaterial, ParticleLook{.speed = {1, 3}, .gravity = -9});
//   crumbs.SetFragment({0.25f, 0.5f, 0.02f, 0.02f});
//   crumbs.Emit(7);
#pragma once

#include <memory>
#include <vector>

#include "engine/drawing/Renderer.h"

struct ParticleLook {
  struct Range {
    float min, max;
  };
  Range life{0.4f, 0.8f};   // seconds
  Range size{0.1f, 0.15f};  // width in the scene
  Range speed{0.5f, 1.5f};  // units a second
  float spread = 180;       // largest angle to the emitter's forward direction; 180 is all around
  float radius = 0.1f;      // how far from the emitter they begin at most
  float gravity = 0;        // units a second squared; negative ones fall
  float perSecond = 10;     // while streaming
  float endSize = 1;        // the share of their size that is left in the end
  float widest = 1e6f;      // as a share of their distance to the eye
  bool fades = false;       // they become clear towards the end; for see-through materials
};

class Particles : public Renderer {
 public:
  explicit Particles(std::shared_ptr<Material> material, ParticleLook look = {});

  // These count for the particles that begin from now on.
  void SetColor(Color color) { _color = color; }
  void SetFragment(const Rectangle& part) { _fragment = part; }  // of the material's texture, from 0 to 1

  void Emit(int count);
  void SetStreaming(bool on);
  bool IsStreaming() const { return _isStreaming; }
  void Clear() { _living.clear(); }

  int Count() const { return int(_living.size()); }
  // Whether there is any or will be.
  bool IsAlive() const { return _isStreaming || !_living.empty(); }

  Box Bounds() const override;
  void OnLateFrame() override;
  void OnDisabled() override;

 protected:
  int TriangleCount(int list) const override { return list == 0 ? Count() * 2 : 0; }
  void Draw(int list, const View& view) const override;

 private:
  struct Particle {
    Vector3 position, velocity;
    float age, life, size;
    Color color;
    Rectangle fragment;
  };

  ParticleLook _look;
  Color _color;
  Rectangle _fragment{0, 0, 1, 1};
  std::vector<Particle> _living;
  bool _isStreaming = false;
  float _due = 0;  // how many the stream still has to send
};
