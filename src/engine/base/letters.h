#pragma once
#include "engine/standard.h"

// Single letters of all scripts, whatever the machine's language.
std::u32string ToLetters(std::string_view utf8);  // broken bytes read as U+FFFD
std::string ToUtf8(std::u32string_view letters);
char32_t ToUpper(char32_t letter);
char32_t ToLower(char32_t letter);
std::string ToUpperCase(std::string_view text);
std::string ToLowerCase(std::string_view text);
std::string ToSortKey(std::string_view text);  // in small letters without their marks: "Ö" stands with "o"
// A letter, a mark on one, a decimal digit, or an underscore and its kin.
bool IsWordLetter(char32_t letter);
