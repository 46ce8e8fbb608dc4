/*
 * Extracts the bright parts of a picture into a small copy, blurs it back and forth between two
 * targets, and adds the result to the picture.
 */
#include "engine/render/bloom.h"

#include <GLES3/gl3.h>

#include <algorithm>

#include "engine/maths.h"
#include "engine/render/draw_target.h"
#include "engine/render/shaders.h"

namespace Engine {

Bloom::Bloom() : blur(Shaders::CoverVertex, Shaders::BlurFragment), copy(Shaders::CoverVertex, Shaders::CopyFragment) {
  // Drawing needs a bound vertex array, even though it has no attributes here.
  glGenVertexArrays(1, &noVertices);
}

Bloom::~Bloom() { glDeleteVertexArrays(1, &noVertices); }

void Bloom::AddTo(const DrawTarget& picture, float night) {
  // The blurred copy mostly has the same height, so that the glow reaches equally far at any resolution.
  constexpr int Height = 96;
  // A picture of 1920 x 1080 gives 170 x 96. The width is at least 1, however narrow the picture
  // is.
  int height = std::min(Height, picture.Height()), width = std::max(1, picture.Width() * height / picture.Height());
  if (!small || small->Width() != width || small->Height() != height)
    for (auto* target : {&small, &other})
      *target = std::make_unique<DrawTarget>(DrawTarget::Kind::Picture, width, height);
  // These stay off afterwards, while blending ends up switched on.
  glDisable(GL_DEPTH_TEST);
  glDisable(GL_CULL_FACE);
  glDisable(GL_BLEND);
  glActiveTexture(GL_TEXTURE0);
  // Without a sampler object, the texture's own filter settings apply.
  glBindSampler(0, 0);
  glBindVertexArray(noVertices);
  float x = 1 / float(width), y = 1 / float(height);
  // Only the first pass has a threshold. The later ones blur what is left, alternating between the
  // axes, and the second round takes double steps to reach further.
  Blur(picture, *small, x, 0, Lerp(0.86f, 0.68f, night));
  Blur(*small, *other, 0, y, 0);
  Blur(*other, *small, 2 * x, 0, 0);
  Blur(*small, *other, 0, 2 * y, 0);

  picture.Use();
  copy.Use();
  copy.Set("uTexture", 0);
  copy.Set("uStrength", Lerp(0.3f, 1, night));
  glBindTexture(GL_TEXTURE_2D, other->Texture());
  glEnable(GL_BLEND);
  // Adds most where the frame is dark, so that bright places don't burn out.
  glBlendFunc(GL_ONE_MINUS_DST_COLOR, GL_ONE);
  glDrawArrays(GL_TRIANGLES, 0, 3);
}

void Bloom::Blur(const DrawTarget& from, const DrawTarget& to, float x, float y, float threshold) {
  to.Use();
  blur.Use();
  blur.Set("uTexture", 0);
  blur.Set("uStep", x, y);
  blur.Set("uThreshold", threshold);
  glBindTexture(GL_TEXTURE_2D, from.Texture());
  glDrawArrays(GL_TRIANGLES, 0, 3);
}

}  // namespace Engine
