// Where a player walks from one world into another.
#pragma once
#include <string>

#include "engine/bodies/collider_base.h"
#include "engine/bodies/trigger_handler.h"
#include "engine/component.h"
#include "engine/subscription.h"
#include "net/schema/types.h"

namespace Game {

// Remembers the place in front of the gate, where the player appears after coming back.
class GateEnterBaseObject : public Engine::Component, public Engine::TriggerHandler {
 public:
  FIELDS(Engine::Component, collider, exit)
  void OnTriggerEnter(Engine::ColliderBase* other) override;
  // Where the player stands after coming out. Only for gates with an exit.
  Engine::Vector3 Outside() const;

 protected:
  virtual void Enter() = 0;

 private:
  Engine::Ref<Engine::ColliderBase> collider;
  Engine::Ref<Engine::SceneObject> exit;
};

class GateZundTowerObject : public GateEnterBaseObject {
 public:
  FIELDS(GateEnterBaseObject)

 private:
  void Enter() override;
};

class GateExitBaseObject : public Engine::Component, public Engine::TriggerHandler {
 public:
  void OnTriggerEnter(Engine::ColliderBase* other) override;

 protected:
  virtual void Exit() = 0;
};

class GateCityObject : public GateExitBaseObject {
 public:
  FIELDS(Engine::Component)

 private:
  void Exit() override;
};

// Asks first, since the player may have come too near by accident.
class GateCityFromHouse : public GateExitBaseObject {
 public:
  FIELDS(Engine::Component)
  void OnTriggerExit(Engine::ColliderBase* other) override;

 private:
  void Exit() override;
  Engine::SerialSubscription asking;
};

// Offers a game to a player who stands here.
class GateContentsZoneObject : public Engine::Component, public Engine::TriggerHandler {
 public:
  FIELDS(Engine::Component, pad, target)
  void OnTriggerEnter(Engine::ColliderBase* other) override;
  void OnTriggerExit(Engine::ColliderBase* other) override;

 private:
  Engine::Ref<Engine::SceneObject> pad;
  Packet::ContentsType target = Packet::ContentsType::Main;
};

// A place in the city to which testers can jump.
class WarpPointGizmos : public Engine::Component {
 public:
  FIELDS(Engine::Component, key)
  std::string key;
};

bool IsPlayer(const Engine::ColliderBase* collider);

}  // namespace Game
