/*
 * Looks up each layer's number by its name at every call and keeps no copy, so the result follows
 * whichever table Layers::Current() returns at that moment. A renamed layer needs the same new
 * string here.
 */
#include "core/constant.h"

#include "engine/layers.h"

namespace Tavi {

using Engine::Layers;

int Constant::Layer::Character() { return Layers::Current().Number("Character"); }
int Constant::Layer::CharacterIgnore() { return Layers::Current().Number("CharacterIgnore"); }
int Constant::Layer::CharacterGhost() { return Layers::Current().Number("CharacterGhost"); }
int Constant::Layer::Preview() { return Layers::Current().Number("Preview"); }
int Constant::Layer::CameraOnly() { return Layers::Current().Number("CameraOnly"); }
int Constant::Layer::BuildingFloor() { return Layers::Current().Number("BuildingFloor"); }
int Constant::Layer::BuildingWall() { return Layers::Current().Number("BuildingWall"); }
int Constant::Layer::Furniture() { return Layers::Current().Number("Furniture"); }

}  // namespace Tavi
