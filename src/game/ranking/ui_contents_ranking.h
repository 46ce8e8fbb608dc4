#pragma once
#include "game/character/interactable_object_base.h"
#include "game/ranking/ranking_panels.h"
#include "ui/ui.h"

namespace Game {

// All who play, by what they have reached, and below them the player.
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

// A board that shows them to whoever walks up to it.
class CharacterActionObjectContentsRanking : public InteractableObjectBase {
 public:
  FIELDS(InteractableObjectBase, contentsType)

  Type GetInteractionType() const override { return Type::ContentsRanking; }
  void DoInteraction() override;

 private:
  Packet::ContentsType contentsType{};
};

}  // namespace Game
