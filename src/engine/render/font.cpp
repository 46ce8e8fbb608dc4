#include "engine/render/font.h"

#include <ft2build.h>
#include FT_FREETYPE_H
#include FT_OUTLINE_H

#include <map>
#include <unordered_map>
#include <vector>

#include "engine/application.h"
#include "engine/class_wide.h"
#include "engine/log.h"
#include "engine/render/texture.h"

namespace Engine {

namespace {

constexpr int PageSize = 1024;
constexpr std::size_t MaxPages = 8;

bool IsWide(char32_t letter) { return letter >= 0x1100; }

// Control characters, and the marks by which phones join emoji and choose their look.
bool IsInvisible(char32_t letter) {
  return letter < ' ' || (letter >= 0x200B && letter <= 0x200F) || (letter >= 0xFE00 && letter <= 0xFE0F);
}

// The red heart of phones is an emoji, which no typeface here contains. They all have the one of playing cards.
char32_t Drawn(char32_t letter) { return letter == U'❤' ? U'♥' : letter; }

}  // namespace

struct Font::Faces {
  FT_Library library = nullptr;
  FT_Face regular = nullptr, bold = nullptr;
  FT_Face plainRegular = nullptr, plainBold = nullptr;
  struct Source {
    FT_Face face = nullptr;
    float advance = 0;  // at size 1
  };
  std::unordered_map<char32_t, Source> sources[2];

  Faces() {
    FT_Init_FreeType(&library);
    regular = Open("NanumSquareRoundR.ttf");
    bold = Open("NanumSquareRoundB.ttf");
    plainRegular = Open("NanumGothic.ttf");
    plainBold = Open("NanumGothicBold.ttf");
  }
  ~Faces() { FT_Done_FreeType(library); }

  FT_Face Open(std::string_view file) {
    FT_Face face = nullptr;
    std::filesystem::path path = Find(file);
    if (path.empty() || FT_New_Face(library, path.c_str(), 0, &face))
      Log::Warning("No typeface " + std::string(file) + ": some letters may stay invisible");
    return face;
  }

  // The round typeface has no Hanja, few accents, and only blanks for rare Korean syllables. A plain one fills the
  // gaps.
  const Source& Get(char32_t letter, bool isBold) {
    auto [found, isNew] = sources[isBold].try_emplace(letter);
    auto& source = found->second;
    if (!isNew) return source;
    FT_Face round = isBold ? bold : regular, plain = isBold ? plainBold : plainRegular;
    source.face = !Draws(round, letter) && Draws(plain, letter) ? plain : round;
    if (!FT_Load_Char(source.face, letter, FT_LOAD_NO_SCALE))
      source.advance = float(source.face->glyph->metrics.horiAdvance) / float(source.face->units_per_EM);
    return source;
  }
  static bool Draws(FT_Face face, char32_t letter) {
    return FT_Get_Char_Index(face, letter) && !FT_Load_Char(face, letter, FT_LOAD_NO_SCALE) &&
           face->glyph->outline.n_points;
  }

  // Null for blanks, and for letters that can't be rendered.
  const FT_GlyphSlotRec* Render(char32_t letter, int pixels, bool isBold, bool isOutline) {
    if (IsInvisible(letter)) return nullptr;
    FT_Face face = Get(letter, isBold).face;
    if (!face || FT_Set_Pixel_Sizes(face, 0, FT_UInt(pixels)) || FT_Load_Char(face, letter, FT_LOAD_NO_HINTING))
      return nullptr;
    // Makes it bolder, since the bold face is hardly heavier than the regular one.
    if (face == bold) FT_Outline_Embolden(&face->glyph->outline, pixels * 64 / 28);
    if (isOutline) {
      FT_Pos width = std::max(pixels * 64 / 11, 64);  // on each side
      FT_Outline_Embolden(&face->glyph->outline, 2 * width);
      FT_Outline_Translate(&face->glyph->outline, -width, -width);
    }
    if (FT_Render_Glyph(face->glyph, FT_RENDER_MODE_NORMAL) || !face->glyph->bitmap.width) return nullptr;
    return face->glyph;
  }
};

// Textures with rendered letters, packed in rows.
struct Font::Atlas {
  std::vector<std::shared_ptr<Texture>> pages;
  std::map<std::tuple<char32_t, int, bool, bool>, Glyph> glyphs;
  int x = 0, y = 0, rowHeight = 0;

  Atlas() { AddPage(); }

  void AddPage() {
    // Pages that are still shown stay alive, since the frame's canvas refers to them.
    if (pages.size() == MaxPages) {
      pages.clear();
      glyphs.clear();
    }
    pages.push_back(std::make_shared<Texture>(PageSize, PageSize, PixelFormat::Alpha));
    x = y = rowHeight = 0;
  }

  // Finds room for a letter of this size, on a new page if necessary.
  void Reserve(int width, int height) {
    if (x + width + 1 > PageSize) {
      x = 0;
      y += rowHeight;
      rowHeight = 0;
    }
    if (y + height + 1 > PageSize) AddPage();
    rowHeight = std::max(rowHeight, height + 1);
  }

  Glyph Add(const FT_GlyphSlotRec& slot) {
    int width = int(slot.bitmap.width), height = int(slot.bitmap.rows);
    if (width >= PageSize || height >= PageSize) return {};
    Reserve(width, height);
    Texture& page = *pages.back();
    for (int row = 0; row < height; ++row)
      std::copy_n(slot.bitmap.buffer + row * slot.bitmap.pitch, width,
                  &page.WritableBytes()[std::size_t(y + height - 1 - row) * PageSize + std::size_t(x)]);
    page.Upload();
    Glyph glyph{pages.back(),
                {Vector2(float(x), float(y)) / PageSize, Vector2(float(width), float(height)) / PageSize},
                {float(slot.bitmap_left), float(slot.bitmap_top - height)},
                {float(width), float(height)}};
    x += width + 1;
    return glyph;
  }
};

Font& Font::Current() { return ClassWide<Font>(); }

Font::Font() : faces(std::make_unique<Faces>()), atlas(std::make_unique<Atlas>()) {}
Font::~Font() = default;

float Font::Advance(char32_t letter, float size, bool bold) const {
  if (IsInvisible(letter)) return 0;
  const auto* source = fixedWidths ? nullptr : &faces->Get(Drawn(letter), bold);
  return size * (source && source->face ? source->advance : IsWide(letter) ? 1 : 0.5f);
}

const Glyph& Font::GetGlyph(char32_t letter, int pixels, bool bold, bool isOutline) {
  auto key = std::tuple(letter, pixels, bold, isOutline);
  if (auto found = atlas->glyphs.find(key); found != atlas->glyphs.end()) return found->second;
  Glyph glyph;
  if (const FT_GlyphSlotRec* drawn = faces->Render(Drawn(letter), pixels, bold, isOutline)) glyph = atlas->Add(*drawn);
  if (letter == U'…') glyph.offset.y = 0;  // in this typeface, the dots are in the middle of the line
  return atlas->glyphs[key] = glyph;
}

std::filesystem::path Font::Find(std::string_view file) {
  auto ownFonts = (Application::Current().ContentFolder() / "Font").string();
  for (const char* folder : {ownFonts.c_str(), "/usr/share/fonts/truetype/nanum", "/usr/share/fonts/nanum",
                             "/usr/local/share/fonts", "/system/fonts"}) {
    std::error_code ignored;
    auto path = std::filesystem::path(folder) / file;
    if (std::filesystem::exists(path, ignored)) return path;
  }
  return {};
}

}  // namespace Engine
