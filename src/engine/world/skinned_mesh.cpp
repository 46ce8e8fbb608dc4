/*
 * Builds the parts of a file into a shared model, and lists them as mesh instances for each frame.
 * `OnCreate` finds or makes the model, `Hang` picks the object that each part follows, and `Bend`
 * computes the part's place relative to it. `Paint` mixes the slots' materials into copies of the
 * looks, which `AddTo` requests only after a change. Throughout, `hangings[i]` belongs to
 * `model->parts[i]`, and a part's `look` is an index into both `model->looks` and `painted`.
 */
#include "engine/world/skinned_mesh.h"

#include <algorithm>
#include <nlohmann/json.hpp>

#include "engine/class_wide.h"
#include "engine/log.h"
#include "engine/render/mesh.h"
#include "engine/scene_object.h"
#include "engine/shared_while_used.h"
#include "engine/world/merge_meshes.h"
#include "engine/world/mesh_renderer.h"

namespace Engine {

static std::vector<SkinnedMesh*>& Present() {
  struct Skinned {
    std::vector<SkinnedMesh*> present;
  };
  return ClassWide<Skinned>().present;
}

const std::vector<SkinnedMesh*>& SkinnedMesh::AllPresent() { return Present(); }

void SkinnedMesh::OnPresence(bool present) {
  if (present)
    Present().push_back(this);
  else
    std::erase(Present(), this);
}

// ---------- parts ----------

void SkinnedMesh::OnCreate() {
  // The address of the parsed file is the key, so components with the same file share one model.
  // The model holds the file too, so the address can't be reused for other data while the model
  // lives. The slots, shapes and cuts of the component that makes the model decide how its parts
  // are named and grouped.
  auto& known = ClassWide<SharedWhileUsed<const nlohmann::json*, Model>>();
  model = known.FindOrMake(file.get(), [this] { return MakeModel(); });
  hangings.resize(model->parts.size());
  Hang();
  Bend();
}

// Creates the file's objects below this one for a moment, merges their meshes into parts and
// destroys them again. Without a file, the model has no parts.
std::shared_ptr<const SkinnedMesh::Model> SkinnedMesh::MakeModel() {
  auto made = std::make_shared<Model>(Model{file, {}, {}});
  if (!file) return made;
  auto& tree = Template::Parse(nlohmann::json{{"children", *file}}.dump(), Object().Name())->Instantiate(&Object());
  // Loops over a copy of the list, since joints are destroyed on the way. A child with its own
  // renderer is no joint, and is left for the last `Gather`.
  for (auto* child : std::vector(tree.Children())) {
    if (child->Get<MeshRenderer>()) continue;
    Gather(*child, child->Name(), Matrix4::At(child->LocalPosition(), child->LocalRotation(), child->LocalScale()),
           *made);
    child->DestroyNow();
  }
  // The joints are gone by now, so only the remaining meshes are gathered. Their empty joint name
  // makes them follow the object itself.
  Gather(tree, "", {}, *made);
  tree.DestroyNow();
  return made;
}

// Collects the names by which slots, blend shapes and cuts refer to parts, for `MergeMeshes`.
// Names can occur twice, be empty, or belong to a joint instead of a part.
std::vector<std::string> SkinnedMesh::NamedParts() const {
  std::vector<std::string> names;
  for (auto& slot : slots) names.insert(names.end(), slot.parts.begin(), slot.parts.end());
  for (auto& shape : blendShapes)
    for (auto& change : shape.changes) names.push_back(change.part);
  for (auto& cut : cuts) names.push_back(cut.part);
  return names;
}

void SkinnedMesh::Gather(const SceneObject& tree, const std::string& joint, const Matrix4& standing,
                         Model& into) const {
  for (auto& merged : MergeMeshes(tree, NamedParts(), true))
    into.parts.push_back(
        {joint, merged.part, merged.mesh, standing, LookOf(merged.part, *merged.material, into), merged.castsShadow});
}

static bool AreAlike(const Material& a, const Material& b) {
  return a.MainColor() == b.MainColor() && a.Emission() == b.Emission() && a.NightGlow() == b.NightGlow() &&
         a.lit == b.lit;
}

// Returns the index of a look that fits, or adds one. The part's name must match as well, since
// the slot depends on it.
std::size_t SkinnedMesh::LookOf(const std::string& part, const Material& material, Model& in) const {
  for (std::size_t i = 0; i < in.looks.size(); ++i)
    if (in.looks[i].part == part && AreAlike(in.looks[i].material, material)) return i;
  // A part in no slot uses the first one without taking all of it. If several slots list the part,
  // the last wins: one in the slots 0 and 2 gets 2.
  int slot = 0;
  bool takesAll = false;
  for (int i = 0; i < int(slots.size()); ++i)
    if (std::ranges::count(slots[std::size_t(i)].parts, part)) slot = i, takesAll = true;
  in.looks.push_back({part, slot, takesAll, material});
  return in.looks.size() - 1;
}

void SkinnedMesh::SetBones(SceneObject& skeleton) {
  rootBone = skeleton;
  Hang();
  Bend();
}

// Until there is a skeleton, each part hangs on the object itself. `Bend` has to run afterwards,
// because it reads `isAtBone`.
void SkinnedMesh::Hang() {
  for (std::size_t i = 0; i < hangings.size(); ++i) {
    auto& joint = model->parts[i].joint;
    auto& hanging = hangings[i];
    hanging.isAtBone = rootBone && !joint.empty();
    hanging.bone = hanging.isAtBone ? rootBone->Find(joint) : &Object();
    if (!hanging.bone) Log::Error(Object().Name() + " needs the joint " + joint + ", which doesn't exist");
  }
}

// ---------- shapes ----------

void SkinnedMesh::FollowShapes(const SkinnedMesh& body) {
  if (blendShapes.empty()) blendShapes = body.blendShapes;
  Bend();
}

// Weights that were never set count as 0, so the list may be shorter than that of the shapes.
float SkinnedMesh::BlendShapeWeight(int shape) const {
  return std::size_t(shape) < weights.size() ? weights[std::size_t(shape)] : 0;
}

void SkinnedMesh::SetBlendShapeWeight(int shape, float weight) {
  if (weights.size() <= std::size_t(shape)) weights.resize(std::size_t(shape) + 1);
  weights[std::size_t(shape)] = weight;
  Bend();
}

// Starts each place anew, so that repeated calls don't add up.
void SkinnedMesh::Bend() {
  for (std::size_t i = 0; i < hangings.size(); ++i) {
    auto& part = model->parts[i];
    auto& place = hangings[i].place;
    // A bone already stands at the joint. Without one, the part needs the joint's place in the
    // standing figure.
    place = hangings[i].isAtBone ? Matrix4() : part.standing;
    for (int shape = 0; shape < BlendShapeCount(); ++shape) {
      float much = BlendShapeWeight(shape) / 100;
      if (much == 0) continue;
      for (auto& change : blendShapes[std::size_t(shape)].changes) {
        // An empty name in a change equals the empty joint of parts that have none, which is how a
        // change without `part` reaches them all.
        bool isJoint = change.part == part.joint;
        if (!isJoint && change.part != part.name) continue;
        auto scale = Lerp(Vector3::One(), change.scale, much);
        auto middle = isJoint ? Vector3() : part.mesh->GetBounds().Center();
        // The offset keeps the middle where it is while the part grows. With a scale of 2 and a
        // weight of 50, the scale is 1.5; a middle at 2 is scaled to 3 and moved by 2 - 3 = -1,
        // back to 2.
        place = place * Matrix4::At(middle - middle * scale + change.shift * much, {}, scale);
      }
    }
  }
}

// ---------- colours ----------

const Material& SkinnedMesh::GetMaterial(int slot) const {
  // Reading a slot that was never written gives this shared empty one, and doesn't lengthen the
  // list.
  static const MaterialSlot none;
  return (std::size_t(slot) < materials.size() ? materials[std::size_t(slot)] : none).Read();
}

Material& SkinnedMesh::WritableMaterial(int slot) {
  if (materials.size() <= std::size_t(slot)) materials.resize(std::size_t(slot) + 1);
  // Makes the next `AddTo` paint again, after the caller has made its changes.
  isPainted = false;
  return materials[std::size_t(slot)].Write();
}

void SkinnedMesh::Paint() {
  isPainted = true;
  // The materials are only copied the first time: in a crowd, someone blinks in nearly every frame.
  if (painted.empty())
    for (auto& look : model->looks) painted.push_back(look.material);
  for (std::size_t i = 0; i < painted.size(); ++i)
    painted[i].Take(GetMaterial(model->looks[i].slot), !model->looks[i].takesAll);
  // Cuts depend on the first slot's material, so they only need an update here. With `from` at
  // 0.5, a value of 0.5 hides the part and 0.4 shows it.
  for (std::size_t i = 0; i < hangings.size(); ++i)
    hangings[i].isCut = std::ranges::any_of(cuts, [&](auto& cut) {
      return cut.part == model->parts[i].name && GetMaterial().GetFloat(IdOf(cut.property)) >= cut.from;
    });
}

void SkinnedMesh::AddTo(std::vector<MeshInstance>& meshes) {
  if (!isPainted) Paint();
  auto layer = 1u << Object().Layer();
  for (std::size_t i = 0; i < hangings.size(); ++i) {
    auto& hanging = hangings[i];
    // The bone is null if `Hang` didn't find the joint.
    if (hanging.isCut || !hanging.bone) continue;
    auto& part = model->parts[i];
    auto& bone = *hanging.bone;
    // As long as no material was written, the model's own looks are used and this component holds
    // no copies.
    meshes.push_back({part.mesh.get(), painted.empty() ? &model->looks[part.look].material : &painted[part.look],
                      Matrix4::At(bone.Position(), bone.Rotation(), bone.Scale()) * hanging.place, layer,
                      part.castsShadow, true});
  }
}

}  // namespace Engine
