/*
 * Runs single basketball actions on a court without a server. `OnStart` loads input, scene and
 * tables in turn, then `Begin` lets the derived simulator place its players and shares one world
 * info among them and the ball. After that, a key press or a change of state starts an action,
 * whose answer is built from the player's record and handled as if the server had sent it.
 */
#include "game/basketball/qa/simulators.h"

#include <algorithm>

#include "core/debugger.h"
#include "core/scene_startup.h"
#include "engine/assets/assets.h"
#include "engine/input/input.h"
#include "engine/input/input_action.h"
#include "engine/random.h"
#include "engine/timers.h"
#include "game/basketball/action_answers.h"
#include "game/basketball/ball/ball_state_machine.h"
#include "game/basketball/match/controllers.h"
#include "game/basketball/qa/qa_manager.h"
#include "game/character/character_movement_default.h"
#include "game/character/character_object_default.h"
#include "game/data/model/contents_models.h"
#include "game/data/model/user_model.h"
#include "net/packet_extension.h"
#include "net/schema/basketball_action.h"

namespace Game {

using Engine::Observable, Engine::Unit;
using Tavi::PacketBuilder;
using Tavi::PacketExtension::CreatePacketVector3;
using enum BasketBallCharacterStateType;

// ---------- the court ----------

void WorldObjectBasketBallSimulator::AddCharacter(CharacterObjectBase& character) {
  AddCharacter(character.Model()->UserIdx, character);
}

void WorldObjectBasketBallSimulator::SetPlayer(CharacterObjectBase& character) {
  player = character;
  Follow(character.Object());
}

// ---------- what all have in common ----------

void BasketBallSimulator::OnStart() {
  constexpr const char* court = "Assets/Remote/Scene/BasketBall/BasketBall2_Env.scene.json";
  // Characters and ball stay off until everything is loaded. `Enter` switches on each character,
  // and `Begin` the ball.
  for (auto* character : Characters()) character->Object().SetActive(false);
  ball->Object().SetActive(false);
  // The order matters: `Begin` binds the player to the loaded actions and needs the court and the
  // tables. If a step fails, the error is logged and `Begin` doesn't run, so `isReady` stays
  // false.
  Engine::Assets::Load<Engine::InputActionSet>(inputAction)
      .Then([this](const auto& loaded) {
        actions = loaded;
        actions->SetEnabled(true);
        return Tavi::LoadScene(court, Engine::LoadSceneMode::Additive);
      })
      .Then([this](const Engine::Ref<Engine::Scene>& scene) {
        Engine::Scenes::Current().SetActive(*scene);
        return LoadDesigns();
      })
      .Then([this] { return worldObject->OpenCourt(); })
      .Subscribe([this] { Begin(); }, Tavi::LogError)
      .AddTo(this);
}

Observable<Unit> BasketBallSimulator::LoadDesigns() const { return DesignManager::LoadBasketBall(); }

void BasketBallSimulator::Begin() {
  // Comes first, since the next steps go through the players that `SetUp` enters, and the markers
  // need the match player that it chooses.
  SetUp();
  RenewWorldInfo();
  for (auto* player : worldObject->GetPlayers()) {
    worldObject->SetMotions(*player);
    if (player->Marker()) player->Marker()->Set(*player, *worldObject->GetMatchPlayer());
    player->Idle(true, true);
  }
  ball->Object().SetActive(true);
  isReady = true;
}

BasketBallCharacterStateMachine& BasketBallSimulator::Enter(CharacterObjectDefault& character, int userIdx,
                                                            bool isHomeTeam) {
  // The user model is set before the object becomes active, so the character has its data from its
  // first frame on.
  character.InitQA(UserModel::CreateForTest(
      userIdx, {Packet::ContentsType::Basketball, TypeDesign::ContentsPosition::BasketBall_PointGuard}));
  character.Object().SetActive(true);
  auto& player = *Player::Of(&character);
  player.IsSimulator = true;
  player.IsHomeTeam = isHomeTeam;
  return player;
}

// Also makes this character the match player of the court, so `SetUp` should call it for just one
// character.
void BasketBallSimulator::BindPlayer(Player& player) const {
  CharacterControllerBase::Bind<CharacterControllerPlayerBasketball>(
      player.Movement(), CharacterControllerPlayer::Parameter{actions, &actions->Find(inputMove), nullptr});
  worldObject->SetPlayer(*player.Parent());
}

// The ball and the players must share the same info, so it is replaced for all of them together.
// Values set with `SetTest` are lost with the old one.
std::shared_ptr<BasketBallBallWorldInfo> BasketBallSimulator::RenewWorldInfo() const {
  auto info = worldObject->GenerateWorldInfoTest(*ball);
  ball->WorldInfo = info;
  for (auto* player : worldObject->GetPlayers()) player->WorldInfo = info;
  return info;
}

bool BasketBallSimulator::IsAsked() const { return isReady && Engine::Input::Current().WasPressed("Keyboard/space"); }

void BasketBallSimulator::InNextFrame(std::function<void()> action) {
  // Tied to the simulator, so the action is dropped if the simulator is destroyed before the next
  // frame.
  Engine::AfterFrames().Subscribe(std::move(action)).AddTo(this);
}

// ---------- a shot ----------

void BasketBallShootSimulator::SetUp() {
  BindPlayer(Enter(*shooter, 0, false));
  // Must wait a frame: after `SetUp`, `Begin` still renews the world info, which would discard the
  // test values, and only then switches on the ball.
  InNextFrame([this] { Prepare(); });
}

void BasketBallShootSimulator::Prepare() const {
  RenewWorldInfo()->SetTest(float(shootSpeed), timeToRimMinMax, gravity, groundBreakRatioY, groundBreakRatioPlane);
  ball->Own(*Player::Of(shooter), true);
}

// Prepares again for each shot, so changed settings apply at once and the ball is back in the
// shooter's hands. The shot follows a frame later.
void BasketBallShootSimulator::OnUpdate() {
  if (!IsAsked()) return;
  Prepare();
  InNextFrame([this] { Shoot(); });
}

void BasketBallShootSimulator::Shoot() {
  auto& player = *Player::Of(shooter);
  player.Shoot();
  // No shot fits from where the player stands.
  if (!player.IsShooting(true)) return;
  auto& shot = *player.ShootInfo.ShootDesign;
  auto goal = ChooseGoal(shot.ZoneId);
  // Without a fitting goal, no answer is sent.
  if (!goal) return;
  auto push = SimulatePush([&](PacketBuilder& builder) {
    Packet::BasketballShootServerNotifyBuilder notify(builder);
    notify.add_ShootIndex(shot.Id);
    notify.add_GoalIndex(goal->Id);
    notify.add_FreeAngleY(FreeAngle(player));
    notify.add_FreeAngleX(freeAnglePitch);
    // Cuts off the fraction, so 3.7 is sent as 3.
    notify.add_FreeSpeed(float(int(freeSpeed)));
    notify.add_GoalMsec(int(Player::CalculateShootTimeToRim(player) * 1000));
    // Nobody marks the shooter. 0 wouldn't do, as it is the shooter's own index.
    notify.add_MarkingUserIndex(-1);
    return notify.Finish();
  });
  ShootFromServer(player, *push);
  player.ShootFake(false);
  if (QAManager::Instance().BasketBallDunkBlock.Value())
    Engine::After((shot.BlockMovableBeginTimeSec + shot.BlockMovableEndTimeSec) / 2)
        .Subscribe([this] { Block(); })
        .AddTo(this);
}

void BasketBallShootSimulator::Block() {
  Player::Of(shooter)->ShootInfo.SetShootBlocked();
  ball->Loose({}, false);
}

// Mirrors the angle, so that the ball leaves the rim alike on both sides.
int BasketBallShootSimulator::FreeAngle(const Player& player) const {
  // Looks from the rim to the player: more than 90 degrees from the x axis is left. With a yaw of
  // 30, a player on the left gets 30 and one on the right 150, and `isBack` swaps the two.
  bool isLeft = Engine::Angle({1, 0, 0}, -player.WayToRim()) > 90;
  return isLeft != isBack ? freeAngleYaw : 180 - freeAngleYaw;
}

DesignPtr<BasketBallGoalDesign> BasketBallShootSimulator::ChooseGoal(int zoneId) const {
  // Without the tables, a goal is made up from the settings, stored under the id 0 and read back,
  // so that the answer can name it like any other.
  if (!useDesign) {
    DesignManager::SetBasketBallGoalDesignQA({0, true, rimPositionId, 0, 0, zoneId});
    return DesignManager::GetBasketBallGoalDesign(0);
  }
  auto goals = DesignManager::GetBasketBallGoalDesigns();
  // A random goal has to fit the zone of the shot, while a fixed `goalId` is taken whatever its
  // zone.
  std::erase_if(goals, [&](auto& goal) { return randomGoal ? goal->ZoneIdTest != zoneId : goal->Id != goalId; });
  // Has to come before the draw, which needs at least one goal.
  if (goals.empty()) return nullptr;
  return goals[std::size_t(Engine::Random::Current().Range(0, int(goals.size())))];
}

// ---------- a block ----------

Observable<Unit> BasketBallBlockSimulator::LoadDesigns() const {
  // `Block` changes the blocker's stats, so their table is loaded too.
  return BasketBallSimulator::LoadDesigns().Then([] { return DesignManager::LoadCharacterStat(); });
}

void BasketBallBlockSimulator::SetUp() {
  auto& bot = Enter(*shooter, 0, true);
  CharacterControllerBase::Bind<CharacterControllerPlayerAIBasketballOnlyShoot>(bot.Movement());
  // The shooter has to be added here, while `BindPlayer` registers the blocker as the match
  // player.
  worldObject->AddCharacter(*shooter);
  BindPlayer(Enter(*blocker, 1, false));
  // A frame later, when `Begin` has set the world info and switched on the ball.
  InNextFrame([this] { ball->Own(*Player::Of(shooter), true); });
}

void BasketBallBlockSimulator::OnUpdate() {
  if (IsAsked()) InNextFrame([this] { Block(); });
}

void BasketBallBlockSimulator::Block() const {
  auto& player = *Player::Of(blocker);
  if (!player.Is(Idle)) return;
  // Set before each block, so a changed `blockerPosition` counts from the next one.
  blocker->Model()->ContentsStorageModel->Get()->StatModel->TestChange(
      {Packet::ContentsType::Basketball, blockerPosition});
  player.Block();
  auto& info = player.BlockInfo;
  // `Block` has just worked out whether and how the ball can be hit, and the packet confirms
  // exactly that.
  auto push = SimulatePush([&](PacketBuilder& builder) {
    auto position = CreatePacketVector3(info.BallPosition), velocity = CreatePacketVector3(info.BallVelocity);
    return Packet::CreateBasketballBlockingServerNotify(builder, 0, info.IsBlockable, info.IsStrong, info.IsLow,
                                                        &position, &velocity);
  });
  BlockFromServer(player, *push);
  // The blocker's record doesn't stop the shot, so the shooter's has to be marked as well.
  if (push->Success()) Player::Of(shooter)->ShootInfo.SetShootBlocked();
}

// ---------- an interception ----------

void BasketBallInterceptSimulator::SetUp() {
  BindPlayer(Enter(*interceptor, 0, true));
  auto &from = Enter(*passer, 1, false), &to = Enter(*receiver, 2, false);
  // The passer repeats its pass to this receiver by itself, so here the tester only moves the
  // interceptor.
  CharacterControllerBase::Bind<CharacterControllerPlayerAIBasketballOnlyPass>(from.Movement()).receiver = to;
  CharacterControllerBase::Bind<CharacterControllerPlayerAI>(to.Movement());
  for (auto* character : {passer.Get(), receiver.Get()}) worldObject->AddCharacter(*character);
}

void BasketBallInterceptSimulator::OnUpdate() {
  auto* player = Player::Of(interceptor);
  // There is no state yet while the court is still loading.
  if (!player || !player->CurrentState()) return;
  // Answers each interception once. `prevInterceptorState` only remembers whether the current one
  // has been answered: it stays at `Intercept` through any other state until the player is idle
  // again.
  if (prevInterceptorState == Idle && player->Is(Intercept)) {
    Answer();
    prevInterceptorState = Intercept;
  } else if (prevInterceptorState == Intercept && player->Is(Idle)) {
    prevInterceptorState = Idle;
  }
}

// Whether the ball is caught comes from the setting `catched`, not from the play, so a tester can
// see both outcomes. The rest is taken from the player's own record.
void BasketBallInterceptSimulator::Answer() const {
  auto& player = *Player::Of(interceptor);
  auto& info = player.InterceptInfo;
  auto push = SimulatePush([&](PacketBuilder& builder) {
    auto position = CreatePacketVector3(info.BallPosition), velocity = CreatePacketVector3(info.BallVelocity);
    return Packet::CreateBasketballInterceptServerNotify(
        builder, player.UserIndex(), catched, info.PasserCharacter->UserIndex(), info.ReceiverCharacter->UserIndex(),
        nullptr, info.InterceptType, &position, &velocity);
  });
  InterceptFromServer(*push, &player, info.PasserCharacter, info.ReceiverCharacter);
}

}  // namespace Game
