/*
 * Declares a form that holds at most one current report and passes the outcome to callbacks.
 * CreateUserReport must come first, since submitting does nothing until the report exists. The
 * owner hears of the end through one of the two callbacks given there.
 */
#pragma once
#include <functional>
#include <string>

#include "core/report_client.h"
#include "engine/canvas/button.h"
#include "engine/canvas/drop_down.h"
#include "engine/canvas/image.h"
#include "engine/canvas/input_field.h"
#include "engine/canvas/text.h"

namespace Game {

// The form in which players describe what went wrong. It is sent together with the log.
class UserReportForm : public Engine::Component {
 public:
  FIELDS(Engine::Component, SummaryInput, DescriptionInput, CategoryDropdown, UserReportButton, CancelButton, FormPanel,
         SubmittingPopup, ErrorPopup, ProgressText, ThumbnailViewer, IsInSilentMode, IsSelfReporting,
         SendEventsToAnalytics, IsAsynchronous)
  using Done = std::function<void(bool success)>;
  // Never stored: State() works it out from the report and the flags.
  enum class FormState { Idle, CreatingUserReport, ShowingForm, SubmittingForm };

  // If a report is already being created, only the callbacks and texts are replaced.
  void CreateUserReport(Done submitCompleteCB, std::function<void()> cancelCB, std::string message,
                        std::string callStack);
  void SubmitUserReport();
  void CancelUserReport();

  FormState State() const;
  bool IsShowingError() const { return isShowingError; }
  Done pingReceiveCB;  // gets true if the report service answers

  void OnStart() override;
  void OnUpdate() override;

 private:
  void OnCreated(const Tavi::UserReportPtr& report);
  void OnSent(const Tavi::UserReport& report, bool success);
  // Changes the report but not the form. Expects the inputs to be still filled.
  void AddAnswers(Tavi::UserReport& report) const;
  void ShowThumbnail(const Tavi::UserReport& report);
  void ClearForm();

  // Both inputs and UserReportButton are used without a check and must be set. The dropdown,
  // CancelButton, panels, progress text and thumbnail may be missing.
  Engine::Ref<Engine::InputField> SummaryInput, DescriptionInput;
  Engine::Ref<Engine::DropDown> CategoryDropdown;
  Engine::Ref<Engine::Button> UserReportButton, CancelButton;
  Engine::Ref<Engine::SceneObject> FormPanel, SubmittingPopup, ErrorPopup;
  Engine::Ref<Engine::Text> ProgressText;
  Engine::Ref<Engine::Image> ThumbnailViewer;
  bool IsInSilentMode = false, IsSelfReporting = false, SendEventsToAnalytics = false, IsAsynchronous = false;

  // Null until OnCreated, and again after sending, whether or not it succeeded, or after
  // cancelling.
  Tavi::UserReportPtr currentUserReport;
  bool isCreatingUserReport = false, isSubmitting = false, isShowingError = false;
  Done submitComplete;
  std::function<void()> cancelled;
  std::string message, callStack;
  // Resets isShowingError. Holds one timer, so a new error restarts the wait.
  Engine::SerialSubscription errorTimer;
};

}  // namespace Game
