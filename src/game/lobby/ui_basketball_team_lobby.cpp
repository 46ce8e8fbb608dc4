/*
 * Runs the lobby of a basketball team, from the search for players to the countdown. The play and
 * ready buttons don't change the screen themselves: they send requests, and the screen follows
 * when the city's team reports a new matching state, handled by `Apply`, or a changed team, drawn
 * by `CreatePreview`. `Set` makes these two subscriptions and `OnUIHide` ends them, so `Set` must
 * run at each opening. The lobby's own requests share `asking`, while the waiting panel keeps its
 * cancellation apart.
 */
#include "game/lobby/ui_basketball_team_lobby.h"

#include <algorithm>

#include "core/sound_triggers.h"
#include "engine/render/rich_text.h"
#include "engine/scene_object.h"
#include "engine/tween.h"
#include "game/chat/chatting_manager.h"
#include "game/city/world_object_city.h"
#include "game/data/model/contents_models.h"
#include "game/data/model/model_manager.h"
#include "game/data/model/user_model.h"
#include "game/lobby/basketball_team_requests.h"
#include "game/lobby/save_data_contents_position.h"
#include "game/lobby/ui_basketball_position_select.h"
#include "game/lobby/ui_matching_character_view.h"
#include "game/screens/ui_manager_extension.h"
#include "rules/design/design_table.h"
#include "ui/ui_ids.h"
#include "ui/ui_manager.h"

namespace Game {

using Packet::ContentsType;
using Tavi::UIManager, Tavi::UIUserType;

// The cast is to a reference, so a storage model of another type throws `std::bad_cast` instead of
// giving null.
static CharacterContentsStorageModelMine& Mine() {
  auto& model = ModelManager::Instance().GetUserModel();
  return dynamic_cast<CharacterContentsStorageModelMine&>(*model.ContentsStorageModel);
}

// ---------- the team ----------

void PanelCharacterPreviewBasketBallTeamLobby::HideFigure() {
  if (figure) figure->SetActive(false);
}

void PanelCharacterPreviewBasketBallTeamLobby::Set(BasketBallTeamMemeber* member) {
  // Comes first, so that the ready state of the previous member can't switch the image of a place
  // that now shows someone else or nobody.
  disposable.Dispose();
  if (figure) figure->SetActive(true);
  if (missing) missing->SetActive(!member);
  textUserName->Object().Parent()->SetActive(member);
  // An empty place makes no new subscription, so the mark of the previous member has to be hidden
  // here.
  if (ImageReady) ImageReady->SetActive(false);
  if (!member) {
    ImagePosition->Clear();
    return panelCharacterPreview->DestroyPreview();
  }
  panelCharacterPreview->CreateCharacterPreview(member->Model, CharacterObjectBase::TemplateType::PreviewContents,
                                                CharacterObjectBase::AnimatorType::PreviewContents,
                                                CharacterObjectBase::Preview);
  auto [contents, position] = member->Model->ContentsStorageModel->Current();
  ImagePosition->Set(TypeDesign::GetContentsPositionUIIconPath(contents, position));
  textUserName->SetText(Engine::WithoutTags(member->Model->UserName));
  disposable = member->IsReady.Subscribe([this](bool isReady) {
    if (ImageReady) ImageReady->SetActive(isReady);
  });
}

// ---------- waiting ----------

void PanelBasketballMatchingWating::OnStart() {
  buttonCancel->Clicked().Subscribe([this] { Back(); }).AddTo(this);
}

void PanelBasketballMatchingWating::Back() {
  // Stops a second click while the request runs. An answer and a failure both enable the button
  // again; the panel itself disappears only when `Apply` sees a state other than `WaitingTeam`.
  buttonCancel->SetInteractable(false);
  auto again = [this](auto...) { buttonCancel->SetInteractable(true); };
  cancelling.Follow(PacketHandlerWorld::BasketballMatchingCancelClient(), again, again);
}

void PanelBasketBallStartCountDown::OnStart() {
  auto* city = WorldObjectCity::Current();
  if (!city) return;
  city->Team.MatchLeftTime.Subscribe([this](int seconds) { Show(seconds); }).AddTo(this);
  city->Team.ChangedMatchingState.Observe()
      .Subscribe([this, city] {
        // Depends on the order of the values in `MatchingState`: the background shows only for
        // those after `WaitingTeam`.
        if (imageBackgound) imageBackgound->SetActive(city->Team.BasketBallMatchingState > MatchingState::WaitingTeam);
      })
      .AddTo(this);
}

// In the last seconds, each number starts large and shrinks to its normal size.
void PanelBasketBallStartCountDown::Show(int seconds) {
  auto scale = [this](float size) { textTimer->Object().SetLocalScale(Engine::Vector3::One() * size); };
  // The tween of the previous number must end before the scale is reset, or it would go on
  // overwriting the size.
  disposableEffectScale.Dispose();
  textTimer->SetText(std::to_string(seconds));
  scale(1);
  // With a start time of 9, the numbers 9 to 1 are animated, while 10 and 0 just appear at normal
  // size.
  if (seconds < 1 || seconds > effectStartTime) return;
  // With a ratio of 1.2, the size is 1.2 at x = 0, 1.1 at x = 0.5 and 1 at the end.
  disposableEffectScale =
      Engine::Tween(1).Subscribe([=, this](float x) { scale(Engine::Lerp(effectScaleRatio, 1, x)); });
}

// ---------- the lobby ----------

void UIBasketBallTeamLobby::OnStart() {
  UIUser::OnStart();
  UIManagerExtension::UseEmptyCamera(*this);
  InitButtons();
}

// Called when the player leaves the lobby, but not on the way to a match, when the next screen only covers it. A search
// that the server hasn't confirmed yet is cancelled, too.
void UIBasketBallTeamLobby::OnUIHide() {
  // Done before the team is cleared below, so that the change can't redraw a lobby that is being
  // hidden.
  disposables.Clear();
  if (!asking.IsDisposed())
    asking.Follow(
        PacketHandlerWorld::BasketballMatchingCancelClient(), [](bool) {}, [](std::exception_ptr) {});
  if (auto* city = WorldObjectCity::Current()) city->Team.ClearTeamMember();
}

// A screen over the lobby shows a character of its own.
void UIBasketBallTeamLobby::OnUIBlur() {
  isCovered = true;
  for (auto& panel : panelPreviews) panel->HideFigure();
}

void UIBasketBallTeamLobby::OnUIFocus() {
  isCovered = false;
  // Has `CreatePreview` draw the team again, which also brings back the figures that `OnUIBlur`
  // hid. The flag must be off by now, or `CreatePreview` would return at once.
  if (auto* city = WorldObjectCity::Current()) city->Team.ChangedTeam.OnNext();
}

void UIBasketBallTeamLobby::InitButtons() {
  buttonPlay->Clicked().Subscribe([this] { FindTeam(); }).AddTo(this);
  buttonReady->Clicked().Subscribe([this] { ReadyForMatch(true); }).AddTo(this);
  buttonCancel->Clicked().Subscribe([this] { ReadyForMatch(false); }).AddTo(this);
  SetCustomBackButtonHandler([this] { Back(); });
  buttonBack->Clicked().Subscribe([this] { Back(); }).AddTo(this);
  buttonCharacterView->Clicked()
      .Subscribe([] {
        UIManager::Instance().Push(UIUserType::MatchingCharacterView, true).Get<UIMatchingCharacterView>()->Set();
      })
      .AddTo(this);
  buttonTeamPosition->Clicked()
      .Subscribe([] {
        auto& picker = UIManager::Instance().Push(UIUserType::BasketBallPositionSelect);
        picker.Get<UIBasketBallPositionSelect>()->Set(int(Mine().Current().second));
      })
      .AddTo(this);
}

void UIBasketBallTeamLobby::Set() {
  constexpr auto contents = ContentsType::Basketball;
  auto* city = WorldObjectCity::Current();
  if (!city) return;
  // Without this, a second call with no `OnUIHide` in between would handle each change twice.
  disposables.Clear();
  isCovered = false;
  panelMatchingWaiting->Object().SetActive(false);
  SaveDataContentsPosition::LoadIfNot();
  auto* saved = SaveDataContentsPosition::Content()->TryGet(contents);
  // A player with no saved position starts with the first one in the game's range.
  city->Team.InitTeamMember(int(saved ? *saved : TypeDesign::GetContentsPositionRange(contents).first));
  Mine().UpdateUnsettedCostumes();
  textMatchName->SetText(TypeDesign::GetContentsName(contents));
  buttonTeamPosition->Object().SetActive(TypeDesign::GetContentsPositionCount(contents) > 0);
  disposables.Own(city->Team.ChangedTeam.Observe().Subscribe([this] { CreatePreview(); }));
  disposables.Own(
      city->Team.ChangedMatchingState.Observe().Subscribe([this, city] { Apply(city->Team.BasketBallMatchingState); }));
}

// Plays a sound when a team is found, for players who have looked away meanwhile.
void UIBasketBallTeamLobby::CallBack(MatchingState state) {
  auto* sound = Object().Get<Tavi::SoundTrigger>();
  // Stores whether this state is a search and yields whether the last one was. It runs on each
  // call, with or without a sound, so the flag stays current: `WaitingTeam` and then `TeamMatched`
  // plays the sound, but a second `TeamMatched` in a row doesn't.
  bool hasSearched = std::exchange(wasSearching, state == MatchingState::WaitingTeam);
  if (hasSearched && sound && state == MatchingState::TeamMatched) sound->Play();
}

void UIBasketBallTeamLobby::Apply(MatchingState state) {
  using enum MatchingState;
  CallBack(state);
  buttonPlay->Object().SetActive(state == NotMached);
  buttonReady->Object().SetActive(state == TeamMatched);
  buttonCancel->Object().SetActive(state == Ready);
  panelMatchingWaiting->Object().SetActive(state == WaitingTeam);
  // From `Ready` on, the player can neither change position nor use this back button.
  for (auto* button : {&buttonTeamPosition, &buttonBack}) (*button)->SetInteractable(state < Ready);
  if (state > WaitingTeam) return;
  // The player keeps the position that they had in the last team.
  int position = int(Mine().Current().second);
  auto& team = WorldObjectCity::Current()->Team;
  // Drops the members of the last team, then sets the team up again from the position, as `Set`
  // does when the lobby opens.
  team.ClearTeamMember();
  team.InitTeamMember(position);
}

// Shows this phone's player first. While a screen covers the lobby, the characters are hidden and can't be dressed:
// `OnUIFocus` makes up for it.
void UIBasketBallTeamLobby::CreatePreview() {
  if (isCovered) return;
  std::vector<BasketBallTeamMemeber*> members;
  int mine = ModelManager::Instance().GetUserModel().UserIdx;
  // The player goes to the front and the others keep their order: for users 3, 5 and 8 on a phone
  // of user 5, the list becomes 5, 3, 8.
  for (auto& [user, member] : WorldObjectCity::Current()->Team.TeamMembers)
    members.insert(user == mine ? members.begin() : members.end(), member.get());
  // Fills up with null, so that each panel has an entry: two members and three panels give one
  // null, which empties the third place. If there are more members than panels, the list keeps its
  // length and the loop leaves out the rest.
  members.resize(std::max(members.size(), panelPreviews.size()));
  for (std::size_t i = 0; i < panelPreviews.size(); ++i) panelPreviews[i]->Set(members[i]);
}

void UIBasketBallTeamLobby::FindTeam() {
  auto [contents, position] = Mine().Current();
  // Saved before the request, so the choice is kept even if the search fails.
  SaveDataContentsPosition::Remember(contents, position);
  asking.Follow(
      PacketHandlerWorld::BasketballMatchingRequestClient(int(position), int(TypeDesign::MatchingMode::Team_3on3)),
      [](auto...) {}, [](std::exception_ptr) {});
}

void UIBasketBallTeamLobby::ReadyForMatch(bool isReady) {
  asking.Follow(
      PacketHandlerWorld::BasketballMatchingReadyClient(isReady), [](auto...) {}, [](std::exception_ptr) {});
}

// What going back means depends on the state. With no search, or without a city, it leaves the
// lobby; during a search it only cancels the search; with a team it asks the server to leave the
// team, and the lobby stays open.
void UIBasketBallTeamLobby::Back() {
  auto* city = WorldObjectCity::Current();
  auto state = city ? city->Team.BasketBallMatchingState : MatchingState::NotMached;
  if (state == MatchingState::NotMached) return void(UIManager::Instance().Back());
  if (state == MatchingState::WaitingTeam) return panelMatchingWaiting->Back();
  auto tell = [](bool hasLeft) {
    auto text = GetString("ui_contents_messgae_teamout_me");
    // The chat tells of the exit only if the server confirms it.
    if (hasLeft) ChattingManager::Instance().AddMessage(ChattingMessageType::BasketBallTeamOut, "", text);
  };
  asking.Follow(PacketHandlerWorld::BasketballMatchingReadyOutClient(), tell, [](std::exception_ptr) {});
}

}  // namespace Game
