/*
 * Loads a template and stands a copy of it at each place. If the copies are static, the meshes of
 * the first are merged, and all copies show the result. If that first copy has nothing but meshes,
 * the later ones are single objects instead of full instances. StillScenery merges its own tree
 * when it starts.
 */
#include "engine/world/copies.h"

#include "engine/assets/assets.h"
#include "engine/bodies/collider_base.h"
#include "engine/scene_object.h"
#include "engine/template.h"
#include "engine/world/merge_meshes.h"
#include "engine/world/mesh_renderer.h"

namespace Engine {

namespace {

void Paint(SceneObject& copy, const Color& color) {
  for (auto* renderer : copy.GetAllInTree<MeshRenderer>())
    if (renderer->Object().Name() == "paint" || renderer->GetMaterial().name == "paint")
      renderer->WritableMaterial().SetMainColor(color);
}

bool IsNothingButMeshes(const SceneObject& tree) {
  return tree.GetAllInTree<Component>().size() == tree.GetAllInTree<MeshRenderer>().size();
}

// A further copy of a template that is made of nothing but meshes. A single object is enough, since it shows the merged
// meshes.
SceneObject& AnotherLike(const SceneObject& first, const Pose& pose) {
  auto& copy = SceneObject::Create(first.Name(), first.Parent());
  copy.SetLayer(first.Layer());
  copy.SetLocalPosition(pose.position);
  copy.SetLocalRotation(pose.rotation);
  return copy;
}

}  // namespace

void Copies::OnCreate() {
  Assets::Load<Template>(of)
      .Subscribe([this](const std::shared_ptr<const Template>& original) { Stand(*original); })
      .AddTo(this);
}

void Copies::Stand(const Template& original) {
  std::vector<MergedMesh> merged;
  const SceneObject* plain = nullptr;
  Vector3 size;
  for (auto& place : places) {
    Pose pose{place.at, Quaternion::FromEuler(0, place.yaw, 0)};
    auto& copy = plain ? AnotherLike(*plain, pose) : original.Instantiate(&Object(), &pose);
    // Objects from AnotherLike don't get the template's scale, so the one of the last full
    // instance is kept for them.
    if (!plain) size = copy.LocalScale();
    if (!plain && !isSolid)
      for (auto* collider : copy.GetAllInTree<ColliderBase>()) collider->DestroyNow();
    copy.SetLocalScale(size * place.scale);
    if (isStatic && merged.empty()) {
      merged = MergeMeshes(copy, {"paint"});
      // If the copies aren't solid, their colliders are gone by now, so a template with colliders
      // can count as plain too.
      if (IsNothingButMeshes(copy)) plain = &copy;
    }
    if (isStatic) ShowMerged(copy, merged);
    // Comes after merging, so that `merged` keeps the template's colour and only this copy's
    // material is changed. Paint then finds the part by its material's name, since the merged
    // renderers sit on the copy's root.
    if (place.paint.a > 0) Paint(copy, place.paint);
  }
}

void StillScenery::OnStart() { MergeStill(Object()); }

}  // namespace Engine
