/*
 * Keeps the list of long-lived services and destroys them, singly or all together. The entries are
 * weak: one whose service has ended reads as null and is skipped.
 */
#include "core/singleton_manager.h"

#include <algorithm>
#include <exception>

#include "engine/class_wide.h"
#include "engine/component.h"
#include "engine/log.h"
#include "engine/scene_object.h"

namespace Tavi {

namespace {

struct Registry {
  std::vector<Engine::Ref<ISingleton>> entries;
};

std::vector<Engine::Ref<ISingleton>>& Entries() { return Engine::ClassWide<Registry>().entries; }

}  // namespace

void SingletonManager::Add(ISingleton& singleton) { Entries().emplace_back(singleton); }

std::vector<ISingleton*> SingletonManager::ToArray() {
  std::vector<ISingleton*> alive;
  for (ISingleton* entry : Entries())
    if (entry) alive.push_back(entry);
  return alive;
}

void SingletonManager::RemoveAndDestroy(ISingleton* singleton) {
  auto& entries = Entries();
  // A service that isn't in the list is destroyed all the same.
  auto found = std::find_if(entries.begin(), entries.end(), [&](ISingleton* entry) { return entry == singleton; });
  if (found != entries.end()) entries.erase(found);
  Destroy(singleton);
}

void SingletonManager::Destroy(ISingleton* singleton) {
  if (!singleton) return;
  // Comes first, while the object still exists; a `PersistentSingleton` gives up its instance
  // here. A service that is no component gets only this call.
  singleton->OnDestroySingleton();
  try {
    if (auto* component = dynamic_cast<Engine::Component*>(singleton)) component->Object().DestroyNow();
  } catch (const std::exception& error) {
    Engine::Log::Info(error.what());
  }
}

void SingletonManager::Clear() {
  while (!Entries().empty()) {
    // The list is emptied before the loop, because a service created during the destruction adds
    // itself to it, which would invalidate the iteration. The next round takes such newcomers.
    auto ending = std::exchange(Entries(), {});
    for (auto& entry : ending) Destroy(entry);
  }
}

}  // namespace Tavi
