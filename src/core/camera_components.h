#pragma once
#include <optional>
#include <string>
#include <vector>

#include "engine/camera.h"
#include "engine/world/sprite_renderer.h"

namespace Tavi {

// Turns its object in the direction in which the camera looks, after each camera movement.
class BillboardForVirtualCamera : public Engine::Component {
 public:
  FIELDS(Engine::Component)
  void OnStart() override;
};

class Billboard : public Engine::Component {
 public:
  FIELDS(Engine::Component)
  void OnStart() override { myCamera = Engine::Camera::Main(); }
  void OnLateUpdate() override;

 private:
  Engine::Ref<Engine::Camera> myCamera;
};

// Gives the camera the same horizontal field of view on every screen.
class FixedHorizontalFovCamera : public Engine::Component {
 public:
  FIELDS(Engine::Component, HorizonTalFOV)
  void Refresh();
  void OnStart() override { Refresh(); }

 private:
  float HorizonTalFOV = 60;
};

class FixedOrthogonalCameraSize : public Engine::Component {
 public:
  FIELDS(Engine::Component, Width)
  void Refresh();
  void OnStart() override { Refresh(); }

 private:
  float Width = 5;
};

// Keeps its object's size on the screen while the camera zooms.
class ScalerWithCameraOrthographicSize : public Engine::Component {
 public:
  FIELDS(Engine::Component, myCamera, scaleFactor, minSize, maxSize)
  void OnStart() override;
  void OnLateUpdate() override;

 private:
  Engine::Ref<Engine::Camera> myCamera;
  float scaleFactor = 0, minSize = 0, maxSize = 0;
};

// Sets up to which distance from the camera each layer is drawn.
class CamearLayerCull : public Engine::Component {
 public:
  FIELDS(Engine::Component, layerDistances, spherical)
  struct LayerDistance : Engine::Record {
    FIELDS(Engine::Record, Layer, Distance)
    int Layer = 0;
    float Distance = 0;
  };
  void Apply();
  void Test(bool enable);
  void OnStart() override { Apply(); }

 private:
  std::vector<LayerDistance> layerDistances;
  bool spherical = true;
};

class TransformSync : public Engine::Component {
 public:
  FIELDS(Engine::Component, target, worldSpace)
  void OnLateUpdate() override;

 private:
  Engine::Ref<Engine::SceneObject> target;
  bool worldSpace = true;
};

class WayPoint : public Engine::Component {
 public:
  FIELDS(Engine::Component, waypoints)
  const std::vector<Engine::Vector3>& GetPoints() const { return waypoints; }

 private:
  std::vector<Engine::Vector3> waypoints;
};

class SpriteRendererProvider : public Engine::Component {
 public:
  FIELDS(Engine::Component, sprites)
  // Hides the renderer if there is no such sprite.
  void Set(int index);

 private:
  std::vector<std::string> sprites;
  std::optional<int> shown;
  Engine::SerialSubscription loading;
};

}  // namespace Tavi
