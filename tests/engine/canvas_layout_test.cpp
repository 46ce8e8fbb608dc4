/*
 * Builds small trees of rects under one canvas and compares their sizes and corners with numbers
 * worked out by hand. Every test starts from the fixture's canvas, adds rects through Make, and
 * mostly runs a frame so that stacks, fitting and the scaler can act before anything is read. The
 * expected numbers rest on a screen of 1280 by 720 units with its origin at the bottom left.
 */
#include <gtest/gtest.h>

#include "engine/canvas/canvas.h"
#include "engine/canvas/layout.h"
#include "engine/canvas/stack.h"
#include "engine/canvas/text.h"
#include "engine/rect_transform.h"
#include "engine/register.h"
#include "engine/scene_object.h"
#include "engine/screen.h"
#include "support/test_app.h"

using namespace Engine;

namespace {

struct CanvasLayoutTest : testing::Test {
  CanvasLayoutTest() {
    RegisterEngine();
    canvas->Add<Canvas>();
    // The first test reads sizes and corners without running a frame after its changes, so the
    // canvas has to have been through one here.
    game.Frame();
  }
  RectTransform& Make(const std::string& name, Vector2 size, SceneObject* parent = nullptr) {
    auto& rect = SceneObject::Create(name, parent ? parent : canvas.Get()).Add<RectTransform>();
    rect.SetSizeDelta(size);
    return rect;
  }

  // Has to stay above the canvas: members are made in this order, and the canvas object needs a
  // running app.
  TestApp game;
  Ref<SceneObject> canvas = SceneObject::Create("canvas");
};

}  // namespace

TEST_F(CanvasLayoutTest, ARectHangsOnItsAnchors) {
  auto& rect = Make("panel", {-40, 100});
  rect.SetAnchors({0, 1}, {1, 1});
  rect.SetPivot({0, 1});
  rect.SetAnchoredPosition({20, -10});
  // The anchors span the width of 1280, and the size delta of -40 is added to that: 1240.
  EXPECT_EQ(rect.Size(), Vector2(1240, 100));
  auto corners = rect.WorldCorners();
  // The pivot is the top left corner, 20 from the left and 10 below the top at 720. So the top is
  // at 710 and the bottom at 610.
  EXPECT_EQ(corners[0], Vector3(20, 610));
  EXPECT_EQ(corners[1], Vector3(20, 710));
  EXPECT_EQ(corners[2], Vector3(1260, 710));
  auto& inner = SceneObject::Create("inner", &rect.Object()).Add<RectTransform>();
  EXPECT_EQ(inner.Object().Position(), Vector3(640, 660)) << "in the middle, wherever the parent has its pivot";

  // A position that is set is kept exactly, and changes the offset from the anchors.
  Vector3 written{0.1f, 1 / 3.f, 0.7f};
  rect.Object().SetLocalPosition(written);
  game.Frame();
  auto& read = rect.Object().LocalPosition();
  EXPECT_TRUE(read.x == written.x && read.y == written.y && read.z == written.z);
  // Local positions count from the middle of the canvas, and the anchor at its top left is (-640,
  // 360) from there: 0.1 + 640 and 1/3 - 360.
  EXPECT_EQ(rect.AnchoredPosition(), Vector2(640.1f, 1 / 3.f - 360));
}

TEST_F(CanvasLayoutTest, TheScalerActsBeforeTheNextLayout) {
  auto& scaler = canvas->Add<CanvasScaler>();
  auto& cover = Make("cover", {0, 0});
  cover.SetAnchors({0, 0}, {1, 1});
  Screen::Current().SetResolution(2560, 720);
  // The width is twice the usual 1280 and the height is unchanged, so the scale runs from 2 to 1.
  // Halfway it is the geometric mean, the root of 2, not 1.5.
  for (auto [match, scale] : {std::pair(0.f, 2.f), {1.f, 1.f}, {0.5f, std::sqrt(2.f)}}) {
    scaler.matchWidthOrHeight = match;
    game.Frame();
    EXPECT_NEAR(canvas->Get<Canvas>()->ScaleFactor(), scale, 1e-5);
    EXPECT_NEAR(cover.Size().x, 2560 / scale, 0.01);
    // The rect's own size shrinks as the scale grows, but on the screen it still covers
    // everything.
    EXPECT_EQ(cover.WorldRect().Max(), Vector2(2560, 720));
  }
}

TEST_F(CanvasLayoutTest, AStackFollowsItsChildrenWithinTheFrame) {
  auto& panel = Make("panel", {10, 10});
  auto& stack = panel.Object().Add<VerticalLayout>();
  stack.spacing = 5;
  stack.paddingMin = stack.paddingMax = {20, 20};
  // This component comes after the stack, but must still give the children their width.
  panel.Object().Add<FitToContent>().horizontal = true;
  auto &a = Make("a", {100, 30}, &panel.Object()), &b = Make("b", {200, 50}, &panel.Object());
  game.Frame();
  // Width is the wider child plus padding, 200 + 40. Height is 30 + 50, one gap of 5 and padding
  // of 40.
  EXPECT_EQ(panel.Size(), Vector2(240, 125));
  EXPECT_EQ(a.Size(), Vector2(200, 30));
  // From the top, b lies below the padding of 20, a's 30 and the gap of 5, which makes 55.
  EXPECT_EQ(b.WorldRect().Max(), panel.WorldRect().Max() - Vector2(20, 55));

  a.Object().SetActive(false);
  game.Frame();
  // A hidden child takes its gap with it: 50 + 40.
  EXPECT_EQ(panel.Size(), Vector2(240, 90));
  a.Object().SetActive(true);
  b.Object().Destroy();
  game.Frame();
  EXPECT_EQ(panel.Size().y, 70);
}

TEST_F(CanvasLayoutTest, LongerTextMakesItsRowAndAllAboveHigher) {
  auto &list = Make("list", {200, 10}), &row = Make("row", {200, 10}, &list.Object());
  for (auto* rect : {&list, &row}) {
    rect->Object().Add<VerticalLayout>();
    rect->Object().Add<FitToContent>();
  }
  auto& text = SceneObject::Create("text", &row.Object()).Add<Text>();
  text.OnMadeForField();
  text.SetText("short");
  game.Frame();
  float line = list.Size().y;
  EXPECT_GT(line, 0);
  text.SetText("one two three four five six seven eight nine");
  game.Frame();
  // The words need at least three lines at a width of 200, and the new height has to pass through
  // the row up to the list within one frame.
  EXPECT_GE(list.Size().y, 3 * line);
  EXPECT_EQ(row.Size(), list.Size());
}

TEST_F(CanvasLayoutTest, ChangesByAListenerAreLaidOutToo) {
  struct Filler : Component, LayoutListener {
    void OnAfterLayout() override {
      // Without this condition, another child would be added each time the listener is called.
      if (Object().Children().size() == 1) SceneObject::Create("late", &Object()).Add<RectTransform>();
    }
  };
  auto& panel = Make("panel", {100, 400});
  panel.Object().Add<VerticalLayout>();
  panel.Object().Add<Filler>();
  Make("first", {100, 30}, &panel.Object());
  game.Frame();
  auto* late = panel.Object().Find("late");
  ASSERT_TRUE(late);
  // The late child sits right under the first one, which is 30 high, so it was placed in the same
  // frame that created it.
  EXPECT_EQ(late->Rect()->WorldRect().Max().y, panel.WorldRect().Max().y - 30);
}

TEST_F(CanvasLayoutTest, ChangesWhileHiddenAreLaidOutWhenShown) {
  auto& panel = Make("panel", {100, 10});
  panel.Object().Add<VerticalLayout>();
  panel.Object().Add<FitToContent>();
  auto& row = Make("row", {100, 30}, &panel.Object());
  game.Frame();
  canvas->SetActive(false);
  // Nothing is laid out for the hidden canvas, so this change has to be remembered until it is
  // shown.
  row.SetSizeDelta({100, 70});
  game.Frame();
  canvas->SetActive(true);
  game.Frame();
  EXPECT_EQ(panel.Size().y, 70);
}
