/*
 * Translates the current position of the finger into a point on the ground, a cell or a fighter,
 * asking Input anew on each call.
 */
#include "windows/fight/playing/ArenaPointer.h"

#include "engine/input/pointer.h"
#include "engine/render/camera.h"
#include "rules/fight/BodyUnderFinger.h"
#include "rules/matches/CombatManager.h"

bool ArenaPointer::IsOverInterface() { return Pointers::Get().IsOverUi(Input::Get().Position()); }

std::optional<vec3> ArenaPointer::Ground() {
  CameraView* camera = CameraView::Main();
  return camera ? camera->RayThrough(Input::Get().Position()).AtHeight(0) : std::nullopt;
}

std::optional<vec3> ArenaPointer::Floor() {
  auto hit = Ground();
  // The ground goes on beside the grid, so a point outside it is dropped.
  return hit && CombatManager::Instance->Arena.Grid->IsInsideGrid(QevGrid::GetPoint(*hit)) ? hit : std::nullopt;
}

AbstractFighter* ArenaPointer::FighterUnder(bool isPlayer) {
  // A body under the finger wins over the cell behind it.
  if (AbstractFighter* found = BodyUnderFinger(CombatManager::Instance->GetFighters(isPlayer))) return found;
  auto floor = Floor();
  QevGridCell* cell = floor ? CombatManager::Instance->Arena.Grid->GetCell(*floor) : nullptr;
  return cell ? cell->GetFighterIfAny(isPlayer, nullptr, false) : nullptr;
}
