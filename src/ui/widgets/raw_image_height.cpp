/*
 * Keeps the height of a raw image in proportion to its texture, either when the texture is set
 * here or by looking in each late update for one set elsewhere.
 */
#include "ui/widgets/raw_image_height.h"

#include "engine/canvas/layout.h"
#include "engine/rect_transform.h"
#include "engine/render/texture.h"
#include "engine/scene_object.h"

namespace Tavi {

void RawImageControl::Fit(const Engine::Texture* texture) {
  float width = Object().Rect()->Size().x;
  // An image 200 wide with a 400 by 100 texture gets a height of 50. Without a texture it gets 0.
  float height = texture ? width * float(texture->Height()) / float(texture->Width()) : 0;
  Object().GetOrAdd<Engine::LayoutElement>().SetMinHeight(height);
}

void RawImageControl::SetTexture(std::shared_ptr<Engine::Texture> texture) {
  auto* image = Object().Get<Engine::RawImage>();
  if (!image || image->GetTexture() == texture) return;
  Fit(texture.get());
  image->SetTexture(std::move(texture));
}

void RawImageHeight::OnLateUpdate() {
  auto* image = Object().Get<Engine::RawImage>();
  if (!image || image->GetTexture().get() == current) return;
  current = image->GetTexture().get();
  Fit(current);
}

}  // namespace Tavi
