#include "engine/world/merge_meshes.h"

#include <algorithm>
#include <iterator>
#include <map>
#include <tuple>

#include "engine/bodies/collider_base.h"
#include "engine/class_wide.h"
#include "engine/render/material.h"
#include "engine/render/matrix.h"
#include "engine/render/mesh.h"
#include "engine/render/simplify_mesh.h"
#include "engine/scene_object.h"
#include "engine/shared_while_used.h"
#include "engine/world/lamp.h"
#include "engine/world/mesh_renderer.h"

namespace Engine {

namespace {

using Rgb = std::tuple<float, float, float>;
using Look = std::tuple<std::string, bool, float, Rgb, Rgb, const Texture*>;

Rgb RgbOf(const Color& color) { return {color.r, color.g, color.b}; }

struct Piece {
  std::shared_ptr<const Mesh> mesh;
  Matrix4 place;
  Color color;
};

Look LookOf(const MeshRenderer& renderer, const std::string& part) {
  auto& material = renderer.GetMaterial();
  return {part,
          material.lit,
          material.MainColor().a,
          RgbOf(material.Emission()),
          RgbOf(material.NightGlow()),
          material.MainTexture().get()};
}

// Only uses local poses, so that the result is exactly the same wherever the tree stands. Otherwise, equal trees
// wouldn't share their meshes.
Matrix4 PlaceWithin(const SceneObject& tree, const SceneObject& object) {
  if (&object == &tree) return {};
  return PlaceWithin(tree, *object.Parent()) *
         Matrix4::At(object.LocalPosition(), object.LocalRotation(), object.LocalScale());
}

void Append(const Mesh& mesh, const Piece& piece, std::vector<Vertex>& vertices, std::vector<std::uint32_t>& indices) {
  auto first = std::uint32_t(vertices.size());
  for (Vertex vertex : mesh.Vertices()) {
    vertex.position = piece.place.Point(vertex.position);
    vertex.normal = piece.place.Direction(vertex.normal).Normalized();
    vertex.color = vertex.color * piece.color;
    vertices.push_back(vertex);
  }
  for (auto index : mesh.Indices()) indices.push_back(first + index);
}

std::shared_ptr<Mesh> Merge(const std::vector<Piece>& pieces, bool coarse) {
  std::vector<Vertex> vertices;
  std::vector<std::uint32_t> indices;
  for (auto& piece : pieces) Append(coarse ? piece.mesh->Coarse() : *piece.mesh, piece, vertices, indices);
  return std::make_shared<Mesh>(std::move(vertices), std::move(indices));
}

// The average size of the pieces, weighted by their triangles, as a share of the whole mesh.
float DetailSize(const std::vector<Piece>& pieces, const Mesh& merged) {
  float sum = 0, weights = 0;
  for (auto& piece : pieces) {
    auto weight = float(piece.mesh->Indices().size());
    sum += piece.mesh->GetBounds().Size().Length() * piece.place.LargestScale() * weight;
    weights += weight;
  }
  float whole = merged.GetBounds().Size().Length() * weights;
  return whole > 0 ? std::min(sum / whole, 1.0f) : 1;
}

// Adds a simplified mesh for bodies that are only a few pixels large, if that saves enough triangles. Meshes with
// several colours don't get one, since stripes and soles would be lost.
void AddSimplerForm(Mesh& mesh) {
  constexpr int Cells = 7;
  auto& corners = mesh.Vertices();
  if (!std::ranges::all_of(corners, [&](auto& corner) { return corner.color == corners[0].color; })) return;
  auto simple = Simplify(mesh, Cells);
  if (simple->Indices().size() * 3 < mesh.Indices().size() * 2) mesh.SetCoarse(simple, 5.f / Cells);
}

// A merged mesh and its pieces. These keep their meshes alive, since the key contains the meshes' addresses.
struct Merged {
  std::vector<Piece> pieces;
  std::shared_ptr<Mesh> mesh;
};

std::string KeyOf(const std::vector<Piece>& pieces) {
  std::string key;
  auto add = [&](const auto& value) { key.append(reinterpret_cast<const char*>(&value), sizeof value); };
  for (auto& piece : pieces) add(piece.mesh.get()), add(piece.place), add(piece.color);
  return key;
}

std::shared_ptr<const Mesh> FindOrMerge(std::vector<Piece> pieces, bool isBody) {
  auto& known = ClassWide<SharedWhileUsed<std::pair<std::string, bool>, Merged>>();
  auto merged = known.FindOrMake({KeyOf(pieces), isBody}, [&] {
    auto mesh = Merge(pieces, false);
    auto coarse = Merge(pieces, true);
    if (isBody) AddSimplerForm(*coarse);
    mesh->SetCoarse(coarse, DetailSize(pieces, *mesh));
    return std::make_shared<Merged>(Merged{std::move(pieces), std::move(mesh)});
  });
  return {merged, merged->mesh.get()};
}

std::vector<MergedMesh> MergeAlike(const SceneObject& tree, const std::vector<MeshRenderer*>& all,
                                   const std::vector<std::string>& apart, bool areBodies) {
  std::map<Look, std::vector<MeshRenderer*>> alike;
  for (auto* renderer : all) {
    if (!renderer->GetMesh()) continue;  // the file names an unknown shape
    auto& name = renderer->Object().Name();
    alike[LookOf(*renderer, std::ranges::count(apart, name) ? name : "")].push_back(renderer);
  }
  std::vector<MergedMesh> merged;
  for (auto& [look, renderers] : alike) {
    auto& part = std::get<0>(look);
    auto material = std::make_shared<Material>(renderers[0]->GetMaterial());
    material->name = part;
    // If all pieces have the same colour, it stays in the material, so that trees in other colours can share the mesh.
    auto first = material->MainColor();
    auto hasItsColor = [&](auto* renderer) { return renderer->GetMaterial().MainColor() == first; };
    bool isPlain = !part.empty() || std::ranges::all_of(renderers, hasItsColor);
    std::vector<Piece> pieces;
    for (auto* renderer : renderers) {
      auto color = isPlain ? Color::White() : renderer->GetMaterial().MainColor().WithAlpha(1);
      pieces.push_back({renderer->GetMesh(), PlaceWithin(tree, renderer->Object()), color});
    }
    if (!isPlain) material->SetMainColor(Color::White().WithAlpha(first.a));
    // One piece with a shadow is enough for the whole mesh. Small pieces without a shadow, such as buttons, aren't
    // worth a mesh of their own.
    bool castsShadow = std::ranges::any_of(renderers, &MeshRenderer::castsShadow);
    merged.push_back({FindOrMerge(std::move(pieces), areBodies), material, castsShadow, part});
  }
  return merged;
}

void ShowInstead(SceneObject& tree, const std::vector<MeshRenderer*>& old, const std::vector<MergedMesh>& merged) {
  for (auto* renderer : old) renderer->DestroyNow();
  for (auto& part : merged) {
    auto& renderer = tree.Add<MeshRenderer>();
    renderer.SetMesh(part.mesh);
    renderer.SetSharedMaterial(part.material);
    renderer.castsShadow = part.castsShadow;
  }
}

bool MayChange(const SceneObject& part) {
  return !part.IsActiveSelf() || std::ranges::any_of(part.Components(), [](auto& component) {
    auto* one = component.get();
    return !dynamic_cast<MeshRenderer*>(one) && !dynamic_cast<ColliderBase*>(one) && !dynamic_cast<Lamp*>(one);
  });
}

void FindStill(const SceneObject& tree, std::vector<MeshRenderer*>& still) {
  std::ranges::copy(tree.GetAll<MeshRenderer>(), std::back_inserter(still));
  for (auto* child : tree.Children())
    if (MayChange(*child))
      MergeStill(*child);
    else
      FindStill(*child, still);
}

}  // namespace

std::vector<MergedMesh> MergeMeshes(const SceneObject& tree, const std::vector<std::string>& apart, bool areBodies) {
  return MergeAlike(tree, tree.GetAllInTree<MeshRenderer>(true), apart, areBodies);
}

void ShowMerged(SceneObject& tree, const std::vector<MergedMesh>& merged) {
  ShowInstead(tree, tree.GetAllInTree<MeshRenderer>(), merged);
}

void MergeStill(SceneObject& tree) {
  if (!tree.IsActive()) return;  // its renderers only get their meshes when it is activated
  std::vector<MeshRenderer*> still;
  FindStill(tree, still);
  ShowInstead(tree, still, MergeAlike(tree, still, {}, false));
}

}  // namespace Engine
