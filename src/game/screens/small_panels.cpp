/*
 * Small components that show the citizen's level and the local time, or open a screen at a click.
 * Both kinds of opener go through OpenOnClick, which ties the subscription to the component and
 * not to the button.
 */
#include "game/screens/small_panels.h"

#include "engine/local_time.h"
#include "engine/scene_object.h"
#include "engine/text_format.h"
#include "game/data/model/citizen_model.h"
#include "game/data/model/model_manager.h"
#include "ui/ui_manager.h"

namespace Game {

void UserProfile::OnStart() {
  auto& citizen = ModelManager::Instance().Citizen();
  citizen.levelChanged.Observe()
      .Subscribe([this, &citizen] { m_levelText->SetText(std::to_string(citizen.level())); })
      .AddTo(this);
}

void PanelLocalTime::OnUpdate() {
  auto now = Engine::LocalTime::Now();
  // The hours run from 01 to 12: 15:05 gives "PM  03:05", and midnight gives "AM  12:00".
  textLocalTime->SetText(Engine::Format("{0}  {1:hh:mm}", now.hour < 12 ? "AM" : "PM", now));
}

static void OpenOnClick(Engine::Component& owner, const Engine::Button& button, int screen, bool hide) {
  // The number and the flag are copied, so later changes to the fields don't affect the click.
  button.Clicked().Subscribe([=] { Tavi::UIManager::Instance().Push(Tavi::UIUserType(screen), hide); }).AddTo(&owner);
}

void ButtonUIUserOpen::OnStart() {
  if (auto* button = Object().Get<Engine::Button>()) OpenOnClick(*this, *button, uiType, hide);
}

void UserUIOpenButton::OnCreate() {
  // A button that is already set has priority over the one on this object.
  if (auto* button = component ? nullptr : Object().Get<Engine::Button>()) SetupRequired(*button);
}

void UserUIOpenButton::Initialze() {
  if (component) OpenOnClick(*this, *component, m_uiType, m_hide);
}

}  // namespace Game
