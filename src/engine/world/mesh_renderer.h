#pragma once
#include <memory>
#include <string>
#include <vector>

#include "engine/component.h"
#include "engine/render/material.h"

namespace Engine {

class Mesh;

// Shows a mesh at its object's place. Files name a shape and its size; code may set any mesh.
class MeshRenderer : public Component {
 public:
  FIELDS(Component, shape, size, radius, color, emission, nightGlow, texture, tile, mask, picture, transparent, lit,
         castsShadow)

  // "box", "roundedBox", "sphere", "capsule", "cylinder", "cone" (the radius is that of its top), "ring" (its height is
  // its thickness), "gable" or "plane" (the radius is its bulge).
  void SetShape(const std::string& newShape, const Vector3& newSize, float newRadius = 0);
  void SetMesh(std::shared_ptr<const Mesh> value) { mesh = std::move(value); }
  const std::shared_ptr<const Mesh>& GetMesh() const { return mesh; }

  const Material& GetMaterial() const { return material.Read(); }
  // The first call gives this renderer a material of its own.
  Material& WritableMaterial() { return material.Write(); }
  void SetSharedMaterial(std::shared_ptr<const Material> shared) { material = MaterialSlot(std::move(shared)); }
  bool castsShadow = true;

  static const std::vector<MeshRenderer*>& AllPresent();

 protected:
  void OnCreate() override;
  void OnPresence(bool present) override;

 private:
  void ShowTexture(const std::string& key, std::uint32_t property);

  std::string shape = "box", texture, mask, picture;  // `picture`: see Material::SetPicture
  Vector3 size{1, 1, 1};
  float radius = 0, tile = 0;  // `tile`: metres after which the texture repeats; 0 spreads it over the whole shape
  Color color = Color::White(), emission = Color::Black(), nightGlow = Color::Black();
  std::shared_ptr<const Mesh> mesh;
  bool transparent = false, lit = true;
  MaterialSlot material;
};

}  // namespace Engine
