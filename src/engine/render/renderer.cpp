/*
 * Draws a frame into an off-screen picture that can then be shown, read back or saved.
 * Renderer::Draw first renews the textures that surfaces and cameras fill, then draws the
 * remaining cameras into the scene target, moves that to the picture, and adds bloom and the
 * canvas there. Present, ReadBack and SavePicture use only the picture, so they need a Draw before
 * them and can run many times after it. The passes share one GpuStore and the OpenGL state, so
 * each step sets the target it needs.
 */
#include "engine/render/renderer.h"

#include <GLES3/gl3.h>

#include <fstream>

#include "engine/render/bloom.h"
#include "engine/render/canvas_pass.h"
#include "engine/render/draw_target.h"
#include "engine/render/font.h"
#include "engine/render/frame.h"
#include "engine/render/gpu_store.h"
#include "engine/render/mesh_pass.h"
#include "engine/render/texture.h"
#include "engine/render/window.h"

namespace Engine {

struct Renderer::Parts {
  // Comes before the passes, since members are destroyed in reverse order and MeshPass keeps a
  // reference to it.
  GpuStore store;
  MeshPass meshes{store};
  CanvasPass canvas{store};
  Bloom bloom;
  std::unique_ptr<DrawTarget> scene, picture;
  std::unique_ptr<DrawTarget> small;  // for cameras that draw into textures
  unsigned textureFrame = 0;

  Parts() { glGenFramebuffers(1, &textureFrame); }
  ~Parts() { glDeleteFramebuffers(1, &textureFrame); }

  // Replaces the target if it has another size or number of samples.
  void Fit(std::unique_ptr<DrawTarget>& target, DrawTarget::Kind kind, int width, int height, int wanted) {
    if (target && target->Width() == width && target->Height() == height && target->Samples() == wanted) return;
    // The old target goes first, so that the two never exist side by side.
    target.reset();
    target = std::make_unique<DrawTarget>(kind, width, height, wanted);
  }

  void DrawCamera(const Frame& frame, const CameraView& camera, const DrawTarget& target, bool hasShadows);
  void DrawIntoTexture(const Frame& frame, const CameraView& camera);
  void Paint(const PaintedSurface& surface);
  void UseTexture(const GpuTexture& gpu);
  static void Finish(GpuTexture& gpu);
  void DrawScene(const Frame& frame);
};

namespace {

// 0 turns multisampling off. If asked for 1, some graphics cards take more.
int SamplesOf(const Frame& frame) { return frame.samples > 1 ? frame.samples : 0; }

}  // namespace

void Renderer::Parts::DrawCamera(const Frame& frame, const CameraView& camera, const DrawTarget& target,
                                 bool hasShadows) {
  target.Use();
  Vector2 size{float(target.Width()), float(target.Height())};
  Vector2 min = camera.viewport.min * size, max = camera.viewport.Max() * size;
  // Rounds the edges and takes the width from them, so that neighbouring viewports meet without a
  // gap: thirds of 1000 pixels have edges at 333 and 667, and widths of 333, 334 and 333.
  int x = RoundToInt(min.x), y = RoundToInt(min.y), width = RoundToInt(max.x) - x, height = RoundToInt(max.y) - y;
  glViewport(x, y, width, height);
  // glClear ignores the viewport but obeys the scissor. Without it, each camera would wipe out the
  // images of those before it.
  glEnable(GL_SCISSOR_TEST);
  glScissor(x, y, width, height);
  // Depth is only cleared while writing to it is on.
  glDepthMask(GL_TRUE);
  const Color& color = camera.skyColor;
  // Multiplied by alpha, as Finish declares for textures: red 1 at alpha 0.5 is stored as 0.5.
  glClearColor(color.r * color.a, color.g * color.a, color.b * color.a, color.a);
  glClear(GL_COLOR_BUFFER_BIT | GL_DEPTH_BUFFER_BIT);
  meshes.Draw(frame, camera, height, hasShadows);
  // Later clears and blits would be cut to this camera's rectangle, too.
  glDisable(GL_SCISSOR_TEST);
}

void Renderer::Parts::DrawIntoTexture(const Frame& frame, const CameraView& camera) {
  const Texture& texture = *camera.target;
  if (texture.IsDestroyed() || texture.Format() != PixelFormat::RGBA) return;
  int width = texture.Width(), height = texture.Height();
  // All cameras with textures share this target, so it is rebuilt whenever the size changes from
  // one to the next.
  Fit(small, DrawTarget::Kind::Scene, width, height, SamplesOf(frame));
  // Without shadows, since this frame's shadow map is drawn later, in DrawScene.
  DrawCamera(frame, camera, *small, false);
  GpuTexture& gpu = store.Get(texture);
  // Has to come before MoveTo, as textureFrame leads to whichever texture was attached last.
  UseTexture(gpu);
  small->MoveTo(textureFrame);
  Finish(gpu);
}

void Renderer::Parts::Paint(const PaintedSurface& surface) {
  if (surface.texture->IsDestroyed()) return;
  GpuTexture& gpu = store.Get(*surface.texture);
  // A surface is painted again only when its version changes.
  if (gpu.painted == surface.version) return;
  gpu.painted = surface.version;
  int width = surface.texture->Width(), height = surface.texture->Height();
  UseTexture(gpu);
  glViewport(0, 0, width, height);
  glClearColor(0, 0, 0, 0);
  glClear(GL_COLOR_BUFFER_BIT);
  canvas.Draw(*surface.canvas, width, height);
  Finish(gpu);
}

void Renderer::Parts::UseTexture(const GpuTexture& gpu) {
  glBindFramebuffer(GL_FRAMEBUFFER, textureFrame);
  glFramebufferTexture2D(GL_FRAMEBUFFER, GL_COLOR_ATTACHMENT0, GL_TEXTURE_2D, gpu.name, 0);
}

void Renderer::Parts::Finish(GpuTexture& gpu) {
  // Tells whoever samples the texture that its colours already contain alpha. CanvasFragment
  // divides it out again if uIsPremultiplied is set.
  gpu.isPremultiplied = true;
  // Drawing has changed only the largest level, so the smaller ones would still show the old
  // image.
  if (!gpu.hasMipmaps) return;
  glActiveTexture(GL_TEXTURE0);
  glBindTexture(GL_TEXTURE_2D, gpu.name);
  glGenerateMipmap(GL_TEXTURE_2D);
}

void Renderer::Parts::DrawScene(const Frame& frame) {
  bool isFirst = true;
  for (const CameraView& camera : frame.cameras) {
    if (camera.target) continue;
    // Only the first camera without a texture gets shadows, because the map is made for its
    // surroundings. DrawCamera returns to the scene target after DrawShadows.
    bool hasShadows = isFirst && frame.sun.shadowStrength > 0;
    if (hasShadows) meshes.DrawShadows(frame, camera, scene->Height());
    DrawCamera(frame, camera, *scene, hasShadows);
    isFirst = false;
  }
}

Renderer::Renderer(Window& window) : window(window), parts(std::make_unique<Parts>()) {
  // Text that is really shown needs the real widths of its letters.
  Font::Current().SetHasFixedWidths(false);
}

// Stands here because the unique_ptr can delete Parts only where that type is complete.
Renderer::~Renderer() = default;

void Renderer::Draw(const Frame& frame, int width, int height) {
  Parts& p = *parts;
  p.store.Collect();
  p.store.counts = {};
  p.Fit(p.scene, DrawTarget::Kind::Scene, width, height, SamplesOf(frame));
  // No multisampling here, since glReadPixels can't read from a multisampled framebuffer.
  p.Fit(p.picture, DrawTarget::Kind::Picture, width, height, 0);
  UseBlending();
  // Surfaces come first, then cameras with textures, so that the scene and the canvas can show
  // this frame's contents.
  for (const PaintedSurface& surface : frame.surfaces) p.Paint(surface);
  for (const CameraView& camera : frame.cameras)
    if (camera.target) p.DrawIntoTexture(frame, camera);
  p.scene->Use();
  // Areas that no camera covers stay black.
  glClearColor(0, 0, 0, 1);
  glClear(GL_COLOR_BUFFER_BIT);
  p.DrawScene(frame);
  p.scene->MoveTo(p.picture->Name());
  // Added before the canvas is drawn, so that letters and panels don't glow.
  if (frame.hasBloom) p.bloom.AddTo(*p.picture, frame.night);
  p.picture->Use();
  UseBlending();
  p.canvas.Draw(frame.canvas, width, height);
}

void Renderer::Present() {
  auto& picture = parts->picture;
  if (!picture) return;
  int width = int(window.Size().x), height = int(window.Size().y);
  bool isStretched = width != picture->Width() || height != picture->Height();
  glBindFramebuffer(GL_READ_FRAMEBUFFER, picture->Name());
  glBindFramebuffer(GL_DRAW_FRAMEBUFFER, window.FrameBuffer());
  glBlitFramebuffer(0, 0, picture->Width(), picture->Height(), 0, 0, width, height, GL_COLOR_BUFFER_BIT,
                    isStretched ? GL_LINEAR : GL_NEAREST);
  window.Swap();
}

// Refers to counts that the next Draw resets, so copy them to keep them.
const DrawCounts& Renderer::Counts() const { return parts->store.counts; }

std::shared_ptr<Texture> Renderer::ReadBack() {
  const auto& picture = parts->picture;
  if (!picture) return nullptr;
  auto copy = std::make_shared<Texture>(picture->Width(), picture->Height());
  picture->Use();
  glPixelStorei(GL_PACK_ALIGNMENT, 1);
  // Waits until the graphics card has finished drawing, which makes this too slow for every frame.
  glReadPixels(0, 0, copy->Width(), copy->Height(), GL_RGBA, GL_UNSIGNED_BYTE, copy->WritableBytes().data());
  return copy;
}

bool Renderer::SavePicture(const std::filesystem::path& path) {
  auto picture = ReadBack();
  if (!picture) return false;
  auto png = picture->EncodePng();
  std::ofstream file(path, std::ios::binary);
  file.write(reinterpret_cast<const char*>(png.data()), std::streamsize(png.size()));
  file.close();
  // Covers opening, writing and the flush in close, since a stream stays failed after an error.
  return file.good();
}

}  // namespace Engine
