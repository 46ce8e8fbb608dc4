#pragma once
#include "game/character/interactable_object_base.h"
#include "game/ranking/ranking_panels.h"
#include "ui/ui.h"

namespace Game {

// Shows the ranking of a game, and below it the player's own place.
class UIContentsRanking : public Tavi::UIUser {
 public:
  FIELDS(UIUser, m_scrollViewContentsList, m_scrollViewRanking, m_panelMyRanking)

  void Set(Packet::RankingContentsType type);
  void Select(Packet::RankingContentsType type);
  void OnStart() override;

 private:
  Engine::Ref<ScrollViewContentsList> m_scrollViewContentsList;
  Engine::Ref<ScrollViewContentsRanking> m_scrollViewRanking;
  Engine::Ref<PanelUserRanking> m_panelMyRanking;
  Engine::SerialSubscription disposable;
};

// Opens the ranking for players who walk up to a board.
class CharacterActionObjectContentsRanking : public InteractableObjectBase {
 public:
  FIELDS(InteractableObjectBase, contentsType)

  Type GetInteractionType() const override { return Type::ContentsRanking; }
  void DoInteraction() override;

 private:
  Packet::ContentsType contentsType{};
};

}  // namespace Game
