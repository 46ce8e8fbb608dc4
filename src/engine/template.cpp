/*
 * Turns JSON descriptions into live scene objects. `Read` and `Parse` store the file as an array
 * of roots that no longer changes, so one template can be instantiated many times. Each
 * instantiation uses its own `Builder`, which makes the objects and components and notes
 * references by name as it goes. The new trees are linked to their parent or scene before `Finish`
 * resolves those names, and settled last. Errors on the way carry the name of the file.
 */
#include "engine/template.h"

#include <algorithm>
#include <nlohmann/json.hpp>
#include <set>
#include <stdexcept>

#include "engine/field_binder.h"
#include "engine/files.h"
#include "engine/json_fields.h"
#include "engine/layers.h"
#include "engine/lifecycle.h"
#include "engine/log.h"
#include "engine/rect_transform.h"
#include "engine/scene.h"
#include "engine/scene_object.h"
#include "engine/template_parts.h"

namespace Engine {

using nlohmann::json;

namespace {

// Builds trees in three passes: first objects and plain values, then references by name, then references that are still
// empty.
class Builder {
 public:
  explicit Builder(const std::shared_ptr<const json>& roots) : roots(roots) {}

  SceneObject& Build(const json& file) {
    // Frees the object if the file turns out to be damaged.
    std::unique_ptr<SceneObject> made(&Lifecycle::New(file.value("name", "")));
    Fill(*made, file);
    return *made.release();
  }

  // Builds one of the file's roots. Errors name the file.
  SceneObject& BuildRoot(std::size_t number, const std::string& name) try {
    // `at` throws for a root that isn't there, so instantiating an empty array gives an error that
    // names the file.
    return Build(roots->at(number));
  } catch (const std::exception& error) {
    throw std::runtime_error(name + ": " + error.what());
  }

  void Finish() {
    // Waits until the trees are complete, because a name may belong to an object that comes later
    // in the file.
    for (auto& named : references)
      if (!PointTo(*named.reference, *named.type, *named.owner, named.name))
        Log::Warning(Describe(*named.owner) + " names \"" + named.name + "\", which doesn't exist");
    for (auto* component : components) BindFields(*component);
  }

 private:
  // Fills a new object, or one that a themed component has made. A missing tag or active flag sets
  // the default in both cases, while a missing layer, position, rotation or scale leaves the
  // object's own.
  SceneObject& Fill(SceneObject& object, const json& file) {
    object.SetTag(file.value("tag", ""));
    if (file.contains("layer")) object.SetLayer(Layers::Current().Number(file["layer"].get<std::string>()));
    object.SetActive(file.value("active", true));
    if (file.contains("position")) object.SetLocalPosition(ToVector3(file["position"]));
    if (file.contains("rotation")) object.SetLocalRotation(Quaternion::FromEuler(ToVector3(file["rotation"])));
    if (file.contains("scale")) object.SetLocalScale(ToVector3(file["scale"]));
    // Must come before the children: components may bring children that the file then changes, and
    // one of them may be the `ChildrenReader`.
    if (file.contains("components")) AddComponents(object, file["components"]);
    auto children = file.find("children");
    if (children == file.end()) return object;
    if (auto* reader = object.Get<ChildrenReader>())
      reader->ReadChildren({roots, &*children});
    else
      for (auto& child : *children) AddChild(object, child);
    return object;
  }

  // A component with "themed" brings the theme's look, more components and children. The file then says what differs.
  void AddComponents(SceneObject& object, const json& files) {
    // All themed components are attached before any entry is applied. If a themed "Button" brings
    // an "Image", a separate "Image" entry then fills that one instead of adding a second.
    for (auto& file : files)
      if (file.value("themed", false)) Lifecycle::Attach(object, ClassOf(object, file)).OnMadeForField();
    for (auto& file : files) AddComponent(object, file);
  }

  void AddChild(SceneObject& object, const json& file) {
    // Only children that didn't come from the file can match. Two entries named "Row" therefore
    // become two objects where no theme has made a "Row".
    for (auto* made : object.Children())
      if (made->Name() == file.value("name", "") && !fromFile.contains(made)) return void(Fill(*made, file));
    auto& child = Build(file);
    fromFile.insert(&child);
    Lifecycle::Link(child, &object, nullptr);
  }

  static const ComponentClass& ClassOf(const SceneObject& object, const json& file) {
    // Throws if "is" is missing or no string, which `BuildRoot` turns into an error with the
    // file's name.
    auto& className = file.at("is").get_ref<const std::string&>();
    auto* info = ComponentClasses::Find(className);
    if (!info) throw std::runtime_error(object.Name() + " has a component of the unknown class " + className);
    return *info;
  }

  // Returns the first component of the class that no entry has claimed yet, or attaches a new one.
  // If a theme made one "Image" and the file lists two, the first entry fills the existing one and
  // the second adds another.
  Component& FindOrAttach(SceneObject& object, const ComponentClass& info) {
    for (auto& component : object.Components())
      if (&component->Class() == &info && std::ranges::find(components, component.get()) == components.end())
        return *component;
    return Lifecycle::Attach(object, info);
  }

  void AddComponent(SceneObject& object, const json& file) {
    auto& component = FindOrAttach(object, ClassOf(object, file));
    component.SetEnabled(file.value("enabled", true));
    // Claims the component, so that `FindOrAttach` passes over it from now on, and puts it down
    // for `BindFields`.
    components.push_back(&component);
    auto fields = FieldsOf(component);
    WarnOfUnknown(component, file, fields);
    try {
      ReadJson(file, fields, [&](RefBase& reference, const FieldType& type, const std::string& name) {
        // Only noted here and resolved in `Finish`.
        references.push_back({&reference, &type, &component, name});
      });
    } catch (const std::exception& error) {
      throw std::runtime_error(Describe(component) + ": " + error.what());
    }
    if (object.Rect()) object.Rect()->Place();
  }

  void WarnOfUnknown(const Component& component, const json& file, const std::vector<Field>& fields) {
    for (auto& [key, value] : file.items()) {
      // These keys are read by the builder itself. Any other key without a field, such as a
      // misspelt one, gives a warning and doesn't stop the building.
      bool known = key == "is" || key == "enabled" || key == "themed";
      for (auto& field : fields) known |= field.name == key;
      if (!known) Log::Warning(Describe(component) + " has no field \"" + key + "\"");
    }
  }

  static std::string Describe(const Component& component) {
    return component.Object().Name() + "." + std::string(component.Class().name);
  }

  // A reference that waits for `Finish`. It points into its component, which must live until then.
  struct Named {
    RefBase* reference;
    const FieldType* type;
    Component* owner;
    std::string name;
  };
  // Refers to the template's own pointer, so a builder must not outlive its template.
  const std::shared_ptr<const json>& roots;
  std::vector<Named> references;
  std::vector<Component*> components;
  std::set<const SceneObject*> fromFile;
};

}  // namespace

std::shared_ptr<const Template> Template::Read(const std::filesystem::path& file) {
  auto text = ReadFile(file);
  if (!text) throw std::runtime_error("there is no file " + file.string());
  return Parse(*text, file.generic_string());
}

std::shared_ptr<const Template> Template::Parse(std::string_view text, std::string_view name) {
  auto made = std::make_shared<Template>();
  made->name = name;
  try {
    json file = ParseWithParts(text, std::string(name));
    // A single object becomes an array of one, so that the rest of the code only deals with
    // arrays.
    made->roots = std::make_shared<const json>(file.is_array() ? std::move(file) : json::array({std::move(file)}));
  } catch (const json::exception& error) {
    throw std::runtime_error(std::string(name) + ": " + error.what());
  }
  return made;
}

SceneObject& Template::Instantiate(SceneObject* parent, const Pose* pose) const {
  Builder builder(roots);
  auto& object = builder.BuildRoot(0, name);
  if (pose) {
    // Replaces the position and rotation from the file. The scale stays as the file has it.
    object.SetLocalPosition(pose->position);
    object.SetLocalRotation(pose->rotation);
  }
  Lifecycle::Link(object, parent, parent ? parent->GetScene() : &Scenes::Current().Active());
  builder.Finish();
  Lifecycle::Current().Settle(object);
  return object;
}

void Template::InstantiateInto(Scene& scene) const {
  // One builder serves all roots, and `Finish` comes after the last of them, so names are looked
  // up when every root is in the scene.
  Builder builder(roots);
  std::vector<Ref<SceneObject>> made;
  for (std::size_t i = 0; i < roots->size(); ++i) {
    made.emplace_back(builder.BuildRoot(i, name));
    Lifecycle::Link(*made.back(), nullptr, &scene);
  }
  builder.Finish();
  for (auto& root : made)
    if (root) Lifecycle::Current().Settle(*root);
}

}  // namespace Engine
