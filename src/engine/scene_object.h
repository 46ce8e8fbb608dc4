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
// Searches go depth first, parents before children, and include inactive objects unless `activeOnly` is set. Their
// results are copies, so the tree may change meanwhile.
class SceneObject : public Referable {
 public:
  // Makes an object in the active scene, or under a parent.
  static SceneObject& Create(std::string name, SceneObject* parent = nullptr);
  // Copies the object with its whole tree. References into the tree point into the copy.
  SceneObject& Copy(SceneObject* parent = nullptr) const;
  ~SceneObject() override;

  const std::string& Name() const { return name; }
  void SetName(std::string value) { name = std::move(value); }
  const std::string& Tag() const { return tag; }
  void SetTag(std::string value) { tag = std::move(value); }
  int Layer() const { return layer; }
  void SetLayer(int value);
  void SetLayerOfTree(int value);

  // `IsActiveSelf` is the object's own switch. To be active, it needs active ancestors, too.
  bool IsActiveSelf() const { return activeSelf; }
  bool IsActive() const { return active; }
  void SetActive(bool value);

  // Destroys the object at the end of the frame. Until then, it gets no updates, and physics and canvases ignore it.
  void Destroy();
  // Destroys the object inside the call. Its memory is only freed later, since the call may come from one of its own
  // callbacks.
  void DestroyNow();
  bool IsDoomed() const { return doomed; }

  SceneObject* Parent() const { return parent; }
  void SetParent(SceneObject* newParent, bool keepWorldPose = true);
  const std::vector<SceneObject*>& Children() const { return children; }
  int SiblingIndex() const;
  void SetSiblingIndex(int index);
  bool IsDescendantOf(const SceneObject& ancestor) const;  // itself included
  // Null while the object is being built.
  Scene* GetScene() const { return scene; }
  void SurviveSceneLoads();

  // Looks at the object itself, then at its children, then below each of them.
  SceneObject* Find(std::string_view name);

  template <class T>
  T& Add() {
    return static_cast<T&>(Add(ClassOf<T>()));
  }
  Component& Add(const ComponentClass& info);
  const std::vector<std::unique_ptr<Component>>& Components() const { return components; }

  // Finds a component by its class, a base class or an interface.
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
  // The component of the nearest ancestor that has one, starting with the object itself.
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
  // The product of the scales of the object and its ancestors. Shear is left out.
  const Vector3& Scale() const { return World().scale; }
  void SetPosition(const Vector3& value);
  void SetRotation(const Quaternion& value);
  void SetPose(const Vector3& position, const Quaternion& rotation);
  Vector3 Forward() const { return Rotation() * Vector3::Forward(); }
  Vector3 Right() const { return Rotation() * Vector3::Right(); }
  Vector3 Up() const { return Rotation() * Vector3::Up(); }

  // True places the object relative to the origin instead of its parent. For canvases that are shown on a surface in
  // the world.
  void SetHasOwnSpace(bool value);

  Vector3 ToWorld(const Vector3& local) const;
  Vector3 ToLocal(const Vector3& world) const;

  // The object's place on a canvas, or null if it isn't a canvas object.
  RectTransform* Rect() const { return rect; }

  // Notified when the world pose or the layer of the object changes. A listener must then read the pose: otherwise, the
  // next change of it isn't reported.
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
