/*
 * Loads the shared character templates, the animator controllers and the design tables, and hands
 * out the loaded assets. `Init` waits for all assets and then runs `LoadTables`; an error on the
 * way is logged. Each load stores its asset in the one `Resources` object, from which the other
 * functions read. They therefore depend on `Init`: before the assets have arrived,
 * `InstantiateCharacter` throws and the getters return null.
 */
#include "game/data/design/design_manager.h"

#include <map>
#include <stdexcept>

#include "core/asset_catalog_manager.h"
#include "core/config.h"
#include "core/debugger.h"
#include "engine/animation/animator_controller.h"
#include "engine/class_wide.h"
#include "engine/template.h"
#include "rules/design/item_design.h"
#include "rules/design/tables.h"

namespace Game::DesignManager {

using Engine::Observable;
using Engine::Unit;
using ContentsType = TypeDesign::ContentsType;

namespace {

struct Resources {
  std::shared_ptr<const Engine::Template> preview, navigationGuide;
  std::map<ContentsType, std::shared_ptr<const Engine::Template>> previewContents;
  std::map<CharacterAnimatorType, std::shared_ptr<const Engine::AnimatorController>> animators;

  static Resources& Current() { return Engine::ClassWide<Resources>(); }
};

// `AddPreviewContents` asks the catalog with this same key, so the check and the load that follows
// can't differ in their address.
std::string KeyOf(const std::string& path) {
  return Tavi::Config::Catalog::RemotePath + "/" + path + TemplateExtension;
}

// Hands the loaded asset to `keep` and emits a `Unit` in its place, so that loads of templates and
// animators fit into one vector.
template <class T, class F>
Observable<Unit> Fetch(const std::string& path, F keep) {
  return Engine::Assets::Load<T>(KeyOf(path)).Map([keep](const std::shared_ptr<const T>& asset) {
    keep(asset);
    return Unit();
  });
}

Observable<Unit> FetchAnimator(const std::string& name, CharacterAnimatorType type) {
  return Fetch<Engine::AnimatorController>("Player/Animation/Default/" + name, [type](auto& controller) {
    Resources::Current().animators[type] = controller;
  });
}

// Loads the preview characters of those contents that have one of their own. All others use the common one.
void AddPreviewContents(std::vector<Observable<Unit>>& loads) {
  for (auto type : {ContentsType::Main, ContentsType::Basketball, ContentsType::Racing}) {
    // The number of the contents type ends the path: a type with the value 2 would give
    // "_CharacterPreviewContents_2".
    auto path = "Scene/Common/_CharacterPreviewContents_" + std::to_string(int(type));
    // Asking first keeps a template that doesn't exist out of the loads that `LoadResource` waits
    // for.
    if (Tavi::AssetCatalogManager::Instance().IsExistsAddress(KeyOf(path)))
      loads.push_back(
          Fetch<Engine::Template>(path, [type](auto& asset) { Resources::Current().previewContents[type] = asset; }));
  }
}

Observable<Unit> LoadResource() {
  std::vector loads{
      Fetch<Engine::Template>("Scene/Common/_CharacterPreview",
                              [](auto& asset) { Resources::Current().preview = asset; }),
      Fetch<Engine::Template>("Scene/Common/NavigationGuide",
                              [](auto& asset) { Resources::Current().navigationGuide = asset; }),
      FetchAnimator("_CharacterDefault", CharacterAnimatorType::Default),
      FetchAnimator("_CharacterPreviewIdle", CharacterAnimatorType::PreviewIdle),
      FetchAnimator("_CharacterPreviewSitLoop", CharacterAnimatorType::PreviewSitLoop),
      FetchAnimator("_CharacterPreviewContentsOverride", CharacterAnimatorType::PreviewContents),
  };
  AddPreviewContents(loads);
  return Engine::WhenAll(loads).AsUnit();
}

}  // namespace

Observable<Unit> Init() {
  // `Defer` puts off `LoadResource` until somebody subscribes, so the catalog is asked at that
  // time and not when `Init` is called.
  return Observable<Unit>::Defer(LoadResource).Then(LoadTables).TapError([](std::exception_ptr error) {
    Tavi::Debugger::LogException(error);
  });
}

Engine::SceneObject& InstantiateCharacter(CharacterTemplateType type, Engine::SceneObject* parent) {
  auto& preview = Resources::Current().preview;
  // `PreviewContents` is refused just like a preview that isn't loaded yet, because its template
  // depends on the contents type, which this function doesn't get.
  if (type != CharacterTemplateType::Preview || !preview) throw std::logic_error("there is no such character template");
  return preview->Instantiate(parent);
}

Engine::SceneObject& InstantiateCharacterPreviewContents(ContentsType contentsType, Engine::SceneObject* parent) {
  auto& own = Resources::Current().previewContents;
  auto found = own.find(contentsType);
  // Contents without an entry fall back to the common character, which throws if that isn't loaded
  // either.
  if (found == own.end()) return InstantiateCharacter(CharacterTemplateType::Preview, parent);
  return found->second->Instantiate(parent);
}

std::shared_ptr<const Engine::AnimatorController> GetPlayerAnimatorController(CharacterAnimatorType type) {
  auto& all = Resources::Current().animators;
  // A lookup with `[]` would add an empty entry for an unknown type.
  auto found = all.find(type);
  return found == all.end() ? nullptr : found->second;
}

std::shared_ptr<const Engine::Template> NavigationGuide() { return Resources::Current().navigationGuide; }

}  // namespace Game::DesignManager
