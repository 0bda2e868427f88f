/*
 * Invents two-word city names from a list of samples and checks names that were typed.
 * CityNameValidator trims the text, strips what is neither a word letter nor a blank, and falls
 * back to an invented name when too little is left. Length is counted in visible letters, not in
 * bytes.
 */
#include "core/names/CityNameUtils.h"

#include "core/names/MarkovNameGenerator.h"
#include "engine/base/letters.h"
#include "engine/base/plain_text.h"
#include "engine/files/from_files.h"

namespace {
// The whole file is one string; MarkovNameGenerator splits it at the commas. A missing file gives
// an empty string.
std::vector<std::string> LoadCityNames() { return {Assets::ReadText("names/Cities.txt").value_or("")}; }

bool IsBlank(char32_t letter) { return letter <= 0x20 || letter == 0xA0 || letter == 0x3000; }
// With those that others take for letters, or for signs: fillers, joiners, directions, variants and tags.
bool IsUnseen(char32_t letter) {
  static constexpr std::pair<char32_t, char32_t> UNSEEN[] = {
      {0x7F, 0x9F},     {0xAD, 0xAD},     {0x34F, 0x34F},   {0x61C, 0x61C},   {0x115F, 0x1160}, {0x1680, 0x1680},
      {0x17B4, 0x17B5}, {0x180B, 0x180F}, {0x2000, 0x200F}, {0x2028, 0x202F}, {0x205F, 0x206F}, {0x2800, 0x2800},
      {0x3164, 0x3164}, {0xFE00, 0xFE0F}, {0xFEFF, 0xFEFF}, {0xFFA0, 0xFFA0}, {0xFFF0, 0xFFFB}, {0xE0000, 0xE0FFF}};
  // Both ends of a range belong to it.
  return IsBlank(letter) ||
         std::ranges::any_of(UNSEEN, [&](auto& range) { return range.first <= letter && letter <= range.second; });
}
}  // namespace

std::string CityNameUtils::GenerateCityRandomName() {
  static FromFiles<std::vector<std::string>> names(LoadCityNames);
  // Three letters predict the next, and a word has at least five. Each call builds a new
  // generator, so nothing given earlier is remembered.
  auto word = [] { return Wuz::General::MarkovNameGenerator(*names, 3, 5).NextName(); };
  std::string first = word();
  return first + " " + word();
}

std::string CityNameUtils::WithoutPunctuation(std::string_view text) {
  std::u32string name = ToLetters(text);
  std::erase_if(name, [](char32_t letter) { return !IsWordLetter(letter) && !IsBlank(letter); });
  return ToUtf8(name);
}
bool CityNameUtils::IsLongEnough(std::string_view name) {
  constexpr char32_t SYLLABLES = 0x2E80;  // from here on a letter is one, or a word: 東京 is as long as Roma
  int length = 0;
  // Blanks count for nothing, so "A B" has length 2 and is too short, while 東京 has 4.
  for (char32_t letter : ToLetters(name)) length += IsUnseen(letter) ? 0 : letter < SYLLABLES ? 1 : 2;
  return length > 2;
}
std::string CityNameUtils::CityNameValidator(std::string_view text) {
  std::string name = WithoutPunctuation(Trim(text));
  return IsLongEnough(name) ? name : GenerateCityRandomName();
}
