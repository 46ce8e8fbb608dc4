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

// Loads one table after the other, since later ones look into earlier ones. The first error ends it.
Engine::Observable<Engine::Unit> Init();

// These create a character for a preview: the common one, or the one for a kind of contents.
Engine::SceneObject& InstantiateCharacter(CharacterTemplateType type, Engine::SceneObject* parent = nullptr);
Engine::SceneObject& InstantiateCharacterPreviewContents(TypeDesign::ContentsType contentsType,
                                                         Engine::SceneObject* parent = nullptr);
// Null if there is none of this type. Each animator makes a copy of its own.
std::shared_ptr<const Engine::AnimatorController> GetPlayerAnimatorController(CharacterAnimatorType type);
std::shared_ptr<const Engine::Template> NavigationGuide();

}  // namespace DesignManager

}  // namespace Game
