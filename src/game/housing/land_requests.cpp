/*
 * Sends the requests about city lands and applies the replies and pushes to the models. Updates of
 * who owns what go through `Change`, which compares the player's lands before and after and
 * fetches furniture if one was lost. The replies also drive the screens: the land popup, the
 * notice of a refusal and the news of a land gained. Errors of the plain requests are logged and
 * still reach the subscriber.
 */
#include "game/housing/land_requests.h"

#include <algorithm>

#include "game/data/model/furniture_storage_model.h"
#include "game/data/model/land_storage_model.h"
#include "game/data/model/user_model.h"
#include "game/housing/rooms/room_requests.h"
#include "game/housing/screens/ui_land_information.h"
#include "net/push_handlers.h"
#include "net/schema/connection.h"
#include "rules/design/design_table.h"
#include "ui/ui_manager.h"

namespace Game::PacketHandlerWorld {

using Engine::Observable;
using Engine::Unit;
using Tavi::PacketHandler;
using Tavi::UIManager;

static constexpr auto World = Tavi::ConnectionType::World;

void Land::FetchFurniture() {
  PacketHandler::SendNoBlocking<Packet::UserInfoServer>(World, Packet::CreateUserInfoClient)
      .Subscribe([](const auto& reply) { ModelManager::Instance().Furniture().Add(*reply); }, Tavi::LogError)
      .AddTo(ModelManager::Instance());
}

// `First` ends the watch on the top screen, so the notice comes up once and not again with each
// later screen.
Observable<Unit> Land::ShowNews(const char* textKey) {
  return UIManager::Instance()
      .TopUI()
      .AsObservable()
      .Filter([](auto& top) { return top != nullptr; })
      .First()
      .FlatMap([=] { return UIManager::Instance().ShowPopupNotice("", GetString(textKey)); });
}

void Land::Change(const std::function<void(LandStorageModel&)>& change) {
  auto& lands = ModelManager::Instance().Lands;
  // Taken before `change` runs, since a lost land would be missing from the list afterwards. If
  // the player had lands 3 and 5 and the change gives 5 away, land 5 fails the test below and the
  // furniture is fetched. Losing several lands at once still costs a single request.
  auto owned = lands.GetOwned();
  change(lands);
  // A player who loses a land gets back the furniture from all its floors. Only the server knows what stood there.
  if (std::ranges::any_of(owned, [&](auto& land) { return !IsOwnLand(*lands.Get(land->landId())); })) FetchFurniture();
}

Observable<Unit> Land::LandListInfoClient() {
  return PacketHandler::SendNoBlocking<Packet::LandListInfoServer>(World, Packet::CreateLandListInfoClient)
      .Map([](const auto& reply) {
        // The full list can also reveal that a land was lost, so it takes the same path as a push.
        Change([&](auto& lands) { lands.Set(*reply); });
        return Unit();
      })
      .TapError(Tavi::LogError);
}

Observable<Unit> Land::LandOwnedCheckClient() {
  return PacketHandler::SendNoBlocking<Packet::LandOwnedCheckServer>(World, Packet::CreateLandOwnedCheckClient)
      .AsUnit()
      .TapError(Tavi::LogError);
}

Observable<Unit> Land::LandSpecInfoClient(int landIndex) {
  auto build = [=](Tavi::PacketBuilder& builder) { return Packet::CreateLandSpecInfoClient(builder, landIndex); };
  return PacketHandler::SendNoBlocking<Packet::LandSpecInfoServer>(World, build)
      .Map([=](const auto& reply) {
        // The model is updated before the popup opens. A land that the tables lack is skipped
        // here, but its popup still opens.
        if (auto land = ModelManager::Instance().Lands.Get(landIndex)) land->Set(*reply);
        UILandInformationPopup::Show(landIndex, reply);
        return Unit();
      })
      .TapError(Tavi::LogError);
}

static void ShowRefusal() {
  UIManager::Instance()
      .ShowPopupNotice("", GetString("ui_land_owner_error_message"))
      .Subscribe([] { UIManager::Instance().BackAll(); })
      .AddTo(UIManager::Instance());
}

Observable<bool> Land::LandBuildingChangeClient(const std::shared_ptr<LandModel>& land,
                                                const DesignPtr<BuildingShopDesign>& goods, bool isBuy) {
  auto build = [&](Tavi::PacketBuilder& builder) {
    return Packet::CreateLandBuildingChangeClient(builder, land->landId(), goods->buildingDesign->Id, isBuy);
  };
  return RoomRequests::Surely(
      RoomRequests::Send<Packet::LandBuildingChangeServer>(build, Tavi::Waiting::NoBlocking).Tap([=](bool accepted) {
        if (!accepted) return ShowRefusal();
        if (isBuy) {
          ModelManager::Instance().Items().ConsumeCount(goods->price);
          land->AddBuilding(goods->buildingDesign);
        }
        // Comes last, so that whatever reacts to the new design, such as the plot that loads the
        // building, finds the price already paid and the building among those of the land. Putting
        // up a building that is already owned needs this step alone.
        land->buildingDesign.Set(goods->buildingDesign);
      }));
}

void Land::RegisterNotify() {
  Tavi::OnPush<Packet::LandUpdateListServerNotify>([](const auto& packet) {
    if (!ModelManager::Instance().IsInitialized()) return;  // during sign-in, the whole list comes later
    int own = ModelManager::Instance().GetUserModel().UserIdx;
    bool hasGot = false;
    Change([&](auto& lands) {
      Tavi::ForEach(packet->UpdateLandList(), [&](auto* info) {
        auto land = lands.Get(info->LandIndex());
        // Has to be worked out before `Set` below, while the models still hold the old owners. If
        // land 7 goes from another user to this player, it counts as gained; if the player already
        // had it, the entry is no news. After `Set`, both cases would look the same.
        hasGot |= info->UserIndex() == own && land && !IsOwnLand(*land);
      });
      lands.Set(*packet);
    });
    if (hasGot) ShowNews("ui_land_get_owner_message").Subscribe().AddTo(UIManager::Instance());
  });
}

}  // namespace Game::PacketHandlerWorld
