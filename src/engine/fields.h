// FIELDS lists, once, the members that scene and template files, save files and JSON bodies contain, and that copies of
// objects take over.
//
//   class UIWallet : public UIUser {
//    public:
//     FIELDS(UIUser, textGold, warnBelow)
//
// Readers and writers derive from FieldVisitor and see each field untyped, so that they are compiled once.
#pragma once
#include <cstddef>
#include <string>
#include <string_view>
#include <type_traits>
#include <vector>

#include "engine/maths.h"
#include "engine/ref.h"

namespace Engine {

class FieldVisitor;

// Identifies a type by an address. This also works for types that are only declared.
using TypeKey = const void*;
template <class T>
inline constexpr char typeTag = 0;
template <class T>
constexpr TypeKey KeyOf() {
  return &typeTag<std::remove_cv_t<T>>;
}

struct FieldType {
  enum Kind { Bool, Int, Unsigned, Float, String, Vector2, Vector3, Quaternion, Color, Reference, Child, List, Record };

  Kind kind;
  std::size_t size = 0;                     // bytes of a number; enumerations count as numbers
  TypeKey wants = nullptr;                  // what a reference points to
  const FieldType& (*element)() = nullptr;  // for lists, as are the next three
  std::size_t (*count)(const void*) = nullptr;
  void (*resize)(void*, std::size_t) = nullptr;
  void* (*at)(void*, std::size_t) = nullptr;
  void (*visit)(void*, FieldVisitor&) = nullptr;  // a record's own fields
};

template <class T>
const FieldType& FieldTypeOf();

struct Field {
  std::string_view name;
  void* address;
  const FieldType* type;
};

class FieldVisitor {
 public:
  virtual ~FieldVisitor() = default;
  virtual void Visit(const Field& field) = 0;

  template <class... F>
  void Fields(const char* names, F&... fields) {
    const Field list[] = {
        Field{{}, const_cast<void*>(static_cast<const volatile void*>(&fields)), &FieldTypeOf<F>()}...};
    Each(names, list, sizeof...(F));
  }

 private:
  void Each(const char* names, const Field* list, std::size_t count);
};

// The base of classes that have FIELDS without being components: save files, JSON bodies, nested records.
struct Record {
  void VisitFields(FieldVisitor&) {}
};

#define FIELDS(Base, ...)                                  \
  void VisitFields(::Engine::FieldVisitor& visitor) {      \
    Base::VisitFields(visitor);                            \
    __VA_OPT__(visitor.Fields(#__VA_ARGS__, __VA_ARGS__);) \
  }

struct FieldCollector : FieldVisitor {
  void Visit(const Field& field) override { found.push_back(field); }
  std::vector<Field> found;
};

// The fields of a component or record, bases first.
template <class T>
std::vector<Field> FieldsOf(T& owner) {
  FieldCollector collector;
  owner.VisitFields(collector);
  return std::move(collector.found);
}
std::vector<Field> FieldsOfRecord(const FieldType& type, void* record);

namespace Detail {

template <class T>
struct IsVector : std::false_type {};
template <class E>
struct IsVector<std::vector<E>> : std::true_type {};
template <class T>
struct RefTraits {
  static constexpr bool is = false;
};
template <class T>
struct RefTraits<Ref<T>> {
  static constexpr bool is = true;
  static constexpr FieldType type{.kind = FieldType::Reference, .wants = KeyOf<T>()};
};
template <class T>
struct RefTraits<Child<T>> {
  static constexpr bool is = true;
  static constexpr FieldType type{.kind = FieldType::Child, .wants = KeyOf<T>()};
};

template <class T>
constexpr FieldType MakeFieldType() {
  if constexpr (std::is_same_v<T, bool>)
    return {.kind = FieldType::Bool, .size = 1};
  else if constexpr (std::is_floating_point_v<T>)
    return {.kind = FieldType::Float, .size = sizeof(T)};
  else if constexpr (std::is_enum_v<T>)
    return MakeFieldType<std::underlying_type_t<T>>();
  else if constexpr (std::is_integral_v<T>)
    return {.kind = std::is_signed_v<T> ? FieldType::Int : FieldType::Unsigned, .size = sizeof(T)};
  else if constexpr (std::is_same_v<T, std::string>)
    return {.kind = FieldType::String};
  else if constexpr (std::is_same_v<T, Engine::Vector2>)
    return {.kind = FieldType::Vector2};
  else if constexpr (std::is_same_v<T, Engine::Vector3>)
    return {.kind = FieldType::Vector3};
  else if constexpr (std::is_same_v<T, Engine::Quaternion>)
    return {.kind = FieldType::Quaternion};
  else if constexpr (std::is_same_v<T, Engine::Color>)
    return {.kind = FieldType::Color};
  else if constexpr (RefTraits<T>::is)
    return RefTraits<T>::type;
  else if constexpr (IsVector<T>::value)
    return {.kind = FieldType::List,
            .element = &FieldTypeOf<typename T::value_type>,
            .count = [](const void* list) { return static_cast<const T*>(list)->size(); },
            .resize = [](void* list, std::size_t count) { static_cast<T*>(list)->resize(count); },
            .at = [](void* list, std::size_t index) -> void* { return &(*static_cast<T*>(list))[index]; }};
  else
    return {.kind = FieldType::Record,
            .visit = [](void* record, FieldVisitor& visitor) { static_cast<T*>(record)->VisitFields(visitor); }};
}

}  // namespace Detail

template <class T>
const FieldType& FieldTypeOf() {
  static constexpr FieldType type = Detail::MakeFieldType<T>();
  return type;
}

}  // namespace Engine
