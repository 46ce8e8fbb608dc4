#pragma once
#include "engine/reactive_property.h"
#include "game/data/model/ranking_models.h"
#include "game/lobby/basketball_team.h"
#include "game/world/walked_world.h"

namespace Game {

class LandObject;

// The city, from which players go to all other worlds.
class WorldObjectCity : public WalkedWorld {
 public:
  FIELDS(WalkedWorld)
  // Null while the player is somewhere else.
  static WorldObjectCity* Current();

  Engine::Observable<Engine::Unit> InitPre() override;
  void InitPost() override;

  // Moves the player back to a start point of the city, or to where game masters begin.
  void MoveToPlayerStartPoint();
  void MoveToGmStartPoint();

  // The plot with this number, or null if the city doesn't have it.
  LandObject* GetLandObject(int id) const;
  // The plot for which the player is looking at buildings in the shop.
  Engine::ReactiveProperty<Engine::Ref<LandObject>> focusedLandObject;

  BasketBallTeam Team;

  ContentsRankingInfoStorageModel RankingInfoStorage;
  // Updates the names on the ranking boards, unless an update is under way or the player is looking for a match.
  // `RankingPreviewTime` says when the last one arrived.
  void SendRankingPreview(Packet::RankingContentsType type = {});
  double RankingPreviewTime() const { return rankingPreviewTime; }

 private:
  Engine::Observable<Engine::Unit> InitLandObjects();
  void OpenLobbyAgain();

  Engine::SerialSubscription rankingPreview;
  double rankingPreviewTime = 0;
};

}  // namespace Game
