#pragma once
#include <deque>
#include <memory>

#include "engine/component.h"

namespace Engine {

class Mesh;

// Draws a ribbon behind its object while the object moves: skid marks, or the trail of a thrown ball.
class Trail : public Component {
 public:
  FIELDS(Component, emitting, seconds, width, color)

  bool emitting = true;
  void Clear() { points.clear(); }
  // The mesh of the ribbon, with gaps where `emitting` was off.
  const std::shared_ptr<Mesh>& Ribbon() const { return mesh; }
  int PointCount() const { return int(points.size()); }

 protected:
  void OnLateUpdate() override;
  void OnDestroy() override;

 private:
  struct Point {
    Vector3 position;
    double time;
    bool isStart;
  };
  void Draw();

  float seconds = 0.5f, width = 0.2f;
  Color color = Color::White();
  std::deque<Point> points;  // the oldest first
  bool wasEmitting = false;
  Ref<SceneObject> ribbon;  // an object of its own, so that it doesn't move with this one
  std::shared_ptr<Mesh> mesh;
};

}  // namespace Engine
