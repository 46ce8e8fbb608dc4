#pragma once
#include <cstdint>
#include <memory>
#include <span>
#include <vector>

#include "core/vector2_int.h"

namespace Engine {
class Texture;
}

namespace Game {

using Tavi::Vector2Int;

// A colour as messages carry it: 0xRRGGBBAA. Pages have no alpha.
using Ink = std::uint32_t;

// How many pictures a player can keep.
constexpr int PictureStorageMax = 10;

// A pixel that was changed, with its colour before the change.
struct PixelData {
  Vector2Int Position;
  Ink Color;
};

// The pixels of one picture, row 0 at the bottom, and which of them the current stroke has written.
class DrawingPage {
 public:
  static constexpr Ink ClearColor = 0xFFFFFFFF;

  explicit DrawingPage(Vector2Int size = {128, 128});

  Vector2Int Size() const { return size; }
  const std::shared_ptr<Engine::Texture>& Texture() const { return texture; }
  bool Contains(Vector2Int at) const { return at.x >= 0 && at.y >= 0 && at.x < size.x && at.y < size.y; }

  // `at` must lie on the page. Written pixels only show after `Apply`.
  Ink GetPixel(Vector2Int at) const;
  void SetPixel(Vector2Int at, Ink color);
  void Apply();

  bool IsActed(Vector2Int at) const { return acted[Index(at)] != 0; }
  void SetActed(Vector2Int at) { acted[Index(at)] = 1; }
  void ClearActed() { acted.assign(acted.size(), 0); }

  void ClearTexture();
  // Shows a PNG, scaled to the page's size. If it can't be read, nothing changes.
  bool FillData(std::span<const std::uint8_t> png);

 private:
  std::size_t Index(Vector2Int at) const { return std::size_t(at.y) * std::size_t(size.x) + std::size_t(at.x); }

  Vector2Int size;
  std::shared_ptr<Engine::Texture> texture;
  std::vector<std::uint8_t> acted;
};

}  // namespace Game
