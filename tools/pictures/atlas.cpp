#include "tools/pictures/atlas.h"

#include <algorithm>
#include <cmath>
#include <filesystem>
#include <memory>
#include <stdexcept>
#include <utility>
#include <vector>

#include "core/config.h"
#include "engine/files.h"
#include "engine/render/texture.h"

namespace fs = std::filesystem;
using Engine::Texture;

namespace {

constexpr const char* Root = "content/remote";

// The border keeps a picture's neighbours from showing at its edges. Cells begin at multiples of it, so that this also
// works in mipmaps, down to an eighth of the size.
constexpr int Border = 8;

struct Cell {
  std::string sprite;
  Texture picture{1, 1};
  int x = 0, y = 0;  // of the picture, without its border

  int Width() const { return (picture.Width() + 3 * Border - 1) / Border * Border; }
  int Height() const { return (picture.Height() + 3 * Border - 1) / Border * Border; }
};

std::string KeyOf(const std::string& file) { return Tavi::Config::Catalog::RemotePath + "/" + file; }

std::vector<std::unique_ptr<Cell>> ReadCells(const std::string& folder) {
  std::vector<std::unique_ptr<Cell>> cells;
  for (auto& file : fs::directory_iterator(fs::path(Root) / folder)) {
    auto& cell = *cells.emplace_back(std::make_unique<Cell>());
    cell.sprite = KeyOf(folder + "/" + file.path().filename().string());
    if (!cell.picture.Load(file.path())) throw std::runtime_error("no picture: " + file.path().string());
  }
  std::ranges::sort(
      cells, [](auto& a, auto& b) { return std::pair(-a->Height(), a->sprite) < std::pair(-b->Height(), b->sprite); });
  return cells;
}

// Places the cells in rows, from the bottom up. Returns the atlas's size, which is about a square.
std::pair<int, int> Arrange(std::vector<std::unique_ptr<Cell>>& cells) {
  int area = 0, widest = 0;
  for (auto& cell : cells) area += cell->Width() * cell->Height(), widest = std::max(widest, cell->Width());
  int width = int(std::ceil(std::sqrt(float(area)) / float(widest))) * widest, x = 0, y = 0, rowHeight = 0;
  for (auto& cell : cells) {
    if (x + cell->Width() > width) x = 0, y += std::exchange(rowHeight, 0);
    cell->x = x + Border, cell->y = y + Border;
    x += cell->Width();
    rowHeight = std::max(rowHeight, cell->Height());
  }
  return {width, y + rowHeight};
}

// The border mirrors the picture, so that its edges keep their colours in mipmaps, too.
void Copy(const Cell& cell, Texture& atlas) {
  auto mirrored = [](int at, int size) { return at < 0 ? -1 - at : at >= size ? 2 * size - 1 - at : at; };
  int width = cell.picture.Width(), height = cell.picture.Height();
  for (int y = -Border; y < height + Border; ++y)
    for (int x = -Border; x < width + Border; ++x)
      atlas.SetPixel(cell.x + x, cell.y + y, cell.picture.GetPixel(mirrored(x, width), mirrored(y, height)));
}

std::string List(int x, int y) { return "[" + std::to_string(x) + ", " + std::to_string(y) + "]"; }

}  // namespace

void PackAtlas(const std::string& folder) {
  auto cells = ReadCells(folder);
  auto [width, height] = Arrange(cells);
  auto name = "SpriteAtlas/" + fs::path(folder).filename().string() + "_remote";
  Texture texture(width, height);
  std::string places;
  for (auto& cell : cells) {
    Copy(*cell, texture);
    places += std::string(places.empty() ? "" : ",") + "\n    {\"sprite\": \"" + cell->sprite +
              "\", \"min\": " + List(cell->x, cell->y) +
              ", \"size\": " + List(cell->picture.Width(), cell->picture.Height()) + "}";
  }
  auto path = fs::path(Root) / name;
  fs::create_directories(path.parent_path());
  auto png = texture.EncodePng();
  Engine::WriteFile(path.string() + ".png", {reinterpret_cast<const char*>(png.data()), png.size()});
  Engine::WriteFile(path.string() + ".spriteatlasv2",
                    "{\n  \"texture\": \"" + KeyOf(name) + ".png\",\n  \"sprites\": [" + places + "\n  ]\n}\n");
}
