#pragma once
#include "engine/component.h"

namespace Game {

// Lives as long as the app. Starts the hosted backend and, in development builds, the reports of logged errors.
class SystemInstance : public Engine::Component {
 public:
  FIELDS(Engine::Component)
  void OnCreate() override;
  void OnStart() override;
  void OnDestroy() override;
};

}  // namespace Game
