#include "engine/Maths.h"

#include <algorithm>
#include <cmath>
#include <limits>

namespace {

constexpr float kSmallestFloat = std::numeric_limits<float>::denorm_min();

float WrapDegrees(float degrees) {
  degrees = std::fmod(degrees, 360.0f);
  if (degrees < 0) degrees += 360.0f;
  return degrees < 360.0f ? degrees : 0.0f;  // a tiny negative angle rounds up to 360
}

// The way from one angle to another along the shorter arc, from -180 to 180.
float ShortestTurn(float from, float to) {
  const float turn = WrapDegrees(to - from);
  return turn > 180.0f ? turn - 360.0f : turn;
}

}  // namespace

Color Blended(Color from, Color to, float part) {
  part = std::clamp(part, 0.0f, 1.0f);
  const auto blend = [part](uint8_t a, uint8_t b) { return uint8_t(float(a) + float(b - a) * part); };
  return {blend(from.r, to.r), blend(from.g, to.g), blend(from.b, to.b), blend(from.a, to.a)};
}

Quaternion FromEuler(Vector3 degrees) {
  const Vector3 angles = glm::radians(degrees);
  return glm::angleAxis(angles.y, Vector3(0, 1, 0)) * glm::angleAxis(angles.x, Vector3(1, 0, 0)) *
         glm::angleAxis(angles.z, Vector3(0, 0, 1));
}

Vector3 ToEuler(Quaternion rotation) {
  const glm::mat3 axes = glm::mat3_cast(glm::normalize(rotation));
  const float down = std::clamp(-axes[2].y, -1.0f, 1.0f);
  Vector3 angles(std::asin(down), 0, 0);
  if (std::abs(down) < 0.999999f) {
    angles.y = std::atan2(axes[2].x, axes[2].z);
    angles.z = std::atan2(axes[0].y, axes[1].y);
  } else {  // straight up or down: y and z turn about the same line, so y takes all
    angles.y = std::atan2(-axes[0].z, axes[0].x);
  }
  angles = glm::degrees(angles);
  return {WrapDegrees(angles.x), WrapDegrees(angles.y), WrapDegrees(angles.z)};
}

Quaternion LookRotation(Vector3 forward, Vector3 up) {
  forward = Normalized(forward);
  if (forward == Vector3(0)) return Quaternion(1, 0, 0, 0);
  Vector3 right = Normalized(glm::cross(up, forward));
  if (right == Vector3(0)) right = Normalized(glm::cross(Vector3(0, 0, forward.y > 0 ? -1 : 1), forward));
  if (right == Vector3(0)) right = Vector3(1, 0, 0);
  return glm::normalize(glm::quat_cast(glm::mat3(right, glm::cross(forward, right), forward)));
}

Vector3 Normalized(Vector3 vector) {
  const float length = glm::length(vector);
  return length > 1e-5f ? vector / length : Vector3(0);
}

bool NearlyEqual(float a, float b) {
  return std::abs(a - b) < std::max(1e-6f * std::max(std::abs(a), std::abs(b)), 8 * kSmallestFloat);
}

float StepAngle(float from, float to, float step) {
  const float turn = ShortestTurn(from, to);
  if (std::abs(turn) <= step) return to;
  return from + std::copysign(step, turn);
}

// The exact motion of a critically damped spring, with e^-x as a fraction.
float SmoothDampAngle(float current, float target, float& velocity, float smoothSeconds, float maxSpeed,
                      float frameSeconds) {
  if (frameSeconds <= 0) return current;
  smoothSeconds = std::max(smoothSeconds, 0.0001f);
  target = current + ShortestTurn(current, target);

  const float frequency = 2 / smoothSeconds;
  const float x = frequency * frameSeconds;
  const float decay = 1 / (1 + x + 0.48f * x * x + 0.235f * x * x * x);
  const float longest = maxSpeed * smoothSeconds;
  const float distance = std::clamp(current - target, -longest, longest);
  const float pull = (velocity + frequency * distance) * frameSeconds;
  velocity = (velocity - frequency * pull) * decay;
  const float next = (current - distance) + (distance + pull) * decay;

  if ((target > current) != (next > target)) return next;
  velocity = 0;  // it would swing past
  return target;
}
