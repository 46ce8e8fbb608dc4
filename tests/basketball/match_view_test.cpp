/*
 * Checks what the player sees and hears in a match: the marks at the screen's edge, the cameras,
 * the motions, the faces and the sounds. The tests put players into a place or a state directly,
 * let frames pass, and then look at the camera, the animator or the materials. Effects that need
 * time are awaited with a limit, while a change that must happen at once is checked without a
 * frame in between.
 */
#include <cmath>
#include <optional>

#include "basketball/match_fixture.h"
#include "core/constant.h"
#include "core/virtual_camera_manager.h"
#include "engine/camera.h"
#include "engine/scene.h"
#include "engine/world/skinned_mesh.h"
#include "game/basketball/screens/panel_basketball_navigation.h"
#include "game/character/character_movement_default.h"
#include "game/character/look/character_appearance.h"

using Ceremony = Game::StateCeremonyInfo::Type;
using State = Game::BasketBallCharacterStateType;

TEST_F(CalmMatch, TheScreensEdgeShowsWhereHiddenPlayersAre) {
  auto& eye = Engine::Camera::Main()->Object();
  // Puts the mate at an offset seen from the camera (x to its right, z ahead) and returns where
  // the mark named "mate" is on the panel, or nothing if no such mark is active.
  auto placeOf = [&](Engine::Vector3 by) -> std::optional<Engine::Vector3> {
    mate.Movement().MoveSimpleByPosition(eye.Position() + eye.Rotation() * by);
    game.Frames(2);
    for (auto* each : Engine::Scenes::Current().FindAll<Game::PanelBasketBallNavigationElement>())
      if (each->Object().IsActive() && each->Object().Name() == "mate") return each->Object().LocalPosition();
    return {};
  };
  // The other players go, so that the mate is the one who can be out of sight.
  for (auto* player : match.GetPlayers())
    if (player != &mine && player != &mate) player->Object().SetActive(false);
  EXPECT_FALSE(placeOf({0, 0, 8})) << "in sight";
  for (float side : {-1.f, 1.f})
    for (float ahead : {6.f, -6.f}) {
      auto place = placeOf({side * 14, 0, ahead});
      ASSERT_TRUE(place.has_value()) << side << " " << ahead;
      // The mark has to be on the player's side: for side -1 and ahead -6 its x must be negative.
      // A point behind the camera is mirrored when it is projected, so using the projection as it
      // is would put the mark on the wrong side.
      EXPECT_GT(place->x * side, 0) << "also behind the camera";
    }
}

TEST_F(CalmMatch, TheCameraShowsTheWholeCourtAndTheScorer) {
  auto isSeen = [](const Engine::Vector3& point) {
    // Points behind the camera can also land between 0 and 1 in x and y, so z has to be positive
    // as well.
    auto in = Engine::Camera::Main()->WorldToViewport(point);
    return in.z > 0 && in.x > 0 && in.x < 1 && in.y > 0 && in.y < 1;
  };
  mine.Movement().MoveSimpleByPosition({0, 0, 0.8f});
  game.Frames(5);
  EXPECT_TRUE(isSeen(mine.Position()));
  EXPECT_TRUE(isSeen({0, 0, 6.5f}));
  EXPECT_TRUE(game.Sees("stick"));

  opponent.Movement().MoveSimpleByPosition({0, 0, 6});
  mine.Movement().MoveSimpleByPosition({-1.5f, 0, 4.7f});  // between the scorer and the camera's usual place
  // PlayGoalEffect is told the kind of goal and the team but not the player, so the ball has to
  // name the scorer beforehand.
  ball.LastOwnedCharacter = opponent;
  match.PlayGoalEffect(Game::BasketBallGoalEffect::ThreePoint, opponent.IsHomeTeam);
  game.Pass(1.5);
  auto xOf = [](auto& player) { return Engine::Camera::Main()->WorldToViewport(player.Position()).x; };
  // 0.5 is the middle of the screen. The scorer may be 0.05 away from it, and the player who stood
  // in the way has to be more than 0.2 away.
  EXPECT_NEAR(xOf(opponent), 0.5, 0.05);
  EXPECT_GT(std::abs(xOf(mine) - 0.5f), 0.2f) << "nobody stands in front of them";
  EXPECT_FALSE(game.Sees("stick"));
}

// Another player's dunk shakes the camera. The player's own dunk is shown from near the rim.
TEST_F(CalmMatch, ADunkIsSeenAndFelt) {
  auto& cameras = Tavi::VirtualCameraManager::Instance();
  auto isWatchedBy = [&](Tavi::VirtualCameraType type) { return cameras.Current()->Type == type; };
  // Starts a dunk without the buttons. Both infos are cleared first, so that nothing is left of an
  // earlier shot when the state begins.
  auto dunk = [&](Game::BasketBallCharacterStateMachine& player) {
    constexpr int shot = 6;
    player.Movement().MoveSimpleByPosition({0, 0, 2});
    game.Frames(2);
    player.ShootInfo.Clear();
    player.ShootFakeInfo.Clear();
    player.ShootInfo.UserIndex = player.UserIndex();
    player.ShootInfo.ShootDesign = Game::DesignManager::GetBasketBallShootDesign(shot);
    player.ChangeState(State::ShootPhase1);
  };
  auto& eye = Engine::Camera::Main()->Object();
  auto steady = eye.Rotation();
  opponent.IsSimulator = true;  // without a ball, the referee would refuse
  dunk(opponent);
  opponent.ShootInfo.IsSetResponse = true;
  // The shake has to start within 2 s and to end at exactly the old rotation, so that it leaves no
  // drift behind. The usual camera stays in charge meanwhile.
  EXPECT_TRUE(game.WaitUntil([&] { return eye.Rotation() != steady; }, 2));
  EXPECT_TRUE(isWatchedBy(Tavi::VirtualCameraType::Default));
  EXPECT_TRUE(game.WaitUntil([&] { return eye.Rotation() == steady; }, 1));
  dunk(mine);
  // No frame has passed since the dunk began, so entering the state has to switch the camera
  // itself.
  EXPECT_TRUE(isWatchedBy(Tavi::VirtualCameraType::BasketBallDunk));
  EXPECT_TRUE(game.WaitUntil([&] { return isWatchedBy(Tavi::VirtualCameraType::Default); }, 2));

  mine.IsSimulator = true;
  dunk(mine);
  mine.ShootInfo.IsSetResponse = true;
  // The block is set after the answer to the shot, while the dunk is still running.
  mine.ShootInfo.SetShootBlocked();
  EXPECT_TRUE(game.WaitUntil([&] { return isWatchedBy(Tavi::VirtualCameraType::BasketBallDunkBlocked); }, 1));
  mine.ChangeState(State::PassReceive);
  EXPECT_TRUE(isWatchedBy(Tavi::VirtualCameraType::Default)) << "who gets the ball plays on";
}

TEST_F(CalmMatch, AnActionRightAfterAnotherHasItsOwnMotion) {
  // Both actions begin within one frame. The animator must show the catch after it, and not stay
  // with the idle motion that was asked for first.
  mine.Idle(true, true);
  mine.CatchLooseBall(false);
  game.Frame();
  EXPECT_EQ(mine.Object().GetInTree<Engine::Animator>()->CurrentState(), "CatchHigh");
}

TEST_F(CalmMatch, APlayerWhosePassIsInterceptedLowersTheirArms) {
  auto motion = [&] { return mine.Object().GetInTree<Engine::Animator>()->CurrentState(); };
  // A receiver can learn of the interception in two ways: the flag is set while the mate still
  // owns the ball, or the ball already belongs to an opponent and the flag is still false.
  for (bool hasLeftTheHands : {false, true}) {
    // The previous round has left the flag set, so the owner and the flag are both put back.
    ball.Own(mate, false);
    mine.PassInfo.PasserCharacter = mate;
    mine.PassInfo.IsIntecepted = false;
    mine.ChangeState(State::PassReceive);
    game.Pass(0.2);
    EXPECT_EQ(motion(), "PassReceiveReady");
    if (hasLeftTheHands)
      ball.Own(opponent, false);
    else
      mine.PassInfo.IsIntecepted = true;
    game.Pass(0.5);
    EXPECT_NE(motion(), "PassReceiveReady") << hasLeftTheHands;
  }
}

TEST_F(CalmMatch, CelebratingPlayersClapAndSmile) {
  // Looks the texture up anew at each call, because the test compares the mouth before, during and
  // after the celebration.
  auto mouth = [&] {
    auto& body = *mine.Object().Find("body")->Get<Engine::SkinnedMesh>();
    return body.GetMaterial(Game::PlayerFace).GetTexture(Tavi::Constant::Shader::Property::CharacterMouthTexture);
  };
  auto own = mouth();
  mine.Ceremony(Ceremony::Goal, 1);
  EXPECT_TRUE(game.WaitUntil([&] { return game.Hears("Clap") && mouth() != own; }, 1));
  mine.Idle(true, true);
  EXPECT_TRUE(game.WaitUntil([&] { return mouth() == own; }, 1));
}

TEST_F(CalmMatch, VictoriesAndDefeatsAreHeard) {
  for (auto [ceremony, sound] : {std::pair(Ceremony::Victory, "Cheer"), std::pair(Ceremony::Lose, "Sigh")}) {
    mine.Ceremony(ceremony, 1);
    EXPECT_TRUE(game.WaitUntil([&] { return game.Hears(sound); }, 1.5f)) << sound;
  }
}
