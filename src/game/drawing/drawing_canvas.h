// What stands before somebody who draws: a board with a page, and the place from which others watch.
#pragma once
#include <optional>

#include "game/character/interactable_object_base.h"
#include "rules/drawing/drawing.h"

namespace Game {

// The page in the world.
class DrawingCanvas3D : public Engine::Component {
 public:
  FIELDS(Engine::Component, m_lookTransform, m_lookLeftTopCorner, sketch)

  // Begins an empty picture and shows it.
  Drawing& Initialize(int randomSeed);
  Drawing* Picture() { return picture ? &*picture : nullptr; }

  // Which pixel of the page lies under a point of the screen, if any does.
  std::optional<Engine::Vector2> PointAt(Engine::Vector2 screenPosition) const;

  Engine::Vector3 lookPosition() const;
  Engine::Vector3 leftTopCornerPosition() const;

 private:
  Engine::Ref<Engine::SceneObject> m_lookTransform, m_lookLeftTopCorner;
  Engine::Ref<Engine::SceneObject> sketch;  // lies on the page until somebody sees the picture itself
  std::optional<Drawing> picture;
};

// Whoever walks up to somebody who draws may look over their shoulder.
class CharacterActionObjectCanvas : public InteractableObjectBase {
 public:
  FIELDS(InteractableObjectBase)

  int ownerUserIndex = 0;
  Type GetInteractionType() const override { return Type::PictureDrawing; }
  void DoInteraction() override;
  void HideIcon() { DoWhenPlayerExitTrigger(); }

 protected:
  void DoWhenPlayerEnterTrigger() override;
};

class DrawingCanvasObject : public Engine::Component {
 public:
  FIELDS(Engine::Component, SeeTransform, DrawingCanvas, m_characterActionObjectCanvas)

  Engine::SceneObject* seeTransform() const { return SeeTransform; }
  DrawingCanvas3D* drawingCanvas() const { return DrawingCanvas; }
  // Of the eye, from the one who draws.
  Engine::Vector3 relativeSeePosition() const;
  // How far the eye may turn before it has lost the page.
  float GetCameraHorizontalHandlingLimitAngle() const;
  void SetOwnerUserIndex(int userIndex);
  // The player looks already. It comes back when they next walk up.
  void HideIcon();

 private:
  Engine::Ref<Engine::SceneObject> SeeTransform;
  Engine::Ref<DrawingCanvas3D> DrawingCanvas;
  Engine::Ref<CharacterActionObjectCanvas> m_characterActionObjectCanvas;
};

}  // namespace Game
