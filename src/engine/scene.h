#pragma once
#include <functional>
#include <memory>
#include <string>
#include <string_view>
#include <vector>

#include "engine/ref.h"
#include "engine/scene_object.h"
#include "engine/subject.h"

namespace Engine {

class Template;

// The root objects that came from one file, and those that were added since.
class Scene : public Referable {
 public:
  explicit Scene(std::string name) : name(std::move(name)) {}
  ~Scene() override;

  const std::string& Name() const { return name; }
  const std::vector<SceneObject*>& Roots() const { return roots; }

 private:
  friend class SceneObject;
  friend class Lifecycle;
  std::string name;
  std::vector<SceneObject*> roots;
};

enum class LoadSceneMode { Single, Additive };

struct SceneLoaded {
  Scene* scene;
  LoadSceneMode mode;
};

// The loaded scenes. New objects go to the active one.
class Scenes {
 public:
  static Scenes& Current();
  Scenes();
  ~Scenes();

  // Loads the scene near the beginning of a frame, not inside the call. Disposing of the subscription before that
  // cancels the load. `Single` replaces all other scenes, including those that are still waiting to be loaded.
  Subscription Load(std::string name, std::shared_ptr<const Template> content, LoadSceneMode mode,
                    std::function<void(Scene&)> onLoaded = {}, std::function<void(std::exception_ptr)> onFailed = {});
  void Unload(Scene& scene);
  void ApplyLoads();
  // Fires after the objects of the scene have been created, so that they can observe it, too.
  const Subject<SceneLoaded>& Loaded() const { return loaded; }

  Scene& Active() { return *active; }
  void SetActive(Scene& scene) { active = &scene; }
  // The scene of objects that outlive scene loads.
  Scene& Surviving() { return *surviving; }
  std::vector<Scene*> All() const;
  Scene* Find(std::string_view name) const;
  // The root objects of all scenes, including the surviving one.
  std::vector<SceneObject*> Roots() const;

  // These only find active objects, in all scenes.
  SceneObject* FindByTag(std::string_view tag) const;
  std::vector<SceneObject*> FindAllByTag(std::string_view tag) const;
  SceneObject* FindByName(std::string_view name) const;
  template <class T>
  T* FindFirst() const {
    for (auto* root : Roots())
      if (auto* found = root->GetInTree<T>(true)) return found;
    return nullptr;
  }
  template <class T>
  std::vector<T*> FindAll() const {
    std::vector<T*> found;
    for (auto* root : Roots())
      for (auto* match : root->GetAllInTree<T>(true)) found.push_back(match);
    return found;
  }

  void DestroyAll();

 private:
  struct Pending {
    std::string name;
    std::shared_ptr<const Template> content;
    LoadSceneMode mode;
    std::function<void(Scene&)> onLoaded;
    std::function<void(std::exception_ptr)> onFailed;
    Subscription wanted;
  };
  void Apply(Pending& load);
  void Clear(Scene& scene);
  void ClearAll();

  std::vector<std::unique_ptr<Scene>> scenes;
  std::unique_ptr<Scene> surviving;
  Scene* active;
  std::vector<Pending> pending;
  Subject<SceneLoaded> loaded;
};

}  // namespace Engine
