// Loads all design tables, and the templates that every scene with characters shares.
#pragma once
#include <memory>

#include "engine/observable.h"
#include "rules/design/type_design.h"

namespace Engine {
struct AnimatorController;
class SceneObject;
class Template;
}  // namespace Engine

namespace Game {

enum class CharacterTemplateType { Preview, PreviewContents };
enum class CharacterAnimatorType { Default, PreviewIdle, PreviewSitLoop, PreviewContents };

namespace DesignManager {

// Step after step, since later tables look into earlier ones. The first error ends it.
Engine::Observable<Engine::Unit> Init();

// A new figure: for previews, or for those of one kind of contents.
Engine::SceneObject& InstantiateCharacter(CharacterTemplateType type, Engine::SceneObject* parent = nullptr);
Engine::SceneObject& InstantiateCharacterPreviewContents(TypeDesign::ContentsType contentsType,
                                                         Engine::SceneObject* parent = nullptr);
// None when there is no such one. Each animator makes a copy of its own.
std::shared_ptr<const Engine::AnimatorController> GetPlayerAnimatorController(CharacterAnimatorType type);
std::shared_ptr<const Engine::Template> NavigationGuide();

}  // namespace DesignManager

}  // namespace Game
