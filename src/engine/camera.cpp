/*
 * Keeps a list of the present cameras and converts points between world, viewport and screen. The
 * conversions go through the camera's own space, where z is the distance ahead, and scale by
 * `HalfHeight` at that distance.
 */
#include "engine/camera.h"

#include "engine/class_wide.h"
#include "engine/scene_object.h"
#include "engine/screen.h"

namespace Engine {

namespace {
struct Present {
  std::vector<Camera*> cameras;
};
}  // namespace

void Camera::OnPresence(bool present) {
  auto& cameras = ClassWide<Present>().cameras;
  if (present)
    cameras.push_back(this);
  else
    std::erase(cameras, this);
}

const std::vector<Camera*>& Camera::AllPresent() { return ClassWide<Present>().cameras; }

Camera* Camera::Main() {
  for (auto* camera : ClassWide<Present>().cameras)
    if (camera->Object().Tag() == "MainCamera") return camera;
  return nullptr;
}

Vector2 Camera::PixelSize() const { return Screen::Current().Size() * viewport.size; }

float Camera::Aspect() const { return PixelSize().x / PixelSize().y; }

float Camera::HalfHeight(float distance) const {
  // With 60 degrees and a distance of 10, this is 10 * tan(30°), about 5.77. An orthographic view
  // has the same height at any distance.
  return orthographic ? orthographicSize : distance * std::tan(fieldOfView * 0.5f * DegToRad);
}

Vector3 Camera::WorldToViewport(const Vector3& point) const {
  Vector3 seen = Object().Rotation().Inverse() * (point - Object().Position());
  float half = HalfHeight(seen.z);
  // A perspective view has no height at distance 0, so dividing by it must be avoided. Such a
  // point counts as the middle.
  if (half == 0) return {0.5f, 0.5f, seen.z};
  return {seen.x / (half * Aspect()) * 0.5f + 0.5f, seen.y / half * 0.5f + 0.5f, seen.z};
}

Vector3 Camera::WorldToScreen(const Vector3& point) const {
  Vector3 share = WorldToViewport(point);
  Vector2 pixels = viewport.min * Screen::Current().Size() + share.XY() * PixelSize();
  return {pixels, share.z};
}

Vector3 Camera::ScreenToWorld(const Vector3& screenPoint) const {
  Vector2 share = (screenPoint.XY() - viewport.min * Screen::Current().Size()) / PixelSize();
  float half = HalfHeight(screenPoint.z);
  Vector3 seen{(share.x * 2 - 1) * half * Aspect(), (share.y * 2 - 1) * half, screenPoint.z};
  return Object().Position() + Object().Rotation() * seen;
}

Ray Camera::ScreenPointToRay(Vector2 screenPoint) const {
  Vector3 start = ScreenToWorld({screenPoint, nearClip});
  // Two points one unit apart in depth give the direction for both projections: parallel rays if
  // orthographic, spreading ones otherwise.
  Vector3 end = ScreenToWorld({screenPoint, nearClip + 1});
  return {start, (end - start).Normalized()};
}

}  // namespace Engine
