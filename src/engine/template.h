#pragma once
#include <filesystem>
#include <memory>
#include <nlohmann/json_fwd.hpp>
#include <string>
#include <string_view>
#include <vector>

namespace Engine {

class Scene;
class SceneObject;
struct Pose;

// A component that reads its object's children in the file by itself, so that no objects are made of them.
class ChildrenReader {
 public:
  virtual void ReadChildren(std::shared_ptr<const nlohmann::json> children) = 0;

 protected:
  ~ChildrenReader() = default;
};

// A file of scene objects: one tree, or the roots of a scene.
class Template {
 public:
  // Both throw if the text is malformed. `name` says where the text lies, so that other files can be named relative to
  // it.
  static std::shared_ptr<const Template> Read(const std::filesystem::path& file);
  static std::shared_ptr<const Template> Parse(std::string_view text, std::string_view name = "");

  // Makes the first tree of the file, under a parent or in the active scene. `pose` is local, and set before `OnCreate`
  // is called.
  SceneObject& Instantiate(SceneObject* parent = nullptr, const Pose* pose = nullptr) const;
  void InstantiateInto(Scene& scene) const;

 private:
  std::string name;
  std::shared_ptr<const nlohmann::json> roots;
};

}  // namespace Engine
