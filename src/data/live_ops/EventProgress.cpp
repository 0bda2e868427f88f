/*
 * Sets an event's place on the map and looks up its extra data by key.
 */
#include "data/live_ops/EventProgress.h"

void EventProgress::SetPathAndCityTrasnformId(const std::string& path, const std::string& city) {
  pathTransformId = path;
  cityTransformId = city;
}

std::optional<std::string> EventProgress::GetExtraData(const std::string& key) const {
  auto found = extraData.find(key);
  // A stored empty text is returned as a value, unlike a missing key.
  return found == extraData.end() ? std::nullopt : std::optional(found->second);
}

void EventProgress::UpdateExtraData(const std::string& key, const std::string& value) {
  if (HasExtraData(key)) extraData[key] = value;
}
