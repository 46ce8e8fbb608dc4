// The menus that lead to drawing, and the gallery with its ten slots.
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

// Offers to begin a new picture, or to go on with one from the gallery.
class UIDrawingMenu : public Tavi::UIUser {
 public:
  FIELDS(UIUser, buttonNew, buttonOpen)
  void OnStart() override;

 private:
  Engine::Child<Engine::Button> buttonNew, buttonOpen;
};

// A slot of the gallery: a picture with its name below.
class PictureSlot : public Engine::Component {
 public:
  FIELDS(Engine::Component, image, text)

  // Shows the player's picture with this index.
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
  Engine::Child<Engine::Text> m_coverBlock;  // tells the player that there are no pictures yet
};

// Lies over the drawing screen while the player chooses a slot to save the picture in.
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
