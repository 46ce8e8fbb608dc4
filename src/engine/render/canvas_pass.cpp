/*
 * Uploads a canvas's quads and draws them batch by batch in the recorded order, with one draw call
 * for each batch that has quads and pixels to show. `Draw` binds the vertex array, lets `Fill`
 * send the vertices and extend the indices if needed, and then sets the clip, textures and masks
 * of a batch before drawing it. All of this needs a current GL context.
 */
#include "engine/render/canvas_pass.h"

#include <GLES3/gl3.h>

#include <utility>

#include "engine/render/canvas_painter.h"
#include "engine/render/gpu_store.h"
#include "engine/render/shaders.h"

namespace Engine {

namespace {

// Restricts drawing to the pixels whose middle is inside. False if there are none.
bool CutTo(const Rect& clip, int width, int height) {
  // Rounds an edge so that a pixel counts from its middle on: 10.5 gives 10, and 10.6 gives 11.
  // Clips that share an edge thus share no pixels. The inner clamp keeps huge edges within what an
  // int can hold.
  auto pixel = [](float edge, int size) {
    return std::clamp(int(std::ceil(std::clamp(edge, -1e6f, 1e6f) - 0.5f)), 0, size);
  };
  int left = pixel(clip.min.x, width), low = pixel(clip.min.y, height);
  int right = pixel(clip.Max().x, width), high = pixel(clip.Max().y, height);
  if (right <= left || high <= low) return false;
  glScissor(left, low, right - left, high - low);
  return true;
}

}  // namespace

CanvasPass::CanvasPass(GpuStore& store) : store(store), program(Shaders::CanvasVertex, Shaders::CanvasFragment) {
  glGenVertexArrays(1, &array);
  glGenBuffers(1, &vertices);
  glGenBuffers(1, &indices);
  glBindVertexArray(array);
  glBindBuffer(GL_ARRAY_BUFFER, vertices);
  glBindBuffer(GL_ELEMENT_ARRAY_BUFFER, indices);
  // Whatever isn't a float is normalised, so a colour byte of 255 reaches the shader as 1.
  auto point = [](unsigned place, int count, std::size_t offset, GLenum type = GL_FLOAT) {
    glEnableVertexAttribArray(place);
    glVertexAttribPointer(place, count, type, type != GL_FLOAT, sizeof(CanvasVertex), reinterpret_cast<void*>(offset));
  };
  point(0, 2, offsetof(CanvasVertex, position));
  point(1, 2, offsetof(CanvasVertex, uv));
  // Takes `halfSize` along with `fromCenter`, just as the next attribute takes the four floats
  // from `radius` to `content`. The order of these members therefore matters.
  point(2, 4, offsetof(CanvasVertex, fromCenter));
  point(3, 4, offsetof(CanvasVertex, radius));
  point(4, 4, offsetof(CanvasVertex, color), GL_UNSIGNED_BYTE);
  glBindVertexArray(0);
}

CanvasPass::~CanvasPass() {
  glDeleteVertexArrays(1, &array);
  glDeleteBuffers(1, &vertices);
  glDeleteBuffers(1, &indices);
}

void CanvasPass::Fill(const CanvasPainter& canvas) {
  int quads = int(canvas.Vertices().size() / 4);
  glBindBuffer(GL_ARRAY_BUFFER, vertices);
  glBufferData(GL_ARRAY_BUFFER, GLsizeiptr(canvas.Vertices().size() * sizeof(CanvasVertex)), canvas.Vertices().data(),
               GL_STREAM_DRAW);
  if (quads <= indexedQuads) return;
  // Leaves room to spare, so that a slowly growing canvas seldom rebuilds the indices: 101 quads
  // make room for 202. Indices depend only on a quad's position, with 4, 5, 6, 4, 6, 7 for the
  // second one, so they stay valid for later canvases.
  indexedQuads = quads * 2;
  std::vector<std::uint32_t> corners;
  corners.reserve(std::size_t(indexedQuads) * 6);
  for (std::uint32_t i = 0; i < std::uint32_t(indexedQuads) * 4; i += 4)
    corners.insert(corners.end(), {i, i + 1, i + 2, i, i + 2, i + 3});
  // This binding belongs to the vertex array, which must be bound by now.
  glBufferData(GL_ELEMENT_ARRAY_BUFFER, GLsizeiptr(corners.size() * 4), corners.data(), GL_STATIC_DRAW);
}

void CanvasPass::SetMasks(const CanvasBatch& batch) {
  float rects[CanvasBatch::MaxMasks][4], radii[CanvasBatch::MaxMasks];
  for (int i = 0; i < batch.maskCount; ++i) {
    const CanvasMask& mask = batch.masks[std::size_t(i)];
    Vector2 center = mask.rect.Center(), half = mask.rect.size * 0.5f;
    rects[i][0] = center.x;
    rects[i][1] = center.y;
    rects[i][2] = half.x;
    rects[i][3] = half.y;
    // A rect of 100 by 40 gets a radius of at most 20.
    radii[i] = std::min({mask.radius, half.x, half.y});
  }
  program.Set("uMaskCount", batch.maskCount);
  if (!batch.maskCount) return;
  glUniform4fv(program.Place("uMasks"), batch.maskCount, rects[0]);
  glUniform1fv(program.Place("uMaskRadii"), batch.maskCount, radii);
}

void CanvasPass::Draw(const CanvasPainter& canvas, int width, int height) {
  if (canvas.Vertices().empty()) return;
  glBindVertexArray(array);
  Fill(canvas);
  program.Use();
  program.Set("uScreen", float(width), float(height));
  program.Set("uLetters", 0);
  program.Set("uPicture", 1);
  glDisable(GL_DEPTH_TEST);
  glDisable(GL_CULL_FACE);
  glEnable(GL_BLEND);
  glEnable(GL_SCISSOR_TEST);
  // Binds the white pixel first: the textures that an earlier canvas left here may include the one that is drawn into
  // now.
  const Texture *letters = nullptr, *picture = nullptr;
  store.Bind(0, letters, false);
  store.Bind(1, picture, false);
  for (const CanvasBatch& batch : canvas.Batches()) {
    if (!batch.count || !CutTo(batch.clip, width, height)) continue;
    // A texture stays bound until another one is needed.
    if (auto* next = batch.letters.texture.get(); next && std::exchange(letters, next) != next)
      store.Bind(0, letters, false);
    if (auto* next = batch.picture.texture.get(); next && std::exchange(picture, next) != next)
      program.Set("uIsPremultiplied", store.Bind(1, picture, false).isPremultiplied);
    SetMasks(batch);
    glDrawElements(GL_TRIANGLES, batch.count * 6, GL_UNSIGNED_INT,
                   reinterpret_cast<void*>(std::size_t(batch.first) * 6 * sizeof(std::uint32_t)));
    ++store.counts.calls;
    store.counts.triangles += batch.count * 2;
  }
  // Left on, the scissor test would also cut later clears and blits. The depth test and culling
  // stay off.
  glDisable(GL_SCISSOR_TEST);
  glBindVertexArray(0);
}

}  // namespace Engine
