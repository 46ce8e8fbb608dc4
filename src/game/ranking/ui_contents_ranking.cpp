/*
 * Runs the ranking screen that a board opens. DoInteraction pushes the screen and calls Set, which
 * requests the ranking and selects it once the answer is in. Clicks in the list of games go
 * straight to Select.
 */
#include "game/ranking/ui_contents_ranking.h"

#include "game/ranking/ranking_requests.h"
#include "ui/ui_ids.h"
#include "ui/ui_manager.h"

namespace Game {

void UIContentsRanking::OnStart() {
  UIUser::OnStart();
  m_scrollViewContentsList->View->OnClickAsObservable()
      .Subscribe([this](const Tavi::ElementPtr& element) { Select(static_cast<ContentsListElement&>(*element).Type); })
      .AddTo(this);
}

void UIContentsRanking::Set(Packet::RankingContentsType type) {
  auto show = [=, this] {
    Select(type);
    auto* ranking = RankingOf(type);
    if (!ranking) return;
    // Assigning replaces the previous subscription, so the panel follows one ranking at a time. A
    // null model shows the player as unranked.
    disposable = ranking->ChangedMyRanking.Observe().Subscribe([=, this] {
      auto& mine = ranking->MyRanking();
      m_panelMyRanking->Set(mine ? &*mine : nullptr);
    });
  };
  PacketHandlerWorld::RankingClient(type).Subscribe(show).AddTo(this);
}

void UIContentsRanking::Select(Packet::RankingContentsType type) {
  // The id must be built just as ContentsListElement::GetIdentifier does it, or no entry would
  // match.
  m_scrollViewContentsList->View->SelectById(std::int64_t(type), true);
  m_scrollViewRanking->Set(type, ContentsRankingType::Ranking);
}

void CharacterActionObjectContentsRanking::DoInteraction() {
  using Tavi::UIManager, Tavi::UIUserType;
  auto type = ContentsRankingInfoStorageModel::ContensTypeToRankingType(contentsType);
  // Contents without a ranking have no type here, so the screen stays closed.
  if (type) UIManager::Instance().Push(UIUserType::ContentsRanking, true).Get<UIContentsRanking>()->Set(*type);
}

}  // namespace Game
