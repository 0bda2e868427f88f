/*
 * Splits separated text into fields, grids and keyed columns or rows. The grid cuts the text into
 * lines and passes each to SplitCsvLine, then reduces doubled quotes; the dictionary is built from
 * that grid. FindRow goes its own way: it parts lines at commas and knows nothing of quotes.
 */
#include "core/tables/CSVReader.h"

#include "engine/base/letters.h"
#include "engine/base/log.h"
#include "engine/base/plain_text.h"

namespace {
// Where the quote that ends the field at the start stands; npos when it is no quoted field. A line that ends inside a
// field is closed by its last doubled quote.
size_t FindClosingQuote(std::string_view text) {
  if (!text.starts_with('"')) return std::string_view::npos;
  size_t lastPair = std::string_view::npos, at = 1;
  // A doubled quote is text, so the search steps over both. In "a""b",c it passes the pair at 2
  // and stops at the quote at 5, which a comma follows.
  while ((at = text.find('"', at)) != std::string_view::npos && at + 1 < text.size() && text[at + 1] == '"') {
    lastPair = at;
    at += 2;
  }
  size_t closing = at == std::string_view::npos ? lastPair : at;
  return closing == 1 ? std::string_view::npos : closing;
}

std::string WithSingleQuotes(std::string text) {
  // Moving on past the quote that is kept stops it from pairing with the next, so four quotes
  // become two.
  for (size_t at = 0; (at = text.find("\"\"", at)) != std::string::npos; ++at) text.erase(at, 1);
  return text;
}
}  // namespace

std::vector<std::string> CSVReader::SplitCsvLine(std::string_view line, char separator) {
  // A tie goes to the semicolon: 1,5;2 has one of each and gives the fields 1,5 and 2. The choice
  // is made line by line.
  if (!separator)
    separator = std::count(line.begin(), line.end(), ',') > std::count(line.begin(), line.end(), ';') ? ',' : ';';
  // The zero at the end closes the array as a C string, which both searches below rely on.
  const char stops[] = {separator, '\r', '\n', '\0'};
  std::vector<std::string> fields;
  while (!line.empty()) {
    // A stop at the start means an empty field: a,,b gives three fields.
    if (std::string_view(stops).find(line[0]) != std::string_view::npos) {
      fields.emplace_back();
      line.remove_prefix(1);
      continue;
    }
    size_t closing = FindClosingQuote(line);
    size_t end = closing == std::string_view::npos ? std::min(line.find_first_of(stops), line.size()) : closing + 1;
    fields.emplace_back(closing == std::string_view::npos ? line.substr(0, end) : line.substr(1, closing - 1));
    line.remove_prefix(end);
    // Takes away the separator that ended this field, or it would count as an empty one. For the
    // same reason a separator at the end of the line adds no field.
    if (line.starts_with(separator)) line.remove_prefix(1);
  }
  return fields;
}

std::vector<std::vector<std::string>> CSVReader::SplitCsvGrid(std::string_view csvText, char separator) {
  std::vector<std::vector<std::string>> grid;
  // Lines are cut before quotes are looked at, so a quoted field cannot hold a line break.
  for (std::string_view line : SplitAt(csvText, "\n")) {
    auto& row = grid.emplace_back(SplitCsvLine(line, separator));
    // Only after splitting, which needs the doubled quotes to tell text from the end of a field.
    for (std::string& cell : row) cell = WithSingleQuotes(std::move(cell));
  }
  return grid;
}

CSVReader::Dictionary CSVReader::SplitCsvDictionary(std::string_view csvText, int firstRowOffset, bool keysAreRows,
                                                    char separator) {
  Dictionary dictionary;
  auto grid = SplitCsvGrid(csvText, separator);
  // A negative offset counts as 0. The width is that of the longest row in the whole grid, so that
  // keyed rows all get the same number of cells.
  size_t first = size_t(std::max(firstRowOffset, 0)), width = 0;
  for (auto& row : grid) width = std::max(width, row.size());
  auto cell = [&](size_t row, size_t column) {
    return column < grid[row].size() ? std::optional(grid[row][column]) : std::nullopt;
  };
  auto add = [&](size_t row, size_t column, const std::string& where, auto fill) {
    // Rows or columns without a key are left out. Of two keys that differ only in case the first
    // stays and the second is logged.
    std::string key = ToUpperCase(cell(row, column).value_or(""));
    if (key.empty()) return;
    if (dictionary.contains(key)) return Log::Error("This TextAsset already contains the key '{0}'{1}", key, where);
    fill(dictionary[key]);
  };
  if (keysAreRows) {
    for (size_t row = first; row < grid.size(); ++row)
      add(row, 0, " Row:" + std::to_string(row), [&](Cells& cells) {
        for (size_t column = 1; column < width; ++column) cells.push_back(cell(row, column));
      });
  } else if (first < grid.size()) {
    // The header sets the number of columns; cells beyond it are dropped. With the header id;hp
    // and the rows A;5 and B, ID holds A and B, while HP holds 5 and none.
    for (size_t column = 0; column < grid[first].size(); ++column)
      add(first, column, "!", [&](Cells& cells) {
        for (size_t row = first + 1; row < grid.size(); ++row) cells.push_back(cell(row, column));
      });
  }
  return dictionary;
}

std::vector<std::string> CSVReader::FindRow(std::string_view csvText, std::string_view csvName, int column,
                                            std::string_view key) {
  for (std::string_view line : SplitAt(csvText, "\n")) {
    auto fields = SplitAt(line, ",");
    // A negative column turns into a huge index and matches nothing. The key must match in case,
    // and an empty one is never found.
    if (size_t(column) < fields.size() && !key.empty() && fields[size_t(column)] == key)
      return {fields.begin(), fields.end()};
  }
  Log::Warning("Couldn't find the key {0} in CSV {1}'s row {2}", key, csvName, column);
  return {};
}
