#pragma once
#include "engine/base/colour.h"

// A text taken apart: its letters, and what its tags say of them.
struct Markup {
  struct Letter {
    char32_t c;
    int byte;  // where it stands in the text as given
    int span;
  };
  struct Span {
    bool bold = false;
    float size = 1;  // share of the text's size
    int colour = -1, icon = -1;
    bool SetsAlike(const Span& other) const { return bold == other.bold && size == other.size && icon == other.icon; }
  };
  std::vector<Letter> letters;
  std::vector<Span> spans;
  std::vector<Colour> colours;
  std::vector<std::string> icons;
};

constexpr char32_t ICON_LETTER = 0xFFFC;

// Tags are <b>, <size=24>, <size=80%>, <color=#rrggbb>, <color=gain>, each closed by </…>, and <icon=gold>. What only
// looks like a tag stays text. Texts in Arabic script have icons, and else are plain.
Markup ReadMarkup(std::string_view text, bool rich, bool capitals, float size);
