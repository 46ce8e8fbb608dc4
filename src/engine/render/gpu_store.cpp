/*
 * Keeps copies of textures and meshes in OpenGL objects that hang on the `Texture` or `Mesh`
 * itself. `Get` makes the copy, or refreshes it when the version numbers differ, and `Bind` puts a
 * texture on a unit with a matching sampler. A destroyed copy only leaves its names in the shared
 * `garbage`, and `Collect` deletes them. That same `garbage` object also tells whether a copy
 * belongs to this store.
 */
#include "engine/render/gpu_store.h"

#include <GLES3/gl3.h>

#include "engine/render/mesh.h"
#include "engine/render/texture.h"

namespace Engine {

namespace {

unsigned MakeSampler(bool repeats, bool bilinear, bool hasMipmaps) {
  unsigned sampler;
  glGenSamplers(1, &sampler);
  int near = bilinear ? GL_LINEAR : GL_NEAREST, wrap = repeats ? GL_REPEAT : GL_CLAMP_TO_EDGE;
  glSamplerParameteri(sampler, GL_TEXTURE_MAG_FILTER, near);
  glSamplerParameteri(sampler, GL_TEXTURE_MIN_FILTER, hasMipmaps ? GL_LINEAR_MIPMAP_NEAREST : near);
  glSamplerParameteri(sampler, GL_TEXTURE_WRAP_S, wrap);
  glSamplerParameteri(sampler, GL_TEXTURE_WRAP_T, wrap);
  return sampler;
}

void CopyPixels(const Texture& texture, bool withMipmaps) {
  static constexpr GLenum Formats[] = {0, GL_RED, 0, GL_RGB, GL_RGBA};
  static constexpr GLint Stored[] = {0, GL_R8, 0, GL_RGB8, GL_RGBA8};
  int channels = int(texture.Format());
  // Rows lie without gaps: 5 RGB pixels take 15 bytes, where OpenGL would expect 16 by default.
  glPixelStorei(GL_UNPACK_ALIGNMENT, 1);
  glTexImage2D(GL_TEXTURE_2D, 0, Stored[channels], texture.Width(), texture.Height(), 0, Formats[channels],
               GL_UNSIGNED_BYTE, texture.Bytes().data());
  // A single channel is opacity: it is read as white, with the stored value as alpha.
  if (channels == 1) {
    for (GLenum channel : {GL_TEXTURE_SWIZZLE_R, GL_TEXTURE_SWIZZLE_G, GL_TEXTURE_SWIZZLE_B})
      glTexParameteri(GL_TEXTURE_2D, channel, GL_ONE);
    glTexParameteri(GL_TEXTURE_2D, GL_TEXTURE_SWIZZLE_A, GL_RED);
  }
  if (withMipmaps) glGenerateMipmap(GL_TEXTURE_2D);
}

// Each triangle counts by its area as seen from the side, from where people are mostly seen. Level triangles hardly
// count, since many are hidden inside, such as the ends of a stripe around a shirt.
Color MeanColor(const Mesh& mesh) {
  Color sum = Color::Clear();
  // Not zero, so that a mesh without triangles or area doesn't divide by zero.
  float whole = 1e-12f;
  auto& vertices = mesh.Vertices();
  for (std::size_t i = 0; i < mesh.Indices().size(); i += 3) {
    const Vertex &a = vertices[mesh.Indices()[i]], &b = vertices[mesh.Indices()[i + 1]],
                 &c = vertices[mesh.Indices()[i + 2]];
    Vector3 area = Cross(b.position - a.position, c.position - a.position);
    // The cross product points along the triangle's normal, so an upright triangle counts fully,
    // and a level one of the same size only a hundredth of that.
    float seen = std::hypot(area.x, area.z) + 0.01f * std::fabs(area.y);
    sum = {sum.r + a.color.r * seen, sum.g + a.color.g * seen, sum.b + a.color.b * seen, 1};
    whole += seen;
  }
  return {sum.r / whole, sum.g / whole, sum.b / whole};
}

void CopyMesh(const Mesh& mesh, const GpuMesh& gpu) {
  glBindVertexArray(gpu.array);
  glBindBuffer(GL_ARRAY_BUFFER, gpu.vertices);
  glBufferData(GL_ARRAY_BUFFER, GLsizeiptr(mesh.Vertices().size() * sizeof(Vertex)), mesh.Vertices().data(),
               GL_STATIC_DRAW);
  glBindBuffer(GL_ELEMENT_ARRAY_BUFFER, gpu.indices);
  glBufferData(GL_ELEMENT_ARRAY_BUFFER, GLsizeiptr(mesh.Indices().size() * 4), mesh.Indices().data(), GL_STATIC_DRAW);
  // Must match the order of the floats in `Vertex`: at 4 bytes each, the attributes start at 0,
  // 12, 24 and 32.
  int counts[] = {3, 3, 2, 4};
  std::size_t offset = 0;
  for (unsigned i = 0; i < 4; ++i) {
    glEnableVertexAttribArray(i);
    glVertexAttribPointer(i, counts[i], GL_FLOAT, GL_FALSE, sizeof(Vertex), reinterpret_cast<void*>(offset));
    offset += std::size_t(counts[i]) * sizeof(float);
  }
  // These advance once for each instance. Where they are read from isn't set here.
  for (unsigned i = 0; i < GpuMesh::InstanceParts; ++i) {
    glEnableVertexAttribArray(GpuMesh::FirstInstancePart + i);
    glVertexAttribDivisor(GpuMesh::FirstInstancePart + i, 1);
  }
  glBindVertexArray(0);
}

}  // namespace

void UseBlending(bool isPremultiplied) {
  // Alpha adds up the same way in both cases: half opaque over half opaque gives 0.5 + 0.5 * 0.5 =
  // 0.75.
  glBlendFuncSeparate(isPremultiplied ? GL_ONE : GL_SRC_ALPHA, GL_ONE_MINUS_SRC_ALPHA, GL_ONE, GL_ONE_MINUS_SRC_ALPHA);
}

GpuTexture::~GpuTexture() {
  if (auto bin = garbage.lock()) bin->textures.push_back(name);
}

GpuMesh::~GpuMesh() {
  auto bin = garbage.lock();
  if (!bin) return;
  bin->arrays.push_back(array);
  bin->buffers.insert(bin->buffers.end(), {vertices, indices});
}

GpuStore::GpuStore() : white(std::make_unique<Texture>(1, 1, PixelFormat::RGBA, TextureFilter::Point)) {
  white->Fill(Color::White());
  // The bits of `i` are the three indices: 5 is 101, which repeats, isn't bilinear and has
  // mipmaps.
  for (int i = 0; i < 8; ++i) samplers[i >> 2][i >> 1 & 1][i & 1] = MakeSampler(i >> 2, i >> 1 & 1, i & 1);
}

GpuStore::~GpuStore() {
  // Goes first, so that its name is in the bin when `Collect` empties it.
  white.reset();
  Collect();
  glDeleteSamplers(8, &samplers[0][0][0]);
}

GpuTexture& GpuStore::Get(const Texture& texture) {
  if (texture.IsDestroyed()) return White();
  auto& gpu = texture.gpu;
  // The names in a copy from another store mean nothing here, so it is replaced.
  if (!gpu || gpu->garbage.lock() != garbage) {
    gpu = std::make_shared<GpuTexture>();
    gpu->garbage = garbage;
    glGenTextures(1, &gpu->name);
  }
  if (gpu->version != texture.version) {
    gpu->version = texture.version;
    gpu->isPremultiplied = false;
    gpu->hasMipmaps = texture.filter == TextureFilter::Bilinear && texture.Format() != PixelFormat::Alpha;
    glActiveTexture(GL_TEXTURE7);  // no shader reads this unit, so it is free for copying
    glBindTexture(GL_TEXTURE_2D, gpu->name);
    CopyPixels(texture, gpu->hasMipmaps);
  }
  return *gpu;
}

const GpuMesh& GpuStore::Get(const Mesh& mesh) {
  auto& gpu = mesh.gpu;
  if (!gpu || gpu->garbage.lock() != garbage) {
    gpu = std::make_shared<GpuMesh>();
    gpu->garbage = garbage;
    glGenVertexArrays(1, &gpu->array);
    glGenBuffers(1, &gpu->vertices);
    glGenBuffers(1, &gpu->indices);
  }
  if (gpu->version != mesh.version) {
    gpu->version = mesh.version;
    gpu->count = int(mesh.Indices().size());
    gpu->color = MeanColor(mesh);
    CopyMesh(mesh, *gpu);
  }
  return *gpu;
}

const GpuTexture& GpuStore::Bind(int unit, const Texture* texture, bool repeats) {
  ++counts.textures;
  // Comes before `glActiveTexture`, since copying may switch to unit 7.
  const GpuTexture& gpu = Get(texture ? *texture : *white);
  bool bilinear = texture && texture->filter == TextureFilter::Bilinear;
  glActiveTexture(GL_TEXTURE0 + unsigned(unit));
  glBindTexture(GL_TEXTURE_2D, gpu.name);
  // Mipmaps are looked up in the copy, not the texture: a destroyed texture is replaced by the
  // white pixel, which has none, and a sampler that wants them would read black.
  glBindSampler(unsigned(unit), samplers[repeats][bilinear][gpu.hasMipmaps]);
  return gpu;
}

// Needs the OpenGL context. The lists are emptied but their object stays, since the copies point
// to it.
void GpuStore::Collect() {
  glDeleteTextures(int(garbage->textures.size()), garbage->textures.data());
  glDeleteBuffers(int(garbage->buffers.size()), garbage->buffers.data());
  glDeleteVertexArrays(int(garbage->arrays.size()), garbage->arrays.data());
  *garbage = {};
}

}  // namespace Engine
