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
// The ball, as one player sees it.
enum class BasketBallSituationType { Owned, OwnedMyTeam, Defense, Free };

// One match: who plays on which side, the clocks, the score, and what may be done when. The server's pushes drive it.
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
  void BindCharacterController(CharacterObjectBase&) override {}  // comes with each reset
  void DespawnCharacter(int) override {}                          // who leaves stays in the match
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

  // Who wakes up, or has a line again, hears late of a play, and how late by the first report of others that follows.
  void CatchUp(double late);

  // ---------- clocks and score ----------
  Tavi::Timer TimerGame{true}, TimerAttack{true};
  // As the screen shows them: never more than it has shown before.
  float RemainingTimeGameForUI() const;
  float RemainingTimeAttackForUI() const;
  bool IsPausedTimerAttack() const { return TimerAttack.IsPaused(); }
  std::optional<bool> IsHomeTeamAttack;  // none while nobody attacks
  const Engine::ReactiveProperty<int>& ScoreHome() const { return scoreHome; }
  const Engine::ReactiveProperty<int>& ScoreAway() const { return scoreAway; }
  // The attack clock, or the side that attacks, is another one.
  Engine::Observable<Engine::Unit> RefreshTimerAttack() const { return refreshTimerAttack.AsObservable(); }
  // The ball rolls about the rim.
  void AttackTimeStop();
  // It never did: over a slow line, a block is seen after it.
  void AttackTimeResume(const Player& attacker);
  bool isEnd = false;
  // Bots may act: while play runs.
  bool isAiPlayerEnabled = false;

  // ---------- the ball-out line, behind which a new attack begins ----------
  bool IsEnabledBallOutLine() const { return isEnabledBallOutLine; }
  void BallClear(Player& owner);
  // A shot was refused because of it.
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
  // None where the court has none of that area.
  BasketBallPosition* GetClosestPoisition(Area area, const Engine::Vector3& position) const;
  void SFX(BasketBallSFX type);
  // None while the player is somewhere else.
  static WorldObjectBasketBall* Current();
  // Everybody in the match, the player first.
  std::vector<Player*> GetPlayers() const;
  Player* GetMatchPlayer() const { return Player::Of(GetPlayer()); }
  Player* FindPlayer(int userIdx) const { return Player::Of(GetCharacterIncludePlayer(userIdx)); }

  // ---------- what may be done now ----------
  BasketBallSituationType GetSituation(const Player& owner) const;
  bool IsLooseBall(const Player& owner) const { return GetSituation(owner) == BasketBallSituationType::Free; }
  bool IsEnableActionTightly(const Player& owner) const;
  // What begins while the line is broken would wait for an answer until the next play.
  static bool IsHeard();
  // Loosely: the button may be seen, though it may do nothing yet.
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

  // Each begins only where its gate is open.
  bool Shoot(Player& owner);
  void ShootFake(Player& owner, bool fake) { owner.ShootFake(fake); }
  void Block(Player& owner);
  void Rebound(Player& owner);
  void Pass(Player& owner);
  void Steal(Player& owner);
  void Penetration(Player& owner);
  void PassRequest(Player& owner);
  void CatchLooseBallDiving(Player& owner);
  // These are held, and can always be let go.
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

  // For tools that try them out; play goes on afterwards.
  void PlayResetEffectTest(bool isFirst);
  void PlayGoalEffectTest(BasketBallGoalEffect effect, bool isMyTeamGoal);
  void PlayTimeOverEffectTest(Packet::BasketballTimeStopTypeEnum type);
  void PlayEndEffectTest(bool isBuzzerBeater, bool isVictoryMine);
  std::shared_ptr<BasketBallBallWorldInfo> GenerateWorldInfoTest(BasketBallBallStateMachine& testBall) const;

 protected:
  // Ball, rim and sounds, as soon as the court stands.
  Engine::Observable<Engine::Unit> OpenCourt();
  // How somebody of their position moves.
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
  // Who comes back while a play runs joins in with the next.
  void WaitForNextPlay();
  static void Stand(Player& player, const Engine::SceneObject& pivot);
  void BindingCharacterControllersOnReset(const Packet::BasketballPlayResetServerNotify& packet);
  void BindAIPlayer(CharacterObjectBase& character);
  void PutOnStart(const Packet::BasketballPlayResetServerNotify& packet);
  void ShowPlay(const Packet::BasketballPlayResetServerNotify& packet);
  void StartPlay();
  void StopPlay();
  void StopClocks();
  void SetAttackClock();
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
  std::optional<double> playBegins;  // in real time; none once it has
  double untilPlay = 0;              // from the first report of others, who see the players stand there
  bool wasAway = false;              // this phone, and so news may be old, until others' reports are fresh again
  std::optional<float> remainingTimeGamePrev;
  Engine::ReactiveProperty<int> scoreHome{0}, scoreAway{0};
  Engine::Subject<Engine::Unit> refreshTimerAttack, ballOutEffect;
  PersonalRecord personalRecord;
  BasketBallRecordType personalRecordLatest = BasketBallRecordType::Score;
  Engine::PendingSteps disposablesEffect;
};

}  // namespace Game
