/*
 * Builds a texture of the target size by sampling the source at x / width and y / height, so at
 * width 4 the samples lie at 0, 0.25, 0.5 and 0.75.
 */
#include "core/texture2d_ex.h"

namespace Tavi::Texture2DEx {

std::shared_ptr<Engine::Texture> ResizeTexture(const Engine::Texture& texture, int targetWidth, int targetHeight,
                                               Engine::PixelFormat format) {
  auto resized = std::make_shared<Engine::Texture>(targetWidth, targetHeight, format);
  for (int y = 0; y < targetHeight; ++y)
    for (int x = 0; x < targetWidth; ++x)
      resized->SetPixel(x, y, texture.Sample(float(x) / float(targetWidth), float(y) / float(targetHeight)));
  resized->Upload();
  return resized;
}

}  // namespace Tavi::Texture2DEx
