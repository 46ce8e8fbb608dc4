/*
 * Converts between image files and pixels in memory whose rows run from the bottom up.
 * `DecodeImage` looks at the first bytes and hands the file to libjpeg or libpng. Both ways read
 * the size from the header and refuse images over the limit before memory for the pixels is
 * reserved. libjpeg's errors jump back into `ReadJpeg`, while its caller owns what has to be
 * freed. `EncodePng` goes the other way.
 */
#include "engine/render/image_codec.h"

// clang-format off
#include <cstdio>  // jpeglib.h needs it before
#include <jpeglib.h>
// clang-format on
#include <png.h>

#include <csetjmp>

namespace Engine {

namespace {

bool Fits(std::size_t width, std::size_t height, int maxSize) {
  return width > 0 && height > 0 && width <= std::size_t(maxSize) && height <= std::size_t(maxSize);
}

std::optional<ImageData> DecodePng(std::span<const std::uint8_t> file, int channels, int maxSize) {
  png_image png{};
  png.version = PNG_IMAGE_VERSION;
  if (!png_image_begin_read_from_memory(&png, file.data(), file.size())) return {};
  if (!Fits(png.width, png.height, maxSize)) {
    // Reading has begun but won't be finished, so libpng's memory has to be freed here.
    png_image_free(&png);
    return {};
  }
  png.format = channels == 4 ? PNG_FORMAT_RGBA : PNG_FORMAT_RGB;
  int stride = int(png.width) * channels;
  ImageData image{int(png.width), int(png.height), std::vector<std::uint8_t>(std::size_t(stride) * png.height)};
  png_color background{255, 255, 255};  // shows through transparent pixels if the result has no alpha
  // A negative stride writes the rows from the bottom up.
  if (!png_image_finish_read(&png, &background, image.bytes.data(), -stride, nullptr)) return {};
  return image;
}

// libjpeg only knows the base, so the error callback casts back to reach `leave`.
struct JpegErrors : jpeg_error_mgr {
  std::jmp_buf leave;
  jpeg_progress_mgr progress{};
};

// A small JPEG file can repeat its scans thousands of times, and each costs as much as the whole image. Ordinary files
// have about ten.
void RefuseTooManyScans(j_common_ptr common) {
  constexpr int most = 100;
  if (reinterpret_cast<j_decompress_ptr>(common)->input_scan_number > most) common->err->error_exit(common);
}

// Errors leave this function by `longjmp`, so nothing in it may need a destructor.
bool ReadJpeg(jpeg_decompress_struct& jpeg, JpegErrors& errors, std::span<const std::uint8_t> file, int channels,
              int maxSize, ImageData& image) {
  // Gives 0 at first, and 1 when an error jumps back here.
  if (setjmp(errors.leave)) return false;
  jpeg_create_decompress(&jpeg);
  // Creating clears the struct except for `err`, so this has to come after it.
  jpeg.progress = &errors.progress;
  jpeg_mem_src(&jpeg, file.data(), file.size());
  jpeg_read_header(&jpeg, TRUE);
  if (!Fits(jpeg.image_width, jpeg.image_height, maxSize)) return false;
  jpeg.out_color_space = channels == 4 ? JCS_EXT_RGBA : JCS_EXT_RGB;
  jpeg_start_decompress(&jpeg);
  image.width = int(jpeg.output_width);
  image.height = int(jpeg.output_height);
  std::size_t stride = std::size_t(image.width) * std::size_t(channels);
  image.bytes.resize(stride * std::size_t(image.height));
  while (jpeg.output_scanline < jpeg.output_height) {
    // The file starts with the top row, which goes last: in an image 3 high, scanline 0 lands in
    // row 2.
    JSAMPROW row = &image.bytes[(jpeg.output_height - 1 - jpeg.output_scanline) * stride];
    jpeg_read_scanlines(&jpeg, &row, 1);
  }
  jpeg_finish_decompress(&jpeg);
  return true;
}

std::optional<ImageData> DecodeJpeg(std::span<const std::uint8_t> file, int channels, int maxSize) {
  JpegErrors errors;
  // All zeros, so that destroying it finds nothing to free if creating it failed at once.
  jpeg_decompress_struct jpeg{};
  jpeg.err = jpeg_std_error(&errors);
  // The default handler would end the program.
  errors.error_exit = [](j_common_ptr common) { std::longjmp(static_cast<JpegErrors*>(common->err)->leave, 1); };
  // Warnings about damage that libjpeg can work around are neither printed nor treated as failure.
  errors.emit_message = [](j_common_ptr, int) {};
  errors.progress.progress_monitor = RefuseTooManyScans;
  ImageData image;
  bool read = ReadJpeg(jpeg, errors, file, channels, maxSize, image);
  jpeg_destroy_decompress(&jpeg);
  if (!read) return {};
  return image;
}

}  // namespace

std::optional<ImageData> DecodeImage(std::span<const std::uint8_t> file, int channels, int maxSize) {
  if (file.size() < 8) return {};
  if (file[0] == 0xFF && file[1] == 0xD8) return DecodeJpeg(file, channels, maxSize);
  return DecodePng(file, channels, maxSize);
}

std::vector<std::uint8_t> EncodePng(std::span<const std::uint8_t> pixels, int width, int height, int channels) {
  png_image png{};
  png.version = PNG_IMAGE_VERSION;
  png.width = png_uint_32(width);
  png.height = png_uint_32(height);
  png.format = channels == 4 ? PNG_FORMAT_RGBA : channels == 3 ? PNG_FORMAT_RGB : PNG_FORMAT_GRAY;
  png.flags = PNG_IMAGE_FLAG_FAST;
  // Negative, since the first row in `pixels` is the bottom one.
  int stride = -width * channels;
  png_alloc_size_t size = PNG_IMAGE_PNG_SIZE_MAX(png);
  std::vector<std::uint8_t> file(size);
  if (!png_image_write_to_memory(&png, file.data(), &size, 0, pixels.data(), stride, nullptr)) return {};
  file.resize(size);
  return file;
}

}  // namespace Engine
