/*
 * Renders a camera into a texture that an image on the canvas displays. Run creates the texture
 * when the screen is shown and replaces it if its size no longer matches the rendering resolution;
 * hiding or destroying the screen releases it. The texture, the camera's view and the image all
 * take their size from that resolution, so they have to change together.
 */
#include "game/screens/panel_render_target_camera.h"

#include "core/game_setting.h"
#include "core/transform_ex.h"
#include "core/ui_events.h"
#include "engine/camera.h"
#include "engine/rect_transform.h"
#include "engine/render/texture.h"
#include "engine/scene_object.h"

namespace Game {

static Engine::Vector2 RenderingSize() {
  auto resolution = Tavi::GameSetting::Instance().RenderingResolution();
  return {float(resolution.x), float(resolution.y)};
}

void PanelRenderTargetCamera::OnStart() {
  m_canvasScaler = Object().GetInParents<Engine::CanvasScaler>();
  // StartWith runs OnResolution once right away, so the camera has its size before any change is
  // reported.
  Tavi::GameSetting::Instance().ChangedResolution().StartWith({}).Subscribe([this] { OnResolution(); }).AddTo(this);
  Tavi::OnUITopAsObservable(Object(), true).Subscribe([this](bool isShown) { Run(isShown); }).AddTo(this);
  Tavi::OnUIHideAsObservable(&Object()).Subscribe([this] { ReleaseRenderTexture(); }).AddTo(this);
}

void PanelRenderTargetCamera::OnDestroy() {
  Run(false);
  ReleaseRenderTexture();
}

void PanelRenderTargetCamera::Run(bool isShown) {
  if (isShown && (!m_renderTexture || m_renderTexture->Size() != RenderingSize())) {
    ReleaseRenderTexture();
    CreateRenderTexture();
    UpdateSize();
  }
  // Switching the camera off keeps the texture, so it can be used again if the size still fits.
  if (m_renderTargetCamera) m_renderTargetCamera->Object().SetActive(isShown);
}

void PanelRenderTargetCamera::OnResolution() {
  if (!m_renderTargetCamera) return;
  auto& camera = m_renderTargetCamera->Object();
  if (camera.Rect()) camera.Rect()->SetSize(RenderingSize());
  // The orthographic size is half the height of the view: a height of 1080 gives 540, so one world
  // unit covers one pixel.
  m_renderTargetCamera->orthographicSize = RenderingSize().y / 2;
  Tavi::TransformEx::SetIdentityLocal(camera);
  // A camera that isn't running gets its new texture from the next Run(true).
  if (m_renderTexture && camera.IsActive()) Run(true);
}

void PanelRenderTargetCamera::CreateRenderTexture() {
  auto size = RenderingSize();
  m_renderTexture = std::make_shared<Engine::Texture>(int(size.x), int(size.y));
  if (m_renderTargetImage) m_renderTargetImage->SetTexture(m_renderTexture);
  if (m_renderTargetCamera) m_renderTargetCamera->target = m_renderTexture;
}

void PanelRenderTargetCamera::ReleaseRenderTexture() {
  if (m_renderTargetImage) m_renderTargetImage->SetTexture(nullptr);
  if (m_renderTargetCamera) m_renderTargetCamera->target = nullptr;
  m_renderTexture = nullptr;
}

void PanelRenderTargetCamera::UpdateSize() {
  if (!m_canvasScaler || !m_renderTargetImage) return;
  // Converts pixels to canvas units: 1920x1080 at a scale of 1.5 becomes 1280x720, which the
  // canvas scales back to the full size.
  m_renderTargetImage->Object().Rect()->SetSize(RenderingSize() / m_canvasScaler->ScaleFor(RenderingSize()));
}

}  // namespace Game
