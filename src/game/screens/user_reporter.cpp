#include "game/screens/user_reporter.h"

#include <set>

#include "engine/canvas/canvas.h"
#include "engine/log.h"
#include "engine/scene_object.h"
#include "engine/text_format.h"
#include "engine/ticks.h"
#include "rules/design/design_table.h"
#include "ui/ui_ids.h"
#include "ui/ui_manager.h"

namespace Game {

using Engine::Log;
using Tavi::UIManager;

void Reporter::ShowPopup(const std::string& message, const std::string& callStack) {
  UserReporter::ShowPopup(message, callStack);
}

// Whether the player is already being asked, in whichever scene.
static bool& IsAsking() {
  struct Asking {
    bool now = false;
  };
  return Engine::ClassWide<Asking>().now;
}

// The errors about which the player has been asked.
static std::set<std::string>& AskedAbout() { return Engine::ClassWide<std::set<std::string>, UserReporter>(); }

// An error that comes back with other numbers is still the same.
static std::string WithoutDigits(std::string message) {
  std::erase_if(message, [](char each) { return each >= '0' && each <= '9'; });
  return message;
}

// Doesn't ask while another popup is open, since that may already tell the player about the error.
static Engine::Observable<bool> Ask() {
  using enum Tavi::UISystemType;
  auto& ui = UIManager::Instance();
  for (auto popup : {PopupNotice, PopupYesOrNo, PopupYesOrExtra})
    if (ui.IsShown(popup)) return Engine::Observable<bool>::Empty();
  return ui.ShowPopupYesOrNo(GetString("system_error_title"),
                             "An error has occurred.\nWould you like to submit a user report ? ");
}

void UserReporter::ShowPopup(const std::string& message, const std::string& callStack) {
  constexpr int untilErrorsAreShown = 3;
  auto* reporter = UIManager::IsInstantiated()
                       ? UIManager::Instance().FindUI<UserReporter>(Tavi::UISystemType::UserReporter)
                       : nullptr;
  auto error = WithoutDigits(message);
  if (!reporter || IsAsking() || AskedAbout().contains(error)) return;
  IsAsking() = true;
  Engine::AfterFrames(untilErrorsAreShown)
      .Then(Ask)
      .Finally([] { IsAsking() = false; })
      .Subscribe(
          [=](bool yes) {
            AskedAbout().insert(error);
            if (yes) reporter->CreateUserReport(message, callStack);
          },
          // Logging this as an error would lead to the same question again.
          [](std::exception_ptr error) { Log::Warning("can't ask for a report: " + Engine::TextOf(error)); })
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
  UIManager::Instance().Close(GetId());
}

// Keeps the form visible over the next screen while it says that sending has failed.
void UserReporter::StayForError() {
  Object().SetActive(true);
  Object().Get<Engine::Canvas>()->sortingOrder = UIManager::Instance().TopUI().Value()->Canvas->sortingOrder + 1;
  staying = Engine::EveryFrame().Subscribe([this] {
    if (m_reportingScript->IsShowingError()) return;
    Object().SetActive(false);
    staying.Dispose();
  });
}

}  // namespace Game
