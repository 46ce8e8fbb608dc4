/*
 * Passes the tracking question to the plugin from SetPlugin and brings the answer to the main
 * thread. The subscription is held class-wide, so it outlives the call.
 */
#include "game/startup/app_tracking_transparency_handler.h"

#include "core/debugger.h"
#include "engine/class_wide.h"
#include "engine/log.h"

namespace Game {

namespace {
struct Held {
  std::shared_ptr<IDFA> plugin;
  Engine::SerialSubscription asking;
};
Held& Current() { return Engine::ClassWide<Held>(); }
}  // namespace

void AppTrackingTransparencyHandler::SetPlugin(std::shared_ptr<IDFA> plugin) { Current().plugin = std::move(plugin); }

void AppTrackingTransparencyHandler::ShowPopup(std::function<void(IDFA::Status)> callback) {
  // Indexed by the status, so the order must match IDFA::Status, where AUTHORIZED is 2.
  static constexpr const char* names[] = {"NOT_SUPPORTED", "DENIED", "AUTHORIZED", "NOT_DETERMINED", "RESTRICTED"};
  if (!Current().plugin) return;
  Current().asking = Current().plugin->RequestPopup().OnMainThread().Subscribe(
      [callback](IDFA::Status status) {
        Engine::Log::Info(std::string("ATT status : ") + names[int(status)]);
        if (callback) callback(status);
      },
      Tavi::LogError);
}

}  // namespace Game
