/*
 * Gives a test its own copy of the assets, whose files it can rewrite whole or by replacing text.
 */
#include "support/own_assets.h"

#include "engine/files.h"

namespace fs = std::filesystem;

OwnAssets::OwnAssets() { fs::copy("content/remote", folder, fs::copy_options::recursive); }

void OwnAssets::Change(const std::string& file, const std::string& from, const std::string& to) const {
  auto text = Engine::ReadFile(folder / file).value();
  // Only the first occurrence is replaced. If there is none, replace throws std::out_of_range
  // before anything is written.
  Write(file, text.replace(text.find(from), from.size(), to));
}

void OwnAssets::ChangeTable(const std::string& table, const std::string& from, const std::string& to) const {
  Change("DesignData/" + table + ".csv", from, to);
}

void OwnAssets::Write(const std::string& file, const std::string& text) const {
  Engine::WriteFile(folder / file, text);
}
