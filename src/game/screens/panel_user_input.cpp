/*
 * Fits the on-screen controls to what the player is doing. OnStart subscribes to the current
 * action, and Show picks the panels for it; in a vehicle it also follows the movement and the
 * controller, to enable the exit button. These extra subscriptions belong to `whileActing` and end
 * with the action, while the others last as long as the component.
 */
#include "game/screens/panel_user_input.h"

#include "core/value_ex.h"
#include "game/character/character_controller_player.h"
#include "game/character/character_movement_default.h"
#include "game/character/character_object_default.h"
#include "game/screens/ui_manager_extension.h"
#include "ui/ui_manager.h"

namespace Game {

using Action = Packet::CharacterActionType;
using Tavi::ValueEx::In;

static void SetActive(const Engine::Ref<Engine::SceneObject>& panel, bool active) {
  if (panel) panel->SetActive(active);
}

void PanelUserInputDefault::OnStart() {
  UIManagerExtension::UseInputAction(*this, inputAction, useInputActionShowOnly);
  if (auto* player = Player())
    player->Action().CurrentAction().Subscribe([this, player](Action action) { Show(*player, action); }).AddTo(this);
  // Both exit buttons do the same, and either may be unset.
  for (auto* exit : {&buttonActionExit, &buttonActionExitVehicle})
    if (*exit) (*exit)->Clicked().Subscribe([this] { ExitAction(); }).AddTo(this);
  // The rest of the method is about this button alone, so anything that is needed without it must
  // go above.
  if (!buttonEnter) return;
  buttonEnter->Clicked()
      .Subscribe([] {
        // Read at the click, as the selection may have changed or been cleared since the button
        // appeared.
        auto contents = UIManagerExtension::Instance().SelectedContentsType.Value();
        if (contents) UIManagerExtension::ShowContentsEnter(*contents);
      })
      .AddTo(this);
  auto maySee = [](const std::optional<Packet::ContentsType>& contents, bool isStacked) {
    // No selection counts as Main, so the button is hidden in both cases, and also while screens
    // are stacked.
    return contents.value_or(Packet::ContentsType::Main) != Packet::ContentsType::Main && !isStacked;
  };
  Engine::CombineLatest(maySee, UIManagerExtension::Instance().SelectedContentsType.AsObservable(),
                        Tavi::UIManager::Instance().IsStacked().AsObservable())
      .Subscribe([this](bool visible) { buttonEnter->Object().SetActive(visible); })
      .AddTo(this);
}

void PanelUserInputDrawing::OnStart() { UIManagerExtension::UseInputAction(*this, inputAction, false); }

void PanelUserInputDefault::Show(CharacterObjectDefault& player, Action action) {
  // Must come first: the subscriptions of an earlier vehicle action would go on setting the exit
  // button.
  whileActing.Clear();
  // None and SocialAction show the idle panel and the stick, Vehicle the stick and its own panel,
  // and the seated actions just panelAction. An action in none of these lists hides all four.
  SetActive(panelIdle, In(action, Action::None, Action::SocialAction));
  SetActive(panelAction, In(action, Action::Sit, Action::SitBeautyShop, Action::InteractionFurniture));
  SetActive(panelStick, In(action, Action::None, Action::Vehicle, Action::SocialAction));
  SetActive(panelActionVehicle, action == Action::Vehicle);
  auto* movement = player.GetMovement<CharacterMovementDefault>();
  auto* controller = movement ? movement->GetController<CharacterControllerPlayer>() : nullptr;
  if (action != Action::Vehicle || !controller || !buttonActionExitVehicle) return;
  // The player can't get off in the air.
  auto mayGetOff = [=](auto, auto) {
    // The arguments only signal that something changed; the state is read afresh from both
    // objects.
    return movement->CurrentMoveState() == MoveState::Ground && controller->GetUseInput() == UseInputType::Yes;
  };
  whileActing.Own(Engine::CombineLatest(mayGetOff, movement->Changed.Observe(), controller->Changed.Observe())
                      .Subscribe([this](bool may) { buttonActionExitVehicle->SetInteractable(may); }));
}

void PanelUserInputDefault::ExitAction() {
  if (auto* player = Player()) player->Action().AskToEnd();
}

}  // namespace Game
