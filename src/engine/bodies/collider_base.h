#pragma once
#include "engine/bodies/physics.h"
#include "engine/component.h"
#include "engine/scene_object.h"

namespace Engine {

// A scene object's shape in the physics world. It follows the object's pose, scale and layer.
class ColliderBase : public Component, public SceneObject::PoseListener {
 public:
  FIELDS(Component, isTrigger, center)
  ~ColliderBase() override;

  bool IsTrigger() const { return isTrigger; }
  void SetIsTrigger(bool value);
  // Relative to the object's origin, in its own units.
  const Vector3& Center() const { return center; }
  void SetCenter(const Vector3& value);
  // In world space. Empty if the collider has never been active.
  Engine::Bounds Bounds();
  Collider* Record() const { return collider; }

  void OnPoseChanged() override;
  void OnDestroy() override;

 protected:
  // The shape with the object's scale applied.
  virtual Shape MakeShape(const Vector3& scale) const = 0;
  void ShapeChanged();
  void OnPresence(bool present) override;

 private:
  friend class Physics;
  void Follow();
  Pose WorldPose() const;

  bool isTrigger = false;
  Vector3 center;
  Collider* collider = nullptr;
  Vector3 shapedFor;  // the scale that is applied to the current shape
  bool isQueued = false, shapeIsStale = false;
};

class BoxCollider : public ColliderBase {
 public:
  FIELDS(ColliderBase, size)
  const Vector3& Size() const { return size; }
  void SetSize(const Vector3& value);

 protected:
  Shape MakeShape(const Vector3& scale) const override { return Shape::Box(size * scale); }

 private:
  Vector3 size{1, 1, 1};
};

class SphereCollider : public ColliderBase {
 public:
  FIELDS(ColliderBase, radius)

 protected:
  Shape MakeShape(const Vector3& scale) const override;

 private:
  float radius = 0.5f;
};

class CapsuleCollider : public ColliderBase {
 public:
  FIELDS(ColliderBase, radius, height)
  float Radius() const { return radius; }
  float Height() const { return height; }
  void SetSize(float newRadius, float newHeight);

 protected:
  Shape MakeShape(const Vector3& scale) const override;

 private:
  float radius = 0.5f, height = 2;
};

class Mesh;

// Uses the mesh of the renderer beside it, unless `SetMesh` sets another.
class MeshCollider : public ColliderBase {
 public:
  FIELDS(ColliderBase)
  void SetMesh(std::shared_ptr<const Mesh> value);

 protected:
  Shape MakeShape(const Vector3& scale) const override;

 private:
  std::shared_ptr<const Mesh> mesh;
};

}  // namespace Engine
