#pragma once
#include <memory>
#include <vector>

#include "engine/canvas/button.h"
#include "engine/canvas/image.h"
#include "engine/canvas/pointer_event.h"
#include "engine/canvas/scrollbar.h"
#include "engine/canvas/text.h"
#include "game/drawing/drawing_session.h"
#include "ui/ui.h"
#include "ui/widgets/toggle_custom.h"

namespace Game {

class ColorPopupPanel;
class PaletteItem;
class SaveSelectSlotPanel;
class ZoomController;
enum class DrawingTool;

// All that one draws with, around the page in the world. Who watches somebody else's page only looks.
class UIDrawing : public Tavi::UIUser, public Tavi::IUIShowHandler, public Tavi::IUIHideHandler {
 public:
  FIELDS(UIUser, DefaultSelectPaletteIndex, BrushToggle, SprayToggle, EraserToggle, PainterToggle, ColorPickerToggle,
         SizeSlider, m_cameraSwipeToggle, UnDoButton, RedoButton, m_saveButton, m_resetButton, m_exitButton, buttonMix,
         m_colorImage, CenterAimImage, _paletteBackground, ColorPopup, m_saveSelectSlotPanel, m_hideWhenNoHostObjects,
         m_spectatorMessage, swipeArea, m_zoomController, pointer)

  // The player's board is on its way: until it is there, nothing else may be opened.
  void WaitForBoard();
  // The player has taken out a board, to go on with a picture of the gallery, or with none.
  void Draw(DrawingCanvasObject& board, int imageIndex);
  // Somebody else's, who has begun it so.
  void Watch(int userIndex, int randomSeed, int imageIndex);
  // Whose page it is; 0 for none.
  int ownerUserIndex() const { return session ? session->begin.ownerUserIndex : 0; }
  // That board is put away.
  void Leave();
  // There is no picture to be shown.
  void OnFailed();

  // A finger on the page, in screen pixels. Over other things it has left the page.
  void OnPointerDown(Engine::Vector2 position);
  void OnPointerMove(Engine::Vector2 position, bool isOverPage);
  void OnPointerUp();

  Engine::Color selectedColor() const;
  // Not while a stroke is held.
  void SetSelectedColor(const Engine::Color& color);
  // From now on a palette's colour that is tapped becomes the selected one.
  void SetChangePaletteColorMode(bool value);
  void DoSave(int index);

  void OnStart() override;
  void OnUIShow() override;
  void OnUIHide() override;
  void OnDestroy() override { session.reset(); }

 private:
  void Begin(DrawingCanvasObject& board, DrawingSession::Begin begin);
  void OnReady();
  void ConnectTools();
  void ConnectButtons();
  void ConnectPalette();
  void OnPaletteItemClick(PaletteItem& item);
  // What has changed is sent, and the buttons follow.
  void Sync();
  void Refresh();
  bool MayDraw() const;
  void ShowPointer(Engine::Vector2 position);
  // Each tool brings its own.
  static void PlaySound(const Engine::SceneObject& control);
  const Engine::SceneObject& ToggleOf(DrawingTool tool) const;

  void TryUndoRedo(bool ifUndo);
  void OnReset();
  void OnExit();
  void DoExit();
  void OnSaved(int index, bool saved);
  // There is nothing more to be kept of this picture.
  void Discard();

  int DefaultSelectPaletteIndex = 0;
  Engine::Child<Tavi::ToggleCustom> BrushToggle, SprayToggle, EraserToggle, PainterToggle, ColorPickerToggle;
  Engine::Child<Engine::Slider> SizeSlider;
  Engine::Child<Tavi::ToggleCustom> m_cameraSwipeToggle;
  Engine::Child<Engine::Button> UnDoButton, RedoButton, m_saveButton, m_resetButton, m_exitButton, buttonMix;
  Engine::Child<Engine::Image> m_colorImage, CenterAimImage;
  Engine::Child<Engine::Image> _paletteBackground;  // while a tap changes the palette
  Engine::Ref<ColorPopupPanel> ColorPopup;
  Engine::Ref<SaveSelectSlotPanel> m_saveSelectSlotPanel;
  std::vector<Engine::Ref<Engine::SceneObject>> m_hideWhenNoHostObjects;
  Engine::Child<Engine::Text> m_spectatorMessage;
  Engine::Ref<Engine::SceneObject> swipeArea, pointer;  // the latter shows under a finger how large the tool is
  Engine::Ref<ZoomController> m_zoomController;

  std::unique_ptr<DrawingSession> session;
  Engine::Color color, m_defalutSelectedColor;
  bool edited = false, exitAfterSave = false, changePaletteColorMode = false, isWaiting = false;
};

// The part of the screen behind which the page is seen.
class DrawingInputArea : public Engine::Component,
                         public Engine::PointerDownHandler,
                         public Engine::PointerUpHandler,
                         public Engine::PotentialDragHandler,
                         public Engine::DragHandler {
 public:
  FIELDS(Engine::Component)

  void OnPointerDown(Engine::PointerEvent& event) override;
  void OnPotentialDrag(Engine::PointerEvent& event) override { event.useDragThreshold = false; }
  void OnDrag(Engine::PointerEvent& event) override;
  void OnPointerUp(Engine::PointerEvent& event) override;

 private:
  int finger = NoFinger;  // others do nothing meanwhile
  static constexpr int NoFinger = -2;
};

// One colour of the palette.
class PaletteItem : public Engine::Component {
 public:
  FIELDS(Engine::Component)

  Engine::Color paletteColor() const;
  void SetColor(const Engine::Color& color);
  Engine::Observable<Engine::Unit> Clicked() const;
};

// How much of the page the eye sees.
class ZoomController : public Engine::Component {
 public:
  FIELDS(Engine::Component, slider)

  // By pixels between two fingers.
  void ChangeZoom(float delta);
  void ResetZoom();
  void OnStart() override;

 private:
  void Show(float fieldOfView);

  Engine::Ref<Engine::Slider> slider;
  float defulatFOV = 30;
};

}  // namespace Game
