/*
 * Creates an object at the point for the base to follow, moves that same one for later points and
 * destroys it at the end.
 */
#include "windows/common/floats/FixUIPositionToWorldPoint.h"

#include "engine/world/world.h"

DESCRIBE(FixUIPositionToWorldPoint) { type.Base<QevUIFloat>(); }

void FixUIPositionToWorldPoint::SetWorldAnchorPoint(vec3 point) {
  if (!place_) place_ = World::Get().Create("point");
  place_->SetPosition(point);
  Open(place_.Get());
}
void FixUIPositionToWorldPoint::OnDestroy() {
  if (place_) place_->Destroy();
}
