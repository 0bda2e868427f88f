/*
 * Reads UTF-8 one letter at a time and sorts single code points by fixed ranges and lists. The
 * small tests in the unnamed namespace feed the two questions about neighbours, whether a line may
 * break between them and whether a phrase ends there. Nothing here keeps state, so the calls need
 * no order; the place in the text belongs to the caller of NextLetter.
 */
#include "engine/paint/letters.h"

namespace {
bool Within(char32_t c, std::initializer_list<std::pair<char32_t, char32_t>> ranges) {
  for (auto [first, last] : ranges)
    if (c >= first && c <= last) return true;
  return false;
}
bool OneOf(char32_t c, std::u32string_view set) { return set.find(c) != set.npos; }

// Scripts that break between any two letters.
bool IsIdeographic(char32_t c) {
  // The first comparison spares Latin text the walk through the ranges, so it must not lie above
  // the lowest range.
  return c >= 0x2E80 && Within(c, {{0x2E80, 0x30FF},
                                   {0x3100, 0x312F},
                                   {0x31A0, 0x4DBF},
                                   {0x4E00, 0x9FFF},
                                   {0xF900, 0xFAFF},
                                   {0xFE30, 0xFE4F},
                                   {0xFF00, 0xFF60},
                                   {0xFFE0, 0xFFE6},
                                   {0x20000, 0x3FFFF}});
}
bool MayNotBegin(char32_t c) {
  return OneOf(c,
               U"、。，．・：；？！゛゜ヽヾゝゞ々ー）］｝〕〉》」』】〙〗〟｠»％℃"
               U"ァィゥェォッャュョヮヵヶぁぃぅぇぉっゃゅょゎゕゖ!?,.:;)]}%…‥’”");
}
bool MayNotEnd(char32_t c) { return OneOf(c, U"（［｛〔〈《「『【〘〖〝‘“｟«([{$￥＄#¿¡"); }
// Setting bit 32 folds capitals onto small letters, and what lies below 'a' wraps to a huge
// unsigned number, so one comparison checks both ends: 'Q' gives 113 - 97 = 16, while '5' wraps
// and fails.
bool IsLetter(char32_t c) { return (c | 32) - 'a' < 26u || (c >= 0xC0 && c != 0xD7 && c != 0xF7 && c < 0x2000); }
}  // namespace

char32_t NextLetter(std::string_view text, size_t& at) {
  auto byte = [&](size_t i) -> uint8_t { return i < text.size() ? uint8_t(text[i]) : 0; };
  // The place moves on before anything is checked, so a bad letter uses up exactly one byte and a
  // loop over the text cannot stall. Bytes past the end read as 0, which continues no sequence.
  uint8_t lead = byte(at++);
  if (lead < 0x80) return lead;
  int more = lead >= 0xF0 && lead < 0xF5 ? 3 : lead >= 0xE0 && lead < 0xF0 ? 2 : lead >= 0xC2 && lead < 0xE0 ? 1 : 0;
  if (!more) return 0xFFFD;
  // Keeps the payload bits of the lead. For E2 82 AC that is 2, then 0x82, then 0x20AC, the euro
  // sign.
  char32_t c = lead & (0x3F >> more);
  for (int k = 0; k < more; ++k) {
    if ((byte(at + k) & 0xC0) != 0x80) return 0xFFFD;
    c = c << 6 | (byte(at + k) & 0x3F);
  }
  // Refuses forms longer than needed, surrogates and what lies beyond Unicode. E0 80 80 comes to 0
  // and is refused, and its two other bytes then read as bad letters of their own.
  if (c < (more == 2 ? 0x800u : more == 3 ? 0x10000u : 0x80u) || (c >= 0xD800 && c < 0xE000) || c > 0x10FFFF)
    return 0xFFFD;
  at += more;
  return c;
}

bool IsSpace(char32_t c) { return c == ' ' || c == '\t' || c == 0x3000 || c == 0x200B || (c >= 0x2000 && c <= 0x2006); }

bool IsEuropean(char32_t c) {
  return (c | 32) - 'a' < 26u ||
         (Within(c, {{0xC0, 0x24F}, {0x370, 0x52F}, {0x1E00, 0x1FFF}}) && c != 0xD7 && c != 0xF7);
}

bool IsInvisible(char32_t c) {
  if (c < 0x600) return c == 0xAD;
  return c == 0x61C || c == 0xFEFF ||
         Within(c, {{0x200B, 0x200F}, {0x202A, 0x202E}, {0x2060, 0x206F}, {0xFE00, 0xFE0F}, {0xE0000, 0xE0FFF}});
}

bool IsRightToLeft(char32_t c) {
  return c >= 0x590 && Within(c, {{0x590, 0x8FF},
                                  {0x200F, 0x200F},
                                  {0x202B, 0x202B},
                                  {0x202E, 0x202E},
                                  {0x2067, 0x2067},
                                  {0xFB1D, 0xFDFF},
                                  {0xFE70, 0xFEFC},
                                  {0x10800, 0x10FFF},
                                  {0x1E800, 0x1EFFF}});
}

// Joiners, variation selectors and skin tones count as marks too, which keeps a line from breaking
// before them within an emoji.
bool IsMark(char32_t c) {
  return c >= 0x300 && Within(c, {{0x300, 0x36F},
                                  {0x483, 0x489},
                                  {0x591, 0x5BD},
                                  {0x610, 0x61A},
                                  {0x64B, 0x65F},
                                  {0x670, 0x670},
                                  {0x6D6, 0x6DC},
                                  {0x6DF, 0x6E4},
                                  {0x6E7, 0x6E8},
                                  {0x6EA, 0x6ED},
                                  {0x1AB0, 0x1AFF},
                                  {0x20D0, 0x20F0},
                                  {0x3099, 0x309A},
                                  {0x200D, 0x200D},
                                  {0xFE00, 0xFE0F},
                                  {0x1F3FB, 0x1F3FF}});
}

bool MayBreakBetween(char32_t before, char32_t after) {
  if (IsMark(after) || IsSpace(after)) return false;
  if (IsSpace(before) || before == 0xAD) return true;
  // Must come before the ideographic rule, which allows a break unless a list forbids it.
  if (before == 0xA0 || after == 0xA0 || before == 0x202F || after == 0x202F || before == 0x2060 || after == 0x2060)
    return false;
  if (IsIdeographic(before) || IsIdeographic(after)) return !MayNotBegin(after) && !MayNotEnd(before);
  // "long-range", "Hit/Miss", but not "-86" or "1-2".
  return (before == '-' || before == '/' || before == 0x2010 || before == 0x2013 || before == 0x2014) &&
         IsLetter(after);
}

// Does not ask whether a line may break there: for 。 before 」 this says yes, but MayBreakBetween
// says no.
bool PhraseEndsBetween(char32_t before, char32_t after) {
  if (IsSpace(before) || (!IsIdeographic(before) && !IsIdeographic(after))) return true;
  if (OneOf(before, U"、。，；：！？…）」』】") || MayNotEnd(after)) return true;
  // Particles and endings are in hiragana; what follows in another script begins anew, except after a polite prefix
  // and within words of two verbs, whose first one ends in such a letter: 受け取る, 贈り物.
  auto isHiragana = [](char32_t c) { return c >= 0x3041 && c <= 0x309F; };
  return isHiragana(before) && !isHiragana(after) && !OneOf(before, U"おごけりちきみびぎえげれせめべ");
}

Capital ToCapital(char32_t c, std::string_view language) {
  if (c < 0x80) {
    if (c == 'i' && language == "TR") return {0x130};
    return {c >= 'a' && c <= 'z' ? c - 32 : c};
  }
  if (c == 0xDF) return {'S', 'S'};
  if (c == 0xFF) return {0x178};
  // The division sign lies among the small letters and would become a multiplication sign below.
  if (c == 0xB5 || c == 0xF7) return {c};
  if (c >= 0xE0 && c <= 0xFE) return {c - 32};
  // Must come before the pairs, where clearing the low bit would give the dotted capital 0x130.
  if (c == 0x131) return {'I'};
  if (Within(c, {{0x100, 0x137},
                 {0x14A, 0x177},
                 {0x1E00, 0x1E95},
                 {0x1EA0, 0x1EFF},
                 {0x460, 0x481},
                 {0x48A, 0x4BF},
                 {0x4D0, 0x52F}}))
    return {c & ~char32_t(1)};
  // In these ranges the capital is the odd one of a pair: 0x13A becomes 0x139, and 0x139 stays.
  if (Within(c, {{0x139, 0x148}, {0x179, 0x17E}, {0x4C1, 0x4CE}})) return {c % 2 ? c : c - 1};
  if (c == 0x3AC) return {0x386};
  if (c >= 0x3AD && c <= 0x3AF) return {c - 37};
  // The final sigma shares its capital with the common one; 32 less would miss it by one.
  if (c == 0x3C2) return {0x3A3};
  if (c >= 0x3B1 && c <= 0x3CB) return {c - 32};
  if (c == 0x3CC) return {0x38C};
  if (c == 0x3CD || c == 0x3CE) return {c - 63};
  if (c >= 0x430 && c <= 0x44F) return {c - 32};
  if (c >= 0x450 && c <= 0x45F) return {c - 80};
  return {c};
}
