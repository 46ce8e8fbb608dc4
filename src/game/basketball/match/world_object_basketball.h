#pragma once
#include <map>
#include <memory>
#include <optional>
#include <string>
#include <vector>

#include "core/changed_subject.h"
#include "engine/animation/animation_clip.h"
#include "engine/animation/animator_controller.h"
#include "engine/audio/audio_clip.h"
#include "engine/pending_steps.h"
#include "engine/reactive_property.h"
#include "engine/subject.h"
#include "game/basketball/basketball_character_state_machine.h"
#include "game/basketball/match/court_objects.h"
#include "game/basketball/match/match_time.h"
#include "game/world/world_object.h"

namespace Engine {
class InputActionSet;
class VirtualCamera;
}  // namespace Engine

namespace Packet {
struct BasketballAttackTimeClearServerNotify;
struct BasketballEndServerNotify;
struct BasketballGoalServerNotify;
struct BasketballInitServerNotify;
struct BasketballReEnterRecordInfo;
struct BasketballPlayResetServerNotify;
struct BasketballTimeOverServerNotify;
struct ContentsAISettingServerNotify;
}  // namespace Packet

namespace Game {

class BasketBallBallStateMachine;
struct BasketBallBallWorldInfo;

enum class BasketBallRecordType { Score, Assist, Block, Rebound, Steal, LooseBall, Error };
enum class BasketBallSFX { GoalIn = 0, GoalWin = 1, GoalLose = 2, Rebound = 4, Block = 5, BallBound = 6 };
// Who has the ball, from one player's point of view.
enum class BasketBallSituationType { Owned, OwnedMyTeam, Defense, Free };

// A basketball match: its teams, clocks and score, and which actions are allowed when. The server's pushes drive it.
class WorldObjectBasketBall : public WorldObject {
 public:
  FIELDS(WorldObject, vcams, inputActions, ball, startPivots, gameOverPivots, gameOverBuzzerBeaterPivot, goalPost,
         rimController, animatorControllers, audioSFX, treeInfos)
  using Player = BasketBallCharacterStateMachine;

  WorldObjectBasketBall();
  ~WorldObjectBasketBall() override;

  // ---------- as a world ----------
  Engine::Observable<Engine::Unit> InitPre() override;
  CharacterObjectBase* SpawnCharacter(const Packet::MoveInServerNotify& packet) override;
  void BindCharacterController(CharacterObjectBase&) override {}  // `ResetFromServer` does that
  void DespawnCharacter(int) override {}                          // a bot takes over the character
  bool CanMoveNotify() const override { return !isEnd; }
  void OnUpdate() override;
  void OnDestroy() override;

  // ---------- the server's pushes ----------
  void InitFromServer(const Packet::BasketballInitServerNotify& packet);
  void ResetFromServer(std::shared_ptr<const Packet::BasketballPlayResetServerNotify> packet);
  void BindingCharacterControllersOnContentsAISetting(const Packet::ContentsAISettingServerNotify& packet);
  void GoalFromServer(const Packet::BasketballGoalServerNotify& packet);
  void TimeOverFromServer(const Packet::BasketballTimeOverServerNotify& packet);
  void AttackTimeClearFromServer(const Packet::BasketballAttackTimeClearServerNotify& packet);
  void BallClearFromServer() { EnableBallOutLine(false); }
  void EndFromServer(std::shared_ptr<const Packet::BasketballEndServerNotify> packet);

  // A phone that slept or lost its connection learns about a new play late. Others' position reports tell how late.
  void CatchUp(double late);

  // ---------- clocks and score ----------
  Tavi::Timer TimerGame{true}, TimerAttack{true};
  // The times that the screen shows. The game clock doesn't jump up there when a new play corrects it.
  float RemainingTimeGameForUI() const;
  float RemainingTimeAttackForUI() const;
  bool IsPausedTimerAttack() const { return TimerAttack.IsPaused(); }
  std::optional<bool> IsHomeTeamAttack;  // empty while nobody attacks
  const Engine::ReactiveProperty<int>& ScoreHome() const { return scoreHome; }
  const Engine::ReactiveProperty<int>& ScoreAway() const { return scoreAway; }
  // Fires when the attack clock or the attacking side changes.
  Engine::Observable<Engine::Unit> RefreshTimerAttack() const { return refreshTimerAttack.AsObservable(); }
  // Stops the attack clock, because a shot has reached the rim or the game is over.
  void AttackTimeStop();
  // Undoes `AttackTimeStop`. On a slow connection, a shot may seem to reach the rim before its block is seen.
  void AttackTimeResume(const Player& attacker);
  bool isEnd = false;
  // Whether a play runs, so that bots may act.
  bool isAiPlayerEnabled = false;

  // ---------- the ball-out line, behind which a new attack begins ----------
  bool IsEnabledBallOutLine() const { return isEnabledBallOutLine; }
  void BallClear(Player& owner);
  // Fires when a player tries to shoot, but must take the ball behind the line first.
  Engine::Observable<Engine::Unit> BallOutEffect() const { return ballOutEffect.AsObservable(); }
  void PlayBallOutEffect() { ballOutEffect.OnNext({}); }

  // ---------- what the player has done in this match ----------
  using PersonalRecord = std::vector<std::pair<BasketBallRecordType, int>>;
  void AddPersonalRecord(BasketBallRecordType type, int count, bool notNotify = false);
  const PersonalRecord& GetPersonalRecord() const { return personalRecord; }
  BasketBallRecordType GetPersonalRecordLatest() const { return personalRecordLatest; }
  Tavi::ChangedSubject ChangedPersonalRecord;

  // ---------- the court ----------
  const std::shared_ptr<BasketBallBallWorldInfo>& WorldInfo() const { return worldInfo; }
  std::shared_ptr<const Engine::AnimationClip> GetRimBoundAnimation(int id) const;
  static std::vector<DesignPtr<BasketBallShootZoneDesign>> GetZoneDesignsByPosition(const Engine::Vector3& position);
  static std::vector<std::string> RaycastShootColliderName(const Engine::Vector3& position);
  // The nearest place in that area, or null if the court has none.
  BasketBallPosition* GetClosestPoisition(Area area, const Engine::Vector3& position) const;
  void SFX(BasketBallSFX type);
  // Null while the player isn't in a match.
  static WorldObjectBasketBall* Current();
  // All players of the match. This phone's player comes first.
  std::vector<Player*> GetPlayers() const;
  Player* GetMatchPlayer() const { return Player::Of(GetPlayer()); }
  Player* FindPlayer(int userIdx) const { return Player::Of(GetCharacterIncludePlayer(userIdx)); }

  // ---------- what may be done now ----------
  BasketBallSituationType GetSituation(const Player& owner) const;
  bool IsLooseBall(const Player& owner) const { return GetSituation(owner) == BasketBallSituationType::Free; }
  bool IsEnableActionTightly(const Player& owner) const;
  // Whether there is a verified connection. Without one, an action would wait for its answer until the next play.
  static bool IsHeard();
  // `loosely` asks whether to show the action's button, even if the action can't begin yet.
  bool IsEnableShoot(const Player& owner, bool loosely) const;
  bool IsEnableBlock(const Player& owner, bool loosely) const;
  bool IsEnableRebound(const Player& owner, bool loosely) const;
  bool IsEnablePass(const Player& owner, bool loosely) const;
  bool IsEnableSteal(const Player& owner, bool loosely) const;
  bool IsEnablePenetration(const Player& owner, bool loosely) const;
  bool IsEnablePostup(const Player& owner, bool loosely) const;
  bool IsEnableScreen(const Player& owner, bool loosely) const;
  bool IsEnableBoxout(const Player& owner, bool loosely) const;
  bool IsEnablePassRequest(const Player& owner, bool loosely) const;
  bool IsEnableCatchLooseBallDiving(const Player& owner, bool loosely) const;

  // All but `ShootFake` only begin their action if its `IsEnable` function allows that.
  bool Shoot(Player& owner);
  void ShootFake(Player& owner, bool fake) { owner.ShootFake(fake); }
  void Block(Player& owner);
  void Rebound(Player& owner);
  void Pass(Player& owner);
  void Steal(Player& owner);
  void Penetration(Player& owner);
  void PassRequest(Player& owner);
  void CatchLooseBallDiving(Player& owner);
  // These actions last as long as their button is held. Ending them is always allowed.
  void Postup(Player& owner, bool enable);
  void Screen(Player& owner, bool enable);
  void Boxout(Player& owner, bool enable);

  // ---------- sequences between two plays ----------
  struct Score {
    int home = 0, away = 0;
  };
  static BasketBallGoalEffect ChooseGoalEffect(const Packet::BasketballGoalServerNotify& packet, Score before,
                                               Score after);
  void PlayResetEffect(bool isFirst, std::function<void()> onShowCharacter);
  void PlayGoalEffect(BasketBallGoalEffect goalEffect, bool isHomeGoal);
  void PlayTimeOverEffect(Packet::BasketballTimeStopTypeEnum stopType);
  void PlayEndEffect(std::shared_ptr<const Packet::BasketballEndServerNotify> packet, bool isBuzzerBeater,
                     int shooterUserIdx, bool isVictoryHomeTeam, bool test);

  // For tools that try out the sequences. The play goes on afterwards.
  void PlayResetEffectTest(bool isFirst);
  void PlayGoalEffectTest(BasketBallGoalEffect effect, bool isMyTeamGoal);
  void PlayTimeOverEffectTest(Packet::BasketballTimeStopTypeEnum type);
  void PlayEndEffectTest(bool isBuzzerBeater, bool isVictoryMine);
  std::shared_ptr<BasketBallBallWorldInfo> GenerateWorldInfoTest(BasketBallBallStateMachine& testBall) const;

 protected:
  // Prepares the ball and the rim of the loaded court, and loads animations, sounds and the bots' trees.
  Engine::Observable<Engine::Unit> OpenCourt();
  // Gives a player the animations of their position in the team.
  void SetMotions(Player& player) const;
  void Follow(Engine::SceneObject& player) const;

 private:
  struct SFXInfo : Engine::Record {
    FIELDS(Engine::Record, Type, Clip)
    BasketBallSFX Type = BasketBallSFX::GoalIn;
    std::string Clip;
  };
  struct AiBehaviourTree : Engine::Record {
    FIELDS(Engine::Record, Position, Tree)
    TypeDesign::ContentsPosition Position = TypeDesign::ContentsPosition::None;
    std::string Tree;
  };

  void PrepareCourt();
  Engine::Observable<Engine::Unit> LoadAssets();
  void JoinTeams();
  void RestoreRecord(const Packet::BasketballReEnterRecordInfo& record);
  // For a player who comes back during a play, and joins in with the next one.
  void WaitForNextPlay();
  static void Stand(Player& player, const Engine::SceneObject& pivot);
  void BindingCharacterControllersOnReset(const Packet::BasketballPlayResetServerNotify& packet);
  void BindAIPlayer(CharacterObjectBase& character);
  void PutOnStart(const Packet::BasketballPlayResetServerNotify& packet);
  void ShowPlay(const Packet::BasketballPlayResetServerNotify& packet);
  void StartPlay();
  void StopPlay();
  void StopClocks();
  // For an attack that began `age` seconds ago.
  void SetAttackClock(float age = 0);
  // Brings `matchTime` up to date. In the frame in which a phone wakes up, packets are handled before `OnUpdate`.
  MatchTime& Now();
  void EnableBallOutLine(bool enable);
  bool IsOpen(const Player& owner, BasketBallSituationType situation, bool loosely, bool extra = true) const;
  void ShowPlayers(bool shown);
  void CelebrateGoal(bool isHomeGoal);
  std::string ShowBuzzerBeater(int shooterUserIdx);
  void CelebrateEnd(bool isVictoryHomeTeam);
  void RecoverFromTest(double seconds);

  std::vector<Engine::Ref<Engine::VirtualCamera>> vcams;
  std::string inputActions = "Assets/Local/Input/Walk.json";
  Engine::Ref<BasketBallBallStateMachine> ball;
  std::vector<Engine::Ref<Engine::SceneObject>> startPivots, gameOverPivots;
  Engine::Ref<Engine::SceneObject> gameOverBuzzerBeaterPivot;
  Engine::Ref<BasketBallGoalPost> goalPost;
  std::string rimController = "Assets/Remote/Player/Animation/BasketBall/_Hoop.json";
  std::vector<std::string> animatorControllers;  // one for each position
  std::vector<SFXInfo> audioSFX;
  std::vector<AiBehaviourTree> treeInfos;

  std::shared_ptr<BasketBallBallWorldInfo> worldInfo;
  std::shared_ptr<const Engine::InputActionSet> actions;
  std::map<int, std::shared_ptr<const Engine::AnimationClip>> rimBoundAnimations;
  std::map<int, std::shared_ptr<const Engine::AnimatorController>> controllers;
  std::map<TypeDesign::ContentsPosition, std::shared_ptr<const std::string>> trees;
  std::map<BasketBallSFX, std::shared_ptr<const Engine::AudioClip>> sounds;
  std::map<int, bool> isHomeByUser;
  bool isFirstTurn = false, isEnabledBallOutLine = false;
  MatchTime matchTime;
  std::optional<float> remainingTimeGamePrev;
  Engine::ReactiveProperty<int> scoreHome{0}, scoreAway{0};
  Engine::Subject<Engine::Unit> refreshTimerAttack, ballOutEffect;
  PersonalRecord personalRecord;
  BasketBallRecordType personalRecordLatest = BasketBallRecordType::Score;
  Engine::PendingSteps disposablesEffect;
};

}  // namespace Game
