#include "engine/template.h"

#include <nlohmann/json.hpp>
#include <stdexcept>

#include "engine/field_binder.h"
#include "engine/json_fields.h"
#include "engine/layers.h"
#include "engine/lifecycle.h"
#include "engine/log.h"
#include "engine/rect_transform.h"
#include "engine/scene.h"
#include "engine/scene_object.h"

namespace Engine {

using nlohmann::json;

namespace {

// Builds trees in three passes: structure and plain values, then names, then what the fields still miss.
class Builder {
 public:
  SceneObject& Build(const json& file) {
    // Nobody else owns it yet, should the file turn out to be damaged.
    std::unique_ptr<SceneObject> made(&Lifecycle::New(file.value("name", "")));
    auto& object = *made;
    object.SetTag(file.value("tag", ""));
    if (file.contains("layer")) object.SetLayer(Layers::Current().Number(file["layer"].get<std::string>()));
    object.SetActive(file.value("active", true));
    if (file.contains("position")) object.SetLocalPosition(ToVector3(file["position"]));
    if (file.contains("rotation")) object.SetLocalRotation(Quaternion::FromEuler(ToVector3(file["rotation"])));
    if (file.contains("scale")) object.SetLocalScale(ToVector3(file["scale"]));
    if (file.contains("components"))
      for (auto& component : file["components"]) AddComponent(object, component);
    if (file.contains("children"))
      for (auto& child : file["children"]) Lifecycle::Link(Build(child), &object, nullptr);
    return *made.release();
  }

  void Finish() {
    for (auto& named : references)
      if (!PointTo(*named.reference, *named.type, *named.owner, named.name))
        Log::Warning(Describe(*named.owner) + " names \"" + named.name + "\", which doesn't exist");
    for (auto* component : components) BindFields(*component);
  }

 private:
  void AddComponent(SceneObject& object, const json& file) {
    auto& className = file.at("is").get_ref<const std::string&>();
    auto* info = ComponentClasses::Find(className);
    if (!info) throw std::runtime_error(object.Name() + " has a component of the unknown class " + className);
    auto& component = Lifecycle::Attach(object, *info);
    component.SetEnabled(file.value("enabled", true));
    components.push_back(&component);
    auto fields = FieldsOf(component);
    WarnOfUnknown(component, file, fields);
    try {
      ReadJson(file, fields, [&](RefBase& reference, const FieldType& type, const std::string& name) {
        references.push_back({&reference, &type, &component, name});
      });
    } catch (const std::exception& error) {
      throw std::runtime_error(Describe(component) + ": " + error.what());
    }
    if (object.Rect()) object.Rect()->Place();
  }

  void WarnOfUnknown(const Component& component, const json& file, const std::vector<Field>& fields) {
    for (auto& [key, value] : file.items()) {
      bool known = key == "is" || key == "enabled";
      for (auto& field : fields) known |= field.name == key;
      if (!known) Log::Warning(Describe(component) + " has no field \"" + key + "\"");
    }
  }

  static std::string Describe(const Component& component) {
    return component.Object().Name() + "." + std::string(component.Class().name);
  }

  struct Named {
    RefBase* reference;
    const FieldType* type;
    Component* owner;
    std::string name;
  };
  std::vector<Named> references;
  std::vector<Component*> components;
};

}  // namespace

std::shared_ptr<const Template> Template::Parse(std::string_view text, std::string_view name) {
  auto made = std::make_shared<Template>();
  try {
    json file = json::parse(text);
    made->roots = std::make_shared<const json>(file.is_array() ? std::move(file) : json::array({std::move(file)}));
  } catch (const json::exception& error) {
    throw std::runtime_error(std::string(name) + ": " + error.what());
  }
  return made;
}

SceneObject& Template::Instantiate(SceneObject* parent, const Pose* pose) const {
  Builder builder;
  auto& object = builder.Build(roots->at(0));
  if (pose) {
    object.SetLocalPosition(pose->position);
    object.SetLocalRotation(pose->rotation);
  }
  Lifecycle::Link(object, parent, parent ? parent->GetScene() : &Scenes::Current().Active());
  builder.Finish();
  Lifecycle::Current().Settle(object);
  return object;
}

void Template::InstantiateInto(Scene& scene) const {
  Builder builder;
  std::vector<Ref<SceneObject>> made;
  for (auto& root : *roots) {
    made.emplace_back(builder.Build(root));
    Lifecycle::Link(*made.back(), nullptr, &scene);
  }
  builder.Finish();
  for (auto& root : made)
    if (root) Lifecycle::Current().Settle(*root);
}

}  // namespace Engine
