/*
 * Plays a match on two phones, of which Bob's joins late, and checks that his player passes from
 * Ann's control to his own and that his moves then reach her phone.
 */
#include <gtest/gtest.h>

#include "basketball/shared_match.h"
#include "game/character/character_movement_default.h"
#include "game/data/model/model_manager.h"
#include "game/data/model/user_model.h"
#include "ui/ui_ids.h"

namespace {
struct LatePlayer : SharedMatch {
  LatePlayer() : SharedMatch(false) {}
};
}  // namespace

TEST_F(LatePlayer, JoinsTheirTeamWhenTheirPhoneHasLoaded) {
  constexpr double loading = 25;
  // The model manager belongs to the app that is current, so this has to come before Bob's index
  // is read.
  bob.app.MakeCurrent();
  int user = Game::ModelManager::Instance().GetUserModel().UserIdx;
  ann.Pass(loading);
  ASSERT_TRUE(MatchOf(ann)->FindPlayer(user)) << "Bob is missing";
  // Until Bob arrives, Ann's phone controls his player.
  EXPECT_TRUE(MatchOf(ann)->FindPlayer(user)->IsControllable());
  EXPECT_TRUE(Until([&] { return bob.Shows(Tavi::UIUserType::MatchingWaitingReenter); }));
  EndAttack();
  EXPECT_TRUE(Until([&] { return IsPlaying(bob) && !MatchOf(ann)->FindPlayer(user)->IsControllable(); }, 60));
  auto* mine = MatchOf(bob)->GetMatchPlayer();
  ASSERT_TRUE(mine);
  EXPECT_EQ(mine->UserIndex(), user);
  EXPECT_EQ(mine->IsHomeTeam, MatchOf(ann)->FindPlayer(user)->IsHomeTeam);
  // The checks above also used Ann's match, so Bob's app is made current again before his player
  // moves.
  bob.app.MakeCurrent();
  mine->Movement().MoveSimpleByPosition({0, 0, 12});
  EXPECT_TRUE(Until([&] { return MatchOf(ann)->FindPlayer(user)->Position().z > 11.5f; }, 3));
}
