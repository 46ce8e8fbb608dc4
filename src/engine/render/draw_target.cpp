/*
 * Creates frame buffers of a fixed size, whose storage is either renderbuffers or a texture that
 * can be sampled later. The constructor attaches the storage and throws if the result is
 * incomplete. `Use` then directs drawing to it, and `MoveTo` copies the colours out and gives up
 * the content, so the next use has to draw afresh.
 */
#include "engine/render/draw_target.h"

#include <GLES3/gl3.h>

#include <stdexcept>

namespace Engine {

namespace {

// Attaches to whichever frame buffer is bound, so the constructor binds its own first.
unsigned AttachBuffer(GLenum place, GLenum format, int width, int height, int samples) {
  unsigned buffer;
  glGenRenderbuffers(1, &buffer);
  glBindRenderbuffer(GL_RENDERBUFFER, buffer);
  glRenderbufferStorageMultisample(GL_RENDERBUFFER, samples, format, width, height);
  glFramebufferRenderbuffer(GL_FRAMEBUFFER, place, GL_RENDERBUFFER, buffer);
  return buffer;
}

unsigned AttachTexture(GLenum place, GLenum format, int width, int height) {
  unsigned texture;
  glGenTextures(1, &texture);
  glActiveTexture(GL_TEXTURE0);
  glBindTexture(GL_TEXTURE_2D, texture);
  glTexStorage2D(GL_TEXTURE_2D, 1, format, width, height);
  glTexParameteri(GL_TEXTURE_2D, GL_TEXTURE_MIN_FILTER, GL_LINEAR);
  glTexParameteri(GL_TEXTURE_2D, GL_TEXTURE_MAG_FILTER, GL_LINEAR);
  glTexParameteri(GL_TEXTURE_2D, GL_TEXTURE_WRAP_S, GL_CLAMP_TO_EDGE);
  glTexParameteri(GL_TEXTURE_2D, GL_TEXTURE_WRAP_T, GL_CLAMP_TO_EDGE);
  glFramebufferTexture2D(GL_FRAMEBUFFER, place, GL_TEXTURE_2D, texture, 0);
  return texture;
}

}  // namespace

DrawTarget::DrawTarget(Kind kind, int width, int height, int samples) : width(width), height(height), samples(samples) {
  glGenFramebuffers(1, &frame);
  glBindFramebuffer(GL_FRAMEBUFFER, frame);
  if (kind == Kind::Shadow) {
    texture = AttachTexture(GL_DEPTH_ATTACHMENT, GL_DEPTH_COMPONENT16, width, height);
    // Applies to the texture that `AttachTexture` left bound. With it, a shadow sampler gets the
    // result of a depth comparison instead of the stored depth.
    glTexParameteri(GL_TEXTURE_2D, GL_TEXTURE_COMPARE_MODE, GL_COMPARE_REF_TO_TEXTURE);
  } else if (kind == Kind::Picture) {
    texture = AttachTexture(GL_COLOR_ATTACHMENT0, GL_RGBA8, width, height);
  } else {
    color = AttachBuffer(GL_COLOR_ATTACHMENT0, GL_RGBA8, width, height, samples);
    depth = AttachBuffer(GL_DEPTH_ATTACHMENT, GL_DEPTH_COMPONENT24, width, height, samples);
  }
  if (glCheckFramebufferStatus(GL_FRAMEBUFFER) != GL_FRAMEBUFFER_COMPLETE)
    throw std::runtime_error("can't draw at this size");
}

DrawTarget::~DrawTarget() {
  // Deleting the name 0 does nothing, so the parts that a kind lacks need no check.
  glDeleteFramebuffers(1, &frame);
  glDeleteTextures(1, &texture);
  glDeleteRenderbuffers(1, &color);
  glDeleteRenderbuffers(1, &depth);
}

void DrawTarget::Use() const {
  glBindFramebuffer(GL_FRAMEBUFFER, frame);
  glViewport(0, 0, width, height);
}

void DrawTarget::MoveTo(unsigned otherFrame) const {
  constexpr GLenum colors = GL_COLOR_ATTACHMENT0, depths = GL_DEPTH_ATTACHMENT;
  glBindFramebuffer(GL_READ_FRAMEBUFFER, frame);
  // Only colours are copied, so the depth can go before the blit, but the colours only after it.
  glInvalidateFramebuffer(GL_READ_FRAMEBUFFER, 1, &depths);
  glBindFramebuffer(GL_DRAW_FRAMEBUFFER, otherFrame);
  // If there are several samples per pixel, this also resolves them to one.
  glBlitFramebuffer(0, 0, width, height, 0, 0, width, height, GL_COLOR_BUFFER_BIT, GL_NEAREST);
  glInvalidateFramebuffer(GL_READ_FRAMEBUFFER, 1, &colors);
}

}  // namespace Engine
