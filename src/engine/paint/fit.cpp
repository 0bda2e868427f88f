/*
 * Breaks a text into lines that fit a box. Prepare reads the markup, splits it into paragraphs at
 * line ends and shapes each of them once; FitLines then lets a Fitter try full size, a smaller
 * size, wrapping at falling sizes and at last an ellipsis. Widths are shares of the font size, so
 * trying another scale just changes the width to wrap at, and nothing is shaped again.
 */
#include "engine/paint/fit.h"

#include <cfloat>

#include "engine/paint/letters.h"

namespace {
constexpr float SLACK = 0.01f;  // what a text may exceed its width by, for rounding

// A single letter that ends a line; kept, since every text may need it.
const Shaped* ShapeTail(char32_t c, const Font& font, bool rightToLeft) {
  // The language is part of the key, so a change of it shapes anew. A map doesn't move its
  // entries, so the pointers handed out stay valid.
  static std::map<std::tuple<char32_t, const Font*, bool, std::string>, Shaped> known;
  auto [place, isNew] = known.try_emplace({c, &font, rightToLeft, TextLanguage()});
  if (isNew) {
    Markup::Letter letter{c, 0, 0};
    Markup plain;
    plain.spans.emplace_back();
    place->second = ShapeParagraph({&letter, 1}, plain, font, rightToLeft);
  }
  return &place->second;
}

float WidthOf(const Shaped& tail) { return tail.advances.empty() ? 0 : tail.advances[0]; }

using MayBreak = bool (*)(char32_t before, char32_t after);
bool MayBreakBetweenPhrases(char32_t before, char32_t after) {
  return MayBreakBetween(before, after) && PhraseEndsBetween(before, after);
}

// Cuts all paragraphs into lines of at most that width, a share of the size. Returns whether no word was broken.
bool Wrap(const PreparedText& text, float width, std::vector<TextPiece>& lines, MayBreak mayBreak = MayBreakBetween) {
  // used is the width from the start of the line to the current letter, upToBreak the part of it
  // before lastBreak.
  bool whole = true;
  lines.clear();
  for (auto& p : text.paragraphs) {
    int count = int(p.letters.size()), first = 0, lastBreak = 0;
    float used = 0, upToBreak = 0;
    auto end = [&](int at, int next, float length, bool hyphen) {
      while (at > first && IsSpace(p.letters[at - 1].c)) length -= p.shaped.advances[--at];
      // Spaces at the end were taken off the line and its width, but used below drops them with
      // the rest before the break, so the next line starts with the right width.
      lines.push_back({&p, first, at, length + (hyphen ? WidthOf(*text.hyphen) : 0), hyphen ? text.hyphen : nullptr});
      first = lastBreak = next;
      used -= upToBreak;
      upToBreak = 0;
    };
    for (int i = 0; i < count; ++i) {
      // The letter's own width isn't in used yet, so used is the length of a line that would end
      // here.
      if (i > first && p.shaped.starts[i] && mayBreak(p.letters[i - 1].c, p.letters[i].c)) {
        // 0xAD is a soft hyphen: breaking after it shows a hyphen, which must fit as well.
        float with = used + (p.letters[i - 1].c == 0xAD ? WidthOf(*text.hyphen) : 0);
        if (with <= width + SLACK || IsSpace(p.letters[i - 1].c)) lastBreak = i, upToBreak = used;
      }
      used += p.shaped.advances[i];
      // Spaces may hang over the edge, as they are dropped if the line ends there.
      if (IsSpace(p.letters[i].c)) continue;
      // A loop, since what is left after a break may still be too wide. With width 5 and letters
      // of width 1, "ab cdef" overflows at e; the line ends as "ab" with length 2, and used falls
      // from 6 to 3.
      while (used > width + SLACK && i > first) {
        if (lastBreak > first) {
          end(lastBreak, lastBreak, upToBreak, p.letters[lastBreak - 1].c == 0xAD);
          continue;
        }
        int at = i;  // a word wider than the line
        while (at > first + 1 && !p.shaped.starts[at]) --at;
        // No place to part the letters, so the line stays too wide for now.
        if (!p.shaped.starts[at]) break;
        // Counted anew, as the line ends at a place that wasn't recorded as a break.
        upToBreak = 0;
        for (int k = first; k < at; ++k) upToBreak += p.shaped.advances[k];
        end(at, at, upToBreak, false);
        whole = false;
      }
    }
    float length = used;
    // The last line is added even without letters, so an empty paragraph takes up a line.
    lines.push_back({&p, first, count, length});
  }
  return whole;
}

// Shortens a line until its ellipsis fits.
void Cut(TextPiece& line, const PreparedText& text, float width) {
  // Replaces a hyphen the line may have had. If no letter fits beside the ellipsis, it stands
  // alone.
  line.tail = text.ellipsis;
  float tail = WidthOf(*text.ellipsis), length = 0;
  int end = line.first;
  for (int i = line.first; i < line.end; ++i) {
    if (length + line.paragraph->shaped.advances[i] + tail > width + SLACK) break;
    length += line.paragraph->shaped.advances[i];
    end = i + 1;
  }
  // Steps back to a letter that starts a shape, so that none is cut in two.
  while (end > line.first && end < line.end && !line.paragraph->shaped.starts[end])
    length -= line.paragraph->shaped.advances[--end];
  while (end > line.first && IsSpace(line.paragraph->letters[end - 1].c))
    length -= line.paragraph->shaped.advances[--end];
  line.end = end;
  line.width = length + tail;
}

// Holds references to the text and its fit, so both must outlive it.
class Fitter {
 public:
  Fitter(const PreparedText& text, const TextStyle& style, const TextFit& fit)
      : text_(text), fit_(fit), size_(style.size), smallest_(std::clamp(fit.smallest, 0.1f, 1.0f)) {
    for (auto& p : text.paragraphs) lineHeight_ = std::max({lineHeight_, p.shaped.lineHeight, style.lineHeight});
  }

  // Prefers, in this order, the plain text, a slight shrinking, wrapping at the largest size that
  // works, and cutting.
  FittedText Fit() {
    if (fit_.width <= 0) return Plain(1);
    // The scale at which the widest paragraph just fits: width 90 for a text 100 wide gives 0.9.
    // The lower bound keeps an empty text from dividing by zero.
    float needed = fit_.width / std::max(text_.widest * size_, 0.001f);
    bool single = text_.paragraphs.size() <= Most(1);
    if (single && needed >= 1 - SLACK / fit_.width) return Plain(1);
    // Few lines: first a smaller size, then more lines.
    size_t most = Most(smallest_);
    bool fitsShrunk = single && most <= FEW && needed >= smallest_;
    // Down to the scale in wraps, a smaller size is preferred to more lines.
    if (fitsShrunk && needed >= fit_.wraps) return Plain(needed);
    if (most == 1 && !fitsShrunk) return CutTo(1, Plain(smallest_));
    FittedText out;
    constexpr int STEPS = 4;
    bool whole = true;
    for (int step = 0; step <= STEPS; ++step) {
      // With a smallest scale of 0.6 this tries 1, 0.9, 0.8, 0.7 and 0.6.
      float scale = 1 - (1 - smallest_) * float(step) / STEPS;
      // Wrapping would now give letters no larger than the unwrapped text has.
      if (fitsShrunk && scale <= needed) return Plain(needed);
      whole = WrapAt(scale, out);
      if (whole && out.lines.size() <= Most(out.scale)) return Pleasing(std::move(out));
      if (smallest_ == 1) break;
    }
    if (fitsShrunk) return Plain(needed);
    // A word alone may get smaller still before it is broken.
    FittedText smaller;
    // Runs if a word was still broken at the smallest scale, and goes down to 0.7 of that scale.
    for (float scale = smallest_ * 0.95f; !whole && scale >= smallest_ * WORD_SHRINKS_TO; scale -= 0.05f)
      if (WrapAt(scale, smaller) && smaller.lines.size() <= Most(scale)) return Pleasing(std::move(smaller));
    return CutTo(Most(out.scale), std::move(out));
  }

 private:
  static constexpr size_t FEW = 2;
  static constexpr float WORD_SHRINKS_TO = 0.7f;

  bool WrapAt(float scale, FittedText& out) const {
    out.scale = scale;
    return Wrap(text_, fit_.width / (size_ * scale), out.lines);
  }
  // Smaller letters allow more lines: height 50 with lines of 24 gives 51 / 24, so 2, but at scale
  // 0.7 it gives 3. Zero for lines or height sets no limit, and the height allows at least one
  // line.
  size_t Most(float scale) const {
    size_t most = fit_.lines > 0 ? size_t(fit_.lines) : SIZE_MAX;
    if (fit_.height <= 0) return most;
    return std::min(most, size_t(std::max(1.0f, (fit_.height + 1) / (lineHeight_ * size_ * scale))));
  }
  FittedText Plain(float scale) const {
    FittedText out;
    out.scale = scale;
    for (auto& p : text_.paragraphs) out.lines.push_back({&p, 0, int(p.letters.size()), p.width});
    return out;
  }
  FittedText CutTo(size_t most, FittedText out) const {
    float width = fit_.width / (size_ * out.scale);
    bool tooMany = out.lines.size() > most;
    if (tooMany) {
      out.lines.resize(most);
      // The last line left takes the rest of its paragraph, so that Cut can fill the whole width
      // before the ellipsis.
      out.lines.back().end = int(out.lines.back().paragraph->letters.size());
    }
    if (tooMany || out.lines.back().width > width + SLACK) {
      Cut(out.lines.back(), text_, width);
      out.cut = true;
    }
    return out;
  }
  // Lines end with a phrase where that takes no more of them.
  FittedText Pleasing(FittedText out) const {
    std::vector<TextPiece> trial;
    bool byPhrases = Wrap(text_, fit_.width / (size_ * out.scale), trial, MayBreakBetweenPhrases) &&
                     trial.size() == out.lines.size();
    // Phrases are used if they break no word and need the same number of lines.
    if (byPhrases) std::swap(out.lines, trial);
    return Balanced(std::move(out), byPhrases ? MayBreakBetweenPhrases : MayBreakBetween);
  }
  // Lines in the middle look best when they are about equally long.
  FittedText Balanced(FittedText out, MayBreak mayBreak) const {
    // Halves the range five times to find the narrowest width that keeps the number of lines and
    // breaks no word. From 400 it tries 300, then 250 or 350.
    size_t count = out.lines.size();
    if (fit_.align != Align::Middle || count < 2 || count > 4) return out;
    float high = fit_.width / (size_ * out.scale), low = high / 2;
    std::vector<TextPiece> trial;
    for (int i = 0; i < 5; ++i) {
      float width = (low + high) / 2;
      if (Wrap(text_, width, trial, mayBreak) && trial.size() == count) {
        high = width;
        std::swap(out.lines, trial);
      } else {
        low = width;
      }
    }
    return out;
  }

  const PreparedText& text_;
  const TextFit& fit_;
  float size_, smallest_, lineHeight_ = 0;
};
}  // namespace

PreparedText Prepare(std::string_view text, const TextStyle& style, const TextFit& fit) {
  PreparedText out;
  // Stored in the result first, as the paragraphs keep spans into its letters.
  out.markup = ReadMarkup(text, fit.rich, style.capitals, style.size);
  out.length = int(text.size());
  const Font& font = Font::Find(style.font);
  auto& letters = out.markup.letters;
  // Leaves after the part that has no line end behind it, so an empty text still gives one
  // paragraph.
  for (int at = 0, count = int(letters.size());;) {
    int end = at;
    while (end < count && letters[end].c != '\n') ++end;
    std::span<const Markup::Letter> part(letters.data() + at, letters.data() + end);
    auto& p = out.paragraphs.emplace_back();
    p.first = at;
    p.letters = part;
    // Figures and foreign words alone keep their own order: "+15%", "820 / 1,240", "Wow!".
    bool right = fit.rightToLeft && std::any_of(part.begin(), part.end(), [](auto& l) { return IsRightToLeft(l.c); });
    p.shaped = ShapeParagraph(part, out.markup, font, right);
    for (float a : p.shaped.advances) p.width += a;
    out.widest = std::max(out.widest, p.width);
    out.missing |= p.shaped.missing;
    if (end == count) break;
    at = end + 1;
  }
  out.ellipsis = ShapeTail(U'…', font, fit.rightToLeft);
  out.hyphen = ShapeTail('-', font, fit.rightToLeft);
  return out;
}

// The lines point to paragraphs of the text, which must outlive them.
FittedText FitLines(const PreparedText& text, const TextStyle& style, const TextFit& fit) {
  return Fitter(text, style, fit).Fit();
}
