#include "core/names/CityNameUtils.h"

#include "core/names/MarkovNameGenerator.h"
#include "engine/base/letters.h"
#include "engine/base/plain_text.h"
#include "engine/files/from_files.h"

namespace {
std::vector<std::string> LoadCityNames() { return {Assets::ReadText("names/Cities.txt").value_or("")}; }

bool IsBlank(char32_t letter) { return letter <= 0x20 || letter == 0xA0 || letter == 0x3000; }
// With those that others take for letters, or for signs.
bool IsUnseen(char32_t letter) {
  return IsBlank(letter) || (letter >= 0x2000 && letter <= 0x200F) || letter == 0x2800 || letter == 0x3164;
}
}  // namespace

std::string CityNameUtils::GenerateCityRandomName() {
  static FromFiles<std::vector<std::string>> names(LoadCityNames);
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
  for (char32_t letter : ToLetters(name)) length += IsUnseen(letter) ? 0 : letter < SYLLABLES ? 1 : 2;
  return length > 2;
}
std::string CityNameUtils::CityNameValidator(std::string_view text) {
  std::string name = WithoutPunctuation(Trim(text));
  return IsLongEnough(name) ? name : GenerateCityRandomName();
}
