/*
 * Turns the service's answer into one of four results and brings the assets up to date.
 * RequestServerInfo sends the OS type and the build number, and Read judges the reply. Only on
 * success does Read give the asset catalog its download address and data version, which is why the
 * request belongs before DownloadAsset.
 */
#include "game/startup/server_info.h"

#include "core/asset_catalog_manager.h"
#include "core/localization_manager.h"
#include "core/runtime_setting.h"
#include "core/scene_startup.h"
#include "core/value_ex.h"
#include "engine/log.h"
#include "net/web_client.h"
#include "ui/ui_manager.h"

namespace Game {

using Engine::Observable;
using Engine::Unit;
using Tavi::AssetCatalogManager;
using Tavi::WebProtocol::ServerInfo;

// The order of the checks ranks the results: a redirect wins over maintenance, and maintenance
// over a needed update. A reply with both maintenance and need_update set gives Maintain.
static ServerInfoResponse Read(const ServerInfo::ResponseBody& reply) {
  if (!reply.redirect_url.empty()) return {ServerInfoResult::Redirection, reply.redirect_url};
  if (reply.maintenance) return {ServerInfoResult::Maintain, ""};
  if (reply.need_update) return {ServerInfoResult::LowAppVersion, ""};
  AssetCatalogManager::Instance().SetRuntimeVariable(Tavi::RuntimeSetting::Instance().GetAssetDownloadUrl(),
                                                     reply.data_version);
  return {ServerInfoResult::Success, ""};
}

Observable<ServerInfoResponse> RequestServerInfo(int osType) {
  auto question = std::make_shared<ServerInfo>(osType, Tavi::RuntimeSetting::Instance().GetAppBuildNumber());
  return Tavi::WebClient::RequestService(question, false, false).Map([](const std::shared_ptr<ServerInfo>& answer) {
    return Read(answer->Response);
  });
}

// Both callbacks are copied into the lambdas, since they are used long after this function has
// returned.
Observable<Unit> DownloadAsset(std::function<void(float)> progress, std::function<void()> onBegin) {
  return AssetCatalogManager::Instance().CheckUpdatedAsset().DelayFrames().Then([=](std::int64_t size) {
    Engine::Log::Info("DownloadAsset: size " + std::to_string(size));
    // With nothing to download, this emits at once and no popup appears.
    if (size == 0) return Observable<Unit>::Return({});
    auto& texts = Tavi::LocalizationManager::Instance();
    auto [number, unit] = Tavi::ValueEx::ToStringByteSize(size);
    return Tavi::UIManager::Instance()
        .ShowPopupYesOrNo(texts.GetString("system_notice"),
                          texts.GetStringFormat("system_notice_download_content", number, unit), {},
                          texts.GetString("system_exit"))
        .Then([=](bool yes) {
          if (yes) return AssetCatalogManager::Instance().Download(progress, onBegin);
          Tavi::SceneStartup::ExitGame();
          // Emits nothing after a refusal, since a value here would tell the caller that the
          // assets are ready.
          return Observable<Unit>::Never();
        });
  });
}

}  // namespace Game
