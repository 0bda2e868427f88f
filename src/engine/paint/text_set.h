#pragma once
#include "engine/paint/font.h"
#include "engine/paint/text.h"

// What a layout holds for the painter.
struct TextLayout::Set {
  struct Glyph {
    Face* face;  // none for an icon
    uint32_t id;
    float x, y;  // on the baseline; an icon's left edge and middle
    float size;
    int colour;  // -1: the style's own
  };
  struct Caret {
    int byte;
    float before, after;  // where it stands before and after the letter
  };
  std::vector<Glyph> glyphs;
  std::vector<Line> lines;
  std::vector<Caret> carets;  // of the first line, in order of reading
  std::vector<Colour> colours;
  std::vector<std::string> icons;
  std::string source;
  vec2 size{0};
  float scale = 1;
  int end = 0;  // bytes of the text
  bool cut = false, missing = false;
};
