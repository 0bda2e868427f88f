#pragma once
#include "engine/base/colour.h"

// Text in all languages of the game, right to left included. Measuring works without a display, and a text that was
// laid out before costs next to nothing.

ENUM(Align, int, Start, Middle, End)  // the start is the side where the language begins

struct TextStyle {
  std::string font = "body";  // heading, figures, body: each with its stand-ins for other scripts
  float size = 22;
  Colour colour{0.17f, 0.09f, 0.06f, 1};
  float outline = 0;  // drawn around the letters, so that they keep their weight
  Colour outlineColour{0, 0, 0, 1};
  float shadowDown = 0;  // the same text, outline included, so much lower
  Colour shadow{0, 0, 0, 0};
  float lineHeight = 0;  // as a share of the size; 0: the font's own
  bool capitals = false;
  DESCRIBED(TextStyle)
};

struct TextFit {
  float width = 0;     // 0: one line as long as it takes
  float height = 0;    // 0: as high as it gets; else no more lines than have room
  int lines = 0;       // 0: as many as it takes
  float smallest = 1;  // share of the size to which it may shrink before it wraps or is cut
  float wraps = 0;     // share of the size below which one line becomes several, if those are larger
  Align align = Align::Start;
  bool rightToLeft = false;  // the paragraph's direction
  bool rich = false;         // <b>, <size=…>, <color=…>, <icon=…>
};

// A text set into lines. Positions count from its upper left corner; y of a line is the middle of its capitals.
class TextLayout {
 public:
  struct Line {
    int firstByte = 0;
    float x = 0, y = 0, width = 0;
  };
  TextLayout();
  TextLayout(std::string_view text, const TextStyle& style, const TextFit& fit = {});
  vec2 Size() const;
  const std::vector<Line>& Lines() const;
  float UsedScale() const;
  float SmallestLetter() const;  // its size, after all shrinking; 0 without letters
  bool WasCut() const;           // an ellipsis ends it
  bool HasMissingGlyphs() const;
  const std::string& Source() const;  // the text as given
  // For fields of one line; bytes count in the text as given.
  float CaretAt(int byte) const;
  int ByteAt(float x) const;

  struct Set;  // for the painter

 private:
  friend class Painter;
  std::shared_ptr<const Set> set_;
};

// The language decides between forms that scripts share, and how letters become capitals: "EN", "TR", "JA".
void SetTextLanguage(std::string_view code);
