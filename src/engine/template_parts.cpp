/*
 * Resolves "from" before any scene object is made, so that the caller gets one plain JSON tree.
 * `Assembler` reads a file and expands its objects from the inside out: it loads the part, which
 * is expanded in the same way, recolours it and merges the object's own entries over it. The stack
 * of open files serves both to find relative names and to detect circles.
 */
#include "engine/template_parts.h"

#include <algorithm>
#include <filesystem>
#include <nlohmann/json.hpp>
#include <stdexcept>
#include <vector>

#include "engine/assets/asset_catalog.h"
#include "engine/files.h"

namespace Engine {

using nlohmann::json;

namespace {

std::string ReadPart(const std::string& name) {
  auto text = AssetCatalog::Current().ReadNow(name);
  if (!text) text = ReadFile(name);
  if (!text) throw std::runtime_error("there is no file " + name);
  return *text;
}

void Merge(json& base, const json& changes);

// Each change applies to the first entry that has the same value of `key`, and that no earlier change applied to. If
// there is none, the change becomes a new entry.
void MergeList(json& base, const json& changes, const char* key) {
  // Has no place for appended entries, so later changes can't match them. If the base has one
  // "Text" and the changes have two, the first changes it and the second is added.
  std::vector<bool> met(base.size());
  for (auto& change : changes) {
    std::size_t i = 0;
    while (i < met.size() && (met[i] || base[i].value(key, "") != change.value(key, ""))) ++i;
    if (i == met.size()) {
      base.push_back(change);
      continue;
    }
    met[i] = true;
    Merge(base[i], change);
  }
}

void Merge(json& base, const json& changes) {
  for (auto& [key, value] : changes.items())
    if (key == "components" && base.contains(key))
      MergeList(base[key], value, "is");
    else if (key == "children" && base.contains(key))
      MergeList(base[key], value, "name");
    else
      base[key] = value;
}

void Paint(json& tree, const json& colors) {
  if (tree.is_structured())
    for (auto& part : tree) Paint(part, colors);
  else if (tree.is_string())
    tree = colors.value(tree.get<std::string>(), tree.get<std::string>());
}

class Assembler {
 public:
  json Read(std::string_view text, const std::string& name) {
    // Only files still open count, so a part may be used several times side by side.
    if (std::ranges::find(open, name) != open.end()) throw std::runtime_error(name + " is made of itself");
    open.push_back(name);
    auto file = Parse(text, name);
    if (file.is_array())
      for (auto& root : file) Expand(root);
    else
      Expand(file);
    open.pop_back();
    return file;
  }

 private:
  static json Parse(std::string_view text, const std::string& name) try {
    return json::parse(text);
  } catch (const json::exception& error) {
    throw std::runtime_error(name + ": " + error.what());
  }

  void Expand(json& object) {
    // Done while this file is still the last in `open`, since the children's names are relative to
    // it.
    if (auto children = object.find("children"); children != object.end())
      for (auto& child : *children) Expand(child);
    auto from = object.find("from");
    if (from == object.end()) return;
    auto name = NameOf(from->get<std::string>() + ".json");
    // Otherwise the merge would copy "from" into the result.
    object.erase(from);
    auto base = Read(ReadPart(name), name);
    if (auto colors = object.find("colors"); colors != object.end()) {
      Paint(base, *colors);
      object.erase(colors);
    }
    Merge(base, object);
    object = std::move(base);
  }

  std::string NameOf(const std::string& part) const {
    if (part.starts_with("Assets/")) return part;
    // In "Assets/UI/Main.json", "../Chat.json" becomes "Assets/Chat.json".
    return (std::filesystem::path(open.back()).parent_path() / part).lexically_normal().generic_string();
  }

  std::vector<std::string> open;  // the files that are being read, each used by the one before
};

}  // namespace

json ParseWithParts(std::string_view text, const std::string& name) { return Assembler().Read(text, name); }

}  // namespace Engine
