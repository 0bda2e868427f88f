#pragma once
#include "engine/files/csv.h"

// The level sheet of a kind of building, assets/Buildings/Levels/<Template>.csv: a row for each level, from the first.
class BuildingSheet {
 public:
  static const BuildingSheet& Of(const std::string& name);  // read once; empty where there is no such file

  int Rows() const { return int(table_.Rows()); }
  bool Has(std::string_view column) const;
  // 0 in an empty cell. Rows outside are logged as "… requested with value … out of range" and give 0 too.
  float Number(std::string_view column, int row, std::string_view what) const;
  int Whole(std::string_view column, int row, std::string_view what) const;
  const std::string& Text(std::string_view column, int row) const { return table_.At(size_t(row), column); }
  // The whole column, for tables that are added up.
  std::vector<int> Column(std::string_view column) const;

 private:
  explicit BuildingSheet(const std::string& name);
  std::string file_;  // without its ending
  CsvTable table_;
};
