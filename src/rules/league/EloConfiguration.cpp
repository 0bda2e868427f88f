/*
 * Works out the player's next hidden rating after a win, a loss, a purchase or a return, and turns
 * a rating into a factor for the strength of enemies.
 */
#include "rules/league/EloConfiguration.h"

#include "engine/base/log.h"

DESCRIBE(EloConfiguration) {
  FIELDS(m_useElo, m_eloForWinWhenInPositiveElo, m_eloForWinWhenInNegativeElo, m_eloForLossWhenPositiveElo,
         m_eloForLossWhenNegativeElo, m_eloForPurchase, m_eloForReturn, m_timeAwayDays, m_minElo, m_maxElo,
         m_eloDifficultyCurve);
}

int EloConfiguration::ModifyElo(EloModifierType type, int elo) const {
  int now = 0;
  switch (type) {
    case EloModifierType::Win:
      now = elo + std::abs(elo < 0 ? m_eloForWinWhenInNegativeElo : m_eloForWinWhenInPositiveElo);
      break;
    case EloModifierType::Loss:
      now = elo - std::abs(elo < 0 ? m_eloForLossWhenNegativeElo : m_eloForLossWhenPositiveElo);
      break;
    case EloModifierType::Purchase:
      // Can only lower the rating: with the default of -8, a rating of 5 drops to -8 while -9
      // stays.
      now = std::min(elo, -std::abs(m_eloForPurchase));
      break;
    case EloModifierType::WelcomeBack:
      now = std::min(elo, -std::abs(m_eloForReturn));
      break;
    default:
      Log::Error("[ERROR] Unsupported EloModifierType {0}", EnumName(type));
  }
  Log::Info("NEW ELO {0} modifierType: {1}", now, EnumName(type));
  return now;
}

float EloConfiguration::GetEloModifier(int elo) const {
  // With the default curve a rating of 10 gives 1.5 and -10 gives 0.5; the floor keeps a deep
  // curve from reaching zero or less.
  return std::max(0.01f, m_eloDifficultyCurve.At(float(elo)) + 1);
}
