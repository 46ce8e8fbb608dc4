#pragma once
#include "engine/canvas/canvas.h"
#include "engine/canvas/image.h"

namespace Engine {
class Camera;
}

namespace Game {

// Fills the screen with what a camera of its own sees. A popup doesn't stop the camera, since it may open before the
// first frame is rendered.
class PanelRenderTargetCamera : public Engine::Component {
 public:
  FIELDS(Engine::Component, m_renderTargetImage, m_renderTargetCamera)

  void UpdateSize();
  void CreateRenderTexture();
  void ReleaseRenderTexture();

  void OnStart() override;
  void OnDestroy() override;

 private:
  void Run(bool isShown);
  void OnResolution();

  Engine::Ref<Engine::RawImage> m_renderTargetImage;
  Engine::Ref<Engine::Camera> m_renderTargetCamera;
  Engine::Ref<Engine::CanvasScaler> m_canvasScaler;
  std::shared_ptr<Engine::Texture> m_renderTexture;
};

}  // namespace Game
