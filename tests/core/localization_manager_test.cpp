/*
 * Runs the localization manager on a temporary content folder with a small font table, and on a
 * strategy that always answers in Korean. Start loads the asset catalog, then the texts, and runs
 * frames until both are ready; the tests call it again after they have changed files or want
 * another strategy. What is checked is the lookup of texts, paths and fonts, and the labels that
 * take theirs from it.
 */
#include "core/localization_manager.h"

#include <gtest/gtest.h>

#include "core/localized_labels.h"
#include "engine/application.h"
#include "engine/canvas/input_field.h"
#include "engine/canvas/text.h"
#include "engine/files.h"
#include "engine/register.h"
#include "engine/template.h"
#include "support/test_app.h"
#include "support/test_folder.h"
#include "ui/register.h"

using namespace Tavi;

namespace {

struct Korean : LocalizationStrategyDefault {
  LanguageIsoCode selectedLanguageCode() override { return LanguageIsoCode::KO; }
  // Gives the same two texts for whatever language is asked, one of them empty.
  Engine::Observable<std::shared_ptr<const StringTable>> LoadString(LanguageIsoCode, bool) override {
    return Engine::Observable<std::shared_ptr<const StringTable>>::Return(
        std::make_shared<StringTable>(StringTable{{"hello", "{0}, 안녕"}, {"blank", ""}}));
  }
  LanguageIsoCode Select(LanguageIsoCode newCode) override {
    // Counts the calls, so that a test can tell whether a refresh asked the strategy at all.
    ++selections;
    return newCode;
  }
  int selections = 0;
};

struct LocalizationTest : testing::Test {
  LocalizationTest() {
    WriteFonts("Font", "Plain");
    Engine::Application::Current().SetContentFolder(folder);
  }

  void WriteFonts(const std::string& place, const std::string& font) {
    std::filesystem::create_directories(folder / place);
    Engine::WriteFile(folder / place / "Font.asset", R"({ "fonts": [ { "Key": "text", "Font": ")" + font + "\" } ] }");
  }
  // Waits for at most 100 frames, so that a chain that never completes fails the test instead of
  // hanging it.
  void Start(std::shared_ptr<ILocalizationStrategy> strategy) {
    bool done = false;
    AssetCatalogManager::Instance().Init().Then([=] { return Texts().Init(strategy); }).Subscribe([&] { done = true; });
    for (int i = 0; i < 100 && !done; ++i) game.Frame();
    ASSERT_TRUE(done);
  }
  static LocalizationManager& Texts() { return LocalizationManager::Instance(); }

  // The folder is declared before the app, so it is destroyed after it.
  TestFolder folder;
  TestApp game;
};

}  // namespace

TEST_F(LocalizationTest, MissingTextsShowTheirKey) {
  // Without a strategy there are no texts, and a key stands for itself.
  Start(nullptr);
  EXPECT_EQ(Texts().GetString("hello"), "hello");
  Start(std::make_shared<Korean>());
  EXPECT_EQ(Texts().GetStringFormat("hello", "Kim"), "Kim, 안녕");
  // An empty text counts as missing, too; only an empty key gives a fixed word.
  EXPECT_EQ(Texts().GetString("blank"), "blank");
  EXPECT_EQ(Texts().GetString("none"), "none");
  EXPECT_EQ(Texts().GetString(""), "Empty");
}

TEST_F(LocalizationTest, AssetsMayHaveAVariantForTheLanguage) {
  auto korean = std::make_shared<Korean>();
  Start(korean);
  EXPECT_EQ(Texts().ToLocalizedPath("a/b/c.png"), "a/b/ko/c.png");
  // A path without a folder still gets the language in front, with a leading slash.
  EXPECT_EQ(Texts().ToLocalizedPath("c.png"), "/ko/c.png");
  EXPECT_EQ(Texts().GetFont("text")->Font, "Plain");
  // The plain table remains, so this shows that the variant in the language's folder wins over it.
  WriteFonts("Font/ko", "Hangul");
  Start(korean);
  EXPECT_EQ(Texts().GetFont("text")->Font, "Hangul");

  // Korean is already in use, so the strategy is not asked. English is a change: it is passed to
  // Select, and the paths follow the code that Select returns.
  Texts().Refresh(LanguageIsoCode::KO).Subscribe();
  EXPECT_EQ(korean->selections, 0);
  Texts().Refresh(LanguageIsoCode::EN).Subscribe();
  EXPECT_EQ(korean->selections, 1);
  EXPECT_EQ(Texts().ToLocalizedPath("a/c.png"), "a/en/c.png");
}

TEST_F(LocalizationTest, LabelsTakeTheirTextOnceAndTheirFontByKey) {
  Start(std::make_shared<Korean>());
  // The templates below name their components as text, which needs the classes to be registered
  // first.
  Engine::RegisterEngine();
  RegisterFramework();
  auto& label = Engine::Template::Parse(R"({ "name": "label", "components": [ { "is": "Text" },
    { "is": "LocalizedTextUI", "fontKey": { "Name": "text" } },
    { "is": "LocalizedTextUIStatic", "stringKey": "hello" } ] })")
                    ->Instantiate();
  auto& field = Engine::Template::Parse(R"({ "name": "field", "components": [ { "is": "InputField" },
    { "is": "LocalizedInputFieldUI", "fontKey": { "Name": "text" } } ] })")
                    ->Instantiate();
  game.Frame();
  auto& text = *label.Get<Engine::Text>();
  EXPECT_EQ(text.GetText(), "{0}, 안녕");
  EXPECT_EQ(text.Font(), "Plain");
  auto labels = field.GetAllInTree<Engine::Text>();
  // An input field has two texts in its tree, and both must get the font.
  EXPECT_EQ(labels.size(), 2u);
  for (auto* part : labels) EXPECT_EQ(part->Font(), "Plain");
  // A second setup must not overwrite what the game has written into the label since.
  text.SetText("changed");
  label.Get<LocalizedTextUIStatic>()->SetupText();
  EXPECT_EQ(text.GetText(), "changed");
}
