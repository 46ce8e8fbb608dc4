// Base classes for services, one for each lifetime. T is the service's own class. Anyone reaches it as `T::Instance()`.
#pragma once
#include <memory>
#include <mutex>
#include <string>

#include "core/singleton_manager.h"
#include "engine/class_wide.h"
#include "engine/component.h"
#include "engine/scene.h"

namespace Tavi {

namespace Detail {

template <class T>
struct Holder {
  Engine::Ref<T> instance;
};
template <class T>
Engine::Ref<T>& InstanceOf() {
  return Engine::ClassWide<Holder<T>>().instance;
}

// Returns the T in the loaded scenes, or a new one on an object that is named after the class.
template <class T>
T& FindOrCreate(bool survives) {
  if (auto* found = Engine::Scenes::Current().FindFirst<T>()) return *found;
  auto& object = Engine::SceneObject::Create(std::string(Engine::ClassOf<T>().name));
  if (survives) object.SurviveSceneLoads();
  return object.template Add<T>();
}

}  // namespace Detail

// One for the whole app. A restart destroys it, and the next access makes a new one.
template <class T>
class PersistentSingleton : public Engine::Component, public ISingleton {
 public:
  static T& Instance() {
    auto& instance = Detail::InstanceOf<T>();
    if (!instance) instance = Detail::FindOrCreate<T>(true);
    return *instance;
  }
  static bool IsInstantiated() { return Detail::InstanceOf<T>(); }

  void OnDestroySingleton() override { Detail::InstanceOf<T>() = nullptr; }
  // A second one of the same class is an ordinary component, and ends with its scene.
  void OnCreate() override {
    if (IsInstantiated()) return;
    Detail::InstanceOf<T>() = static_cast<T&>(*this);
    Object().SurviveSceneLoads();
    SingletonManager::Add(*this);
  }
};

// One for each scene, which ends with its scene.
template <class T>
class SceneSingleton : public Engine::Component {
 public:
  static T& Instance() {
    auto& instance = Detail::InstanceOf<T>();
    if (!instance) instance = Detail::FindOrCreate<T>(false);
    return *instance;
  }
  static bool IsInstantiated() { return Detail::InstanceOf<T>(); }
};

// Like `PersistentSingleton`, but a restart doesn't destroy it.
template <class T>
class UnmanagedSingleton : public Engine::Component {
 public:
  static T& Instance() {
    auto& instance = Detail::InstanceOf<T>();
    if (!instance) instance = Detail::FindOrCreate<T>(true);
    return *instance;
  }
  void OnCreate() override {
    if (Detail::InstanceOf<T>()) return;
    Detail::InstanceOf<T>() = static_cast<T&>(*this);
    Object().SurviveSceneLoads();
  }
};

// Reads a section of the settings into its fields. Throws if it is missing or malformed.
void LoadSingletonAsset(const std::string& name, const std::vector<Engine::Field>& fields);

// Settings that ship with the app, loaded at first use. `Instance` may be called from any thread.
template <class T>
class SingletonAsset : public Engine::Record {
 public:
  static std::shared_ptr<T> Instance() {
    struct Loaded {
      std::mutex mutex;
      std::shared_ptr<T> asset;
    };
    auto& loaded = Engine::ClassWide<Loaded>();
    std::lock_guard lock(loaded.mutex);
    if (loaded.asset) return loaded.asset;
    auto asset = std::make_shared<T>();
    LoadSingletonAsset(T::AssetName, Engine::FieldsOf(*asset));
    return loaded.asset = asset;
  }
};

// Needs a certain component on its own object, and works on it.
template <class T>
class TRequiredBehaviour : public Engine::Component {
 public:
  FIELDS(Engine::Component, component)
  virtual void SetupRequired(T& required) { component = required; }

 protected:
  Engine::Ref<T> component;
};

}  // namespace Tavi
