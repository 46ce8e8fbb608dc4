/*
 * Declares the gesture screen with its lists, rows and elements. An element carries a design from
 * the list to the row that shows it, and back to the screen when it is tapped. Rows are reused, so
 * what belongs to a gesture is kept in the element and not in the row.
 */
#pragma once
#include "engine/canvas/button.h"
#include "engine/canvas/text.h"
#include "rules/design/appearance_design.h"
#include "ui/list/recycled_scroll_view.h"
#include "ui/ui.h"
#include "ui/widgets/image_dynamic.h"

namespace Game {

struct SocialMotionElement : Tavi::RecycledScrollViewElement {
  explicit SocialMotionElement(DesignPtr<SocialMotionDesign> design) : Design(std::move(design)) {}
  // The design's id identifies the element, so a list should hold each design once.
  Tavi::ElementId GetIdentifier() const override { return std::int64_t(Design->Id); }
  DesignPtr<SocialMotionDesign> Design;
};

class SocialMotionElementUI : public Tavi::RecycledScrollViewElementUI {
 public:
  FIELDS(RecycledScrollViewElementUI, button, imageIcon, m_textMotionName)
  void OnCreate() override;

 private:
  // Expects a `SocialMotionElement`, since it casts without a check.
  void Set(const Tavi::ElementPtr& newElement) override;

  Engine::Child<Engine::Button> button;
  Engine::Child<Tavi::ImageDynamic> imageIcon;
  Engine::Child<Engine::Text> m_textMotionName;
};

// A list of all gestures, or of those in one category.
class ScrollViewSocialMotion : public Tavi::SimpleRecycledScrollViewAdapter<SocialMotionElement> {
 public:
  FIELDS(SimpleRecycledScrollViewAdapter<SocialMotionElement>, category)

 private:
  void Request(bool refresh, Done onDone) override;

  TypeDesign::SocialMotionCategory category{};
};

// Lets the player choose a gesture. A tap plays it and closes the screen.
class UISocialMotion : public Tavi::UIUser {
 public:
  FIELDS(UIUser, rootScrollView, inputAction)

  void OnStart() override;

 private:
  void SendSocialAction(const SocialMotionElement& element);

  // May be left empty. The screen then opens without reacting to taps on lists.
  Engine::Ref<Engine::SceneObject> rootScrollView;
  std::string inputAction = "Assets/Local/Input/Walk.json";
};

}  // namespace Game
