#pragma once
#include "engine/standard.h"

// What a text needs to know about single letters.

// Reads one letter of UTF-8 at a byte and moves on; bad bytes read as U+FFFD, one each.
char32_t NextLetter(std::string_view text, size_t& at);

bool IsSpace(char32_t c);        // where a line may end and the blank vanishes
bool IsEuropean(char32_t c);     // a Latin, Greek or Cyrillic letter
bool IsInvisible(char32_t c);    // direction marks, joiners, soft hyphens
bool IsRightToLeft(char32_t c);  // Hebrew or Arabic script
bool IsMark(char32_t c);         // belongs to the letter before it
bool MayBreakBetween(char32_t before, char32_t after);
// Scripts without spaces: whether a phrase ends there, as far as the letters tell. Others break between words anyway.
bool PhraseEndsBetween(char32_t before, char32_t after);

// The capital form, in the current language; two letters for the German sharp s.
struct Capital {
  char32_t first, second = 0;
};
Capital ToCapital(char32_t c, std::string_view language);
