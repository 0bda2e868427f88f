#pragma once
#include "data/matches/MatchResult.h"

// Every change of scene in the game: what is loaded, behind which cover, and what happens there.
namespace SceneOperations {
// While another change runs nothing happens.
void GoToCityScene();
// The arena of the match, with its fight ready for the player to place gladiators.
void GoToCombatScene(std::shared_ptr<MatchSnapshot> match);
void GoToCombatReplay(std::shared_ptr<MatchResult> result);
}  // namespace SceneOperations
