/*
 * Checks a scrolling list that reuses its rows: which rows exist, how fingers move it, and what
 * refreshing, removing, selecting and pulling do. The fixture builds a canvas with a list 500 high
 * and rows of 50, fed by an adapter whose ids the test sets. A test usually changes those ids,
 * refreshes the view and runs frames before it reads the outcome from the view's proxies and the
 * content's position. The number of rows built is a global, which the fixture resets for each
 * test.
 */
#include <gtest/gtest.h>

#include "engine/canvas/canvas.h"
#include "engine/canvas/text.h"
#include "engine/input/played_events.h"
#include "engine/register.h"
#include "engine/template.h"
#include "support/player.h"
#include "ui/list/list_builder.h"
#include "ui/list/pull_to_refresh.h"
#include "ui/list/recycled_scroll_view.h"
#include "ui/list/scroll_rect_custom.h"
#include "ui/register.h"

using namespace Tavi;
using Engine::Vector2;

namespace {

struct Fruit : RecycledScrollViewElement {
  explicit Fruit(int id) : id(id) {}
  // The id is widened to 64 bits because the tests look elements up by std::int64_t, too.
  ElementId GetIdentifier() const override { return std::int64_t(id); }
  int id;
};

// Answers a request at once, from ids that the test can change between refreshes.
class Fruits : public SimpleRecycledScrollViewAdapter<Fruit> {
 public:
  std::vector<int> ids;
  bool fails = false;

 private:
  void Request(bool refresh, Done onDone) override {
    // Thrown before onDone is called, so the view gets neither elements nor an end of its request.
    if (fails) throw std::runtime_error("no fruits");
    std::vector<std::shared_ptr<Fruit>> made;
    // A request that isn't a refresh gets no elements; otherwise a view that asks for more would
    // receive the same ids again.
    if (refresh)
      for (int id : ids) made.push_back(std::make_shared<Fruit>(id));
    onDone(made, true);
  }
};

int built = 0;

// Keeps what the list last told it, so that a test can compare the row with its element. The cast
// in Set relies on an adapter that makes nothing but Fruit.
class FruitRow : public RecycledScrollViewElementUI {
 public:
  FIELDS(RecycledScrollViewElementUI)
  int shown = -1;
  bool selected = false;

 private:
  // Counts rows that are created, not rows that are filled again with another element.
  void OnCreate() override { ++built; }
  void Set(const ElementPtr& element) override { shown = static_cast<Fruit&>(*element).id; }
  void Reload(const ElementPtr& element, const ElementPtr&) override { Set(element); }
  void OnSelected(bool value) override { selected = value; }
};

// The classes of a screen without a layout file. Even the texts in its rows are created by the code.
class FruitSign : public RecycledScrollViewElementUI {
 public:
  FIELDS(RecycledScrollViewElementUI, textFruit)
  Engine::Child<Engine::Text> textFruit;

 private:
  void Set(const ElementPtr& element) override {
    textFruit->SetText("fruit " + std::to_string(static_cast<Fruit&>(*element).id));
  }
};

// Brings its own two elements and names the class of its rows, as no call to BuildList tells the
// list which one to use.
class FruitStall : public Fruits {
 public:
  FIELDS(Fruits)
  FruitStall() { ids = {4, 7}; }

 private:
  const Engine::ComponentClass* RowClass() const override { return &Engine::ClassOf<FruitSign>(); }
};

struct FruitScreen : Engine::Component {
  FIELDS(Component, scrollViewFruits)
  Engine::Child<FruitStall> scrollViewFruits;
};

struct ListTest : testing::Test {
  ListTest() {
    Engine::RegisterEngine();
    RegisterFramework();
    built = 0;
    auto& canvas = Engine::SceneObject::Create("canvas");
    canvas.Add<Engine::Canvas>();
    auto& object = Engine::SceneObject::Create("list", &canvas);
    object.Add<Engine::RectTransform>().SetSizeDelta({400, 500});
    fruits = object.Add<Fruits>();
    view = BuildList(object, Engine::ClassOf<FruitRow>(), {.rowSize = {0, 50}, .spacing = 0, .preloadingCount = 12});
    player.Frame();
  }
  void Show(int count) {
    // Ids run from 0 to count - 1, so an element's id is also its position in the list.
    fruits->ids.clear();
    for (int i = 0; i < count; ++i) fruits->ids.push_back(i);
    view->Refresh();
    player.Frames(3);
  }
  // Proxies without a row are skipped. What remains are the ids on the rows that exist, in the
  // order of the elements.
  std::vector<int> Rows() {
    std::vector<int> rows;
    for (auto& proxy : view->Proxies())
      if (proxy->ElementUI()) rows.push_back(static_cast<FruitRow*>(proxy->ElementUI())->shown);
    return rows;
  }
  Engine::RectTransform& Content() { return *view->ScrollRect()->Content(); }

  Player player;
  Engine::Ref<Fruits> fruits;
  Engine::Ref<RecycledScrollView> view;
};

}  // namespace

TEST_F(ListTest, ALongListNeedsOnlyTheRowsThatAreSeen) {
  Show(10'000);
  // A view of 500 has room for ten rows of 50.
  EXPECT_EQ(Rows(), (std::vector{0, 1, 2, 3, 4, 5, 6, 7, 8, 9}));
  player.Pass(1);
  EXPECT_LT(view->Proxies().size(), 40u) << "a screen ahead is enough";
  // At 520 the view reaches from 520 to 1020. That cuts row 10 (500 to 550) and row 20 (1000 to
  // 1050), so eleven rows are needed instead of ten.
  Content().SetAnchoredPosition({0, 520});
  player.Frames(2);
  EXPECT_EQ(Rows(), (std::vector{10, 11, 12, 13, 14, 15, 16, 17, 18, 19, 20}));
  // 21 different elements have been shown by now. At most 13 rows built means that those scrolled
  // out were used again.
  EXPECT_LE(built, 13);
}

TEST_F(ListTest, DraggingScrollsWithInertiaAndSpringsBack) {
  Show(100);
  Vector2 middle = player.See("list").Rect()->WorldRect().Center();
  player.Drag(middle, middle + Vector2{0, 200});
  float released = Content().AnchoredPosition().y;
  // Less than the finger's 200 is accepted, because a drag may lose some of its way before it
  // counts as one.
  EXPECT_GT(released, 150);
  player.Pass(0.5);
  EXPECT_GT(Content().AnchoredPosition().y, released) << "it goes on moving";
  // Puts the content 100 beyond its start, from where it has to return to 0 without a finger.
  Content().SetAnchoredPosition({0, -100});
  player.Pass(2);
  EXPECT_NEAR(Content().AnchoredPosition().y, 0, 0.5);
}

TEST_F(ListTest, ASecondFingerTakesTheListOver) {
  Show(100);
  Vector2 middle = player.See("list").Rect()->WorldRect().Center();
  auto touch = [&](Engine::WindowEventKind kind, int finger, float height) {
    Engine::Played::Touch(kind, middle + Vector2{0, height}, finger);
    player.Frame();
  };
  using enum Engine::WindowEventKind;
  touch(TouchDown, 0, -200);
  // The move to -180 begins the drag, and the one to -80 scrolls by the 100 between them.
  for (float height : {-180, -80}) touch(TouchMove, 0, height);
  touch(TouchDown, 1, 100);
  // The second finger's first move likewise only begins its drag. From here on the first finger's
  // moves must change nothing.
  touch(TouchMove, 1, 120);
  for (float height : {-79, -78}) touch(TouchMove, 0, height);
  EXPECT_NEAR(Content().AnchoredPosition().y, 100, 1);
  touch(TouchUp, 0, -78);
  // From 120 to 150 the second finger adds 30 to the 100 scrolled before. The first finger's
  // release must not have ended its drag.
  touch(TouchMove, 1, 150);
  EXPECT_NEAR(Content().AnchoredPosition().y, 130, 1);
}

TEST_F(ListTest, ARefreshKeepsRowsOfElementsThatAreStillThere) {
  Show(5);
  // The row's address is kept to tell a row that stayed from a new one that shows the same id.
  auto* row = view->GetElementUIByIdentifier(std::int64_t(3));
  fruits->ids = {7, 3, 3, 1};
  view->Refresh();
  player.Frames(2);
  EXPECT_EQ(Rows(), (std::vector{7, 3, 1})) << "a repeated one is dropped";
  EXPECT_EQ(view->GetElementUIByIdentifier(std::int64_t(3)), row);
  fruits->ids.clear();
  view->Refresh();
  player.Frame();
  EXPECT_TRUE(view->Proxies().empty());
}

TEST_F(ListTest, AfterARemovalAllOthersStillCome) {
  Show(98);
  // After each removal the next element moves up to index 1, so this takes away 1, 2 and 3 and
  // leaves 95 of 98.
  for (int i = 0; i < 3; ++i) view->Remove(view->Proxies()[1]->Element());
  std::vector<int> ids;
  for (int i = 0; i < 40; ++i) {
    // Going to the last loaded element again and again makes the view load what follows, until
    // nothing is left.
    if (!view->Proxies().empty()) view->ScrollTo(*view->Proxies().back());
    player.Pass(0.6);
  }
  for (auto& proxy : view->Proxies()) ids.push_back(static_cast<Fruit&>(*proxy->Element()).id);
  ASSERT_EQ(ids.size(), 95u);
  EXPECT_EQ(ids[0], 0);
  EXPECT_EQ(ids[1], 4);
  // 97 at the last of 95 places shows that the removals made the view skip nothing when it loaded
  // the rest.
  EXPECT_EQ(ids[94], 97);
}

TEST_F(ListTest, APageThatWasNeverShownRefreshesWhenItIs) {
  // The page is inactive before its list is built, so the refresh comes while nothing of the list
  // has been active yet.
  auto& page = Engine::SceneObject::Create("page", view->Object().Parent());
  page.SetActive(false);
  auto& object = Engine::SceneObject::Create("list", &page);
  object.Add<Engine::RectTransform>().SetSizeDelta({400, 500});
  object.Add<Fruits>().ids = {1, 2};
  auto& hidden = BuildList(object, Engine::ClassOf<FruitRow>(), {.rowSize = {0, 50}, .preloadingCount = 12});
  hidden.Refresh();
  page.SetActive(true);
  player.Frames(3);
  EXPECT_EQ(hidden.Proxies().size(), 2u);
}

TEST_F(ListTest, AListWithoutALayoutFileShowsItsRows) {
  Engine::ComponentClasses::Register<FruitSign, FruitStall>();
  // Adds nothing but the screen component. The list and the text in its rows have to come from the
  // Child fields.
  auto& screen = Engine::SceneObject::Create("screen", view->Object().Parent()).Add<FruitScreen>();
  player.Frames(3);
  auto* last = screen.scrollViewFruits->View->GetElementUIByIdentifier(std::int64_t(7));
  ASSERT_TRUE(last);
  EXPECT_EQ(static_cast<FruitSign*>(last)->textFruit->GetText(), "fruit 7");
  EXPECT_GT(last->Object().Rect()->Size().x, 500) << "rows are as wide as the list";
}

TEST_F(ListTest, ARefreshThatFailsDoesNotBlockTheNext) {
  fruits->fails = true;
  // The adapter's exception passes through Refresh to the caller. The view must not go on waiting
  // for that request.
  EXPECT_THROW(view->Refresh(), std::runtime_error);
  fruits->fails = false;
  Show(3);
  EXPECT_EQ(Rows(), (std::vector{0, 1, 2}));
}

TEST_F(ListTest, APullBeyondItsHeightRefreshesOnce) {
  auto& object = *view->Object().Parent();
  auto& indicator = *Engine::Template::Parse(R"({ "name": "pull", "components": [ { "is": "RectTransform" },
    { "is": "LayoutElement", "minHeight": 60 }, { "is": "BasicPullToRefresh", "spinner": "wheel" } ],
    "children": [ { "name": "wheel" } ] })")
                         ->Instantiate(&object)
                         .Get<PullToRefresh>();
  player.Frame();
  // The height itself isn't enough: 60 does nothing, 61 refreshes, and pulling on to 90 doesn't
  // refresh again.
  EXPECT_FALSE(indicator.SetSize(60));
  EXPECT_TRUE(indicator.SetSize(61));
  EXPECT_FALSE(indicator.SetSize(90));
  player.Pass(0.25);
  EXPECT_NEAR(player.See("wheel").LocalRotation().Euler().z, 90, 10);
  // Clearing doesn't arm the indicator while the pull lasts. It takes a size of 0 before 80 counts
  // as a new pull.
  indicator.Clear();
  player.Frame();
  EXPECT_FALSE(indicator.SetSize(80)) << "still pulled";
  indicator.SetSize(0);
  player.Frame();
  EXPECT_TRUE(indicator.SetSize(80));
}

TEST_F(ListTest, SelectionIsSingleUnlessSaidOtherwise) {
  Show(5);
  std::string seen;
  // Skip drops the first notification, so the text holds just what the calls below cause. It shows
  // Seq, which equals the id here because the ids stand in order from 0.
  view->OnSelectAsObservable().Skip(1).Subscribe([&](const RecycledScrollView::Selection& selection) {
    seen += (selection.second ? "+" : "-") + (selection.first ? std::to_string(selection.first->Seq) : "none");
  });
  view->SelectById(std::int64_t(1), true);
  // With single selection, passing false still selects 2 and deselects 1. With multiple selection,
  // the last call below shows that false takes 1 out.
  view->SelectById(std::int64_t(2), false);
  EXPECT_FALSE(view->IsSelected(std::int64_t(1)));
  EXPECT_TRUE(static_cast<FruitRow*>(view->GetElementUIByIdentifier(std::int64_t(2)))->selected);
  view->SetIsMultiSeletable(true);
  view->SelectById(std::int64_t(1), true);
  view->SelectById(std::int64_t(2), true);
  view->SelectById(std::int64_t(1), false);
  EXPECT_EQ(seen, "+1+2-none+1+2-1");
}

TEST_F(ListTest, ScrollingToAnElementLoadsItFirst) {
  Show(200);
  bool found = false;
  view->GetElementUIByIdentifierWithScroll(std::int64_t(150)).Subscribe([&] { found = true; });
  player.Pass(4);
  EXPECT_TRUE(found);
  // Centring row 150 would need 150 * 50 + 25 - 250 = 7275. With 152 rows loaded the content is
  // 7600 high, and a view of 500 can't scroll beyond 7100.
  EXPECT_NEAR(Content().AnchoredPosition().y, 152 * 50 - 500, 1) << "as near to the middle as what is loaded allows";
  EXPECT_FALSE(view->IgnorePreloadSize);
}
