/*
 * Checks how long singletons live and what the errors of the settings file say. Persistent ones
 * are kept in a registry and outlast scenes until it is cleared; those of a scene end with it and
 * are created anew on demand. The settings test writes one file after another into a content
 * folder and looks for the missing or wrong entry in the message of the exception.
 */
#include "core/singletons.h"

#include <gtest/gtest.h>

#include "core/runtime_setting.h"
#include "core/settings.h"
#include "engine/application.h"
#include "engine/files.h"
#include "engine/template.h"
#include "support/test_app.h"
#include "support/test_folder.h"

using namespace Tavi;

namespace {

class Music : public PersistentSingleton<Music> {};
class Weather : public PersistentSingleton<Weather> {
 public:
  // Creates a singleton while the registry is being cleared, the case in which one pass is not
  // enough.
  void OnDestroy() override { Music::Instance(); }
};
class Stage : public SceneSingleton<Stage> {};

struct SingletonTest : testing::Test {
  void LoadScene(const char* json = "[]") {
    Engine::Scenes::Current().Load("next", Engine::Template::Parse(json), Engine::LoadSceneMode::Single);
    // The frame lets the change of scene finish before the test goes on.
    game.Frame();
  }
  // Lets a template create the component by its name.
  SingletonTest() { Engine::ComponentClasses::Register<Music>(); }
  TestApp game;
};

}  // namespace

TEST_F(SingletonTest, PersistentOnesOutliveScenesUntilTheRegistryIsCleared) {
  EXPECT_FALSE(Music::IsInstantiated());
  auto& music = Music::Instance();
  EXPECT_EQ(music.Object().Name(), "Music");
  // The scene brings a second Music. It stays a component like any other, but the first remains
  // the instance and the only one in the registry.
  LoadScene(R"([ { "name": "second", "components": [ { "is": "Music" } ] } ])");
  EXPECT_EQ(&Music::Instance(), &music);
  EXPECT_EQ(Engine::Scenes::Current().FindAll<Music>().size(), 2u);
  EXPECT_EQ(SingletonManager::ToArray().size(), 1u);
  LoadScene();
  SingletonManager::Clear();
  EXPECT_FALSE(Music::IsInstantiated());
}

TEST_F(SingletonTest, ClearingGoesOnUntilNothingCreatedMeanwhileIsLeft) {
  Weather::Instance();
  SingletonManager::Clear();
  // Clearing ends Weather, which creates Music, so Music has to be cleared as well.
  EXPECT_TRUE(SingletonManager::ToArray().empty());
  EXPECT_FALSE(Music::IsInstantiated());
}

TEST_F(SingletonTest, SceneOnesEndWithTheirScene) {
  Engine::Ref<Stage> first = Stage::Instance();
  LoadScene();
  // The reference turns empty by itself when its object is destroyed.
  EXPECT_FALSE(first);
  EXPECT_FALSE(Stage::IsInstantiated());
  EXPECT_TRUE(Stage::Instance().IsPresent());
}

TEST_F(SingletonTest, ErrorsInTheSettingsNameWhatIsMissing) {
  TestFolder folder;
  Engine::Application::Current().SetContentFolder(folder);
  // Returns the message of the error, or an empty text if the settings could be loaded.
  auto messageFor = [&](const std::string& text) -> std::string {
    Engine::WriteFile(folder / "settings.json", text);
    try {
      AppSettings::Load();
      return "";
    } catch (const std::exception& error) {
      return error.what();
    }
  };
  const std::string good = R"("version": "1.2.3", "platform": "iOS", "serviceMode": "Live", "storeUrl": "")";
  // The last brace is left out, so that further sections can be added before it.
  const std::string app = "{ \"App\": {" + good + R"(, "cipherPassPhrase": "0123456789abcdef" })";
  EXPECT_NE(messageFor(app + "}").find("Tavi.LiveSetting"), std::string::npos);
  EXPECT_EQ(messageFor(app + R"(, "Tavi.LiveSetting": { "ServiceUrl": "", "AssetDownloadUrl": "" } })"), "");
  // The last part of the version 1.2.3.
  EXPECT_EQ(RuntimeSetting::Instance().GetAppBuildNumber(), 3);
  EXPECT_EQ(RuntimeSetting::Instance().GetPlatformName(), "iOS");
  EXPECT_FALSE(Engine::Application::Current().IsDevelopmentBuild()) << "the live service has no use for reports";
  // A missing entry, one too short, one of the wrong type, a missing section and a file that is no
  // JSON; each message has to contain the text beside it.
  struct {
    std::string text, named;
  } cases[] = {
      {"{ \"App\": {" + good + " } }", "App.cipherPassPhrase"},
      {"{ \"App\": {" + good + R"(, "cipherPassPhrase": "short" } })", "App.cipherPassPhrase"},
      {"{ \"App\": {" + good + R"(, "cipherPassPhrase": 5 } })", "cipherPassPhrase"},
      {"{}", "\"App\""},
      {"{", "settings.json"},
  };
  for (auto& each : cases)
    EXPECT_NE(messageFor(each.text).find(each.named), std::string::npos) << messageFor(each.text);
}
