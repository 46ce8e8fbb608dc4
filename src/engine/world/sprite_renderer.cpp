#include "engine/world/sprite_renderer.h"

#include "engine/assets/assets.h"
#include "engine/canvas/image.h"

namespace Engine {

void SpriteRenderer::OnCreate() {
  if (!sprite.empty())
    Assets::Load<Sprite>(sprite).Subscribe([this](const auto& loaded) { SetSprite(loaded); }).AddTo(this);
}

}  // namespace Engine
