#include "windows/fight/playing/ArenaPointer.h"

#include "engine/input/pointer.h"
#include "engine/render/camera.h"
#include "rules/matches/CombatManager.h"

namespace {
constexpr float BODY_HEIGHT = 3, BODY_RADIUS = 1.1f;

// How far a line passes from the upright body that stands there.
float DistanceToBody(const Ray& ray, vec3 foot) {
  float nearest = 1e9f;
  for (float height : {0.3f, 1.2f, 2.1f, BODY_HEIGHT}) {
    vec3 to = foot + vec3(0, height, 0) - ray.from;
    nearest = std::min(nearest, glm::length(to - ray.direction * glm::dot(to, ray.direction)));
  }
  return nearest;
}
}  // namespace

bool ArenaPointer::IsOverInterface() { return Pointers::Get().IsOverUi(Input::Get().Position()); }

std::optional<vec3> ArenaPointer::Ground() {
  CameraView* camera = CameraView::Main();
  return camera ? camera->RayThrough(Input::Get().Position()).AtHeight(0) : std::nullopt;
}

std::optional<vec3> ArenaPointer::Floor() {
  auto hit = Ground();
  return hit && CombatManager::Instance->Arena.Grid->IsInsideGrid(QevGrid::GetPoint(*hit)) ? hit : std::nullopt;
}

AbstractFighter* ArenaPointer::FighterUnder(bool isPlayer) {
  CameraView* camera = CameraView::Main();
  if (!camera) return nullptr;
  Ray ray = camera->RayThrough(Input::Get().Position());
  AbstractFighter* found = nullptr;
  float nearest = BODY_RADIUS;
  for (AbstractFighter* f : CombatManager::Instance->GetFighters(isPlayer))
    if (float distance = DistanceToBody(ray, f->object->Position()); distance < nearest) {
      nearest = distance;
      found = f;
    }
  if (found) return found;
  auto floor = Floor();
  QevGridCell* cell = floor ? CombatManager::Instance->Arena.Grid->GetCell(*floor) : nullptr;
  return cell ? cell->GetFighterIfAny(isPlayer, nullptr, false) : nullptr;
}
