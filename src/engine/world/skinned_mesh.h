#pragma once
#include <string>
#include <vector>

#include "engine/component.h"
#include "engine/render/frame.h"
#include "engine/render/material.h"
#include "engine/template.h"

namespace Engine {

// A body, or hair and clothes that are made for one and given to another. It is made of rigid parts: what moves with a
// joint lies below a child that is named like it, at the place that the joint has in a figure that stands. All other
// parts move with the object itself, as those of a hat do.
//
// The parts are meshes of this component, not objects: its switch, its object's activity and layer and the end of both
// reach them, wherever the joints are. All who wear the same share them.
class SkinnedMesh : public Component, public ChildrenReader {
 public:
  // What shows all that is set for a slot of the material; all other parts only follow its numbers.
  struct Slot : Record {
    FIELDS(Record, parts)
    std::vector<std::string> parts;
  };
  // What the weight 100 does to the parts of that name, around their middle, or to all parts on that joint, around the
  // joint; without a name, to all that hangs on none. Smaller weights do less in proportion.
  struct Change : Record {
    FIELDS(Record, part, scale, shift)
    std::string part;
    Vector3 scale{1, 1, 1}, shift;
  };
  struct BlendShape : Record {
    FIELDS(Record, changes)
    std::vector<Change> changes;
  };
  // Clothes hide the skin below: parts that don't show when a property of the first slot is as high.
  struct Cut : Record {
    FIELDS(Record, part, property, from)
    std::string part, property;
    float from = 0.5f;
  };
  FIELDS(Component, slots, blendShapes, cuts)

  // Hangs its parts on the joints of a skeleton. A joint that isn't there is logged; what moves with it isn't shown.
  void SetBones(SceneObject& skeleton);

  int BlendShapeCount() const { return int(blendShapes.size()); }
  // Clothes that bring no shapes of their own follow those of the body.
  void FollowShapes(const SkinnedMesh& body);
  // 0 to 100.
  float BlendShapeWeight(int shape) const;
  void SetBlendShapeWeight(int shape, float weight);

  const Material& GetMaterial(int slot = 0) const;
  // For the length of the call.
  Material& WritableMaterial(int slot = 0);
  // One for each slot; there is always a first one.
  int MaterialCount() const { return std::max(int(slots.size()), 1); }

  static const std::vector<SkinnedMesh*>& AllPresent();
  void AddTo(std::vector<MeshInstance>& meshes);

  void ReadChildren(std::shared_ptr<const nlohmann::json> children) override { file = std::move(children); }
  void OnCreate() override;

 protected:
  void OnPresence(bool present) override;

 private:
  // Parts that look alike share one.
  struct Look {
    std::string part;
    int slot;
    bool takesAll;
    Material material;
  };
  struct Part {
    std::string joint, name;
    std::shared_ptr<const Mesh> mesh;
    Matrix4 standing;  // as seen from its object
    std::size_t look;
    bool castsShadow;
  };
  // What the parts in a file have become.
  struct Model {
    std::shared_ptr<const nlohmann::json> file;
    std::vector<Look> looks;
    std::vector<Part> parts;
  };
  struct Hanging {
    Ref<SceneObject> bone;
    bool isAtBone = false, isCut = false;
    Matrix4 place;  // as seen from the bone
  };
  std::shared_ptr<const Model> MakeModel();
  void Gather(const SceneObject& tree, const std::string& joint, const Matrix4& standing, Model& into) const;
  std::size_t LookOf(const std::string& part, const Material& material, Model& in) const;
  std::vector<std::string> NamedParts() const;
  void Hang();
  void Bend();
  void Paint();

  Ref<SceneObject> rootBone;
  std::vector<Slot> slots;
  std::vector<BlendShape> blendShapes;
  std::vector<Cut> cuts;

  std::shared_ptr<const nlohmann::json> file;
  std::shared_ptr<const Model> model;
  std::vector<Hanging> hangings;  // one for each part
  std::vector<float> weights;
  std::vector<MaterialSlot> materials;
  std::vector<Material> painted;  // the looks with what is set in the slots, if anything is
  bool isPainted = true;
};

}  // namespace Engine
