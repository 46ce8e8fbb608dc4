#pragma once
#include <cstdint>

#include "engine/component.h"
#include "engine/reactive_property.h"
#include "net/schema/types.h"

namespace Game {

class CharacterObjectDefault;

// What a character is doing besides walking. The server has agreed to it before it begins here.
class CharacterAction : public Engine::Component {
 public:
  using Type = Packet::CharacterActionType;

  // Some seconds into it already; none ends what is under way. The target is where the player's own character goes.
  void Action(Type type, float elapsedTimeSec, Engine::SceneObject* target, std::int64_t id);
  void ActionFromServer(Type type, float elapsedTimeSec, std::int64_t id);
  // Without a connection nobody may keep a seat.
  void ActionWhenClosedSocket();

  const Engine::ReactiveProperty<Type>& CurrentAction() const { return currentAction; }
  std::int64_t CurrentId() const { return currentId; }

  static float GetEnterDurationTimeSec(Type type);
  static float GetExitDurationTimeSec(Type type);
  static float GetNameHeightOffset(Type type);

  void OnCreate() override;

 private:
  void SitDown(float duration, float elapsed, Engine::SceneObject* seat);
  void StandUp(float duration);
  // After a time, or at once when something else begins before.
  void Later(float seconds, std::function<void()> action);
  bool IsOwn() const;

  Engine::Ref<CharacterObjectDefault> parent;
  Engine::ReactiveProperty<Type> currentAction{Type::None};
  std::int64_t currentId = 0;
  Engine::SubscriptionSet pending;
};

}  // namespace Game
