/*
 * Builds scene objects from JSON templates that start from other templates. Each test writes small
 * files into a folder of its own, instantiates one of them and looks at the objects or at the
 * error. The file named by "from" is the base, and what stands beside it is laid over that base,
 * through several levels if need be.
 */
#include <gtest/gtest.h>

#include "engine/canvas/text.h"
#include "engine/files.h"
#include "engine/rect_transform.h"
#include "engine/register.h"
#include "engine/scene_object.h"
#include "engine/template.h"
#include "support/player.h"
#include "support/test_folder.h"

namespace {

class TemplateParts : public testing::Test {
 protected:
  TemplateParts() {
    Engine::RegisterEngine();
    // The members declared below are already built when this body runs. The first test writes into
    // this folder, so it has to be there before.
    std::filesystem::create_directories(folder / "Parts");
  }
  void Write(const std::string& name, const std::string& text) { Engine::WriteFile(folder / (name + ".json"), text); }
  // Errors from reading or instantiating pass through to the caller, which the last test relies
  // on.
  Engine::SceneObject& Make(const std::string& name) {
    return Engine::Template::Read(folder / (name + ".json"))->Instantiate();
  }

  Player player;
  TestFolder folder;
};

}  // namespace

TEST_F(TemplateParts, AFileSaysWhatDiffersFromAnother) {
  Write("Parts/Label", R"({"name": "label", "components": [{"is": "RectTransform"}, {"is": "Text", "size": 30}]})");
  // "Label" is found beside Box in the folder Parts, not beside Screen, which asks for Box.
  Write("Parts/Box", R"({"name": "box", "tag": "old", "components": [{"is": "RectTransform", "sizeDelta": [7, 8]}],
    "children": [{"from": "Label", "name": "one"}, {"name": "dot"}, {"name": "dot"}]})");
  // Children are matched by name, and those with the same name in turn: the second "dot" here
  // changes the second one of Box. "more" has no match and is added, which makes 3 + 1 = 4. "one"
  // comes last here but keeps its first place.
  Write("Screen", R"({"from": "Parts/Box", "tag": "new", "components": [{"is": "RectTransform", "pivot": [0, 0]}],
    "children": [{"name": "dot"}, {"name": "dot", "tag": "second"}, {"name": "more"},
                 {"name": "one", "components": [{"is": "Text", "text": "words"}]}]})");
  auto& screen = Make("Screen");
  EXPECT_EQ(screen.Name(), "box");
  EXPECT_EQ(screen.Tag(), "new");
  // Screen only sets the pivot of the RectTransform, so the size given by Box stays.
  EXPECT_EQ(screen.Rect()->SizeDelta(), Engine::Vector2(7, 8));
  ASSERT_EQ(screen.Children().size(), 4u);
  auto& label = *screen.Children()[0]->Get<Engine::Text>();
  EXPECT_EQ(label.GetText(), "words");
  EXPECT_EQ(label.Size(), 30);
  EXPECT_EQ(screen.Children()[1]->Tag(), "");
  EXPECT_EQ(screen.Children()[2]->Tag(), "second");
}

TEST_F(TemplateParts, APartsColorsAreReplacedBeforeItIsChanged) {
  Write("Label", R"({"name": "red", "components": [{"is": "RectTransform"}, {"is": "Text", "text": "blue"}],
    "children": [{"name": "blue"}, {"name": "grey"}]})");
  // Both replacements have to happen in one go. One after the other, red would become blue and
  // then red again. The tag belongs to Screen itself, not to the part, so it stays "blue".
  Write("Screen", R"({"from": "Label", "colors": {"red": "blue", "blue": "red"}, "tag": "blue"})");
  auto& screen = Make("Screen");
  EXPECT_EQ(screen.Name(), "blue");
  EXPECT_EQ(screen.Get<Engine::Text>()->GetText(), "red");
  EXPECT_EQ(screen.Children()[0]->Name(), "red");
  EXPECT_EQ(screen.Children()[1]->Name(), "grey");
  EXPECT_EQ(screen.Tag(), "blue");
}

TEST_F(TemplateParts, MissingAndEndlessFilesAreNamed) {
  Write("Lost", R"([{"from": "Nowhere"}])");
  // A file that contains itself would be read without end if nobody kept track of the files being
  // read.
  Write("Circle", R"({"children": [{"from": "Circle"}]})");
  for (auto& [file, named] : {std::pair{"Lost", "Nowhere.json"}, {"Circle", "Circle.json is made of itself"}}) try {
      Make(file);
      FAIL() << file;
    } catch (const std::exception& error) {
      EXPECT_NE(std::string(error.what()).find(named), std::string::npos) << error.what();
    }
}
