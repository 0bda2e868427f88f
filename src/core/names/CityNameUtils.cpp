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

std::string CityNameUtils::CityNameValidator(std::string_view text) {
  std::u32string name = ToLetters(Trim(text));
  std::erase_if(name, [](char32_t letter) { return !IsWordLetter(letter) && !IsBlank(letter); });
  auto blanks = std::count_if(name.begin(), name.end(), IsBlank);
  return name.size() - size_t(blanks) > 2 ? ToUtf8(name) : GenerateCityRandomName();
}
