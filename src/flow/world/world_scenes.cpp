/*
 * Builds the asset keys of a world's scenes and loads them in a fixed order. The main scene
 * replaces what was there, a race adds its design scene, and the surroundings come last and become
 * the active scene. Both kinds of key start from NameOf, so they agree on the folder.
 */
#include "flow/world/world_scenes.h"

#include <stdexcept>

#include "core/config.h"
#include "core/scene_startup.h"
#include "data/model/land_storage_model.h"
#include "engine/assets/asset_catalog.h"
#include "engine/scene.h"
#include "engine/text_format.h"

namespace Game {

using Engine::LoadSceneMode;
using Engine::Observable;
using Engine::Unit;
using Packet::MatchingContentsType;
using Packet::ServerTypeEnum;

static std::string NameOf(ServerTypeEnum type, WorldScenes::MatchingType matchingType) {
  switch (type) {
    case ServerTypeEnum::WorldServer:
      return "City";
    case ServerTypeEnum::BuildingServer:
      return "Building";
    case ServerTypeEnum::ContentsServer:
      // Needs a matching type, since value() throws on an empty one. Whatever isn't Basketball
      // counts as Racing.
      return matchingType.value() == MatchingContentsType::Basketball ? "BasketBall" : "Racing";
    case ServerTypeEnum::ZundTowerServer:
      return "ZundTower";
    case ServerTypeEnum::HouseServer:
      return "House";
    case ServerTypeEnum::CharCreateScene:
      return "CharacterCreate";
    default:
      // Server types that have no scenes of their own, such as LoginServer, end here.
      throw std::invalid_argument(Engine::Format("invalid server type: {0}", EnumNameServerTypeEnum(type)));
  }
}

static std::string KeyOf(const std::string& folder, const std::string& file) {
  // For the city this gives the remote path, then /Scene/City/City, then the file extension.
  return Engine::Format("{0}/Scene/{1}/{2}", Tavi::Config::Catalog::RemotePath, folder, file) +
         Tavi::SceneFileExtension;
}

std::string WorldScenes::GetSceneKey(ServerTypeEnum type, MatchingType matchingType, const std::string& postfix) {
  auto name = NameOf(type, matchingType);
  // The name serves as folder and as file, but the postfix goes to the file only: "_Design" for a
  // race gives Racing/Racing_Design.
  return KeyOf(name, name + postfix);
}

std::string WorldScenes::GetEnvironmentSceneKey(ServerTypeEnum type, MatchingType matchingType, int index) {
  constexpr int quillborne = 19;  // a land with a building of its own
  auto name = NameOf(type, matchingType);
  // For a building the index holds the land number, which ParseWorldIndex gives back as its first
  // part. For other types the index plays no part in the key.
  if (type == ServerTypeEnum::BuildingServer && LandModel::ParseWorldIndex(index).first == quillborne)
    return KeyOf("BuildingQuillborne", "BuildingQuillborne_Env");
  // Basketball's surroundings are BasketBall/BasketBall2_Env, while the city's are City/City_Env.
  return KeyOf(name, name + (name == "BasketBall" ? "2_Env" : "_Env"));
}

bool WorldScenes::Exist(ServerTypeEnum type) {
  return Engine::AssetCatalog::Current().Exists(GetSceneKey(type, {}, ""));
}

Observable<Unit> WorldScenes::Load(ServerTypeEnum type, MatchingType matchingType, int index) {
  // With Defer the keys are built on subscribing, so a throw from NameOf reaches the subscriber's
  // error handler instead of leaving Load.
  return Observable<Unit>::Defer([=] {
    auto next = [](const std::string& key, LoadSceneMode mode) { return Tavi::LoadScene(key, mode).AsUnit(); };
    // Single clears the scenes that are open, so it must come before the additive ones or it would
    // take them away again.
    auto loading = next(GetSceneKey(type, matchingType, ""), LoadSceneMode::Single);
    if (type == ServerTypeEnum::ContentsServer && matchingType == MatchingContentsType::Racing)
      loading = loading.Then([=] { return next(GetSceneKey(type, matchingType, "_Design"), LoadSceneMode::Additive); });
    return loading
        .Then(
            [=] { return Tavi::LoadScene(GetEnvironmentSceneKey(type, matchingType, index), LoadSceneMode::Additive); })
        .Map([](const Engine::Ref<Engine::Scene>& scene) {
          // Only a loaded scene can be made active, so this waits for the last one. That is why
          // its scene is kept here and not turned into a Unit at once.
          Engine::Scenes::Current().SetActive(*scene);
          return Unit();
        });
  });
}

}  // namespace Game
