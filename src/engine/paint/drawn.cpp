/*
 * Renders letters with FreeType and icons with SDL_image into pixels whose colours are multiplied
 * by their opacity, and stores them in an atlas. Letter and Icon look in their maps first; on a
 * miss they draw a bitmap, hand it to Keep and remember the spot if the atlas took it. A refused
 * shape isn't remembered, so it is drawn again at the next request. Drawn goes past the atlas and
 * the maps.
 */
#include "engine/paint/drawn.h"

#include <SDL_image.h>
#include <ft2build.h>
#include FT_FREETYPE_H
#include FT_GLYPH_H
#include FT_OUTLINE_H
#include FT_STROKER_H

#include "engine/base/log.h"
#include "engine/files/assets.h"
#include "engine/paint/font.h"

namespace {
// Made once, with the library of the first call, and then reused.
FT_Stroker Stroker(FT_Library library) {
  static FT_Stroker stroker = [&] {
    FT_Stroker made = nullptr;
    FT_Stroker_New(library, &made);
    return made;
  }();
  return stroker;
}

// Left and top lead from the pen position to the first pixel, with top counted downwards.
struct Bitmap {
  int width = 0, height = 0, left = 0, top = 0;
  std::vector<uint8_t> rgba;
};

// The dots over Ä would become a bar where strokes grow. They move further apart than they have grown, as the gap must
// also be seen in small letters.
void KeepDotsApart(FT_Outline& letter, FT_Pos grown) {
  struct Part {
    std::span<FT_Vector> points;
    FT_BBox box;
  };
  std::vector<Part> parts;
  // contours[i] is the index of the last point of a contour, so the next one begins right after
  // it.
  for (int i = 0, from = 0; i < letter.n_contours; from = letter.contours[i++] + 1) {
    std::span<FT_Vector> points(letter.points + from, letter.points + letter.contours[i] + 1);
    if (points.empty()) continue;
    auto [left, right] = std::ranges::minmax(points, {}, &FT_Vector::x);
    auto [low, high] = std::ranges::minmax(points, {}, &FT_Vector::y);
    parts.push_back({points, {left.x, low.y, right.x, high.y}});
  }
  // Two dots and at least one part of a body are needed; this also keeps the maximum below from
  // running on an empty list.
  if (parts.size() < 3) return;
  // By lower edge, so the last two are the candidates for dots.
  std::ranges::sort(parts, {}, [](const Part& part) { return part.box.yMin; });
  Part first = parts[parts.size() - 2], second = parts.back();
  if (first.box.xMin > second.box.xMin) std::swap(first, second);
  parts.resize(parts.size() - 2);
  FT_Pos top = std::ranges::max(parts, {}, [](const Part& part) { return part.box.yMax; }).box.yMax;
  // They count as dots if they lie wholly above the rest and side by side.
  if (std::min(first.box.yMin, second.box.yMin) < top || first.box.xMax > second.box.xMin) return;
  // Growth by 40 moves each dot by 70, so the gap gets 140 wider.
  for (FT_Vector& point : first.points) point.x -= grown * 7 / 4;
  for (FT_Vector& point : second.points) point.x += grown * 7 / 4;
}

// Gives an empty bitmap where any step fails.
Bitmap DrawLetter(const DrawnShapes::LetterKey& key) {
  Bitmap out;
  FT_Face face = key.face->Outlines();
  if (!face) return out;
  // At 72 dpi a point is a pixel, so the size in 64ths can be passed as it is.
  FT_Set_Char_Size(face, FT_F26Dot6(float(key.size) * key.face->GetUse().scale), 0, 72, 72);
  // Letters that stand still have their heights fitted to whole pixels; widths stay as they were measured.
  FT_Int32 fitted = key.quarter >= 0 ? FT_LOAD_TARGET_LIGHT | FT_LOAD_FORCE_AUTOHINT : FT_LOAD_NO_HINTING;
  if (FT_Load_Glyph(face, key.glyph, fitted | FT_LOAD_NO_BITMAP)) return out;
  if (face->glyph->format != FT_GLYPH_FORMAT_OUTLINE) return out;
  if (float bolder = key.face->GetUse().bolder) KeepDotsApart(face->glyph->outline, FT_Pos(bolder * float(key.size)));
  // A quarter of a pixel is 16 of 64 units; -1 counts as no shift.
  FT_Outline_Translate(&face->glyph->outline, std::max(key.quarter, 0) * 16, 0);
  FT_Glyph glyph;
  if (FT_Get_Glyph(face->glyph, &glyph)) return out;
  if (key.grown > 0) {
    FT_Stroker stroker = Stroker(face->glyph->library);
    FT_Stroker_Set(stroker, key.grown, FT_STROKER_LINECAP_ROUND, FT_STROKER_LINEJOIN_ROUND, 0);
    // Keeps the outer border alone, which is the letter with its strokes widened, and frees the
    // glyph it replaces.
    FT_Glyph_StrokeBorder(&glyph, stroker, false, true);
  }
  // On success the outline is freed and glyph becomes the bitmap, so the one release at the end
  // serves both outcomes.
  if (!FT_Glyph_To_Bitmap(&glyph, FT_RENDER_MODE_NORMAL, nullptr, true)) {
    auto* drawn = reinterpret_cast<FT_BitmapGlyph>(glyph);
    const FT_Bitmap& b = drawn->bitmap;
    // FreeType counts top upwards from the baseline, hence the sign.
    out.width = int(b.width), out.height = int(b.rows), out.left = drawn->left, out.top = -drawn->top;
    out.rgba.resize(size_t(out.width) * out.height * 4);
    // Coverage goes into all four channels: white, multiplied by its opacity.
    for (int y = 0; y < out.height; ++y)
      for (int x = 0; x < out.width; ++x)
        std::fill_n(&out.rgba[(size_t(y) * out.width + x) * 4], 4, b.buffer[y * b.pitch + x]);
  }
  FT_Done_Glyph(glyph);
  return out;
}

// "a|b" is the first icon, but only where the second one is.
Bitmap DrawIcon(std::string_view name, int width, int height) {
  // Splits at the first bar; the rest may hold further bars, which the recursion resolves.
  if (size_t bar = name.find('|'); bar != name.npos) {
    Bitmap cut = DrawIcon(name.substr(0, bar), width, height), by = DrawIcon(name.substr(bar + 1), width, height);
    // i | 3 is the opacity byte of the same pixel, such as 7 for i = 5. Colours are scaled too, as
    // they must stay multiplied by the opacity.
    for (size_t i = 0; i < cut.rgba.size() && i < by.rgba.size(); ++i)
      cut.rgba[i] = uint8_t(cut.rgba[i] * by.rgba[i | 3] / 255);
    return cut;
  }
  Bitmap out;
  auto file = Assets::ReadText("icons/" + std::string(name) + ".svg");
  SDL_Surface* read =
      file ? IMG_LoadSizedSVG_RW(SDL_RWFromConstMem(file->data(), int(file->size())), width, height) : nullptr;
  SDL_Surface* surface = read ? SDL_ConvertSurfaceFormat(read, SDL_PIXELFORMAT_RGBA32, 0) : nullptr;
  SDL_FreeSurface(read);
  if (!surface) {
    Log::Error("Icon {0} is {1}", name, file ? "not readable" : "missing");
    return out;
  }
  out.width = surface->w, out.height = surface->h;
  out.rgba.resize(size_t(out.width) * out.height * 4);
  for (int y = 0; y < out.height; ++y) {
    // Rows are stepped by pitch, as they may be padded.
    auto* row = static_cast<const uint8_t*>(surface->pixels) + size_t(y) * surface->pitch;
    for (int x = 0; x < out.width; ++x) {
      uint8_t* to = &out.rgba[(size_t(y) * out.width + x) * 4];
      // Adding 127 rounds to the nearest: 101 at opacity 128 gives 51, not 50.
      for (int k = 0; k < 3; ++k) to[k] = uint8_t((row[x * 4 + k] * row[x * 4 + 3] + 127) / 255);
      to[3] = row[x * 4 + 3];
    }
  }
  SDL_FreeSurface(surface);
  return out;
}

// The atlas is given just size and pixels, so the offsets are added to the spot afterwards.
std::optional<Atlas::Spot> Keep(Atlas& atlas, const Bitmap& drawn) {
  auto spot = atlas.Add(drawn.width, drawn.height, drawn.rgba.data());
  if (spot) spot->left = float(drawn.left), spot->top = float(drawn.top);
  return spot;
}
}  // namespace

std::optional<Atlas::Spot> DrawnShapes::Letter(const LetterKey& key) {
  if (auto found = letters_.find(key); found != letters_.end()) return found->second;
  auto spot = Keep(atlas_, DrawLetter(key));
  if (spot) letters_.emplace(key, *spot);
  return spot;
}

std::optional<Atlas::Spot> DrawnShapes::Icon(std::string_view name, int width, int height) {
  // The size is part of the key, as in "coin 32 32", since each size is drawn separately.
  std::string key(name);
  key += ' ' + std::to_string(width) + ' ' + std::to_string(height);
  if (auto found = icons_.find(key); found != icons_.end()) return found->second;
  auto spot = Keep(atlas_, DrawIcon(name, width, height));
  if (spot) icons_.emplace(std::move(key), *spot);
  return spot;
}

// All together, as the maps hold spots within the atlas.
void DrawnShapes::Clear() {
  atlas_.Clear();
  letters_.clear();
  icons_.clear();
}

// Draws anew at each call; an icon that can't be read gives a picture without pixels.
Picture DrawnShapes::Drawn(std::string_view icon, int width, int height) {
  Bitmap drawn = DrawIcon(icon, width, height);
  return {drawn.width, drawn.height, std::move(drawn.rgba)};
}
