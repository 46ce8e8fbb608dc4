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

// Bytes for each pixel. Alpha reads as white, more or less transparent.
enum class PixelFormat { Alpha = 1, RGB = 3, RGBA = 4 };
enum class TextureFilter { Point, Bilinear };

// A picture in memory, row 0 at the bottom. What is drawn of it is copied at the first drawing and after Upload.
class Texture {
 public:
  static constexpr int MaxSize = 4096;

  // Starts transparent, or black.
  Texture(int width, int height, PixelFormat format = PixelFormat::RGBA,
          TextureFilter filter = TextureFilter::Bilinear);
  Texture(const Texture&) = delete;

  std::string name;
  TextureFilter filter;

  int Width() const { return width; }
  int Height() const { return height; }
  Vector2 Size() const { return {float(width), float(height)}; }
  PixelFormat Format() const { return format; }

  // Outside, the nearest pixel is read, and nothing is written.
  Color GetPixel(int x, int y) const;
  void SetPixel(int x, int y, const Color& color);
  std::vector<Color> GetPixels() const;
  void SetPixels(std::span<const Color> colors);
  void Fill(const Color& color);
  // Between pixel centres, in memory; (0, 0) to (1, 1) is the whole picture.
  Color Sample(float u, float v) const;
  // Shows what was written.
  void Upload() { ++version; }
  unsigned Version() const { return version; }

  std::span<const std::uint8_t> Bytes() const { return bytes; }
  std::span<std::uint8_t> WritableBytes() { return bytes; }

  // Takes the size of a PNG or JPEG picture, and keeps its own format. What can't be read changes nothing.
  bool Load(std::span<const std::uint8_t> file);
  bool Load(const std::filesystem::path& path);
  std::vector<std::uint8_t> EncodePng() const;

  // From now on it holds and shows nothing, whoever still refers to it.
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
