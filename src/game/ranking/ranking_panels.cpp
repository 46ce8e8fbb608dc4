/*
 * Draws ranking rows and fills two lists: the games that have a ranking, and the players in one of
 * them. The lists send nothing to the server. Request builds its elements from the enum or from
 * the rankings stored in the city, and the element UIs cast each element back to its own type to
 * show it.
 */
#include "game/ranking/ranking_panels.h"

#include <algorithm>

#include "engine/render/rich_text.h"
#include "engine/text_format.h"
#include "game/ranking/ranking_requests.h"
#include "rules/design/design_table.h"
#include "rules/design/type_design.h"

namespace Game {

using Engine::Format;

// An index outside the list hides all the objects, which PanelUserRanking::Set uses for ranks
// without a medal.
static void ShowOne(const std::vector<Engine::Ref<Engine::SceneObject>>& objects, int index) {
  for (int i = 0; i < int(objects.size()); ++i)
    if (objects[std::size_t(i)]) objects[std::size_t(i)]->SetActive(i == index);
}

static void SetText(const Engine::Ref<Engine::Text>& text, const std::string& value) {
  if (text) text->SetText(value);
}

void PanelUserRanking::Set(const ContentsRankingUserInfoModel* model) {
  constexpr int own = 0, others = 4;
  int rank = model ? model->Ranking : 0;
  bool hasMedal = rank > 0 && rank < others;
  // Rank 0 is tested first, which also keeps a null model from being read. The player's own row
  // comes before the medals, so it gets background 0 even at rank 1. Otherwise ranks 1 to 3 use
  // their own number, and rank 7 is capped to 4.
  ShowOne(m_imageBackground, rank == 0 ? others : model->IsMine ? own : std::min(rank, others));
  // Rank 1 shows icon 0. Rank 0 gives -1 and so shows none.
  ShowOne(imageRankingIcons, rank - 1);
  if (m_profileImage) m_profileImage->SetActive(rank != 0);
  // The medal stands in for the number, so the number is hidden for ranks 1 to 3.
  if (textRank) textRank->Object().SetActive(!hasMedal);
  SetText(textRank, rank == 0 ? "" : std::to_string(rank));
  SetText(textNickName, model ? Engine::WithoutTags(model->Name) : GetString("ui_contents_ranking_no_info"));
  // A row with an empty name is a filler for a free place, so it shows its rank but no score. A
  // rank other than 0 implies a model.
  SetText(textScore, rank == 0 || model->Name.empty() ? "" : Format("{0: 0,0}", model->Score));
}

// ---------- the list of rankings ----------

void ContentsListElementUI::OnCreate() { ClickBy(*button); }

// Searches backwards through the mapping from contents to rankings. The first contents type that
// maps to this ranking gives the name, and without a match the name is empty.
static std::string NameOf(Packet::RankingContentsType ranked) {
  for (auto type : Packet::EnumValuesContentsType())
    if (ContentsRankingInfoStorageModel::ContensTypeToRankingType(type) == ranked)
      return TypeDesign::GetContentsName(type);
  return "";
}

void ContentsListElementUI::Set(const Tavi::ElementPtr& newElement) {
  textContentsName->SetText(NameOf(static_cast<ContentsListElement&>(*newElement).Type));
}

void ContentsListElementUI::OnSelected(bool selected) {
  RecycledScrollViewElementUI::OnSelected(selected);
  if (ImageSelect) ImageSelect->SetActive(selected);
}

void ScrollViewContentsList::Request(bool refresh, Done onDone) {
  std::vector<std::shared_ptr<ContentsListElement>> elements;
  // A refresh delivers the whole list, so a request for more adds nothing.
  if (refresh)
    for (auto type : Packet::EnumValuesRankingContentsType())
      elements.push_back(std::make_shared<ContentsListElement>(type));
  onDone(std::move(elements), true);
}

// ---------- the ranking ----------

Tavi::ElementId ContentsRankingElement::GetIdentifier() const {
  // The name comes last, since it may contain spaces itself. Rank 1 with score 500 for another
  // player named Ann gives "1 500 0 Ann".
  return Format("{0} {1} {2} {3}", UserData.Ranking, UserData.Score, int(UserData.IsMine), UserData.Name);
}

void ContentsRankingElementUI::Set(const Tavi::ElementPtr& newElement) {
  panelUserRanking->Set(&static_cast<ContentsRankingElement&>(*newElement).UserData);
}

void ScrollViewContentsRanking::Set(Packet::RankingContentsType type, ContentsRankingType newRankingType) {
  contentsType = type;
  rankingType = newRankingType;
  View->Refresh(false);
}

void ScrollViewContentsRanking::Request(bool refresh, Done onDone) {
  std::vector<std::shared_ptr<ContentsRankingElement>> elements;
  // Outside the city, or before a ranking has arrived, the list is simply empty.
  auto* ranking = refresh ? RankingOf(contentsType) : nullptr;
  if (auto* rows = ranking ? ranking->GetRanking(rankingType) : nullptr)
    for (auto& row : *rows) elements.push_back(std::make_shared<ContentsRankingElement>(row));
  // Players who share a rank keep the order in which they are stored.
  std::ranges::stable_sort(elements, {}, [](auto& element) { return element->UserData.Ranking; });
  onDone(std::move(elements), true);
}

}  // namespace Game
