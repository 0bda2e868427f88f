/*
 * Reads typed values out of a table that the reader has split into columns. Each getter fetches
 * the cell as text through GetString, which deals with missing columns and rows, and then converts
 * it. A failed lookup comes back as empty text, which the number and bool getters take as 0 or
 * false without a second error.
 */
#include "core/tables/CSVDictionary.h"

#include <stdexcept>

#include "engine/base/letters.h"
#include "engine/base/log.h"
#include "engine/base/plain_text.h"

CSVDictionary::CSVDictionary(std::string_view csvText, std::string name, int startIndex, char separator)
    : dictionary(CSVReader::SplitCsvDictionary(csvText, startIndex, false, separator)), csvName(std::move(name)) {}

// The first column can speak for the others, because the reader gives each column an entry for
// every row below the header.
int CSVDictionary::valuesLength() const { return dictionary.empty() ? 0 : int(dictionary.begin()->second.size()); }

std::string CSVDictionary::GetString(const std::string& asked, int index, bool showError) const {
  // The reader stores its keys in upper case, so the lookup has to match.
  std::string key = ToUpperCase(asked);
  auto column = dictionary.find(key);
  if (column == dictionary.end()) {
    if (showError) Log::Error("ERROR PARSING STRING  '{0}': doesn't exist in file {1}", key, csvName);
    return "";
  }
  auto& cells = column->second;
  // A cell that a short row lacks reads as empty, without an error.
  if (index >= 0 && size_t(index) < cells.size()) return cells[size_t(index)].value_or("");
  if (showError)
    Log::Error("ERROR PARSING STRING '{0}': index {1} out of range [{2} entries]", key, index, cells.size());
  return "";
}

template <class T>
T CSVDictionary::GetNumber(const char* kind, const std::string& key, int index, std::string cell,
                           bool showError) const {
  T number{};
  // Empty text counts as 0 and is no error; GetString has already logged a missing cell.
  if (cell.empty() || ReadNumber(Trim(cell), number)) return number;
  if (showError) Log::Error("ERROR PARSING {0} '{1}': {2} in {3} [index {4}]", kind, key, cell, csvName, index);
  return {};
}

int CSVDictionary::GetInt(const std::string& key, int index, bool showError) const {
  return GetNumber<int>("INT", key, index, GetString(key, index, showError), showError);
}

float CSVDictionary::GetFloat(const std::string& key, int index, bool showError) const {
  std::string cell = GetString(key, index, showError);
  // Has to happen before parsing; the other float getter leaves the comma in.
  std::replace(cell.begin(), cell.end(), ',', '.');
  return GetNumber<float>("FLOAT", key, index, std::move(cell), showError);
}

float CSVDictionary::GetFloatWithoutCommaConversion(const std::string& key, int index, bool showError) const {
  return GetNumber<float>("FLOAT", key, index, GetString(key, index, showError), showError);
}

bool CSVDictionary::GetBool(const std::string& key, int index, bool showError) const {
  std::string cell = GetString(key, index, showError), upper = ToUpperCase(Trim(cell));
  // Other words, such as "1" or "yes", are reported and read as false.
  if (!upper.empty() && upper != "TRUE" && upper != "FALSE" && showError)
    Log::Error("ERROR PARSING BOOL '{0}': {1} in {2} [index {3}]", key, cell, csvName, index);
  return upper == "TRUE";
}

int64_t CSVDictionary::GetEnum(const Type& type, const std::string& key, int index, bool showError) const {
  std::string cell = GetString(key, index, showError);
  // Tries the name as written, then in upper case, then as a number, which is returned without a
  // check that the type has such a value. showError governs only the lookup of the cell; the
  // exception comes either way.
  if (auto value = type.ValueOf(cell)) return *value;
  if (auto value = type.ValueOf(ToUpperCase(cell))) return *value;
  int number = 0;
  if (ReadNumber(cell, number)) return number;
  throw std::invalid_argument(csvName + ": " + type.name + " has no value '" + cell + "'");
}
