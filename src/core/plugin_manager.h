#pragma once
#include <map>
#include <memory>
#include <string>

#include "core/plugin_command.h"
#include "core/singletons.h"

namespace Tavi {

// The phone's side of the bridge. False: it takes no commands.
class IPluginImplement {
 public:
  virtual ~IPluginImplement() = default;
  virtual bool Request(int id, const std::string& packageName, const std::string& classPrefixName,
                       const std::string& parameter) = 0;
};

// Hands commands to the phone's own code, and its answers back.
class PluginManager : public PersistentSingleton<PluginManager> {
 public:
  // Yields the command when it has been answered.
  Engine::Observable<std::shared_ptr<PluginCommand>> Request(std::shared_ptr<PluginCommand> command);
  // Called with each answer, on the main thread.
  void OnCompleted(const std::string& json);
  // A port of the app brings its own, once for all restarts; without one, every command fails.
  static void SetImplement(std::shared_ptr<IPluginImplement> value);

 private:
  int Register(std::shared_ptr<PluginCommand> command);

  std::map<int, std::shared_ptr<PluginCommand>> pendingCommands;
};

}  // namespace Tavi
