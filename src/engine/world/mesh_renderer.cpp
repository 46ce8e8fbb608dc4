/*
 * Turns a renderer's fields into a mesh and a material, and keeps a list of the renderers that are
 * present. OnCreate builds the shape unless a mesh is already set, then applies the fields that
 * differ from their defaults. Textures are requested last, and enter the material once they are
 * loaded.
 */
#include "engine/world/mesh_renderer.h"

#include <stdexcept>

#include "engine/assets/assets.h"
#include "engine/class_wide.h"
#include "engine/render/mesh.h"

namespace Engine {

static std::vector<MeshRenderer*>& Present() {
  struct Renderers {
    std::vector<MeshRenderer*> present;
  };
  return ClassWide<Renderers>().present;
}

const std::vector<MeshRenderer*>& MeshRenderer::AllPresent() { return Present(); }

void MeshRenderer::OnPresence(bool present) {
  if (present)
    Present().push_back(this);
  else
    std::erase(Present(), this);
}

void MeshRenderer::OnCreate() {
  if (!mesh) SetShape(shape, size, radius);
  // Fields with default values are skipped, since Write would give this renderer a material of its
  // own for nothing.
  if (color != Color::White()) material.Write().SetMainColor(color);
  if (emission != Color::Black()) material.Write().SetEmission(emission);
  if (nightGlow != Color::Black()) material.Write().SetNightGlow(nightGlow);
  if (!lit) material.Write().lit = false;
  if (transparent) material.Write().SetTransparent(true);
  if (!picture.empty()) material.Write().SetPicture(picture);
  // A size of 10 by 4 on x and z with a tile of 2 repeats the texture 5 times one way and twice
  // the other.
  if (tile > 0) material.Write().mainTextureScale = Vector2(size.x, size.z) / tile;
  ShowTexture(texture, Material::MainTextureId);
  ShowTexture(mask, Material::MaskId);
}

void MeshRenderer::ShowTexture(const std::string& key, std::uint32_t property) {
  if (key.empty()) return;
  // The texture is shared with others, so code that wants to draw on it must take a copy first.
  Assets::Load<Texture>(key)
      .Subscribe([this, property](const std::shared_ptr<const Texture>& loaded) {
        material.Write().SetTexture(property, std::const_pointer_cast<Texture>(loaded));
      })
      .AddTo(this);
}

void MeshRenderer::SetShape(const std::string& newShape, const Vector3& newSize, float newRadius) {
  shape = newShape;
  size = newSize;
  radius = newRadius;
  // Round shapes take size.x as their diameter and ignore size.z: a cylinder with size {2, 3, 9}
  // has radius 1 and height 3. An unknown name throws and leaves the mesh as it was, so it stays
  // null if this happens in OnCreate.
  if (shape == "box")
    mesh = Mesh::Box(size);
  else if (shape == "roundedBox")
    mesh = Mesh::RoundedBox(size, radius);
  else if (shape == "sphere")
    mesh = Mesh::Sphere(size.x / 2);
  else if (shape == "capsule")
    mesh = Mesh::Capsule(size.x / 2, size.y);
  else if (shape == "cylinder")
    mesh = Mesh::Cylinder(size.x / 2, size.y);
  else if (shape == "cone")
    mesh = Mesh::Cylinder(size.x / 2, size.y, radius);
  else if (shape == "ring")
    mesh = Mesh::Ring(size.x / 2, size.y);
  else if (shape == "gable")
    mesh = Mesh::Gable(size);
  else if (shape == "plane")
    mesh = Mesh::Plane({size.x, size.z}, radius);
  else
    throw std::invalid_argument("\"" + shape + "\" is no shape of a mesh");
}

}  // namespace Engine
