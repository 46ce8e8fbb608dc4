/*
 * Asks the player whether to report an error, and runs the report form. ShowPopup drops the error
 * unless the form exists and no other popup is in the way; a yes leads to CreateUserReport, which
 * pushes the screen and hands the texts to m_reportingScript. Both of its callbacks call Close,
 * and after a failed submission StayForError shows the object again until the error message is
 * gone.
 */
#include "ui/screens/user_reporter.h"

#include "core/localization_manager.h"
#include "engine/canvas/canvas.h"
#include "engine/log.h"
#include "engine/scene_object.h"
#include "engine/text_format.h"
#include "engine/ticks.h"
#include "ui/ui_manager.h"

namespace Game {

using Engine::Log;
using Tavi::UIManager;

void Reporter::ShowPopup(const std::string& message, const std::string& callStack) {
  UserReporter::ShowPopup(message, callStack);
}

// Whether a question is on the screen, whichever scene's.
static bool& IsAsking() {
  struct Asking {
    bool now = false;
  };
  return Engine::ClassWide<Asking>().now;
}

// Who reads what has happened, or is being asked something, isn't asked about it.
static bool IsFree(const UIManager& screens) {
  using enum Tavi::UISystemType;
  // Without a yes-or-no popup there is nothing to ask with, so that counts as not free, too.
  return !IsAsking() && screens.FindUI(PopupYesOrNo) && !screens.IsShown(PopupYesOrNo) &&
         !screens.IsShown(PopupYesOrExtra) && !screens.IsShown(PopupNotice);
}

void UserReporter::ShowPopup(const std::string& message, const std::string& callStack) {
  auto* reporter = UIManager::IsInstantiated()
                       ? UIManager::Instance().FindUI<UserReporter>(Tavi::UISystemType::UserReporter)
                       : nullptr;
  if (!reporter || !IsFree(UIManager::Instance())) return;
  // Set before the popup opens and cleared by Finally, so that errors raised in the meantime don't
  // open more questions.
  IsAsking() = true;
  UIManager::Instance()
      .ShowPopupYesOrNo(Tavi::LocalizationManager::Instance().GetString("system_error_title"),
                        "An error has occurred.\nWould you like to submit a user report ? ")
      .Finally([] { IsAsking() = false; })
      .Subscribe([=](bool yes) {
        // The answer comes later, so the lambda holds its own copies of both strings.
        if (yes) reporter->CreateUserReport(message, callStack);
      })
      .AddTo(reporter);
}

void UserReporter::OnUIShow() {
  if (!ready) m_reportingScript->pingReceiveCB = [this](bool) { ready = true; };
}

void UserReporter::CreateUserReport(const std::string& message, const std::string& callStack) {
  UIManager::Instance().Push(GetId());
  m_panelObject->SetActive(true);
  m_reportingScript->CreateUserReport(
      [this](bool success) {
        Log::Info(Engine::Format("UserReporter.OnSubmitComplete {0}", success ? "True" : "False"));
        // Has to come before StayForError, which turns the object on again and places it above the
        // screen that is on top by then.
        Close();
        if (!success) StayForError();
      },
      [this] {
        Log::Info("UserReporter.OnCancel");
        Close();
      },
      message, callStack);
}

void UserReporter::Close() {
  m_panelObject->SetActive(false);
  UIManager::Instance().BackIf(GetId());
}

// The form says that it couldn't send, over whatever is shown next.
void UserReporter::StayForError() {
  Object().SetActive(true);
  Object().Get<Engine::Canvas>()->sortingOrder = UIManager::Instance().TopUI().Value()->Canvas->sortingOrder + 1;
  staying = Engine::EveryFrame().Subscribe([this] {
    // Checked in every frame; once the error is gone, the subscription ends itself.
    if (m_reportingScript->IsShowingError()) return;
    Object().SetActive(false);
    staying.Dispose();
  });
}

}  // namespace Game
