#pragma once
#include <memory>
#include <string>
#include <string_view>
#include <vector>

#include "engine/component.h"
#include "engine/maths.h"

namespace Engine {

class RectTransform;
class Scene;

// A node of a scene: a name, a pose, children and components.
//
// Search results are copies, depth first, parents before children. They include inactive objects unless `activeOnly`.
class SceneObject : public Referable {
 public:
  // A new object in the active scene, or under a parent.
  static SceneObject& Create(std::string name, SceneObject* parent = nullptr);
  // A copy with its whole tree. References into the tree point into the copy.
  SceneObject& Copy(SceneObject* parent = nullptr) const;
  ~SceneObject() override;

  const std::string& Name() const { return name; }
  void SetName(std::string value) { name = std::move(value); }
  const std::string& Tag() const { return tag; }
  void SetTag(std::string value) { tag = std::move(value); }
  int Layer() const { return layer; }
  void SetLayer(int value);
  void SetLayerOfTree(int value);

  // Its own switch, and what comes of it together with its ancestors'.
  bool IsActiveSelf() const { return activeSelf; }
  bool IsActive() const { return active; }
  void SetActive(bool value);

  // The end of the frame destroys it; from now on it gets no steps, and neither physics nor canvas know it.
  void Destroy();
  // Inside the call. Its memory stays until the end of the frame, since objects are destroyed in their own callbacks.
  void DestroyNow();
  bool IsDoomed() const { return doomed; }

  SceneObject* Parent() const { return parent; }
  void SetParent(SceneObject* newParent, bool keepWorldPose = true);
  const std::vector<SceneObject*>& Children() const { return children; }
  int SiblingIndex() const;
  void SetSiblingIndex(int index);
  bool IsDescendantOf(const SceneObject& ancestor) const;  // itself included
  // None while it is being built.
  Scene* GetScene() const { return scene; }
  void SurviveSceneLoads();

  // The object itself, else a direct child, else depth first.
  SceneObject* Find(std::string_view name);

  template <class T>
  T& Add() {
    return static_cast<T&>(Add(ClassOf<T>()));
  }
  Component& Add(const ComponentClass& info);
  const std::vector<std::unique_ptr<Component>>& Components() const { return components; }

  // By class, base class or interface.
  template <class T>
  T* Get() const {
    for (auto& component : components)
      if (auto* found = dynamic_cast<T*>(component.get()); found && !component->destroyed) return found;
    return nullptr;
  }
  template <class T>
  T& GetOrAdd() {
    auto* found = Get<T>();
    return found ? *found : Add<T>();
  }
  template <class T>
  std::vector<T*> GetAll() const {
    std::vector<T*> found;
    Collect(found);
    return found;
  }
  // The nearest ancestor's, itself included.
  template <class T>
  T* GetInParents() const {
    for (auto* at = this; at; at = at->parent)
      if (auto* found = at->Get<T>()) return found;
    return nullptr;
  }
  template <class T>
  T* GetInTree(bool activeOnly = false) const {
    if (activeOnly && !active) return nullptr;
    if (auto* found = Get<T>()) return found;
    for (auto* child : children)
      if (auto* found = child->GetInTree<T>(activeOnly)) return found;
    return nullptr;
  }
  template <class T>
  std::vector<T*> GetAllInTree(bool activeOnly = false) const {
    std::vector<T*> found;
    CollectTree(found, activeOnly);
    return found;
  }

  const Vector3& LocalPosition() const { return localPosition; }
  const Quaternion& LocalRotation() const { return localRotation; }
  const Vector3& LocalScale() const { return localScale; }
  Vector3 LocalEuler() const { return localRotation.Euler(); }
  void SetLocalPosition(const Vector3& value);
  void SetLocalRotation(const Quaternion& value);
  void SetLocalScale(const Vector3& value);

  const Vector3& Position() const { return World().position; }
  const Quaternion& Rotation() const { return World().rotation; }
  // The product of the scales on the way up: shear is left out.
  const Vector3& Scale() const { return World().scale; }
  void SetPosition(const Vector3& value);
  void SetRotation(const Quaternion& value);
  void SetPose(const Vector3& position, const Quaternion& rotation);
  Vector3 Forward() const { return Rotation() * Vector3::Forward(); }
  Vector3 Right() const { return Rotation() * Vector3::Right(); }
  Vector3 Up() const { return Rotation() * Vector3::Up(); }

  // Its pose counts from the origin, wherever its parent is: what it shows is seen elsewhere.
  void SetHasOwnSpace(bool value);

  Vector3 ToWorld(const Vector3& local) const;
  Vector3 ToLocal(const Vector3& world) const;

  // Its place on a canvas, if it is a canvas object.
  RectTransform* Rect() const { return rect; }

  // Colliders and the like hear of each change of their world pose, however it came about.
  class PoseListener {
   public:
    virtual void OnPoseChanged() = 0;

   protected:
    ~PoseListener() = default;
  };
  void AddPoseListener(PoseListener& listener) { poseListeners.push_back(&listener); }
  void RemovePoseListener(PoseListener& listener) { std::erase(poseListeners, &listener); }

 private:
  friend class Component;
  friend class Lifecycle;
  friend class RectTransform;
  friend class Scene;

  struct WorldPose {
    Vector3 position;
    Quaternion rotation;
    Vector3 scale{1, 1, 1};
  };

  explicit SceneObject(std::string name) : name(std::move(name)) {}
  const WorldPose& World() const;
  const SceneObject* Outer() const { return hasOwnSpace ? nullptr : parent; }
  void PoseChanged();
  std::vector<SceneObject*>& Siblings() const;

  template <class T>
  void Collect(std::vector<T*>& found) const {
    for (auto& component : components)
      if (auto* match = dynamic_cast<T*>(component.get()); match && !component->destroyed) found.push_back(match);
  }
  template <class T>
  void CollectTree(std::vector<T*>& found, bool activeOnly) const {
    if (activeOnly && !active) return;
    Collect(found);
    for (auto* child : children) child->CollectTree(found, activeOnly);
  }

  std::string name, tag;
  std::vector<std::unique_ptr<Component>> components;
  std::vector<SceneObject*> children;
  std::vector<PoseListener*> poseListeners;
  SceneObject* parent = nullptr;
  Scene* scene = nullptr;
  RectTransform* rect = nullptr;
  Vector3 localPosition, localScale{1, 1, 1};
  Quaternion localRotation;
  mutable WorldPose world;
  mutable bool worldIsStale = true;
  int layer = 0;
  bool activeSelf = true, active = false, hasOwnSpace = false;
  bool doomedSelf = false, doomed = false, dying = false, destroyed = false;
};

}  // namespace Engine
