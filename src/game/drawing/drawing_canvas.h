// The board in front of a player who draws, with its page and the place from which others can watch.
#pragma once
#include <optional>

#include "game/character/interactable_object_base.h"
#include "rules/drawing/drawing.h"

namespace Game {

// The page on the board.
class DrawingCanvas3D : public Engine::Component {
 public:
  FIELDS(Engine::Component, m_lookTransform, m_lookLeftTopCorner, sketch)

  // Begins an empty picture and shows it.
  Drawing& Initialize(int randomSeed);
  Drawing* Picture() { return picture ? &*picture : nullptr; }

  // The pixel of the page under a point of the screen, or empty if the page isn't there.
  std::optional<Engine::Vector2> PointAt(Engine::Vector2 screenPosition) const;

  Engine::Vector3 lookPosition() const;
  Engine::Vector3 leftTopCornerPosition() const;

 private:
  Engine::Ref<Engine::SceneObject> m_lookTransform, m_lookLeftTopCorner;
  Engine::Ref<Engine::SceneObject> sketch;  // covers the page as long as this phone doesn't know the real picture
  std::optional<Drawing> picture;
};

// Lets players who walk up to the board watch the drawing.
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
  // Where the camera stands, relative to the board's origin.
  Engine::Vector3 relativeSeePosition() const;
  // How many degrees the camera may turn to each side before it loses the page.
  float GetCameraHorizontalHandlingLimitAngle() const;
  void SetOwnerUserIndex(int userIndex);
  // Hides the icon, since the player is watching already. It comes back when they next walk up to the board.
  void HideIcon();

 private:
  Engine::Ref<Engine::SceneObject> SeeTransform;
  Engine::Ref<DrawingCanvas3D> DrawingCanvas;
  Engine::Ref<CharacterActionObjectCanvas> m_characterActionObjectCanvas;
};

}  // namespace Game
