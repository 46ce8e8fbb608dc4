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

// The drawing tools, around the page in the world. A player who watches somebody else's page only sees the page.
class UIDrawing : public Tavi::UIUser, public Tavi::IUIShowHandler, public Tavi::IUIHideHandler {
 public:
  FIELDS(UIUser, DefaultSelectPaletteIndex, BrushToggle, SprayToggle, EraserToggle, PainterToggle, ColorPickerToggle,
         SizeSlider, m_cameraSwipeToggle, UnDoButton, RedoButton, m_saveButton, m_resetButton, m_exitButton, buttonMix,
         m_colorImage, CenterAimImage, _paletteBackground, ColorPopup, m_saveSelectSlotPanel, m_hideWhenNoHostObjects,
         m_spectatorMessage, swipeArea, m_zoomController, pointer)

  // Shows the waiting overlay until the player's own board is there, so that nothing else can be opened.
  void WaitForBoard();
  // Starts to draw on the player's own board. `imageIndex` is the gallery picture to go on with, or -1 for a new one.
  void Draw(DrawingCanvasObject& board, int imageIndex);
  // Watches another player's drawing, which began with this seed and this gallery picture.
  void Watch(int userIndex, int randomSeed, int imageIndex);
  // The player whose page is shown, or 0.
  int ownerUserIndex() const { return session ? session->begin.ownerUserIndex : 0; }
  // Whether a page is shown, or about to be.
  bool IsInUse() const { return session || isWaiting; }
  // Ends drawing or watching, and closes the screen.
  void Leave();
  // The drawing couldn't be opened: leaves it and tells the player.
  void OnFailed();

  // A finger on the page, in screen pixels. It doesn't draw while it is over something else.
  void OnPointerDown(Engine::Vector2 position);
  void OnPointerMove(Engine::Vector2 position, bool isOverPage);
  void OnPointerUp();

  Engine::Color selectedColor() const;
  // Does nothing during a stroke.
  void SetSelectedColor(const Engine::Color& color);
  // While this mode is on, tapping a colour of the palette replaces it by the selected colour.
  void SetChangePaletteColorMode(bool value);
  void DoSave(int index);

  void OnStart() override;
  void OnUIShow() override;
  void OnUIHide() override;
  void OnDestroy() override { session.reset(); }

 private:
  void Begin(DrawingCanvasObject& board, DrawingSession::Begin begin);
  void StopWaiting();
  void OnReady();
  void ConnectTools();
  void ConnectButtons();
  void ConnectPalette();
  void OnPaletteItemClick(PaletteItem& item);
  // Sends what was drawn, and updates the buttons.
  void Sync();
  void Refresh();
  bool MayDraw() const;
  void ShowPointer(Engine::Vector2 position);
  // Plays the sounds below a control, since each tool has its own.
  static void PlaySound(const Engine::SceneObject& control);
  const Engine::SceneObject& ToggleOf(DrawingTool tool) const;

  void TryUndoRedo(bool ifUndo);
  void OnReset();
  void OnExit();
  void DoExit();
  void OnSaved(int index, bool saved);
  // Forgets the changes that weren't saved.
  void Discard();

  int DefaultSelectPaletteIndex = 0;
  Engine::Child<Tavi::ToggleCustom> BrushToggle, SprayToggle, EraserToggle, PainterToggle, ColorPickerToggle;
  Engine::Child<Engine::Slider> SizeSlider;
  Engine::Child<Tavi::ToggleCustom> m_cameraSwipeToggle;
  Engine::Child<Engine::Button> UnDoButton, RedoButton, m_saveButton, m_resetButton, m_exitButton, buttonMix;
  Engine::Child<Engine::Image> m_colorImage, CenterAimImage;
  Engine::Child<Engine::Image> _paletteBackground;  // shown while a tap changes the palette
  Engine::Ref<ColorPopupPanel> ColorPopup;
  Engine::Ref<SaveSelectSlotPanel> m_saveSelectSlotPanel;
  std::vector<Engine::Ref<Engine::SceneObject>> m_hideWhenNoHostObjects;
  Engine::Child<Engine::Text> m_spectatorMessage;
  Engine::Ref<Engine::SceneObject> swipeArea, pointer;  // `pointer` shows the tool's size under the finger
  Engine::Ref<ZoomController> m_zoomController;

  std::unique_ptr<DrawingSession> session;
  Engine::Color color, m_defalutSelectedColor;
  bool edited = false, exitAfterSave = false, changePaletteColorMode = false, isWaiting = false;
};

// The part of the screen in which fingers draw on the page.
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
  int finger = NoFinger;  // the finger that draws; others are ignored meanwhile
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

// Zooms the camera that looks at the page.
class ZoomController : public Engine::Component {
 public:
  FIELDS(Engine::Component, slider)

  // `delta` is how far two fingers have moved apart, in pixels.
  void ChangeZoom(float delta);
  void ResetZoom();
  // How much larger the page is shown than without zoom.
  float Magnification() const;
  void OnStart() override;

 private:
  void Show(float fieldOfView);

  Engine::Ref<Engine::Slider> slider;
  float defulatFOV = 30;
};

}  // namespace Game
