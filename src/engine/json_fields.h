#pragma once
#include <functional>
#include <nlohmann/json_fwd.hpp>
#include <string>
#include <vector>

#include "engine/fields.h"

namespace Engine {

// Sets the fields that the JSON object names. The others keep their value. Throws when a value doesn't fit its field.
// For a field that refers to an object, `reference` gets the name that the file gives.
using NamedReference = std::function<void(RefBase&, const FieldType&, const std::string& name)>;
void ReadJson(const nlohmann::json& object, const std::vector<Field>& fields, const NamedReference& reference = {});

nlohmann::json WriteJson(const std::vector<Field>& fields);

Vector2 ToVector2(const nlohmann::json& value);
Vector3 ToVector3(const nlohmann::json& value);
// "#RRGGBB" or "#RRGGBBAA".
Color ToColor(const nlohmann::json& value);

}  // namespace Engine
