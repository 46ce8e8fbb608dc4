// The short sequences between two plays. Each cuts the last one short. Steps that a match can't do without, such as
// starting the clocks and the bots, then happen at once.
#include <algorithm>

#include "core/sound_triggers.h"
#include "core/virtual_camera_manager.h"
#include "engine/bodies/physics.h"
#include "engine/clock.h"
#include "engine/layers.h"
#include "engine/random.h"
#include "engine/rig/virtual_camera.h"
#include "engine/timers.h"
#include "game/basketball/ball/ball_state_machine.h"
#include "game/basketball/match/world_object_basketball.h"
#include "game/basketball/screens/effect_screens.h"
#include "game/basketball/screens/result_screen.h"
#include "game/character/character_movement_default.h"
#include "game/character/character_object_default.h"
#include "game/data/model/user_model.h"
#include "net/schema/basketball.h"
#include "ui/ui_ids.h"
#include "ui/ui_manager.h"

namespace Game {

using Ceremony = StateCeremonyInfo::Type;
using Packet::BasketballTimeStopTypeEnum;
using Tavi::UIManager, Tavi::UIUserType;
using Tavi::VirtualCameraType;

static Engine::VirtualCamera* Look(VirtualCameraType camera) {
  return Tavi::VirtualCameraManager::Instance().Navigate(camera);
}
static void BackToMatch() { UIManager::Instance().BackUntil(UIUserType::BasketBallMain); }

template <class T, class... A>
static void Show(UIUserType id, bool hide, A... values) {
  auto* screen = UIManager::Instance().Push(id, hide).Get<T>();
  // Without values the call isn't even compiled, so such a screen needs no Set.
  if constexpr (sizeof...(A) > 0) screen->Set(values...);
}

void WorldObjectBasketBall::ShowPlayers(bool shown) {
  for (auto* player : GetPlayers()) player->Object().SetActive(shown);
}

// ---------- a new play ----------

MatchTime& WorldObjectBasketBall::Now() {
  auto& clock = Engine::Clock::Current();
  // Each access first brings `matchTime` up to the present. The flag is true while IsHeard() is
  // false, or if the last frame took at least LongestFrame, as after a pause of the app.
  return matchTime.At(clock.RealTime(), !IsHeard() || clock.UnscaledDeltaTime() >= float(Engine::Clock::LongestFrame));
}

void WorldObjectBasketBall::OnUpdate() {
  // Cutting the sequence short runs its remaining Must steps now, StartPlay among them.
  if (Now().IsPlayOverdue()) disposablesEffect.CutShort();
}

void WorldObjectBasketBall::PlayResetEffect(bool isFirst, std::function<void()> onShowCharacter) {
  constexpr double entry = 4;
  double untilStart = BasketBallDesign::ResetTimeSec(isFirst);
  // Has to come before the new play is announced: a StartPlay left over from the last sequence
  // would otherwise begin the new one at once.
  disposablesEffect.CutShort();
  // A phone that slept or was offline while the match loaded has missed nothing yet.
  if (isFirst) matchTime = {};
  Now().AnnouncePlay(untilStart, isFirst ? entry : 0);
  // Captured by value below, since the steps run after this method has returned. The callback may
  // be empty, as it is for the test.
  auto show = [onShowCharacter] {
    if (onShowCharacter) onShowCharacter();
  };
  if (!isFirst) {
    Look(VirtualCameraType::Default);
    UIManager::Instance().Push(UIUserType::BasketBallEffectAttackDefenseChange);
    show();
    return disposablesEffect.Must(untilStart, [this] { StartPlay(); });
  }
  ShowPlayers(false);
  Look(VirtualCameraType::BasketBallEntry);
  UIManager::Instance().Push(UIUserType::BasketBallEntry, true).Get<UIBasketBallEntry>()->Set();
  // This step and the one that starts the play both count from now, not from each other. The
  // countdown therefore fills what remains of `untilStart` after the 4 seconds of entry.
  disposablesEffect.Must(entry, [this, show] {
    ShowPlayers(true);
    Look(VirtualCameraType::Default);
    UIManager::Instance().Close(UIUserType::BasketBallEntry);
    // A popup over the entry screen keeps the entry screen open, too. Then there is no countdown: it would cover the
    // popup, and the player couldn't close that.
    if (!UIManager::Instance().IsShown(UIUserType::BasketBallEntry))
      UIManager::Instance().Push(UIUserType::BasketBallEffectGameStart);
    show();
  });
  disposablesEffect.Must(untilStart, [this] { StartPlay(); });
}

void WorldObjectBasketBall::CatchUp(double late) {
  // The lateness has to be noted first, because OnUpdate decides with it whether the play is
  // overdue.
  Now().HearReport(late);
  OnUpdate();  // begins an overdue play before the next packet is handled
}

void WorldObjectBasketBall::StartPlay() {
  // How many seconds too late the play begins. Both clocks give them up: with 20 seconds left and
  // a start 2 seconds late, 18 remain, as if the play had begun on time.
  auto late = float(Now().BeginPlay());
  for (auto* timer : {&TimerGame, &TimerAttack}) {
    timer->SetRemainingTimeSec(timer->RemainingSecClamp() - late);
    timer->Resume();
  }
  refreshTimerAttack.OnNext({});
  for (auto* player : GetPlayers()) player->Movement().RecoverLayer();
  // Until now, the bots' controllers have aborted their trees instead of updating them.
  isAiPlayerEnabled = true;
  // The limit for holding the ball starts afresh with each play, so time from the last one doesn't
  // count.
  ball->TimerLongHold.SetRemainingTimeSec(DesignManager::GetBasketBallDesign()->LongHoldPenaltyTimeSec);
  BackToMatch();
}

// ---------- a basket ----------

void WorldObjectBasketBall::PlayGoalEffect(BasketBallGoalEffect goalEffect, bool isHomeGoal) {
  constexpr double pause = 1;
  BackToMatch();
  disposablesEffect.CutShort();
  // A player who has come back to the match only learns the score when the next play begins. Until then, the effect
  // could be the wrong one.
  if (!UIManager::Instance().IsShown(UIUserType::MatchingWaitingReenter))
    Show<UIBasketBallEffectGoalIn>(UIUserType::BasketBallEffectGoalIn, false, goalEffect);
  // The deciding basket gets no celebration here, as CelebrateEnd has its own. The step is held
  // with Own rather than Must: if another sequence begins within the second, it is dropped instead
  // of being caught up on.
  if (goalEffect != BasketBallGoalEffect::GameOver)
    disposablesEffect.Own(Engine::After(pause).Subscribe([=, this] { CelebrateGoal(isHomeGoal); }));
  if (goalPost) goalPost->PlayGoalEffect(goalEffect);
}

// How far the other players are from the line of sight of a camera at the angle `side`, `free` at most. It is 0 if a
// wall lies between the camera and the watched player.
static float Clearance(const BasketBallCharacterStateMachine& watched, float side) {
  constexpr float away = 4.3f, free = 1.2f;
  // Points from the watched player back to the camera. At a side of 0, the camera stands behind
  // the world's forward direction and looks along it.
  auto toCamera = Engine::Quaternion::FromEuler(0, side, 0) * -Engine::Vector3::Forward();
  // The ray starts one unit above the floor and only meets the Default layer, so players don't
  // count as walls.
  if (Engine::Physics::World().Raycast({watched.PlanePosition() + Engine::Vector3::Up(), toCamera}, away,
                                       {.layers = Engine::Layers::Current().Bit("Default")}))
    return 0;
  float least = free;
  for (auto* other : watched.WorldInfo->World->GetPlayers()) {
    auto way = other->PlanePosition() - watched.PlanePosition();
    // How far along the line of sight the other player stands. The watched player gets 0 and is
    // thereby skipped, as is anybody behind them or beyond the camera.
    float ahead = Engine::Dot(way, toCamera);
    // Compares the player with the nearest point on the line: somebody 3 ahead and 0.5 to the side
    // lowers the clearance to 0.5.
    if (ahead > 0 && ahead < away) least = std::min(least, Engine::Distance(way, toCamera * ahead));
  }
  return least;
}

// Turns the camera to the side from which the other players hide the scorer least.
static void Watch(const BasketBallCharacterStateMachine& scorer, Engine::VirtualCamera& camera) {
  // The order is a preference, because max_element returns the first of equals. If several sides
  // reach the full 1.2, the earliest wins, and if walls block them all, it is 50.
  constexpr float sides[] = {50, -50, 20, -20, 65, -65, 80, -80};
  camera.follow = scorer.Object();
  auto* orbit = camera.Object().Get<Engine::OrbitCamera>();
  if (!orbit) return;
  orbit->xAxis = *std::ranges::max_element(sides, {}, [&](float side) { return Clearance(scorer, side); });
  // Keeps the camera's tilt and replaces only its heading, so that it agrees with the orbit's new
  // angle from the start.
  camera.Object().SetRotation(Engine::Quaternion::FromEuler(camera.Object().Rotation().Euler().x, orbit->xAxis, 0));
}

void WorldObjectBasketBall::CelebrateGoal(bool isHomeGoal) {
  constexpr int variants = 3;
  constexpr float toCamera = 180;
  auto* camera = Look(VirtualCameraType::BasketBallGoal);
  // If nobody is known to have held the ball last, the camera watches this phone's player. Without
  // either, it stays as the scene has it.
  auto* scorer = ball->LastOwnedCharacter ? ball->LastOwnedCharacter.Get() : GetMatchPlayer();
  if (camera && scorer) Watch(*scorer, *camera);
  for (auto* player : GetPlayers()) {
    // Comparing the two flags covers both teams: for an away basket, `isHomeGoal` is false, and so
    // is IsHomeTeam of the scorers.
    bool scored = player->IsHomeTeam == isHomeGoal;
    player->Ceremony(scored ? Ceremony::Goal : Ceremony::GoalLoss,
                     scored ? Engine::Random::Current().Range(0, variants) : 0);
    if (scored) player->Object().SetRotation(Engine::Quaternion::FromEuler(0, toCamera, 0));
  }
  auto* mine = GetMatchPlayer();
  // A client without a player of its own in the match hears the losing sound.
  SFX(mine && mine->IsHomeTeam == isHomeGoal ? BasketBallSFX::GoalWin : BasketBallSFX::GoalLose);
}

// ---------- time over ----------

void WorldObjectBasketBall::PlayTimeOverEffect(BasketballTimeStopTypeEnum stopType) {
  bool isGame = stopType == BasketballTimeStopTypeEnum::TimeOver;
  BackToMatch();
  disposablesEffect.CutShort();
  // The local clock may still have a moment left when the server's notice arrives. If only the
  // attack time is over, the game clock keeps its value.
  if (isGame) TimerGame.SetRemainingTimeSec(0);
  UIManager::Instance().Push(isGame ? UIUserType::BasketBallEffectTimeOver
                                    : UIUserType::BasketBallEffectAttackTimeOver);
}

// ---------- the end ----------

void WorldObjectBasketBall::PlayEndEffect(std::shared_ptr<const Packet::BasketballEndServerNotify> packet,
                                          bool isBuzzerBeater, int shooterUserIdx, bool isVictoryHomeTeam, bool test) {
  constexpr double buzzerBeater = 8.4, plain = 4, celebration = 5;
  disposablesEffect.CutShort();
  EnableBallOutLine(false);
  auto* mine = GetMatchPlayer();
  bool victory = mine && mine->IsHomeTeam == isVictoryHomeTeam;
  if (isBuzzerBeater) {
    // Sets the scene with the shooter alone before the screen goes up, and supplies the name for
    // it, which is empty if the shooter isn't found.
    auto name = ShowBuzzerBeater(shooterUserIdx);
    Show<UIBasketBallEffectGameOverBuzzerBeater>(UIUserType::BasketBallEffectGameOverBuzzerBeater, true, victory, name);
  } else {
    Show<UIBasketBallEffectGameOver>(UIUserType::BasketBallEffectGameOver, true, victory);
  }
  // The celebration starts after 8.4 or 4 seconds, and the result follows 5 seconds later, at 13.4
  // or 9. Both are timed from here, so neither depends on the other.
  double delay = isBuzzerBeater ? buzzerBeater : plain;
  disposablesEffect.Own(Engine::After(delay).Subscribe([=, this] { CelebrateEnd(isVictoryHomeTeam); }));
  // The lambda copies the shared pointer, which keeps the packet alive until the result screen
  // gets it.
  disposablesEffect.Own(Engine::After(delay + celebration).Subscribe([=, this] {
    // Otherwise, the winners would cheer behind the result until the player leaves.
    if (!test)
      for (auto* player : GetPlayers())
        if (auto* sounds = player->Object().Get<Tavi::SoundFromAnimation>()) sounds->SetEnabled(false);
    Show<UIBasketBallEnd>(UIUserType::BasketBallEnd, true, packet, test);
  }));
}

static void ShowSigns(const BasketBallCharacterStateMachine& player, bool shown) {
  if (player.Marker()) player.Marker()->Object().SetActive(shown);
  if (player.FloatingUserName()) player.FloatingUserName()->Object().SetActive(shown);
}

std::string WorldObjectBasketBall::ShowBuzzerBeater(int shooterUserIdx) {
  ball->Hide();
  // Hides everybody, so that only the shooter, switched on again below, is in the picture.
  // CelebrateEnd later brings back the others, and the shooter's signs too.
  ShowPlayers(false);
  Look(VirtualCameraType::BasketBallGameOverBuzzerBeater);
  auto* shooter = FindPlayer(shooterUserIdx);
  // The ball and the players are already hidden and the camera has moved, so the sequence goes on
  // with an empty scene.
  if (!shooter) return "";
  shooter->Object().SetActive(true);
  if (gameOverBuzzerBeaterPivot) Stand(*shooter, *gameOverBuzzerBeaterPivot);
  shooter->Ceremony(Ceremony::BuzzerBeater, 0);
  ShowSigns(*shooter, false);
  return shooter->Parent()->Model()->UserName;
}

void WorldObjectBasketBall::CelebrateEnd(bool isVictoryHomeTeam) {
  constexpr std::size_t perTeam = 3;
  ball->Hide();
  ShowPlayers(true);
  auto players = GetPlayers();
  // Sorting by user index makes the places independent of the order in which GetPlayers lists the
  // players.
  std::ranges::sort(players, {}, [](auto* player) { return player->UserIndex(); });
  std::size_t counts[2] = {0, 0};  // away, home
  for (auto* player : players) {
    player->Movement().ChangeLayerIgnore();
    ShowSigns(*player, true);
    // The first three pivots belong to the home team and the next three to the away team: the
    // second away player has place 1 and pivot 1 + 3 = 4. The flag serves as index into `counts`,
    // with home at 1.
    auto place = counts[player->IsHomeTeam]++, pivot = place + (player->IsHomeTeam ? 0 : perTeam);
    // A fourth player of a team, or one whose pivot is missing, stays where they are but still
    // takes part in the ceremony.
    if (place < perTeam && pivot < gameOverPivots.size() && gameOverPivots[pivot])
      Stand(*player, *gameOverPivots[pivot]);
    player->Ceremony(player->IsHomeTeam == isVictoryHomeTeam ? Ceremony::Victory : Ceremony::Lose, int(place));
  }
  Look(VirtualCameraType::BasketBallGameOver);
}

// ---------- for tools that try out the sequences ----------

void WorldObjectBasketBall::RecoverFromTest(double seconds) {
  // This wait isn't part of `disposablesEffect`, so cutting the sequence short doesn't cancel it.
  // It is tied to this object instead.
  Engine::After(seconds)
      .Subscribe([this] {
        BackToMatch();
        Look(VirtualCameraType::Default);
        if (auto* mine = GetMatchPlayer()) mine->Idle(true, true);
        TimerGame.Resume();
        TimerAttack.Resume();
      })
      .AddTo(this);
}

void WorldObjectBasketBall::PlayResetEffectTest(bool isFirst) {
  PlayResetEffect(isFirst, nullptr);
  RecoverFromTest(5.5);
}

void WorldObjectBasketBall::PlayGoalEffectTest(BasketBallGoalEffect effect, bool isMyTeamGoal) {
  ball->Hide();
  // Turns "my team" into "home team": for an away player, a basket of their own team compares
  // false with true and so counts as an away basket. This phone's player has to be in the match.
  PlayGoalEffect(effect, GetMatchPlayer()->IsHomeTeam == isMyTeamGoal);
  RecoverFromTest(5);
}

void WorldObjectBasketBall::PlayTimeOverEffectTest(BasketballTimeStopTypeEnum type) {
  PlayTimeOverEffect(type);
  RecoverFromTest(type == BasketballTimeStopTypeEnum::TimeOver ? 4 : 2);
}

void WorldObjectBasketBall::PlayEndEffectTest(bool isBuzzerBeater, bool isVictoryMine) {
  auto& mine = *GetMatchPlayer();
  // There is no server packet in a test, so the result screen gets null together with the `test`
  // flag.
  PlayEndEffect(nullptr, isBuzzerBeater, mine.UserIndex(), mine.IsHomeTeam == isVictoryMine, true);
  // Both times lie after the result screen has appeared, at 13.4 or 9 seconds, so the test shows
  // the whole sequence before it returns to the match.
  RecoverFromTest(isBuzzerBeater ? 14 : 10);
}

}  // namespace Game
