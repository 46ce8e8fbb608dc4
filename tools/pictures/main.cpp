// Draws the game's pictures from their models: `pictures [--sheet FILE] [NAME...]`, in the project's folder. It draws
// all pictures, or those with one of the names in their path. --sheet writes them side by side into one file, and
// leaves the game's pictures alone. A name that ends in .json is a file with more pictures, to try something out.
#include <cmath>
#include <cstdio>
#include <exception>

#include "engine/files.h"
#include "engine/render/font.h"
#include "engine/render/texture.h"
#include "tools/pictures/atlas.h"
#include "tools/pictures/picture_list.h"
#include "tools/pictures/studio.h"

using Engine::Texture;

namespace {

// Pictures in the same folder often appear together, so each of these folders gets an atlas.
constexpr const char* PackedFolders[] = {"UI/CharacterAppearanceIcon", "UI/Drawing", "UI/ItemIcon", "UI/Menu",
                                         "UI/SocialMotionIcon"};

using Shots = std::vector<std::pair<std::string, std::shared_ptr<Texture>>>;

bool IsWanted(const Picture& picture, const std::vector<std::string>& names) {
  for (auto& name : names)
    if (picture.name.find(name) != std::string::npos) return true;
  return names.empty();
}

Shots Take(Studio& studio, const Picture& picture) {
  Shots shots{{picture.name, studio.Take(picture)}};
  if (!picture.tint.empty()) shots.push_back({picture.tint, studio.TakeTint(picture)});
  if (picture.hasMask) shots.push_back({picture.name + "_mask", studio.TakeMask(picture)});
  return shots;
}

void Write(const std::filesystem::path& path, const Texture& texture) {
  auto png = texture.EncodePng();
  std::filesystem::create_directories(path.parent_path());
  Engine::WriteFile(path, {reinterpret_cast<const char*>(png.data()), png.size()});
}

void WriteSheet(const std::string& path, const Shots& shots) {
  if (shots.empty()) throw std::runtime_error("no picture has such a name");
  int cellWidth = 1, cellHeight = 1, columns = int(std::ceil(std::sqrt(double(shots.size()) * 1.6)));
  for (auto& [name, shot] : shots)
    cellWidth = std::max(cellWidth, shot->Width() + 8), cellHeight = std::max(cellHeight, shot->Height() + 8);
  int rows = (int(shots.size()) + columns - 1) / columns;
  Texture sheet(columns * cellWidth, rows * cellHeight);
  sheet.Fill(Engine::Color::FromHex(0xDDE5F2));
  for (int i = 0; i < int(shots.size()); ++i) {
    auto& shot = *shots[i].second;
    int left = i % columns * cellWidth + 4, bottom = (rows - 1 - i / columns) * cellHeight + 4;
    for (int y = 0; y < shot.Height(); ++y)
      for (int x = 0; x < shot.Width(); ++x) {
        auto color = shot.GetPixel(x, y);
        sheet.SetPixel(left + x, bottom + y, Lerp(sheet.GetPixel(left + x, bottom + y), color.WithAlpha(1), color.a));
      }
  }
  Write(path, sheet);
}

}  // namespace

int main(int count, char** arguments) try {
  std::string sheet;
  std::vector<std::string> names(arguments + 1, arguments + count);
  if (names.size() > 1 && names[0] == "--sheet") sheet = names[1], names.erase(names.begin(), names.begin() + 2);
  auto all = ReadPictureList();
  for (auto& name : std::vector(names)) {
    if (!name.ends_with(".json")) continue;
    for (auto& picture : ReadPictures(name)) names.push_back(picture.name), all.push_back(picture);
  }
  Studio studio({"content/remote", "content/local", "tools/pictures/models"}, all);
  Shots shots;
  for (auto& picture : all) {
    if (!IsWanted(picture, names)) continue;
    for (auto& shot : Take(studio, picture)) {
      if (sheet.empty()) Write("content/remote/" + shot.first + ".png", *shot.second);
      shots.push_back(std::move(shot));
    }
  }
  if (!sheet.empty())
    WriteSheet(sheet, shots);
  else
    for (auto* folder : PackedFolders) PackAtlas(folder);
  std::printf("%zu pictures\n", shots.size());
} catch (const std::exception& failure) {
  std::fprintf(stderr, "%s\n", failure.what());
  return 1;
}
