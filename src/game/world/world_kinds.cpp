/*
 * Holds one table of worlds, keyed by server type and optional contents. `Add` fills it, `Get` and
 * `Exist` look a world up, and `LoadScenes` turns the scene names into asset keys and loads them
 * in order. A kind has to be added before it is asked for, and needs at least one scene.
 */
#include "game/world/world_kinds.h"

#include <map>
#include <stdexcept>

#include "core/config.h"
#include "core/scene_startup.h"
#include "engine/assets/asset_catalog.h"
#include "engine/class_wide.h"
#include "engine/scene.h"
#include "engine/text_format.h"

namespace Game {

using Engine::LoadSceneMode;
using Engine::Observable;
using Engine::Unit;

using Table = std::map<std::pair<WorldKinds::ServerType, WorldKinds::MatchingType>, WorldKind>;

static std::string KeyOf(const std::string& scene) {
  return Engine::Format("{0}/Scene/{1}", Tavi::Config::Catalog::RemotePath, scene) + Tavi::SceneFileExtension;
}

void WorldKinds::Add(ServerType type, MatchingType contents, WorldKind kind) {
  // `emplace` leaves an existing entry as it is, so the first kind stays when a second one is
  // refused.
  if (!Engine::ClassWide<Table>().emplace(std::pair(type, contents), std::move(kind)).second)
    throw std::logic_error(Engine::Format("two worlds of the kind {0}", EnumNameServerTypeEnum(type)));
}

const WorldKind& WorldKinds::Get(ServerType type, MatchingType contents) {
  auto& table = Engine::ClassWide<Table>();
  auto found = table.find({type, contents});
  if (found == table.end())
    throw std::invalid_argument(Engine::Format("invalid server type: {0}", EnumNameServerTypeEnum(type)));
  return found->second;
}

bool WorldKinds::Exist(ServerType type, MatchingType contents) {
  auto& table = Engine::ClassWide<Table>();
  auto found = table.find({type, contents});
  return found != table.end() && Engine::AssetCatalog::Current().Exists(KeyOf(found->second.scenes.front()));
}

Observable<Unit> WorldKinds::LoadScenes(const WorldKind& kind, int index) {
  // A copy, so that the table's entry keeps its own last scene when `surroundings` replaces it
  // here.
  auto scenes = kind.scenes;
  if (kind.surroundings) scenes.back() = kind.surroundings(index);
  auto loading = Observable<Engine::Ref<Engine::Scene>>::Return({});
  // Each load waits for the one before. Of the scenes A, B and C, A is loaded as `Single`, B and C
  // as `Additive`, and C, whose result comes last, becomes active.
  for (auto& scene : scenes)
    loading = loading.Then([=, mode = &scene == &scenes.front() ? LoadSceneMode::Single : LoadSceneMode::Additive] {
      return Tavi::LoadScene(KeyOf(scene), mode);
    });
  return loading.Map([](const Engine::Ref<Engine::Scene>& scene) {
    Engine::Scenes::Current().SetActive(*scene);
    return Unit();
  });
}

}  // namespace Game
