/*
 * Hands the engine's component classes to ComponentClasses as template arguments, so the lists are
 * fixed when the engine is compiled. A class that is listed here must be declared by one of the
 * headers above.
 */
#include "engine/register.h"

#include "engine/animation/animator.h"
#include "engine/audio/audio_source.h"
#include "engine/bodies/character_mover.h"
#include "engine/bodies/rigid_body.h"
#include "engine/camera.h"
#include "engine/canvas/button.h"
#include "engine/canvas/canvas.h"
#include "engine/canvas/drop_down.h"
#include "engine/canvas/image.h"
#include "engine/canvas/input_field.h"
#include "engine/canvas/scrollbar.h"
#include "engine/canvas/stack.h"
#include "engine/canvas/text.h"
#include "engine/component_class.h"
#include "engine/rect_transform.h"
#include "engine/render_settings.h"
#include "engine/rig/virtual_camera.h"
#include "engine/world/copies.h"
#include "engine/world/effects.h"
#include "engine/world/lamp.h"
#include "engine/world/mesh_renderer.h"
#include "engine/world/skinned_mesh.h"
#include "engine/world/sky.h"
#include "engine/world/spline_animate.h"
#include "engine/world/sprite_renderer.h"
#include "engine/world/world_text.h"

namespace Engine {

// The calls are made explicitly instead of by static objects in the classes' own files, so
// registration doesn't depend on the order in which such objects would be initialized.
void RegisterEngine() {
  ComponentClasses::Register<Animator, AudioSource, BoxCollider, Camera, CapsuleCollider, CharacterMover, Light,
                             MeshCollider, MeshRenderer, RigidBody, SphereCollider>();
  // This call holds the classes for canvas objects, from widgets and graphics to layouts.
  ComponentClasses::Register<Button, Canvas, CanvasScaler, ColumnLayout, DropDown, FitToContent, GridLayout,
                             HorizontalLayout, Image, InputField, LayoutElement, RawImage, RectMask, RectTransform,
                             Scrollbar, Slider, Text, TouchArea, VerticalLayout>();
  ComponentClasses::Register<Copies, Lamp, OrbitCamera, SkinnedMesh, Sky, SplineAnimate, SplineContainer, StillScenery,
                             SpriteRenderer, Trail, VirtualCamera, WorldText>();
  // These four go through RegisterBase, apart from the classes above.
  ComponentClasses::RegisterBase<CameraExtension, ColliderBase, Graphic, Selectable>();
}

}  // namespace Engine
