#pragma once
#include <functional>
#include <memory>
#include <string>
#include <utility>
#include <vector>

#include "engine/observable.h"

namespace Tavi {

// The report that a player sends when something went wrong.
struct UserReport {
  using Named = std::vector<std::pair<std::string, std::string>>;
  struct Attachment {
    std::string name, fileName, contentType, content;
  };
  struct Event {
    enum class Level { Info, Warning, Error } level = Level::Info;
    std::string message, stackTrace;
    bool isException = false;
  };

  std::string ProjectIdentifier, Summary;
  Named DeviceMetadata, Dimensions, Fields;
  std::vector<Attachment> Attachments;
  std::vector<Event> Events;
  std::string Thumbnail;  // a PNG file
};
using UserReportPtr = std::shared_ptr<UserReport>;

// The hosted service that takes reports.
class IReportClient {
 public:
  struct Limits {
    int framesPerMeasure, events, measures, screenshots;
  };
  virtual ~IReportClient() = default;
  virtual void Configure(const Limits& limits, bool asynchronous) = 0;
  // Whether the service can be reached.
  virtual Engine::Observable<bool> Ping(const std::string& body, const std::string& contentType) = 0;
  virtual void TakeScreenshot(int maximumWidth, int maximumHeight) = 0;
  virtual Engine::Observable<UserReportPtr> CreateReport() = 0;
  // `progress` gets the share that has been sent. The result is whether all of it arrived.
  virtual Engine::Observable<bool> Send(UserReportPtr report, std::function<void(float)> progress) = 0;
  virtual void Update(bool isSelfReporting, bool sendEventsToAnalytics) = 0;
};

// Each platform's version of the app sets its own client. Without one, reports can be written, but not sent.
IReportClient& ReportClient();
void SetReportClient(std::shared_ptr<IReportClient> client);

}  // namespace Tavi
