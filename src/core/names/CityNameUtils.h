#pragma once
#include "engine/standard.h"

// Names of cities: invented Latin ones, and what is left of a name that a player types.
class CityNameUtils {
 public:
  static constexpr const char* TOO_SHORT_KEY = "CLAN_NAME_TOO_SHORT";
  static std::string GenerateCityRandomName();  // two of them
  static std::string WithoutPunctuation(std::string_view text);
  // Of a city or a clan: three letters, or two of a script in which each is a syllable or a word.
  static bool IsLongEnough(std::string_view name);
  // Without punctuation; too short, an invented one takes its place.
  static std::string CityNameValidator(std::string_view text);
};
