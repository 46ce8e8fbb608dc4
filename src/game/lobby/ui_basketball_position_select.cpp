#include "game/lobby/ui_basketball_position_select.h"

#include "engine/scene_object.h"
#include "engine/text_format.h"
#include "game/city/world_object_city.h"
#include "game/data/model/contents_models.h"
#include "game/data/model/model_manager.h"
#include "game/data/model/user_model.h"
#include "game/lobby/basketball_team_requests.h"
#include "rules/design/design_table.h"
#include "ui/ui_manager.h"

namespace Game {

static auto& Mine() { return *ModelManager::Instance().GetUserModel().ContentsStorageModel; }

void BasketBallStatElement::Set(TypeDesign::CharacterStatType type, int value) {
  constexpr float best = 10;
  textName->SetText(GetString(Engine::Format("ui_basketball_stat_name_{0}", int(type))));
  panelProgress->SetRate(float(value) / best);
  textvalue->SetText(std::to_string(value));
}

void UIBasketBallPositionSelect::OnStart() {
  UIUser::OnStart();
  SetCustomBackButtonHandler([this] { Back(); });
  buttonBack->Clicked().Subscribe([this] { Back(); }).AddTo(this);
}

void UIBasketBallPositionSelect::Set(int position) {
  disposables.Clear();
  prevPosition = position;
  hasAsked = false;
  Choose(position);
  auto toggles = Object().GetAllInTree<Tavi::ToggleCustom>();
  if (std::size_t(position) < toggles.size()) toggles[std::size_t(position)]->SetIsOn(true);
  for (int i = 0; i < int(toggles.size()); ++i)
    disposables.Own(toggles[std::size_t(i)]->OnValueChangedAsObservable().Subscribe([=, this](bool on) {
      if (on && i != chosen) Choose(i);
    }));
}

static void PlayAs(int position) {
  Mine().Back();
  Mine().Push({Packet::ContentsType::Basketball, TypeDesign::ContentsPosition(position)});
}

void UIBasketBallPositionSelect::Choose(int position) {
  chosen = position;
  PlayAs(position);
  panelCharacterPreview->CreatePlayerPreview(CharacterObjectBase::TemplateType::PreviewContents,
                                             CharacterObjectBase::AnimatorType::PreviewContents,
                                             CharacterObjectBase::Preview);
  auto bars = Object().GetAllInTree<BasketBallStatElement>();
  auto& stats = Mine().Get()->StatModel->Get();
  for (std::size_t i = 0; i < std::min(bars.size(), stats.size()); ++i) bars[i]->Set(stats[i].first, stats[i].second);
}

// Once the player searches for a team or has one, the server must accept a new position before this screen closes. In a
// team that was found while the screen was open, the player still has the old position, but the one that is shown here
// counts. Whatever the server says, the player can always return to the old position.
void UIBasketBallPositionSelect::Back() {
  auto* city = WorldObjectCity::Current();
  PlayAs(chosen);
  bool isNew = chosen != prevPosition;
  auto close = [this] { Tavi::UIManager::Instance().Close(GetId()); };
  if (city && (isNew || hasAsked) && city->Team.BasketBallMatchingState != MatchingState::NotMached) {
    auto answer = [=](bool accepted) {
      if (accepted && isNew) close();
    };
    asking.Follow(PacketHandlerWorld::BasketballMatchingPositionChangeClient(chosen), answer,
                  [](std::exception_ptr) {});
    hasAsked = true;
    if (isNew) return;
  }
  if (city) city->Team.ChangedTeam.OnNext();
  close();
}

}  // namespace Game
