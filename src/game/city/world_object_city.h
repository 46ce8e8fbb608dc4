#pragma once
#include "engine/reactive_property.h"
#include "game/data/model/ranking_models.h"
#include "game/lobby/basketball_team.h"
#include "game/world/walked_world.h"

namespace Game {

class LandObject;

// The city, from which all ways lead.
class WorldObjectCity : public WalkedWorld {
 public:
  FIELDS(WalkedWorld)
  // None while the player is somewhere else.
  static WorldObjectCity* Current();

  Engine::Observable<Engine::Unit> InitPre() override;
  void InitPost() override;

  // For controls in the scene: back to a start point of the city, or to where a game master begins.
  void MoveToPlayerStartPoint();
  void MoveToGmStartPoint();

  // The plot with that number; none when the city hasn't got it.
  LandObject* GetLandObject(int id) const;
  // The one that a screen is about.
  Engine::ReactiveProperty<Engine::Ref<LandObject>> focusedLandObject;

  BasketBallTeam Team;

  ContentsRankingInfoStorageModel RankingInfoStorage;
  // The few names on the boards, unless they are on their way already; and when they came last.
  void SendRankingPreview(Packet::RankingContentsType type = {});
  double RankingPreviewTime() const { return rankingPreviewTime; }

 private:
  Engine::Observable<Engine::Unit> InitLandObjects();
  void OpenLobbyAgain();

  Engine::SerialSubscription rankingPreview;
  double rankingPreviewTime = 0;
};

}  // namespace Game
