/*
 * Shows a picture on the board's page, translates touches into pixels, and lets other players ask
 * to watch. Initialize has to come first, since PointAt finds nothing without a picture. The board
 * object measures where the camera stands and how far it may turn, and passes the owner's index on
 * to the part that reacts to visitors.
 */
#include "game/drawing/drawing_canvas.h"

#include "engine/camera.h"
#include "engine/render/mesh.h"
#include "engine/render/texture.h"
#include "engine/world/mesh_renderer.h"
#include "game/drawing/picture_requests.h"
#include "game/drawing/screens/ui_drawing.h"
#include "game/startup/account_manager.h"
#include "ui/ui_ids.h"
#include "ui/ui_manager.h"

namespace Game {

using Engine::Vector2;
using Engine::Vector3;

Drawing& DrawingCanvas3D::Initialize(int randomSeed) {
  picture.emplace(randomSeed);
  if (sketch) sketch->SetActive(false);
  if (auto* renderer = Object().Get<Engine::MeshRenderer>())
    renderer->WritableMaterial().SetMainTexture(picture->Page().Texture());
  return *picture;
}

std::optional<Vector2> DrawingCanvas3D::PointAt(Vector2 screenPosition) const {
  auto* camera = Engine::Camera::Main();
  auto* renderer = Object().Get<Engine::MeshRenderer>();
  if (!camera || !renderer || !picture) return std::nullopt;
  auto ray = camera->ScreenPointToRay(screenPosition);
  // Two points of the ray are converted and subtracted, which gives its direction in the page's
  // own space.
  Vector3 from = Object().ToLocal(ray.origin), way = Object().ToLocal(ray.At(1)) - from;
  // In its own space, the page lies flat and is seen from above.
  if (way.y >= -1e-5f) return std::nullopt;
  // Follows the ray down to height 0. From height 2 with way.y at -0.5 the factor is -4, so the
  // hit lies four steps along the way. The bounds give the size of the page.
  Vector3 hit = from - way * (from.y / way.y), size = renderer->GetMesh()->GetBounds().Size();
  // The page's origin is its middle, so 0 becomes 0.5 and the edges become 0 and 1.
  Vector2 share{hit.x / size.x + 0.5f, hit.z / size.z + 0.5f};
  // A share of exactly 1 is left out, as it would give a pixel just past the last one.
  if (share.x < 0 || share.y < 0 || share.x >= 1 || share.y >= 1) return std::nullopt;
  auto pixels = picture->Page().Size();
  return share * Vector2(float(pixels.x), float(pixels.y));
}

Vector3 DrawingCanvas3D::lookPosition() const { return m_lookTransform->Position(); }
Vector3 DrawingCanvas3D::leftTopCornerPosition() const { return m_lookLeftTopCorner->Position(); }

// ---------- the board ----------

Vector3 DrawingCanvasObject::relativeSeePosition() const {
  Vector3 sum;
  // Adds up the offsets from the camera's place up to the board, leaving the board's own position
  // out.
  for (auto* at = SeeTransform.Get(); at && at != &Object(); at = at->Parent()) sum += at->LocalPosition();
  return sum;
}

float DrawingCanvasObject::GetCameraHorizontalHandlingLimitAngle() const {
  auto flat = [&](const Vector3& point) {
    Vector3 way = point - SeeTransform->Position();
    return Vector3(way.x, 0, way.z);
  };
  // Only the horizontal part counts: the angle between the middle that the camera looks at and the
  // page's corner.
  return Engine::Angle(flat(DrawingCanvas->lookPosition()), flat(DrawingCanvas->leftTopCornerPosition()));
}

void DrawingCanvasObject::SetOwnerUserIndex(int userIndex) {
  m_characterActionObjectCanvas->ownerUserIndex = userIndex;
}

void DrawingCanvasObject::HideIcon() { m_characterActionObjectCanvas->HideIcon(); }

// ---------- watching ----------

void CharacterActionObjectCanvas::DoWhenPlayerEnterTrigger() {
  // The owner gets no offer to watch their own board.
  if (ownerUserIndex != AccountManager::Instance().UserIdx) InteractableObjectBase::DoWhenPlayerEnterTrigger();
}

void CharacterActionObjectCanvas::DoInteraction() {
  PacketHandlerWorld::PictureDrawingLookStartClient(ownerUserIndex)
      .Subscribe([this](const std::optional<PacketHandlerWorld::DrawingLook>& look) {
        auto* screen = Tavi::UIManager::Instance().FindUI<UIDrawing>(Tavi::UIUserType::Drawing);
        if (look && screen) screen->Watch(ownerUserIndex, look->randomSeed, look->loadIndex);
      })
      .AddTo(this);
}

}  // namespace Game
