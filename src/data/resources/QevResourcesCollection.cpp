#include "data/resources/QevResourcesCollection.h"

DESCRIBE(QevResourcesCollection) { FIELDS(type, quantity); }

OrderedMap<std::string, int> QevResourcesCollection::ToDictionary(const List& resources) {
  OrderedMap<std::string, int> amounts;
  for (auto [type, quantity] : resources) amounts[EnumName(type)] += quantity;
  return amounts;
}

bool QevResourcesCollection::AllPositives(const List& resources) {
  return std::all_of(resources.begin(), resources.end(), [](const auto& r) { return r.quantity >= 0; });
}

void QevResourcesCollection::CleanPositives(List& resources) {
  for (auto& resource : resources) resource.quantity = std::min(resource.quantity, 0);
}
