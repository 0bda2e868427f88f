/*
 * Turns the pointer into taps, floor places and fighters. OnFrame follows one press from its start
 * to its release and decides whether it was a tap, while the lookups send a ray from the main
 * camera through a pixel and can be asked at any time. They come back empty when the camera or the
 * combat is not there.
 */
#include "combat_hud/ArenaTaps.h"

#include "engine/input/pointer.h"
#include "engine/render/camera.h"
#include "engine/ui/ui.h"
#include "matches/CombatManager.h"

DESCRIBE(ArenaTaps) { type.Base<Component>(); }

namespace {
constexpr float BODY = 1.1f, HEIGHT = 3;  // of whoever is easily hit by a finger

// How far the ray passes from the upright line over a place, and where that is along the ray.
std::pair<float, float> Miss(const Ray& ray, vec3 foot) {
  float least = std::numeric_limits<float>::max(), along = 0;
  // Tries the heights 1.1, 1.4, 1.7, 2.0 and 2.3 over the foot and keeps the one that the ray
  // passes closest to.
  for (float up = BODY; up <= HEIGHT - BODY / 2; up += 0.3f) {
    vec3 to = foot + vec3(0, up, 0) - ray.from;
    // The dot product is a distance along the ray only while its direction has length 1.
    float at = glm::dot(to, ray.direction), off = glm::length(to - ray.direction * at);
    // Points behind the camera do not count. If all of them are, the miss stays at the largest
    // float and no body is hit.
    if (at > 0 && off < least) least = off, along = at;
  }
  return {least, along};
}
}  // namespace

void ArenaTaps::OnFrame() {
  Input& input = Input::Get();
  if (input.WasPressed(GetClock())) {
    pressedAt_ = input.Position();
    isOnArena_ = !IsOverUi();
  }
  // Divided by the screen's scale, so that dragStart means the same on screens of different
  // density.
  float wandered = glm::distance(pressedAt_, input.Position()) / Ui::Get().Screen().scale;
  // Coming back to the start does not help: only a new press sets this again.
  if (wandered > Pointers::Get().dragStart) isOnArena_ = false;
  tapped_ = isOnArena_ && input.WasReleased(GetClock());
}

bool ArenaTaps::IsOverUi() const { return Pointers::Get().IsOverUi(Input::Get().Position()); }

std::optional<vec3> ArenaTaps::OnFloor() const { return OnFloor(Input::Get().Position()); }
std::optional<vec3> ArenaTaps::OnFloor(vec2 pixel) {
  CameraView* camera = CameraView::Main();
  CombatManager* combat = CombatManager::Instance;
  if (!camera || !combat || !combat->Grid) return {};
  Ray ray = camera->RayThrough(pixel);
  auto hit = ray.AtHeight(combat->Grid->object->Position().y);
  // A flat ray meets the floor very far away, which counts as no floor.
  return hit && glm::distance(*hit, ray.from) <= FARTHEST ? hit : std::nullopt;
}

AbstractFighter* ArenaTaps::OnFighter() const { return OnFighter(Input::Get().Position()); }
AbstractFighter* ArenaTaps::OnFighter(vec2 pixel) {
  CameraView* camera = CameraView::Main();
  CombatManager* combat = CombatManager::Instance;
  if (!camera || !combat) return nullptr;
  Ray ray = camera->RayThrough(pixel);
  AbstractFighter* nearest = nullptr;
  float nearestAlong = FARTHEST;
  for (AbstractFighter* f : combat->GetFighters()) {
    if (!f->IsAlive() || f->m_isBanner) continue;
    auto [off, along] = Miss(ray, f->object->Position());
    // Among the bodies hit, the one closest to the camera wins, not the one hit most exactly.
    if (off < BODY && along < nearestAlong) nearest = f, nearestAlong = along;
  }
  return nearest;
}
