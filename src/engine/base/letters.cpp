/*
 * Changes case, builds sort keys and tells word letters from others, one code point at a time.
 * Whole texts are decoded by ToLetters, changed letter by letter and encoded again by ToUtf8. Case
 * comes from one locale kept for the whole run, decomposition and categories from HarfBuzz.
 */
#include "engine/base/letters.h"

#include <hb.h>
#include <locale.h>
#include <wctype.h>

#include "engine/base/utf8.h"

namespace {
locale_t AllScripts() {
  // newlocale gives null where the system lacks this locale; the case functions then return the
  // letter unchanged.
  static const locale_t locale = newlocale(LC_CTYPE_MASK, "C.UTF-8", nullptr);
  return locale;
}
}  // namespace

std::u32string ToLetters(std::string_view utf8) {
  // The loop below reads as many bytes as the first one announces, without looking for the end, so
  // it depends on this repair.
  std::string sound = RepairUtf8(utf8);
  std::u32string letters;
  for (size_t i = 0; i < sound.size();) {
    unsigned char first = sound[i++];
    int more = first >= 0xF0 ? 3 : first >= 0xE0 ? 2 : first >= 0xC0 ? 1 : 0;
    // The shifted mask leaves the bits that belong to the letter: for C3 96, C3 & 1F is 3, and 3
    // << 6 | 16 gives D6, which is "Ö".
    char32_t letter = more ? first & (0x3F >> more) : first;
    for (; more > 0; --more) letter = letter << 6 | (sound[i++] & 0x3F);
    letters += letter;
  }
  return letters;
}

std::string ToUtf8(std::u32string_view letters) {
  std::string text;
  for (char32_t letter : letters) AppendUtf8(text, letter);
  return text;
}

char32_t ToUpper(char32_t letter) { return AllScripts() ? towupper_l(wint_t(letter), AllScripts()) : letter; }
char32_t ToLower(char32_t letter) { return AllScripts() ? towlower_l(wint_t(letter), AllScripts()) : letter; }

std::string ToUpperCase(std::string_view text) {
  std::u32string letters = ToLetters(text);
  std::transform(letters.begin(), letters.end(), letters.begin(), ToUpper);
  return ToUtf8(letters);
}
std::string ToLowerCase(std::string_view text) {
  std::u32string letters = ToLetters(text);
  std::transform(letters.begin(), letters.end(), letters.begin(), ToLower);
  return ToUtf8(letters);
}

std::string ToSortKey(std::string_view text) {
  hb_unicode_funcs_t* unicode = hb_unicode_funcs_get_default();
  std::u32string letters = ToLetters(text);
  for (char32_t& letter : letters) {
    hb_codepoint_t bare = 0, mark = 0;
    // Each call splits off one mark, so letters with several need the loop: "Ỗ" becomes "Ô", then
    // "O". A part that is no such mark ends it, which keeps Korean syllables whole.
    while (hb_unicode_decompose(unicode, letter, &bare, &mark) &&
           hb_unicode_general_category(unicode, mark) == HB_UNICODE_GENERAL_CATEGORY_NON_SPACING_MARK)
      letter = bare;
    letter = ToLower(letter);
  }
  return ToUtf8(letters);
}

bool IsWordLetter(char32_t letter) {
  switch (hb_unicode_general_category(hb_unicode_funcs_get_default(), letter)) {
    case HB_UNICODE_GENERAL_CATEGORY_LOWERCASE_LETTER:
    case HB_UNICODE_GENERAL_CATEGORY_UPPERCASE_LETTER:
    case HB_UNICODE_GENERAL_CATEGORY_TITLECASE_LETTER:
    case HB_UNICODE_GENERAL_CATEGORY_MODIFIER_LETTER:
    case HB_UNICODE_GENERAL_CATEGORY_OTHER_LETTER:
    case HB_UNICODE_GENERAL_CATEGORY_NON_SPACING_MARK:
    case HB_UNICODE_GENERAL_CATEGORY_SPACING_MARK:
    case HB_UNICODE_GENERAL_CATEGORY_DECIMAL_NUMBER:
    case HB_UNICODE_GENERAL_CATEGORY_CONNECT_PUNCTUATION:
      return true;
    default:
      return false;
  }
}
