/*
 * Registers the component classes of drawing with the engine, and the drawing action with its
 * enter and exit values under its action type.
 */
#include "game/register.h"

#include "game/character/character_action.h"
#include "game/drawing/character_action_picture_drawing.h"
#include "game/drawing/drawing_canvas.h"
#include "game/drawing/screens/color_popup.h"
#include "game/drawing/screens/drawing_menus.h"
#include "game/drawing/screens/ui_drawing.h"

namespace Game {

void RegisterDrawing() {
  // The ring and the square are listed, but not their base `MarkerArea`: its `PlaceFor` is pure
  // virtual, so no object of it can exist.
  Engine::ComponentClasses::Register<CharacterActionObjectCanvas, CircleSelector, ColorPopupPanel, DrawingCanvas3D,
                                     DrawingCanvasObject, DrawingInputArea, PaletteItem, PictureSlot, PlaneSelector,
                                     SaveSelectSlotPanel, UIDrawing, UIDrawingMenu, UILifeStyle, UISubGallery,
                                     ZoomController>();
  CharacterAction::Register<CharacterActionPictureDrawing>(CharacterAction::Type::PictureDrawing,
                                                           {.Enter = 0.5f, .Exit = 1});
}

}  // namespace Game
