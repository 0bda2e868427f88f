/*
 * Turns the text map of an arena into hex cells once it is loaded, adding them to those the asset
 * already lists.
 */
#include "rules/fight/ArenaLayout.h"

#include "engine/base/log.h"

DESCRIBE(ArenaLayout) {
  type.Base<DataAsset>();
  FIELDS(map, cells);
}

void ArenaLayout::OnLoaded() {
  int middleRow = int(map.size()) / 2, width = 0;
  for (const std::string& row : map) width = std::max(width, int(row.size()));
  for (int i = 0; i < int(map.size()); ++i) {
    int r = middleRow - i;
    size_t first = map[size_t(i)].find_first_not_of(' '), last = map[size_t(i)].find_last_not_of(' ');
    for (size_t column = first; column <= last && first != std::string::npos; column += 2) {
      char kind = map[size_t(i)][column];
      // In a map of three rows and width 5, column 1 of the top row (r = 1) gives 1 - 2 - 1 = -2
      // and so the cell (-1, 1). An odd value lies between two cells; the rest of that row is then
      // dropped.
      int twice = int(column) - width / 2 - r;  // every row is shifted by half a cell
      if (twice % 2 != 0 || (kind != '.' && kind != '#' && kind != '~')) {
        Log::Error("[ERROR] {0}: \"{1}\" is no row of cells", path, map[size_t(i)]);
        break;
      }
      QevGridCell& cell = cells.emplace_back();
      cell.hexCoord = {twice / 2, r};
      cell.celltype = kind == '#' ? CellTypes::WALL : kind == '~' ? CellTypes::CLIFF : CellTypes::NORMAL;
      cell.endsJustInTheBorder = kind != '.' && (column == first || column == last || std::abs(r) == middleRow);
    }
  }
}
