/*
 * Enters the component classes of the drawing feature into the engine's registry, and binds the
 * class for picture drawing to its action type, all in a single call.
 */
#include "flow/register.h"

#include "character/character_action.h"
#include "drawing/character_action_picture_drawing.h"
#include "drawing/drawing_canvas.h"
#include "drawing/screens/color_popup.h"
#include "drawing/screens/drawing_menus.h"
#include "drawing/screens/ui_drawing.h"

namespace Game {

void RegisterDrawing() {
  // A component class added to this feature has to join this list, as nothing else here registers
  // it.
  Engine::ComponentClasses::Register<CharacterActionObjectCanvas, CircleSelector, ColorPopupPanel, DrawingCanvas3D,
                                     DrawingCanvasObject, DrawingInputArea, PaletteItem, PictureSlot, PlaneSelector,
                                     SaveSelectSlotPanel, UIDrawing, UIDrawingMenu, UILifeStyle, UISubGallery,
                                     ZoomController>();
  CharacterAction::Register<CharacterActionPictureDrawing>(CharacterAction::Type::PictureDrawing,
                                                           {.Enter = 0.5f, .Exit = 1});
}

}  // namespace Game
