#pragma once
#include "engine/paint/shape.h"
#include "engine/paint/text.h"

// A text whose letters are shaped; any width can be tried on it cheaply.
struct PreparedText {
  PreparedText() = default;
  PreparedText(PreparedText&&) = default;  // paragraphs point into the letters, which a move leaves in place

  struct Paragraph {
    int first;  // its first letter
    Shaped shaped;
    std::span<const Markup::Letter> letters;
    float width = 0;
  };
  Markup markup;
  std::vector<Paragraph> paragraphs;
  const Shaped *ellipsis = nullptr, *hyphen = nullptr;
  float widest = 0;
  int length = 0;  // in bytes
  bool missing = false;
};

struct TextPiece {  // letters of one paragraph that stand on one line
  const PreparedText::Paragraph* paragraph;
  int first, end;
  float width;
  const Shaped* tail = nullptr;  // an ellipsis or a hyphen
};

struct FittedText {
  std::vector<TextPiece> lines;
  float scale = 1;
  bool cut = false;
};

PreparedText Prepare(std::string_view text, const TextStyle& style, const TextFit& fit);
// Shrinks, wraps and cuts a text as its fit asks.
FittedText FitLines(const PreparedText& text, const TextStyle& style, const TextFit& fit);
