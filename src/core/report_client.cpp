/*
 * Keeps the current report client. Until another is set, NoReportService answers: it creates
 * reports that hold just the version, and sends nothing.
 */
#include "core/report_client.h"

#include "engine/application.h"
#include "engine/class_wide.h"
#include "engine/log.h"
#include "engine/timers.h"

namespace Tavi {

using Engine::Observable;

namespace {

class NoReportService : public IReportClient {
 public:
  void Configure(const Limits&, bool) override {}
  Observable<bool> Ping(const std::string&, const std::string&) override { return Later(false); }
  void TakeScreenshot(int, int) override {}
  Observable<UserReportPtr> CreateReport() override {
    auto report = std::make_shared<UserReport>();
    report->DeviceMetadata = {{"Version", Engine::Application::Current().Version()}};
    return Later(report);
  }
  Observable<bool> Send(UserReportPtr, std::function<void(float)>) override {
    Engine::Log::Warning("There is no report service on this platform");
    return Later(false);
  }
  void Update(bool, bool) override {}

 private:
  template <class T>
  static Observable<T> Later(T answer) {
    // The answer is delayed, so that a subscriber isn't called while it is still subscribing.
    return Observable<T>::Return(std::move(answer)).DelayFrames();
  }
};

struct Current {
  std::shared_ptr<IReportClient> client = std::make_shared<NoReportService>();
};

}  // namespace

IReportClient& ReportClient() { return *Engine::ClassWide<Current>().client; }
// The client must not be null, since ReportClient dereferences it. A reference from ReportClient
// shouldn't be kept across this call, which may release the last hold on the old client.
void SetReportClient(std::shared_ptr<IReportClient> client) { Engine::ClassWide<Current>().client = std::move(client); }

}  // namespace Tavi
