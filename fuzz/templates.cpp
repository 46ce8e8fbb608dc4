// Reads damaged templates, since the game also downloads templates. They may cause exceptions, but nothing worse.
#include <exception>

#include "engine/app.h"
#include "engine/log.h"
#include "engine/register.h"
#include "engine/scene_object.h"
#include "engine/template.h"

extern "C" int LLVMFuzzerTestOneInput(const std::uint8_t* data, std::size_t size) {
  Engine::Log::SetEnabled(false);
  Engine::App app;
  Engine::RegisterEngine();
  try {
    auto& made = Engine::Template::Parse({reinterpret_cast<const char*>(data), size})->Instantiate();
    app.Frame();
    made.Destroy();
    app.Frame();
  } catch (const std::exception&) {
  }
  return 0;
}
