#pragma once
#include <functional>
#include <memory>
#include <vector>

#include "engine/component.h"
#include "engine/one_at_a_time.h"
#include "engine/reactive_property.h"
#include "game/character/character_action_base.h"

namespace Game {

// What a character does besides walking, such as sitting. An action only begins once the server has allowed it.
class CharacterAction : public Engine::Component {
 public:
  using Type = CharacterActionBase::Type;

  // How many seconds an action takes to begin and to end.
  struct Durations {
    float Enter = 0, Exit = 0;
  };
  // Called once for each type, when the app starts. An action of any other type only changes `CurrentAction`.
  template <class T>
  static void Register(Type type, std::function<Durations(std::int64_t id)> durations) {
    Add(type, {std::move(durations), [type](CharacterObjectDefault& parent, std::int64_t id) {
                 return std::unique_ptr<CharacterActionBase>(std::make_unique<T>(parent, type, id));
               }});
  }
  template <class T>
  static void Register(Type type, Durations durations) {
    Register<T>(type, [durations](std::int64_t) { return durations; });
  }

  // Begins an action, or ends the current one if the type is `None`. That may have happened `elapsedTimeSec` ago. The
  // player's own character moves to `target`, if there is one.
  void Action(Type type, float elapsedTimeSec, Engine::SceneObject* target, std::int64_t id);
  // Asks the server to end the player's own action, unless it has been asked already.
  void AskToEnd(bool blocksInput = true);
  void ActionFromServer(Type type, float elapsedTimeSec, std::int64_t id);
  // Makes a player who sits stand up at once, since the server gives the seat away when the connection is lost.
  void ActionWhenClosedSocket();

  const Engine::ReactiveProperty<Type>& CurrentAction() const { return currentAction; }
  // The newest action that runs, or null if it isn't a `T`.
  template <class T = CharacterActionBase>
  T* Running() const {
    return running.empty() ? nullptr : dynamic_cast<T*>(running.back().get());
  }

  static float GetEnterDurationTimeSec(Type type, std::int64_t id) { return DurationsOf(type, id).Enter; }
  static float GetExitDurationTimeSec(Type type, std::int64_t id) { return DurationsOf(type, id).Exit; }

  void OnCreate() override;
  void OnDestroy() override;

 private:
  struct Kind {
    std::function<Durations(std::int64_t id)> durations;
    std::function<std::unique_ptr<CharacterActionBase>(CharacterObjectDefault&, std::int64_t id)> make;
  };
  static void Add(Type type, Kind kind);
  static Durations DurationsOf(Type type, std::int64_t id);

  void Begin(Type type, float elapsed, Engine::SceneObject* target, std::int64_t id);
  void End(float elapsed);

  Engine::Ref<CharacterObjectDefault> parent;
  Engine::ReactiveProperty<Type> currentAction{Type::None};
  std::vector<std::unique_ptr<CharacterActionBase>> running;  // the newest last
  Engine::PendingSteps ending, pushes;
  Engine::OneAtATime asking;
};

}  // namespace Game
