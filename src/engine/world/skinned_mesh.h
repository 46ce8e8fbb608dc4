#pragma once
#include <string>
#include <vector>

#include "engine/component.h"
#include "engine/render/frame.h"
#include "engine/render/material.h"
#include "engine/template.h"

namespace Engine {

// Shows a body, or hair and clothes that fit on any body, as rigid parts that move with its joints. In the file, the
// parts of a joint lie below a child that has the joint's name, and its place in a standing figure. All other parts
// move with the object itself, like those of a hat.
//
// The parts are meshes of this component, not objects. So they are hidden and destroyed together with the component and
// its object, although the joints belong to another one. All characters who wear the same piece share its meshes.
class SkinnedMesh : public Component, public ChildrenReader {
 public:
  // A slot for a material. The listed parts take over everything that is set on it. Parts that are in no slot only take
  // over the floats of the first slot.
  struct Slot : Record {
    FIELDS(Record, parts)
    std::vector<std::string> parts;
  };
  // How a blend shape with the weight 100 scales and shifts parts: those named `part` around their middle, or all parts
  // of the joint with that name around the joint. A file without joints can leave out `part`, to change all its parts.
  // Smaller weights have proportionally less effect.
  struct Change : Record {
    FIELDS(Record, part, scale, shift)
    std::string part;
    Vector3 scale{1, 1, 1}, shift;
  };
  struct BlendShape : Record {
    FIELDS(Record, changes)
    std::vector<Change> changes;
  };
  // Hides parts, such as skin below clothes, while a property of the first slot's material is at least `from`.
  struct Cut : Record {
    FIELDS(Record, part, property, from)
    std::string part, property;
    float from = 0.5f;
  };
  FIELDS(Component, rootBone, slots, blendShapes, cuts)

  // Attaches the parts to the joints of a skeleton. If a joint is missing, an error is logged, and its parts aren't
  // shown.
  void SetBones(SceneObject& skeleton);

  int BlendShapeCount() const { return int(blendShapes.size()); }
  // Takes over the blend shapes of the body, unless these clothes have their own.
  void FollowShapes(const SkinnedMesh& body);
  // From 0 to 100.
  float BlendShapeWeight(int shape) const;
  void SetBlendShapeWeight(int shape, float weight);

  const Material& GetMaterial(int slot = 0) const;
  // Don't keep the reference: only changes right after the call are sure to be seen.
  Material& WritableMaterial(int slot = 0);
  // One per slot, and at least one.
  int MaterialCount() const { return std::max(int(slots.size()), 1); }

  static const std::vector<SkinnedMesh*>& AllPresent();
  void AddTo(std::vector<MeshInstance>& meshes);

  void ReadChildren(std::shared_ptr<const nlohmann::json> children) override { file = std::move(children); }
  void OnCreate() override;

 protected:
  void OnPresence(bool present) override;

 private:
  // A material that is shared by all parts with the same look.
  struct Look {
    std::string part;
    int slot;
    bool takesAll;
    Material material;
  };
  struct Part {
    std::string joint, name;
    std::shared_ptr<const Mesh> mesh;
    Matrix4 standing;  // the place of its joint in a standing figure, relative to the object
    std::size_t look;
    bool castsShadow;
  };
  // All parts in a file.
  struct Model {
    std::shared_ptr<const nlohmann::json> file;
    std::vector<Look> looks;
    std::vector<Part> parts;
  };
  struct Hanging {
    Ref<SceneObject> bone;
    bool isAtBone = false, isCut = false;
    Matrix4 place;  // relative to the bone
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
  std::vector<Hanging> hangings;  // one per part
  std::vector<float> weights;
  std::vector<MaterialSlot> materials;
  std::vector<Material> painted;  // the looks with what is set in the slots; empty if nothing is
  bool isPainted = true;
};

}  // namespace Engine
