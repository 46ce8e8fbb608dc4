#pragma once
#include <cstdint>
#include <filesystem>
#include <memory>
#include <span>
#include <string>
#include <vector>

#include "engine/maths.h"

namespace Engine {

struct GpuTexture;

// The values are bytes per pixel. Pixels of an `Alpha` texture are white, and more or less transparent.
enum class PixelFormat { Alpha = 1, RGB = 3, RGBA = 4 };
enum class TextureFilter { Point, Bilinear };

// An image in memory, with row 0 at the bottom. It is copied to the graphics card when it is first drawn, and again
// after `Upload`.
class Texture {
 public:
  static constexpr int MaxSize = 4096;

  // Starts transparent, or black if the format has no alpha.
  Texture(int width, int height, PixelFormat format = PixelFormat::RGBA,
          TextureFilter filter = TextureFilter::Bilinear);
  Texture(const Texture&) = delete;

  std::string name;
  TextureFilter filter;

  int Width() const { return width; }
  int Height() const { return height; }
  Vector2 Size() const { return {float(width), float(height)}; }
  PixelFormat Format() const { return format; }

  // Outside of the image, `GetPixel` returns the nearest pixel and `SetPixel` does nothing.
  Color GetPixel(int x, int y) const;
  void SetPixel(int x, int y, const Color& color);
  std::vector<Color> GetPixels() const;
  void SetPixels(std::span<const Color> colors);
  void Fill(const Color& color);
  // The colour at a point of the image, mixed from the nearest pixels. (0, 0) is its lower left, (1, 1) its upper
  // right.
  Color Sample(float u, float v) const;
  // Call this after changing pixels, to have them drawn.
  void Upload() { ++version; }
  unsigned Version() const { return version; }

  std::span<const std::uint8_t> Bytes() const { return bytes; }
  std::span<std::uint8_t> WritableBytes() { return bytes; }

  // Loads a PNG or JPEG image. The texture takes over its size, but keeps its own format. False for `Alpha` textures,
  // and for files that can't be read: then nothing changes.
  bool Load(std::span<const std::uint8_t> file);
  bool Load(const std::filesystem::path& path);
  std::vector<std::uint8_t> EncodePng() const;

  // Frees the pixels, even if the texture is still in use. Canvases then leave it out, and meshes that use it are
  // white.
  void Destroy();
  bool IsDestroyed() const { return bytes.empty(); }

 private:
  friend class GpuStore;

  std::size_t Offset(int x, int y) const { return (std::size_t(y) * width + x) * std::size_t(format); }

  int width, height;
  PixelFormat format;
  std::vector<std::uint8_t> bytes;
  unsigned version = 1;
  mutable std::shared_ptr<GpuTexture> gpu;
};

}  // namespace Engine
