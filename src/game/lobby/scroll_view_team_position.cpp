/*
 * Shows one row for each position of a game and keeps the chosen one selected. `Set` stores the
 * game before it refreshes the list, because `Request` reads it to build the rows, and selects a
 * row last, once there are rows to find. A click on a row goes back through the view that holds
 * it.
 */
#include "game/lobby/scroll_view_team_position.h"

#include "engine/scene_object.h"

namespace Game {

Tavi::ElementId TeamPositionElement::IdOf(ContentsPair info) {
  // Ids stay distinct while positions are from 0 to 99: game 2 with position 3 gives 203, but
  // position 100 would give 300, the id of game 3 with position 0.
  constexpr std::int64_t most = 100;  // positions in a game
  return std::int64_t(info.first) * most + std::int64_t(info.second);
}

void TeamPositionElementUI::OnCreate() {
  button->Clicked()
      .Subscribe([this] {
        if (!ScrollView()) return;
        ScrollView()->Click(Element());
        ScrollView()->SelectByElement(Element(), true);
      })
      .AddTo(this);
}

void TeamPositionElementUI::OnSelected(bool selected) {
  if (panelSelected) panelSelected->SetActive(selected);
}

void TeamPositionElementUI::Set(const Tavi::ElementPtr& newElement) {
  auto [contents, position] = static_cast<TeamPositionElement&>(*newElement).Info;
  textPosition->SetText(TypeDesign::GetContentsPositionName(contents, position));
}

void ScrollViewTeamPosition::Set(Packet::ContentsType newContentsType, TypeDesign::ContentsPosition position) {
  contentsType = newContentsType;
  View->Refresh();
  View->SelectById(TeamPositionElement::IdOf({contentsType, position}), true);
}

void ScrollViewTeamPosition::Request(bool refresh, Done onDone) {
  std::vector<std::shared_ptr<TeamPositionElement>> elements;
  auto [first, last] = TypeDesign::GetContentsPositionRange(contentsType);
  // Both ends of the range count.
  if (refresh && TypeDesign::GetContentsPositionCount(contentsType) > 0)
    for (int position = int(first); position <= int(last); ++position)
      elements.push_back(
          std::make_shared<TeamPositionElement>(ContentsPair{contentsType, TypeDesign::ContentsPosition(position)}));
  onDone(std::move(elements), true);
}

}  // namespace Game
