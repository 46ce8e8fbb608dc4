#include "engine/render/mesh_pass.h"

#include <GLES3/gl3.h>

#include <algorithm>
#include <array>
#include <bit>
#include <limits>

#include "engine/render/frame.h"
#include "engine/render/gpu_store.h"
#include "engine/render/material.h"
#include "engine/render/mesh.h"
#include "engine/render/shaders.h"
#include "engine/render/simplify_mesh.h"
#include "engine/render/texture.h"

namespace Engine {

namespace {

// The width of the shadow map. Soft shadows need a fine one. Hard ones look the same at half the width, which is a
// quarter of the work.
constexpr int FineShadowPixels = 2048, ShadowPixels = 1024;
constexpr float ShadowRadius = 30, ShadowDepth = 110;
// How large an object looks, as a share of the image's height. Below `Small`, or `SmallPart` for parts of bodies, a
// coarser mesh is drawn. Below `Tiny`, parts of bodies are drawn as boxes. Below the others, nothing is drawn.
constexpr float Small = 0.1f, SmallPart = 0.065f, Tiny = 0.025f, Invisible = 0.0008f, InvisibleShadow = 0.01f;
// Shadows show less detail than the objects themselves, so an object's size is multiplied with these.
constexpr float ShadowDetail = 0.35f, ShadowDetailOfBodies = 0.15f;
// With `Crowd` meshes in the frame, the limits for coarser meshes hold as they are. They grow with the number of
// meshes, but stay between these multiples.
constexpr float Crowd = 4000, Finest = 0.4f, Coarsest = 1.32f;
// In pixels. Images lower than `DetailedHeight` get coarser meshes in proportion, since details would be smaller than a
// pixel. Below `LowestHeight`, meshes get no coarser.
constexpr float DetailedHeight = 720, LowestHeight = 360;
// In metres. Parts of bodies with a smaller radius throw no shadow, since they lie in that of an arm anyway.
constexpr float Hand = 0.15f;

bool IsMirrored(const Matrix4& matrix) {
  Vector3 x = matrix.Direction(Vector3::Right()), y = matrix.Direction(Vector3::Up());
  return Dot(Cross(x, y), matrix.Direction(Vector3::Forward())) < 0;
}

class View {
 public:
  explicit View(const Matrix4& viewProjection) : m(viewProjection.m) {
    for (int i = 0; i < 6; ++i) {
      int row = i / 2;
      float sign = i % 2 ? -1.f : 1.f;
      Vector3 normal{m[3] + sign * m[row], m[7] + sign * m[4 + row], m[11] + sign * m[8 + row]};
      float length = normal.Length();
      sides[i] = {normal / length, (m[15] + sign * m[12 + row]) / length};
    }
  }

  bool Sees(const Vector3& center, float radius) const {
    for (const Side& side : sides)
      if (Dot(side.normal, center) + side.distance < -radius) return false;
    return true;
  }

  float Depth(const Vector3& p) const { return m[3] * p.x + m[7] * p.y + m[11] * p.z + m[15]; }
  // Whether this is an orthographic view, in which near and far look equally large.
  bool IsFlat() const { return m[3] == 0 && m[7] == 0 && m[11] == 0; }
  // How large a sphere looks at this depth, as a share of the image's height.
  float Height(float radius, float depth) const {
    return radius * Vector3(m[1], m[5], m[9]).Length() / std::max(depth, 0.01f);
  }

 private:
  // One of the six planes that enclose the view. Its normal points inwards.
  struct Side {
    Vector3 normal;
    float distance;
  };
  const float* m;
  std::array<Side, 6> sides;
};

// The upper bits of an order that draws small meshes first. Large ones, such as the ground and houses, are mostly
// behind them, and hidden pixels cost nothing when they are drawn later.
std::uint64_t SmallFirst(const MeshInstance& instance) {
  if (instance.isCompact) return 0;
  float size = instance.mesh->GetBounds().Size().Length();
  return std::uint64_t(std::clamp(std::ilogb(size + 0.2f) / 2 + 1, 1, 15)) << 60;
}

// The bits of positive floats sort like whole numbers.
std::uint64_t FromFarToNear(float depth) { return ~std::uint64_t(std::bit_cast<std::uint32_t>(std::max(0.f, depth))); }

// Where the box stands that replaces a part of a body. In the shadow map, it lies a little farther from the sun, since
// its edges would otherwise shade the rounder part.
Matrix4 BlockAt(const MeshInstance& instance, const Vector3& toShadow) {
  const Bounds& bounds = instance.mesh->GetBounds();
  return Matrix4::At(toShadow.Normalized() * 0.15f) * instance.matrix * Matrix4::At(bounds.Center(), {}, bounds.Size());
}

bool IsFace(const MeshInstance& instance) { return instance.isCompact && instance.material->Drawn().texture; }

// Rounds the point to whole pixels of the shadow map. Otherwise, shadows would shimmer as the camera moves.
Vector3 Snapped(const Vector3& point, const Quaternion& rotation, int pixels) {
  float pixel = 2 * ShadowRadius / float(pixels);
  Vector3 seen = rotation.Inverse() * point;
  return rotation * Vector3(std::round(seen.x / pixel) * pixel, std::round(seen.y / pixel) * pixel, seen.z);
}

float CoarsenessOf(const Frame& frame, int height) {
  float crowded = std::clamp(float(frame.meshes.size()) / Crowd, Finest, Coarsest);
  return crowded * DetailedHeight / std::clamp(float(height), LowestHeight, DetailedHeight);
}

Vector3 EyeOf(const CameraView& camera) { return camera.view.Inverse().Translation(); }

// Leaves out objects that are too far away for their layer.
class LayerLimits {
 public:
  explicit LayerLimits(const CameraView& camera) : camera(camera), eye(EyeOf(camera)) {}

  bool Exclude(std::uint32_t layers, const Vector3& center, float radius) const {
    float limit = camera.layerDistances[std::size_t(std::countr_zero(layers)) & 31];
    if (limit <= 0) return false;
    float away = camera.areLayersSpherical ? Distance(center, eye) : camera.view.Point(center).z;
    return away - radius > limit;
  }

 private:
  const CameraView& camera;
  Vector3 eye;
};

}  // namespace

MeshPass::MeshPass(GpuStore& store)
    : store(store),
      shadows(Shaders::ShadowVertex, Shaders::ShadowFragment),
      sky(Shaders::SkyVertex, Shaders::SkyFragment),
      shadowMap(std::in_place, DrawTarget::Kind::Shadow, ShadowPixels, ShadowPixels),
      block(Simplify(*Mesh::Box(Vector3::One() * 0.92f), 1)) {
  glGenBuffers(1, &instances);
  glGenVertexArrays(1, &noVertices);
}

MeshPass::~MeshPass() {
  glDeleteBuffers(1, &instances);
  glDeleteVertexArrays(1, &noVertices);
}

// The coarsest mesh that looks the same when the object takes up this share of the image's height.
const Mesh& MeshPass::FormOf(const MeshInstance& instance, float height, bool forShadows) const {
  if (IsFace(instance)) return *instance.mesh;
  if (instance.isCompact && height < Tiny && !instance.material->Drawn().isTransparent) return *block;
  const Mesh* form = forShadows ? &instance.mesh->Coarse() : instance.mesh;
  float small = instance.isCompact ? SmallPart : Small;  // players look more closely at people than at houses
  while (&form->Coarse() != form && height * form->DetailSize() < small) form = &form->Coarse();
  return *form;
}

MeshPass::InstanceData MeshPass::DataOf(const Item& item, const Frame& frame, bool forShadows) {
  InstanceData data;
  const MeshInstance& instance = *item.instance;
  const Material& material = *instance.material;
  const Surface& surface = material.Drawn();
  data.tint = surface.ColorAt(frame.time);
  bool isBlock = item.mesh == block.get();
  if (isBlock && !forShadows) data.tint = data.tint * store.Get(*instance.mesh).color;
  Matrix4 matrix = isBlock ? BlockAt(instance, forShadows ? frame.sun.direction : Vector3()) : instance.matrix;
  for (int row = 0; row < 3; ++row)
    for (int column = 0; column < 4; ++column) data.rows[row][column] = matrix.m[column * 4 + row];
  data.glow = surface.GlowAt(frame.time, frame.night).WithAlpha(material.lit ? 1.f : 0.f);
  data.shade = surface.shade.WithAlpha(surface.grey);
  Vector2 scale = material.mainTextureScale, offset = material.mainTextureOffset;
  data.uvScale[0] = scale.x;
  data.uvScale[1] = scale.y;
  data.uvScale[2] = offset.x;
  data.uvScale[3] = offset.y;
  return data;
}

void MeshPass::Pick(const Frame& frame, const CameraView& camera, const Matrix4& viewProjection, float coarseness,
                    bool forShadows) {
  solid.clear();
  transparent.clear();
  Matrix4 toPicture = camera.projection * camera.view;
  View view(viewProjection), picture(toPicture);
  Vector3 eye = EyeOf(camera);
  LayerLimits limits(camera);
  for (const MeshInstance& instance : frame.meshes) {
    const Surface& surface = instance.material->Drawn();
    if (!(instance.layers & camera.cullingMask) || surface.isHidden || (forShadows && !instance.castsShadow)) continue;
    const Bounds& bounds = instance.mesh->GetBounds();
    Vector3 center = instance.matrix.Point(bounds.Center());
    float radius = bounds.Size().Length() / 2 * instance.matrix.LargestScale();
    if (!view.Sees(center, radius) || limits.Exclude(instance.layers, center, radius)) continue;
    // Objects beside or behind the camera throw shadows, too. Their depth says nothing, so their distance counts.
    float height =
        picture.Height(radius, forShadows && !picture.IsFlat() ? Distance(center, eye) : picture.Depth(center));
    if (height < (forShadows ? InvisibleShadow : Invisible)) continue;
    if (forShadows) {
      if (instance.isCompact && radius < Hand) continue;
      height *= instance.isCompact ? ShadowDetailOfBodies : ShadowDetail;
    }
    bool isFace = IsFace(instance);
    if (isFace && Dot(instance.matrix.Direction(Vector3::Forward()), eye - center) < 0) continue;  // it faces away
    const Mesh& mesh = FormOf(instance, height / coarseness, forShadows);
    std::uint64_t look = LookOf(instance, mesh, forShadows);
    if (!surface.isTransparent)
      solid.push_back({SmallFirst(instance) | look, look, &instance, &mesh});
    else if (!forShadows)
      // Faces are sorted by look, for fewer draw calls. They need no order by depth, since each head hides the faces
      // behind it.
      transparent.push_back({isFace ? look : FromFarToNear(view.Depth(center)), look, &instance, &mesh});
  }
  // Items of the same order stay in the order of the frame.
  auto byOrder = [](const Item& a, const Item& b) {
    return a.order != b.order ? a.order < b.order : a.instance < b.instance;
  };
  std::ranges::sort(solid, byOrder);
  std::ranges::sort(transparent, byOrder);
}

std::uint64_t MeshPass::LookOf(const MeshInstance& instance, const Mesh& mesh, bool forShadows) {
  const auto& texture = instance.material->Drawn().texture;
  std::uint64_t array = store.Get(mesh).array, name = texture && !forShadows ? store.Get(*texture).name : 0;
  return array << 32 | name << 1 | std::uint64_t(IsMirrored(instance.matrix));
}

void MeshPass::PointTo(std::size_t first) {
  for (unsigned i = 0; i < GpuMesh::InstanceParts; ++i) {
    std::size_t offset = first * sizeof(InstanceData) + i * 4 * sizeof(float);
    glVertexAttribPointer(GpuMesh::FirstInstancePart + i, 4, GL_FLOAT, GL_FALSE, sizeof(InstanceData),
                          reinterpret_cast<void*>(offset));
  }
}

void MeshPass::DrawItems(const std::vector<Item>& items, bool withLooks, const Frame& frame) {
  static_assert(sizeof(InstanceData) == GpuMesh::InstanceParts * 4 * sizeof(float));
  if (items.empty()) return;
  data.clear();
  for (const Item& item : items) data.push_back(DataOf(item, frame, !withLooks));
  glBindBuffer(GL_ARRAY_BUFFER, instances);
  glBufferData(GL_ARRAY_BUFFER, GLsizeiptr(data.size() * sizeof(InstanceData)), data.data(), GL_STREAM_DRAW);
  const Surface* shown = nullptr;
  std::uint64_t lastLook = 0;
  for (std::size_t first = 0, end; first < items.size(); first = end) {
    const Surface& surface = items[first].instance->material->Drawn();
    std::uint64_t look = items[first].look;
    auto isAlike = [&](const Item& item) {
      return item.look == look && item.instance->material->Drawn().mask == surface.mask;
    };
    for (end = first + 1; end < items.size() && isAlike(items[end]);) ++end;
    if (withLooks && (!shown || shown->texture != surface.texture))
      UseBlending(store.Bind(0, surface.texture.get(), true).isPremultiplied);
    if (withLooks && (!shown || shown->mask != surface.mask)) store.Bind(2, surface.mask.get(), true);
    if (!shown || (look & 1) != (lastLook & 1)) glFrontFace(look & 1 ? GL_CCW : GL_CW);
    shown = &surface;
    lastLook = look;
    const GpuMesh& mesh = store.Get(*items[first].mesh);
    glBindVertexArray(mesh.array);
    PointTo(first);
    glDrawElementsInstanced(GL_TRIANGLES, mesh.count, GL_UNSIGNED_INT, nullptr, int(end - first));
    ++store.counts.calls;
    store.counts.triangles += long(end - first) * mesh.count / 3;
  }
}

void MeshPass::DrawShadows(const Frame& frame, const CameraView& camera, int height) {
  int pixels = frame.hasSoftShadows ? FineShadowPixels : ShadowPixels;
  if (shadowMap->Width() != pixels) shadowMap.emplace(DrawTarget::Kind::Shadow, pixels, pixels);
  Matrix4 eye = camera.view.Inverse();
  Vector3 middle = eye.Translation() + eye.Direction(Vector3::Forward()) * (ShadowRadius * 0.7f);
  Quaternion rotation = Quaternion::LookRotation(frame.sun.direction);
  Vector3 from = Snapped(middle, rotation, pixels) - rotation * Vector3::Forward() * (ShadowDepth / 2);
  Matrix4 seen = Matrix4::Orthographic(ShadowRadius, 1, 0, ShadowDepth) * Matrix4::View(from, rotation);
  shadowMatrix = Matrix4::At({0.5f, 0.5f, 0.5f}, {}, {0.5f, 0.5f, 0.5f}) * seen;

  Pick(frame, camera, seen, CoarsenessOf(frame, height), true);
  shadowMap->Use();
  glEnable(GL_DEPTH_TEST);
  glDepthMask(GL_TRUE);
  glClear(GL_DEPTH_BUFFER_BIT);
  glEnable(GL_CULL_FACE);
  glEnable(GL_POLYGON_OFFSET_FILL);
  glPolygonOffset(1.5f, 2);
  shadows.Use();
  shadows.Set("uViewProjection", seen);
  DrawItems(solid, false, frame);
  glDisable(GL_POLYGON_OFFSET_FILL);
}

void MeshPass::SetLight(GpuProgram& program, const Frame& frame, const CameraView& camera) {
  program.Use();
  program.Set("uToSun", -frame.sun.direction.Normalized());
  program.Set("uSkyColor", camera.skyColor);
  program.Set("uFogColor", frame.fog.color.WithAlpha(frame.fog.enabled ? 1 : 0));
}

// Uses the nearest lamps. The farthest of them are dimmed, so that none appears suddenly.
void MeshPass::SetLamps(const Frame& frame, const CameraView& camera) {
  constexpr std::size_t Most = 12;
  constexpr float Fade = 8;
  Matrix4 eye = camera.view.Inverse();
  Vector3 middle = eye.Translation() + eye.Direction(Vector3::Forward()) * 10;
  auto& nearest = nearestLamps;
  nearest.clear();
  // At night, a lamp at the camera shows the people in front of it. The brighter the surroundings, such as a room, the
  // weaker it is.
  const Color& ambient = frame.ambient;
  float dark = InverseLerp(0.7f, 0.35f, (ambient.r + ambient.g + ambient.b) / 3);
  const PointLight atEye{eye.Translation(), Color(1, 0.84f, 0.5f) * Color(dark, dark, dark), 8};
  if (frame.night > 0) nearest.push_back({0, &atEye});
  for (const PointLight& lamp : frame.lamps) nearest.push_back({Distance(lamp.position, middle), &lamp});
  std::sort(nearest.begin(), nearest.end());
  float end = nearest.size() > Most ? nearest[Most].first : std::numeric_limits<float>::max();
  std::size_t count = std::min(nearest.size(), Most);
  float places[Most][4], colors[Most][4];
  for (std::size_t i = 0; i < count; ++i) {
    auto& [distance, lamp] = nearest[i];
    float light = frame.night * Clamp01((end - distance) / Fade);
    const Vector3& at = lamp->position;
    const Color& color = lamp->color;
    std::ranges::copy(std::array{at.x, at.y, at.z, 1 / (lamp->range * lamp->range)}, places[i]);
    std::ranges::copy(std::array{color.r * light, color.g * light, color.b * light, 0.f}, colors[i]);
  }
  meshes->Set("uLampCount", int(count));
  if (!count) return;
  glUniform4fv(meshes->Place("uLamps"), int(count), places[0]);
  glUniform4fv(meshes->Place("uLampColors"), int(count), colors[0]);
}

void MeshPass::PrepareMeshes(bool softShadows) {
  if (meshes && softShadows == hasSoftShadows) return;
  hasSoftShadows = softShadows;
  std::string fragment = softShadows ? "#define SOFT\n" : "";
  meshes.emplace(Shaders::MeshVertex, (fragment + Shaders::MeshFragment).c_str());
}

void MeshPass::Draw(const Frame& frame, const CameraView& camera, int height, bool hasShadows) {
  Matrix4 viewProjection = camera.projection * camera.view;
  Pick(frame, camera, viewProjection, CoarsenessOf(frame, height), false);
  PrepareMeshes(frame.hasSoftShadows);
  SetLight(*meshes, frame, camera);
  meshes->Set("uSunColor", frame.sun.color.WithAlpha(hasShadows ? frame.sun.shadowStrength : 0));
  meshes->Set("uViewProjection", viewProjection);
  meshes->Set("uShadowMatrix", shadowMatrix);
  meshes->Set("uEye", EyeOf(camera));
  meshes->Set("uAmbient", frame.ambient);
  meshes->Set("uFog", frame.fog.start, 1 / std::max(frame.fog.end - frame.fog.start, 0.01f));
  SetLamps(frame, camera);
  meshes->Set("uTexture", 0);
  meshes->Set("uShadow", 1);
  meshes->Set("uMask", 2);
  glActiveTexture(GL_TEXTURE1);
  glBindTexture(GL_TEXTURE_2D, shadowMap->Texture());
  glBindSampler(1, 0);

  glEnable(GL_DEPTH_TEST);
  glDepthFunc(GL_LEQUAL);
  glEnable(GL_CULL_FACE);
  glDisable(GL_BLEND);
  DrawItems(solid, true, frame);
  if (camera.background == Background::Sky) DrawSky(frame, camera);

  meshes->Use();
  glEnable(GL_BLEND);
  glDepthMask(GL_FALSE);
  DrawItems(transparent, true, frame);
  UseBlending();
  glDepthMask(GL_TRUE);
}

void MeshPass::DrawSky(const Frame& frame, const CameraView& camera) {
  // Ignores the camera's position: the sky looks the same from everywhere, and far from the world's origin, large
  // numbers would make the view's direction imprecise.
  Matrix4 turned = camera.view;
  turned.m[12] = turned.m[13] = turned.m[14] = 0;
  SetLight(sky, frame, camera);
  sky.Set("uSunColor", frame.sun.color);
  sky.Set("uNight", frame.night);
  sky.Set("uToWorld", (camera.projection * turned).Inverse());
  glDisable(GL_CULL_FACE);
  glBindVertexArray(noVertices);
  glDrawArrays(GL_TRIANGLES, 0, 3);
  glEnable(GL_CULL_FACE);
}

}  // namespace Engine
