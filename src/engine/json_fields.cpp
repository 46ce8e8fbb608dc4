#include "engine/json_fields.h"

#include <cstdint>
#include <cstdio>
#include <limits>
#include <nlohmann/json.hpp>
#include <stdexcept>
#include <utility>

namespace Engine {

using nlohmann::json;

namespace {

template <class T>
T& As(void* address) {
  return *static_cast<T*>(address);
}

// Calls `use` with a typed reference to the number.
template <class F>
void VisitNumber(const FieldType& type, void* address, F use) {
  bool isSigned = type.kind == FieldType::Int;
  if (type.kind == FieldType::Float) return type.size == 4 ? use(As<float>(address)) : use(As<double>(address));
  if (type.size == 1) return isSigned ? use(As<std::int8_t>(address)) : use(As<std::uint8_t>(address));
  if (type.size == 2) return isSigned ? use(As<std::int16_t>(address)) : use(As<std::uint16_t>(address));
  if (type.size == 4) return isSigned ? use(As<std::int32_t>(address)) : use(As<std::uint32_t>(address));
  isSigned ? use(As<std::int64_t>(address)) : use(As<std::uint64_t>(address));
}

// A whole number may be written with a fraction, which is cut off. Throws if the field can't hold the number.
template <class T>
T ToNumber(const json& value) {
  if constexpr (std::is_integral_v<T>) {
    bool fits = true;
    if (value.is_number_float()) {
      double number = value.get<double>(), least = double(std::numeric_limits<T>::min()),
             most = double(std::numeric_limits<T>::max());
      fits = number > least - 1 && number < most + 1;
    } else if (value.is_number_unsigned()) {
      fits = std::in_range<T>(value.get<std::uint64_t>());
    } else if (value.is_number_integer()) {
      fits = std::in_range<T>(value.get<std::int64_t>());
    }
    if (!fits) throw std::out_of_range("the number doesn't fit its field");
  }
  return value.get<T>();
}

void ReadValue(const json& value, const FieldType& type, void* address, const NamedReference& reference) {
  switch (type.kind) {
    case FieldType::Bool:
      As<bool>(address) = value.get<bool>();
      break;
    case FieldType::Int:
    case FieldType::Unsigned:
    case FieldType::Float:
      VisitNumber(type, address, [&]<class T>(T& number) { number = ToNumber<T>(value); });
      break;
    case FieldType::String:
      As<std::string>(address) = value.get<std::string>();
      break;
    case FieldType::Vector2:
      As<Vector2>(address) = ToVector2(value);
      break;
    case FieldType::Vector3:
      As<Vector3>(address) = ToVector3(value);
      break;
    case FieldType::Quaternion:
      As<Quaternion>(address) = Quaternion::FromEuler(ToVector3(value));
      break;
    case FieldType::Color:
      As<Color>(address) = ToColor(value);
      break;
    case FieldType::Reference:
    case FieldType::Child:
      if (reference) reference(As<RefBase>(address), type, value.get<std::string>());
      break;
    case FieldType::List:
      type.resize(address, value.size());
      for (std::size_t i = 0; i < value.size(); ++i)
        ReadValue(value[i], type.element(), type.at(address, i), reference);
      break;
    case FieldType::Record:
      ReadJson(value, FieldsOfRecord(type, address), reference);
      break;
  }
}

json WriteValue(const FieldType& type, void* address) {
  json result;
  switch (type.kind) {
    case FieldType::Bool:
      return As<bool>(address);
    case FieldType::Int:
    case FieldType::Unsigned:
    case FieldType::Float:
      VisitNumber(type, address, [&](auto& number) { result = number; });
      return result;
    case FieldType::String:
      return As<std::string>(address);
    case FieldType::Vector2:
      return {As<Vector2>(address).x, As<Vector2>(address).y};
    case FieldType::Vector3:
      return {As<Vector3>(address).x, As<Vector3>(address).y, As<Vector3>(address).z};
    case FieldType::Quaternion: {
      Vector3 euler = As<Quaternion>(address).Euler();
      return {euler.x, euler.y, euler.z};
    }
    case FieldType::Color: {
      auto& color = As<Color>(address);
      char text[10];
      auto byte = [](float part) { return unsigned(RoundToInt(Clamp01(part) * 255)); };
      std::snprintf(text, sizeof text, "#%02X%02X%02X%02X", byte(color.r), byte(color.g), byte(color.b), byte(color.a));
      return text;
    }
    case FieldType::List:
      result = json::array();
      for (std::size_t i = 0; i < type.count(address); ++i)
        result.push_back(WriteValue(type.element(), type.at(address, i)));
      return result;
    case FieldType::Record:
      return WriteJson(FieldsOfRecord(type, address));
    case FieldType::Reference:
    case FieldType::Child:
      break;
  }
  return result;
}

}  // namespace

void ReadJson(const json& object, const std::vector<Field>& fields, const NamedReference& reference) {
  for (auto& field : fields) {
    auto found = object.find(field.name);
    if (found == object.end() || found->is_null()) continue;
    try {
      ReadValue(*found, *field.type, field.address, reference);
    } catch (const json::exception& error) {
      throw std::runtime_error("\"" + std::string(field.name) + "\": " + error.what());
    }
  }
}

json WriteJson(const std::vector<Field>& fields) {
  json object = json::object();
  for (auto& field : fields) object[std::string(field.name)] = WriteValue(*field.type, field.address);
  return object;
}

Vector2 ToVector2(const json& value) { return {value.at(0).get<float>(), value.at(1).get<float>()}; }

Vector3 ToVector3(const json& value) {
  return {value.at(0).get<float>(), value.at(1).get<float>(), value.size() > 2 ? value[2].get<float>() : 0};
}

Color ToColor(const json& value) {
  auto& text = value.get_ref<const std::string&>();
  unsigned r, g, b, a = 255;
  if (std::sscanf(text.c_str(), "#%2x%2x%2x%2x", &r, &g, &b, &a) < 3)
    throw std::runtime_error("\"" + text + "\" is not a colour like #RRGGBB");
  return {float(r) / 255, float(g) / 255, float(b) / 255, float(a) / 255};
}

}  // namespace Engine
