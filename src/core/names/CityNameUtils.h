#pragma once
#include "engine/standard.h"

// Names of cities: invented Latin ones, and what is left of a name that a player types.
class CityNameUtils {
 public:
  static std::string GenerateCityRandomName();  // two words
  static std::string WithoutPunctuation(std::string_view text);
  static bool IsLongEnough(std::string_view name);  // more than two letters
  // Without punctuation; too short, an invented one takes its place.
  static std::string CityNameValidator(std::string_view text);
};
