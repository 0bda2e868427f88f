/*
 * Draws the requested letters in each listed style of the theme, and the figures once more in each
 * big size. Later texts then find these letters drawn already.
 */
#include "windows/common/FontCache.h"

#include "engine/paint/letters.h"
#include "engine/paint/painter.h"
#include "engine/paint/theme.h"
#include "engine/render/screen.h"

DESCRIBE(FontCache) {
  type.Base<DrawnAhead>();
  type.MakesObject();
  FIELDS(fonts, m_bigFonts);
}

namespace {
constexpr const char* k_requestedChars =
    "QWERTYUIOPASDFGHJKLÑZXCVBNM;:_*1234567890'¡!·$%&/()=?¿qwertyuiopasdfghjklñzxcvbnm+-";
constexpr const char* k_numbersOnly = "1234567890+-";

// A small letter is drawn anew for each quarter of a pixel that it can begin in.
void Write(Painter& painter, std::string_view letters, const TextStyle& style) {
  constexpr int PLACES = 4;
  // Canvas units for one screen pixel: a canvas 1920 wide on a screen of 960 gives 2, so the
  // places are 0, 0.5, 1 and 1.5.
  const float pixel = painter.CanvasSize().x / Screen::Size().x;
  for (size_t at = 0, next = 0; at < letters.size(); at = next) {
    NextLetter(letters, next);
    TextLayout letter(std::string(letters.substr(at, next - at)), style);
    for (int place = 0; place < PLACES; ++place) painter.Text(letter, {float(place) / PLACES * pixel, 0}, style);
  }
}
}  // namespace

void FontCache::Draw(DrawContext& on) {
  for (const std::string& font : fonts) {
    TextStyle style = Theme::FindText(font);
    Write(on.painter, k_requestedChars, style);
    for (int size : m_bigFonts) {
      // Only the size is replaced; the rest stays as the theme has it.
      style.size = float(size);
      Write(on.painter, k_numbersOnly, style);
    }
  }
}
