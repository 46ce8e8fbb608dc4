#pragma once
#include "engine/canvas/canvas.h"
#include "engine/canvas/image.h"

namespace Engine {
class Camera;
}

namespace Game {

// Shows what a camera of its own sees, filling the screen. It goes on under a popup: one may come before there is
// anything to see.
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
