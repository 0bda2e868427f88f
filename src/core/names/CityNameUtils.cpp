#include "core/names/CityNameUtils.h"

#include "core/names/MarkovNameGenerator.h"
#include "engine/base/letters.h"
#include "engine/base/plain_text.h"
#include "engine/files/from_files.h"

namespace {
std::vector<std::string> LoadCityNames() { return {Assets::ReadText("names/Cities.txt").value_or("")}; }

bool IsBlank(char32_t letter) { return letter <= 0x20 || letter == 0xA0 || letter == 0x3000; }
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
  std::u32string letters = ToLetters(name);
  return letters.size() - size_t(std::count_if(letters.begin(), letters.end(), IsBlank)) > 2;
}
std::string CityNameUtils::CityNameValidator(std::string_view text) {
  std::string name = WithoutPunctuation(Trim(text));
  return IsLongEnough(name) ? name : GenerateCityRandomName();
}
