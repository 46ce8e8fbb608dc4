#include "engine/world/sprite_renderer.h"

#include "engine/assets/assets.h"
#include "engine/canvas/image.h"

namespace Engine {

void SpriteRenderer::OnCreate() {
  if (!sprite.empty()) loading = Assets::Load<Sprite>(sprite).Subscribe([this](const auto& loaded) { shown = loaded; });
}

void SpriteRenderer::SetSprite(std::shared_ptr<const Sprite> value) {
  loading.Dispose();
  shown = std::move(value);
}

}  // namespace Engine
