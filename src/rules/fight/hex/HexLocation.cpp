/*
 * Ties the position of an object to a cell, in both directions. The setters and OnFrame share
 * handlers, which note the values they applied, so that OnFrame can tell an outside change from
 * their own.
 */
#include "rules/fight/hex/HexLocation.h"

#include "engine/base/log.h"

DESCRIBE(HexLocation) {
  type.Base<Component>();
  FIELDS(location, gridScale, autoSnap);
}

void HexLocation::ApplyLocation() {
  if (gridScale <= 0) return;
  vec2 centre = location.Position() * gridScale;
  position_ = {centre.x, object->LocalPosition().y, centre.y};
  object->SetLocalPosition(position_);
  hex_ = location;
}

void HexLocation::UpdateLocation() {
  if (gridScale > 0) location = hex_ = HexCoord::AtPosition(object->LocalPosition() / gridScale);
}

void HexLocation::UpdatePosition() {
  position_ = object->LocalPosition();
  UpdateLocation();
}

void HexLocation::OnChangedPosition() {
  UpdatePosition();
  if (autoSnap) ApplyLocation();
}

void HexLocation::OnChangedAutoSnap() {
  snap_ = autoSnap;
  OnChangedPosition();
}

void HexLocation::OnChangedGridScale() {
  if (gridScale <= 0) {
    Log::Error("HexLocation.gridScale must be greater than zero.");
    // scale_ gets the zero too, so the error is not logged again in each frame.
    gridScale = 0;
  } else if (scale_ > 0 && autoSnap) {
    // The cell is kept and the object moves to its place at the new scale. Without snapping, or
    // with no earlier scale, the object stays and the cell is found anew.
    ApplyLocation();
  } else {
    OnChangedPosition();
  }
  scale_ = gridScale;
}

void HexLocation::SetLocation(HexCoord hex) {
  location = hex;
  ApplyLocation();
}

void HexLocation::SetPosition(vec3 position) {
  // The position only picks the cell; the object goes to its centre.
  SetLocation(HexCoord::AtPosition(position));
  OnChangedPosition();
}

void HexLocation::SetAutoSnap(bool on) {
  autoSnap = on;
  OnChangedAutoSnap();
}

void HexLocation::SetGridScale(float scale) {
  gridScale = scale;
  OnChangedGridScale();
}

void HexLocation::Snap() {
  UpdateLocation();
  ApplyLocation();
}

void HexLocation::OnFrame() {
  // A moved object goes before an edited location and overwrites it.
  if (scale_ != gridScale)
    OnChangedGridScale();
  else if (snap_ != autoSnap)
    OnChangedAutoSnap();
  else if (object->LocalPosition() != position_)
    OnChangedPosition();
  else if (location != hex_)
    OnChangedLocation();
}
