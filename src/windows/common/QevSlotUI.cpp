/*
 * Registers a common base type that adds no fields or behaviour.
 */
#include "windows/common/QevSlotUI.h"

DESCRIBE(QevSlotUI) { type.Base<Component>(); }
