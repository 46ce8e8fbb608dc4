/*
 * Sends commands to the native code as JSON and matches the answers to them by number. Request
 * registers the command before it calls the implementation, so even an immediate answer finds it.
 * Answers enter through OnCompleted, which fills the command and completes it.
 */
#include "core/plugin_manager.h"

#include <nlohmann/json.hpp>

#include "engine/class_wide.h"
#include "engine/json_fields.h"
#include "engine/log.h"

namespace Tavi {

using Result = std::shared_ptr<PluginCommand>;

namespace {
// Outlives the manager, which each restart destroys.
struct Bridge {
  std::shared_ptr<IPluginImplement> impletement;
  int nextId = 0;  // an old answer must not complete a new command
};
}  // namespace

void PluginManager::SetImplement(std::shared_ptr<IPluginImplement> value) {
  Engine::ClassWide<Bridge>().impletement = std::move(value);
}

int PluginManager::Register(Result command) {
  int id = Engine::ClassWide<Bridge>().nextId++;
  pendingCommands[id] = std::move(command);
  return id;
}

Engine::Observable<Result> PluginManager::Request(Result command) {
  // Nothing is sent before someone subscribes, and each subscription sends the command anew with
  // its own id.
  return Engine::Observable<Result>::Defer([this, command] {
    auto parameter = Engine::WriteJson(command->Request()).dump();
    int id = Register(command);
    Engine::Log::Info("PluginManager.Request : " + std::to_string(id) + " " + command->PackageName + " " +
                      command->ClassPrefixName);
    auto& impletement = Engine::ClassWide<Bridge>().impletement;
    // A refused command takes the path of an answer with the status Error. It is then complete
    // before the return, which works because the observable also fires for late subscribers.
    if (!impletement || !impletement->Request(id, command->PackageName, command->ClassPrefixName, parameter))
      OnCompleted("{\"Id\":" + std::to_string(id) + ",\"StatusCode\":0}");
    return command->OnCompletedAsObservable();
  });
}

void PluginManager::OnCompleted(const std::string& json) {
  auto reply = nlohmann::json::parse(json);
  PluginCommand::ResponseBodyBase base;
  Engine::ReadJson(reply, Engine::FieldsOf(base));
  Engine::Log::Info("PluginManager.OnCompleted : " + std::to_string(base.Id) + " " +
                    std::to_string(int(base.StatusCode)));
  auto found = pendingCommands.find(base.Id);
  if (found == pendingCommands.end()) return;
  auto command = found->second;
  // Removed before the completion, so that a second answer with this id finds nothing.
  pendingCommands.erase(found);
  Engine::ReadJson(reply, command->Reply());
  command->OnCompleted();
}

}  // namespace Tavi
