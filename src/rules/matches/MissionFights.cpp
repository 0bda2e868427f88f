/*
 * Measures a mission by fighting it once for each seed of a range and counting the wins. CountWins
 * prepares a match in a World of its own, takes some health from the team, fills the reserve and
 * passes the fight to Wins. Wins adds its handlers to static events before Run: Lead's handler
 * gives orders at turn steps, the other sets up the skills evaluator and the healing when a combat
 * starts.
 */
#include "rules/matches/MissionFights.h"

#include "engine/base/random.h"
#include "engine/world/world.h"
#include "rules/fight/SoftOrderSystem.h"
#include "rules/fight/TurnsManager.h"
#include "rules/fight/skills/SkillsAIDirector.h"
#include "rules/matches/ArenaFight.h"
#include "rules/matches/CombatManager.h"
#include "rules/matches/FightWatch.h"
#include "rules/matches/power_ups/CombatPowerUpManager.h"

namespace {
constexpr float SEES_CHANCES = 0.7f, SOUND = 0.8f;

void OrderAttack(CombatManager& combat, AbstractFighter& mine) {
  // Both stats are cut to whole numbers before they are added: 2.6 and 1.5 make a reach of 3, not
  // 4.
  int reach = int(mine.GetStatValue(StatType::MOVEMENT_POINTS)) + int(mine.GetStatValue(StatType::ATTACK_RANGE));
  AbstractFighter* weakest = nullptr;
  for (AbstractFighter* enemy : combat.GetFighters(false)) {
    bool isNear = HexCoord::Distance(enemy->GetPoint(), mine.GetPoint()) <= reach;
    auto life = [](AbstractFighter* f) { return f->MyLifeModule->GetCurrentLife(); };
    // Of two with equal life the first in the list stays chosen.
    if (isNear && (!weakest || life(enemy) < life(weakest))) weakest = enemy;
  }
  if (!weakest) return;
  int step = combat.Arena.TurnsManager->StepCount;
  combat.Arena.SoftOrderSystem->RegisterOrder(OrderTargetType::Enemy, mine, weakest->GetPoint(), step, false);
}

// A fresh gladiator as strong as those of the team, of any class.
std::shared_ptr<FighterData> AnotherLike(const MatchSnapshot& match) {
  const MatchPlayerInfo& team = *match.playerInfo;
  return ArenaFight::MakeGladiator(FighterTypes(Random::General().Range(0, 4)),
                                   team.GetFighter(team.rounds[0].fightersIds[0])->power, match.lootMetaLevel);
}
}  // namespace

void MissionFights::Lead(CombatManager& combat) {
  TurnsManager::OnTurnStepStarts.Add(&combat, [&combat](ITurnTarget* who) {
    if (auto* mine = dynamic_cast<AbstractFighter*>(who); mine && mine->IsPlayer()) OrderAttack(combat, *mine);
  });
}

bool MissionFights::Wins(ArenaFight& fight) {
  CombatManager& combat = fight.Combat();
  FightWatch watch(combat);
  Lead(combat);
  CombatManager::OnCombatStarted.Add(&fight, [](CombatManager& started) {
    started.skillsAIDirector->attackerEvaluator->Resume(SEES_CHANCES);
    auto* powerUps = started.Get<CombatPowerUpManager>();
    // The first round has index 0 and gets no healing, and neither does a round that is fought
    // again.
    if (started.Arena.RoundIndex > 0 && !started.IsRoundRetry && powerUps->IsPowerUpFree(started.Arena.RoundIndex))
      powerUps->ApplyPowerUp(started.Arena.RoundIndex, *powerUps->fixedPowerUps.front());  // heals
  });
  return fight.Run() && fight.HasWon();
}

int MissionFights::CountWins(const CampaignMatch& mission, MatchDifficulties difficulty, int fights,
                             uint32_t firstSeed) {
  int won = 0;
  for (uint32_t seed = firstSeed; seed < firstSeed + uint32_t(fights); ++seed) {
    World world;
    auto match = ArenaFight::Prepare(mission, difficulty, seed);
    for (auto& [id, fighter] : match->playerInfo->fighters)
      fighter->normalizedHealth = Random::General().Range(SOUND, 1.0f);
    ArenaFight fight(match);
    // A maxRounds of 3 puts two in reserve; a match of one round gets none.
    for (int round = 1; round < match->maxRounds; ++round) fight.reserve.push_back(AnotherLike(*match));
    won += Wins(fight);
  }
  return won;
}
