#pragma once
#include <string>
#include <vector>

#include "core/singletons.h"

namespace Tavi {

enum class ServiceMode { None, Develop, QA, Live };
enum class BuildType { Android, iOS, Windows };

// The addresses of the live service.
class LiveSetting : public SingletonAsset<LiveSetting> {
 public:
  FIELDS(SingletonAsset<LiveSetting>, ServiceUrl, AssetDownloadUrl)
  static constexpr const char* AssetName = "Tavi.LiveSetting";

  std::string GetServiceUrl() const { return InspectionServiceUrl.empty() ? ServiceUrl : InspectionServiceUrl; }
  void SetServiceUrl(std::string url) { ServiceUrl = std::move(url); }
  // For a single server that offers everything.
  void SetHost(const std::string& url) {
    ServiceUrl = url + "/service";
    AssetDownloadUrl = url + "/assets";
  }
  // The service for the app store's reviewers. It replaces the normal one until the app ends.
  void SetInspectionServiceUrl(std::string url) { InspectionServiceUrl = std::move(url); }

  std::string ServiceUrl, InspectionServiceUrl, AssetDownloadUrl;
};

class QASetting : public SingletonAsset<QASetting> {
 public:
  FIELDS(SingletonAsset<QASetting>, ServiceUrl, AssetDownloadUrl)
  static constexpr const char* AssetName = "Tavi.QASetting";

  std::string ServiceUrl, AssetDownloadUrl;
};

class DevelopSetting : public SingletonAsset<DevelopSetting> {
 public:
  FIELDS(SingletonAsset<DevelopSetting>, Mode, IsSkipServiceCheck, IsStandAlone, ServiceUrl, ActiveServiceUrlIndex,
         TestNetworkBreak, TestNetworkDelay, TestNetworkError, TestHttpError, TestHttpRetry, TestLoadAssetDelay,
         WorldIndex)
  static constexpr const char* AssetName = "Tavi.DevelopSetting";

  std::string GetServiceUrl() const;

  ServiceMode Mode = ServiceMode::Develop;
  bool IsSkipServiceCheck = true, IsStandAlone = false;
  std::vector<std::string> ServiceUrl;
  int ActiveServiceUrlIndex = 0;
  bool TestNetworkBreak = false, TestNetworkDelay = false, TestNetworkError = false;
  bool TestHttpError = false, TestHttpRetry = false, TestLoadAssetDelay = false;
  int WorldIndex = 1;
};

// Which service the client talks to, and what the service has told it about itself.
class RuntimeSetting : public PersistentSingleton<RuntimeSetting> {
 public:
  std::string OverrideServiceUrl, ImageUrl;
  // Whether the client talks to the service for the app store's reviewers.
  bool IsReview = false;

  ServiceMode Mode() const;
  bool IsSkipServiceCheck() const { return false; }
  bool IsStandAlone() const { return false; }
  bool IsTestInAppPurchase() const { return false; }
  bool IsiPad() const { return false; }
  BuildType GetPlatform() const;
  std::string GetPlatformName() const;
  int GetAppBuildNumber() const;
  bool IsAppleReview() const { return GetPlatform() == BuildType::iOS && IsReview; }
  // Determined at each call, so that a redirection takes effect with the next request.
  std::string GetServiceUrl() const;
  int GetServiceUrlIdx() const { return 0; }
  const std::string& GetImageUrl() const { return ImageUrl; }
  std::string GetAssetDownloadUrl() const { return LiveSetting::Instance()->AssetDownloadUrl; }
};

}  // namespace Tavi
