/*
 * Describes a component with no fields or behaviour of its own.
 */
#include "engine/render/depth_only.h"

DESCRIBE(DrawDepthOnly) { type.Base<Component>(); }
