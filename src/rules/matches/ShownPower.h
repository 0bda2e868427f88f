#pragma once
#include "engine/standard.h"

class AbstractFighter;
class BaseMatch;
class CombatManager;

// One number for how strong somebody is: on a card, over a head, in the balance of the arena, in the results and in
// what is at stake. What skills add or take in the arena does not change it.
namespace ShownPower {
int Of(const AbstractFighter& fighter);
int OfTeam(const CombatManager& combat, bool isPlayer);  // that stands in the arena
// What wounds leave of it, for whoever weighs his chances. Experience, fame and cards go by all of it.
float ShareAt(float health);
int OfTeamAsItIs(const CombatManager& combat, bool isPlayer);
int Advised(const BaseMatch& match, int totalPower);  // that wins most challenges; missions have their own
}  // namespace ShownPower
