// The way to the board, and the ten places for pictures.
#pragma once
#include <vector>

#include "engine/canvas/button.h"
#include "engine/canvas/image.h"
#include "engine/canvas/text.h"
#include "engine/scene_object.h"
#include "ui/ui.h"

namespace Game {

class UILifeStyle : public Tavi::UIUser {
 public:
  FIELDS(UIUser, buttonDrawing)
  void OnStart() override;

 private:
  Engine::Child<Engine::Button> buttonDrawing;
};

// A new picture, or one of the gallery's.
class UIDrawingMenu : public Tavi::UIUser {
 public:
  FIELDS(UIUser, buttonNew, buttonOpen)
  void OnStart() override;

 private:
  Engine::Child<Engine::Button> buttonNew, buttonOpen;
};

// One place of the gallery: its picture, and its name below.
class PictureSlot : public Engine::Component {
 public:
  FIELDS(Engine::Component, image, text)

  // As the player's own pictures are now.
  void Refresh(int index);
  bool HasName() const { return !text->GetText().empty(); }
  Engine::Observable<Engine::Unit> Clicked() const { return Object().Get<Engine::Button>()->Clicked(); }
  void OnDestroy() override { Release(); }

 private:
  void Release();

  Engine::Child<Engine::RawImage> image;
  Engine::Child<Engine::Text> text;
  Engine::SerialSubscription loading;
};

class UISubGallery : public Tavi::UIUser, public Tavi::IUIShowHandler {
 public:
  FIELDS(UIUser, m_coverBlock)
  void OnStart() override;
  void OnUIShow() override;

 private:
  Engine::Child<Engine::Text> m_coverBlock;  // says that there are none yet
};

// Lies over the drawing screen while the player chooses where a picture goes.
class SaveSelectSlotPanel : public Engine::Component {
 public:
  FIELDS(Engine::Component, buttonCancel)
  void Open();
  void OnStart() override;

 private:
  void OnSelectSlot(int index, const PictureSlot& slot);
  void SaveSelectSlot(int index);

  Engine::Child<Engine::Button> buttonCancel;
};

}  // namespace Game
