/*
 * Reads the level table of a kind of building and answers for its cells by column name and row.
 * Sheets are loaded when first asked for and shared from one cache; Number turns text into a
 * float, and Whole and Column are built on top of it.
 */
#include "rules/city/levels/BuildingSheet.h"

#include "engine/base/log.h"
#include "engine/files/assets.h"

namespace {
constexpr const char* FOLDER = "Buildings/Levels/";
}

BuildingSheet::BuildingSheet(const std::string& name) : file_(FOLDER + name), table_(CsvTable::Load(file_)) {}

const BuildingSheet& BuildingSheet::Of(const std::string& name) {
  static std::map<std::string, std::unique_ptr<BuildingSheet>> read;
  static int generation = Assets::Generation();
  // A new generation of assets drops all sheets, so a reference from Of must not be kept across
  // such a change.
  if (std::exchange(generation, Assets::Generation()) != Assets::Generation()) read.clear();
  auto& sheet = read[name];
  if (!sheet) sheet.reset(new BuildingSheet(name));
  return *sheet;
}

bool BuildingSheet::Has(std::string_view column) const {
  const CsvRow& columns = table_.Columns();
  return std::find(columns.begin(), columns.end(), column) != columns.end();
}

float BuildingSheet::Number(std::string_view column, int row, std::string_view what) const {
  if (row < 0 || row >= Rows()) {
    Log::Warning("{0} requested with value {1} out of range [0 - {2}]", what, row, Rows());
    return 0;
  }
  const std::string& cell = Text(column, row);
  float value = 0;
  if (!cell.empty() && !ValueFromText(value, cell))
    Log::Error("{0}.csv, row {1}, {2}: \"{3}\" is no number", file_, row + 2, column, cell);
  return value;
}
int BuildingSheet::Whole(std::string_view column, int row, std::string_view what) const {
  // Rounds to the nearest, halves away from zero: 2.5 gives 3 where a plain cast would give 2.
  return int(std::lround(Number(column, row, what)));
}

std::vector<int> BuildingSheet::Column(std::string_view column) const {
  std::vector<int> all;
  for (int row = 0; row < Rows(); ++row) all.push_back(Whole(column, row, column));
  return all;
}
