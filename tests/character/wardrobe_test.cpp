// The player opens the wardrobe from the menu, tries things on and leaves with them.
#include <gtest/gtest.h>

#include <set>

#include "core/constant.h"
#include "engine/rect_transform.h"
#include "engine/screen.h"
#include "engine/world/skinned_mesh.h"
#include "game/character/look/character_appearance.h"
#include "game/character/look/character_hair_object.h"
#include "game/character/screens/ui_character_appearance.h"
#include "game/data/model/model_manager.h"
#include "game/data/model/user_model.h"
#include "server/features/characters.h"
#include "server/looks.h"
#include "support/game.h"
#include "ui/ui_ids.h"

using namespace Game;
using Tavi::UIUserType;
using Ids = std::set<int>;

namespace {

// These ids are also the names of the rows on the screen, which is how the tests tap them and read
// them back. Shirt, Jeans and Shoes are what the player wears at the start.
constexpr int Shirt = 303025, OtherShirt = 303026, Jeans = 304017, Dress = 305001, Shoes = 307016, Heels = 307019,
              Cap = 300001;

// Lets a test compare what the screen marks with what the server has stored for the same player,
// starting in the city each time.
struct WardrobeTest : testing::Test {
  WardrobeTest() { game.EnterCity(); }

  // Expects the city's own screen to be in front, as Leave restores it. The pauses give each
  // screen time to appear before the next tap.
  void Open() {
    game.Tap("menu");
    game.Pass(0.5);
    game.Tap("buttonAppearance");
    game.Pass(0.5);
  }
  bool IsOpen() { return game.Shows(UIUserType::CharacterAppearance); }
  // The main menu still lies under the wardrobe, so it has to be closed as well before Open can be
  // used again.
  void Leave() {
    game.Tap("buttonBack");
    EXPECT_TRUE(game.WaitUntil([&] { return !IsOpen(); }));
    game.On("UIMainMenu").Tap("buttonClose");
    game.Pass(0.5);
  }
  PanelCharacterPreview& Preview() { return *game.See("panelCharacterPreview").Get<PanelCharacterPreview>(); }

  // A row counts as marked if its "panelSelected" child is active. Row names must be numbers, or
  // std::stoi throws.
  Ids Marked() {
    Ids marked;
    for (auto* row : game.See("UICharacterAppearance").GetAllInTree<WardrobeElementUI>(true))
      if (row->Object().Find("panelSelected")->IsActive()) marked.insert(std::stoi(row->Object().Name()));
    return marked;
  }
  // Looks up the player's account on the server and copies the ids out while still inside Do, so
  // that no reference to the account's data leaves it.
  template <class F>
  Ids OnServer(F of) {
    Ids ids;
    game.server.Do([&] {
      for (int id : of(*game.server.Users().Login("guest-1001"))) ids.insert(id);
    });
    return ids;
  }
  // Clothes are worked out by ClothesOf, while Looks below reads the stored set directly.
  Ids Worn() {
    return OnServer([](Server::Account& account) { return Server::ClothesOf(account, {}); });
  }
  Ids Looks() {
    return OnServer([](Server::Account& account) { return account.Of<Server::Looks>().worn; });
  }

  PlayedGame game;
};

}  // namespace

TEST_F(WardrobeTest, ClothesGoOnAndOffByTaps) {
  struct Case {
    std::vector<int> taps;
    Ids marked;
    bool isChanged;
  };
  int answers = 0;
  // Counts the changes of worn clothes, so that each visit can be checked for having caused one or
  // none.
  ModelManager::Instance()
      .GetUserModel()
      .ContentsStorageModel->Get()
      ->CostumeEquipModel.EquipChanged()
      .Subscribe([&] { ++answers; })
      .AddTo(game.app);
  // The cases build on each other, each starting with what the last one left on. After the dress
  // and heels, two taps put the cap on and off again, and the jeans replace the dress, which
  // leaves jeans and heels. Next the shirt joins them and a tap on the heels takes those off.
  for (auto& [taps, marked, isChanged] : std::vector<Case>{
           {{}, {Shirt, Jeans, Shoes}, false},
           {{Shirt, Shirt}, {Shirt, Jeans, Shoes}, false},
           {{Dress, Heels}, {Dress, Heels}, true},
           {{Cap, Cap, Jeans}, {Jeans, Heels}, true},
           {{Shirt, Heels}, {Shirt, Jeans}, true},
           {{Shoes}, {Shirt, Jeans, Shoes}, true},
       }) {
    Open();
    game.Tap("tabClothes");
    game.Pass(0.2);
    for (int id : taps) {
      game.Tap(std::to_string(id));
      game.Pass(0.1);
    }
    EXPECT_EQ(Marked(), marked);
    Leave();
    // Several taps in one visit still count as one change. The exchange also sets the counter back
    // to zero for the next case.
    EXPECT_EQ(std::exchange(answers, 0), int(isChanged)) << "only what is new is sent";
    EXPECT_EQ(Worn(), marked);
  }
}

TEST_F(WardrobeTest, ANewLookIsKeptWhenTheTabChanges) {
  Open();
  EXPECT_EQ(Preview().CurrentFocusPoint(), PanelCharacterPreview::Full);
  game.Tap("lookHair");
  game.Pass(0.5);
  EXPECT_EQ(Preview().CurrentFocusPoint(), PanelCharacterPreview::Head);
  auto before = Marked();
  ASSERT_EQ(before.size(), 1u);
  auto& rows = game.See("UICharacterAppearance");
  // Ends up as the last row that is not marked. If there were none it would stay 0, and no row
  // would have that name.
  int other = 0;
  for (auto* row : rows.GetAllInTree<WardrobeElementUI>(true))
    if (int id = std::stoi(row->Object().Name()); !before.contains(id)) other = id;
  game.Tap(std::to_string(other));
  game.Pass(0.1);
  EXPECT_EQ(Marked(), Ids{other});
  // A tap only tries the look on. It reaches the server when the tab changes.
  EXPECT_FALSE(Looks().contains(other));
  game.Tap("tabClothes");
  EXPECT_TRUE(game.WaitUntil([&] { return Looks().contains(other); }));
  EXPECT_EQ(Looks().size(), 7u);
  game.Pass(0.5);
  EXPECT_EQ(Preview().CurrentFocusPoint(), PanelCharacterPreview::Full);
  Leave();
}

TEST_F(WardrobeTest, ADoubleTapOnItsButtonOnlyOpensIt) {
  Open();
  game.Tap("1001");
  Leave();
  auto before = Looks();
  game.Tap("menu");
  game.Pass(0.5);
  // The place is remembered from before the first tap, because by the second one the wardrobe may
  // already cover the button.
  auto button = game.See("buttonAppearance").Rect()->WorldRect().Center();
  game.TapAt(button);
  game.Pass(0.1);
  game.TapAt(button);
  game.Pass(0.5);
  ASSERT_TRUE(IsOpen());
  Leave();
  // Had the second tap chosen something in the newly opened screen, leaving would have sent it.
  EXPECT_EQ(Looks(), before);
}

TEST_F(WardrobeTest, ALookThatCouldNotBeSentIsSentTheNextTime) {
  auto& user = ModelManager::Instance().GetUserModel();
  // Becomes the last hair the player owns but does not wear. There has to be one, since it is
  // dereferenced below.
  AppearancePtr other;
  for (auto& owned : ModelManager::Instance().Appearances().Get())
    if (owned->Design->Type == TypeDesign::AppearanceType::Hair && !user.AppearanceEquipModel.IsEquipped(owned->Design))
      other = owned;
  // Only the preview changes, which is the state a look is in when it has not been sent. Opening
  // must show it on the figure and leaving must send it.
  user.AppearanceEquipPreviewModel->Equip(other->Design, other->Color);
  Open();
  auto& hair = Preview().Apperance()->Hair()->Renderer()->GetMaterial();
  EXPECT_EQ(hair.GetColor(Tavi::Constant::Shader::Property::CharacterHairColorMax), other->Color);
  Leave();
  EXPECT_TRUE(Looks().contains(other->Design->Id));
}

TEST_F(WardrobeTest, ClothesTriedOnInAShopAreNotTriedOnHere) {
  auto& user = ModelManager::Instance().GetUserModel();
  // Leaves a shirt in the same preview that the wardrobe uses. Opening has to drop it, or it would
  // count as a change made here.
  user.CostumeEquipPreviewModel->Equip({DesignManager::GetCostumeDesign(OtherShirt)});
  Open();
  EXPECT_FALSE(PanelCharacterCostume::IsChanged());
  Leave();
}

TEST_F(WardrobeTest, FingersTurnTheFigureAndBringItCloser) {
  Open();
  auto& figure = *game.See("panelCharacterPreview").Find("figure");
  // Half the width less a quarter puts this point a quarter of the way across the screen, at half
  // its height.
  auto middle = Engine::Screen::Current().Size() * 0.5f - Engine::Vector2{Engine::Screen::Current().Size().x / 4, 0};
  float angle = figure.LocalEuler().y, size = figure.LocalScale().x;
  game.Drag(middle, middle + Engine::Vector2{100, 0});
  // A drag of 100 to the right turns the figure by about 40 degrees the other way.
  EXPECT_NEAR(figure.LocalEuler().y, angle - 40, 6);
  EXPECT_EQ(Preview().CurrentFocusPoint(), PanelCharacterPreview::Free);
  // The figure's own height at the level of the fingers. After the pinch, the same level on the
  // screen must still meet the same part of the body.
  auto held = figure.ToLocal({0, middle.y, 0}).y;
  game.Pinch(middle, 100, 300);
  EXPECT_GT(figure.LocalScale().x, size + 100);
  EXPECT_NEAR(figure.ToLocal({0, middle.y, 0}).y, held, 0.05f) << "what is between the fingers stays there";
  // Enough spreading to go well past the limit, so the scale must come to rest exactly on it.
  for (int i = 0; i < 5; ++i) game.Pinch(middle, 50, 340);
  EXPECT_EQ(figure.LocalScale().x, 1100) << "no closer than this";
  game.Tap("lookNose");
  game.Pass(0.5);
  EXPECT_NEAR(figure.LocalScale().x, 620, 1) << "back to a good view";

  // Fetched while the screen is open, since it is needed after the screen has closed.
  auto& preview = Preview();
  Leave();
  EXPECT_FALSE(preview.PreviewCharacter()) << "nobody is left behind a closed screen";
}
