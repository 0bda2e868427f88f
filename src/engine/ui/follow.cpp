#include "engine/ui/follow.h"

#include "engine/ui/ui.h"
#include "engine/ui/words.h"

DESCRIBE(Follow) {
  type.Base<Component>();
  FIELDS(target, camera, offset, shift, staysInside, leaves, taken);
}

namespace {
constexpr float FAR_AWAY = -1e5f;  // from the screen, where nobody sees it

// Of what lies behind the camera: far out, on the side where it would come into sight.
vec2 OnEdgeTowards(const CameraView& camera, vec3 world) {
  vec3 seen = vec3(camera.FromWorld() * glm::vec4(world, 1));
  return Ui::Get().Screen().size / 2.0f + vec2(seen.x, -seen.y) * -FAR_AWAY;
}
bool IsOutside(std::optional<vec2> at, vec2 screen) {
  return !at || at->x < 0 || at->y < 0 || at->x > screen.x || at->y > screen.y;
}
}  // namespace

std::optional<vec2> Follow::OnCanvas(const CameraView& camera, vec3 world) {
  vec3 seen = camera.WorldToViewport(world);
  if (seen.z <= 0) return std::nullopt;
  return vec2(seen.x, 1 - seen.y) * Ui::Get().Screen().size;
}

void Follow::Now() {
  Rect* rect = Get<Rect>();
  if (!rect || !target) return;
  if (!camera) camera = CameraView::Main();
  if (!camera) return;
  if (!target->IsActive()) {
    rect->at = vec2(FAR_AWAY);
    return;
  }
  vec3 place = target->Position() + offset;
  vec2 screen = Ui::Get().Screen().size, at = vec2(FAR_AWAY);
  if (auto seen = OnCanvas(*camera, place))
    at = *seen + shift;
  else if (staysInside && !leaves)
    at = OnEdgeTowards(*camera, place);
  if (staysInside && !(leaves && IsOutside(OnCanvas(*camera, target->Position()), screen))) {
    bool turned = Language::IsRightToLeft();
    vec2 half = rect->Size() / 2.0f, low = half + vec2(turned ? taken.end : taken.start, taken.top);
    vec2 high = screen - half - vec2(turned ? taken.start : taken.end, taken.bottom);
    at = glm::clamp(at, low, glm::max(high, low));
  }
  // The scene is not mirrored, so what hangs on it is not either.
  if (Rect* parent = rect->Parent(); Language::IsRightToLeft() && parent && !parent->fixedSides) at.x = screen.x - at.x;
  rect->anchor = {vec2(0), vec2(0), rect->anchor.pivot};
  rect->at = at;
}
