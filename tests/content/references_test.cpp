#include <gtest/gtest.h>

#include <filesystem>
#include <nlohmann/json.hpp>
#include <set>

#include "engine/assets/asset_catalog.h"
#include "engine/files.h"
#include "support/content.h"

TEST(Content, HasEachFileThatAnotherOneNames) {
  ContentApp content;
  const std::set<std::string> notJson{".csv", ".png", ".wav"};
  int count = 0;
  for (auto& file : std::filesystem::recursive_directory_iterator("content")) {
    if (!file.is_regular_file() || notJson.contains(file.path().extension().string())) continue;
    auto values = nlohmann::json::parse(Engine::ReadFile(file.path()).value()).flatten();
    for (auto& [path, value] : values.items()) {
      auto key = value.is_string() ? value.get<std::string>() : "";
      if (!key.starts_with("Assets/")) continue;
      if (path.ends_with("/from")) key += ".json";  // parts are named without their extension
      EXPECT_TRUE(Engine::AssetCatalog::Current().Exists(key)) << file.path() << " names " << key;
      ++count;
    }
  }
  EXPECT_GT(count, 500);
}
