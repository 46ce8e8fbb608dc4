#pragma once
#include <filesystem>
#include <memory>
#include <nlohmann/json_fwd.hpp>
#include <string_view>
#include <vector>

namespace Engine {

class Scene;
class SceneObject;
struct Pose;

// A component that makes something of what files have below its object, instead of objects.
class ChildrenReader {
 public:
  virtual void ReadChildren(std::shared_ptr<const nlohmann::json> children) = 0;

 protected:
  ~ChildrenReader() = default;
};

// A file of scene objects: one tree, or the roots of a scene.
class Template {
 public:
  // Both throw on malformed text. `name` says where it lies: other files that it is made of are named from there.
  static std::shared_ptr<const Template> Read(const std::filesystem::path& file);
  static std::shared_ptr<const Template> Parse(std::string_view text, std::string_view name = "");

  // The first tree, under a parent or in the active scene. The pose is local, and set before anything wakes.
  SceneObject& Instantiate(SceneObject* parent = nullptr, const Pose* pose = nullptr) const;
  void InstantiateInto(Scene& scene) const;

 private:
  std::shared_ptr<const nlohmann::json> roots;
};

}  // namespace Engine
