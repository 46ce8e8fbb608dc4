/*
 * Keeps two process-wide maps of component classes, one by name and one by type key. Registering a
 * class fills both, while a base or interface enters only the second, with null info. The finders
 * and the cast read them and return null for what was not registered.
 */
#include "engine/component_class.h"

#include <stdexcept>
#include <unordered_map>

namespace Engine {

namespace {

struct Entry {
  const ComponentClass* info;
  void* (*cast)(Component&);
};

// All apps of the process share the registry, since they have the same classes.
struct Registry {
  std::unordered_map<std::string_view, const ComponentClass*> byName;
  std::unordered_map<TypeKey, Entry> byKey;
};

Registry& All() {
  static Registry registry;
  return registry;
}

}  // namespace

void ComponentClasses::Add(const ComponentClass* info, TypeKey key, void* (*cast)(Component&)) {
  All().byKey[key] = {info, cast};
  if (!info) return;
  auto [found, added] = All().byName.try_emplace(info->name, info);
  // Registering a class again is harmless, since it brings the same info object. Only another
  // class under a taken name throws.
  if (!added && found->second != info)
    throw std::logic_error("two component classes are named " + std::string(info->name));
}

const ComponentClass* ComponentClasses::Find(std::string_view name) {
  auto found = All().byName.find(name);
  return found == All().byName.end() ? nullptr : found->second;
}

const ComponentClass* ComponentClasses::Find(TypeKey key) {
  auto found = All().byKey.find(key);
  return found == All().byKey.end() ? nullptr : found->second.info;
}

void* ComponentClasses::Cast(Component& component, TypeKey wanted) {
  auto found = All().byKey.find(wanted);
  return found == All().byKey.end() ? nullptr : found->second.cast(component);
}

}  // namespace Engine
