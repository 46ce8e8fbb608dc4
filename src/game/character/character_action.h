#pragma once
#include <functional>
#include <memory>
#include <vector>

#include "engine/component.h"
#include "engine/one_at_a_time.h"
#include "engine/reactive_property.h"
#include "game/character/character_action_base.h"

namespace Game {

// What a character is doing besides walking. The server has agreed to it before it begins here.
class CharacterAction : public Engine::Component {
 public:
  using Type = CharacterActionBase::Type;

  // How long a type takes to begin and to end.
  struct Durations {
    float Enter = 0, Exit = 0;
  };
  // Once for each type, at the app's start. Types that nobody has registered are only remembered.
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

  // Some seconds into it already; none ends what is under way. The target is where the player's own character goes.
  void Action(Type type, float elapsedTimeSec, Engine::SceneObject* target, std::int64_t id);
  // The player's own. The server is asked once, however many want it meanwhile.
  void AskToEnd();
  void ActionFromServer(Type type, float elapsedTimeSec, std::int64_t id);
  // Without a connection nobody may keep a seat.
  void ActionWhenClosedSocket();

  const Engine::ReactiveProperty<Type>& CurrentAction() const { return currentAction; }
  // What runs, if it is of that class.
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
