/*
 * Keeps a picture as three bytes per pixel in a texture, row after row. Writing a pixel changes
 * only the bytes and `Apply` uploads them, which clearing and loading do by themselves. The marks
 * in `acted` are separate from the colours, and neither clearing nor loading touches them.
 */
#include "rules/drawing/drawing_page.h"

#include <algorithm>

#include "core/texture2d_ex.h"
#include "engine/render/texture.h"

namespace Game {

DrawingPage::DrawingPage(Vector2Int size)
    : size(size),
      texture(
          std::make_shared<Engine::Texture>(size.x, size.y, Engine::PixelFormat::RGB, Engine::TextureFilter::Point)),
      acted(std::size_t(size.x) * std::size_t(size.y)) {
  ClearTexture();
}

Ink DrawingPage::GetPixel(Vector2Int at) const {
  // On a page 128 wide, (2, 1) is pixel 130, so its colour is in bytes 390 to 392.
  auto* bytes = &texture->Bytes()[Index(at) * 3];
  return Ink(bytes[0]) << 24 | Ink(bytes[1]) << 16 | Ink(bytes[2]) << 8 | 255;
}

void DrawingPage::SetPixel(Vector2Int at, Ink color) {
  auto* bytes = &texture->WritableBytes()[Index(at) * 3];
  for (int shift : {24, 16, 8}) *bytes++ = std::uint8_t(color >> shift);
}

void DrawingPage::Apply() { texture->Upload(); }

void DrawingPage::ClearTexture() {
  std::ranges::fill(texture->WritableBytes(), std::uint8_t(255));
  Apply();
}

bool DrawingPage::FillData(std::span<const std::uint8_t> png) {
  // Decoding into a separate texture keeps the page intact when `Load` fails.
  Engine::Texture loaded(1, 1, Engine::PixelFormat::RGB);
  if (!loaded.Load(png)) return false;
  bool fits = loaded.Width() == size.x && loaded.Height() == size.y;
  auto resized = fits ? nullptr : Tavi::Texture2DEx::ResizeTexture(loaded, size.x, size.y, Engine::PixelFormat::RGB);
  std::ranges::copy(fits ? loaded.Bytes() : resized->Bytes(), texture->WritableBytes().begin());
  Apply();
  return true;
}

}  // namespace Game
