/*
 * Decodes the text into whole letters first, since the ranges are code points, not bytes; one
 * match is enough.
 */
#include "core/texts/VeltrinLocalizationExt.h"

#include "engine/base/letters.h"

bool VeltrinLocalizationExt::HasArabicGlyphs(std::string_view text) {
  std::u32string letters = ToLetters(text);
  return std::any_of(letters.begin(), letters.end(), [](char32_t c) {
    return (c >= 0x0600 && c <= 0x06FF) || (c >= 0x0750 && c <= 0x077F) || (c >= 0xFB50 && c <= 0xFC3F) ||
           (c >= 0xFE70 && c <= 0xFEFC);
  });
}
