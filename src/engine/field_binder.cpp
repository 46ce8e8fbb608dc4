/*
 * Fills a component's empty references by the names of their fields. A visitor goes through the
 * fields: a Ref is searched for from the owner outwards, a Child only below the owner's object. A
 * missing child is made, and the fields of its new component are bound in the same way. The theme
 * arranges the new children once all fields have been visited.
 */
#include "engine/field_binder.h"

#include <stdexcept>

#include "engine/canvas/theme.h"
#include "engine/lifecycle.h"
#include "engine/scene.h"
#include "engine/scene_object.h"

namespace Engine {

namespace {

// Takes the object itself if that is wanted, or else its first component that casts to the wanted
// type. The reference keeps both the cast address and the component as its target, since the two
// may differ.
bool SetIfFits(RefBase& reference, TypeKey wanted, SceneObject& object) {
  if (wanted == KeyOf<SceneObject>()) {
    reference.Set(&object, &object);
    return true;
  }
  for (auto& component : object.Components())
    if (void* address = ComponentClasses::Cast(*component, wanted)) {
      reference.Set(address, component.get());
      return true;
    }
  return false;
}

bool Search(RefBase& reference, TypeKey wanted, SceneObject& tree, std::string_view name,
            const SceneObject* searched = nullptr) {
  // An object with the right name that lacks the wanted component doesn't end the search, which
  // goes on below it.
  if (tree.Name() == name && SetIfFits(reference, wanted, tree)) return true;
  for (auto* child : tree.Children())
    if (child != searched && Search(reference, wanted, *child, name)) return true;
  return false;
}

struct Binder : FieldVisitor {
  explicit Binder(Component& owner) : owner(owner) {}

  void Visit(const Field& field) override {
    if (field.type->kind != FieldType::Child && field.type->kind != FieldType::Reference) return;
    auto& reference = *static_cast<RefBase*>(field.address);
    // A reference that already points somewhere is kept.
    if (reference.Address()) return;
    if (field.type->kind == FieldType::Reference)
      PointTo(reference, *field.type, owner, field.name);
    else if (!FindChild(reference, field))
      MakeChild(reference, field);
  }

  bool FindChild(RefBase& reference, const Field& field) {
    for (auto* child : owner.Object().Children())
      if (Search(reference, field.type->wants, *child, field.name)) return true;
    return false;
  }

  void MakeChild(RefBase& reference, const Field& field) {
    auto& child = Lifecycle::New(std::string(field.name));
    if (field.type->wants != KeyOf<SceneObject>()) {
      auto* info = ComponentClasses::Find(field.type->wants);
      if (!info)
        throw std::logic_error(std::string(owner.Class().name) + "." + std::string(field.name) +
                               " wants a component of a class that is not registered");
      auto& component = Lifecycle::Attach(child, *info);
      component.OnMadeForField();
      // The new component gets its own parts before the child is linked to the owner, so the child
      // joins the tree complete.
      BindFields(component);
    }
    Lifecycle::Link(child, &owner.Object(), owner.Object().GetScene());
    SetIfFits(reference, field.type->wants, child);
    made.push_back(&child);
  }

  Component& owner;
  std::vector<SceneObject*> made;
};

}  // namespace

bool BindFields(Component& component) {
  Binder binder(component);
  component.VisitFields(binder);
  if (binder.made.empty()) return false;
  Theme::Arrange(component.Object(), binder.made);
  return true;
}

bool PointTo(RefBase& reference, const FieldType& type, const Component& owner, std::string_view name) {
  // Searches from the inside out, so that each of several copies finds its own parts.
  SceneObject* root = nullptr;
  for (auto* at = &owner.Object(); at; at = at->Parent()) {
    // Each step up skips the branch just searched. For an owner C inside B inside A, this searches
    // C, then B without C, then A without B.
    if (Search(reference, type.wants, *at, name, root)) return true;
    root = at;
  }
  // The loop ran at least once, for the owner's object, so root is set and is now the top of its
  // tree.
  auto* scene = root->GetScene();
  if (!scene) return false;
  for (auto* other : scene->Roots())
    if (other != root && Search(reference, type.wants, *other, name)) return true;
  return false;
}

}  // namespace Engine
