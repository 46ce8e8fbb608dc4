/*
 * Empties the lists and canvas, while sun, fog and other settings stay.
 */
#include "engine/render/frame.h"

namespace Engine {

void Frame::Clear() {
  cameras.clear();
  lamps.clear();
  meshes.clear();
  surfaces.clear();
  canvas.Clear();
}

}  // namespace Engine
