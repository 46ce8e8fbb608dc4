#include "engine/world/skinned_mesh.h"

#include <algorithm>

#include "engine/class_wide.h"
#include "engine/lifecycle.h"
#include "engine/log.h"
#include "engine/render/mesh.h"
#include "engine/scene_object.h"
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
  auto children = Object().Children();
  for (auto* child : children) Lifecycle::Current().Settle(*child);
  for (auto* child : children) {
    if (child->Get<MeshRenderer>()) continue;
    Gather(*child, child->Name(), Matrix4::At(child->LocalPosition(), child->LocalRotation(), child->LocalScale()));
    child->DestroyNow();
  }
  Gather(Object(), "", {});
  for (auto* child : std::vector(Object().Children())) child->DestroyNow();
  Hang();
  Bend();
}

std::vector<std::string> SkinnedMesh::NamedParts() const {
  std::vector<std::string> names;
  for (auto& slot : slots) names.insert(names.end(), slot.parts.begin(), slot.parts.end());
  for (auto& shape : blendShapes)
    for (auto& change : shape.changes) names.push_back(change.part);
  for (auto& cut : cuts) names.push_back(cut.part);
  return names;
}

void SkinnedMesh::Gather(const SceneObject& tree, const std::string& joint, const Matrix4& standing) {
  // A button isn't worth a mesh of its own for the shadow that it doesn't cast.
  for (auto* renderer : tree.GetAllInTree<MeshRenderer>())
    if (!renderer->GetMaterial().Drawn().isTransparent) renderer->castsShadow = true;
  for (auto& merged : MergeMeshes(tree, NamedParts()))
    parts.push_back({joint,
                     merged.part,
                     merged.mesh,
                     standing,
                     standing,
                     LookOf(merged.part, *merged.material),
                     merged.castsShadow,
                     {}});
}

static bool AreAlike(const Material& a, const Material& b) {
  return a.MainColor() == b.MainColor() && a.Emission() == b.Emission() && a.NightGlow() == b.NightGlow() &&
         a.lit == b.lit;
}

std::size_t SkinnedMesh::LookOf(const std::string& part, const Material& material) {
  for (std::size_t i = 0; i < looks.size(); ++i)
    if (looks[i].part == part && AreAlike(looks[i].original, material)) return i;
  int slot = 0;
  bool takesAll = false;
  for (int i = 0; i < int(slots.size()); ++i)
    if (std::ranges::count(slots[std::size_t(i)].parts, part)) slot = i, takesAll = true;
  looks.push_back({part, slot, takesAll, material, material});
  isPainted = false;
  return looks.size() - 1;
}

void SkinnedMesh::SetBones(SceneObject& skeleton) {
  rootBone = skeleton;
  Hang();
  Bend();
}

void SkinnedMesh::Hang() {
  for (auto& part : parts) {
    part.isAtBone = rootBone && !part.joint.empty();
    part.bone = part.isAtBone ? rootBone->Find(part.joint) : &Object();
    if (!part.bone) Log::Error(Object().Name() + " needs the joint " + part.joint + ", which doesn't exist");
  }
}

// ---------- shapes ----------

void SkinnedMesh::FollowShapes(const SkinnedMesh& body) {
  if (blendShapes.empty()) blendShapes = body.blendShapes;
  Bend();
}

float SkinnedMesh::BlendShapeWeight(int shape) const {
  return std::size_t(shape) < weights.size() ? weights[std::size_t(shape)] : 0;
}

void SkinnedMesh::SetBlendShapeWeight(int shape, float weight) {
  if (weights.size() <= std::size_t(shape)) weights.resize(std::size_t(shape) + 1);
  weights[std::size_t(shape)] = weight;
  Bend();
}

void SkinnedMesh::Bend() {
  for (auto& part : parts) {
    part.place = part.isAtBone ? Matrix4() : part.standing;
    for (int i = 0; i < BlendShapeCount(); ++i)
      for (auto& change : blendShapes[std::size_t(i)].changes) {
        bool isJoint = change.part == part.joint;
        if (!isJoint && change.part != part.name) continue;
        float much = BlendShapeWeight(i) / 100;
        auto scale = Lerp(Vector3::One(), change.scale, much);
        auto middle = isJoint ? Vector3() : part.mesh->GetBounds().Center();
        part.place = part.place * Matrix4::At(middle - middle * scale + change.shift * much, {}, scale);
      }
  }
}

// ---------- colours ----------

const Material& SkinnedMesh::GetMaterial(int slot) const {
  static const MaterialSlot none;
  return (std::size_t(slot) < materials.size() ? materials[std::size_t(slot)] : none).Read();
}

Material& SkinnedMesh::WritableMaterial(int slot) {
  if (materials.size() <= std::size_t(slot)) materials.resize(std::size_t(slot) + 1);
  isPainted = false;
  return materials[std::size_t(slot)].Write();
}

void SkinnedMesh::Paint() {
  isPainted = true;
  for (auto& look : looks) {
    look.shown = look.original;
    look.shown.Take(GetMaterial(look.slot), !look.takesAll);
  }
  for (auto& part : parts)
    part.isCut = std::ranges::any_of(cuts, [&](auto& cut) {
      return cut.part == part.name && GetMaterial().GetFloat(IdOf(cut.property)) >= cut.from;
    });
}

void SkinnedMesh::AddTo(std::vector<MeshInstance>& meshes) {
  if (!isPainted) Paint();
  auto layer = 1u << Object().Layer();
  for (auto& part : parts) {
    if (part.isCut || !part.bone) continue;
    auto& bone = *part.bone;
    meshes.push_back({part.mesh.get(), &looks[part.look].shown,
                      Matrix4::At(bone.Position(), bone.Rotation(), bone.Scale()) * part.place, layer,
                      part.castsShadow});
  }
}

}  // namespace Engine
