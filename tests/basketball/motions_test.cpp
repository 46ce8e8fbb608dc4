// How players and the ball move during an action.
#include <algorithm>
#include <cmath>

#include "basketball/match_fixture.h"
#include "game/basketball/ball/ball_picture.h"
#include "game/character/character_movement_default.h"

using Engine::Distance, Engine::Vector3;
using State = Game::BasketBallCharacterStateType;

// Plays single actions and measures the joints, the head and the ball frame by frame. The three
// numbers are the shot designs that Shoot looks up.
class Motions : public CalmMatch {
 protected:
  static constexpr int FromTheLine = 1, Layup = 4, Dunk = 6;

  // The test answers in place of the server.
  void Shoot(int shot, const Vector3& from) {
    // The player is brought to rest at the starting place and gets 0.5 s to settle, so that the
    // last motion doesn't disturb the measurements. The answer is filled in after the state has
    // begun, since the infos are cleared before it.
    mine.IsSimulator = true;
    mine.Idle(true, true);
    mine.Movement().MoveSimpleByPosition(from);
    game.Pass(0.5);
    mine.ShootInfo.Clear();
    mine.ShootFakeInfo.Clear();
    mine.ShootInfo.ShootDesign = Game::DesignManager::GetBasketBallShootDesign(shot);
    mine.ChangeState(State::ShootPhase1);
    mine.ShootInfo.IsSetResponse = true;
    mine.ShootInfo.IsBlocked = false;
    mine.ShootFake(false);
  }
  Vector3 Joint(const std::string& name) const { return mine.Object().Find(name)->Position(); }
  // The point lies 0.2 along the head bone's own y axis, so it follows every nod and turn of the
  // head.
  Vector3 Face() const { return mine.Object().Find("Bip001 Head")->ToWorld({0, 0.2f, 0}); }
};

TEST_F(Motions, DunksAndLayupsEndInFrontOfTheHoop) {
  constexpr float net = 2.6f, board = 2.9f, hair = 0.3f;  // the heights of their lower edges, and of half a head
  constexpr float clearOfRim = 0.45f, clearOfBoard = -0.3f, slowTurn = 15;
  // Where the player starts, as an offset from the hoop: positive z is in front of it, and the
  // last case starts behind it.
  struct Case {
    int shot;
    Vector3 way;
  };
  Vector3 rim = match.WorldInfo()->RimCenterPosPlane;
  ball.Own(mate, false);
  for (auto& [shot, way] : std::vector<Case>{{Layup, {0, 0, 2}},
                                             {Layup, {1.9f, 0, 0.1f}},
                                             {Layup, {0.1f, 0, 0.2f}},
                                             {Dunk, {0, 0, 2}},
                                             {Dunk, {-1.3f, 0, 1.3f}},
                                             {Dunk, {0.1f, 0, 0.2f}},
                                             {Dunk, {-0.8f, 0, -1}}}) {
    SCOPED_TRACE(testing::Message() << "shot " << shot << " from " << way.x << ", " << way.z);
    Shoot(shot, rim + way);
    Vector3 forward = mine.Object().Forward();
    // The distances start at 9, far above the limits, and shrink to the closest approach. A head
    // that never gets high enough keeps the 9 and passes.
    float toRim = 9, toBoard = 9, turn = 0;
    while (!mine.Is(State::Idle)) {
      game.Frame();
      auto face = Face() - rim;
      // The distance counts once the top of the head is above the lower edge: a face at 2.4
      // reaches 2.7, which is beside the net (2.6) but still below the board (2.9).
      if (face.y + hair > net) toRim = std::min(toRim, std::hypot(face.x, face.z));
      if (face.y + hair > board) toBoard = std::min(toBoard, face.z);
      // This keeps the largest turn between two frames, not the sum, so a slow turn towards the
      // hoop is allowed and a sudden spin is not.
      turn = std::max(turn, Engine::Angle(forward, mine.Object().Forward()));
      forward = mine.Object().Forward();
    }
    EXPECT_GT(toRim, clearOfRim) << "the head passes through the net";
    EXPECT_GT(toBoard, clearOfBoard) << "the head passes through the board";
    EXPECT_LT(turn, slowTurn) << "the player spins round";
    // This also holds for the dunk that starts at z -1, behind the hoop.
    EXPECT_GT(mine.PlanePosition().z, rim.z) << "the player lands behind the hoop";
  }
}

TEST_F(Motions, BlockedPlayersFallWithoutAnotherJump) {
  constexpr float rise = 0.05f, drop = 0.15f;  // metres in a frame
  // The lower foot counts, so that a raised leg isn't taken for a jump.
  auto height = [&] { return std::min(Joint("Bip001 L Foot").y, Joint("Bip001 R Foot").y); };
  ball.Own(mate, false);
  for (auto [shot, moment] : std::vector<std::pair<int, double>>{{FromTheLine, 0.4}, {Dunk, 0.4}, {Dunk, 0.67}}) {
    SCOPED_TRACE(testing::Message() << "shot " << shot << " after " << moment);
    Shoot(shot, {0, 0, 2});
    game.Pass(moment);
    mine.ShootInfo.SetShootBlocked();
    // The block may take effect later in the shot, so the fall is measured from the moment the
    // state changes.
    ASSERT_TRUE(game.WaitUntil([&] { return mine.Is(State::ShootBlocked); }, 2));
    // Each frame is compared with the one before it: from 0.6 the foot may get to between 0.45 and
    // 0.65. The frame in which the state ends is measured too, so a jump into the next motion is
    // noticed.
    for (float before = height(); mine.Is(State::ShootBlocked); before = height()) {
      game.Frame();
      EXPECT_LT(height(), before + rise);
      EXPECT_GT(height(), before - drop);
    }
  }
}

TEST_F(Motions, ALongPassLeavesTheHandsBeforeTheFace) {
  constexpr float head = 0.28f;  // from the middle of the head to that of a ball that touches the face
  auto& picture = ball.Object().GetInTree<Game::BasketBallBallPicture>()->Object();
  mine.IsSimulator = true;
  mine.Movement().MoveSimpleByPosition({0, 0, 2});
  // The team-mates stand 9 m ahead, which makes the pass long, and the opponents 7 m to the side
  // of them.
  for (auto* player : match.GetPlayers())
    if (player != &mine) player->Movement().MoveSimpleByPosition({player->IsMyTeam(mine) ? 0.f : 7.f, 0, 11});
  for (float side : {0.f, 90.f, -90.f}) {
    SCOPED_TRACE(side);
    game.Pass(0.3);
    ball.Own(mine, false);
    mine.Object().SetRotation(Engine::Quaternion::FromEuler(0, side, 0));
    game.Pass(0.3);
    mine.Pass();
    mine.PassInfo.IsSetResponse = true;
    mine.PassInfo.TimerInterceptable.SetRemainingTimeSec(mine.PassInfo.InterceptableTime);
    float toFace = 9, behind = 0;
    while (mine.Is(State::Pass)) {
      game.Frame();
      // While the player owns the ball, its picture must keep clear of the face. Once it flies,
      // the picture must be where the ball itself is, or it would seem to stay behind.
      if (ball.IsOwned(mine)) toFace = std::min(toFace, Distance(picture.Position(), Face()));
      if (ball.Is(Game::BasketBallBallStateType::Pass))
        behind = std::max(behind, Distance(picture.Position(), ball.Object().Position()));
    }
    EXPECT_GT(toFace, head) << "the ball disappears in the head";
    EXPECT_LT(behind, 0.01f) << "the ball hangs in the air";
  }
}
