/*
 * Keeps a direction in twelfths and the yaw of an object in agreement, as far as the mode asks.
 * Setters and OnFrame end in the same handlers, which renew the remembered values so that a change
 * is handled once.
 */
#include "rules/fight/hex/HexFacing.h"

#include "rules/fight/hex/HexCoord.h"

DESCRIBE(HexFacing) {
  type.Base<Component>();
  FIELDS(facing, rotationMode);
}

namespace {
constexpr float SAME_ANGLE = 0.01f;  // degrees

float Wrapped(float degrees) { return degrees - 360 * std::floor(degrees / 360); }
// Yaws are counted clockwise from the second axis of the plane, angles counter-clockwise from the first.
float Mirrored(float degrees) { return Wrapped(90 - degrees); }
}  // namespace

float HexFacing::LocalZ() const { return Mirrored(object->LocalEuler().y); }

void HexFacing::SetLocalZ(float angle, bool radians) {
  angle_ = Wrapped(radians ? glm::degrees(angle) : angle);
  vec3 euler = object->LocalEuler();
  object->SetLocalEuler({euler.x, Mirrored(angle_), euler.z});
}

void HexFacing::Update12th() {
  // -0.5 gives -1, then 11, and OnChanged12th writes 5.5 back; otherwise OnFrame would see a
  // difference again.
  int halves = int(facing * 2) % 12;
  twelfth_ = halves < 0 ? halves + 12 : halves;
  OnChanged12th();
}

void HexFacing::ApplyFacing(bool active) {
  bool follows = rotationMode == RotationMode::Snap || rotationMode == RotationMode::Enforce ||
                 (rotationMode == RotationMode::Passive && active);
  // Passive turns the object only when the facing was set. The last branch just notes the angle,
  // so that OnFrame does not report it again.
  if (follows)
    SetLocalZ(HexCoord::HalfSextantToAngle(twelfth_), true);
  else if (rotationMode == RotationMode::Disable)
    SetLocalZ(0, false);
  else
    angle_ = LocalZ();
}

void HexFacing::UpdateFacing() {
  if (rotationMode != RotationMode::Passive && rotationMode != RotationMode::Snap) return;
  // 350 degrees round to 12 halves, a facing of 6, which Update12th brings to 0.
  facing = float(HexCoord::AngleToHalfSextant(glm::radians(LocalZ()))) * 0.5f;
  Update12th();
}

void HexFacing::SetHalfSextant(int index) {
  twelfth_ = index;
  OnChanged12th();
  ApplyFacing(true);
}

void HexFacing::SetFacing(float sextants) {
  facing = sextants;
  OnChangedFacing();
}
void HexFacing::OnChangedFacing() {
  Update12th();
  ApplyFacing(true);
}

void HexFacing::SetAngle(float degrees) {
  SetLocalZ(degrees, false);
  OnChangedAngle();
}
void HexFacing::OnChangedAngle() {
  // In Snap 40 degrees become twelfth 1 and the object turns to 30; in Enforce the facing stays
  // and the object is turned back.
  UpdateFacing();
  ApplyFacing(false);
}

void HexFacing::SetRotationMode(RotationMode mode) {
  rotationMode = mode;
  OnChangedRotationMode();
}
void HexFacing::OnChangedRotationMode() {
  mode_ = rotationMode;
  OnChangedAngle();
}

void HexFacing::OnFrame() {
  // One difference is handled per frame. A changed facing goes before a turned object.
  if (mode_ != rotationMode)
    OnChangedRotationMode();
  else if (float(twelfth_) * 0.5f != facing)
    OnChangedFacing();
  else if (std::abs(LocalZ() - angle_) > SAME_ANGLE)
    OnChangedAngle();
}
