#pragma once
#include <memory>
#include <string>
#include <string_view>
#include <type_traits>

#include "engine/fields.h"

namespace Engine {

class Component;

// What the engine knows about a component class. Files name the class by its registered name.
struct ComponentClass {
  enum Steps { Start = 1, PhysicsStep = 2, Update = 4, LateUpdate = 8 };

  std::string_view name;  // without its namespace
  std::unique_ptr<Component> (*make)();
  int steps;      // the steps that the class overrides; others are never called
  int lateOrder;  // lower ones come first in late updates; 0 unless the class has a `LateOrder`
};

namespace Detail {

template <class T>
constexpr std::string_view TypeName() {
  std::string_view name = __PRETTY_FUNCTION__;
  name.remove_prefix(name.find("T = ") + 4);
  name = name.substr(0, name.find_first_of(";]"));
  auto scope = name.substr(0, name.find('<')).rfind("::");
  return scope == name.npos ? name : name.substr(scope + 2);
}

// If two classes have the same name, one sets `NameInFiles`, so that files can tell them apart.
template <class T>
constexpr std::string_view RegisteredName() {
  if constexpr (requires { T::NameInFiles; })
    return T::NameInFiles;
  else
    return TypeName<T>();
}

// The base's steps are public. So if a step can't be named from here, T overrides it privately.
template <class T, class Base>
constexpr int StepsOf() {
  int steps = 0;
  auto overrides = []<class Step>(Step) { return !std::is_same_v<Step, void (Base::*)()>; };
  if constexpr (requires { &T::OnStart; })
    steps |= overrides(&T::OnStart) ? ComponentClass::Start : 0;
  else
    steps |= ComponentClass::Start;
  if constexpr (requires { &T::OnPhysicsStep; })
    steps |= overrides(&T::OnPhysicsStep) ? ComponentClass::PhysicsStep : 0;
  else
    steps |= ComponentClass::PhysicsStep;
  if constexpr (requires { &T::OnUpdate; })
    steps |= overrides(&T::OnUpdate) ? ComponentClass::Update : 0;
  else
    steps |= ComponentClass::Update;
  if constexpr (requires { &T::OnLateUpdate; })
    steps |= overrides(&T::OnLateUpdate) ? ComponentClass::LateUpdate : 0;
  else
    steps |= ComponentClass::LateUpdate;
  return steps;
}

template <class T>
constexpr int LateOrderOf() {
  if constexpr (requires { T::LateOrder; })
    return T::LateOrder;
  else
    return 0;
}

}  // namespace Detail

template <class T>
const ComponentClass& ClassOf() {
  static constexpr ComponentClass info{Detail::RegisteredName<T>(),
                                       []() -> std::unique_ptr<Component> { return std::make_unique<T>(); },
                                       Detail::StepsOf<T, Component>(), Detail::LateOrderOf<T>()};
  return info;
}

// The classes that files may name and fields may refer to. Each folder registers its own at start-up.
class ComponentClasses {
 public:
  template <class... T>
  static void Register() {
    (Add(&ClassOf<T>(), KeyOf<T>(), &As<T>), ...);
  }
  // For base classes and interfaces that references may point to.
  template <class... T>
  static void RegisterBase() {
    (Add(nullptr, KeyOf<T>(), &As<T>), ...);
  }

  static const ComponentClass* Find(std::string_view name);
  static const ComponentClass* Find(TypeKey key);
  // The component cast to the wanted type, or null.
  static void* Cast(Component& component, TypeKey wanted);

 private:
  template <class T>
  static void* As(Component& component) {
    return dynamic_cast<T*>(&component);
  }
  static void Add(const ComponentClass* info, TypeKey key, void* (*cast)(Component&));
};

}  // namespace Engine
