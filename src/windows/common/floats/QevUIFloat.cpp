/*
 * Opens, places and scales a widget that can follow a target. Open sets the target and shows the
 * widget, and Place then runs again late in each frame, reading the scale from the distance to the
 * camera if there is a curve for it.
 */
#include "windows/common/floats/QevUIFloat.h"

#include "core/Footprint.h"
#include "engine/base/log.h"
#include "engine/world/world.h"

DESCRIBE(QevUIFloat) {
  type.Base<Follow>();
  FIELDS(floating, zoomModifier, autoOffsetBuilding, isTop);
}

namespace {
constexpr double A_MOMENT = 0.25;  // seconds
}

void QevUIFloat::IgnoreClicks() { NextClick = World::Get().screen.time + A_MOMENT; }
// A game that begins anew counts from 0.
bool QevUIFloat::IgnoresClicks() {
  // If the clock restarts at 0 while NextClick is still 100.25, the rest is longer than a moment
  // and presses count again.
  double left = NextClick - World::Get().screen.time;
  return left > 0 && left <= A_MOMENT;
}

void QevUIFloat::OnCreate() {
  originalScale = object->LocalScale();
  // An Open that came before creation must not be undone here.
  if (!initialized) object->SetActive(false);
}

void QevUIFloat::Open(Object* over) {
  initialized = true;
  if (!over && floating) return Log::Error("Can't open a QevUIFloat because target is null!: {0}", object->name);
  if (const Footprint* building = over ? over->Get<Footprint>() : nullptr; building && autoOffsetBuilding) {
    constexpr float LEAST = 2;
    vec2 cells(building->Cells());
    // For 4 by 1 cells this gives 3 and 2 on the far side, otherwise -4 and -2. An offset of 0 on
    // an axis stays 0.
    vec2 sides = isTop ? glm::max(cells - 1.0f, LEAST) : glm::min(-cells, -LEAST);
    if (offset.x != 0) offset.x = sides.x;
    if (offset.z != 0) offset.z = sides.y;
  }
  target = over;
  object->SetActive(true);
  Place();
}

void QevUIFloat::Place() {
  if (!floating || !target) return;
  Now();
  if (zoomModifier.keys.empty() || !camera) return;
  float distance = camera->WorldToViewport(target->Position() + offset).z;
  object->SetLocalScale(originalScale * zoomModifier.At(distance));
}
