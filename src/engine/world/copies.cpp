#include "engine/world/copies.h"

#include "engine/assets/assets.h"
#include "engine/scene_object.h"
#include "engine/template.h"
#include "engine/world/mesh_renderer.h"

namespace Engine {

static void Paint(SceneObject& copy, std::shared_ptr<const Material> paint) {
  for (auto* renderer : copy.GetAllInTree<MeshRenderer>())
    if (renderer->Object().Name() == "paint") renderer->SetSharedMaterial(paint);
}

void Copies::OnCreate() {
  Assets::Load<Template>(of)
      .Subscribe([this](const std::shared_ptr<const Template>& original) { Stand(*original); })
      .AddTo(this);
}

void Copies::Stand(const Template& original) {
  for (auto& place : places) {
    Pose pose{place.at, Quaternion::FromEuler(0, place.yaw, 0)};
    auto& copy = original.Instantiate(&Object(), &pose);
    if (place.scale != 1) copy.SetLocalScale(copy.LocalScale() * place.scale);
    if (place.paint.a > 0) Paint(copy, std::make_shared<Material>(place.paint));
  }
}

}  // namespace Engine
