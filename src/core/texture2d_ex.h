#pragma once
#include <memory>

#include "engine/render/texture.h"

namespace Tavi::Texture2DEx {

// A copy of another size, for thumbnails. Each pixel is sampled at its lower left corner.
std::shared_ptr<Engine::Texture> ResizeTexture(const Engine::Texture& texture, int targetWidth, int targetHeight,
                                               Engine::PixelFormat format);

}  // namespace Tavi::Texture2DEx
