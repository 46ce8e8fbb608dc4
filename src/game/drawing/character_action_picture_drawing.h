#pragma once
#include "engine/ref.h"
#include "game/character/character_action_base.h"

namespace Game {

class DrawingCanvasObject;

// Takes out a board and draws. The action's `id` is the gallery picture to go on with, or -1 for a new one.
class CharacterActionPictureDrawing : public CharacterActionBase {
 public:
  using CharacterActionBase::CharacterActionBase;
  ~CharacterActionPictureDrawing() override;

  void Execute(float duration, float elapsedTimeSec, Engine::SceneObject* target) override;
  void Exit(float duration, float elapsedTimeSec) override;

  DrawingCanvasObject* drawingCanvasObject() const { return canvas; }

 private:
  void TakeBoard(Engine::SceneObject& board);
  void DestroyDrawing();

  Engine::Ref<DrawingCanvasObject> canvas;
};

}  // namespace Game
