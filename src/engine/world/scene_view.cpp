/*
 * Turns the present components into the lists of a frame that the renderer draws. `FillFrame`
 * empties the frame, then adds the cameras, the light, the meshes and sprites, and at last what is
 * painted on the canvas. The numbers are copied, but mesh instances point to meshes and materials
 * that belong to others, so a frame has to be drawn before those change or go away.
 */
#include "engine/world/scene_view.h"

#include <algorithm>

#include "engine/camera.h"
#include "engine/canvas/canvas.h"
#include "engine/clock.h"
#include "engine/render/frame.h"
#include "engine/render_settings.h"
#include "engine/scene_object.h"
#include "engine/world/lamp.h"
#include "engine/world/mesh_renderer.h"
#include "engine/world/skinned_mesh.h"
#include "engine/world/sky.h"
#include "engine/world/sprite_renderer.h"
#include "engine/world/world_text.h"

namespace Engine {

namespace {

CameraView ViewOf(const Camera& camera) {
  CameraView view;
  view.depth = camera.depth;
  auto& object = camera.Object();
  view.view = Matrix4::View(object.Position(), object.Rotation());
  view.projection =
      camera.orthographic
          ? Matrix4::Orthographic(camera.orthographicSize, camera.Aspect(), camera.nearClip, camera.farClip)
          : Matrix4::Perspective(camera.fieldOfView, camera.Aspect(), camera.nearClip, camera.farClip);
  view.viewport = {camera.viewport.min, camera.viewport.size};
  auto* sky = Sky::Main();
  // The sky only colours cameras without a target. A camera with a target keeps its own colour,
  // whose alpha below 1 then selects the plain background.
  view.skyColor = sky && !camera.target ? sky->ColorNow() : camera.skyColor;
  if (camera.target && view.skyColor.a < 1) view.background = Background::Plain;
  view.cullingMask = camera.cullingMask;
  view.target = camera.target;
  view.layerDistances = camera.layerCullDistances;
  view.areLayersSpherical = camera.layerCullSpherical;
  return view;
}

// Takes everything from the settings first, then lets the main sky replace the range of the fog,
// but not its colour or whether it is on. The main light comes last, since the method returns
// early without one.
void FillLight(Frame& frame) {
  auto& settings = RenderSettings::Current();
  frame.samples = settings.samples;
  frame.hasBloom = settings.bloom && settings.postProcessing;
  frame.ambient = settings.ambientColor;
  frame.fog = {settings.fog, settings.fogColor, settings.fogStart, settings.fogEnd};
  // These values stay if there is no sky or no main light.
  frame.night = 0;
  frame.sun = {};
  if (auto* sky = Sky::Main()) {
    frame.night = sky->NightNow();
    frame.fog.start = sky->fogStart;
    frame.fog.end = sky->fogEnd;
  }
  // By day, when the night is 0, no lamp gets into the frame.
  if (frame.night > 0)
    for (auto* lamp : Lamp::AllPresent()) frame.lamps.push_back({lamp->Object().Position(), lamp->color, lamp->range});
  auto* light = Light::Main();
  if (!light) return;
  frame.sun.direction = light->Object().Forward();
  frame.sun.color = light->color * Color(light->intensity, light->intensity, light->intensity);
  frame.sun.shadowStrength = light->shadows == ShadowKind::None ? 0 : light->shadowStrength;
  frame.hasSoftShadows = light->shadows == ShadowKind::Soft;
}

}  // namespace

void AddMeshes(std::vector<MeshInstance>& meshes) {
  for (auto* renderer : MeshRenderer::AllPresent()) {
    if (!renderer->GetMesh()) continue;  // the file names an unknown shape
    auto& object = renderer->Object();
    meshes.push_back({renderer->GetMesh().get(), &renderer->GetMaterial(),
                      Matrix4::At(object.Position(), object.Rotation(), object.Scale()), 1u << object.Layer(),
                      renderer->castsShadow});
  }
  for (auto* skinned : SkinnedMesh::AllPresent()) skinned->AddTo(meshes);
}

void FillFrame(Frame& frame) {
  frame.Clear();
  frame.time = Clock::Current().Time();
  for (auto* camera : Camera::AllPresent()) {
    // Keeps the cameras sorted by rising depth while they are added. Equal depths stay in the
    // order of `AllPresent`: with the depths 0, 1, 0, the third camera is inserted between the
    // other two.
    auto later = std::ranges::upper_bound(frame.cameras, camera->depth, {}, &CameraView::depth);
    frame.cameras.insert(later, ViewOf(*camera));
  }
  FillLight(frame);
  AddMeshes(frame.meshes);
  SpriteRenderer::ListAll(frame);
  Canvas::PaintSurfaces(frame);
  WorldText::PaintAll(frame.canvas);
  Canvas::PaintAll(frame.canvas);
}

}  // namespace Engine
