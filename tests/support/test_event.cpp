/*
 * Describes the test event by its base alone, without `season`.
 */
#include "support/test_event.h"

DESCRIBE(TestEvent) { type.Base<MultiplayerEvent>(); }
