#pragma once
#include <string_view>

namespace Engine {

class Component;
class RefBase;
struct FieldType;

// Fills the references in a component's FIELDS that are still empty. A Child gets the descendant with the name of the
// field, which is made if there is none. A Ref gets the nearest object with that name, searched in the component's own
// tree before the rest of its scene. Returns whether something was made.
bool BindFields(Component& component);

// Points the reference to the nearest object of that name that is, or has, what it wants. Returns false if there is
// none.
bool PointTo(RefBase& reference, const FieldType& type, const Component& owner, std::string_view name);

}  // namespace Engine
