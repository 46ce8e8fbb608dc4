/*
 * Creates two images whose sprite is loaded from a PNG file, and gives one of them another sprite
 * before the load can finish. The load must reach the first image and leave the second alone.
 */
#include "engine/canvas/image.h"

#include <gtest/gtest.h>

#include "engine/application.h"
#include "engine/assets/asset_catalog.h"
#include "engine/files.h"
#include "engine/register.h"
#include "engine/render/texture.h"
#include "engine/scene_object.h"
#include "engine/template.h"
#include "support/test_app.h"
#include "support/test_folder.h"

using namespace Engine;

TEST(Image, ASpriteThatIsStillLoadingDoesNotReplaceALaterOne) {
  TestFolder folder;
  // The unusual size of 2 by 3 makes the loaded sprite recognisable below.
  auto png = Texture(2, 3).EncodePng();
  WriteFile(folder / "a.png", {reinterpret_cast<const char*>(png.data()), png.size()});
  TestApp game;
  RegisterEngine();
  Application::Current().SetContentFolder(folder);
  AssetCatalog::Current().Initialize();
  game.Frame();
  auto content = Template::Parse(R"({ "components": [
    { "is": "RectTransform" }, { "is": "Image", "sprite": "Assets/Local/a.png" } ] })");
  // Both loads have been asked for here, but neither can complete before a frame runs.
  auto &loaded = *content->Instantiate().Get<Image>(), &replaced = *content->Instantiate().Get<Image>();
  auto other = std::make_shared<const Sprite>();
  replaced.SetSprite(other);
  EXPECT_EQ(loaded.GetSprite(), nullptr) << "an asset never arrives inside the call";
  game.Frames(3);
  ASSERT_TRUE(loaded.GetSprite());
  EXPECT_EQ(loaded.GetSprite()->size, Vector2(2, 3));
  // The finished load must notice that its image has moved on to another sprite.
  EXPECT_EQ(replaced.GetSprite(), other);
}
