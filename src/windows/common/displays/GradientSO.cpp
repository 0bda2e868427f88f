/*
 * Finds a share's fill by stepping back from the first key that begins above it, so the keys must
 * be in rising order.
 */
#include "windows/common/displays/GradientSO.h"

DESCRIBE(GradientSO::Key) { FIELDS(from, fill); }
DESCRIBE(GradientSO) {
  type.Base<DataAsset>();
  FIELDS(gradient);
}

const std::string& GradientSO::At(float share) const {
  static const std::string PLAIN = "green";
  auto after = std::find_if(gradient.begin(), gradient.end(), [share](const Key& key) { return key.from > share; });
  if (after != gradient.begin()) return std::prev(after)->fill;
  // A share below the first key takes that key's fill.
  return gradient.empty() ? PLAIN : gradient.front().fill;
}
