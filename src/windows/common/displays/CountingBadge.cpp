/*
 * Writes Count() into the badge once a second; zero or less empties the text.
 */
#include "windows/common/displays/CountingBadge.h"

#include "engine/ui/display.h"

DESCRIBE(CountingBadge) { type.Base<Component>(); }

void CountingBadge::OnEnable() {
  Every(1, [this] {
    int count = Count();
    Get<Badge>()->text = count > 0 ? std::to_string(count) : "";
  });
}
