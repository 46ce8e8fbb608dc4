#include "engine/world/merge_meshes.h"

#include <map>
#include <tuple>

#include "engine/render/material.h"
#include "engine/render/matrix.h"
#include "engine/render/mesh.h"
#include "engine/scene_object.h"
#include "engine/world/mesh_renderer.h"

namespace Engine {

namespace {

using Bytes = std::tuple<float, float, float>;
using Look = std::tuple<bool, bool, float, Bytes, Bytes, const Texture*>;

Bytes Parts(const Color& color) { return {color.r, color.g, color.b}; }

bool IsPaint(const MeshRenderer& renderer) { return renderer.Object().Name() == "paint"; }

Look LookOf(const MeshRenderer& renderer) {
  auto& material = renderer.GetMaterial();
  return {IsPaint(renderer),          renderer.castsShadow,        material.MainColor().a,
          Parts(material.Emission()), Parts(material.NightGlow()), material.MainTexture().get()};
}

void Append(const Mesh& mesh, const Matrix4& matrix, const Color& color, std::vector<Vertex>& vertices,
            std::vector<std::uint32_t>& indices) {
  auto first = std::uint32_t(vertices.size());
  for (Vertex vertex : mesh.Vertices()) {
    vertex.position = matrix.Point(vertex.position);
    vertex.normal = matrix.Direction(vertex.normal).Normalized();
    vertex.color = vertex.color * color;
    vertices.push_back(vertex);
  }
  for (auto index : mesh.Indices()) indices.push_back(first + index);
}

std::shared_ptr<Mesh> Merge(const SceneObject& root, const std::vector<MeshRenderer*>& renderers, bool coarse) {
  std::vector<Vertex> vertices;
  std::vector<std::uint32_t> indices;
  auto toRoot = Matrix4::At(root.Position(), root.Rotation(), root.Scale()).Inverse();
  for (auto* renderer : renderers) {
    auto& object = renderer->Object();
    auto& mesh = *renderer->GetMesh();
    // Paint is one colour, which the material keeps.
    auto color = IsPaint(*renderer) ? Color::White() : renderer->GetMaterial().MainColor().WithAlpha(1);
    Append(coarse ? mesh.Coarse() : mesh, toRoot * Matrix4::At(object.Position(), object.Rotation(), object.Scale()),
           color, vertices, indices);
  }
  return std::make_shared<Mesh>(std::move(vertices), std::move(indices));
}

// Of its parts, where most of the triangles are.
float DetailSize(const std::vector<MeshRenderer*>& renderers, const Mesh& merged) {
  float sum = 0, weights = 0;
  for (auto* renderer : renderers) {
    auto& mesh = *renderer->GetMesh();
    auto scale = Matrix4::At({}, {}, renderer->Object().Scale()).LargestScale();
    auto weight = float(mesh.Indices().size());
    sum += mesh.GetBounds().Size().Length() * scale * weight;
    weights += weight;
  }
  float whole = merged.GetBounds().Size().Length() * weights;
  return whole > 0 ? std::min(sum / whole, 1.0f) : 1;
}

}  // namespace

std::vector<MergedMesh> MergeMeshes(const SceneObject& tree) {
  std::map<Look, std::vector<MeshRenderer*>> alike;
  for (auto* renderer : tree.GetAllInTree<MeshRenderer>(true)) alike[LookOf(*renderer)].push_back(renderer);
  std::vector<MergedMesh> merged;
  for (auto& [look, renderers] : alike) {
    auto mesh = Merge(tree, renderers, false);
    mesh->SetCoarse(Merge(tree, renderers, true), DetailSize(renderers, *mesh));
    auto material = std::make_shared<Material>(renderers[0]->GetMaterial());
    bool isPaint = IsPaint(*renderers[0]);
    if (!isPaint) material->SetMainColor(Color::White().WithAlpha(material->MainColor().a));
    merged.push_back({mesh, material, renderers[0]->castsShadow, isPaint});
  }
  return merged;
}

}  // namespace Engine
