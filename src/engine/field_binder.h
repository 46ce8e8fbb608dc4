#pragma once
#include <string_view>

namespace Engine {

class Component;
class RefBase;
struct FieldType;

// Fills the references among a component's FIELDS that are still empty: a Child with the descendant of its name, made
// if there is none; a Ref with the nearest object of its name, in the component's own tree before the rest of its
// scene. Tells whether it made something.
bool BindFields(Component& component);

// The nearest object of that name that is, or has, what the reference wants.
bool PointTo(RefBase& reference, const FieldType& type, const Component& owner, std::string_view name);

}  // namespace Engine
