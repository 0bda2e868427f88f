#pragma once
#include "engine/base/curve.h"

ENUM(EloModifierType, int32_t, None = -1, Win = 0, Loss = 1, Purchase = 2, WelcomeBack = 3)

// How the hidden rating moves, and what it does to the strength of enemies. Of steps and ceilings only the amount
// counts, not the sign.
struct EloConfiguration {
  bool m_useElo = false;
  int m_eloForWinWhenInPositiveElo = 1, m_eloForWinWhenInNegativeElo = 1;
  int m_eloForLossWhenPositiveElo = -1, m_eloForLossWhenNegativeElo = -1;
  int m_eloForPurchase = -8, m_eloForReturn = -2;  // no higher than that afterwards
  float m_timeAwayDays = 7;                        // from which somebody counts as returned
  int m_minElo = -10, m_maxElo = 10;
  Curve m_eloDifficultyCurve = Curve::Through({{-10, -0.5f}, {10, 0.5f}});

  bool UseElo() const { return m_useElo; }
  int ModifyElo(EloModifierType type, int elo) const;  // not within the limits yet
  int Clamp(int elo) const { return std::clamp(elo, m_minElo, std::max(m_minElo, m_maxElo)); }
  float GetEloModifier(int elo) const;
  DESCRIBED(EloConfiguration)
};
