/*
 * Draws letters with FreeType on first use, packs them into one texture in memory and sends that
 * to the graphics processor on demand. Get looks in a map and otherwise lets Data::Draw pick a
 * font, render the letter plain and outlined, and copy both into the room that MakeRoom found.
 * When the texture is full, it is begun anew and the letter drawn again. Bind uploads the rows
 * that changed, so letters are to be fetched before it.
 */
#include "engine/drawing/Font.h"

#include <GLES3/gl3.h>
#include <ft2build.h>

#include <algorithm>
#include <array>
#include <cmath>
#include <string>
#include <unordered_map>
#include <vector>
#include FT_FREETYPE_H
#include FT_GLYPH_H
#include FT_OUTLINE_H
#include FT_STROKER_H

#include "engine/Errors.h"
#include "engine/drawing/GpuObject.h"
#include "engine/platform/NeededAsset.h"

namespace {

constexpr int kTextureWidth = 2048, kFirstHeight = 256, kLargestHeight = 2048;
constexpr float kLetterHeight = 0.8f;       // of the line
constexpr float kOutlineWidth = 1.0f / 14;  // of the line
constexpr float kSmallestOutline = 1.0f;    // pixels

// FreeType reads from `file` as long as the face is open, so the bytes must stay.
struct Source {
  const char* asset;
  float boldness;  // added to each stroke, as a share of the letter's height
  Bytes file;
  FT_Face face = nullptr;
  int height = 0;  // that the face is set to
};

// Its two bytes go out as they are, as the red and green of GL_RG.
struct Texel {
  uint8_t letter = 0, outlined = 0;
};

// Takes over the glyph: the outline is freed, and the caller frees the picture.
FT_Glyph ToPicture(FT_Glyph glyph) {
  FT_Glyph_To_Bitmap(&glyph, FT_RENDER_MODE_NORMAL, nullptr, true);
  return glyph;
}

}  // namespace

struct Font::Data {
  FT_Library library = nullptr;
  FT_Stroker stroker = nullptr;
  std::array<Source, 3> sources{
      {{"fonts/Quicksand-Bold.ttf", 0}, {"fonts/Manrope-Bold.ttf", 0}, {"fonts/MicroHei-Subset.ttf", 0.03f}}};
  // By line height and character. References into an unordered_map outlast later insertions, which
  // lets Get hand them out until StartAnew.
  std::unordered_map<uint64_t, Letter> letters;

  // The texture fills in rows from below, each as high as its highest letter.
  std::vector<Texel> texels;
  int height = 0, penX = 0, penY = 0, rowHeight = 0;
  int firstChanged = 0, lastChanged = 0;  // rows that were not sent yet
  GpuObject texture{GpuObject::Kind::Texture};
  int sentHeight = 0;

  Source& SourceOf(char32_t character);
  Letter Draw(char32_t character, int lineHeight);
  bool MakeRoom(int width, int height);
  void Copy(FT_Glyph picture, uint8_t Texel::*part, int left, int bottom);
  void StartAnew();
};

Font& Font::Default() {
  static auto* font = new Font;  // static labels may outlive any other static object
  return *font;
}

Font::Font() : _data(std::make_unique<Data>()) {
  if (FT_Init_FreeType(&_data->library) || FT_Stroker_New(_data->library, &_data->stroker)) {
    throw InvalidOperationError("Cannot start the font library");
  }
  _data->StartAnew();
}

Font::~Font() = default;

const Font::Letter& Font::Get(char32_t character, int lineHeight) {
  uint64_t key = uint64_t(lineHeight) << 32 | character;
  auto known = _data->letters.find(key);
  if (known != _data->letters.end()) return known->second;

  Letter letter = _data->Draw(character, lineHeight);
  if (letter.part.width < 0) {
    _data->StartAnew();
    _renewals++;
    letter = _data->Draw(character, lineHeight);
  }
  // Blanks and letters that failed to load are kept too, so they are not tried again.
  return _data->letters[key] = letter;
}

bool Font::Has(char32_t character) {
  return FT_Get_Char_Index(_data->SourceOf(character).face, character) != 0;
}

float Font::Width(std::string_view text, int lineHeight) {
  float width = 0;
  for (size_t at = 0; at < text.size();) width += Get(NextCharacter(text, at), lineHeight).advance;
  return width;
}

void Font::Data::StartAnew() {
  letters.clear();
  // A texture that has grown keeps its height. All its rows count as changed, to wipe the old
  // letters in the graphics processor.
  if (texels.empty()) height = kFirstHeight;
  texels.assign(size_t(kTextureWidth) * size_t(height), {});
  penX = penY = rowHeight = 0;
  firstChanged = 0;
  lastChanged = height;
}

// The first font that has the character, or else the first one, which shows its empty box.
Source& Font::Data::SourceOf(char32_t character) {
  for (Source& source : sources) {
    // Opened when the search first gets to it, so the later fonts stay unread while the earlier
    // ones suffice.
    if (!source.face) {
      source.file = NeededAsset::Read(source.asset);
      if (FT_New_Memory_Face(library, reinterpret_cast<const FT_Byte*>(source.file.data()), FT_Long(source.file.size()),
                             0, &source.face)) {
        throw IoError(std::string("Not a font: ") + source.asset);
      }
    }
    if (FT_Get_Char_Index(source.face, character)) return source;
  }
  return sources[0];
}

// The part has a negative width when there is no room for it.
Font::Letter Font::Data::Draw(char32_t character, int lineHeight) {
  Source& source = SourceOf(character);
  // A line of 24 pixels gives letters of 19 (19.2 rounded).
  int size = std::max(1, int(std::lround(float(lineHeight) * kLetterHeight)));
  if (source.height != size) FT_Set_Pixel_Sizes(source.face, 0, FT_UInt(size));
  source.height = size;
  // Without FT_LOAD_NO_BITMAP the slot might hold a picture, which can be neither emboldened nor
  // stroked as an outline.
  if (FT_Load_Char(source.face, character, FT_LOAD_TARGET_LIGHT | FT_LOAD_NO_BITMAP)) return {};
  FT_GlyphSlot slot = source.face->glyph;
  // FreeType counts outlines in 1/64 pixel: 0.03 of 19 pixels is 36 of them.
  FT_Outline_Embolden(&slot->outline, FT_Pos(source.boldness * float(size) * 64));

  // linearHoriAdvance is in 1/65536 pixel and free of hinting, so widths keep their fractions.
  Letter letter{.advance = float(slot->linearHoriAdvance) / 65536};
  FT_Glyph letterShape, outlinedShape;
  FT_Get_Glyph(slot, &letterShape);
  FT_Glyph_Copy(letterShape, &outlinedShape);
  float outline = std::max(kSmallestOutline, float(lineHeight) * kOutlineWidth);
  FT_Stroker_Set(stroker, FT_Fixed(outline * 64), FT_STROKER_LINECAP_ROUND, FT_STROKER_LINEJOIN_ROUND, 0);
  // Takes the outer border alone: a filled letter that is wider all round. The plain one fits
  // inside it, so its size decides the room for both.
  FT_Glyph_StrokeBorder(&outlinedShape, stroker, false, true);
  FT_Glyph plain = ToPicture(letterShape), outlined = ToPicture(outlinedShape);

  auto* picture = reinterpret_cast<FT_BitmapGlyph>(outlined);
  int width = int(picture->bitmap.width), rows = int(picture->bitmap.rows);
  // Negative for what hangs below the base line: a top of 15 with 20 rows gives -5.
  int left = picture->left, bottom = picture->top - rows;
  if (width > 0 && !MakeRoom(width, rows)) {
    letter.part.width = -1;
  } else if (width > 0) {
    letter.part = {float(penX), float(penY), float(width), float(rows)};
    letter.offset = {float(left), float(bottom)};
    Copy(outlined, &Texel::outlined, left, bottom);
    Copy(plain, &Texel::letter, left, bottom);
    // The free column, like the free row in MakeRoom, keeps linear filtering from mixing in a
    // neighbour.
    penX += width + 1;
  }
  FT_Done_Glyph(plain);
  FT_Done_Glyph(outlined);
  return letter;
}

// Moves the pen to where a picture of this size fits.
bool Font::Data::MakeRoom(int width, int rows) {
  if (penX + width > kTextureWidth) {
    penX = 0;
    penY += rowHeight + 1;
    rowHeight = 0;
  }
  while (penY + rows > height) {
    if (height == kLargestHeight) return false;
    height *= 2;
    // The width is fixed, so the old rows keep their places; Bind sees the new height and sends
    // everything.
    texels.resize(size_t(kTextureWidth) * size_t(height));
  }
  rowHeight = std::max(rowHeight, rows);
  firstChanged = std::min(firstChanged, penY);
  lastChanged = std::max(lastChanged, penY + rows);
  return true;
}

// Places one of a letter's pictures so that the point (left, bottom) from its pen lies on the texture's pen.
void Font::Data::Copy(FT_Glyph glyph, uint8_t Texel::*part, int left, int bottom) {
  auto* picture = reinterpret_cast<FT_BitmapGlyph>(glyph);
  const FT_Bitmap& bitmap = picture->bitmap;
  for (int row = 0; row < int(bitmap.rows); row++) {
    // FreeType's rows run down, the texture's up: with top 15, 20 rows and bottom -5, row 0 lands
    // on penY + 19 and row 19 on penY.
    int y = penY + picture->top - 1 - row - bottom, x = penX + picture->left - left;
    Texel* to = &texels[size_t(y) * kTextureWidth + size_t(x)];
    const uint8_t* from = bitmap.buffer + row * bitmap.pitch;
    for (int column = 0; column < int(bitmap.width); column++) to[column].*part = from[column];
  }
}

void Font::Bind(int unit) {
  Data& data = *_data;
  glActiveTexture(GLenum(GL_TEXTURE0 + unit));
  // Asked before Make, which would hide that the name was lost with its context.
  bool isNew = !data.texture.Name() || data.sentHeight != data.height;
  glBindTexture(GL_TEXTURE_2D, data.texture.Make());
  if (isNew) {
    glTexImage2D(GL_TEXTURE_2D, 0, GL_RG8, kTextureWidth, data.height, 0, GL_RG, GL_UNSIGNED_BYTE, data.texels.data());
    glTexParameteri(GL_TEXTURE_2D, GL_TEXTURE_MIN_FILTER, GL_LINEAR);
    glTexParameteri(GL_TEXTURE_2D, GL_TEXTURE_MAG_FILTER, GL_LINEAR);
    glTexParameteri(GL_TEXTURE_2D, GL_TEXTURE_WRAP_S, GL_CLAMP_TO_EDGE);
    glTexParameteri(GL_TEXTURE_2D, GL_TEXTURE_WRAP_T, GL_CLAMP_TO_EDGE);
    data.sentHeight = data.height;
  } else if (data.lastChanged > data.firstChanged) {
    glTexSubImage2D(GL_TEXTURE_2D, 0, 0, data.firstChanged, kTextureWidth, data.lastChanged - data.firstChanged, GL_RG,
                    GL_UNSIGNED_BYTE, &data.texels[size_t(data.firstChanged) * kTextureWidth]);
  }
  // An empty range that the min and max in MakeRoom can widen.
  data.firstChanged = data.height;
  data.lastChanged = 0;
}

char32_t NextCharacter(std::string_view text, size_t& at) {
  constexpr char32_t kBroken = 0xFFFD;
  auto first = uint8_t(text[at++]);
  if (first < 0x80) return first;
  int more = first >= 0xF0 ? 3 : first >= 0xE0 ? 2 : first >= 0xC0 ? 1 : 0;
  if (more == 0 || first >= 0xF8) return kBroken;
  // Keeps the lead byte's own bits: 0xC3 leaves 3, and 0xA9 behind it makes 3 * 64 + 41 = 0xE9.
  char32_t character = first & (0x3F >> more);
  for (; more > 0; more--) {
    // The unfitting byte is not passed over; it begins the next character.
    if (at >= text.size() || (uint8_t(text[at]) & 0xC0) != 0x80) return kBroken;
    character = character << 6 | (uint8_t(text[at++]) & 0x3F);
  }
  return character;
}
