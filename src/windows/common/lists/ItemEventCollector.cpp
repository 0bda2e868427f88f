#include "windows/common/lists/ItemEventCollector.h"

DESCRIBE(ItemEventCollector) { type.Base<Component>(); }
