/*
 * Creates a bug report, lets the player describe it, and sends it with the log. CreateUserReport
 * starts the creation, OnCreated attaches the log and stores the report, and SubmitUserReport adds
 * the answers and sends it, which ends in OnSent. The visible panels aren't switched along this
 * path: OnUpdate derives them in each frame from State(), which reads the current report and the
 * flags. In silent mode OnCreated submits at once, without waiting for the player.
 */
#include "game/screens/user_report_form.h"

#include "core/category_log_handler.h"
#include "core/runtime_setting.h"
#include "engine/log.h"
#include "engine/render/texture.h"
#include "engine/scene_object.h"
#include "engine/text_format.h"
#include "engine/timers.h"
#include "rules/design/design_table.h"

namespace Game {

using Engine::Log;
using Tavi::UserReport;
using Tavi::UserReportPtr;
using Tavi::Analysis::CategoryLogHandler;

// The panels are optional, so one that isn't set is skipped.
static void SetActive(const Engine::Ref<Engine::SceneObject>& panel, bool active) {
  if (panel) panel->SetActive(active);
}

// Returns the value of the first entry with this name, or `otherwise` if there is none.
static std::string Find(const UserReport::Named& list, const std::string& name, const char* otherwise) {
  for (auto& [key, value] : list)
    if (key == name) return value;
  return otherwise;
}

void UserReportForm::OnStart() {
  // The options hold text keys until here and are replaced in place. A second run would look up
  // texts that are already translated.
  if (CategoryDropdown)
    for (auto& category : CategoryDropdown->options) category = GetString(category);
  Tavi::ReportClient().Configure({60, 100, 300, 10}, IsAsynchronous);
  Tavi::ReportClient()
      .Ping("\"Ping\"", "application/json")
      .Subscribe([this](bool success) {
        // The callback is looked up when the answer arrives, so it may be set after OnStart, as
        // UserReporter does when its screen is shown.
        if (pingReceiveCB) pingReceiveCB(success);
      })
      .AddTo(this);
  // Both texts are needed: a summary "Crash" with an empty description leaves the button off.
  // Spaces count as text.
  auto maySend = [](const std::string& summary, const std::string& text) { return !summary.empty() && !text.empty(); };
  Engine::CombineLatest(maySend, SummaryInput->Changed(), DescriptionInput->Changed())
      .Subscribe([this](bool may) { UserReportButton->SetInteractable(may); })
      .AddTo(this);
  UserReportButton->Clicked().Subscribe([this] { SubmitUserReport(); }).AddTo(this);
  if (CancelButton) CancelButton->Clicked().Subscribe([this] { CancelUserReport(); }).AddTo(this);
}

void UserReportForm::OnUpdate() {
  Tavi::ReportClient().Update(IsSelfReporting, SendEventsToAnalytics);
  SetActive(FormPanel, State() == FormState::ShowingForm);
  SetActive(SubmittingPopup, State() == FormState::SubmittingForm);
  SetActive(ErrorPopup, isShowingError);
}

// Silent mode reports Idle even while a report is being sent, so neither the form nor the
// submitting popup appears. Creation is still visible as CreatingUserReport.
UserReportForm::FormState UserReportForm::State() const {
  if (!currentUserReport) return isCreatingUserReport ? FormState::CreatingUserReport : FormState::Idle;
  if (IsInSilentMode) return FormState::Idle;
  return isSubmitting ? FormState::SubmittingForm : FormState::ShowingForm;
}

void UserReportForm::CreateUserReport(Done submitCompleteCB, std::function<void()> cancelCB, std::string newMessage,
                                      std::string newCallStack) {
  submitComplete = std::move(submitCompleteCB);
  cancelled = std::move(cancelCB);
  // The two texts are only kept here. AddAnswers copies them into the report when it is submitted.
  message = std::move(newMessage);
  callStack = std::move(newCallStack);
  if (isCreatingUserReport) return;
  isCreatingUserReport = true;
  for (int size : {2048, 512}) Tavi::ReportClient().TakeScreenshot(size, size);
  Tavi::ReportClient().CreateReport().Subscribe([this](const UserReportPtr& report) { OnCreated(report); }).AddTo(this);
}

void UserReportForm::OnCreated(const UserReportPtr& report) {
  if (report->ProjectIdentifier.empty()) Log::Warning("The user report has no project identifier");
  auto& logs = CategoryLogHandler::Instance();
  // The log is read now, so lines written while the player fills in the form aren't part of the
  // report.
  report->Attachments.push_back({"Log", logs.FileName().filename().string(), "txt", logs.ReadFile()});
  // Platform "Linux" with version "6.1" gives "Linux.6.1". Without metadata it is "Unknown.0.0".
  report->Dimensions.emplace_back("Platform.Version",
                                  Engine::Format("{0}.{1}", Find(report->DeviceMetadata, "Platform", "Unknown"),
                                                 Find(report->DeviceMetadata, "Version", "0.0")));
  // Must be set before the silent submission below, since SubmitUserReport returns at once without
  // a current report.
  currentUserReport = report;
  isCreatingUserReport = false;
  ShowThumbnail(*report);
  if (IsInSilentMode) SubmitUserReport();
  UserReportButton->SetInteractable(false);
}

void UserReportForm::ShowThumbnail(const UserReport& report) {
  if (!ThumbnailViewer || report.Thumbnail.empty()) return;
  auto texture = std::make_shared<Engine::Texture>(1, 1);
  if (!texture->Load(
          std::span(reinterpret_cast<const std::uint8_t*>(report.Thumbnail.data()), report.Thumbnail.size())))
    return;
  auto sprite = std::make_shared<Engine::Sprite>();
  // The size is known only after loading, and must be read before the texture is moved into the
  // sprite.
  sprite->size = {float(texture->Width()), float(texture->Height())};
  sprite->texture = std::move(texture);
  ThumbnailViewer->preserveAspect = true;
  ThumbnailViewer->SetSprite(std::move(sprite));
}

void UserReportForm::AddAnswers(UserReport& report) const {
  auto& setting = Tavi::RuntimeSetting::Instance();
  // Indexed by the number of the service mode, so the names must keep the order of that enum, and
  // a new mode needs a new name here.
  static constexpr const char* modes[] = {"None", "Develop", "QA", "Live"};
  report.Summary = SummaryInput->GetText();
  if (CategoryDropdown) {
    report.Dimensions.emplace_back("Category", CategoryDropdown->SelectedText());
    report.Fields.emplace_back("Category", CategoryDropdown->SelectedText());
  }
  report.Fields.emplace_back("Description", DescriptionInput->GetText());
  report.Fields.emplace_back("ServiceMode", modes[int(setting.Mode())]);
  report.Fields.emplace_back("Message", message);
  report.Fields.emplace_back("BuildNumber", std::to_string(setting.GetAppBuildNumber()));
  report.Fields.emplace_back("CallStack", callStack);
}

void UserReportForm::SubmitUserReport() {
  if (isSubmitting || !currentUserReport) return;
  isSubmitting = true;
  // The answers are read from the inputs, so this must come before ClearForm.
  AddAnswers(*currentUserReport);
  ClearForm();
  // Holds its own reference to the text instead of `this`, and does nothing if the form has no
  // progress text.
  auto showProgress = [text = ProgressText](float share) {
    if (text) text->SetText(Engine::Format("{0:P}", share));
  };
  Tavi::ReportClient()
      .Send(currentUserReport, showProgress)
      .Subscribe([this, report = currentUserReport](bool success) { OnSent(*report, success); })
      .AddTo(this);
}

void UserReportForm::OnSent(const UserReport& report, bool success) {
  constexpr double errorSeconds = 10;
  if (!success) {
    for (auto& event : report.Events) {
      // Plain information is left out, but an exception is written whatever its level.
      if (!event.isException && event.level == UserReport::Event::Level::Info) continue;
      bool warning = event.level == UserReport::Event::Level::Warning;
      Log::Error(std::string("UserReport ") +
                 (event.isException ? "Exception"
                  : warning         ? "Warning"
                                    : "Error") +
                 " | " + event.message + "\n" + event.stackTrace);
    }
    isShowingError = true;
    // A further failure replaces the timer: after failures at 0 and 6 seconds, the error
    // disappears at 16 seconds, not at 10.
    errorTimer = Engine::After(errorSeconds).Subscribe([this] { isShowingError = false; });
    CategoryLogHandler::Instance().WriteFile("SendUserReport False");
  }
  // The state is reset before the callback runs, so that the callback finds the form idle. The
  // error flag is already set then, which UserReporter needs to stay visible.
  currentUserReport = nullptr;
  isSubmitting = false;
  if (submitComplete) submitComplete(success);
}

void UserReportForm::CancelUserReport() {
  currentUserReport = nullptr;
  ClearForm();
  if (cancelled) cancelled();
}

// The chosen category stays selected for the next report.
void UserReportForm::ClearForm() {
  SummaryInput->SetText("");
  DescriptionInput->SetText("");
}

}  // namespace Game
