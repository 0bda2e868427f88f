#include "engine/paint/text.h"

#include <cfloat>

#include "engine/paint/letters.h"
#include "engine/paint/recent.h"
#include "engine/paint/shape.h"
#include "engine/paint/text_set.h"

DESCRIBE(TextStyle) { FIELDS(font, size, colour, outline, outlineColour, shadowDown, shadow, lineHeight, capitals); }

namespace {
constexpr float SLACK = 0.01f;  // what a text may exceed its width by, for rounding

// A text whose letters are shaped; any width can be tried on it cheaply.
struct Prepared {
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

struct Piece {  // letters of one paragraph that stand on one line
  const Prepared::Paragraph* paragraph;
  int first, end;
  float width;
  const Shaped* tail = nullptr;  // an ellipsis or a hyphen
};

// A single letter that ends a line; kept, since every text may need it.
const Shaped* ShapeTail(char32_t c, const Font& font, bool rightToLeft) {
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

std::shared_ptr<const Prepared> Prepare(std::string_view text, const TextStyle& style, const TextFit& fit) {
  auto out = std::make_shared<Prepared>();
  out->markup = ReadMarkup(text, fit.rich, style.capitals, style.size);
  out->length = int(text.size());
  const Font& font = Font::Find(style.font);
  auto& letters = out->markup.letters;
  for (int at = 0, count = int(letters.size());;) {
    int end = at;
    while (end < count && letters[end].c != '\n') ++end;
    std::span<const Markup::Letter> part(letters.data() + at, letters.data() + end);
    auto& p = out->paragraphs.emplace_back();
    p.first = at;
    p.letters = part;
    // Figures and foreign words alone keep their own order: "+15%", "820 / 1,240", "Wow!".
    bool right = fit.rightToLeft && std::any_of(part.begin(), part.end(), [](auto& l) { return IsRightToLeft(l.c); });
    p.shaped = ShapeParagraph(part, out->markup, font, right);
    for (float a : p.shaped.advances) p.width += a;
    out->widest = std::max(out->widest, p.width);
    out->missing |= p.shaped.missing;
    if (end == count) break;
    at = end + 1;
  }
  out->ellipsis = ShapeTail(U'…', font, fit.rightToLeft);
  out->hyphen = ShapeTail('-', font, fit.rightToLeft);
  return out;
}

float WidthOf(const Shaped& tail) { return tail.advances.empty() ? 0 : tail.advances[0]; }

// Cuts all paragraphs into lines of at most that width, a share of the size. Returns whether no word was broken.
bool Wrap(const Prepared& text, float width, std::vector<Piece>& lines) {
  bool whole = true;
  lines.clear();
  for (auto& p : text.paragraphs) {
    int count = int(p.letters.size()), first = 0, lastBreak = 0;
    float used = 0, upToBreak = 0;
    auto end = [&](int at, int next, float length, bool hyphen) {
      while (at > first && IsSpace(p.letters[at - 1].c)) length -= p.shaped.advances[--at];
      lines.push_back({&p, first, at, length + (hyphen ? WidthOf(*text.hyphen) : 0), hyphen ? text.hyphen : nullptr});
      first = lastBreak = next;
      used -= upToBreak;
      upToBreak = 0;
    };
    for (int i = 0; i < count; ++i) {
      if (i > first && p.shaped.starts[i] && MayBreakBetween(p.letters[i - 1].c, p.letters[i].c)) {
        float with = used + (p.letters[i - 1].c == 0xAD ? WidthOf(*text.hyphen) : 0);
        if (with <= width + SLACK || IsSpace(p.letters[i - 1].c)) lastBreak = i, upToBreak = used;
      }
      used += p.shaped.advances[i];
      if (IsSpace(p.letters[i].c)) continue;
      while (used > width + SLACK && i > first) {
        if (lastBreak > first) {
          end(lastBreak, lastBreak, upToBreak, p.letters[lastBreak - 1].c == 0xAD);
          continue;
        }
        int at = i;  // a word wider than the line
        while (at > first + 1 && !p.shaped.starts[at]) --at;
        if (!p.shaped.starts[at]) break;
        upToBreak = 0;
        for (int k = first; k < at; ++k) upToBreak += p.shaped.advances[k];
        end(at, at, upToBreak, false);
        whole = false;
      }
    }
    float length = used;
    lines.push_back({&p, first, count, length});
  }
  return whole;
}

// Shortens a line until its ellipsis fits.
void Cut(Piece& line, const Prepared& text, float width) {
  line.tail = text.ellipsis;
  float tail = WidthOf(*text.ellipsis), length = 0;
  int end = line.first;
  for (int i = line.first; i < line.end; ++i) {
    if (length + line.paragraph->shaped.advances[i] + tail > width + SLACK) break;
    length += line.paragraph->shaped.advances[i];
    end = i + 1;
  }
  while (end > line.first && end < line.end && !line.paragraph->shaped.starts[end])
    length -= line.paragraph->shaped.advances[--end];
  while (end > line.first && IsSpace(line.paragraph->letters[end - 1].c))
    length -= line.paragraph->shaped.advances[--end];
  line.end = end;
  line.width = length + tail;
}

struct Fitted {
  std::vector<Piece> lines;
  float scale = 1;
  bool cut = false;
};

class Fitter {
 public:
  Fitter(const Prepared& text, const TextStyle& style, const TextFit& fit)
      : text_(text), fit_(fit), size_(style.size), smallest_(std::clamp(fit.smallest, 0.1f, 1.0f)) {
    for (auto& p : text.paragraphs) lineHeight_ = std::max({lineHeight_, p.shaped.lineHeight, style.lineHeight});
  }

  Fitted Fit() {
    if (fit_.width <= 0) return Plain(1);
    float needed = fit_.width / std::max(text_.widest * size_, 0.001f);
    bool single = text_.paragraphs.size() <= Most(1);
    if (single && needed >= 1 - SLACK / fit_.width) return Plain(1);
    // Few lines: first a smaller size, then more lines.
    size_t most = Most(smallest_);
    if (single && most <= FEW && needed >= smallest_) return Plain(needed);
    if (most == 1) return CutTo(1, Plain(smallest_));
    Fitted out;
    constexpr int STEPS = 4;
    for (int step = 0; step <= STEPS; ++step) {
      out.scale = 1 - (1 - smallest_) * float(step) / STEPS;
      bool whole = Wrap(text_, fit_.width / (size_ * out.scale), out.lines);
      if (whole && out.lines.size() <= Most(out.scale)) {
        if (fit_.align == Align::Middle) Balance(out);
        return out;
      }
      if (smallest_ == 1) break;
    }
    return CutTo(Most(out.scale), std::move(out));
  }

 private:
  static constexpr size_t FEW = 2;

  size_t Most(float scale) const {
    size_t most = fit_.lines > 0 ? size_t(fit_.lines) : SIZE_MAX;
    if (fit_.height <= 0) return most;
    return std::min(most, size_t(std::max(1.0f, (fit_.height + 1) / (lineHeight_ * size_ * scale))));
  }
  Fitted Plain(float scale) const {
    Fitted out;
    out.scale = scale;
    for (auto& p : text_.paragraphs) out.lines.push_back({&p, 0, int(p.letters.size()), p.width});
    return out;
  }
  Fitted CutTo(size_t most, Fitted out) const {
    float width = fit_.width / (size_ * out.scale);
    bool tooMany = out.lines.size() > most;
    if (tooMany) {
      out.lines.resize(most);
      out.lines.back().end = int(out.lines.back().paragraph->letters.size());
    }
    if (tooMany || out.lines.back().width > width + SLACK) {
      Cut(out.lines.back(), text_, width);
      out.cut = true;
    }
    return out;
  }
  // Lines in the middle look best when they are about equally long.
  void Balance(Fitted& out) const {
    size_t count = out.lines.size();
    if (count < 2 || count > 4) return;
    float high = fit_.width / (size_ * out.scale), low = high / 2;
    std::vector<Piece> trial;
    for (int i = 0; i < 5; ++i) {
      float width = (low + high) / 2;
      if (Wrap(text_, width, trial) && trial.size() == count) {
        high = width;
        std::swap(out.lines, trial);
      } else {
        low = width;
      }
    }
  }

  const Prepared& text_;
  const TextFit& fit_;
  float size_, smallest_, lineHeight_ = 0;
};

// The runs of a line from left to right.
void Reorder(std::vector<const Shaped::Run*>& runs) {
  int highest = 0, lowestOdd = 127;
  for (auto* r : runs) {
    highest = std::max(highest, r->level);
    if (r->level % 2) lowestOdd = std::min(lowestOdd, r->level);
  }
  for (int level = highest; level >= lowestOdd; --level)
    for (size_t i = 0; i < runs.size(); ++i) {
      size_t end = i;
      while (end < runs.size() && runs[end]->level >= level) ++end;
      if (end > i) std::reverse(runs.begin() + i, runs.begin() + end), i = end;
    }
}
}  // namespace

namespace {
class Setter {
 public:
  Setter(const Prepared& text, const TextStyle& style, const TextFit& fit, TextLayout::Set& out)
      : text_(text), fit_(fit), out_(out), lineHeight_(style.lineHeight) {
    capitals_ = Font::Find(style.font).Main().CapitalHeight();
  }

  void Place(const Fitted& fitted, float size) {
    for (const Piece& line : fitted.lines) out_.size.x = std::max(out_.size.x, line.width * size);
    float room = fit_.width > 0 ? fit_.width : out_.size.x;
    for (const Piece& line : fitted.lines) {
      const Shaped& shaped = line.paragraph->shaped;
      float height = (lineHeight_ > 0 ? std::max(lineHeight_, shaped.lineHeight) : shaped.lineHeight) * LargestOn(line);
      float width = line.width * size;
      float free = room - width;
      bool right = fit_.align != Align::Middle && (fit_.align == Align::End) != fit_.rightToLeft;
      float x = fit_.align == Align::Middle ? free / 2 : right ? free : 0;
      float middle = out_.size.y + height * size / 2;
      out_.lines.push_back({ByteOf(line), line.paragraph->first + line.first, x, middle, width});
      PlaceLine(line, x, middle + capitals_ * size / 2, size);
      out_.size.y += height * size;
    }
  }

 private:
  static float LargestOn(const Piece& line) {
    float largest = 0;
    for (auto& r : line.paragraph->shaped.runs)
      if (r.first < line.end && r.end > line.first) largest = std::max(largest, r.size);
    return largest > 0 ? largest : 1;
  }
  int ByteOf(const Piece& line) const {
    auto letters = line.paragraph->letters;
    if (line.first < int(letters.size())) return letters[line.first].byte;
    size_t next = size_t(line.paragraph->first + line.first);  // an empty line begins at its line feed
    return next < text_.markup.letters.size() ? text_.markup.letters[next].byte : text_.length;
  }

  void PlaceLine(const Piece& line, float x, float baseline, float size) {
    const Shaped& shaped = line.paragraph->shaped;
    std::vector<const Shaped::Run*> runs;
    for (auto& r : shaped.runs)
      if (r.first < line.end && r.end > line.first) runs.push_back(&r);
    Reorder(runs);
    float pen = x;
    bool first = out_.lines.size() == 1;
    if (line.tail && shaped.level) PlaceTail(*line.tail, pen, baseline, size);
    for (auto* run : runs) {
      float start = pen;
      for (int g = run->firstGlyph; g < run->endGlyph; ++g) {
        const Shaped::Glyph& glyph = shaped.glyphs[g];
        if (glyph.letter < line.first || glyph.letter >= line.end) continue;
        const Markup::Span& span = text_.markup.spans[line.paragraph->letters[glyph.letter].span];
        if (!glyph.face)
          out_.glyphs.push_back(
              {nullptr, uint32_t(span.icon), pen, baseline - capitals_ * size / 2, size * run->size, -1});
        else
          out_.glyphs.push_back(
              {glyph.face, glyph.id, pen + glyph.x * size, baseline - glyph.y * size, size * run->size, span.colour});
        pen += glyph.advance * size;
      }
      if (first) PlaceCarets(line, *run, start, pen, size);
    }
    if (line.tail && !shaped.level) PlaceTail(*line.tail, pen, baseline, size);
    if (first)
      std::stable_sort(out_.carets.begin(), out_.carets.end(), [](auto& a, auto& b) { return a.byte < b.byte; });
  }
  void PlaceTail(const Shaped& tail, float& pen, float baseline, float size) {
    for (auto& g : tail.glyphs) {
      out_.glyphs.push_back({g.face, g.id, pen + g.x * size, baseline - g.y * size, size, -1});
      pen += g.advance * size;
    }
  }
  void PlaceCarets(const Piece& line, const Shaped::Run& run, float left, float right, float size) {
    bool backwards = run.level % 2;
    float x = backwards ? right : left;
    for (int i = std::max(run.first, line.first); i < std::min(run.end, line.end); ++i) {
      float next = x + (backwards ? -1 : 1) * line.paragraph->shaped.advances[i] * size;
      out_.carets.push_back({line.paragraph->letters[i].byte, x, next});
      x = next;
    }
  }

  const Prepared& text_;
  const TextFit& fit_;
  TextLayout::Set& out_;
  float lineHeight_, capitals_;
};

Recent<std::shared_ptr<const Prepared>>& PreparedTexts() {
  static Recent<std::shared_ptr<const Prepared>> texts(2000);
  return texts;
}
Recent<std::shared_ptr<const TextLayout::Set>>& Layouts() {
  static Recent<std::shared_ptr<const TextLayout::Set>> layouts(4000);
  return layouts;
}

template <class T>
void Append(std::string& key, const T& value) {
  key.append(reinterpret_cast<const char*>(&value), sizeof value);
}
}  // namespace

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
  Append(key, fit.rich ? style.size : 0.0f);
  key += char(style.capitals + 2 * fit.rightToLeft + 4 * fit.rich);
  size_t shaping = key.size();
  Append(key, style.size);
  Append(key, style.lineHeight);
  Append(key, fit.width);
  Append(key, fit.height);
  Append(key, fit.lines);
  Append(key, fit.smallest);
  Append(key, fit.align);
  if (auto* known = Layouts().Find(key)) {
    set_ = *known;
    return;
  }
  std::string_view preparedKey = std::string_view(key).substr(0, shaping);
  std::shared_ptr<const Prepared> prepared;
  if (auto* known = PreparedTexts().Find(preparedKey))
    prepared = *known;
  else
    prepared = PreparedTexts().Add(std::string(preparedKey), Prepare(text, style, fit));
  auto set = std::make_shared<Set>();
  Fitted fitted = Fitter(*prepared, style, fit).Fit();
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
bool TextLayout::WasCut() const { return set_->cut; }
bool TextLayout::HasMissingGlyphs() const { return set_->missing; }
const std::string& TextLayout::Source() const { return set_->source; }

float TextLayout::CaretAt(int byte) const {
  if (set_->carets.empty()) return set_->lines.empty() ? 0 : set_->lines[0].x;
  for (auto& c : set_->carets)
    if (c.byte >= byte) return c.before;
  return set_->carets.back().after;
}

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
