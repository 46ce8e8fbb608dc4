/*
 * Keeps a single instance alive across scene loads and ties the log handler and the hosted backend
 * to its lifetime. The class-wide record holds that instance, and a flag that OnStart raises for
 * the log handler to query.
 */
#include "game/startup/system_instance.h"

#include <atomic>

#include "core/category_log_handler.h"
#include "engine/application.h"
#include "engine/class_wide.h"
#include "engine/scene_object.h"
#include "game/screens/user_reporter.h"
#include "game/startup/backend_service.h"

namespace Game {

namespace {
struct Running {
  Engine::Ref<SystemInstance> instance;
  std::atomic<bool> hasStarted = false;  // read by every thread that logs
};
Running& Current() { return Engine::ClassWide<Running>(); }
}  // namespace

void SystemInstance::OnCreate() {
  auto& running = Current();
  // A duplicate destroys itself before it has initialised anything.
  if (running.instance) return Object().Destroy();
  running.instance = *this;
  Object().SurviveSceneLoads();
  if (Engine::Application::Current().IsDevelopmentBuild())
    Tavi::Analysis::CategoryLogHandler::Instance().Initialize(
        [] { return Current().hasStarted.load(); },
        []() -> Tavi::Analysis::IReporter* { return &Reporter::Instance(); });
  BackendServiceManager::Initialize();
}

void SystemInstance::OnStart() { Current().hasStarted = true; }

void SystemInstance::OnDestroy() {
  // A duplicate passes through here too. Without this check, its end would shut down what the
  // first instance still uses.
  if (Current().instance != this) return;
  Tavi::Analysis::CategoryLogHandler::Instance().UnInitialize();
  BackendServiceManager::UnInitialze();
}

}  // namespace Game
