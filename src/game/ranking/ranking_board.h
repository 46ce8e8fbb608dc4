// The boards in the city that show the first few.
#pragma once
#include "core/ui_tween_handler.h"
#include "engine/bodies/trigger_handler.h"
#include "engine/pending_steps.h"
#include "game/ranking/ranking_panels.h"

namespace Game {

// One row: it turns over when it has something else to say.
class RankingObjectElementUI : public Engine::Component {
 public:
  FIELDS(Engine::Component, panelUserRanking, tweenHandler)
  // Whether it turns.
  bool Set(const ContentsRankingUserInfoModel& newUserData);
  void OnCreate() override;

 private:
  Engine::Ref<PanelUserRanking> panelUserRanking;
  Engine::Ref<Tavi::UITweenHandler> tweenHandler;
  std::optional<ContentsRankingUserInfoModel> userData;
  Engine::PendingSteps turning;
};

// Around a board: while the player is near enough to read it, it is kept up to date.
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
  Engine::Ref<RankingPreviewUpdateArea> area;  // from where its rows can be heard turning
};

}  // namespace Game
