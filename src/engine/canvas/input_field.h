#pragma once
#include <string>

#include "engine/canvas/selectable.h"

namespace Engine {

class Button;
class Text;

// One line or more that the player types.
class InputField : public Selectable, public PointerClickHandler, public SubmitHandler, public TypingHandler {
 public:
  FIELDS(Selectable, text, characterLimit, multiline, secret, textLabel, placeholder, confirm)

  const std::string& GetText() const { return text; }
  // Raises the change event like typing does.
  void SetText(std::string value);
  // In UTF-16 units; 0 for none.
  void SetCharacterLimit(int value) { characterLimit = value; }
  void SetPlaceholder(std::string value);
  // Called for each text about to be shown; returns what it becomes.
  void SetValidator(std::function<std::string(const std::string&)> value) { validator = std::move(value); }

  // The current value first, then real changes.
  Observable<std::string> Changed() const;
  Observable<std::string> Submitted() const { return submitted.AsObservable(); }
  Observable<Unit> Focused() const { return focusedEvent.AsObservable(); }

  // What the keys have made so far of a syllable, in languages that put them together. It counts as text already:
  // whoever taps "send" means the last one, too.
  void Compose(const std::string& syllable);

  Text* TextLabel() const { return textLabel; }

  void OnPointerClick(PointerEvent&) override {}
  void OnSubmit() override;
  void OnTyped(const std::string& typed) override;
  void OnEditKey(EditKey key) override;
  void OnSelect() override;
  void OnDeselect(PointerEvent* cause) override;
  void OnMadeForField() override;

 protected:
  void OnCreate() override;

 private:
  void Replace(std::string value, int newCaret);
  void Show();

  std::string text;
  int characterLimit = 0;
  bool multiline = false, secret = false;
  Child<Text> textLabel, placeholder;
  Ref<Button> confirm;  // what Enter presses
  std::function<std::string(const std::string&)> validator;
  Subject<std::string> changed, submitted;
  Subject<Unit> focusedEvent;
  int caret = 0, composed = 0;  // in letters; the latter stand before the caret
  bool focused = false;
};

}  // namespace Engine
