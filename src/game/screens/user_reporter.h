#pragma once
#include "core/category_log_handler.h"
#include "core/singletons.h"
#include "game/screens/user_report_form.h"
#include "ui/ui.h"

namespace Game {

// Passes errors from the log on to the report screen of the scene.
class Reporter : public Tavi::PersistentSingleton<Reporter>, public Tavi::Analysis::IReporter {
 public:
  void ShowPopup(const std::string& message, const std::string& callStack) override;
};

// The report screen: asks whether to report an error, and contains the form.
class UserReporter : public Tavi::UISystem, public Tavi::IUIShowHandler {
 public:
  FIELDS(UISystem, m_reportingScript, m_panelObject)

  // Asks one question at a time, once for each error, and never in scenes without this screen.
  static void ShowPopup(const std::string& message, const std::string& callStack);
  void CreateUserReport(const std::string& message, const std::string& callStack);

  void OnCreate() override { m_panelObject->SetActive(false); }
  void OnUIShow() override;

 private:
  void Close();
  void StayForError();

  Engine::Child<UserReportForm> m_reportingScript;
  Engine::Child<Engine::SceneObject> m_panelObject;
  Engine::SerialSubscription staying;
  bool ready = false;
};

}  // namespace Game
