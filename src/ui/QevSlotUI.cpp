/*
 * Describes QevSlotUI as a Component, without fields of its own.
 */
#include "ui/QevSlotUI.h"

DESCRIBE(QevSlotUI) { type.Base<Component>(); }
