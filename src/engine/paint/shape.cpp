/*
 * Turns one paragraph of marked-up letters into placed glyphs. ShapeParagraph finds the direction
 * levels with FriBidi, chooses a face for each letter and cuts the text into runs wherever face,
 * level or setting changes. HarfBuzz shapes each run when it is closed, and icons become glyphs
 * without a face. Advances and starts are kept by letter index over the whole paragraph, and in
 * the end shared glyphs have their width spread over their letters.
 */
#include "engine/paint/shape.h"

#include <fribidi.h>
#include <hb.h>

#include "engine/paint/letters.h"

namespace {
constexpr float UNITS_AN_EM = 65536;
constexpr float ICON_ADVANCE = 1.2f;

// The first face that has all European letters of the text; the one that lacks fewest where none has.
Face& ChooseEuropean(std::span<const Markup::Letter> letters, const Font& font) {
  Face* best = nullptr;
  int fewest = INT32_MAX;
  for (auto& face : font.faces) {
    // Faces that do not serve the current language or do not exist are passed over; if that leaves
    // none, the font's main face is used.
    if (!face->Serves(TextLanguage()) || !face->Exists()) continue;
    int lacking = 0;
    for (auto& l : letters) lacking += IsEuropean(l.c) && !face->Has(l.c);
    // Ties go to the earlier face: with 2, 1 and 1 letters lacking, the second is chosen.
    if (lacking >= fewest) continue;
    best = face.get();
    fewest = lacking;
    if (!lacking) break;
  }
  return best ? *best : font.Main();
}

// Chooses faces letter by letter and remembers the last one, so letters must be asked for in text
// order. It refers to the font's faces and must not outlive them.
class FaceChoice {
 public:
  FaceChoice(std::span<const Markup::Letter> letters, const Font& font)
      : font_(font), european_(ChooseEuropean(letters, font)), last_(&european_) {}
  Face& For(char32_t c, bool& missing) {
    if (c == ICON_LETTER) return european_;
    // Spaces, marks and invisible letters stay with the face before them, so that they do not cut
    // a run in two. A tab is looked up as a space because Drawn turns it into one.
    if (IsInvisible(c) || ((IsSpace(c) || IsMark(c) || c == 0xA0) && last_->Has(c == '\t' ? ' ' : c))) return *last_;
    if (european_.Has(c)) return *(last_ = &european_);
    for (auto& face : font_.faces)
      if (face->Serves(TextLanguage()) && face->Has(c)) return *(last_ = face.get());
    // Only ever set, never reset, so one missing letter marks the whole paragraph.
    missing = true;
    return european_;
  }

 private:
  const Font& font_;
  Face& european_;
  Face* last_;
};

std::vector<FriBidiLevel> FindLevels(std::span<const Markup::Letter> letters, bool rightToLeft) {
  std::vector<FriBidiLevel> levels(letters.size(), rightToLeft);
  // Plain left-to-right text needs no FriBidi; all its levels are already 0.
  if (!rightToLeft && std::none_of(letters.begin(), letters.end(), [](auto& l) { return IsRightToLeft(l.c); }))
    return levels;
  std::vector<FriBidiChar> text(letters.size());
  for (size_t i = 0; i < text.size(); ++i) text[i] = letters[i].c;
  std::vector<FriBidiCharType> types(text.size());
  std::vector<FriBidiBracketType> brackets(text.size());
  int count = int(text.size());
  fribidi_get_bidi_types(text.data(), count, types.data());
  fribidi_get_bracket_types(text.data(), count, types.data(), brackets.data());
  FriBidiParType direction = rightToLeft ? FRIBIDI_PAR_RTL : FRIBIDI_PAR_LTR;
  [[maybe_unused]] auto highest =
      fribidi_get_par_embedding_levels_ex(types.data(), brackets.data(), count, &direction, levels.data());
  // Spaces at the end take the paragraph's own level, whatever the words before them had.
  for (int i = count - 1; i >= 0 && IsSpace(letters[i].c); --i) levels[i] = rightToLeft;
  return levels;
}

// One buffer serves all runs, so a run's results must be read out before the next call clears
// them.
hb_buffer_t* Buffer() {
  static hb_buffer_t* buffer = hb_buffer_create();
  hb_buffer_clear_contents(buffer);
  return buffer;
}

hb_language_t ShapingLanguage() {
  static std::string code;
  static hb_language_t language = HB_LANGUAGE_INVALID;
  if (code != TextLanguage()) {
    code = TextLanguage();
    language = hb_language_from_string(code.c_str(), -1);
  }
  return language;
}

// Tints and frames of pictures, and pictures newer than the font, leave no box behind in names and letters.
char32_t Drawn(char32_t c, Face& face) {
  constexpr char32_t KEYCAP = 0x20E3, NOTHING = 0x2060;
  if (c == '\t') return ' ';
  bool isPicture = c == KEYCAP || (c >= 0x1F000 && c < 0x20000);
  // The letter is replaced rather than dropped: without a glyph of its own it would count in
  // SpreadLigatures as part of the letter before it.
  return isPicture && !face.Has(c) ? NOTHING : c;
}

void ShapeRun(Shaped& out, std::span<const Markup::Letter> letters, Shaped::Run& run, Face& face) {
  run.firstGlyph = int(out.glyphs.size());
  hb_buffer_t* buffer = Buffer();
  // The index in the paragraph goes in as the cluster, and comes back with each glyph to tell
  // which letter it belongs to.
  for (int i = run.first; i < run.end; ++i) hb_buffer_add(buffer, Drawn(letters[i].c, face), unsigned(i));
  hb_buffer_set_content_type(buffer, HB_BUFFER_CONTENT_TYPE_UNICODE);
  hb_buffer_set_direction(buffer, run.level % 2 ? HB_DIRECTION_RTL : HB_DIRECTION_LTR);
  hb_buffer_set_language(buffer, ShapingLanguage());
  // Fills in only what is still unset, here the script; direction and language are kept.
  hb_buffer_guess_segment_properties(buffer);
  if (face.Shaper()) hb_shape(face.Shaper(), buffer, nullptr, 0);
  unsigned count = 0;
  const hb_glyph_info_t* infos = hb_buffer_get_glyph_infos(buffer, &count);
  const hb_glyph_position_t* places = hb_buffer_get_glyph_positions(buffer, &count);
  // Without a shaper the buffer still holds plain letters, which must not be taken for glyphs; the
  // run stays empty.
  if (!face.Shaper()) count = 0;
  for (unsigned i = 0; i < count; ++i) {
    // Glyphs without width, such as most marks, get no extra space. At size 20 an advance of 32768
    // with 0.02 apart gives (0.5 + 0.02) * 20 = 10.4.
    float apart = places[i].x_advance > 0 ? face.GetUse().apart : 0;
    float advance = (float(places[i].x_advance) / UNITS_AN_EM + apart) * run.size;
    int letter = int(infos[i].cluster);
    out.glyphs.push_back({&face, infos[i].codepoint, float(places[i].x_offset) / UNITS_AN_EM * run.size,
                          float(places[i].y_offset) / UNITS_AN_EM * run.size, advance, letter});
    // Added up, since one letter may yield several glyphs.
    out.advances[letter] += advance;
    out.starts[letter] = true;
  }
  run.endGlyph = int(out.glyphs.size());
}

// Letters that share a glyph share its width, so that a caret can stand between them.
void SpreadLigatures(Shaped& out, std::span<const Markup::Letter> letters) {
  int count = int(letters.size());
  for (int i = 0; i < count;) {
    int end = i + 1, bases = 1;
    for (; end < count && !out.starts[end]; ++end) bases += !IsMark(letters[end].c);
    if (bases > 1) {
      // An "ffi" glyph 18 wide gives each of its letters 6; marks inside such a group get 0. A
      // single base with its marks is left alone.
      float share = out.advances[i] / float(bases);
      for (int k = i; k < end; ++k) out.advances[k] = k == i || !IsMark(letters[k].c) ? share : 0;
    }
    i = end;
  }
}
}  // namespace

Shaped ShapeParagraph(std::span<const Markup::Letter> letters, const Markup& markup, const Font& font,
                      bool rightToLeft) {
  Shaped out;
  out.level = rightToLeft;
  out.advances.resize(letters.size());
  out.starts.resize(letters.size());
  out.lineHeight = font.Main().LineHeight();
  auto levels = FindLevels(letters, rightToLeft);
  FaceChoice plain(letters, font);
  std::optional<FaceChoice> bold;
  Face* face = nullptr;
  // Closes and shapes the open run with the current face, so it must be called before face
  // changes. The first call finds no run and does nothing.
  auto finish = [&](int end) {
    if (out.runs.empty()) return;
    Shaped::Run& run = out.runs.back();
    run.end = end;
    out.lineHeight = std::max(out.lineHeight, face->GetUse().lines);
    out.largest = std::max(out.largest, run.size);
    if (letters[run.first].c != ICON_LETTER) return ShapeRun(out, letters, run, *face);
    run.firstGlyph = int(out.glyphs.size());
    out.advances[run.first] = ICON_ADVANCE * run.size;
    out.starts[run.first] = true;
    out.glyphs.push_back({nullptr, 0, 0, 0, ICON_ADVANCE * run.size, run.first});
    run.endGlyph = run.firstGlyph + 1;
  };
  for (int i = 0; i < int(letters.size()); ++i) {
    const Markup::Span& span = markup.spans[letters[i].span];
    // Made at the first bold letter, but from all letters, so its European face suits the whole
    // paragraph.
    if (span.bold && !bold) bold.emplace(letters, font.Bold());
    Face& next = (span.bold ? *bold : plain).For(letters[i].c, out.missing);
    bool goesOn = i > 0 && &next == face && levels[i] == levels[i - 1] &&
                  span.SetsAlike(markup.spans[letters[i - 1].span]) && span.icon < 0;
    if (goesOn) continue;
    finish(i);
    face = &next;
    out.runs.push_back({i, i, levels[i], 0, 0, span.size});
  }
  finish(int(letters.size()));
  // Has to wait until the last run is shaped, as it reads the starts of the whole paragraph.
  SpreadLigatures(out, letters);
  return out;
}
