#include "engine/drawing/Particles.h"

#include <algorithm>
#include <cmath>
#include <glm/gtc/matrix_transform.hpp>

#include "engine/Random.h"
#include "engine/Time.h"
#include "engine/drawing/Mesh.h"
#include "engine/drawing/SceneDrawing.h"
#include "engine/scene/SceneObject.h"

namespace {

float Draw(ParticleLook::Range range) {
  return Random::Float(range.min, range.max);
}

// A direction at most so many degrees from +z, each as likely as any other.
Vector3 DrawDirection(float spread) {
  float z = Random::Float(std::cos(glm::radians(spread)), 1), turn = Random::Float(0, glm::radians(360.0f));
  float side = std::sqrt(std::max(0.0f, 1 - z * z));
  return {side * std::cos(turn), side * std::sin(turn), z};
}

}  // namespace

Particles::Particles(std::shared_ptr<Material> material, ParticleLook look) : _look(look) {
  SetMaterial(std::move(material));
}

void Particles::Emit(int count) {
  Vector3 place = Object().Position();
  Quaternion rotation = Object().Rotation();
  for (int i = 0; i < count; i++) {
    Vector3 direction = rotation * DrawDirection(_look.spread);
    _living.push_back({.position = place + direction * Random::Float(0, _look.radius),
                       .velocity = direction * ::Draw(_look.speed),
                       .age = 0,
                       .life = ::Draw(_look.life),
                       .size = ::Draw(_look.size),
                       .color = _color,
                       .fragment = _fragment});
  }
}

void Particles::SetStreaming(bool on) {
  _isStreaming = on;
  _due = 0;
}

void Particles::OnLateFrame() {
  float seconds = Time::FrameSeconds();
  std::erase_if(_living, [&](Particle& particle) {
    particle.age += seconds;
    particle.velocity.y += _look.gravity * seconds;
    particle.position += particle.velocity * seconds;
    return particle.age >= particle.life;
  });
  if (!_isStreaming) return;
  _due += _look.perSecond * seconds;
  int count = int(_due);
  _due -= float(count);
  Emit(count);
}

void Particles::OnDisabled() {
  Clear();
  Renderer::OnDisabled();
}

Box Particles::Bounds() const {
  Box bounds = kEmptyBox;
  for (const Particle& particle : _living) {
    Vector3 reach(particle.size);
    Include(bounds, Box{particle.position - reach, particle.position + reach});
  }
  return bounds;
}

void Particles::Draw(int list, const View& view) const {
  // They move in every frame, so all emitters share what holds their faces; it grows to the largest of them.
  static MeshContent faces;
  static Mesh mesh;
  faces.Clear();
  for (const Particle& particle : _living) {
    float past = particle.age / particle.life;
    Vector3 center = particle.position - view.position;
    float size = std::min(particle.size * (1 + (_look.endSize - 1) * past), _look.widest * glm::length(center));
    Vector3 right = view.rotation * Vector3(size / 2, 0, 0), up = view.rotation * Vector3(0, size / 2, 0);
    Color color = particle.color;
    if (_look.fades) color.a = uint8_t(float(color.a) * (1 - past));
    faces.AddFace({center - right - up, center - right + up, center + right + up, center + right - up},
                  particle.fragment, color);
  }
  mesh.Set(faces);
  SceneDrawing::SetPlace(glm::translate(Matrix4(1), view.position), view);
  mesh.Draw(list);
}
