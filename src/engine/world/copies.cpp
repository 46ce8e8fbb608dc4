#include "engine/world/copies.h"

#include "engine/assets/assets.h"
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

}  // namespace

void Copies::OnCreate() {
  Assets::Load<Template>(of)
      .Subscribe([this](const std::shared_ptr<const Template>& original) { Stand(*original); })
      .AddTo(this);
}

void Copies::Stand(const Template& original) {
  std::vector<MergedMesh> merged;
  for (auto& place : places) {
    Pose pose{place.at, Quaternion::FromEuler(0, place.yaw, 0)};
    auto& copy = original.Instantiate(&Object(), &pose);
    copy.SetLocalScale(copy.LocalScale() * place.scale);
    if (isStatic && merged.empty()) merged = MergeMeshes(copy, {"paint"});
    if (isStatic) ShowMerged(copy, merged);
    if (place.paint.a > 0) Paint(copy, place.paint);
  }
}

}  // namespace Engine
