#pragma once
#include "core/tables/CSVReader.h"
#include "engine/base/type.h"

// A table whose header names its columns, read cell by cell. Rows count from 0 below the header; keys may be written in
// any case. What is missing or cannot be read is logged when asked, and reads as empty, 0 or false.
class CSVDictionary {
 public:
  CSVDictionary(std::string_view csvText, std::string csvName, int startIndex = 0, char separator = '\0');

  std::string GetString(const std::string& key, int index, bool showError = true) const;
  int GetInt(const std::string& key, int index, bool showError = true) const;
  float GetFloat(const std::string& key, int index, bool showError = true) const;  // 1,5 is 1.5
  float GetFloatWithoutCommaConversion(const std::string& key, int index, bool showError = true) const;
  bool GetBool(const std::string& key, int index, bool showError = true) const;
  // Throws where no such value exists.
  template <class T>
  T GetEnum(const std::string& key, int index, bool showError = true) const {
    return static_cast<T>(GetEnum(TypeOf<T>(), key, index, showError));
  }

  int valuesLength() const;  // rows
  int entriesCount() const { return int(dictionary.size()); }

  CSVReader::Dictionary dictionary;
  std::string csvName;

 private:
  int64_t GetEnum(const Type& type, const std::string& key, int index, bool showError) const;
  template <class T>
  T GetNumber(const char* kind, const std::string& key, int index, std::string cell, bool showError) const;
};
