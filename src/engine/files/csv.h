#pragma once
#include "engine/base/type.h"

using CsvRow = std::vector<std::string>;

// All rows of a table's text: fields may stand in quotes, with doubled quotes and line ends inside. Without a given
// separator it is the comma, semicolon or tab that the first line has most of.
std::vector<CsvRow> SplitCsv(std::string_view text, char separator = '\0');

// A table whose first row names its columns.
class CsvTable {
 public:
  explicit CsvTable(std::string_view text, std::string name = "table", char separator = '\0');
  // From assets/, by its path without the ending. Missing tables are logged and empty.
  static CsvTable Load(std::string_view path);

  const CsvRow& Columns() const { return columns_; }
  size_t Rows() const { return rows_.size(); }
  // Empty where the row ends early or no such column exists.
  const std::string& At(size_t row, std::string_view column) const;

  // Fills the fields that columns are named after; "COST_GOLD" fills the entry GOLD of the map COST. Empty cells keep
  // the value that the record was made with. Faults are logged with their row and column and leave that value too.
  void Read(size_t row, const Type& type, void* record) const;
  void ReadAll(const Type& list, void* records) const;

 private:
  void Complain(size_t row, size_t column, const std::string& fault) const;
  std::string name_;
  CsvRow columns_;
  std::vector<CsvRow> rows_;
};
