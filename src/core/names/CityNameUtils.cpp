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

// Whether it begins and ends as words of the samples do. What grew out of the middle of one reads like a misprint.
bool SoundsWhole(std::string_view name, const std::vector<std::string>& samples) {
  constexpr size_t BEGINNING = 3, ENDING = 2;
  std::u32string words = U",", letters = ToLetters(name);
  for (const std::string& sample : samples) words += ToLetters(sample) + U",";
  for (char32_t& letter : words) letter = IsBlank(letter) ? U',' : ToLower(letter);
  for (char32_t& letter : letters) letter = ToLower(letter);
  return letters.size() > BEGINNING && words.find(U"," + letters.substr(0, BEGINNING)) != words.npos &&
         words.find(letters.substr(letters.size() - ENDING) + U",") != words.npos;
}
}  // namespace

std::string CityNameUtils::GenerateCityRandomName() {
  static FromFiles<std::vector<std::string>> names(LoadCityNames);
  // Some cities of the list have two names, and what grows out of them may break off after a blank.
  auto word = [] {
    constexpr int TRIES = 200;
    Wuz::General::MarkovNameGenerator generator(*names, 3, 5);
    std::string name = generator.NextName();
    for (int i = 0; i < TRIES && (name.find(' ') != std::string::npos || !SoundsWhole(name, *names)); ++i)
      name = generator.NextName();
    return name;
  };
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
