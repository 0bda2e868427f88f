#pragma once
#include "engine/base/type.h"

ENUM(XpGainReason, int32_t, Normal, PowerDifferenceClamped, LevelClamped)

// What a match did to one gladiator, in one round or over all of them. Health is a fraction.
struct FighterResult {
  using XpGainReason = ::XpGainReason;

  std::string fighterId;
  int xp = 0;
  int level = 0;
  float currentLevelProgress = 0;
  float healthProgressDiff = 0;
  float originalNormalizedHealth = 0;   // left at the end of the fight
  float normalizedHealth = 0;           // written back to the gladiator
  float startingNormalizedHealth = 1;   // before the match
  float unboostedHealthNormalized = 1;  // without healing boosters and perks
  bool trainingLossRefreshedFeedback = false;
  int power = 0;
  bool isDead = false;
  XpGainReason xpGainReason = XpGainReason::Normal;

  FighterResult() = default;
  explicit FighterResult(std::string fighterId) : fighterId(std::move(fighterId)) {}
  void MergeResultFromOtherRound(const FighterResult& other);
  DESCRIBED(FighterResult)
};
