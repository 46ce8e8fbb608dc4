/*
 * Keeps an image as one array of bytes, row after row, and converts between them and colours made
 * of floats. `Read` and `Write` know the layout of each format, whose value doubles as the step
 * from pixel to pixel. Empty `bytes` mean that the texture is destroyed, which is why the
 * constructor refuses sizes below 1. `Load` announces its new pixels with `Upload`, while the
 * other ways to change them leave that to the caller.
 */
#include "engine/render/texture.h"

#include <fstream>
#include <iterator>
#include <stdexcept>

#include "engine/render/image_codec.h"

namespace Engine {

namespace {

// Without the clamp, a share above 1 would wrap round to a darker byte.
std::uint8_t ToByte(float share) { return std::uint8_t(RoundToInt(Clamp01(share) * 255)); }

void Write(std::uint8_t* pixel, PixelFormat format, const Color& color) {
  if (format == PixelFormat::Alpha) {
    *pixel = ToByte(color.a);
    return;
  }
  pixel[0] = ToByte(color.r);
  pixel[1] = ToByte(color.g);
  pixel[2] = ToByte(color.b);
  if (format == PixelFormat::RGBA) pixel[3] = ToByte(color.a);
}

Color Read(const std::uint8_t* pixel, PixelFormat format) {
  auto share = [&](int i) { return float(pixel[i]) / 255; };
  if (format == PixelFormat::Alpha) return {1, 1, 1, share(0)};
  return {share(0), share(1), share(2), format == PixelFormat::RGBA ? share(3) : 1};
}

}  // namespace

Texture::Texture(int width, int height, PixelFormat format, TextureFilter filter)
    : filter(filter), width(width), height(height), format(format) {
  if (width < 1 || height < 1 || width > MaxSize || height > MaxSize) throw std::invalid_argument("texture size");
  bytes.resize(std::size_t(width) * height * std::size_t(format));
}

Color Texture::GetPixel(int x, int y) const {
  // `Destroy` leaves `width` and `height` as they were, so even clamped coordinates would point
  // into an empty vector.
  if (IsDestroyed()) return Color::Clear();
  return Read(&bytes[Offset(std::clamp(x, 0, width - 1), std::clamp(y, 0, height - 1))], format);
}

void Texture::SetPixel(int x, int y, const Color& color) {
  if (IsDestroyed() || x < 0 || y < 0 || x >= width || y >= height) return;
  Write(&bytes[Offset(x, y)], format, color);
}

std::vector<Color> Texture::GetPixels() const {
  std::vector<Color> colors;
  colors.reserve(bytes.size() / std::size_t(format));
  for (std::size_t i = 0; i < bytes.size(); i += std::size_t(format)) colors.push_back(Read(&bytes[i], format));
  return colors;
}

void Texture::SetPixels(std::span<const Color> colors) {
  // Takes the pixels in the order in which `GetPixels` returns them, and exactly as many. A
  // destroyed texture therefore accepts only an empty span.
  if (colors.size() * std::size_t(format) != bytes.size()) throw std::invalid_argument("number of pixels");
  std::uint8_t* pixel = bytes.data();
  for (const Color& color : colors) {
    Write(pixel, format, color);
    pixel += std::size_t(format);
  }
}

void Texture::Fill(const Color& color) {
  std::uint8_t one[4];
  Write(one, format, color);
  // Repeats the first bytes of `one`, as many as a pixel has; the others are unset for smaller
  // formats and never read.
  for (std::size_t i = 0; i < bytes.size(); ++i) bytes[i] = one[i % std::size_t(format)];
}

Color Texture::Sample(float u, float v) const {
  // Pixel centres lie at halves. At a width of 4, u = 0.5 gives x = 1.5, an even mix of pixels 1
  // and 2. At u = 0, x is -0.5, which `floor` takes to -1, and `GetPixel` clamps that to pixel 0.
  float x = Clamp01(u) * float(width) - 0.5f, y = Clamp01(v) * float(height) - 0.5f;
  int left = int(std::floor(x)), low = int(std::floor(y));
  float right = x - float(left), up = y - float(low);
  return Lerp(Lerp(GetPixel(left, low), GetPixel(left + 1, low), right),
              Lerp(GetPixel(left, low + 1), GetPixel(left + 1, low + 1), right), up);
}

bool Texture::Load(std::span<const std::uint8_t> file) {
  if (format == PixelFormat::Alpha) return false;
  auto image = DecodeImage(file, int(format), MaxSize);
  if (!image) return false;
  // Size and bytes change together, and only once decoding has succeeded, since `Offset` relies on
  // their match. This also brings a destroyed texture back to life.
  width = image->width;
  height = image->height;
  bytes = std::move(image->bytes);
  Upload();
  return true;
}

bool Texture::Load(const std::filesystem::path& path) {
  std::ifstream file(path, std::ios::binary);
  std::vector<char> read{std::istreambuf_iterator<char>(file), {}};
  return Load(std::span(reinterpret_cast<const std::uint8_t*>(read.data()), read.size()));
}

std::vector<std::uint8_t> Texture::EncodePng() const {
  if (IsDestroyed()) return {};
  return Engine::EncodePng(bytes, width, height, int(format));
}

void Texture::Destroy() {
  bytes = {};
  gpu.reset();
}

}  // namespace Engine
