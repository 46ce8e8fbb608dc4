// The boards in the city that show the best players.
#pragma once
#include "core/ui_tween_handler.h"
#include "engine/bodies/trigger_handler.h"
#include "engine/pending_steps.h"
#include "game/ranking/ranking_panels.h"

namespace Game {

// One row of a board. It flips when its content changes.
class RankingObjectElementUI : public Engine::Component {
 public:
  FIELDS(Engine::Component, panelUserRanking, tweenHandler)
  // Returns whether the row flips.
  bool Set(const ContentsRankingUserInfoModel& newUserData);
  void OnCreate() override;

 private:
  Engine::Ref<PanelUserRanking> panelUserRanking;
  Engine::Ref<Tavi::UITweenHandler> tweenHandler;
  std::optional<ContentsRankingUserInfoModel> userData;
  Engine::PendingSteps turning;
};

// The area around a board. The board is kept up to date while the player is in it.
class RankingPreviewUpdateArea : public Engine::Component, public Engine::TriggerHandler {
 public:
  FIELDS(Engine::Component, m_type, m_updateInterval)
  bool HasReader() const { return isScheduleRegistered; }
  void OnTriggerEnter(Engine::ColliderBase* other) override;
  void OnTriggerExit(Engine::ColliderBase* other) override;
  void OnDestroy() override;

 private:
  Packet::RankingContentsType m_type{};
  float m_updateInterval = 10;
  bool isScheduleRegistered = false;
};

class PanelRankingObject : public Engine::Component {
 public:
  FIELDS(Engine::Component, type, area)
  void OnStart() override;

 private:
  void Show(const ContentsRankingUserInfoStorageModel& ranking);

  Packet::RankingContentsType type{};
  Engine::Ref<RankingPreviewUpdateArea> area;  // flipping rows are only heard inside it
};

}  // namespace Game
