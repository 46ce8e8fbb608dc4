/*
 * Lets the player choose one of the modes that TypeDesign offers for a kind of contents. Set picks
 * a default and refreshes the list; a tap on a row then updates SelectedMode and the label, and
 * hides the list.
 */
#include "game/lobby/panel_matching_mode.h"

namespace Game {

void MatchingModeElementUI::OnCreate() { ClickBy(*button); }

void MatchingModeElementUI::Set(const Tavi::ElementPtr& newElement) {
  text->SetText(TypeDesign::GetMatchingModeName(static_cast<MatchingModeElement&>(*newElement).Mode));
}

void ScrollViewMatchingMode::Set(Packet::ContentsType newContentsType) {
  contentsType = newContentsType;
  View->Refresh();
}

void ScrollViewMatchingMode::Request(bool refresh, Done onDone) {
  std::vector<std::shared_ptr<MatchingModeElement>> elements;
  if (refresh)
    for (auto mode : TypeDesign::GetMatchingModes(contentsType))
      elements.push_back(std::make_shared<MatchingModeElement>(mode));
  onDone(std::move(elements), true);
}

void PanelMatchingMode::Set(Packet::ContentsType contentsType) {
  // The first mode is the default, so the contents type must have at least one.
  SelectMode(TypeDesign::GetMatchingModes(contentsType).front());
  scrollViewMatchingMode->Set(contentsType);
  // Replaces the previous subscription, so a second Set doesn't make each tap count twice.
  disposables = scrollViewMatchingMode->View->OnClickAsObservable().Subscribe([this](const Tavi::ElementPtr& element) {
    SelectMode(static_cast<MatchingModeElement&>(*element).Mode);
    Hide();
  });
}

void PanelMatchingMode::SelectMode(TypeDesign::MatchingMode mode) {
  SelectedMode = mode;
  text->SetText(TypeDesign::GetMatchingModeName(mode));
}

}  // namespace Game
