#pragma once
#include "engine/base/type.h"

// The byte forms of saved records; None is the configured one.
ENUM(ConversionMode, int32_t, None, Plain, Compressed, CompressedAndEncrypted)
