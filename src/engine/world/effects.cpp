/*
 * Records the object's position in each late update while it emits, drops points older than
 * `seconds`, and rebuilds the ribbon's mesh from the rest. Draw also runs while nothing is
 * emitted, so that an old ribbon still shrinks away.
 */
#include "engine/world/effects.h"

#include <cmath>

#include "engine/camera.h"
#include "engine/clock.h"
#include "engine/render/mesh.h"
#include "engine/scene_object.h"
#include "engine/world/mesh_renderer.h"

namespace Engine {

static std::shared_ptr<Mesh> ShowMeshOn(SceneObject& object, const Color& color) {
  auto mesh = std::make_shared<Mesh>();
  auto& renderer = object.Add<MeshRenderer>();
  renderer.SetMesh(mesh);
  renderer.castsShadow = false;
  renderer.WritableMaterial().SetMainColor(color);
  renderer.WritableMaterial().lit = false;
  return mesh;
}

void Trail::OnLateUpdate() {
  double now = Clock::Current().Time();
  while (!points.empty() && points.front().time < now - seconds) points.pop_front();
  if (emitting) points.push_back({Object().Position(), now, !wasEmitting});
  wasEmitting = emitting;
  Draw();
}

void Trail::OnDestroy() {
  if (ribbon) ribbon->Destroy();
}

void Trail::Draw() {
  if (!ribbon) {
    ribbon = SceneObject::Create("trail");
    mesh = ShowMeshOn(*ribbon, color);
  }
  auto* camera = Camera::Main();
  auto view = camera ? camera->Object().Forward() : Vector3{0, -1, 0};
  std::vector<Vertex> vertices;
  std::vector<std::uint32_t> indices;
  for (std::size_t i = 0; i < points.size(); ++i) {
    bool goesOn = i > 0 && !points[i].isStart, isLast = i + 1 == points.size() || points[i + 1].isStart;
    // A section of a single point has no direction to draw in.
    if (!goesOn && isLast) continue;
    auto at = points[i].position, way = isLast ? at - points[i - 1].position : points[i + 1].position - at;
    // Turns the flat side towards the camera's view. The width grows from 0 at the oldest point:
    // with 10 points, the newest has 9/10 of it.
    auto side = Cross(way, view).Normalized() * (width / 2 * float(i) / float(points.size()));
    auto first = std::uint32_t(vertices.size());
    for (auto corner : {at - side, at + side}) vertices.push_back({corner, view * -1, {}});
    if (!goesOn) continue;
    // Two triangles join this pair of corners to the previous one, each in both windings, so that
    // the ribbon has two sides. The negative numbers wrap around as unsigned, so adding -2 gives
    // the corner two before `first`.
    for (std::uint32_t corner : {-2, -1, 0, -1, 1, 0, -2, 0, -1, -1, 0, 1}) indices.push_back(first + corner);
  }
  mesh->Set(std::move(vertices), std::move(indices));
}

}  // namespace Engine
