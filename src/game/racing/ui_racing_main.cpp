/*
 * Feeds the race screen from the player's car. Init takes the movement and the controller from the
 * player, and OnUpdate then reads both and rewrites the texts. The boost control turns drags into
 * button presses.
 */
#include "game/racing/ui_racing_main.h"

#include "core/value_ex.h"
#include "engine/text_format.h"
#include "rules/design/design_table.h"

namespace Game {

static std::string Label(const char* key, float value) { return Engine::Format(GetString(key), value); }

void UIRacingMain::OnStart() {
  UI::OnStart();
  UseInputAction(inputAction);
}

void UIRacingMain::Init(WorldObjectRacing&, CharacterObjectBase& player) {
  movement = player.GetMovement();
  car = player.GetMovement()->GetController<CharacterControllerPlayerRacingCar>();
  OnUpdate();  // fills in the texts before the screen is first seen
}

void UIRacingMain::OnUpdate() {
  constexpr float kilometresPerHour = 3.6f;
  static constexpr const char* states[] = {"Grip", "DriftPhase1", "DriftPhase2"};
  // There is no car until Init has run, so updates before that leave the texts alone.
  if (!car) return;
  auto& driving = car->Driving();
  // Takes velocity as metres per second, so a length of 10 shows as 36.
  int speed = Engine::RoundToInt(movement->Velocity.Length() * kilometresPerHour);
  textSpeed->SetText(Engine::Format(GetString("ui_racing_speed"), speed));
  textAcceleration->SetText(Label("ui_racing_acceleration", driving.CurrentAccelaration()));
  textSteer->SetText(Label("ui_racing_steer", driving.CurrentSteer()));
  // The state is used as an index, so the names must stay in the order of the enum.
  textDrivingState->SetText(states[int(driving.CurrentDivingState())]);
  textNitro->SetText(Label("ui_racing_nitro", driving.NitroGauge));
  panelNitro->SetRate(driving.NitroShare());
  textBoost->SetText(driving.BoostOn ? GetString("ui_racing_boost") : "");
  textRecord->SetText(Tavi::ValueEx::ToStringFormatTimerMSM(car->StopWatch.DeltaTime()));
  if (finish) finish->SetActive(car->StopWatch.IsPaused());
}

void PanelRacingBoostControl::OnDrag(Engine::PointerEvent& event) {
  // A drag in the wrong direction, or a purely sideways one, presses nothing.
  if (isOn ? event.delta.y < 0 : event.delta.y > 0) SendForOneFrame({1, 0});
}

}  // namespace Game
