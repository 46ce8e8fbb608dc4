/*
 * Compares the packed atlases under content/remote with the single pictures they were made from. A
 * place in an atlas names its sprite by asset key; the key leads to the picture's file, whose
 * pixels must reappear in the atlas at that place. Places are also counted by folder, since a
 * picture that was left out shows only when that count differs from the number of entries in the
 * folder.
 */
#include "engine/canvas/sprite_atlas.h"

#include <gtest/gtest.h>

#include <filesystem>
#include <map>

#include "engine/assets/assets.h"
#include "engine/files.h"
#include "engine/render/texture.h"

namespace fs = std::filesystem;
using Engine::Texture;

namespace {

// Turns a key such as Assets/Remote/Icon/a.png into content/remote/Icon/a.png.
fs::path FileOf(const std::string& key) {
  return fs::path("content/remote") / fs::path(key).lexically_relative("Assets/Remote");
}

// Whether the atlas contains the picture at this place, with a border that repeats its outermost pixels.
bool Shows(const Texture& atlas, const Engine::SpriteAtlas::Place& place, const Texture& picture) {
  if (place.size != picture.Size()) return false;
  // Goes one pixel past each edge, so the picture's GetPixel has to answer -1 and Width() with the
  // nearest pixel inside.
  for (int y = -1; y <= picture.Height(); ++y)
    for (int x = -1; x <= picture.Width(); ++x)
      if (!(atlas.GetPixel(int(place.min.x) + x, int(place.min.y) + y) == picture.GetPixel(x, y))) return false;
  return true;
}

}  // namespace

TEST(SpriteAtlas, ContainsExactlyThePicturesOfItsFolder) {
  std::map<fs::path, std::size_t> packed;
  for (auto& file : fs::directory_iterator("content/remote/SpriteAtlas")) {
    if (file.path().extension() != ".spriteatlasv2") continue;
    auto atlas = Engine::DecodeAsset<Engine::SpriteAtlas>(*Engine::ReadFile(file.path()), "");
    Texture texture(1, 1), picture(1, 1);
    ASSERT_TRUE(texture.Load(FileOf(atlas->texture)));
    for (auto& place : atlas->sprites) {
      auto path = FileOf(place.sprite);
      EXPECT_TRUE(picture.Load(path) && Shows(texture, place, picture)) << path << ": tools/draw packs it anew";
      ++packed[path.parent_path()];
    }
  }
  // Without an atlas the loops would check nothing and the test would pass.
  EXPECT_FALSE(packed.empty());
  for (auto& [folder, count] : packed)
    EXPECT_EQ(std::distance(fs::directory_iterator(folder), {}), count) << folder << ": tools/draw packs it anew";
}
