/*
 * Reads one amount of a resource from text and offers helpers over lists of amounts, be they costs
 * or differences.
 */
#include "data/resources/QevResourcesCollection.h"

#include "engine/base/plain_text.h"

DESCRIBE(QevResourcesCollection) { FIELDS(type, quantity); }

// Needs exactly two words. On false, type may already have been changed.
bool type_detail::TextForm<QevResourcesCollection>::From(QevResourcesCollection& resources, std::string_view text) {
  std::vector<std::string_view> words = SplitWords(text);
  return words.size() == 2 && ValueFromText(resources.type, words[0]) && ReadNumber(words[1], resources.quantity);
}

OrderedMap<std::string, int> QevResourcesCollection::ToDictionary(const List& resources) {
  OrderedMap<std::string, int> amounts;
  // Entries of one resource are summed: GOLD 80 and GOLD 20 give 100.
  for (auto [type, quantity] : resources) amounts[EnumName(type)] += quantity;
  return amounts;
}

// An empty list passes.
bool QevResourcesCollection::AllPositives(const List& resources) {
  return std::all_of(resources.begin(), resources.end(), [](const auto& r) { return r.quantity >= 0; });
}

void QevResourcesCollection::CleanPositives(List& resources) {
  for (auto& resource : resources) resource.quantity = std::min(resource.quantity, 0);
}
