/*
 * Lists each present sprite as one shared square, stretched to the sprite's size and drawn with
 * the renderer's own material. The picture comes from a load that starts in `OnCreate`, or from
 * `SetSprite`; until there is one, `ListAll` skips the renderer.
 */
#include "engine/world/sprite_renderer.h"

#include "engine/assets/assets.h"
#include "engine/canvas/image.h"
#include "engine/class_wide.h"
#include "engine/render/frame.h"
#include "engine/render/mesh.h"
#include "engine/scene_object.h"

namespace Engine {

namespace {

// An upright square with sides of one metre, visible from the front and the back.
std::shared_ptr<const Mesh> MakeSquare() {
  std::vector<Vertex> vertices;
  for (Vector2 uv : {Vector2(0, 0), Vector2(0, 1), Vector2(1, 1), Vector2(1, 0)})
    vertices.push_back({uv - Vector2(0.5f, 0.5f), {0, 0, -1}, uv});
  // The last two triangles are the first two with their corners in reverse order, which makes the
  // back visible.
  return std::make_shared<Mesh>(std::move(vertices), std::vector<std::uint32_t>{0, 1, 2, 0, 2, 3, 0, 2, 1, 0, 3, 2});
}

struct Sprites {
  std::vector<SpriteRenderer*> present;
  std::shared_ptr<const Mesh> square = MakeSquare();
};

}  // namespace

void SpriteRenderer::OnCreate() {
  if (!sprite.empty()) loading = Assets::Load<Sprite>(sprite).Subscribe([this](const auto& loaded) { shown = loaded; });
}

void SpriteRenderer::OnPresence(bool present) {
  auto& all = ClassWide<Sprites>().present;
  if (present)
    all.push_back(this);
  else
    std::erase(all, this);
}

void SpriteRenderer::SetSprite(std::shared_ptr<const Sprite> value) {
  // Ends the subscription first, so that a load that finishes later can't replace the new sprite.
  loading.Dispose();
  shown = std::move(value);
}

// Brings the material up to date just before it is drawn. `shown` must not be null, which
// `ListAll` checks.
const Material& SpriteRenderer::Surface() {
  if (!(material.MainColor() == color)) material.SetMainColor(color);
  if (material.MainTexture() != shown->texture) {
    material.lit = false;
    material.SetTransparent(true);
    material.SetMainTexture(std::const_pointer_cast<Texture>(shown->texture));
  }
  // Set each time, since another sprite may show a different region of the same texture.
  material.mainTextureScale = shown->uv.size;
  material.mainTextureOffset = shown->uv.min;
  return material;
}

void SpriteRenderer::ListAll(Frame& frame) {
  auto& [present, square] = ClassWide<Sprites>();
  for (auto* one : present) {
    auto& object = one->Object();
    if (!one->shown) continue;
    auto matrix = Matrix4::At(object.Position(), object.Rotation(), object.Scale() * Vector3(one->size, 1));
    frame.meshes.push_back({square.get(), &one->Surface(), matrix, 1u << object.Layer(), false});
  }
}

}  // namespace Engine
