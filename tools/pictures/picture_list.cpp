/*
 * Gathers the pictures to be taken. Those described in JSON files come first, and then the rows of
 * the item and building tables add a default picture each, unless one of that name is already in
 * the list. So a description in JSON replaces the default one, and rows that share an icon get a
 * single picture. Files and tables that can't be read end the whole run with an exception.
 */
#include "tools/pictures/picture_list.h"

#include <algorithm>
#include <filesystem>
#include <nlohmann/json.hpp>
#include <stdexcept>

#include "core/csv_parser.h"
#include "engine/files.h"
#include "engine/json_fields.h"

namespace {

struct PictureFile : Engine::Record {
  FIELDS(Engine::Record, pictures)
  std::vector<Picture> pictures;
};

Tavi::CsvParser ReadTable(const std::string& name) {
  auto text = Engine::ReadFile("content/remote/DesignData/" + name + ".csv");
  if (!text) throw std::runtime_error("there is no table " + name);
  while (text->ends_with('\n')) text->pop_back();
  Tavi::CsvParser table;
  table.Parse(*text);
  return table;
}

// Clothes are seen from the front, most other things from a corner.
Picture PictureOf(const std::string& name, const std::string& model) {
  Picture picture;
  picture.name = name;
  picture.models.emplace_back().of = model;
  if (model.starts_with("Player/")) picture.yaw = 18, picture.pitch = 6;
  // Comes after the line for "Player/", so that its angles win for shoes, which may match both.
  if (model.find("_shoes_") != model.npos) picture.yaw = 42, picture.pitch = 32;  // from higher up, to show the laces
  return picture;
}

}  // namespace

std::vector<Picture> ReadPictures(const std::filesystem::path& file) {
  PictureFile read;
  Engine::ReadJson(nlohmann::json::parse(Engine::ReadFile(file).value()), Engine::FieldsOf(read));
  return read.pictures;
}

std::vector<Picture> ReadPictureList() {
  std::vector<Picture> all;
  for (auto& file : std::filesystem::directory_iterator("tools/pictures")) {
    if (file.path().extension() != ".json") continue;
    auto pictures = ReadPictures(file);
    all.insert(all.end(), pictures.begin(), pictures.end());
  }
  auto add = [&](const std::string& name, const std::string& model) {
    if (std::ranges::none_of(all, [&](auto& picture) { return picture.name == name; }))
      all.push_back(PictureOf(name, model));
  };
  auto items = ReadTable("item_data");
  for (int row = 1; row < items.RowCount(); ++row) {
    auto icon = items.GetString(row, "item_icon"), model = items.GetString(row, "item_resource");
    // An item without a model uses the last part of its icon's path: "Icons/apple" gives "apple".
    // Without a slash, `rfind` returns `npos`, adding 1 makes that 0, and the whole name is used.
    add(icon, model.empty() ? icon.substr(icon.rfind('/') + 1) : model);
  }
  auto buildings = ReadTable("building_data");
  for (int row = 1; row < buildings.RowCount(); ++row) {
    auto id = buildings.GetString(row, "building_id");
    add(buildings.GetString(row, "building_icon"), "Building/" + id + "/" + id);
  }
  return all;
}
