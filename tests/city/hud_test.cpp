/*
 * Uses the city's screen as a player would, with fingers, wheel and keys, and checks what happens
 * to the player, camera, chat, icons, clock and popups. Each test starts its own session and
 * enters the city. Positions and distances are compared before and after an input, mostly with
 * some time in between for the movement to take effect. Two tests add objects of their own to the
 * scene: a thing to interact with and a panel with a camera.
 */
#include <gtest/gtest.h>

#include "core/ui_events.h"
#include "engine/camera.h"
#include "engine/local_time.h"
#include "engine/rect_transform.h"
#include "engine/render/texture.h"
#include "engine/rig/virtual_camera.h"
#include "engine/scene.h"
#include "engine/scene_object.h"
#include "engine/screen.h"
#include "game/character/character_object_default.h"
#include "game/character/interactable_object_base.h"
#include "game/data/model/interaction_icon_model.h"
#include "game/data/model/model_manager.h"
#include "game/screens/panel_render_target_camera.h"
#include "support/game.h"
#include "ui/list/scroll_rect_custom.h"
#include "ui/ui_ids.h"
#include "ui/ui_manager.h"

using Engine::Vector2;
using Game::PanelRenderTargetCamera;

namespace {

// A minimal thing to interact with, which is its own pivot for the icon and counts how often it is
// used.
class Chair : public Engine::Component, public Game::IInteractableObject {
 public:
  Engine::SceneObject* GetIconPivot() override { return &Object(); }
  Type GetInteractionType() const override { return Type::Chair; }
  void DoInteraction() override { ++uses; }
  Engine::SceneObject& GetSceneObject() override { return Object(); }
  int uses = 0;
};

}  // namespace

TEST(Hud, FingersWalkTurnZoomAndJump) {
  PlayedGame game;
  game.EnterCity();
  auto& player = game.See("Player");
  auto start = player.Position();
  auto stick = game.See("stick area").Rect()->WorldRect().Center();
  game.Drag(stick, stick + Vector2{0, 100}, 60);
  EXPECT_GT((player.Position() - start).Length(), 2) << "the stick walks";

  // The live camera has to be an orbit camera here, as the result of the cast is dereferenced
  // unchecked.
  auto& camera = *dynamic_cast<Engine::OrbitCamera*>(Engine::CameraRig::Current().Live());
  float before = camera.xAxis;
  auto middle = Engine::Screen::Current().Size() / 2;
  game.Drag(middle, middle + Vector2{200, 0});
  EXPECT_GT(camera.xAxis, before + 20) << "a swipe turns the camera";

  // Measured anew at each call, from the player's current place.
  auto distance = [&] { return (camera.Object().Position() - player.Position()).Length(); };
  float far = distance();
  game.Pinch(middle, 100, 300);
  game.Pass(0.3);
  EXPECT_LT(distance(), far - 0.5f) << "spreading fingers come closer";

  // The pinch has brought the camera closer, so the wheel is compared with the new distance.
  far = distance();
  game.TurnWheel(-1);
  game.Pass(0.3);
  EXPECT_GT(distance(), far + 0.3f);

  float ground = player.Position().y;
  game.Tap("jump");
  // Short enough to find the player still in the air.
  game.Pass(0.2);
  EXPECT_GT(player.Position().y, ground + 0.3f);
}

TEST(Hud, TypingDoesNotMoveThePlayer) {
  PlayedGame game;
  game.EnterCity();
  auto start = game.See("Player").Position();
  game.Tap("chat input");
  // The keys are held as well as typed, because walking follows held keys: the same w moves the
  // player further down, once the field is left.
  for (char key : {'w', ' '}) game.HoldKey(key);
  game.Type("w ");
  game.Pass(0.3);
  EXPECT_LT((game.See("Player").Position() - start).Length(), 0.01f);
  // Released first, so that the walk at the end can only come from the new key press.
  for (char key : {'w', ' '}) game.ReleaseKey(key);
  game.PressBackKey();
  game.Frame();
  EXPECT_TRUE(game.Shows(Tavi::UIUserType::CityMain)) << "the key leaves the field, not the game";
  game.HoldKey('w');
  game.Pass(0.5);
  EXPECT_GT((game.See("Player").Position() - start).Length(), 1);
}

TEST(Hud, TheChatShowsTheNewestMessageUnlessThePlayerReadsOlderOnes) {
  PlayedGame game;
  game.EnterCity();
  auto& list = *game.See("chat list").Get<Tavi::ScrollRectCustom>();
  auto say = [&](const char* text) {
    game.Tap("chat input");
    game.Type(text);
    game.PressKey(Engine::Key::Enter);
    game.Pass(0.3);
  };
  // A normalized position near 0 is the end of the list, where the newest message stands.
  auto isAtEnd = [&] { return list.NormalizedPosition().y < 0.01f; };
  // Nine messages make the list longer than its window. Otherwise the drag below could not move it
  // away from its end.
  for (int i = 0; i < 9; ++i) say("Is anybody here?");
  EXPECT_TRUE(isAtEnd());
  auto middle = list.Object().Rect()->WorldRect().Center();
  game.Drag(middle, middle - Vector2{0, 50});
  game.Pass(1);
  // A message that arrives while the list is scrolled away must not pull it back to the end.
  say("Yes, me!");
  EXPECT_FALSE(isAtEnd());
}

TEST(Hud, ThingsNearThePlayerHaveAButton) {
  PlayedGame game;
  game.EnterCity();
  auto& player = game.See("Player");
  auto& chair = Engine::SceneObject::Create("chair").Add<Chair>();
  chair.Object().SetPosition(player.Position() + Engine::Vector3{0, 2, 0});
  auto& icons = Game::ModelManager::Instance().InteractionIcons;
  icons.Show(&chair);
  // Showing the same thing again must not add a second icon: one tap counts as one use, and no
  // icon is left once the chair is destroyed.
  icons.Show(&chair);
  game.Frame();
  game.Tap("icon");
  EXPECT_EQ(chair.uses, 1);
  // Two metres to the left as the camera sees it, which brings the icon over the area of the
  // stick. The tap must reach the icon all the same.
  chair.Object().SetPosition(player.Position() - 2 * Engine::Camera::Main()->Object().Right());
  game.Frame();
  game.Tap("icon");
  EXPECT_EQ(chair.uses, 2) << "where the thumb looks for the stick, too";
  chair.Object().SetPosition(chair.Object().Position() + Engine::Vector3{0, 2.3f, 0});
  game.Frame();
  game.Tap("icon");
  EXPECT_EQ(chair.uses, 3) << "where the chat has room for more";

  auto& action = player.Get<Game::CharacterObjectDefault>()->Action();
  // No frame runs between this and the check, so the icon has to react to the action itself.
  action.Action(Packet::CharacterActionType::SocialAction, 0, nullptr, 0);
  EXPECT_FALSE(game.Sees("icon")) << "with busy hands";
  action.Action(Packet::CharacterActionType::None, 0, nullptr, 0);
  EXPECT_TRUE(game.Sees("icon"));

  chair.Object().Destroy();
  game.Frames(2);
  EXPECT_FALSE(game.Sees("icon")) << "it goes with its thing";
}

TEST(Hud, ASeatedPlayerIsToldWhyTheyDoNotWave) {
  PlayedGame game;
  game.EnterCity();
  // Refers to the observed value, not a copy, so it follows the player's later actions.
  auto& action = game.See("Player").Get<Game::CharacterObjectDefault>()->Action().CurrentAction();
  // Uses the seat directly instead of walking there and tapping its icon.
  Engine::Scenes::Current().FindFirst<Game::CharacterActionObject>()->DoInteraction();
  ASSERT_TRUE(game.WaitUntil([&] { return action.Value() == Packet::CharacterActionType::Sit; }));
  game.Tap("motions");
  ASSERT_TRUE(game.WaitUntil([&] { return game.CanTap("motion"); }));
  game.Tap("motion");
  EXPECT_TRUE(game.WaitUntil([&] { return game.Shows(Tavi::UIUserType::CityMain); }));
  // The chosen motion must not replace sitting. The player gets a notice instead.
  EXPECT_EQ(action.Value(), Packet::CharacterActionType::Sit);
  EXPECT_TRUE(game.Sees("UIChattingGMNotice"));
}

TEST(Hud, TheClockHasTwelveHours) {
  PlayedGame game;
  game.EnterCity();
  // Hours 0 and 12 both read as 12 and differ only in AM and PM, 9 is padded to 09, and 23 becomes
  // 11.
  for (auto [hour, shown] : {std::pair{0, "AM  12:05"}, {9, "AM  09:05"}, {12, "PM  12:05"}, {23, "PM  11:05"}}) {
    // The hour is copied into the function, which is kept as the clock's source after this
    // statement.
    Engine::LocalTime::SetSource([hour = hour] {
      Engine::LocalTime time;
      time.hour = hour;
      time.minute = 5;
      return time;
    });
    game.Frame();
    EXPECT_EQ(game.Read("time"), shown);
  }
}

TEST(Hud, ACamerasPictureFillsTheScreen) {
  PlayedGame game;
  game.EnterCity();
  auto& screen = Engine::SceneObject::Create("screen");
  screen.Add<Engine::Canvas>();
  // The canvas is laid out 640 units wide whatever the screen's size. The image is therefore
  // measured in these units below, and the camera's texture in screen pixels.
  screen.Add<Engine::CanvasScaler>().referenceResolution = {640, 360};
  auto& image = Engine::SceneObject::Create("m_renderTargetImage", &screen).Add<Engine::RawImage>();
  image.Object().Add<Engine::RectTransform>();
  auto& camera = Engine::SceneObject::Create("m_renderTargetCamera", &screen).Add<Engine::Camera>();
  screen.Add<PanelRenderTargetCamera>();
  game.Frame();
  Tavi::ExecuteEventsCustom::Show(screen);
  // Showing the panel gives the camera a texture that the image shares. Losing focus keeps it, and
  // hiding takes it from both.
  ASSERT_TRUE(camera.target);
  EXPECT_EQ(camera.target->Width(), Engine::Screen::Current().Width());
  EXPECT_EQ(image.GetTexture(), camera.target);
  EXPECT_EQ(image.Object().Rect()->Size().x, 640);
  Tavi::ExecuteEventsCustom::Blur(screen);
  EXPECT_TRUE(camera.IsPresent()) << "under a popup, too";
  Tavi::ExecuteEventsCustom::Hide(screen);
  EXPECT_FALSE(camera.IsPresent() || camera.target || image.GetTexture());
}

TEST(Hud, TheGateWaitsUntilOtherPopupsAreClosed) {
  PlayedGame game;
  game.EnterCity();
  auto home = game.See("Player").Position();
  auto standAt = [&](Engine::Vector3 place) {
    game.See("Player").SetPosition(place);
    game.Pass(0.5);
  };
  // The notice is already open when the player reaches the gate, so the gate's popup can only come
  // after it is closed.
  Tavi::UIManager::Instance().ShowPopupNotice("", "Read me").Subscribe();
  game.Frame();
  standAt(game.See("Gate_Basketball").Position());
  game.Tap("buttonOk");
  game.Pass(0.5);
  game.Tap("enter");
  ASSERT_TRUE(game.WaitUntil([&] { return game.Shows(Tavi::UIUserType::ContentsEnterPopup); }, 1));

  Tavi::UIManager::Instance().ShowPopupNotice("", "Read me, too").Subscribe();
  game.Frame();
  // The player leaves while a second notice covers the gate's popup. Once it is closed, the city's
  // screen must be in front again and not the popup of a gate that is far away.
  standAt(home);
  game.Tap("buttonOk");
  EXPECT_TRUE(game.WaitUntil([&] { return game.Shows(Tavi::UIUserType::CityMain); }, 1));
}
