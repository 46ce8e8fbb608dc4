/*
 * Copies a tree of scene objects in two passes. The first makes all objects and components and
 * notes in a map which copy belongs to which original. The second copies the field values, and
 * needs the complete map, because a field may refer to a part that comes later in the tree. It
 * pairs components and children by index, so both trees must keep them in the same order.
 */
#include "engine/copy_tree.h"

#include <cstring>
#include <unordered_map>

#include "engine/lifecycle.h"
#include "engine/rect_transform.h"
#include "engine/scene_object.h"

namespace Engine {

namespace {

using Copies = std::unordered_map<const Referable*, Referable*>;

void CopyFields(const std::vector<Field>& from, const std::vector<Field>& to, const Copies& copies);

void CopyReference(const RefBase& from, RefBase& to, const Copies& copies) {
  // An empty reference, or one to something outside the tree, has no entry in the map and is taken
  // over unchanged.
  auto copy = copies.find(from.Target());
  if (copy == copies.end()) {
    to = from;
    return;
  }
  // The copy has the same class, so the type that the reference wants has the same offset in it.
  auto offset = static_cast<char*>(from.Address()) - reinterpret_cast<const char*>(from.Target());
  to.Set(reinterpret_cast<char*>(copy->second) + offset, copy->second);
}

template <class T>
void Assign(const void* from, void* to) {
  *static_cast<T*>(to) = *static_cast<const T*>(from);
}

void CopyValue(const FieldType& type, void* from, void* to, const Copies& copies) {
  switch (type.kind) {
    case FieldType::Bool:
    case FieldType::Int:
    case FieldType::Unsigned:
    case FieldType::Float:
      std::memcpy(to, from, type.size);
      break;
    case FieldType::String:
      Assign<std::string>(from, to);
      break;
    case FieldType::Vector2:
      Assign<Vector2>(from, to);
      break;
    case FieldType::Vector3:
      Assign<Vector3>(from, to);
      break;
    case FieldType::Quaternion:
      Assign<Quaternion>(from, to);
      break;
    case FieldType::Color:
      Assign<Color>(from, to);
      break;
    case FieldType::Reference:
    case FieldType::Child:
      CopyReference(*static_cast<RefBase*>(from), *static_cast<RefBase*>(to), copies);
      break;
    case FieldType::List:
      // The target's list may have another length, so it is resized first. Each element is then
      // copied in place, which also redirects references inside lists.
      type.resize(to, type.count(from));
      for (std::size_t i = 0; i < type.count(from); ++i)
        CopyValue(type.element(), type.at(from, i), type.at(to, i), copies);
      break;
    case FieldType::Record:
      CopyFields(FieldsOfRecord(type, from), FieldsOfRecord(type, to), copies);
      break;
  }
}

// Pairs the fields by index. That holds because both lists come from the same class, whose FIELDS
// always run in the same order.
void CopyFields(const std::vector<Field>& from, const std::vector<Field>& to, const Copies& copies) {
  for (std::size_t i = 0; i < from.size(); ++i) CopyValue(*from[i].type, from[i].address, to[i].address, copies);
}

SceneObject& CopyStructure(const SceneObject& source, Copies& copies) {
  auto& made = Lifecycle::New(source.Name());
  copies[&source] = &made;
  made.SetTag(source.Tag());
  made.SetLayer(source.Layer());
  made.SetLocalPosition(source.LocalPosition());
  made.SetLocalRotation(source.LocalRotation());
  made.SetLocalScale(source.LocalScale());
  made.SetActive(source.IsActiveSelf());
  for (auto& component : source.Components()) {
    auto& copy = Lifecycle::Attach(made, component->Class());
    copy.SetEnabled(component->IsEnabled());
    // The fields can't be copied yet, since they may refer to objects that are still to be made.
    copies[component.get()] = &copy;
  }
  // Each child is linked with its whole subtree already built. The scene is null, as the copy
  // belongs to none.
  for (auto* child : source.Children()) Lifecycle::Link(CopyStructure(*child, copies), &made, nullptr);
  return made;
}

void CopyContent(const SceneObject& source, SceneObject& made, const Copies& copies) {
  for (std::size_t i = 0; i < source.Components().size(); ++i)
    CopyFields(FieldsOf(*source.Components()[i]), FieldsOf(*made.Components()[i]), copies);
  // Must follow the copying of this object's fields, and comes before the children, so that a
  // parent's rect is placed before theirs.
  if (made.Rect()) made.Rect()->Place();
  for (std::size_t i = 0; i < source.Children().size(); ++i)
    CopyContent(*source.Children()[i], *made.Children()[i], copies);
}

}  // namespace

SceneObject& CopyTree(const SceneObject& source) {
  Copies copies;
  auto& made = CopyStructure(source, copies);
  CopyContent(source, made, copies);
  return made;
}

}  // namespace Engine
