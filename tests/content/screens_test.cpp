#include <gtest/gtest.h>

#include <filesystem>
#include <nlohmann/json.hpp>
#include <set>

#include "engine/canvas/text.h"
#include "engine/files.h"
#include "engine/rect_transform.h"
#include "engine/register.h"
#include "engine/scene_object.h"
#include "engine/template.h"
#include "engine/template_parts.h"
#include "game/register.h"
#include "support/content.h"
#include "ui/register.h"

using namespace Engine;
using nlohmann::json;

namespace {

// Removes all components but those that lay out a screen and show it.
void KeepLooks(json& object) {
  static const std::set<std::string> looks{
      "RectTransform",  "Canvas",     "CanvasScaler",  "Text",          "Image",           "Button",
      "ButtonCustom",   "RectMask",   "ToggleCustom",  "InputField",    "FitToContent",    "LocalizedTextUIStatic",
      "VerticalLayout", "GridLayout", "LayoutElement", "PanelSafeArea", "HorizontalLayout"};
  if (object.contains("components"))
    std::erase_if(object["components"].get_ref<json::array_t&>(),
                  [](auto& component) { return !looks.contains(component["is"]); });
  if (!object.contains("children")) return;
  for (auto& child : object["children"]) KeepLooks(child);
}

struct Screens : testing::TestWithParam<const char*> {
  Screens() {
    RegisterEngine();
    Tavi::RegisterFramework();
    Game::RegisterGame();
  }
  // All texts that don't fit into their box, with the screen's name.
  std::string TooLong(const std::filesystem::path& file) {
    auto tree = ParseWithParts(ReadFile(file).value(), file.generic_string());
    KeepLooks(tree);
    auto& screen = Template::Parse(tree.dump(), file.generic_string())->Instantiate();
    content.player.Frames(3);
    std::string found;
    for (auto* text : screen.GetAllInTree<Text>()) {
      if (text->GetText().empty() || !text->Object().IsActive()) continue;
      auto box = text->Object().Rect()->Size(), taken = text->Layout().Rendered().size;
      if (taken.x > box.x + 1 || taken.y > box.y * 1.1f + 1)
        found += file.stem().string() + ": " + text->GetText() + "\n";
    }
    screen.DestroyNow();
    return found;
  }
  ContentApp content{GetParam()};
};

}  // namespace

TEST_P(Screens, HaveRoomForTheirTexts) {
  std::string found;
  for (auto& file : std::filesystem::directory_iterator("content/local/UI"))
    if (file.path().stem().string().starts_with("UI")) found += TooLong(file.path());
  EXPECT_EQ(found, "");
}

INSTANTIATE_TEST_SUITE_P(Languages, Screens, testing::Values("en", "ko"));
