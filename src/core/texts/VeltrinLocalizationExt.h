#pragma once
#include "engine/standard.h"

// Texts of both directions. Letters are joined and ordered as they are drawn, so that a text is kept as it was written.
class VeltrinLocalizationExt {
 public:
  static bool HasArabicGlyphs(std::string_view text);  // or Persian ones
};
