/*
 * Shows the chosen option as a caption and builds the list of options anew at each opening. Left
 * clicks and the submit key meet in `OnSubmit`, which opens or closes the list. Choosing an option
 * goes through `SetValue`, which updates the caption and then tells subscribers, before the list
 * is destroyed. `list` is also what says whether the control is open.
 */
#include "engine/canvas/drop_down.h"

#include "engine/canvas/button.h"
#include "engine/canvas/canvas.h"
#include "engine/canvas/image.h"
#include "engine/canvas/stack.h"
#include "engine/canvas/text.h"
#include "engine/canvas/theme.h"
#include "engine/rect_transform.h"
#include "engine/scene_object.h"

namespace Engine {

std::string DropDown::SelectedText() const {
  // `value` isn't limited to the options when it is set, so it is checked here. With three
  // options, -1 or 3 gives an empty text.
  return value >= 0 && value < int(options.size()) ? options[std::size_t(value)] : "";
}

void DropDown::ShowChosen() {
  if (auto* label = Object().GetInTree<Text>()) label->SetText(SelectedText());
}

void DropDown::SetValue(int number) {
  // Choosing the current option again sends no event.
  if (number == value) return;
  value = number;
  ShowChosen();
  changed.OnNext(value);
}

void DropDown::OnPointerClick(PointerEvent& event) {
  if (event.button == PointerButton::Left) OnSubmit();
}

void DropDown::OnSubmit() {
  if (IsPresent() && IsInteractable()) IsOpen() ? Close() : Open();
}

void DropDown::OnDisable() {
  Selectable::OnDisable();
  // The list is a child of the canvas, not of this object, so it has to be closed explicitly.
  Close();
}

// The list lies directly on the canvas, since graphics that come after the control would otherwise cover it. An
// invisible button behind the list closes it.
void DropDown::Open() {
  auto* canvas = Object().GetInParents<Canvas>();
  if (!canvas || IsOpen()) return;
  list = SceneObject::Create("options", &canvas->Object());
  list->Add<RectTransform>().Stretch();
  list->Add<TouchArea>();
  auto& around = list->Add<Button>();
  around.Clicked().Subscribe([this] { Close(); }).AddTo(around);
  auto size = Object().Rect()->Size();
  auto& panel = SceneObject::Create("panel", list);
  auto& rect = panel.Add<RectTransform>();
  rect.SetPivot({0, 1});
  // One row for each option, as large as the control: five options on a control of 200 by 40 give
  // a panel of 200 by 200.
  rect.SetSize({size.x, float(options.size()) * size.y});
  panel.SetPosition(Object().Rect()->WorldCorners()[0]);
  auto& face = panel.Add<Image>();
  face.radius = Theme::Radius;
  face.shadow = Theme::Gap;
  panel.Add<VerticalLayout>();
  for (int i = 0; i < int(options.size()); ++i) {
    auto& option = SceneObject::Create(options[std::size_t(i)], &panel).Add<Button>();
    // This sets the size, the accent colour and a white caption made from the name, so the list's
    // own values must come after it.
    option.OnMadeForField();
    option.Object().Rect()->SetSize(size);
    option.Object().Get<Image>()->SetColor(i == value ? Theme::Mist : Theme::Paper);
    auto& caption = *option.Object().GetInTree<Text>();
    caption.SetText(options[std::size_t(i)]);
    caption.SetColor(Theme::Ink);
    option.Clicked()
        .Subscribe([this, i] {
          SetValue(i);
          Close();
        })
        .AddTo(option);
  }
}

void DropDown::Close() {
  if (list) list->Destroy();
  // Cleared here so that `IsOpen` is false at once.
  list = nullptr;
}

void DropDown::OnMadeForField() {
  Selectable::OnMadeForField();
  Object().Rect()->SetSize(Theme::ControlSize);
  ShowAsPaper();
  auto& caption = SceneObject::Create("text", &Object()).Add<Text>();
  caption.OnMadeForField();
  caption.Object().Rect()->Stretch({Theme::Margin, 0}, {Theme::Margin, 0});
  auto& arrow = SceneObject::Create("arrow", &Object()).Add<Text>();
  arrow.OnMadeForField();
  arrow.Object().Rect()->Stretch({Theme::Margin, 0}, {Theme::Margin, 0});
  arrow.SetSize(Theme::TextSize * 0.7f);
  arrow.SetAlignment(TextAlign::End);
  arrow.SetColor(Theme::Quiet);
  arrow.SetText("▼");
}

}  // namespace Engine
