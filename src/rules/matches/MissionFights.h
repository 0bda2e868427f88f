#pragma once
#include "engine/standard.h"

class ArenaFight;
class CampaignMatch;
class CombatManager;
enum class MatchDifficulties : int32_t;

// How hard a mission is: it is fought again and again by an ordinary player, who brings what is recommended, not all of
// it rested, sends each gladiator after the weakest enemy in reach and sees most chances to use a skill. For each
// further round he has one more gladiator, who replaces a fallen one, and he takes the free healing.
namespace MissionFights {
bool Wins(ArenaFight& fight);  // with whoever stands in it
int CountWins(const CampaignMatch& mission, MatchDifficulties difficulty, int fights, uint32_t firstSeed);
void Lead(CombatManager& combat);  // with his orders, not with skills
}  // namespace MissionFights
