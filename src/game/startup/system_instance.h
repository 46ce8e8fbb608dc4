#pragma once
#include "engine/component.h"

namespace Game {

// Lives as long as the app: switches on what watches over it.
class SystemInstance : public Engine::Component {
 public:
  FIELDS(Engine::Component)
  void OnCreate() override;
  void OnStart() override;
  void OnDestroy() override;
};

}  // namespace Game
