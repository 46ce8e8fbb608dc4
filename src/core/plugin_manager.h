#pragma once
#include <map>
#include <memory>
#include <string>

#include "core/plugin_command.h"
#include "core/singletons.h"

namespace Tavi {

// The phone's native code. `Request` returns false if it takes no commands.
class IPluginImplement {
 public:
  virtual ~IPluginImplement() = default;
  virtual bool Request(int id, const std::string& packageName, const std::string& classPrefixName,
                       const std::string& parameter) = 0;
};

// Passes commands to the phone's native code, and its answers back.
class PluginManager : public PersistentSingleton<PluginManager> {
 public:
  // Emits the command once it has been answered.
  Engine::Observable<std::shared_ptr<PluginCommand>> Request(std::shared_ptr<PluginCommand> command);
  // The native code calls this with each answer, on the main thread.
  void OnCompleted(const std::string& json);
  // Each platform's version of the app sets its own implementation, once for all restarts. Without one, every command
  // fails.
  static void SetImplement(std::shared_ptr<IPluginImplement> value);

 private:
  int Register(std::shared_ptr<PluginCommand> command);

  std::map<int, std::shared_ptr<PluginCommand>> pendingCommands;
};

}  // namespace Tavi
