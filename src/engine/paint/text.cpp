/*
 * Turns a string with its style and fit into placed glyphs, lines and carets. The constructor
 * looks for a finished set first, then for prepared text, and does only the work that neither
 * cache can spare. FitLines chooses the lines and the scale, and Setter then walks the lines
 * downwards and the runs of each from left to right. The finished set is constant and shared
 * between layouts; the queries below only read it.
 */
#include "engine/paint/text.h"

#include <cfloat>

#include "engine/paint/fit.h"
#include "engine/paint/recent.h"
#include "engine/paint/text_set.h"

DESCRIBE(TextStyle) { FIELDS(font, size, colour, outline, outlineColour, shadowDown, shadow, lineHeight, capitals); }

namespace {
// The runs of a line from left to right.
void Reorder(std::vector<const Shaped::Run*>& runs) {
  // From the highest level down to the lowest odd one, each stretch of runs at or above the level
  // is reversed. Runs A B C D E with levels 0 1 2 1 0 become A D C B E: level 2 turns C alone,
  // level 1 turns B C D. Without an odd level nothing moves.
  int highest = 0, lowestOdd = 127;
  for (auto* r : runs) {
    highest = std::max(highest, r->level);
    if (r->level % 2) lowestOdd = std::min(lowestOdd, r->level);
  }
  for (int level = highest; level >= lowestOdd; --level)
    for (size_t i = 0; i < runs.size(); ++i) {
      size_t end = i;
      while (end < runs.size() && runs[end]->level >= level) ++end;
      // The run at end lies below the level or past the last one, so the loop's own step may pass
      // over it.
      if (end > i) std::reverse(runs.begin() + i, runs.begin() + end), i = end;
    }
}

// Puts fitted lines in their places.
class Setter {
 public:
  Setter(const PreparedText& text, const TextStyle& style, const TextFit& fit, TextLayout::Set& out)
      : text_(text), fit_(fit), out_(out), lineHeight_(style.lineHeight) {
    capitals_ = Font::Find(style.font).Main().CapitalHeight();
  }

  // Takes two passes, because without a fixed width the lines are aligned within the widest one,
  // which must be known before the first is placed. The height gathered so far is also the top of
  // the next line.
  void Place(const FittedText& fitted, float size) {
    for (const TextPiece& line : fitted.lines) out_.size.x = std::max(out_.size.x, line.width * size);
    float room = fit_.width > 0 ? fit_.width : out_.size.x;
    for (const TextPiece& line : fitted.lines) {
      const Shaped& shaped = line.paragraph->shaped;
      // The style can widen the font's own line height but not narrow it. With 1.5 against the
      // font's 1.2, a largest run of 2 and a size of 20, the line is 60 high.
      float height = (lineHeight_ > 0 ? std::max(lineHeight_, shaped.lineHeight) : shaped.lineHeight) * LargestOn(line);
      float width = line.width * size;
      float free = room - width;
      // Start and End change sides when the paragraph reads from right to left.
      bool right = fit_.align != Align::Middle && (fit_.align == Align::End) != fit_.rightToLeft;
      float x = fit_.align == Align::Middle ? free / 2 : right ? free : 0;
      float middle = out_.size.y + height * size / 2;
      // Has to come before PlaceLine, which recognises the first line by there being exactly one
      // entry.
      out_.lines.push_back({ByteOf(line), x, middle, width});
      // y grows downwards, so the baseline lies half a capital's height below the middle: 7 below
      // it for capitals of 0.7 at size 20.
      PlaceLine(line, x, middle + capitals_ * size / 2, size);
      out_.size.y += height * size;
    }
  }

 private:
  // Runs can reach beyond a line, so those that overlap it count. A line without letters gets 1,
  // which keeps its height.
  static float LargestOn(const TextPiece& line) {
    float largest = 0;
    for (auto& r : line.paragraph->shaped.runs)
      if (r.first < line.end && r.end > line.first) largest = std::max(largest, r.size);
    return largest > 0 ? largest : 1;
  }
  // A line that starts behind its paragraph's last letter takes the byte of the next letter in the
  // whole markup, or the text's length if none follows.
  int ByteOf(const TextPiece& line) const {
    auto letters = line.paragraph->letters;
    if (line.first < int(letters.size())) return letters[line.first].byte;
    size_t next = size_t(line.paragraph->first + line.first);  // an empty line begins at its line feed
    return next < text_.markup.letters.size() ? text_.markup.letters[next].byte : text_.length;
  }

  void PlaceLine(const TextPiece& line, float x, float baseline, float size) {
    const Shaped& shaped = line.paragraph->shaped;
    std::vector<const Shaped::Run*> runs;
    for (auto& r : shaped.runs)
      if (r.first < line.end && r.end > line.first) runs.push_back(&r);
    Reorder(runs);
    float pen = x;
    bool first = out_.lines.size() == 1;
    // The tail belongs where reading ends: at the left, before all runs, in a right-to-left
    // paragraph, otherwise after them.
    if (line.tail && shaped.level) PlaceTail(*line.tail, pen, baseline, size);
    for (auto* run : runs) {
      float start = pen;
      for (int g = run->firstGlyph; g < run->endGlyph; ++g) {
        const Shaped::Glyph& glyph = shaped.glyphs[g];
        // A run may continue on another line; only the glyphs of this line's letters are placed
        // and move the pen.
        if (glyph.letter < line.first || glyph.letter >= line.end) continue;
        const Markup::Span& span = text_.markup.spans[line.paragraph->letters[glyph.letter].span];
        // A glyph without a face is an icon: its id becomes the span's icon number, and it is
        // centred on the capitals instead of standing on the baseline.
        if (!glyph.face)
          out_.glyphs.push_back(
              {nullptr, uint32_t(span.icon), pen, baseline - capitals_ * size / 2, size * run->size, -1});
        else
          out_.glyphs.push_back(
              {glyph.face, glyph.id, pen + glyph.x * size, baseline - glyph.y * size, size * run->size, span.colour});
        // Unlike the glyph's size, advances and offsets are not multiplied by the run's size here,
        // so they must already contain it.
        pen += glyph.advance * size;
      }
      if (first) PlaceCarets(line, *run, start, pen, size);
    }
    if (line.tail && !shaped.level) PlaceTail(*line.tail, pen, baseline, size);
    // Runs were visited as they stand, which in mixed directions is not the order of bytes.
    // CaretAt takes the first match and needs them sorted.
    if (first)
      std::stable_sort(out_.carets.begin(), out_.carets.end(), [](auto& a, auto& b) { return a.byte < b.byte; });
  }
  void PlaceTail(const Shaped& tail, float& pen, float baseline, float size) {
    for (auto& g : tail.glyphs) {
      out_.glyphs.push_back({g.face, g.id, pen + g.x * size, baseline - g.y * size, size, -1});
      pen += g.advance * size;
    }
  }
  // Walks the letters in reading order, so a right-to-left run begins at its right edge. Between
  // 100 and 130 with advances 10 and 20, the first letter goes from 130 to 120 and the second from
  // 120 to 100.
  void PlaceCarets(const TextPiece& line, const Shaped::Run& run, float left, float right, float size) {
    bool backwards = run.level % 2;
    float x = backwards ? right : left;
    for (int i = std::max(run.first, line.first); i < std::min(run.end, line.end); ++i) {
      float next = x + (backwards ? -1 : 1) * line.paragraph->shaped.advances[i] * size;
      out_.carets.push_back({line.paragraph->letters[i].byte, x, next});
      x = next;
    }
  }

  const PreparedText& text_;
  const TextFit& fit_;
  TextLayout::Set& out_;
  float lineHeight_, capitals_;
};

Recent<std::shared_ptr<const PreparedText>>& PreparedTexts() {
  static Recent<std::shared_ptr<const PreparedText>> texts(2000);
  return texts;
}
// Shared ownership keeps a set alive for the layouts that hold it, whatever happens to its entry
// here.
Recent<std::shared_ptr<const TextLayout::Set>>& Layouts() {
  static Recent<std::shared_ptr<const TextLayout::Set>> layouts(4000);
  return layouts;
}

// Copies the value's bytes as they lie in memory, so T must be a plain value without pointers or
// padding.
template <class T>
void Append(std::string& key, const T& value) {
  key.append(reinterpret_cast<const char*>(&value), sizeof value);
}
}  // namespace

// Empty layouts share one empty set, so the queries can follow the pointer without a check.
TextLayout::TextLayout() {
  static const auto none = std::make_shared<const Set>();
  set_ = none;
}

TextLayout::TextLayout(std::string_view text, const TextStyle& style, const TextFit& fit) {
  // What shaping depends on comes first, then what only setting depends on; colours change neither.
  static std::string key;
  key.assign(text);
  key += '\0';
  key += style.font;
  key += TextLanguage();
  // Plain text puts 0 here, so one preparation serves sizes 20 and 30 alike; rich text is prepared
  // anew for each size.
  Append(key, fit.rich ? style.size : 0.0f);
  key += char(style.capitals + 2 * fit.rightToLeft + 4 * fit.rich);
  // Whatever Prepare reads has to be in the key before this mark, and what only FitLines or Setter
  // reads after it. A setting left out would bring back a set made for another value.
  size_t shaping = key.size();
  Append(key, style.size);
  Append(key, style.lineHeight);
  Append(key, fit.width);
  Append(key, fit.height);
  Append(key, fit.lines);
  Append(key, fit.smallest);
  Append(key, fit.wraps);
  Append(key, fit.align);
  if (auto* known = Layouts().Find(key)) {
    set_ = *known;
    return;
  }
  std::string_view preparedKey = std::string_view(key).substr(0, shaping);
  std::shared_ptr<const PreparedText> prepared;
  if (auto* known = PreparedTexts().Find(preparedKey))
    prepared = *known;
  else
    prepared =
        PreparedTexts().Add(std::string(preparedKey), std::make_shared<const PreparedText>(Prepare(text, style, fit)));
  auto set = std::make_shared<Set>();
  FittedText fitted = FitLines(*prepared, style, fit);
  set->source = text;
  set->scale = fitted.scale;
  set->cut = fitted.cut;
  set->missing = prepared->missing;
  set->end = prepared->length;
  set->colours = prepared->markup.colours;
  set->icons = prepared->markup.icons;
  Setter(*prepared, style, fit, *set).Place(fitted, style.size * fitted.scale);
  set_ = Layouts().Add(key, std::move(set));
}

vec2 TextLayout::Size() const { return set_->size; }
const std::vector<TextLayout::Line>& TextLayout::Lines() const { return set_->lines; }
float TextLayout::UsedScale() const { return set_->scale; }
float TextLayout::SmallestLetter() const {
  float least = 0;
  for (const Set::Glyph& glyph : set_->glyphs)
    if (glyph.face) least = least == 0 ? glyph.size : std::min(least, glyph.size);
  return least;
}
bool TextLayout::WasCut() const { return set_->cut; }
bool TextLayout::HasMissingGlyphs() const { return set_->missing; }
const std::string& TextLayout::Source() const { return set_->source; }

// A byte between two letters' first bytes gives the place before the later one; a byte behind the
// last letter gives the end. Without letters the line's own x is used, so the caret follows the
// alignment.
float TextLayout::CaretAt(int byte) const {
  if (set_->carets.empty()) return set_->lines.empty() ? 0 : set_->lines[0].x;
  for (auto& c : set_->carets)
    if (c.byte >= byte) return c.before;
  return set_->carets.back().after;
}

// The nearest caret wins, and on a tie the one offered first. The end of the text is offered too,
// since carets otherwise stand only before letters. Without carets the result is 0.
int TextLayout::ByteAt(float x) const {
  int best = 0;
  float nearest = FLT_MAX;
  auto offer = [&](int byte, float at) {
    if (std::abs(at - x) < nearest) nearest = std::abs(at - x), best = byte;
  };
  for (auto& c : set_->carets) offer(c.byte, c.before);
  if (!set_->carets.empty()) offer(set_->end, set_->carets.back().after);
  return best;
}
