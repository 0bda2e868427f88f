#include "engine/ui/follow.h"

#include "engine/ui/ui.h"
#include "engine/ui/words.h"

DESCRIBE(Follow) {
  type.Base<Component>();
  FIELDS(target, camera, offset, shift, staysInside, taken);
}

namespace {
constexpr float FAR_AWAY = -1e5f;  // from the screen, where nobody sees it
}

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
  auto seen = OnCanvas(*camera, target->Position() + offset);
  vec2 screen = Ui::Get().Screen().size, at = seen ? *seen + shift : vec2(FAR_AWAY);
  if (seen && staysInside) {
    vec2 half = rect->Size() / 2.0f, low = half + vec2(0, taken.x);
    at = glm::clamp(at, low, glm::max(screen - half - vec2(0, taken.y), low));
  }
  // The scene is not mirrored, so what hangs on it is not either.
  if (Rect* parent = rect->Parent(); Language::IsRightToLeft() && parent && !parent->fixedSides) at.x = screen.x - at.x;
  rect->anchor = {vec2(0), vec2(0), rect->anchor.pivot};
  rect->at = at;
}
