/*
 * Finds out who can still fight for the player and how strong a team he could send. IsAnybodyLeft
 * asks this during a combat, so it also weighs who has fallen there, while FindFitTeam needs only
 * a match definition and fills its places from the roster, strongest first. Both read the current
 * game, and FindFitTeam filters and sorts a copy of the list, so the roster keeps its order.
 */
#include "rules/matches/PlayersReserve.h"

#include "data/player/CurrentGame.h"
#include "data/player/GameData.h"
#include "data/player/HeroRentController.h"
#include "engine/base/numbers.h"
#include "rules/gladiators/levels/FighterLevels.h"
#include "rules/matches/CombatManager.h"
#include "rules/matches/ShownPower.h"
#include "rules/matches/definitions/BaseMatch.h"

namespace {
bool IsFree(const FighterData& fighter) { return !fighter.IsDead() && CurrentGame::Roster().IsFreeToFight(fighter); }

// Whether the match admits any of that class.
bool IsAdmitted(const CombatManager& combat, FighterTypes type) {
  // A class without a restriction is admitted. A positive quantity is not compared with how many
  // have been placed already.
  for (auto& restriction : combat.ClassRestrictions)
    if (restriction->fighterType == type && restriction->quantity <= 0) return false;
  return true;
}

// One who has come along stays until he falls, also when he is lent no more.
bool IsLentHeroLeft(const CombatManager& combat) {
  const MatchSnapshot& match = *combat.Arena.MatchSnapshot;
  bool hasCome = false;
  if (const auto& side = match.Side(combat.PlayerIsAttacker()))
    for (auto& [id, fighter] : side->fighters) {
      if (!fighter->isHeroTestFigther) continue;
      // One living lent hero settles it; a fallen one only sets hasCome, so that no second one is
      // offered in his place.
      if (!combat.IsFighterDead(id, true)) return true;
      hasCome = true;
    }
  return !hasCome && IsAdmitted(combat, FighterTypes::HERO) &&
         PlayersReserve::LentHero(match, CurrentGame::Roster().fighters);
}
}  // namespace

std::shared_ptr<FighterData> PlayersReserve::LentHero(const MatchSnapshot& match, const Fighters& own) {
  const HeroRentController* rent = HeroRentController::Instance;
  bool isOffered = rent && rent->HasAHeroToTest() && CurrentGame::gameData;
  if (!isOffered || match.type == MatchTypes::MULTIPLAYER_EVENT_CONFIG) return nullptr;
  auto hero = rent->GetCurrentHeroData(CurrentGame::gameData->GetBestFighterMetalevel());
  // No hero counts as owned as well, so either way nullptr is returned.
  bool isOwned = !hero || std::any_of(own.begin(), own.end(),
                                      [&](auto& f) { return f->type == FighterTypes::HERO && f->name == hero->name; });
  return isOwned ? nullptr : hero;
}

bool PlayersReserve::IsAnybodyLeft(const CombatManager& combat) {
  const Fighters& own = CurrentGame::Roster().fighters;
  bool isOwnLeft = std::any_of(own.begin(), own.end(), [&](auto& fighter) {
    return IsFree(*fighter) && IsAdmitted(combat, fighter->type) && !combat.IsFighterDead(fighter->id, true);
  });
  return isOwnLeft || IsLentHeroLeft(combat);
}

bool PlayersReserve::IsFit(float health) { return health >= FighterLevels::FIT; }

float PlayersReserve::HealthOf(const CombatManager& combat, const FighterData& fighter) {
  const MatchSnapshot& match = *combat.Arena.MatchSnapshot;
  if (match.type == MatchTypes::MULTIPLAYER_EVENT_CONFIG) return 1;
  // The latest round in which he fought decides: after rounds 0 and 1 it is the result of round 1.
  // Without any result the roster's health holds.
  for (auto round = combat.RoundResults.rbegin(); round != combat.RoundResults.rend(); ++round)
    if (auto* result = round->GetFighterResult(fighter.id, round->roundIndex, match.playerInfo->id))
      return result->originalNormalizedHealth;
  return fighter.normalizedHealth;
}

PlayersReserve::FitTeam PlayersReserve::FindFitTeam(const BaseMatch& match) {
  FitTeam team;
  if (!CurrentGame::gameData) return team;
  Fighters free = CurrentGame::Roster().fighters;
  // The dead stay in the list, so they still claim a place in the count of all.
  std::erase_if(free, [](auto& fighter) { return !IsFree(*fighter) && !fighter->IsDead(); });
  std::stable_sort(free.begin(), free.end(), [](auto& a, auto& b) { return a->power > b->power; });
  auto placesFor = [&](FighterTypes type) { return match.GetFighterClassRestriction(type, true)->quantity; };
  int places = placesFor(FighterTypes::ALL), sound = 0, all = 0;
  float power = 0;
  std::map<FighterTypes, int> soundOf, allOf;
  for (auto& fighter : free) {
    int ofClass = placesFor(fighter->type);
    // Counts the team as if nobody were wounded. With three places, no tighter class limits and
    // powers 90, 80, 70 and 60, of whom 90 is wounded, both counts reach 3 and the team is full;
    // without the 60, sound stays at 2.
    if (all < places && allOf[fighter->type] < ofClass) ++all, ++allOf[fighter->type];
    if (!IsFit(fighter->normalizedHealth)) {
      ++team.wounded;
    } else if (sound < places && soundOf[fighter->type] < ofClass) {
      ++sound, ++soundOf[fighter->type];
      power += ShownPower::ShareAt(fighter->normalizedHealth) * float(fighter->power);
    }
  }
  team.power = RoundToEven(power);  // as in the arena: all together
  team.isFull = sound >= all;
  return team;
}
