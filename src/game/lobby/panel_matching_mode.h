/*
 * Declares a dropdown for the mode of a game, with the list inside it and the rows of that list.
 * PanelMatchingMode passes the contents type to the scroll view, which makes one element for each
 * mode, and a row shows the name of its element's mode. The choice ends up in SelectedMode, where
 * other code can read it.
 */
#pragma once
#include "engine/canvas/button.h"
#include "engine/canvas/text.h"
#include "rules/design/type_design.h"
#include "ui/list/recycled_scroll_view.h"
#include "ui/widgets/panel_popover.h"

namespace Game {

struct MatchingModeElement : Tavi::RecycledScrollViewElement {
  explicit MatchingModeElement(TypeDesign::MatchingMode mode) : Mode(mode) {}
  // The mode's number is the id, so the same mode has the same id after a refresh.
  Tavi::ElementId GetIdentifier() const override { return std::int64_t(Mode); }
  TypeDesign::MatchingMode Mode;
};

class MatchingModeElementUI : public Tavi::RecycledScrollViewElementUI {
 public:
  FIELDS(RecycledScrollViewElementUI, text, button)
  void OnCreate() override;

 private:
  void Set(const Tavi::ElementPtr& newElement) override;

  Engine::Child<Engine::Text> text;
  Engine::Child<Engine::Button> button;
};

// The modes in which a game can be played, such as one on one.
class ScrollViewMatchingMode : public Tavi::SimpleRecycledScrollViewAdapter<MatchingModeElement> {
 public:
  FIELDS(SimpleRecycledScrollViewAdapter<MatchingModeElement>)
  void Set(Packet::ContentsType newContentsType);

 private:
  void Request(bool refresh, Done onDone) override;

  Packet::ContentsType contentsType = Packet::ContentsType::Racing;
};

// Shows the chosen mode. A tap opens the list of all modes.
class PanelMatchingMode : public Tavi::PanelDropdown {
 public:
  FIELDS(PanelDropdown, scrollViewMatchingMode, text)
  void Set(Packet::ContentsType contentsType);
  void SelectMode(TypeDesign::MatchingMode mode);

  // Assigning this directly would leave the label unchanged; SelectMode sets both.
  TypeDesign::MatchingMode SelectedMode{};

 private:
  Engine::Child<ScrollViewMatchingMode> scrollViewMatchingMode;
  Engine::Child<Engine::Text> text;
  Engine::SerialSubscription disposables;
};

}  // namespace Game
