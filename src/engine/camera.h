#pragma once
#include <array>
#include <cstdint>
#include <memory>
#include <vector>

#include "engine/component.h"

namespace Engine {

class Texture;

// A view into the 3D world. Screen points are pixels of the resolution; a viewport point runs from (0, 0) to (1, 1).
// The z of both is the distance in front of the camera, negative behind it.
class Camera : public Component {
 public:
  FIELDS(Component, fieldOfView, nearClip, farClip, orthographic, orthographicSize, depth, viewport, cullingMask,
         skyColor)

  float fieldOfView = 60;  // vertical, in degrees
  float nearClip = 0.1f, farClip = 1000;
  bool orthographic = false;
  float orthographicSize = 5;  // half the view's height
  int depth = 0;               // cameras with a higher depth draw later
  struct Viewport : Record {
    FIELDS(Record, min, size)
    Vector2 min, size{1, 1};
  } viewport;
  std::uint32_t cullingMask = ~0u;
  Color skyColor{0.53f, 0.75f, 0.93f};  // may be transparent if there is a `target`

  float Aspect() const;
  Ray ScreenPointToRay(Vector2 screenPoint) const;
  Vector3 ScreenToWorld(const Vector3& screenPoint) const;
  Vector3 WorldToViewport(const Vector3& point) const;
  Vector3 WorldToScreen(const Vector3& point) const;

  // The texture that the camera draws into, or null for the screen.
  std::shared_ptr<Texture> target;
  // Objects of a layer that are further away than this aren't drawn. 0 leaves it to `farClip`. If `layerCullSpherical`
  // is set, the distance from the camera counts, otherwise the depth.
  std::array<float, 32> layerCullDistances{};
  bool layerCullSpherical = false;

  static const std::vector<Camera*>& AllPresent();
  // The first active camera whose object has the tag "MainCamera", or null.
  static Camera* Main();

 private:
  void OnPresence(bool present) override;
  Vector2 PixelSize() const;
  // Half the height of what the camera sees at a distance.
  float HalfHeight(float distance) const;
};

}  // namespace Engine
