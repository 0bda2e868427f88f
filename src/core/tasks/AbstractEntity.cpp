/*
 * Registers the entity base as a described type under Component.
 */
#include "core/tasks/AbstractEntity.h"

DESCRIBE(AbstractEntity) { type.Base<Component>(); }
