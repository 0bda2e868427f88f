#pragma once
#include "engine/base/colour.h"

// Text in all languages of the game, right to left included. Measuring works without a display.

enum class Align { Start, Middle, End };  // the start is the side where the language begins

struct TextStyle {
  std::string font = "body";  // heading, figures, body: each with its stand-ins for other scripts
  float size = 22;
  Colour colour{0.17f, 0.09f, 0.06f, 1};
  float outline = 0;
  Colour outlineColour{0, 0, 0, 1};
  float shadowDown = 0;
  Colour shadow{0, 0, 0, 0};
  float lineHeight = 0;       // 0: the font's own
  bool capitals = false;
};

struct TextFit {
  float width = 0;            // 0: one line as long as it takes
  int lines = 0;              // 0: as many as it takes
  float smallest = 1;         // share of the size to which it may shrink before it wraps or is cut
  Align align = Align::Start;
  bool rightToLeft = false;   // the paragraph's direction
  bool rich = false;          // <b>, <size=…>, <color=…>, <icon=…>
};

// A text set into lines. Positions count from its upper left corner; y of a line is the middle of its capitals.
class TextLayout {
 public:
  struct Line {
    int firstByte = 0, firstCharacter = 0;
    float x = 0, y = 0, width = 0;
  };
  TextLayout() = default;
  TextLayout(std::string_view text, const TextStyle& style, const TextFit& fit = {});
  vec2 Size() const { return size_; }
  const std::vector<Line>& Lines() const { return lines_; }
  float UsedScale() const { return scale_; }
  bool WasCut() const { return cut_; }        // an ellipsis ends it
  bool HasMissingGlyphs() const { return missing_; }
  float CaretAt(int byte) const;
  int ByteAt(float x) const;

 private:
  friend class Painter;
  struct Glyphs;
  std::shared_ptr<const Glyphs> glyphs_;
  std::vector<Line> lines_;
  vec2 size_{0};
  float scale_ = 1;
  bool cut_ = false, missing_ = false;
};
