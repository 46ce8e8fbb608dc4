/*
 * Keeps the loaded scenes in a list, and beside it a surviving scene that loads leave alone.
 * `Load` only queues a request; `ApplyLoads` later takes the queue, empties and replaces the old
 * scenes for a single load, fills the new scene from its template and announces it. The searches
 * by tag and name walk the roots in list order, with the surviving scene last.
 */
#include "engine/scene.h"

#include <algorithm>

#include "engine/class_wide.h"
#include "engine/lifecycle.h"
#include "engine/log.h"
#include "engine/main_queue.h"
#include "engine/template.h"

namespace Engine {

Scene::~Scene() {
  // Each root deletes its children in turn, so this frees whole trees without going through
  // `DestroyNow`.
  for (auto* root : roots) delete root;
}

Scenes& Scenes::Current() { return ClassWide<Scenes>(); }

Scenes::Scenes() : surviving(std::make_unique<Scene>("")) {
  scenes.push_back(std::make_unique<Scene>(""));
  active = scenes.back().get();
}

Scenes::~Scenes() = default;

Subscription Scenes::Load(std::string name, std::shared_ptr<const Template> content, LoadSceneMode mode,
                          std::function<void(Scene&)> onLoaded, std::function<void(std::exception_ptr)> onFailed) {
  Subscription wanted([] {});
  // Requests queued earlier are dropped without a call to their callbacks. Additive ones queued
  // later stay and are applied on top of this scene.
  if (mode == LoadSceneMode::Single) pending.clear();
  pending.push_back({std::move(name), std::move(content), mode, std::move(onLoaded), std::move(onFailed), wanted});
  return wanted;
}

void Scenes::ApplyLoads() {
  // Takes the queue first, so a load requested by a callback waits for the next call and can't
  // change the list being walked.
  auto loads = std::move(pending);
  pending.clear();
  for (auto& load : loads) try {
      if (!load.wanted.IsDisposed()) Apply(load);
    } catch (const std::exception& error) {
      Log::Exception(error);
      if (load.onFailed)
        MainQueue::Current()->Post([tell = load.onFailed, error = std::current_exception()] { tell(error); });
    }
}

void Scenes::Apply(Pending& load) {
  // Holds the replaced scenes until the function ends, so that pointers to them stay valid while
  // the new one is built and announced.
  std::vector<std::unique_ptr<Scene>> old;
  if (load.mode == LoadSceneMode::Single) {
    ClearAll();
    old = std::move(scenes);
    scenes.clear();
  }
  scenes.push_back(std::make_unique<Scene>(load.name));
  Scene& scene = *scenes.back();
  // Set before the content is created, so that objects made meanwhile go to the new scene and not
  // to a replaced one.
  if (load.mode == LoadSceneMode::Single) active = &scene;
  load.content->InstantiateInto(scene);
  loaded.Tell({&scene, load.mode});
  if (load.onLoaded) load.onLoaded(scene);
}

// Asks for the first root anew each time, since destroying one may remove or add others. The loop
// ends only because `DestroyNow` takes the object out of `Roots()`.
void Scenes::Clear(Scene& scene) {
  while (!scene.Roots().empty()) scene.Roots().front()->DestroyNow();
}

// Repeats until nothing is left, since an ending object may still create something in another scene.
void Scenes::ClearAll() {
  auto isEmpty = [](auto& scene) { return scene->Roots().empty(); };
  while (!std::ranges::all_of(scenes, isEmpty))
    for (auto& scene : scenes) Clear(*scene);
}

void Scenes::Unload(Scene& scene) {
  Clear(scene);
  std::erase_if(scenes, [&](auto& each) { return each.get() == &scene; });
  // Unloading the last scene leaves a new, unnamed one, so that `front()` is valid below. By then
  // `scene` itself is gone, and only its address is compared.
  if (scenes.empty()) scenes.push_back(std::make_unique<Scene>(""));
  if (active == &scene) active = scenes.front().get();
}

void Scenes::DestroyAll() {
  ClearAll();
  Clear(*surviving);
  // Surviving objects may create something in the other scenes as they end, hence the second pass.
  // Memory is freed only after all of them are destroyed.
  ClearAll();
  Lifecycle::Current().FreeDestroyed();
}

std::vector<Scene*> Scenes::All() const {
  std::vector<Scene*> all;
  for (auto& scene : scenes) all.push_back(scene.get());
  return all;
}

Scene* Scenes::Find(std::string_view name) const {
  for (auto& scene : scenes)
    if (scene->Name() == name) return scene.get();
  return nullptr;
}

std::vector<SceneObject*> Scenes::Roots() const {
  std::vector<SceneObject*> roots;
  for (auto& scene : scenes) roots.insert(roots.end(), scene->Roots().begin(), scene->Roots().end());
  roots.insert(roots.end(), surviving->Roots().begin(), surviving->Roots().end());
  return roots;
}

// Goes depth first, parents before children. An inactive object rules out its whole branch.
static SceneObject* FindActive(SceneObject& tree, const std::function<bool(SceneObject&)>& fits) {
  if (!tree.IsActive()) return nullptr;
  if (fits(tree)) return &tree;
  for (auto* child : tree.Children())
    if (auto* found = FindActive(*child, fits)) return found;
  return nullptr;
}

SceneObject* Scenes::FindByTag(std::string_view tag) const {
  for (auto* root : Roots())
    if (auto* found = FindActive(*root, [&](auto& object) { return object.Tag() == tag; })) return found;
  return nullptr;
}

static void CollectTagged(SceneObject& object, std::string_view tag, std::vector<SceneObject*>& found) {
  if (!object.IsActive()) return;
  if (object.Tag() == tag) found.push_back(&object);
  for (auto* child : object.Children()) CollectTagged(*child, tag, found);
}

std::vector<SceneObject*> Scenes::FindAllByTag(std::string_view tag) const {
  std::vector<SceneObject*> found;
  for (auto* root : Roots()) CollectTagged(*root, tag, found);
  return found;
}

SceneObject* Scenes::FindByName(std::string_view name) const {
  for (auto* root : Roots())
    if (auto* found = FindActive(*root, [&](auto& object) { return object.Name() == name; })) return found;
  return nullptr;
}

}  // namespace Engine
