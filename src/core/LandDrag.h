#pragma once
#include "core/CityCamera.h"

namespace LandDrag {
// Whether the last press has pulled the land along: it was not meant for what stands there.
inline bool WasLastPress() { return CityCamera::current && CityCamera::current->HasJustDragged(); }
}  // namespace LandDrag
