#pragma once
#include <string>

#include "engine/canvas/selectable.h"

namespace Engine {

class Button;
class Text;

// A text of one line or more that the player can edit.
class InputField : public Selectable, public PointerClickHandler, public SubmitHandler, public TypingHandler {
 public:
  FIELDS(Selectable, text, characterLimit, multiline, secret, textLabel, placeholder, confirm)

  const std::string& GetText() const { return text; }
  // Fires `Changed`, as typing does.
  void SetText(std::string value);
  // In UTF-16 units. 0 is no limit.
  void SetCharacterLimit(int value) { characterLimit = value; }
  void SetPlaceholder(std::string value);
  // The function gets each new text, and returns what the field shall contain instead.
  void SetValidator(std::function<std::string(const std::string&)> value) { validator = std::move(value); }

  // Starts with the current text, and then fires for each change.
  Observable<std::string> Changed() const;
  Observable<std::string> Submitted() const { return submitted.AsObservable(); }
  Observable<Unit> Focused() const { return focusedEvent.AsObservable(); }

  // Shows the unfinished syllable while the player types Korean, for instance. It counts as text already, since a
  // player who taps "Send" means the last syllable, too.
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
  Ref<Button> confirm;  // the button that Enter presses
  std::function<std::string(const std::string&)> validator;
  Subject<std::string> changed, submitted;
  Subject<Unit> focusedEvent;
  int caret = 0, composed = 0;  // counted in letters; `composed` is how many before the caret are unfinished
  bool focused = false;
};

}  // namespace Engine
