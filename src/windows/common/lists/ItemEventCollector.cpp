/*
 * Makes expanding and selecting an entry available as operations under their names.
 */
#include "windows/common/lists/ItemEventCollector.h"

DESCRIBE(ItemEventCollector) {
  type.Base<Component>();
  type.Operation("ToggleExpanded", &ItemEventCollector::ToggleExpanded);
  type.Operation("ToggleSelected", &ItemEventCollector::ToggleSelected);
}
