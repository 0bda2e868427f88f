#pragma once
#include "engine/base/type.h"

// Texts of the game that every player reads otherwise from his next start on, until a new version has them.
struct CorrectedTexts {
  std::map<std::string, std::map<std::string, std::string>> texts;  // by key and language
  static void Open();
  DESCRIBED(CorrectedTexts)
};

// As players' devices take them: a packed table. ServerList prefers these two to those for any record.
std::string ToJson(const CorrectedTexts& corrected);
bool FromJson(const std::string& packed, CorrectedTexts& corrected, std::string* fault);
