/*
 * Fills the screens for the line-ups, the countdown, the change of attack, a goal and the end of a
 * match. Some get what they show through `Set`, while the line-ups and the attack screen look it
 * up in the current match, and show no players or sides if there is none. Apart from the rows of a
 * team, which are copied once, panels are only switched on and off.
 */
#include "game/basketball/screens/effect_screens.h"

#include "core/sound_triggers.h"
#include "engine/assets/assets.h"
#include "engine/render/rich_text.h"
#include "engine/scene_object.h"
#include "engine/timers.h"
#include "game/basketball/match/world_object_basketball.h"
#include "game/character/character_object_default.h"
#include "game/data/model/contents_models.h"
#include "game/data/model/user_model.h"
#include "rules/design/type_design.h"

namespace Game {

void MatchEffect::OnStart() {
  UIUser::OnStart();
  DisableAndroidBackButton();
}

// ---------- before the first play ----------

void BasketBallEntryTeamElement::Set(const CharacterObjectBase& player) {
  auto [contents, position] = player.Model()->ContentsStorageModel->Current();
  imageIcon->Set(TypeDesign::GetContentsPositionUIIconPath(contents, position));
  textUserName->SetText(Engine::WithoutTags(player.Model()->UserName));
}

// Has to run once before `Set`, which only fills rows that already exist. A second run would
// forget the first copies without removing them.
void PanelBasketBallEntryTeam::Init() {
  constexpr int most = 3;
  element->Object().SetActive(false);
  elements = {Engine::Ref(*element)};
  while (elements.size() < most)
    elements.emplace_back(element->Object().Copy(&Object()).Get<BasketBallEntryTeamElement>());
}

void PanelBasketBallEntryTeam::Set(const std::vector<const CharacterObjectBase*>& players) {
  // With two players and three rows, the third row stays off. A fourth player would get no row.
  for (std::size_t i = 0; i < std::min(players.size(), elements.size()); ++i) {
    elements[i]->Object().SetActive(true);
    elements[i]->Set(*players[i]);
  }
}

void UIBasketBallEntry::OnCreate() {
  panelHome->Init();
  panelAway->Init();
}

void UIBasketBallEntry::Set() {
  std::vector<const CharacterObjectBase*> home, away;
  if (auto* match = WorldObjectBasketBall::Current())
    for (auto* player : match->GetPlayers()) (player->IsHomeTeam ? home : away).push_back(player->Parent());
  panelHome->Set(home);
  panelAway->Set(away);
}

void UIBasketBallEffectGameStart::OnUIShow() {
  constexpr double untilThree = 2.5;
  panelCount->SetActive(false);
  // The digits 3, 2 and 1 appear 2.5, 3.5 and 4.5 seconds after the screen. Each new wait takes
  // the place of the last in `counting`, so showing the screen again starts over instead of
  // counting twice.
  counting = Engine::After(untilThree).Subscribe([this] { Count(3); });
}

void UIBasketBallEffectGameStart::Count(int left) {
  if (left == 0) return;
  textCount->SetText(std::to_string(left));
  // Switching the panel on plays its animation again.
  panelCount->SetActive(false);
  panelCount->SetActive(true);
  counting = Engine::After(1).Subscribe([=, this] { Count(left - 1); });
}

// ---------- between two plays ----------

void UIBasketBallEffectAttackDefenseChange::OnUpdate() {
  auto* match = WorldObjectBasketBall::Current();
  auto* mine = match ? match->GetMatchPlayer() : nullptr;
  bool isKnown = mine && match->IsHomeTeamAttack.has_value();
  // An away player has `IsHomeTeam` false, so `IsHomeTeamAttack` false means attack for them.
  // While the attacker is unknown, both panels stay off.
  bool isAttack = isKnown && match->IsHomeTeamAttack == mine->IsHomeTeam;
  panelAttack->SetActive(isAttack);
  panelDefense->SetActive(isKnown && !isAttack);
}

void UIBasketBallEffectGoalIn::Set(BasketBallGoalEffect goalEffect) {
  for (auto& effect : effects)
    if (effect.EffectObject) effect.EffectObject->SetActive(effect.GoalEffect == goalEffect);
}

// ---------- the end ----------

void UIBasketBallEffectGameOver::OnStart() {
  MatchEffect::OnStart();
  Engine::Assets::Load<Engine::AnimationClip>(motion)
      .Subscribe([this](const auto& clip) { Object().Get<Engine::Animator>()->Play(clip); })
      .AddTo(this);
}

bool UIBasketBallEffectGameOver::OnClipEvent(const std::string& call, const std::string&) {
  if (call != "SFXVictoryFromAnimation") return false;
  SFXVictoryFromAnimation();
  return true;
}

void UIBasketBallEffectGameOver::SFXVictoryFromAnimation() {
  Tavi::SoundTrigger::PlayOf(isVictory ? *panelVictory : *panelLose);
}

void UIBasketBallEffectGameOver::Set(bool victory) {
  // Kept for later, because the sound is only chosen when the clip calls for it.
  isVictory = victory;
  panelVictory->SetActive(victory);
  panelLose->SetActive(!victory);
}

void UIBasketBallEffectGameOverBuzzerBeater::Set(bool victory, const std::string& shooterName) {
  // This `Set` hides the one it calls, and doesn't override it: a call through the base class
  // leaves the name unfilled.
  UIBasketBallEffectGameOver::Set(victory);
  textName->SetText(Engine::WithoutTags(shooterName));
}

}  // namespace Game
