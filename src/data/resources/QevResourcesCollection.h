#pragma once
#include "data/enums/ResourceTypes.h"

// So much of one resource: the form of every cost and reward in resources.
struct QevResourcesCollection {
  using List = std::vector<QevResourcesCollection>;
  ResourceTypes type = ResourceTypes::GOLD;
  int quantity = 0;  // below 0 in a difference: what is missing

  static OrderedMap<std::string, int> ToDictionary(const List& resources);
  static bool AllPositives(const List& resources);  // 0 passes
  static void CleanPositives(List& resources);      // leaves what is missing, and 0 for the rest
  bool operator==(const QevResourcesCollection&) const = default;
  DESCRIBED(QevResourcesCollection)
};

namespace type_detail {
// "GOLD 80"
template <>
struct TextForm<QevResourcesCollection> {
  static bool From(QevResourcesCollection& resources, std::string_view text);
};
}  // namespace type_detail
