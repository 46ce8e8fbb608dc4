/*
 * Runs a basketball match on this phone: it prepares the court, seats the players, and follows the
 * server from one play to the next with scores, clocks and controllers. InitPre builds `worldInfo`
 * and loads the assets, which InitFromServer and the spawned characters then rely on. Each play
 * starts with ResetFromServer and is shown by ShowPlay after the opening sequence. Resets, goals,
 * time-overs and the end of the match go through StopPlay first, so that no earlier sequence or
 * clock runs on into the next step. The game clock, the attack clock and the ball-out line are
 * shared with the gates that decide which actions may begin.
 */
#include "game/basketball/match/world_object_basketball.h"

#include <algorithm>
#include <set>

#include "core/config.h"
#include "core/constant.h"
#include "core/debugger.h"
#include "core/sound_manager.h"
#include "core/sound_triggers.h"
#include "core/value_ex.h"
#include "engine/assets/assets.h"
#include "engine/bodies/collider_base.h"
#include "engine/bodies/physics.h"
#include "engine/clock.h"
#include "engine/input/input_action.h"
#include "engine/log.h"
#include "engine/render/material.h"
#include "engine/rig/virtual_camera.h"
#include "engine/scene.h"
#include "engine/text_format.h"
#include "engine/timers.h"
#include "engine/world/mesh_renderer.h"
#include "game/basketball/action_requests.h"
#include "game/basketball/ball/ball_state_machine.h"
#include "game/basketball/bots/behaviour_tree.h"
#include "game/basketball/match/controllers.h"
#include "game/basketball/screens/match_hud.h"
#include "game/character/character_movement_default.h"
#include "game/character/character_object_default.h"
#include "game/data/model/contents_models.h"
#include "game/data/model/model_manager.h"
#include "game/data/model/user_model.h"
#include "game/world/world_manager.h"
#include "net/connection_manager.h"
#include "net/schema/basketball.h"
#include "net/schema/character.h"
#include "ui/ui_ids.h"
#include "ui/ui_manager.h"

namespace Game {

using Engine::Observable, Engine::Unit;
using Engine::Vector3;
using Packet::BasketballPose;
using Tavi::Constant;
using Tavi::UIManager, Tavi::UIUserType;

static constexpr const char* ShaderKeyword = "_BASKETBALL";

WorldObjectBasketBall::WorldObjectBasketBall() = default;
WorldObjectBasketBall::~WorldObjectBasketBall() = default;

// ---------- before the first push ----------

Observable<Unit> WorldObjectBasketBall::InitPre() {
  // Defer puts off the work on the court until somebody subscribes. The base class has its turn
  // after the assets have loaded.
  return Observable<Unit>::Defer([this] { return OpenCourt(); }).Then([this] { return WorldObject::InitPre(); });
}

Observable<Unit> WorldObjectBasketBall::OpenCourt() {
  // This must come before loading, because LoadAssets reads the `worldInfo` that is made here.
  PrepareCourt();
  return LoadAssets();
}

static Engine::SceneObject* FindByTag(const char* tag) {
  auto found = Engine::Scenes::Current().FindAllByTag(tag);
  return found.empty() ? nullptr : found.front();
}

std::shared_ptr<BasketBallBallWorldInfo> WorldObjectBasketBall::GenerateWorldInfoTest(
    BasketBallBallStateMachine& anyBall) const {
  auto info = std::make_shared<BasketBallBallWorldInfo>();
  auto design = DesignManager::GetBasketBallDesign();
  info->World = const_cast<WorldObjectBasketBall*>(this);
  info->Ball = anyBall;
  info->RimCenter = FindByTag(Constant::Tag::BasketBallRimCenter);
  // The rim's centre is required, while a missing rim animator is tolerated and checked for
  // wherever it is used here.
  if (!info->RimCenter) throw std::runtime_error("the court has no rim");
  info->RimCenterPosPlane = Tavi::ValueEx::SetZeroY(info->RimCenter->Position());
  if (auto* rim = FindByTag(Constant::Tag::BasketBallRim)) {
    info->RimAnimator = rim->Get<Engine::Animator>();
    info->RimAnimatorBallPivot = rim->Find(Constant::CharacterBone::BasketBallCatch);
  }
  info->GravityDefault = design->GravityBallDefault;
  info->GravityShoot = design->GravityBallShoot;
  return info;
}

// Removes any figures on a pivot. They only show people who build the scene how it will look.
static void Clear(const Engine::Ref<Engine::SceneObject>& pivot) {
  // The loop runs over a copy of the list, since destroying a child may change the pivot's own
  // list.
  if (pivot)
    for (auto* child : std::vector(pivot->Children())) child->Destroy();
}

void WorldObjectBasketBall::PrepareCourt() {
  worldInfo = GenerateWorldInfoTest(*ball);
  if (worldInfo->RimAnimator) worldInfo->RimAnimator->Object().GetOrAdd<Tavi::SoundFromAnimation>();
  ball->WorldInfo = worldInfo;
  // The ball stays hidden until ShowPlay gives it to a player.
  ball->Object().SetActive(false);
  if (goalPost) goalPost->Object().SetPosition(worldInfo->RimCenter->Position());
  EnableBallOutLine(false);
  for (auto* pivots : {&startPivots, &gameOverPivots})
    for (auto& pivot : *pivots) Clear(pivot);
  Clear(gameOverBuzzerBeaterPivot);
  Engine::ShaderGlobals::Current().SetKeyword(ShaderKeyword, true);
}

// Loads an asset and keeps it in `assets`, under `number`.
template <class T, class K>
static Observable<Unit> LoadInto(std::map<K, std::shared_ptr<const T>>& assets, K number, const std::string& key) {
  // The map is held by reference and filled when the asset arrives, so it must outlive the
  // loading. The callers pass members of the match.
  return Engine::Assets::Load<T>(key).Map([&assets, number](const auto& loaded) {
    assets[number] = loaded;
    return Unit();
  });
}

// For sounds, motions and bots without which a match can still be played.
static Observable<Unit> OrWithout(const Observable<Unit>& loading) {
  // A failure is logged and turned into an ordinary result, since a single error would otherwise
  // fail the whole WhenAll in LoadAssets. Whoever uses such an asset must cope with its absence,
  // as SFX and BindAIPlayer do.
  return loading.Catch([](std::exception_ptr error) {
    Tavi::LogError(error);
    return Observable<Unit>::Return({});
  });
}

Observable<Unit> WorldObjectBasketBall::LoadAssets() {
  std::vector<Observable<Unit>> loading;
  // Several goal designs may share a clip, and the set loads it once. With the ids 3, 3, 0 and 5,
  // the clips 3 and 5 are loaded, because 0 means that there is none.
  std::set<int> clips;
  for (auto& goal : DesignManager::GetBasketBallGoalDesigns())
    if (goal->RimBoundAnimationId != 0) clips.insert(goal->RimBoundAnimationId);
  for (int id : clips)
    loading.push_back(OrWithout(LoadInto(
        rimBoundAnimations, id,
        Engine::Format("{0}/Player/Animation/BasketBall/hoop_{1}.fbx", Tavi::Config::Catalog::RemotePath, id))));
  for (auto& tree : treeInfos) loading.push_back(OrWithout(LoadInto(trees, tree.Position, tree.Tree)));
  for (auto& sound : audioSFX) loading.push_back(OrWithout(LoadInto(sounds, sound.Type, sound.Clip)));
  // The index becomes the key under which SetMotions looks up a player's position, so the order of
  // `animatorControllers` must match the numbers of the positions. These loads aren't wrapped in
  // OrWithout: if one fails, the court doesn't open.
  for (int i = 0; i < int(animatorControllers.size()); ++i)
    loading.push_back(LoadInto(controllers, i, animatorControllers[std::size_t(i)]));
  if (worldInfo->RimAnimator)
    loading.push_back(
        OrWithout(Engine::Assets::Load<Engine::AnimatorController>(rimController).Map([this](const auto& loaded) {
          worldInfo->RimAnimator->SetController(loaded);
          return Unit();
        })));
  // The actions are required too, since InitFromServer dereferences them without a check.
  loading.push_back(Engine::Assets::Load<Engine::InputActionSet>(inputActions).Map([this](const auto& loaded) {
    actions = loaded;
    return Unit();
  }));
  return Engine::WhenAll(loading).AsUnit();
}

// The keyword is set globally for shaders and not on the court's own materials, so it would stay
// on after the match if it weren't cleared here.
void WorldObjectBasketBall::OnDestroy() { Engine::ShaderGlobals::Current().SetKeyword(ShaderKeyword, false); }

// ---------- who plays ----------

CharacterObjectBase* WorldObjectBasketBall::SpawnCharacter(const Packet::MoveInServerNotify& packet) {
  constexpr float progress = 0.02f;
  // A repeated notice returns the figure that is already there, and the loading bar doesn't
  // advance a second time for it.
  if (auto* known = GetCharacter(packet.UserIndex())) return known;
  auto* character = WorldObject::SpawnCharacter(packet);
  if (auto* player = Player::Of(character)) player->WorldInfo = worldInfo;
  UIManager::AddLoadingProgressRate(progress);
  return character;
}

WorldObjectBasketBall* WorldObjectBasketBall::Current() {
  return WorldManager::Instance().CurrentWorld<WorldObjectBasketBall>();
}

bool WorldObjectBasketBall::IsHeard() {
  return Tavi::ConnectionManager::Instance().IsVerified(Tavi::ConnectionType::World);
}

std::vector<WorldObjectBasketBall::Player*> WorldObjectBasketBall::GetPlayers() const {
  std::vector<Player*> players;
  for (auto* character : GetCharactersIncludePlayer())
    if (auto* player = Player::Of(character)) players.push_back(player);
  return players;
}

void WorldObjectBasketBall::InitFromServer(const Packet::BasketballInitServerNotify& packet) {
  // Either team may be missing. `emplace` keeps the first entry, so a user listed in both teams
  // would count as home.
  for (auto& [team, isHome] : {std::pair(packet.HomeTeam(), true), {packet.AwayTeam(), false}})
    if (team)
      for (int user : *team) isHomeByUser.emplace(user, isHome);
  auto& player = CreatePlayer(CharacterObjectBase::None);
  Player::Of(&player)->WorldInfo = worldInfo;
  CharacterControllerBase::Bind<CharacterControllerPlayerBasketball>(
      *player.GetMovement(), CharacterControllerPlayer::Parameter{actions, &actions->Find("Move"), nullptr});
  Follow(player.Object());
  // The own player must exist by now, because JoinTeams sets markers and greys out opponents
  // relative to that player.
  JoinTeams();
  if (auto* main = UIManager::Instance().FindUI<UIBasketBallMain>(UIUserType::BasketBallMain))
    main->Init(*this, *GetMatchPlayer());
  isFirstTurn = !packet.ReEnter();
  // Someone who enters for the first time goes on with the next reset. Someone who comes back gets
  // their record restored and waits, and doesn't see the opening sequence of a first turn.
  if (isFirstTurn) return;
  if (auto* record = packet.Record()) RestoreRecord(*record);
  WaitForNextPlay();
}

void WorldObjectBasketBall::JoinTeams() {
  auto& mine = *GetMatchPlayer();
  for (auto* player : GetPlayers()) {
    auto home = isHomeByUser.find(player->UserIndex());
    if (home != isHomeByUser.end()) player->IsHomeTeam = home->second;
    if (player->Marker()) player->Marker()->Set(*player, mine);
    if (!player->IsMyTeam(mine)) player->Parent()->Grayscale(true);
    SetMotions(*player);
  }
}

void WorldObjectBasketBall::SetMotions(Player& player) const {
  // If no controller is stored for the position, the figure keeps the one it has.
  if (auto controller = controllers.find(int(player.ContentsPosition())); controller != controllers.end())
    player.Parent()->Animator()->SetController(controller->second);
}

void WorldObjectBasketBall::Follow(Engine::SceneObject& player) const {
  for (auto& camera : vcams)
    if (camera) camera->follow = player;
}

void WorldObjectBasketBall::RestoreRecord(const Packet::BasketballReEnterRecordInfo& record) {
  using enum BasketBallRecordType;
  std::pair<BasketBallRecordType, int> counts[] = {
      {Score, record.Score()}, {Assist, record.Assist()},       {Block, record.Blocking()}, {Rebound, record.Rebound()},
      {Steal, record.Steal()}, {LooseBall, record.Looseball()}, {Error, record.Error()}};
  // The counts are added to the record and not set, so this belongs on a fresh one. The last
  // argument suppresses the change notice, since restored counts aren't new achievements.
  for (auto [type, count] : counts) AddPersonalRecord(type, count, true);
}

static CharacterControllerPlayer* ControllerOf(const CharacterObjectBase* player) {
  return player ? player->GetMovement()->GetController<CharacterControllerPlayer>() : nullptr;
}

void WorldObjectBasketBall::WaitForNextPlay() {
  // The own position isn't reported while waiting. ResetFromServer switches the reports on again
  // when the next play comes.
  ControllerOf(GetPlayer())->reports.isEnabled = false;
  UIManager::SetLoadingProgressRate(1);
  UIManager::DestroyLoading();
  UIManager::Instance().Navigate(UIUserType::MatchingWaitingReenter);
}

// ---------- a new play ----------

void WorldObjectBasketBall::ResetFromServer(std::shared_ptr<const Packet::BasketballPlayResetServerNotify> packet) {
  constexpr double loadingLingers = 0.5;
  // The previous play must be stopped before the new one is set up, as its sequence could
  // otherwise start clocks and bots in the middle of the setup.
  StopPlay();
  if (auto* controller = ControllerOf(GetPlayer())) controller->reports.isEnabled = true;
  BindingCharacterControllersOnReset(*packet);
  PutOnStart(*packet);
  EnableBallOutLine(false);
  UIManager::SetLoadingProgressRate(1);
  Engine::After(loadingLingers).Subscribe([] { UIManager::DestroyLoading(); }).AddTo(this);
  // Closing the open screens also removes the waiting screen of a player who has come back, before
  // the match screen opens.
  UIManager::Instance().BackAll();
  UIManager::Instance().Navigate(UIUserType::BasketBallMain);
  // The server's totals replace the ones that GoalFromServer has added up, which also makes up for
  // goals this phone has missed.
  scoreHome.Set(packet->HomeScore());
  scoreAway.Set(packet->AwayScore());
  // ShowPlay runs when the sequence calls back, so the lambda shares ownership of the packet. The
  // exchange makes sure that just one play counts as the first turn.
  PlayResetEffect(std::exchange(isFirstTurn, false), [this, packet] { ShowPlay(*packet); });
}

void WorldObjectBasketBall::BindingCharacterControllersOnReset(const Packet::BasketballPlayResetServerNotify& packet) {
  // Collects the characters this phone has to control as bots. If its entry lists 7 and 9, those
  // two get behaviour trees, and the other characters in the loop follow the network. A bot that
  // has moved to another phone is thereby released here.
  std::set<int> mine;
  int user = ModelManager::Instance().GetUserModel().UserIdx;
  if (packet.BotList())
    for (auto* bots : *packet.BotList())
      if (bots && bots->UserIndex() == user && mine.empty() && bots->TargetList())
        mine.insert(bots->TargetList()->begin(), bots->TargetList()->end());
  for (auto* character : GetCharacters())
    if (mine.contains(character->Model()->UserIdx))
      BindAIPlayer(*character);
    else
      CharacterControllerBase::Bind<CharacterControllerNetworkBasketball>(*character->GetMovement());
}

void WorldObjectBasketBall::BindingCharacterControllersOnContentsAISetting(
    const Packet::ContentsAISettingServerNotify& packet) {
  if (!packet.UserIndexList()) return;
  for (int user : *packet.UserIndexList()) {
    auto* character = GetCharacter(user);
    if (!character) continue;
    // A phone that was away may not know yet that another one has controlled the bot in between. The server hasn't
    // answered what the bot did here meanwhile, and the other phone only lets go of it when it hears from this one.
    auto* bot = character->GetMovement()->GetController<CharacterControllerPlayerAI>();
    if (bot && Now().IsLate()) bot->LetGo();
    BindAIPlayer(*character);
  }
}

void WorldObjectBasketBall::BindAIPlayer(CharacterObjectBase& character) {
  // A character that already has a bot controller keeps it, so its tree isn't restarted in the
  // middle of what it does.
  if (character.GetMovement()->GetController<CharacterControllerPlayerAI>()) return;
  auto& player = *Player::Of(&character);
  auto position = player.ContentsPosition();
  auto info = std::ranges::find(treeInfos, position, &AiBehaviourTree::Position);
  auto text = trees.find(position);
  // The server may be late to say which position a bot has in the team. The bot then gets its tree with the next play.
  if (info == treeInfos.end() || text == trees.end()) return;
  try {
    auto tree = std::make_unique<BehaviourTree>(*text->second, info->Tree, player);
    CharacterControllerBase::Bind<CharacterControllerPlayerAIBasketball>(*character.GetMovement(), std::move(tree));
  } catch (const std::exception& error) {  // a part of the tree is damaged: the bot stands still
    Engine::Log::Exception(error);
    // Without the damaged tree, later attempts for this position end at the lookup above and don't
    // raise the same error with each play. The character keeps the controller it had, as nothing
    // has been bound yet.
    trees.erase(text);
    return;
  }
  // The person who played this character until now may have left while they held a button.
  player.Screen(false);
  player.PostupAttack(false);
  player.Boxout(false);
}

void WorldObjectBasketBall::Stand(Player& player, const Engine::SceneObject& pivot) {
  player.Movement().MoveSimpleByPosition(pivot.Position());
  // The point looked at lies just ahead of the pivot, so the player takes over its direction. A
  // pivot at (2, 0, 3) that faces (0, 0, 1) makes the player look at (2, 0, 4).
  player.LookAt(pivot.Position() + pivot.Forward());
}

void WorldObjectBasketBall::PutOnStart(const Packet::BasketballPlayResetServerNotify& packet) {
  // Players pass through each other until the play begins.
  for (auto* player : GetPlayers()) player->Movement().ChangeLayerIgnore();
  if (!packet.PlayerPos()) return;
  for (auto* place : *packet.PlayerPos()) {
    auto* player = FindPlayer(place->UserIndex());
    if (!player) continue;
    // A negative index would become a huge number here and fail the range check below. Such a
    // player isn't moved but is still reset to the default pose and to idle.
    auto index = std::size_t(place->PositionIndex());
    if (index < startPivots.size() && startPivots[index]) Stand(*player, *startPivots[index]);
    player->ClearMark();
    player->PoseChange(BasketballPose::Default);
    player->Idle(true, true);
  }
}

void WorldObjectBasketBall::ShowPlay(const Packet::BasketballPlayResetServerNotify& packet) {
  auto* owner = FindPlayer(packet.BallOwner());
  float seconds = float(packet.RemainMsec()) / 1000;
  if (owner) {
    ball->Object().SetActive(true);
    ball->Own(*owner, false);
  }
  // On a phone that was away, the clock may have been wrong, so it can't limit what the screen shows.
  remainingTimeGamePrev = remainingTimeGamePrev && !matchTime.IsLate() ? TimerGame.RemainingSecClamp() : seconds;
  // The line above still needs the old reading of this clock, so the server's time may overwrite
  // it only now. A `RemainMsec` of 94500 gives 94.5 seconds, and the clock stays paused.
  TimerGame.SetRemainingTimeSec(seconds).Pause();
  // This reads the game clock, so it has to follow the line that sets it.
  SetAttackClock();
  TimerAttack.Pause();
  IsHomeTeamAttack = owner ? std::optional(owner->IsHomeTeam) : std::nullopt;
  refreshTimerAttack.OnNext({});
}

// ---------- clocks ----------

void WorldObjectBasketBall::SetAttackClock(float age) {
  // An attack can't outlast the game. With 8 seconds left to play, the attack clock gets at most
  // 8, and news that is 3 seconds old takes 3 off the full attack time.
  TimerAttack.SetRemainingTimeSec(std::min(TimerGame.RemainingSecClamp(), BasketBallDesign::AttackTimeSec - age));
}

float WorldObjectBasketBall::RemainingTimeGameForUI() const {
  // Keeps the displayed time from jumping up between plays. If the clock stood at 60.2 and the
  // server then sets 60.9, the screen shows 60.2 until the real clock has fallen below that.
  return std::min(TimerGame.RemainingSecClamp(), remainingTimeGamePrev.value_or(TimerGame.RemainingSecClamp()));
}

float WorldObjectBasketBall::RemainingTimeAttackForUI() const {
  // The attack time has the same upper limit as the game time, so with a limit of 5.2 an attack
  // clock at 5.9 is shown as 5.2.
  return std::min(TimerAttack.RemainingSecClamp(), remainingTimeGamePrev.value_or(TimerAttack.RemainingSecClamp()));
}

void WorldObjectBasketBall::AttackTimeStop() {
  TimerAttack.Pause();
  IsHomeTeamAttack.reset();
  refreshTimerAttack.OnNext({});
}

void WorldObjectBasketBall::AttackTimeResume(const Player& attacker) {
  // `isAiPlayerEnabled` also tells whether a play is running, as StopPlay clears it. If a team is
  // already attacking, the call changes nothing, so repeated calls do no harm.
  if (!isAiPlayerEnabled || IsHomeTeamAttack) return;
  TimerAttack.Resume();
  IsHomeTeamAttack = attacker.IsHomeTeam;
  refreshTimerAttack.OnNext({});
}

// Cutting the last sequence short comes first, since that may start the clock and the bots.
void WorldObjectBasketBall::StopPlay() {
  disposablesEffect.CutShort();
  // On a phone that was away, the clock has run on since the play ended.
  if (!TimerGame.IsPaused()) TimerGame.SetRemainingTimeSec(TimerGame.RemainingSec() + float(Now().AgeOfNews())).Pause();
  TimerAttack.Pause();  // such a phone hasn't seen the ball at the rim, which stops this clock
  isAiPlayerEnabled = false;
}

void WorldObjectBasketBall::StopClocks() {
  TimerGame.SetRemainingTimeSec(0);
  // If the old limit were kept, the next ShowPlay would take the zero from the clock as its new
  // limit, and the screen would show 0 through the whole next play.
  remainingTimeGamePrev.reset();
  AttackTimeStop();
}

void WorldObjectBasketBall::TimeOverFromServer(const Packet::BasketballTimeOverServerNotify& packet) {
  StopPlay();
  // When play stops for another reason, the game clock keeps its reading.
  if (packet.StopType() == Packet::BasketballTimeStopTypeEnum::TimeOver) StopClocks();
  PlayTimeOverEffect(packet.StopType());
}

void WorldObjectBasketBall::AttackTimeClearFromServer(const Packet::BasketballAttackTimeClearServerNotify& packet) {
  // The attack began when the server sent this, so the age of the news is taken off the clock.
  SetAttackClock(float(Now().AgeOfNews()));
  TimerAttack.Resume();
  IsHomeTeamAttack = packet.IsHome();
  refreshTimerAttack.OnNext({});
  if (!packet.BallClear()) return;
  EnableBallOutLine(true);
  // The holder may already stand behind the line, so the condition is checked at once and doesn't
  // wait for another step.
  if (ball->LastOwnedCharacter) BallClear(*ball->LastOwnedCharacter);
}

// ---------- points ----------

static bool IsDunk(int shootIndex) try {
  return DesignManager::GetBasketBallShootDesign(shootIndex)->ShootType == TypeDesign::BasketBallShootType::Dunk;
} catch (const std::exception&) {
  return false;  // the table doesn't know the shot
}

BasketBallGoalEffect WorldObjectBasketBall::ChooseGoalEffect(const Packet::BasketballGoalServerNotify& packet,
                                                             Score before, Score after) {
  using enum BasketBallGoalEffect;
  // The leads are signed from the home team's view, so their product is negative just when the
  // leading side has changed. From 10:12 to 13:12 the lead goes from -2 to 1, which gives
  // TurnAround even for a three-pointer. From a tie the product is 0, so that goal isn't a
  // turnaround. The order of the checks ranks the effects, with the end of the game first.
  int lead = before.home - before.away, leadNow = after.home - after.away;
  if (packet.End()) return GameOver;
  if (IsDunk(packet.ShootIndex())) return Dunk;
  if (before.home == 0 && before.away == 0) return Lead;
  if (lead * leadNow < 0) return TurnAround;
  return packet.GoalPoint() == 3 ? ThreePoint : None;
}

void WorldObjectBasketBall::GoalFromServer(const Packet::BasketballGoalServerNotify& packet) {
  StopPlay();
  AttackTimeStop();  // a phone that was away hasn't shown the ball at the rim
  int user = ModelManager::Instance().GetUserModel().UserIdx;
  if (packet.UserIndex() == user) AddPersonalRecord(BasketBallRecordType::Score, packet.GoalPoint());
  if (packet.AssistUserIndex() == user) AddPersonalRecord(BasketBallRecordType::Assist, 1);
  // The old score must be read before the points are added, because the choice of effect compares
  // both.
  Score before{scoreHome.Value(), scoreAway.Value()};
  auto& score = packet.HomeGoal() ? scoreHome : scoreAway;
  score.Set(score.Value() + packet.GoalPoint());
  PlayGoalEffect(ChooseGoalEffect(packet, before, {scoreHome.Value(), scoreAway.Value()}), packet.HomeGoal());
}

void WorldObjectBasketBall::EndFromServer(std::shared_ptr<const Packet::BasketballEndServerNotify> packet) {
  // This number in the packet means that there was no buzzer beater.
  constexpr int nobody = -1;
  StopPlay();
  StopClocks();
  isEnd = true;
  int shooter = packet->BuzzerBeaterUserIndex();
  PlayEndEffect(packet, shooter != nobody, shooter, packet->HomeScore() > packet->AwayScore(), false);
}

void WorldObjectBasketBall::AddPersonalRecord(BasketBallRecordType type, int count, bool notNotify) {
  // The list is filled with zeros on first use, one entry per type, so a type's number is also its
  // index. This requires the types to be numbered from 0 without gaps and `Error` to be the last.
  if (personalRecord.empty())
    for (int i = 0; i <= int(BasketBallRecordType::Error); ++i) personalRecord.emplace_back(BasketBallRecordType(i), 0);
  personalRecord[std::size_t(type)].second += count;
  personalRecordLatest = type;
  if (!notNotify) ChangedPersonalRecord.OnNext();
}

// ---------- the ball-out line ----------

void WorldObjectBasketBall::EnableBallOutLine(bool enable) {
  // The flag is set before the search for the line, so the rule holds even on a court where no
  // line is drawn.
  isEnabledBallOutLine = enable;
  auto* line = FindByTag(Constant::Tag::BasketBall3PointLine);
  using Property = Constant::Shader::Property;
  if (!line) return;
  for (auto* renderer : line->GetAllInTree<Engine::MeshRenderer>()) {
    auto& material = renderer->WritableMaterial();
    material.SetFloat(Property::BasketBallBallOutLienBlink, enable ? 1 : 0);
    // The start time is written just when the blinking is switched on, so the shader can count
    // from this moment.
    if (enable) material.SetFloat(Property::BasketBallBallOutLienBlinkTime, float(Engine::Clock::Current().Time()));
  }
}

void WorldObjectBasketBall::BallClear(Player& owner) {
  // Just the phone that controls the holder goes on from here, so that the others don't report the
  // same clearance too.
  if (!isEnabledBallOutLine || !owner.IsControllable() || !ball->IsOwned(owner)) return;
  for (auto& name : RaycastShootColliderName(owner.Position()))
    if (name == "cb_3point_001" || name == "cb_3point_far_001") {
      // The line is switched off before the notice is sent. Later calls then end at the first
      // check, and the server hears of the clearance once.
      EnableBallOutLine(false);
      return PacketHandlerWorld::BasketballBallClearClientNotify(owner.UserIndex());
    }
}

// ---------- the court ----------

std::shared_ptr<const Engine::AnimationClip> WorldObjectBasketBall::GetRimBoundAnimation(int id) const {
  // The result may be null, since the match also starts without clips that failed to load.
  auto found = rimBoundAnimations.find(id);
  return found == rimBoundAnimations.end() ? nullptr : found->second;
}

std::vector<std::string> WorldObjectBasketBall::RaycastShootColliderName(const Vector3& position) {
  std::vector<std::string> names;
  // The ray starts at height 1 and goes down 2 units, so it covers the heights from 1 to -1. The
  // height of `position` is ignored, and a jump doesn't change the zone.
  for (auto& hit : Engine::Physics::World().RaycastAll({{position.x, 1, position.z}, -Vector3::Up()}, 2)) {
    auto* collider = Engine::Physics::ComponentOf(*hit.collider);
    if (!collider || collider->Object().Tag() != Constant::Tag::BasketBallShootArea) continue;
    // A zone may be made of several colliders.
    if (auto& name = collider->Object().Name(); std::ranges::count(names, name) == 0) names.push_back(name);
  }
  return names;
}

std::vector<DesignPtr<BasketBallShootZoneDesign>> WorldObjectBasketBall::GetZoneDesignsByPosition(
    const Vector3& position) {
  std::vector<DesignPtr<BasketBallShootZoneDesign>> zones;
  // A collider without a matching design is logged and left out, and the other zones still count.
  // The list is empty when the position lies in no zone.
  for (auto& name : RaycastShootColliderName(position))
    if (auto zone = DesignManager::GetBasketBallShootZoneDesign(name))
      zones.push_back(zone);
    else
      Engine::Log::Error("unknown collider name: " + name);
  return zones;
}

BasketBallPosition* WorldObjectBasketBall::GetClosestPoisition(Area area, const Vector3& position) const {
  BasketBallPosition* nearest = nullptr;
  float best = 0;
  for (auto* anchor : Engine::Scenes::Current().FindAll<BasketBallPosition>()) {
    float distance = (anchor->Object().Position() - position).SquaredLength();
    // Squared distances sort like real ones and save the root. The check of `nearest` lets the
    // first anchor of the area in whatever its distance, and on a tie the earlier one stays: with
    // 9, 4 and 4, the second is chosen. The result is null if the area has no anchor.
    if (anchor->area != area || (nearest && distance >= best)) continue;
    nearest = anchor;
    best = distance;
  }
  return nearest;
}

void WorldObjectBasketBall::SFX(BasketBallSFX type) {
  // A sound that failed to load is simply not played.
  if (auto sound = sounds.find(type); sound != sounds.end()) Tavi::SoundManager::Instance().PlaySFX(sound->second);
}

}  // namespace Game
