/*
 * Remembers the mode and sets the world's picture rate by it: 30 for Low and Med, 60 for High and
 * None.
 */
#include "windows/common/BatterySaving.h"

#include "engine/world/world.h"

namespace {
FrameRateMode current = FrameRateMode::None;
}

void BatterySaving::SetMode(FrameRateMode mode) {
  current = mode;
  World::Get().pictureRate = mode == FrameRateMode::Low || mode == FrameRateMode::Med ? 30 : 60;
}
FrameRateMode BatterySaving::Mode() { return current; }
