/*
 * Raises its own difficulty when pressed, and looks chosen when Initialize is given that same
 * difficulty, like a plain card otherwise.
 */
#include "windows/league/OnlineDifficulty.h"

#include "engine/ui/surface.h"

DESCRIBE(OnlineDifficulty) {
  type.Base<Component>();
  FIELDS(difficulty);
}

void OnlineDifficulty::OnCreate() {
  Get<VeltrinButton>()->OnClickEvent.Add(this, [this](Object&) { OnDifficultyClicked.Raise(difficulty); });
}

void OnlineDifficulty::Initialize(MatchDifficulties current) {
  Get<SurfaceButton>()->look = difficulty == current ? SurfaceLook::Chosen : SurfaceLook::Card;
}
