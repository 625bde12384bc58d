/*
 * Turns a camera's object and angle into what drawing needs: Look gives the matrix and planes,
 * RayThrough goes the other way from a pixel, Picture draws into a texture. SceneDrawing knows the
 * camera from OnEnabled to OnDisabled.
 */
#include "engine/drawing/Camera.h"

#include <cmath>
#include <glm/gtc/matrix_transform.hpp>

#include "engine/drawing/Graphics.h"
#include "engine/drawing/RenderTarget.h"
#include "engine/drawing/SceneDrawing.h"
#include "engine/scene/SceneObject.h"

namespace {

float ScreenShape() {
  return float(Graphics::Width()) / float(Graphics::Height());
}

std::array<Vector4, 6> PlanesOf(const Matrix4& toScreen, Vector3 position) {
  Matrix4 rows = glm::transpose(toScreen);
  // A point is inside when -w <= x <= w, and likewise for y and z, so each side is the last row
  // plus or minus another.
  std::array<Vector4, 6> planes{rows[3] + rows[0], rows[3] - rows[0], rows[3] + rows[1],
                                rows[3] - rows[1], rows[3] + rows[2], rows[3] - rows[2]};
  for (Vector4& plane : planes) {
    plane /= glm::length(Vector3(plane));
    // The matrix counts points from the camera; this shift makes the planes take points of the
    // world.
    plane.w -= glm::dot(Vector3(plane), position);
  }
  return planes;
}

}  // namespace

void Camera::SetRange(float nearest, float farthest) {
  _near = nearest;
  _far = farthest;
}

View Camera::Look(float widthByHeight) const {
  View view{.position = Object().Position(), .rotation = Object().Rotation()};
  Matrix4 turned = glm::lookAtLH(Vector3(0), view.rotation * Vector3(0, 0, 1), view.rotation * Vector3(0, 1, 0));
  view.toScreen = glm::perspectiveLH_NO(glm::radians(_verticalAngle), widthByHeight, _near, _far) * turned;
  view.planes = PlanesOf(view.toScreen, view.position);
  return view;
}

Ray Camera::RayThrough(Vector2 pixel) const {
  float reach = std::tan(glm::radians(_verticalAngle) / 2);
  // From 0 to the screen's size becomes -1 to 1, so the middle of the screen looks straight ahead.
  Vector2 place = pixel / Graphics::Size() * 2.0f - 1.0f;
  Vector3 direction(place.x * reach * ScreenShape(), place.y * reach, 1);
  return {Object().Position(), Object().Rotation() * glm::normalize(direction)};
}

std::shared_ptr<Texture> Camera::Picture(int width, int height) const {
  if (!Graphics::IsDrawing()) return nullptr;
  RenderTarget target(width, height);
  SceneDrawing::Begin(width, height);
  SceneDrawing::Clear(_background.value_or(Graphics::CurrentFog().color));
  SceneDrawing::Draw(*this, float(width) / float(height));
  return target.Read();
}

void Camera::OnEnabled() {
  SceneDrawing::Add(*this);
}
void Camera::OnDisabled() {
  SceneDrawing::Remove(*this);
}
