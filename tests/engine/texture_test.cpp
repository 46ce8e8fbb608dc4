/*
 * Checks that a Texture keeps colours as bytes, blends between pixels, reads PNG and JPEG files
 * and stays harmless once destroyed. PNG files come from the texture's own encoder, JPEG files
 * from libjpeg through EncodeJpeg. The tests with broken files damage copies of these and expect
 * that loading fails without touching the old picture.
 */
#include "engine/render/texture.h"

#include <gtest/gtest.h>
#include <jpeglib.h>

using namespace Engine;

namespace {

const Color Red{1, 0, 0}, Green{0, 1, 0}, Blue{0, 0, 1};

// Makes a JPEG file in memory, filled with one shade of gray.
std::vector<std::uint8_t> EncodeJpeg(int width, int height, std::uint8_t gray, bool isProgressive = false) {
  jpeg_compress_struct jpeg{};
  jpeg_error_mgr errors;
  // The error handler has to be in place before the struct is created, because creating it may
  // already report errors.
  jpeg.err = jpeg_std_error(&errors);
  jpeg_create_compress(&jpeg);
  unsigned char* bytes = nullptr;
  unsigned long size = 0;
  // The library allocates the buffer and may replace it while it grows, so bytes and size only
  // count after jpeg_finish_compress.
  jpeg_mem_dest(&jpeg, &bytes, &size);
  jpeg.image_width = JDIMENSION(width);
  jpeg.image_height = JDIMENSION(height);
  jpeg.input_components = 1;
  jpeg.in_color_space = JCS_GRAYSCALE;
  // The defaults depend on the colour space, so that is set first. A progressive file is asked for
  // afterwards, or the defaults would undo it.
  jpeg_set_defaults(&jpeg);
  if (isProgressive) jpeg_simple_progression(&jpeg);
  jpeg_start_compress(&jpeg, TRUE);
  std::vector<std::uint8_t> row(std::size_t(width), gray);
  JSAMPROW rows[] = {row.data()};
  while (jpeg.next_scanline < jpeg.image_height) jpeg_write_scanlines(&jpeg, rows, 1);
  jpeg_finish_compress(&jpeg);
  std::vector<std::uint8_t> file(bytes, bytes + size);
  jpeg_destroy_compress(&jpeg);
  // Destroying the compressor leaves the buffer to the caller, who frees it once its content is
  // copied.
  free(bytes);
  return file;
}

}  // namespace

TEST(Texture, RoundsColoursToBytes) {
  Texture texture(2, 2, PixelFormat::RGB, TextureFilter::Point);
  texture.SetPixel(1, 0, {0.5f, 2, -1, 0.3f});
  // 0.5 * 255 = 127.5 is rounded up to 128, 2 and -1 are cut to the range from 0 to 1, and without
  // an alpha channel the alpha reads as 1.
  EXPECT_EQ(texture.GetPixel(1, 0), Color(128.f / 255, 1, 0, 1));
  // In a plain array two pixels wide, (2, 0) would be the same place as (0, 1), so that pixel is
  // checked for damage.
  texture.SetPixel(2, 0, Red);  // outside
  EXPECT_EQ(texture.GetPixel(0, 1), Color::Black());
  // At three bytes a pixel, byte 3 is the red of pixel (1, 0).
  EXPECT_EQ(texture.Bytes()[3], 128);  // row 0 comes first
  EXPECT_THROW(texture.SetPixels(std::vector<Color>(3)), std::invalid_argument);
  EXPECT_THROW(Texture(0, 4), std::invalid_argument);
}

TEST(Texture, SamplesBetweenPixels) {
  Texture texture(2, 1);
  texture.SetPixels(std::vector{Color(0, 0, 0), Color(1, 1, 1)});
  // The centres of the two pixels lie at 0.25 and 0.75. Halfway between them both count the same,
  // and beyond the last centre its colour goes on.
  EXPECT_EQ(texture.Sample(0.25f, 0.5f), Color(0, 0, 0));
  EXPECT_EQ(texture.Sample(0.5f, 0.5f), Color(0.5f, 0.5f, 0.5f));
  EXPECT_EQ(texture.Sample(1, 0), Color(1, 1, 1));
}

TEST(Texture, PngComesBackInTheSameObject) {
  Texture picture(3, 2, PixelFormat::RGB);
  picture.SetPixels(std::vector{Red, Green, Blue, Color::White(), Color::Black(), Red});
  auto file = picture.EncodePng();
  for (PixelFormat format : {PixelFormat::RGB, PixelFormat::RGBA}) {
    // Loading replaces the size but keeps the format the texture was made with.
    Texture texture(128, 128, format);
    ASSERT_TRUE(texture.Load(file));
    EXPECT_EQ(texture.Size(), Vector2(3, 2));
    EXPECT_EQ(texture.Format(), format);
    EXPECT_EQ(texture.GetPixels(), picture.GetPixels());
  }
}

TEST(Texture, ReadsJpeg) {
  Texture texture(1, 1);
  ASSERT_TRUE(texture.Load(EncodeJpeg(20, 10, 100)));
  EXPECT_EQ(texture.Size(), Vector2(20, 10));
  // JPEG loses a little, so the shade may be off by 2 of 255.
  EXPECT_NEAR(texture.GetPixel(19, 9).g * 255, 100, 2);
}

// Pictures come from other players' devices.
TEST(Texture, BrokenFilesChangeNothing) {
  Texture texture(2, 2);
  texture.Fill(Green);
  auto png = Texture(40, 30).EncodePng(), jpeg = EncodeJpeg(40, 30, 9), tooLarge = png;
  // A PNG starts with 8 bytes of signature, then 4 for the length and 4 for the type of its first
  // chunk, so the width begins at byte 16. This makes it over two billion pixels.
  tooLarge[16] = 0x7F;  // the width's first byte
  EXPECT_FALSE(texture.Load(std::vector<std::uint8_t>()));
  EXPECT_FALSE(texture.Load(tooLarge));
  EXPECT_FALSE(texture.Load(std::vector<std::uint8_t>(500, 0xFF)));
  EXPECT_FALSE(texture.Load(std::span(png).first(png.size() / 2)));
  EXPECT_EQ(texture.GetPixels(), std::vector<Color>(4, Green));
  // Whichever byte is damaged, loading may fail, but must not crash.
  for (const auto& file : {png, jpeg})
    for (std::size_t i = 0; i < file.size(); ++i) {
      auto broken = file;
      // Flipping some bits always gives a different byte, whatever its value was.
      broken[i] ^= 0x55;
      Texture(1, 1).Load(broken);
    }
}

// A few hundred kilobytes of repeated scans would keep a phone busy for half a minute.
TEST(Texture, AJpegMayNotRepeatItsScansForEver) {
  auto file = EncodeJpeg(40, 30, 9, true);
  const std::uint8_t beginOfScan[] = {0xFF, 0xDA};
  // The last two bytes mark the end of the picture. The copies of the last scan go in before them,
  // so the file stays well formed.
  auto end = file.end() - 2;
  std::vector lastScan(std::find_end(file.begin(), end, std::begin(beginOfScan), std::end(beginOfScan)), end);
  for (int repeated : {0, 50, 1000}) {
    auto longer = file;
    for (int i = 0; i < repeated; ++i) longer.insert(longer.end() - 2, lastScan.begin(), lastScan.end());
    // Fifty more scans still load, a thousand are refused.
    EXPECT_EQ(Texture(1, 1).Load(longer), repeated < 100) << repeated;
  }
}

TEST(Texture, IsEmptyOnceDestroyed) {
  Texture texture(4, 4);
  texture.Fill(Red);
  texture.Destroy();
  EXPECT_TRUE(texture.IsDestroyed());
  EXPECT_EQ(texture.GetPixel(1, 1), Color::Clear());
  // Writing to a destroyed texture does nothing.
  texture.SetPixel(0, 0, Red);
  EXPECT_TRUE(texture.EncodePng().empty());
}
