#pragma once
#include "engine/paint/font.h"
#include "engine/paint/markup.h"

// One paragraph as glyphs, measured for a size of 1, not yet cut into lines.
struct Shaped {
  struct Glyph {
    Face* face;
    uint32_t id;
    float x, y, advance;  // its offset from the pen, y upwards
    int letter;
  };
  struct Run {  // letters that read in one direction, set in one face
    int first, end;
    int level;
    int firstGlyph, endGlyph;  // from left to right
    float size;
  };
  std::vector<Run> runs;
  std::vector<Glyph> glyphs;
  std::vector<float> advances;  // of each letter
  std::vector<char> starts;     // whether a line may be cut before that letter
  float lineHeight = 0, largest = 1;
  bool missing = false;
  int level = 0;  // of the paragraph: 1 from right to left
};

Shaped ShapeParagraph(std::span<const Markup::Letter> letters, const Markup& markup, const Font& font,
                      bool rightToLeft);
