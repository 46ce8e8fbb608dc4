/*
 * Fills the popups with their texts and turns what the player does into a single answer. The
 * manager pushes the screen and then subscribes to what `Set` returns, and only then are the
 * labels written. Each `Set` merges the clicks of its buttons with the hiding of the popup and
 * ends at whichever comes first. A click takes the popup off the screen before its answer is
 * passed on.
 */
#include "ui/ui_popups.h"

#include "core/localization_manager.h"
#include "engine/canvas/button.h"
#include "engine/canvas/text.h"
#include "engine/scene_object.h"
#include "ui/ui_manager.h"

namespace Tavi {

using Engine::Observable;
using Engine::Unit;

namespace {

void SetLabel(Engine::Text* label, const PopupLabel& text, const char* usualKey = nullptr) {
  if (!label) return;
  // A given text wins even if it is empty, so "" gives a blank label. Only a missing one falls
  // back to the usual text, or to nothing if there is no key.
  label->SetText(text ? *text : usualKey ? LocalizationManager::Instance().GetString(usualKey) : "");
}

// The button's own caption, unless the template names another text.
Engine::Text* Caption(Engine::Text* named, Engine::Button& button) {
  return named ? named : button.Object().GetInTree<Engine::Text>();
}

// Closes the popup. If its buttons were visible below another screen, it closes after that screen.
void Leave(ScreenId popup) {
  auto& ui = UIManager::Instance();
  // The click is the answer, so the manager is told not to send a Hide event as well.
  if (ui.TopUI().Value()->Id == popup) return ui.Back(true);
  ui.Close(popup);
}

template <class T>
Observable<T> Answer(const UI& popup, Engine::Button& button, T value) {
  // `Leave` runs before the value is passed on, so whoever receives it can open the next popup at
  // once.
  return button.Clicked().Tap([id = popup.GetId()] { Leave(id); }).MapTo(value);
}

template <class T>
Observable<T> Closed(Engine::SceneObject& popup, T value) {
  // Delayed because the manager sends Hide while it is still switching screens, and the receiver
  // may want to open another.
  return OnUIHideAsObservable(&popup).MapTo(value).DelayFrames();
}

}  // namespace

Observable<Unit> UIPopupNotice::Set(PopupLabel title, std::string content, PopupLabel ok) {
  return Observable<Unit>::Defer([=, this] {
    SetLabel(textTitle, title);
    SetLabel(textContent, content);
    SetLabel(Caption(textOk, *buttonOk), ok, "system_ok");
    return Engine::Merge<Unit>({Closed(Object(), Unit()), Answer(*this, *buttonOk, Unit())}).First();
  });
}

Observable<bool> UIPopupYesOrNo::Set(PopupLabel title, std::string content, PopupLabel yes, PopupLabel no) {
  return Observable<bool>::Defer([=, this] {
    SetLabel(textTitle, title);
    SetLabel(textContent, content);
    SetLabel(Caption(textYes, *buttonYes), yes, "system_yes");
    SetLabel(Caption(textNo, *buttonNo), no, "system_no");
    return Engine::Merge<bool>(
               {Closed(Object(), false), Answer(*this, *buttonYes, true), Answer(*this, *buttonNo, false)})
        .First();
  });
}

Observable<std::optional<bool>> UIPopupYesOrExtra::Set(PopupLabel title, std::string content, PopupLabel yes,
                                                       PopupLabel extra) {
  using Result = std::optional<bool>;
  return Observable<Result>::Defer([=, this] {
    SetLabel(textTitle, title);
    SetLabel(textContent, content);
    SetLabel(Caption(textYes, *buttonYes), yes, "system_yes");
    // Without a label of its own, the extra button reads like a no button.
    SetLabel(Caption(textExtra, *buttonExtra), extra, "system_no");
    return Engine::Merge<Result>({Closed(Object(), Result()), Answer(*this, *buttonYes, Result(true)),
                                  Answer(*this, *buttonExtra, Result(false))})
        .First();
  });
}

}  // namespace Tavi
