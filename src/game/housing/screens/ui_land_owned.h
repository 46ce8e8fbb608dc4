// The player's own lands.
#pragma once
#include "engine/canvas/button.h"
#include "game/housing/screens/land_panels.h"
#include "ui/list/recycled_scroll_view.h"
#include "ui/ui.h"

namespace Game {

// Keeps the number of owned lands in a button label, and opens the certification page or the list.
class UILandNftManagementPopup : public Tavi::UIUser {
 public:
  FIELDS(UIUser, m_landCertificationButton, m_landOwnedCheckButton, m_landOwnedButtonText)
  void OnStart() override;

 private:
  void UpdateOwnedLandCount();
  Engine::Child<Engine::Button> m_landCertificationButton, m_landOwnedCheckButton;
  Engine::Child<Engine::Text> m_landOwnedButtonText;
};

struct OwnedLandListElement : Tavi::RecycledScrollViewElement {
  explicit OwnedLandListElement(std::shared_ptr<LandModel> model) : model(std::move(model)) {}
  // The model's address serves as the identity, so a land keeps its id across refreshes as long as
  // the storage holds the same object. The shared pointer below keeps that address from being
  // reused while the element lives.
  Tavi::ElementId GetIdentifier() const override { return std::int64_t(model.get()); }
  std::shared_ptr<LandModel> model;
};

class OwnedLandListElementUI : public Tavi::RecycledScrollViewElementUI {
 public:
  FIELDS(RecycledScrollViewElementUI, m_icon, m_textTokenID, m_address, m_landGradeSelector, m_button)
  void OnCreate() override;

 private:
  void Set(const Tavi::ElementPtr& newElement) override;
  Engine::Child<LandIconPanel> m_icon;
  Engine::Child<Engine::Text> m_textTokenID, m_address;
  // Optional: Set skips the grade when a row has no selector.
  Engine::Ref<LandGradeSelector> m_landGradeSelector;
  Engine::Child<Engine::Button> m_button;
};

// Takes its elements from the land storage at each refresh, so it adds no state of its own.
class ScrollViewOwnedLandList : public Tavi::SimpleRecycledScrollViewAdapter<OwnedLandListElement> {
 public:
  FIELDS(SimpleRecycledScrollViewAdapter<OwnedLandListElement>)
  void OnStart() override;

 private:
  void Request(bool refresh, Done onDone) override;
};

class UILandOwnedListPopup : public Tavi::UIUser {
 public:
  FIELDS(UIUser, m_scrollView)
  void OnStart() override;

 private:
  Engine::Child<Tavi::RecycledScrollView> m_scrollView;
};

}  // namespace Game
