// A file with a typing error would close a whole place, so none may be published.
#include <gtest/gtest.h>

#include <filesystem>
#include <nlohmann/json.hpp>

#include "engine/animation/animation_clip.h"
#include "engine/animation/animator_controller.h"
#include "engine/files.h"
#include "engine/log.h"
#include "engine/register.h"
#include "engine/scene_object.h"
#include "engine/template.h"
#include "game/register.h"
#include "support/content.h"
#include "ui/register.h"

using namespace Engine;
using nlohmann::json;

TEST(Content, CanBeBuilt) {
  ContentApp content;
  RegisterEngine();
  Tavi::RegisterFramework();
  Game::RegisterGame();
  auto& hidden = SceneObject::Create("hidden");
  hidden.SetActive(false);  // so that nothing starts to work
  std::filesystem::path name;
  std::string unknown;
  auto before = Log::SetHandler([&](auto, auto& line) {
    if (line.find(" has no field ") != line.npos) unknown += name.string() + ": " + line + "\n";
  });
  Log::SetEnabled(true);
  int count = 0;
  for (auto [folder, key] : {std::pair("content/local", "Assets/Local"), {"content/remote", "Assets/Remote"}})
    for (auto& file : std::filesystem::recursive_directory_iterator(folder)) {
      name = key / file.path().lexically_relative(folder);
      auto kind = name.extension();
      if (kind != ".json" && kind != ".fbx" && kind != ".clip") continue;
      bool isMotion = kind == ".clip" || name.string().find("/Animation/") != std::string::npos;
      try {
        auto text = ReadFile(file.path()).value();
        if (isMotion && kind == ".json") {
          AnimatorController::Parse(text, name.string());
        } else if (isMotion) {
          AnimationClip::Parse(text, name.string());
        } else {
          auto roots = json::parse(text);
          if (!roots.is_array()) roots = json::array({roots});
          Template::Parse(json{{"children", roots}}.dump(), name.string())->Instantiate(&hidden).DestroyNow();
        }
        ++count;
      } catch (const std::exception& error) {
        ADD_FAILURE() << name << " can't be built: " << error.what();
      }
    }
  Log::SetHandler(before);
  EXPECT_EQ(unknown, "");
  EXPECT_GT(count, 250);
}
