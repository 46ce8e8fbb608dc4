/*
 * Declares the list from which a player picks a position: the data of a row, its widget and the
 * adapter that makes the rows.
 */
#pragma once
#include "engine/canvas/button.h"
#include "engine/canvas/text.h"
#include "game/data/model/contents_models.h"
#include "ui/list/recycled_scroll_view.h"

namespace Game {

struct TeamPositionElement : Tavi::RecycledScrollViewElement {
  explicit TeamPositionElement(ContentsPair info) : Info(info) {}
  static Tavi::ElementId IdOf(ContentsPair info);
  // Derived from the pair alone, so an element that is made anew for the same position has the
  // same id, and `SelectById` needs no pointer to it.
  Tavi::ElementId GetIdentifier() const override { return IdOf(Info); }
  ContentsPair Info;
};

class TeamPositionElementUI : public Tavi::RecycledScrollViewElementUI {
 public:
  FIELDS(RecycledScrollViewElementUI, textPosition, panelSelected, button)
  void OnCreate() override;
  void OnSelected(bool selected) override;

 private:
  void Set(const Tavi::ElementPtr& newElement) override;

  Engine::Child<Engine::Text> textPosition;
  // Optional: `OnSelected` checks it, while the text and the button are used without a check.
  Engine::Ref<Engine::SceneObject> panelSelected;
  Engine::Ref<Engine::Button> button;
};

// The positions of a game, for the player to choose from.
class ScrollViewTeamPosition : public Tavi::SimpleRecycledScrollViewAdapter<TeamPositionElement> {
 public:
  FIELDS(SimpleRecycledScrollViewAdapter<TeamPositionElement>)
  void Set(Packet::ContentsType newContentsType, TypeDesign::ContentsPosition position);

 private:
  void Request(bool refresh, Done onDone) override;

  Packet::ContentsType contentsType = Packet::ContentsType::Main;
};

}  // namespace Game
