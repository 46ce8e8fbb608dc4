/*
 * Fills three small parts of the screen: the citizen's level, the local time, and a button that
 * opens another screen.
 */
#include "ui/hud/small_panels.h"

#include "data/model/model_manager.h"
#include "engine/local_time.h"
#include "engine/scene_object.h"
#include "engine/text_format.h"
#include "ui/ui_manager.h"

namespace Game {

void UserProfile::OnStart() {
  auto& citizen = ModelManager::Instance().Citizen();
  // The handler holds a reference to the citizen, which must therefore outlive the subscription.
  citizen.levelChanged.Observe()
      .Subscribe([this, &citizen] { m_levelText->SetText(std::to_string(citizen.level())); })
      .AddTo(this);
}

void PanelLocalTime::OnUpdate() {
  auto now = Engine::LocalTime::Now();
  // Midnight, hour 0, is AM, and noon, hour 12, is PM.
  textLocalTime->SetText(Engine::Format("{0}  {1:hh:mm}", now.hour < 12 ? "AM" : "PM", now));
}

void ButtonUIUserOpen::OnStart() {
  if (auto* button = Object().Get<Engine::Button>())
    button->Clicked()
        .Subscribe([this] { Tavi::UIManager::Instance().Push(Tavi::UIUserType(uiType), hide); })
        .AddTo(this);
}

}  // namespace Game
