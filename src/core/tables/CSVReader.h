#pragma once
#include "engine/base/ordered_map.h"

// Tables as the game's servers and tools write them. Cells that a short row lacks are none, which is not the same as
// empty.
class CSVReader {
 public:
  using Cells = std::vector<std::optional<std::string>>;
  using Dictionary = OrderedMap<std::string, Cells>;

  // The separator '\0' takes the comma or the semicolon, whichever parts the line more often.
  static std::vector<std::string> SplitCsvLine(std::string_view line, char separator = ',');
  // All lines, with doubled quotes reduced to one.
  static std::vector<std::vector<std::string>> SplitCsvGrid(std::string_view csvText, char separator = ',');
  // From upper-cased keys, the first column or the row at the offset, to the cells beside or below them.
  static Dictionary SplitCsvDictionary(std::string_view csvText, int firstRowOffset, bool keysAreRows,
                                       char separator = ',');
  // The line whose field in that column is the key, parted at plain commas; empty without one.
  static std::vector<std::string> FindRow(std::string_view csvText, std::string_view csvName, int column,
                                          std::string_view key);
};
