/*
 * Shows where the player is on the city map, describes the places on it, and starts or cancels the
 * way to one. A click on a name pushes the popup, whose button leaves all screens and hands the
 * place to NavigationManager; the cancel button follows that manager's IsShowing.
 */
#include "game/quest/ui_navigation.h"

#include <cmath>

#include "engine/application.h"
#include "engine/scene_object.h"
#include "game/quest/navigation_manager.h"
#include "game/screens/ui_manager_extension.h"
#include "game/world/world_object.h"
#include "rules/design/client_config.h"
#include "ui/ui_ids.h"
#include "ui/ui_manager.h"
#include "ui/widgets/canvas_helpers.h"

namespace Game {

using Packet::ServerTypeEnum;
using Tavi::UIManager;

void UINavigation::OnStart() {
  UI::OnStart();
  UIManagerExtension::UseEmptyCamera(*this);
  // Usual positions are read once, before MakeRoom moves a name. It calculates from these, so
  // shifts don't add up from one update to the next.
  for (auto* name : Object().GetAllInTree<ButtonNavigationPopup>())
    if (auto* rect = name->Object().Rect()) names.emplace_back(*rect, rect->AnchoredPosition());
}

std::optional<WorldManager::PlayerPoint> UINavigation::PlaceInTheCity() {
  auto& worlds = WorldManager::Instance();
  if (worlds.CurrentWorldType() != ServerTypeEnum::WorldServer)
    return worlds.GetLastPlayerPoint(ServerTypeEnum::WorldServer);
  auto* player = worlds.CurrentWorld()->GetPlayer();
  if (!player) return std::nullopt;
  return WorldManager::PlayerPoint{player->Object().Position(), player->Object().Rotation().Euler().y};
}

void UINavigation::OnUpdate() {
  // PlaceInTheCity dereferences the current world without a check, so it must not be called when
  // there is none.
  if (!WorldManager::Instance().CurrentWorld()) return;
  auto place = PlaceInTheCity();
  transformMyPosition->SetActive(place.has_value());
  if (!place) return;
  // World x and z become x and y on the map. At 1.4 pixels per meter, a player 100 in x and -50 in
  // z from the center is drawn at (140, -70).
  auto way = (place->position - centerWorldPosition) * pixelPerMeter;
  transformMyPosition->SetLocalPosition({way.x, way.z, 0});
  transformMyPosition->SetLocalRotation(Engine::Quaternion::FromEuler(0, 0, -place->angle));
  MakeRoom({way.x, way.z});
}

// A name is covered if, on both axes, the arrow is closer to its usual position than half its size
// plus 30. It then moves only in y, to the side where it already lies. With the arrow at y 0, a
// name 20 high at y 10 moves to 10 + 30 = 40. Names that aren't covered return to their usual
// position.
void UINavigation::MakeRoom(Engine::Vector2 arrow) {
  constexpr float around = 30;
  for (auto& [name, home] : names) {
    if (!name) continue;
    auto away = home - arrow, apart = name->Size() * 0.5f + Engine::Vector2(around, around);
    bool isCovered = std::abs(away.x) < apart.x && std::abs(away.y) < apart.y;
    name->SetAnchoredPosition(isCovered ? Engine::Vector2(home.x, arrow.y + std::copysign(apart.y, away.y)) : home);
  }
}

void UINavigationPopup::Set(const DesignPtr<NavigationWaypointDesign>& design) {
  textName->SetText(design->GetName());
  textDesc->SetText(design->GetDesc());
  image->Set(design->GetImagePath(), true);
  // A new Set replaces the handler of the one before, so the button leads only to the place that
  // is described now.
  going = button->Clicked().Subscribe([design] {
    UIManager::Instance().BackAll();
    NavigationManager::Instance().Show(design);
  });
}

void ButtonNavigationPopup::OnStart() {
  auto* button = Object().Get<Engine::Button>();
  if (!button) return;
  button->Clicked()
      .Subscribe([this] {
        auto design = DesignManager::GetNavigationWaypointDesign(id);
        // An id without a design opens nothing, since the popup's Set uses the design without a
        // check.
        if (!design) return;
        UIManager::Instance().Push(Tavi::UIUserType::NavigationPopup, false).Get<UINavigationPopup>()->Set(design);
      })
      .AddTo(this);
}

void ButtonNavigationCancel::OnStart() {
  auto& guide = NavigationManager::Instance();
  Tavi::UIComponentExtensions::SubscribeToActive(guide.IsShowing().AsObservable(), Object()).AddTo(this);
  if (button) button->Clicked().Subscribe([&guide] { guide.Hide(); }).AddTo(this);
}

void ButtonGuideInfo::OnStart() {
  auto* button = Object().Get<Engine::Button>();
  if (!button) return;
  auto ask = [] {
    auto warning = GetString("ui_popup_exit_warning");
    return UIManager::Instance().ShowPopupYesOrNo("", warning);
  };
  button->Clicked()
      .Subscribe([this, ask] {
        ask()
            .Subscribe([](bool yes) {
              if (yes) Engine::Application::Current().OpenUrl(DesignManager::ClientConfig().GuideWebUrl);
            })
            .AddTo(this);
      })
      .AddTo(this);
}

}  // namespace Game
