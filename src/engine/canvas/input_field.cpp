/*
 * Edits a text letter by letter and shows it with a caret. Typing, composing, erasing and
 * `SetText` all end in `Replace`, which validates the text, cuts it to the limit, sets the caret,
 * redraws, and fires `changed` if the text is new. `caret` and `composed` count letters, so they
 * have to go through `ByteOfLetter` before the UTF-8 text is cut. `Show` derives the labels from
 * this state, and has to run after the text, caret or focus changes.
 */
#include "engine/canvas/input_field.h"

#include <utility>

#include "engine/canvas/button.h"
#include "engine/canvas/event_system.h"
#include "engine/canvas/text.h"
#include "engine/canvas/theme.h"
#include "engine/rect_transform.h"
#include "engine/scene_object.h"
#include "engine/utf8.h"

namespace Engine {

void InputField::OnCreate() { Show(); }

void InputField::SetText(std::string value) {
  composed = 0;
  Replace(std::move(value), -1);
}

void InputField::Replace(std::string value, int newCaret) {
  if (validator) value = validator(value);
  if (characterLimit > 0) value = CutToUtf16(value, characterLimit);
  int end = LetterCount(value);
  caret = newCaret < 0 ? end : std::min(newCaret, end);
  // The caret may have moved even if the text is the same, so it is drawn again, but without an
  // event.
  if (value == text) return Show();
  text = std::move(value);
  Show();
  changed.OnNext(std::string(text));
}

Observable<std::string> InputField::Changed() const {
  // Reads `text` when somebody subscribes, not when `Changed` is called.
  return Observable<std::string>::Defer([this, later = changed.AsObservable()] { return later.StartWith(text); });
}

void InputField::SetPlaceholder(std::string value) {
  if (placeholder) placeholder->SetText(std::move(value));
}

void InputField::OnTyped(const std::string& typed) {
  if (!IsInteractable()) return;
  // Typed text replaces the syllable that was being composed.
  int start = caret - std::exchange(composed, 0);
  // With "abc", the caret at 2 and one unfinished letter, typing "X" starts at 1 and gives "aXc"
  // with the caret at 2 again.
  auto before = text.substr(0, ByteOfLetter(text, start)), after = text.substr(ByteOfLetter(text, caret));
  // Cuts what is typed to the room that is left, so that it never pushes out text behind the caret.
  int room = std::max(0, characterLimit - Utf16Length(before + after));
  auto taken = characterLimit > 0 ? CutToUtf16(typed, room) : typed;
  Replace(before + taken + after, start + LetterCount(taken));
}

void InputField::Compose(const std::string& syllable) {
  int start = caret - composed;
  OnTyped(syllable);
  // Measured by the caret, since the limit or the validator may have let through less than was
  // typed. An empty syllable removes the unfinished one and leaves 0.
  composed = std::max(0, caret - start);
}

void InputField::OnEditKey(EditKey key) {
  if (!IsInteractable()) return;
  int end = LetterCount(text);
  if (key == EditKey::Left) caret = std::max(0, caret - 1);
  if (key == EditKey::Right) caret = std::min(end, caret + 1);
  if (key == EditKey::Home) caret = 0;
  if (key == EditKey::End) caret = end;
  // The letter to erase, or -1 if the key only moves the caret. In "abc" with the caret at 2,
  // Backspace erases letter 1 and Delete letter 2.
  int from = key == EditKey::Backspace ? caret - 1 : key == EditKey::Delete ? caret : -1;
  if (from < 0 || from >= end) return Show();
  Replace(text.substr(0, ByteOfLetter(text, from)) + text.substr(ByteOfLetter(text, from + 1)), from);
}

void InputField::OnSubmit() {
  if (multiline) return OnTyped("\n");
  EventSystem::Current().Select(nullptr);  // closes a phone's keyboard
  submitted.OnNext(std::string(text));
  if (confirm) confirm->Click();
}

void InputField::OnSelect() {
  Selectable::OnSelect();
  focused = true;
  caret = LetterCount(text);
  Show();
  focusedEvent.OnNext({});
}

void InputField::OnDeselect(PointerEvent* cause) {
  focused = false;
  composed = 0;
  Show();
  Selectable::OnDeselect(cause);
}

// The part of a long line that is shown: as much as fits of the text before the caret, then of the text behind it.
static std::string PartThatFits(const Text& label, std::string line, int caret) {
  float room = label.Object().Rect() ? label.Object().Rect()->Size().x : 0;
  if (room <= 0) return line;
  // Drops letters at the front until the text fits up to the caret. If there is room for four
  // equally wide letters, "abcdef|gh" becomes "def|gh" here, and "def|" below.
  while (caret > 1 && label.WidthOf(line.substr(0, ByteOfLetter(line, caret))) > room) {
    line.erase(0, ByteOfLetter(line, 1));
    --caret;
  }
  for (int letters = LetterCount(line); letters > caret && label.WidthOf(line) > room;)
    line.erase(ByteOfLetter(line, --letters));
  return line;
}

void InputField::Show() {
  if (!textLabel) return;
  std::string shown = text;
  if (secret) {
    // One dot for each letter, so that the caret's position is valid in the dots, too.
    shown.clear();
    for (int i = LetterCount(text); i > 0; --i) shown += "•";
  }
  int end = focused ? caret : 0;
  // From here on, `end` includes the caret's mark, so that `PartThatFits` keeps it in view.
  if (focused) shown.insert(ByteOfLetter(shown, end++), "|");
  textLabel->SetWraps(multiline);
  textLabel->SetText(multiline ? shown : PartThatFits(*textLabel, shown, end));
  if (placeholder) placeholder->Object().SetActive(text.empty() && !focused);
}

void InputField::OnMadeForField() {
  Selectable::OnMadeForField();
  Object().Rect()->SetSize({Theme::ControlSize.x * 1.5f, Theme::ControlSize.y});
  ShowAsPaper();
  for (auto* name : {"placeholder", "textLabel"}) {
    auto& label = SceneObject::Create(name, &Object()).Add<Text>();
    label.OnMadeForField();
    label.SetText(name == std::string("placeholder") ? Theme::CaptionOf(Object().Name()) : "");
    label.Object().Rect()->Stretch({Theme::Margin, 0}, {Theme::Margin, 0});
  }
  Object().Find("placeholder")->Get<Text>()->SetColor(Theme::Quiet);
}

}  // namespace Engine
