#pragma once
#include "data/model/ranking_models.h"
#include "engine/reactive_property.h"
#include "flow/world/walked_world.h"

namespace Game {

class LandObject;

// The city, from which all ways lead.
class WorldObjectCity : public WalkedWorld {
 public:
  FIELDS(WalkedWorld)

  Engine::Observable<Engine::Unit> InitPre() override;
  void InitPost() override;

  void MoveToPlayerStartPoint();

  // The plot with that number; none when the city hasn't got it.
  LandObject* GetLandObject(int id) const;
  // The one that a screen is about.
  Engine::ReactiveProperty<Engine::Ref<LandObject>> focusedLandObject;

  ContentsRankingInfoStorageModel RankingInfoStorage;

 private:
  Engine::Observable<Engine::Unit> InitLandObjects();
};

}  // namespace Game
