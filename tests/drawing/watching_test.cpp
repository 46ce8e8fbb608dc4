// One player draws in the city, and another one watches.
#include <gtest/gtest.h>

#include <algorithm>

#include "engine/canvas/image.h"
#include "engine/canvas/selectable.h"
#include "engine/input/played_events.h"
#include "engine/log.h"
#include "engine/random.h"
#include "engine/rect_transform.h"
#include "engine/render/texture.h"
#include "engine/scene.h"
#include "engine/world/mesh_renderer.h"
#include "engine/world/skinned_mesh.h"
#include "game/character/character_object_default.h"
#include "game/character/vehicles/vehicle_object_base.h"
#include "game/drawing/drawing_canvas.h"
#include "game/drawing/picture_requests.h"
#include "game/screens/panel_interaction_icon.h"
#include "game/shop/tower/shop_requests.h"
#include "game/world/presence.h"
#include "net/schema/packet.h"
#include "server/room.h"
#include "support/full_disk.h"
#include "support/two_players.h"
#include "ui/ui_ids.h"
#include "ui/ui_manager.h"

using Engine::Vector2;
using Game::DrawingCanvas3D;
using Tavi::UIUserType;

namespace {

// Strokes and taps are aimed relative to this point. It has to lie on the page, because a tap here
// must leave a dot or fill it.
const Vector2 Middle{640, 360};

// Taps the buttons in the given order, waiting for each one until it can be tapped, since a tap
// usually opens the screen that holds the next. A failed assertion leaves just this function, not
// the test that called it, so the test goes on and fails later, too.
void Open(PlayedGame& game, std::initializer_list<const char*> buttons) {
  for (auto* button : buttons) {
    ASSERT_TRUE(game.WaitUntil([&] { return game.CanTap(button); })) << button;
    game.Tap(button);
  }
}

// Has to start in the city, where the menu can be tapped. It returns once the drawing screen is
// there, so that callers can draw at once.
void TakeBoard(PlayedGame& game) {
  Open(game, {"menu", "buttonLifeStyle", "buttonDrawing", "buttonNew"});
  ASSERT_TRUE(game.WaitUntil([&] { return game.Shows(UIUserType::Drawing); }));
}

// Copies the page's bytes, so that the result stays a snapshot while drawing goes on. The app is
// made current first, because the scenes are looked up through a global that follows the current
// game. Without a picture the result is empty.
std::vector<std::uint8_t> PageOf(PlayedGame& game) {
  game.app.MakeCurrent();
  for (auto* canvas : Engine::Scenes::Current().FindAll<DrawingCanvas3D>())
    if (auto* picture = canvas->Picture()) {
      auto bytes = picture->Page().Texture()->Bytes();
      return {bytes.begin(), bytes.end()};
    }
  return {};
}

// Tells whether the controls are free again: half a second of walking has to bring the player more
// than one unit away. Turning or trembling on the spot isn't enough.
bool MayWalk(PlayedGame& game) {
  auto start = game.See("Player").Position();
  game.HoldKey('w');
  game.Pass(0.5);
  game.ReleaseKey('w');
  return (game.See("Player").Position() - start).Length() > 1;
}

class Watching : public TwoPlayers {
 protected:
  bool Shows(PlayedGame& game, UIUserType screen) {
    return Until([&] { return game.Shows(screen); });
  }
  // Reads both pages anew at each attempt, so strokes may arrive late. Two games without a picture
  // would count as equal, which is why the tests first make sure that both show the drawing
  // screen.
  bool SeeTheSame() {
    return Until([&] { return PageOf(ann) == PageOf(bob); });
  }
  // Both games share one log, so that a broken connection makes either of them ask whether to send a report.
  void RefuseReports() {
    for (auto* game : {&ann, &bob})
      if (game->CanTap("buttonNo")) game->Tap("buttonNo");
  }
  // Puts Bob 1.2 units from Ann, within reach of the icon, and joins by tapping it. Ann must
  // already have taken her board, or no icon appears and the assertion ends the function.
  void WalkUp() {
    auto place = Ann()->Object().Position();
    bob.See("Player").SetPosition(place + Engine::Vector3(0, 0, -1.2f));
    ASSERT_TRUE(Until([&] { return Icon(); }));
    Pass(0.5);  // until the camera has caught up
    // The icon is looked up again after the pause, since its place on the screen moves with the
    // camera.
    bob.TapAt(Icon()->WorldRect().Center());
    ASSERT_TRUE(Shows(bob, UIUserType::Drawing));
  }
  // Sets the server's delay inside Do, like every other change to its world in these tests. It
  // stays in force until it is set again, so a test that needs quick answers afterwards sets it
  // back to 0.
  void SetDelay(double seconds) {
    ann.server.Do([&] { ann.server.World().orders.delay = seconds; });
  }
  // The icon over the board, if Bob sees one.
  Engine::RectTransform* Icon() {
    // The search runs in the current game's scene, so Bob's app has to be current, whoever acted
    // last. The pointer belongs to the scene, and callers ask for it again instead of keeping it.
    bob.app.MakeCurrent();
    for (auto* icon : Engine::Scenes::Current().FindAll<Game::PanelInteractionIconElement>())
      if (icon->IsPresent()) return icon->Object().Rect();
    return nullptr;
  }
};

}  // namespace

TEST_F(Watching, ThePictureGrowsStrokeByStroke) {
  TakeBoard(ann);
  auto empty = PageOf(ann);
  ann.Drag(Middle, Middle + Vector2(100, 60));
  Open(ann, {"SprayToggle", "color 5"});
  ann.Drag(Middle + Vector2(-150, 0), Middle + Vector2(-50, 90), 20);
  // Makes sure that something was drawn before Bob comes. Otherwise two blank pages would pass the
  // comparison below.
  EXPECT_NE(PageOf(ann), empty);
  WalkUp();
  EXPECT_TRUE(SeeTheSame()) << "joined in the middle";

  // A player who stops watching isn't asked again before they walk away and come back.
  bob.PressBackKey();
  EXPECT_TRUE(Shows(bob, UIUserType::CityMain));
  Pass(0.2);
  // Bob still stands 1.2 units away, where the icon appeared before, so its absence comes from his
  // having left and not from the distance.
  EXPECT_FALSE(Icon());
  // Six units are far enough to count as walking away. WalkUp then waits for the icon and so
  // proves that Bob is asked again.
  bob.See("Player").SetPosition(Ann()->Object().Position() + Engine::Vector3(0, 0, -6));
  Pass(0.2);
  WalkUp();
  EXPECT_TRUE(SeeTheSame()) << "from the beginning, once more";

  // Draws over the edge of the page and over the tools, and then uses other tools.
  auto before = PageOf(ann);
  ann.Drag(Middle, {1200, 300}, 12);
  Open(ann, {"PainterToggle", "color 9"});
  ann.TapAt(Middle + Vector2(-200, -200));
  Open(ann, {"UnDoButton", "EraserToggle"});
  ann.Drag(Middle + Vector2(-200, 100), Middle + Vector2(200, 100));
  // Shows that the strokes, the fill, the undo and the eraser changed the page on balance, so that
  // the comparison after it has something new to compare.
  EXPECT_NE(PageOf(ann), before);
  EXPECT_TRUE(SeeTheSame());

  // What is drawn while the connection is broken arrives later.
  ann.server.Do([&] { ann.server.World().DropConnections(); });
  for (int i = 0; i < 3; ++i) {
    // The pauses spread the three strokes over the time in which the connection breaks and comes
    // back, instead of drawing them all at one moment.
    Pass(0.05);
    // Ann's app is made current again after Pass, so that the drag goes to her game.
    ann.app.MakeCurrent();
    ann.Drag(Middle + Vector2(-200, 40.f * float(i)), Middle + Vector2(200, 40.f * float(i)));
  }
  EXPECT_TRUE(SeeTheSame());
  RefuseReports();

  // Strokes that are drawn while the previous one is still on its way arrive later, too. Nothing arrives twice.
  SetDelay(0.3);
  Open(ann, {"BrushToggle"});
  // The strokes start at (440, 160), (440, 260) and (440, 360) and meet in (840, 360). No time
  // passes on purpose between them, so with a delay of 0.3 seconds they pile up.
  for (float height : {-200.f, -100.f, 0.f}) ann.Drag(Middle + Vector2(-200, height), Middle + Vector2(200, 0), 4);
  EXPECT_TRUE(SeeTheSame());
  // More undos than the three strokes just drawn, and again without waiting, so that they are on
  // their way together, too.
  for (int i = 0; i < 5; ++i) ann.Tap("UnDoButton");
  EXPECT_TRUE(SeeTheSame());
  SetDelay(0);

  // The picture isn't saved, so leaving asks first, and buttonExtra throws it away.
  Open(ann, {"m_exitButton", "buttonExtra"});
  EXPECT_TRUE(Shows(bob, UIUserType::CityMain)) << "nothing to be seen any more";
  // Both must be free: the one who watched and the one who drew.
  EXPECT_TRUE(MayWalk(bob));
  EXPECT_TRUE(MayWalk(ann));
}

// Bob's page is 128 by 128 pixels here, while the messages come from a drawing of 256 by 200. He
// must see the matching corner, also when strokes leave it, enter it or are undone.
TEST_F(Watching, AnotherBuildsLargerPageIsSeenAsFarAsThisOneGoes) {
  TakeBoard(ann);
  WalkUp();
  // This drawing is on no screen. It just produces the messages that a game with a larger page
  // would send, and they travel through Ann's connection.
  Game::Drawing larger(0, {256, 200});
  // Cuts the expected part out of the larger page once and then waits for Bob's page to equal it.
  auto seesItsPart = [&] {
    std::vector<std::uint8_t> part;
    // A row of the larger page has 256 * 3 = 768 bytes, of which the first 384 are kept. After 128
    // rows the part has 128 * 128 * 3 = 49152 bytes and the loop ends, before the page's 200 rows
    // run out.
    for (auto bytes = larger.Page().Texture()->Bytes(); part.size() < 128 * 128 * 3; bytes = bytes.subspan(256 * 3))
      part.insert(part.end(), bytes.begin(), bytes.begin() + 128 * 3);
    return Until([&] { return PageOf(bob) == part; });
  };
  // Empties the drawing's queue and sends the messages in their order. Time passes after each one,
  // so Ann's app is made current again every time.
  auto send = [&] {
    for (auto& message : larger.TakeMessages()) {
      ann.app.MakeCurrent();
      Game::PacketHandlerWorld::PictureDrawingClient(message).Subscribe();
      Pass(0.1);
    }
  };
  // The stroke starts in the shared corner, leaves it for (240, 190), goes off the page and comes
  // back at (60, 10), still in one touch.
  larger.OnPointerDown({20, 60});
  larger.OnPointerMove({240, 190});
  larger.OnPointerOut();
  larger.OnPointerMove({60, 10});
  larger.OnPointerUp();
  send();
  EXPECT_TRUE(seesItsPart());
  // The other way round: begins outside the corner that Bob has and ends inside it.
  larger.OnPointerDown({200, 180});
  larger.OnPointerMove({10, 100});
  larger.OnPointerUp();
  send();
  EXPECT_TRUE(seesItsPart());
  // Takes back both strokes and then repeats the first one, so Bob's page must become blank and
  // fill again, although parts of the strokes lie outside it.
  for (bool undo : {true, true, false}) {
    larger.TryUndoRedo(undo);
    send();
    EXPECT_TRUE(seesItsPart());
  }
}

// The unsaved picture has to return with its history and not just as an image, because the undo at
// the end needs the stroke itself.
TEST_F(Watching, AnUnsavedPictureComesBackForBothAndCanBeUndone) {
  TakeBoard(ann);
  auto empty = PageOf(ann);
  Open(ann, {"SprayToggle"});
  ann.Drag(Middle, Middle + Vector2(100, 60), 20);
  auto drawn = PageOf(ann);
  // Leaves the screen without the question that the exit button asks. PageOf has just made Ann's
  // app current.
  Tavi::UIManager::Instance().BackAll();  // as when the world changes
  EXPECT_TRUE(Shows(ann, UIUserType::CityMain));
  Pass(2);
  TakeBoard(ann);
  // TakeBoard asks for a new picture, but one that was neither saved nor thrown away comes first.
  EXPECT_EQ(PageOf(ann), drawn);
  WalkUp();
  EXPECT_TRUE(SeeTheSame());
  ann.Tap("UnDoButton");
  EXPECT_EQ(PageOf(ann), empty);
  EXPECT_TRUE(SeeTheSame());
}

// Whoever stands between the painter and her page would cover it, so he and his vehicle are hidden
// there and shown again elsewhere, or once the board is gone.
TEST_F(Watching, PlayersInFrontOfThePageAreHidden) {
  TakeBoard(ann);
  auto isSeen = [&] { return Bob()->BodyRenderer()->IsEnabled(); };
  // Puts Bob on the line along which Ann looks: 0.3 units ahead is in front of the page, 2 units
  // is behind the board. The pause gives both games time to notice.
  auto go = [&](float ahead) {
    auto& painter = Ann()->Object();
    bob.See("Player").SetPosition(painter.Position() + painter.Forward() * ahead);
    Pass(0.5);
  };
  EXPECT_TRUE(isSeen());
  go(0.3f);
  EXPECT_FALSE(isSeen());
  go(2);
  EXPECT_TRUE(isSeen()) << "behind the board";

  bob.app.MakeCurrent();
  constexpr int jetPack = 4;
  // Bob has to own the jet pack before he can ride it, so the purchase gets half a second before
  // the action is sent.
  Game::PacketHandlerWorld::VehicleShopBuyClient(Game::DesignManager::GetVehicleShopGoods(jetPack)).Subscribe();
  Pass(0.5);
  bob.app.MakeCurrent();
  Game::PacketHandlerWorld::CharacterActionClient(Packet::CharacterActionType::Vehicle, nullptr, jetPack).Subscribe();
  // Also false as long as there is no vehicle. That is why the first check waits, and why the
  // later check for a hidden one comes after the vehicle has been seen.
  auto isItSeen = [&] {
    auto* vehicle = Bob()->Object().GetInTree<Game::VehicleObjectBase>();
    return vehicle && vehicle->Object().GetInTree<Engine::MeshRenderer>()->IsEnabled();
  };
  EXPECT_TRUE(Until(isItSeen));
  go(0.3f);
  EXPECT_FALSE(isItSeen()) << "what he rides is hidden, too";
  Open(ann, {"m_exitButton"});
  // Bob hasn't moved from his place in front of the page, so he is seen again solely because the
  // board was put away.
  EXPECT_TRUE(Until(isSeen));
  EXPECT_TRUE(isItSeen());
}

TEST_F(Watching, EndsWhenTheDrawerHasGone) {
  TakeBoard(ann);
  WalkUp();
  ann.server.Do([&] {
    auto& world = ann.server.World();
    // Goes through a copy of the sessions, so that Leave may change the world's own list during
    // the loop.
    for (auto& session : std::vector(world.Sessions()))
      if (session->UserIndex() == 1001) world.Leave(session);
  });
  EXPECT_TRUE(Shows(bob, UIUserType::CityMain));
  Pass(0.2);
  RefuseReports();
  EXPECT_TRUE(MayWalk(bob));
}

// Both games use one device, which keeps the server's data, so the second game finds what the
// first one saved. The first is destroyed at the end of its block, before the server restarts.
TEST(DrawingScreen, SavesAndGoesOn) {
  auto device = std::make_shared<Device>();
  std::vector<std::uint8_t> drawn;
  {
    PlayedGame game(device);
    game.EnterCity();
    TakeBoard(game);
    game.Drag(Middle, Middle + Vector2(100, 60));
    drawn = PageOf(game);
    Open(game, {"m_saveButton", "slot 3", "m_exitButton"});
    EXPECT_TRUE(game.WaitUntil([&] { return game.Shows(UIUserType::CityMain); })) << "saved: no question";
  }
  device->RestartServer();
  PlayedGame game(device);
  game.ReachTitle();
  game.Tap("buttonStart");
  game.WaitForCity();
  // Nothing was saved in slot 2. Tapping it must leave the list open, or slot 3 couldn't be tapped
  // next.
  Open(game, {"menu", "buttonLifeStyle", "buttonDrawing", "buttonOpen", "slot 2", "slot 3"});
  ASSERT_TRUE(game.WaitUntil([&] { return game.Shows(UIUserType::Drawing); }));
  EXPECT_EQ(PageOf(game), drawn);

  // A picture whose file is lost can't be opened, and the player can go on.
  Open(game, {"m_exitButton"});
  game.WaitUntil([&] { return game.Shows(UIUserType::CityMain); });
  // Removes the pictures on the server's side. The slot is still offered afterwards, so the loss
  // shows when the player opens it.
  std::filesystem::remove_all(device->server->Folder() / "pictures");
  Open(game, {"menu", "buttonLifeStyle", "buttonDrawing", "buttonOpen", "slot 3"});
  EXPECT_EQ(game.WaitForNotice(), "Notice: This picture can't be opened right now.");
  Open(game, {"buttonOk"});
  while (!game.Shows(UIUserType::CityMain)) game.PressBackKey(), game.Pass(0.2);
  EXPECT_TRUE(MayWalk(game));
}

// Slot 3 first gets a page with one stroke and is then overwritten by a filled page while the
// connection fails and the game ends. The album must show the second one.
TEST(DrawingScreen, TheAlbumShowsThePictureThatWasSavedWhenTheGameEnded) {
  auto device = std::make_shared<Device>();
  {
    PlayedGame game(device);
    game.EnterCity();
    TakeBoard(game);
    game.Drag(Middle, Middle + Vector2(100, 60));
    Open(game, {"m_saveButton", "slot 3", "PainterToggle", "color 9"});
    game.TapAt(Middle + Vector2(-100, 60));
    Open(game, {"m_saveButton", "slot 3"});
    // Ordered before the overwriting is confirmed, so that it strikes the exchange which buttonYes
    // starts.
    game.server.Do([&] { game.server.World().Sessions()[0]->LoseNext(); });
    Open(game, {"buttonYes"});
    game.Pass(0.2);
  }
  PlayedGame game(device);
  game.ReturnToCity();
  Open(game, {"menu", "buttonLifeStyle", "buttonDrawing", "buttonOpen"});
  auto* shown = game.See("slot 3").GetInTree<Engine::RawImage>();
  // The thumbnail arrives some time after the slot itself.
  ASSERT_TRUE(game.WaitUntil([&] { return shown->GetTexture() != nullptr; }));
  // The stroke of the first save doesn't reach this corner, so a white pixel would mean that the
  // old thumbnail is shown.
  EXPECT_NE(shown->GetTexture()->GetPixel(0, 0), Engine::Color::White()) << "the page was filled before";
}

TEST(DrawingScreen, KeepsAPictureThatCouldNotBeSaved) {
  PlayedGame game;
  game.EnterCity();
  TakeBoard(game);
  game.Drag(Middle, Middle + Vector2(100, 60));
  auto drawn = PageOf(game);
  // Applies to the next save request alone, so the second attempt below succeeds.
  game.server.Do([&] { game.server.World().orders.refuseNext = int(Packet::PacketCode::PictureSaveClient); });
  Open(game, {"m_exitButton", "buttonYes", "slot 1"});
  EXPECT_EQ(game.WaitForNotice(), "Notice: Your picture isn't saved. It's still here, so try again in a moment.");
  // No question about overwriting comes here, because the refused attempt left slot 1 empty.
  Open(game, {"buttonOk", "m_saveButton", "slot 1"});
  EXPECT_EQ(PageOf(game), drawn);
  Open(game, {"m_exitButton"});
  EXPECT_TRUE(game.WaitUntil([&] { return game.Shows(UIUserType::CityMain); }));
}

TEST(DrawingScreen, ThePlayerCanPutTheBoardAwayAlthoughTheServerRefusesAtFirst) {
  PlayedGame game;
  game.EnterCity();
  // The refusals are provoked, so they needn't be logged. The switch is static and has to be
  // turned on again for the tests that follow.
  Engine::Log::SetEnabled(false);
  // Pointers to members let the same steps run twice: once the server refuses the request, and
  // once it doesn't answer.
  for (auto order : {&Server::Room::Orders::refuseNext, &Server::Room::Orders::ignoreNext}) {
    TakeBoard(game);
    // Set after the board was taken, so that the order meets the request to put it away.
    game.server.Do([&] { game.server.World().orders.*order = int(Packet::PacketCode::CharacterActionClient); });
    Open(game, {"m_exitButton"});
    EXPECT_TRUE(game.WaitUntil([&] { return game.Sees("stick area"); }));
  }
  Engine::Log::SetEnabled(true);
}

TEST(DrawingScreen, APlayerWhomTheServerKeepsDrawingCanUseTheMenus) {
  PlayedGame game;
  game.EnterCity();
  TakeBoard(game);
  // From now on the server does nothing with this request, so for it the player keeps drawing
  // however often the game asks.
  game.server.Do([&] { game.server.World().On<Packet::CharacterActionClient>([](auto&, auto&) {}); });
  Engine::Log::SetEnabled(false);
  Open(game, {"m_exitButton"});
  ASSERT_TRUE(game.WaitUntil([&] { return game.CanTap("menu"); }, 25));
  // Waits for the menu to become locked and expects that this doesn't happen. Checking just once
  // could miss a short lock during a repeated request.
  EXPECT_FALSE(game.WaitUntil([&] { return !game.CanTap("menu"); }, 30)) << "while the game asks again";
  Engine::Log::SetEnabled(true);
}

TEST(DrawingScreen, AFullDiskOnlyDelaysSaving) {
  PlayedGame game;
  game.EnterCity();
  TakeBoard(game);
  game.Drag(Middle, Middle + Vector2(100, 60));
  // Fills the slot first, which is why the later saves have to confirm with buttonYes that they
  // overwrite it.
  Open(game, {"m_saveButton", "slot 1"});
  game.Drag(Middle, Middle + Vector2(-100, 60));
  {
    // The disk is full as long as this object lives, that is until the end of the block. The save
    // after it finds room again.
    FullDisk full;
    // The second round shows that a failed save leaves the game able to try, and to fail, again.
    for (int i = 0; i < 2; ++i) {
      Open(game, {"m_saveButton"});
      game.Pass(0.5);  // until the thumbnails are there
      Open(game, {"slot 1", "buttonYes"});
      EXPECT_EQ(game.WaitForNotice(), "Notice: Your picture isn't saved. It's still here, so try again in a moment.");
      Open(game, {"buttonOk"});
    }
  }
  Open(game, {"m_saveButton", "slot 1", "buttonYes", "m_exitButton"});
  EXPECT_TRUE(game.WaitUntil([&] { return game.Shows(UIUserType::CityMain); })) << "saved: no question";
}

// Follows an unsaved picture through a lost connection, through saving, through throwing it away
// and through changes made after a save. It must come back after the first and the last, and a new
// page must be blank after the other two.
TEST(DrawingScreen, AnUnsavedPictureComesBack) {
  auto device = std::make_shared<Device>();
  std::vector<std::uint8_t> empty, drawn;
  {
    PlayedGame game(device);
    game.EnterCity();
    TakeBoard(game);
    empty = PageOf(game);
    game.Drag(Middle, Middle + Vector2(100, 60));
    drawn = PageOf(game);
    game.server.Do([&] { game.server.World().SetReachable(false); });
    EXPECT_TRUE(game.WaitForNotice().starts_with("Connection lost")) << "after ten seconds";
  }
  device->RestartServer();
  PlayedGame game(device);
  game.ReturnToCity();
  TakeBoard(game);
  EXPECT_EQ(PageOf(game), drawn);
  Open(game, {"m_exitButton", "buttonYes", "slot 1"});
  ASSERT_TRUE(game.WaitUntil([&] { return game.Shows(UIUserType::CityMain); }));
  TakeBoard(game);
  EXPECT_EQ(PageOf(game), empty) << "it hangs in the gallery now";
  game.Drag(Middle, Middle + Vector2(100, 60));
  Open(game, {"m_exitButton", "buttonExtra"});
  ASSERT_TRUE(game.WaitUntil([&] { return game.Shows(UIUserType::CityMain); }));
  TakeBoard(game);
  EXPECT_EQ(PageOf(game), empty) << "it was thrown away";

  // The page is blank, so no question has to be answered here.
  Open(game, {"m_exitButton"});
  auto openOne = [&] {
    Open(game, {"menu", "buttonLifeStyle", "buttonDrawing", "buttonOpen", "slot 1"});
    ASSERT_TRUE(game.WaitUntil([&] { return game.Shows(UIUserType::Drawing); }));
  };
  openOne();
  // The fill starts at (540, 420), and the next stroke starts there, too. Repeating the fill over
  // the saved page would therefore begin on the stroke and recolor it.
  auto filled = Middle + Vector2(-100, 60);
  Open(game, {"PainterToggle", "color 9"});
  game.TapAt(filled);
  Open(game, {"BrushToggle", "color 1"});
  game.Drag(filled, Middle);  // if the filling were repeated now, it would also fill this stroke
  Open(game, {"m_saveButton", "slot 1", "buttonYes"});
  game.Pass(0.5);
  // Drawn after the save, so this stroke is missing in the slot and must be added when the picture
  // is opened again.
  game.Drag(Middle, Middle + Vector2(-100, -60));
  drawn = PageOf(game);
  Tavi::UIManager::Instance().BackAll();
  ASSERT_TRUE(game.WaitUntil([&] { return game.Shows(UIUserType::CityMain); }));
  openOne();
  EXPECT_EQ(PageOf(game), drawn) << "only what followed is drawn again";
}

TEST(DrawingScreen, TheBackKeyThrowsNothingAway) {
  PlayedGame game;
  game.EnterCity();
  TakeBoard(game);
  // The popup lies over the drawing screen, so the first press on back must close it and nothing
  // else.
  Open(game, {"buttonMix"});
  game.PressBackKey();
  game.Pass(0.2);
  EXPECT_FALSE(game.Sees("color popup"));
  ASSERT_TRUE(game.Shows(UIUserType::Drawing));
  game.Drag(Middle, Middle + Vector2(100, 60));
  auto drawn = PageOf(game);
  // The first press asks whether to keep the picture, and the second takes the question away.
  // Neither leaves the screen, and the save button can be tapped next.
  for (int i = 0; i < 2; ++i) game.PressBackKey(), game.Pass(0.2);
  EXPECT_TRUE(game.Shows(UIUserType::Drawing)) << "asked, and not answered";
  Open(game, {"m_saveButton"});
  ASSERT_TRUE(game.Sees("slot 3"));
  game.PressBackKey();
  game.Pass(0.2);
  EXPECT_FALSE(game.Sees("slot 3")) << "closes what lies on top";
  EXPECT_TRUE(game.Shows(UIUserType::Drawing));
  EXPECT_EQ(PageOf(game), drawn);
  Open(game, {"m_exitButton", "buttonExtra"});
  EXPECT_TRUE(game.WaitUntil([&] { return game.Shows(UIUserType::CityMain); }));
}

TEST(DrawingScreen, OpensAlthoughThePlayerPressesBackMeanwhile) {
  PlayedGame game;
  game.EnterCity();
  Open(game, {"menu", "buttonLifeStyle", "buttonDrawing", "buttonNew"});
  // Six presses in 0.3 seconds fall into the time in which the board is being loaded.
  for (int i = 0; i < 6; ++i) game.PressBackKey(), game.Pass(0.05);
  ASSERT_TRUE(game.WaitUntil([&] { return game.Shows(UIUserType::Drawing); }));
  auto empty = PageOf(game);
  game.Drag(Middle, Middle + Vector2(100, 60));
  EXPECT_NE(PageOf(game), empty);
}

// The server closes while the board is being loaded, and while the camera moves to the page.
TEST(DrawingScreen, DoesNotCoverTheNoticeThatTheServerHasClosed) {
  for (double after : {0.0, 0.2}) {
    PlayedGame game;
    game.EnterCity();
    Open(game, {"menu", "buttonLifeStyle", "buttonDrawing", "buttonNew"});
    game.Pass(after);
    game.server.Do([&] { game.server.World().SendAllToTitle(); });
    // Long enough for the opening to finish if it went on regardless. The notice must still be on
    // top then, which CanTap shows.
    game.Pass(3);
    EXPECT_TRUE(game.CanTap("buttonOk")) << after;
  }
}

TEST(DrawingScreen, BeginsEachPictureWithTheSameBrush) {
  PlayedGame game;
  game.EnterCity();
  TakeBoard(game);
  game.TapAt(Middle);
  auto dot = PageOf(game);
  // The picture has to be thrown away. Otherwise it would come back with the first dot, and the
  // comparison would say nothing about the brush.
  Open(game, {"m_exitButton", "buttonExtra"});
  EXPECT_TRUE(game.WaitUntil([&] { return game.Shows(UIUserType::CityMain); }));
  TakeBoard(game);
  game.TapAt(Middle);
  EXPECT_EQ(PageOf(game), dot) << "as wide as the slider says";
}

TEST(DrawingScreen, TheRingUnderTheFingerGrowsWithThePage) {
  PlayedGame game;
  game.EnterCity();
  TakeBoard(game);
  auto& page = *Engine::Scenes::Current().FindAll<DrawingCanvas3D>().front();
  // Measures the ring in the page's own units: two opposite corners on the screen are mapped back
  // to the page. The ring is there while the finger is down, and value() needs both corners on the
  // page, hence the touch in the middle.
  auto widthOnPage = [&] {
    Engine::Played::Touch(Engine::WindowEventKind::TouchDown, Middle);
    game.Frame();
    auto ring = game.See("pointer").Rect()->WorldRect();
    Engine::Played::Touch(Engine::WindowEventKind::TouchUp, Middle);
    game.Frame();
    return Distance(page.PointAt(ring.min).value(), page.PointAt(ring.Max()).value());
  };
  float width = widthOnPage();
  // A tap on the slider changes the zoom. The ring must change its size on the screen by the same
  // factor, so that its width on the page stays the same.
  Open(game, {"zoom slider"});
  game.Pass(0.1);
  EXPECT_NEAR(widthOnPage(), width, 0.01f);
}

TEST(DrawingScreen, DrawsInTheChosenColor) {
  PlayedGame game;
  game.EnterCity();
  TakeBoard(game);
  Open(game, {"PainterToggle"});
  for (auto* chosen : {"color 5", "color 9"}) {
    Open(game, {chosen});
    game.TapAt(Middle);
    auto page = PageOf(game);
    // The bucket fills the blank page, so the first pixel is enough. Its three bytes become parts
    // of one, such as 51 / 255 = 0.2, to be compared with the color of the button.
    auto part = [&](std::size_t index) { return float(page.at(index)) / 255; };
    EXPECT_EQ(Engine::Color(part(0), part(1), part(2)), game.See(chosen).Get<Engine::Image>()->GetColor()) << chosen;
  }
}

TEST(DrawingScreen, LocksTheToolsWhileAPaletteColorIsReplaced) {
  PlayedGame game;
  game.EnterCity();
  TakeBoard(game);
  game.Drag(Middle, Middle + Vector2(100, 60));
  const auto others = {"SprayToggle", "m_cameraSwipeToggle", "UnDoButton", "m_saveButton", "m_resetButton"};
  auto isFree = [&](const char* name) { return game.See(name).Get<Engine::Selectable>()->IsInteractable(); };
  Open(game, {"buttonMix"});
  for (auto* other : others) EXPECT_TRUE(isFree(other)) << other;
  auto square = game.See("square").Rect()->WorldRect();
  // The edge is half a height away from the center, so 0.6 lands a tenth of the height outside.
  // For a square of 200 that is 120 instead of 100, and it must count as 100.
  game.TapAt(square.Center() - Vector2(0, square.size.y * 0.6f));
  EXPECT_EQ(game.Read("_hexColorText"), "#000000") << "a thumb beside the square means its edge";
  Open(game, {"m_changePaletteColorToggle"});
  for (auto* other : others) EXPECT_FALSE(isFree(other)) << other;
  // Choosing the palette color to be replaced ends the mode, so the tools become free without
  // another tap on the toggle.
  Open(game, {"color 5"});
  for (auto* other : others) EXPECT_TRUE(isFree(other)) << other;

  Open(game, {"m_cameraSwipeToggle"});
  EXPECT_FALSE(isFree("SprayToggle")) << "only the camera moves";
  EXPECT_FALSE(game.CanTap("SizeSlider"));
  // The camera toggle has to be switched off first, because it locks the spray.
  Open(game, {"m_cameraSwipeToggle", "SprayToggle"});
  EXPECT_TRUE(game.CanTap("SizeSlider"));
  Open(game, {"PainterToggle"});
  EXPECT_FALSE(game.CanTap("SizeSlider")) << "a bucket has no size";
}

namespace {

// Two players with quick thumbs and bad connections.
class HastyWatching : public Watching {
 protected:
  // Gives x from 320 to 960 and y from 60 to 660.
  Vector2 Anywhere() { return Middle + Vector2(random.Range(-320.f, 320.f), random.Range(-300.f, 300.f)); }

  // One random step for Ann. If an earlier step made her leave, she takes the board again.
  // Otherwise half of the steps are strokes, and the rest tap a button, provided that it can be
  // tapped right now.
  void Draw() {
    static constexpr const char* buttons[] = {"BrushToggle", "SprayToggle", "EraserToggle", "PainterToggle",
                                              "color 5",     "color 9",     "UnDoButton",   "RedoButton",
                                              "buttonYes",   "buttonExtra", "m_exitButton", "m_resetButton"};
    if (ann.Shows(UIUserType::CityMain)) return TakeBoard(ann);
    // The upper end of a whole-number range is excluded, so the index stays within the array.
    auto* button = buttons[random.Range(0, int(std::size(buttons)))];
    if (random.Range(0, 2)) return ann.Drag(Anywhere(), Anywhere(), random.Range(1, 10));
    if (ann.CanTap(button)) ann.Tap(button);
  }

  // One random step for Bob. While he isn't on the city's main screen he goes back in one of eight
  // cases. In the city he stands near Ann in two of three cases, and six units away otherwise, and
  // taps the icon if there is one.
  void Watch() {
    if (!bob.Shows(UIUserType::CityMain)) return random.Range(0, 8) ? void() : bob.PressBackKey();
    float away = random.Range(0, 3) ? 1.2f : 6;
    bob.See("Player").SetPosition(Ann()->Object().Position() - Engine::Vector3(0, 0, away));
    Pass(0.3);
    if (auto* icon = Icon()) bob.TapAt(icon->WorldRect().Center());
  }

  // Either breaks the connections, or sets the delay to 0 or 0.3 seconds and lets every session
  // lose something.
  void Disturb() {
    ann.server.Do([&] {
      auto& world = ann.server.World();
      if (random.Range(0, 2)) return world.DropConnections();
      world.orders.delay = random.Range(0, 2) * 0.3;
      for (auto& session : world.Sessions()) session->LoseNext();
    });
  }

  // The fixed seed repeats the same choices in each run. An additional call to it changes all the
  // steps that follow.
  Engine::Random random{3};
};

}  // namespace

TEST_F(HastyWatching, ShowsBothTheSamePicture) {
  int compared = 0;
  for (int i = 1; i <= 160; ++i) {
    // Of the 20 values one disturbs, twelve draw (1 to 12) and seven watch (13 to 19).
    int what = random.Range(0, 20);
    what == 0 ? Disturb() : what < 13 ? Draw() : Watch();
    Pass(random.Range(0, 5) * 0.1);
    RefuseReports();
    if (i % 20) continue;
    SetDelay(0);
    // Six seconds without delay let everything outstanding arrive. The question about a report is
    // refused in between, because it could come at any moment and lie over the screen.
    for (int half = 0; half < 12; ++half) Pass(0.5), RefuseReports();
    // The dice decide who is at the board just now, so a round without both is left out instead of
    // counted as a failure.
    if (!ann.Shows(UIUserType::Drawing) || !bob.Shows(UIUserType::Drawing)) continue;
    EXPECT_EQ(PageOf(ann), PageOf(bob)) << "after " << i;
    ++compared;
  }
  // There are eight rounds, at 20, 40 and so on up to 160. At least three must really have
  // compared the pages, or the test could pass without checking anything.
  EXPECT_GE(compared, 3);
}
