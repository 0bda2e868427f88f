/*
 * Offers entries whose chances don't depend on level, read from short texts or made from the files
 * of a folder.
 */
#include "rules/items/loot/StaticLootTable.h"

#include "engine/base/plain_text.h"

DESCRIBE(StaticLootItem) {
  type.Base<GenericLootInfo>();
  FIELDS(baseChance);
}
DESCRIBE(StaticLootTable) {
  type.Base<GenericLootTable>();
  FIELDS(itemList);
}
DESCRIBE(AutoStaticLootTable) {
  type.Base<StaticLootTable>();
  FIELDS(folder);
}

bool type_detail::TextForm<StaticLootItem>::From(StaticLootItem& item, std::string_view text) {
  size_t blank = text.rfind(' ');
  // Only a number after the last blank is split off: "SPEAR 0.5" becomes ID SPEAR with chance 0.5,
  // while "LONG SPEAR" stays whole as the ID.
  if (blank != std::string_view::npos && ReadNumber(text.substr(blank + 1), item.baseChance))
    text = Trim(text.substr(0, blank));
  item.ID = text;
  return !text.empty();
}

std::vector<GenericLootTable::Candidate> StaticLootTable::PrepareItemList(const RandomItemOptions& options, float,
                                                                          const Filter& filter) {
  std::vector<Candidate> candidates;
  for (const StaticLootItem& item : itemList)
    if (Fits(item, options, filter)) candidates.push_back({&item, item.baseChance});
  return candidates;
}

void AutoStaticLootTable::OnLoaded() {
  // The folder alone decides the entries; those listed before are dropped.
  itemList.clear();
  for (const std::string& path : Assets::List(folder, "json")) {
    StaticLootItem& item = itemList.emplace_back();
    // Takes what follows the last slash, or the whole path if there is none. No item is set, so
    // whoever draws gets only the ID, with the default chance of 1.
    item.ID = path.substr(path.rfind('/') + 1);
  }
}
