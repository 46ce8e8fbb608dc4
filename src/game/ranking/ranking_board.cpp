/*
 * Keeps the city's ranking boards current. While the player stands in a board's area, the area
 * asks the city for the preview ranking at an interval. When the stored preview changes,
 * PanelRankingObject sorts it and hands one entry to each row, and rows whose content differs flip
 * to the new one.
 */
#include "game/ranking/ranking_board.h"

#include <algorithm>

#include "core/sound_triggers.h"
#include "engine/clock.h"
#include "engine/rect_transform.h"
#include "engine/scene.h"
#include "game/city/world_object_city.h"
#include "game/world/gates.h"
#include "game/world/world_manager.h"

namespace Game {

void RankingObjectElementUI::OnCreate() {
  if (!panelUserRanking) panelUserRanking = Object().Get<PanelUserRanking>();
  if (!tweenHandler) tweenHandler = Object().Get<Tavi::UITweenHandler>();
}

bool RankingObjectElementUI::Set(const ContentsRankingUserInfoModel& newUserData) {
  turning.CutShort();
  if (userData == newUserData || !panelUserRanking) return false;
  bool isFirst = !userData;
  userData = newUserData;
  // The text is swapped halfway through the flip: with an animation of 0.6 seconds, after 0.3. The
  // first content, or a row without a tween, has no delay and doesn't count as a flip.
  float half = tweenHandler && !isFirst ? tweenHandler->animationDuration / 2 : 0;
  if (half > 0) tweenHandler->StartTween(Object().Rect(), true);
  turning.Must(half, [this] { panelUserRanking->Set(&*userData); });
  return half > 0;
}

void PanelRankingObject::OnStart() {
  // `WorldObjectCity::Current` is still null, since a world only becomes the current one after all its objects have
  // started.
  auto* city = Engine::Scenes::Current().FindFirst<WorldObjectCity>();
  if (!city) return;
  auto& ranking = city->RankingInfoStorage.Get(type);
  // Skips the first value, so that only later changes redraw the board.
  ranking.ChangedPreviewRanking.Observe().Skip(1).Subscribe([&, this] { Show(ranking); }).AddTo(this);
}

void PanelRankingObject::Show(const ContentsRankingUserInfoStorageModel& ranking) {
  auto* list = ranking.GetRanking(ContentsRankingType::PreviewRanking);
  // Works on a copy, so sorting leaves the stored list as it was.
  auto best = list ? *list : ContentsRankingUserInfoStorageModel::Rows();
  std::ranges::stable_sort(best, {}, &ContentsRankingUserInfoModel::Ranking);
  auto rows = Object().GetAllInTree<RankingObjectElementUI>();
  bool turns = false;
  // Rows beyond the list get their place with an empty name: with three players and five rows, the
  // last two show places 4 and 5. The `|=` doesn't short-circuit, so each row is set even after
  // one has flipped.
  for (std::size_t i = 0; i < rows.size(); ++i)
    turns |= rows[i]->Set(i < best.size() ? best[i] : ContentsRankingUserInfoModel(int(i) + 1, "", 0));
  auto* sound = Object().Get<Tavi::SoundTrigger>();
  if (turns && sound && area && area->HasReader()) sound->Play();
}

static WorldObjectCity* City() { return WorldObjectCity::Current(); }

void RankingPreviewUpdateArea::OnTriggerEnter(Engine::ColliderBase* other) {
  auto* city = City();
  if (!city || !IsPlayer(other)) return;
  auto ask = [city, type = m_type] { city->SendRankingPreview(type); };
  // Asks at once only if the last preview is old enough. With an interval of 10 seconds and a
  // preview from 4 seconds ago, the player waits for the schedule, so walking in and out doesn't
  // flood the server.
  if (Engine::Clock::Current().Time() - city->RankingPreviewTime() >= m_updateInterval) ask();
  city->RegisterSchedule(m_updateInterval, this, ask);
  isScheduleRegistered = true;
}

void RankingPreviewUpdateArea::OnTriggerExit(Engine::ColliderBase* other) {
  auto* city = City();
  if (!city || !IsPlayer(other)) return;
  city->UnregisterSchedule(this);
  isScheduleRegistered = false;
}

void RankingPreviewUpdateArea::OnDestroy() {
  // The area may go while the player is still inside, with no exit event to end the schedule. The
  // city is looked up only while a WorldManager exists.
  if (auto* city = WorldManager::IsInstantiated() ? City() : nullptr) city->UnregisterSchedule(this);
}

}  // namespace Game
