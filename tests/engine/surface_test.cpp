// A canvas that is shown on an object in the world.
#include <gtest/gtest.h>

#include "engine/camera.h"
#include "engine/canvas/canvas.h"
#include "engine/canvas/image.h"
#include "engine/rect_transform.h"
#include "engine/register.h"
#include "engine/render/frame.h"
#include "engine/render/renderer.h"
#include "engine/render/texture.h"
#include "engine/render/window.h"
#include "engine/scene_object.h"
#include "engine/template.h"
#include "engine/world/mesh_renderer.h"
#include "engine/world/scene_view.h"
#include "engine/world/sprite_renderer.h"
#include "support/test_app.h"

using namespace Engine;

namespace {

const Color Red{1, 0, 0}, Blue{0, 0, 1};

// A board five metres in front of the camera. The left half of its canvas is red, the right half blue.
struct SurfaceTest : testing::Test {
  // The plane lies flat by default, so the turn of -90 degrees about x stands it up to face the
  // camera. Its 4 by 2 metres have the same proportions as the canvas of 200 by 100 pixels. The
  // frame at the end lets the new objects run once before a test looks at them.
  SurfaceTest() {
    RegisterEngine();
    camera->SetTag("MainCamera");
    camera->Add<Camera>();
    board = Template::Parse(R"({
      "name": "board", "position": [0, 0, 5],
      "children": [
        {"name": "screen", "rotation": [-90, 0, 0], "components": [
          {"is": "MeshRenderer", "shape": "plane", "size": [4, 1, 2], "lit": false}]},
        {"name": "canvas", "components": [
          {"is": "RectTransform", "sizeDelta": [200, 100]}, {"is": "Canvas", "mode": 2, "surface": "screen"}],
         "children": [
          {"name": "left", "components": [
            {"is": "RectTransform", "anchorMin": [0, 0], "anchorMax": [0.5, 1], "sizeDelta": [0, 0]},
            {"is": "Image", "color": "#FF0000"}]},
          {"name": "right", "components": [
            {"is": "RectTransform", "anchorMin": [0.5, 0], "anchorMax": [1, 1], "sizeDelta": [0, 0]},
            {"is": "Image", "color": "#0000FF"}]}]}]})")
                ->Instantiate();
    game.Frame();
  }

  // Builds the frame from the scene as it is now, without a renderer, so a test can look at it or
  // change it before drawing.
  Frame Fill() {
    Frame frame;
    FillFrame(frame);
    return frame;
  }
  // Fills a new frame on each call, so the number takes in changes made since the last one. With
  // no surface in the frame, at(0) throws and the test fails.
  unsigned Version() { return Fill().surfaces.at(0).version; }

  TestApp game;
  Ref<SceneObject> camera = SceneObject::Create("camera"), board;
};

}  // namespace

TEST_F(SurfaceTest, ShowsACanvasWhereverItHangs) {
  Window window({.width = 128, .height = 72, .offscreen = true});
  Renderer renderer(window);
  // Reads the picture that was drawn last. Row 36 is the middle of 72 rows; columns 54 and 74 lie
  // ten pixels to either side of the middle column 64, one on each half of the board.
  auto at = [&](int x) { return renderer.ReadBack()->GetPixel(x, 36); };
  renderer.Draw(Fill(), 128, 72);
  EXPECT_EQ(at(54), Red);
  EXPECT_EQ(at(74), Blue);
  // Half a turn about the viewing axis keeps the board facing the camera but swaps its halves, so
  // blue comes to the left.
  board->SetRotation(Quaternion::FromEuler(0, 0, 180));
  game.Frame();
  renderer.Draw(Fill(), 128, 72);
  EXPECT_EQ(at(54), Blue);

  // A new renderer has to paint the canvas again.
  Renderer fresh(window);
  fresh.Draw(Fill(), 128, 72);
  // Red, because the board is still upside down.
  EXPECT_EQ(fresh.ReadBack()->GetPixel(74, 36), Red);
}

TEST_F(SurfaceTest, ShowsWhatLiesBehindATransparentCanvas) {
  // The material has to be transparent too, or the empty half of the canvas would hide the sky
  // instead of showing it.
  board->Find("screen")->Get<MeshRenderer>()->WritableMaterial().SetTransparent(true);
  board->Find("left")->SetActive(false);
  board->Find("right")->Get<Image>()->SetColor(Blue.WithAlpha(0.5f));
  camera->Get<Camera>()->skyColor = Red;
  game.Frame();
  Window window({.width = 128, .height = 72, .offscreen = true});
  Renderer renderer(window);
  auto frame = Fill();
  // Changed in the filled frame, so that one flat red stands behind the whole board.
  // Half-transparent blue over it then gives 0.5 red and 0.5 blue, and the inactive left half
  // gives pure red.
  frame.cameras[0].background = Background::Plain;
  renderer.Draw(frame, 128, 72);
  auto picture = renderer.ReadBack();
  EXPECT_EQ(picture->GetPixel(54, 36), Red);
  EXPECT_NEAR(picture->GetPixel(74, 36).r, 0.5f, 0.02f);
  EXPECT_NEAR(picture->GetPixel(74, 36).b, 0.5f, 0.02f);
}

TEST_F(SurfaceTest, ASpriteIsSeenFromBothSides) {
  // Point filtering keeps the two pixels apart, so each half of the sprite has one solid colour.
  auto texture = std::make_shared<Texture>(2, 1, PixelFormat::RGB, TextureFilter::Point);
  texture->SetPixel(0, 0, Red);
  texture->SetPixel(1, 0, Blue);
  auto sprite = std::make_shared<Sprite>();
  sprite->texture = texture;
  // The board hangs where the sprite will be and would get in its way.
  board->Destroy();
  auto& object = SceneObject::Create("sprite");
  object.SetPosition({0, 0, 5});
  auto& renderer = object.Add<SpriteRenderer>();
  renderer.size = {4, 2};
  renderer.SetSprite(sprite);
  game.Frame();
  Window window({.width = 128, .height = 72, .offscreen = true});
  Renderer screen(window);
  // Unlike the reader in the first test, this one runs a frame and draws before it reads, so each
  // check sees the changes made just above it.
  auto at = [&](int x) {
    game.Frame();
    screen.Draw(Fill(), 128, 72);
    return screen.ReadBack()->GetPixel(x, 36);
  };
  EXPECT_EQ(at(54), Red);
  EXPECT_EQ(at(74), Blue);
  // From behind, the sprite is mirrored and blue comes to the left. If its back were left out, the
  // background would show here.
  object.SetRotation(Quaternion::FromEuler(0, 180, 0));
  EXPECT_EQ(at(54), Blue);
  renderer.color = {1, 1, 1, 0};
  // With an alpha of 0 the sprite is gone. What shows instead depends on the background, so the
  // test only asks that it isn't blue.
  EXPECT_FALSE(at(54) == Blue);
}

TEST_F(SurfaceTest, IsOnlyPaintedAgainForVisibleChanges) {
  auto* left = board->Find("left")->Get<Image>();
  auto first = Version();
  // Moving the board changes where the canvas is shown, not what is painted on it, so the version
  // has to stay.
  board->SetPosition({1, 0, 6});
  game.Frame();
  EXPECT_EQ(Version(), first);
  left->SetColor(Blue);
  // No game frame runs in between: filling the frame is enough to take in the new colour.
  EXPECT_EQ(Version(), first + 1);
  // From a hundred metres away even a changed colour doesn't raise the version, as painting it
  // would be wasted.
  board->SetPosition({0, 0, 100});
  left->SetColor(Red);
  game.Frame();
  EXPECT_EQ(Version(), first + 1);
}

TEST_F(SurfaceTest, LiesNeitherOnTheScreenNorUnderPointers) {
  // The right half is anchored from 0.5 to 1 of a width of 200, so it starts at 100 and is 100
  // wide. The board's place in the world has no part in it.
  EXPECT_EQ(board->Find("right")->Rect()->WorldRect(), Rect({100, 0}, {100, 100})) << "in pixels of its own";
  // This point would hit the left image if the canvas lay on the screen.
  EXPECT_TRUE(Canvas::GraphicsAt({50, 50}).empty());
  EXPECT_TRUE(Fill().canvas.Vertices().empty());
}
