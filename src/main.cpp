#include <cstdio>
#include <cstring>
#include <exception>

#include "engine/app.h"
#include "engine/application.h"
#include "engine/files.h"
#include "engine/register.h"
#include "engine/scene.h"
#include "engine/template.h"
#include "engine/world/screen_loop.h"

namespace {

Engine::ScreenOptions ReadOptions(int count, char** arguments) {
  Engine::ScreenOptions options;
  for (int i = 1; i + 1 < count; i += 2) {
    if (!std::strcmp(arguments[i], "--picture")) options.picture = arguments[i + 1];
    if (!std::strcmp(arguments[i], "--size")) std::sscanf(arguments[i + 1], "%dx%d", &options.width, &options.height);
  }
  return options;
}

}  // namespace

int main(int count, char** arguments) try {
  Engine::App app;
  Engine::RegisterEngine();
  auto options = ReadOptions(count, arguments);
  auto text = Engine::ReadFile(SHOWCASE);
  if (!text) throw std::runtime_error("the showcase scene is missing");
  Engine::Scenes::Current().Load("showcase", Engine::Template::Parse(*text, "showcase"), Engine::LoadSceneMode::Single);
  options.isReady = [frames = 0]() mutable { return ++frames > 5; };
  return Engine::RunOnScreen(app, options);
} catch (const std::exception& error) {
  std::fprintf(stderr, "%s\n", error.what());
  return 1;
}
