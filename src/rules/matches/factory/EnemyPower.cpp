/*
 * Works out the power and the loot level of the enemies from the gladiators that the player owns.
 * Both build a range from the weakest and strongest of them and pick a point in it by a difficulty
 * progress between 0 and 1. The power method computes that progress and hands it back, so that a
 * caller can pass the same value on for the loot level.
 */
#include "rules/matches/factory/EnemyPower.h"

#include "data/player/CurrentGame.h"
#include "data/player/RosterRecords.h"
#include "data/player/UserInfo.h"
#include "engine/base/numbers.h"
#include "engine/base/random.h"
#include "rules/matches/factory/MatchsFactorySettings.h"

namespace {
// Of the three lowest and the three highest, or of as many as there are.
struct Ends {
  float low = 0, high = 0;
  // Sums, not means: 10, 20, 30, 40 gives low 60 and high 90. With three values or fewer both ends
  // are equal, and an empty list leaves 0.
  explicit Ends(std::vector<int> values) {
    std::sort(values.begin(), values.end());
    size_t count = std::min<size_t>(3, values.size());
    for (size_t i = 0; i < count; ++i) {
      low += float(values[i]);
      high += float(values[values.size() - 1 - i]);
    }
  }
};

template <class ValueOf>
std::vector<int> OfAllGladiators(ValueOf valueOf) {
  std::vector<int> values;
  if (CurrentGame::gameData)
    for (auto& fighter : CurrentGame::Roster().fighters) values.push_back(valueOf(*fighter));
  return values;
}

}  // namespace

float EnemyPower::GetDifficultyProgress(bool useDifficultyBalance, float balance) {
  // A balance from -1 to 1 becomes 0 to 1, and no random number is used up.
  if (useDifficultyBalance) return (balance + 1) * 0.5f;
  float drawn = Random::General().Range(-1.0f, 1.0f);
  float progress = MatchsFactorySettings::Get().difficultyProbabilityCurve.At(drawn) * 0.5f;
  // Draws above 0 mirror the curve: a curve value of 0.4 gives 0.2 for a draw of 0 or less, and
  // 0.8 above it.
  return drawn > 0 ? 1 - progress : progress;
}

int EnemyPower::GetCombatPowerBasedOnUserFighters(bool useDifficultyBalance, float progress,
                                                  MatchDifficulties difficulty, float& difficultyProgress) {
  const auto& settings = MatchsFactorySettings::Get();
  difficultyProgress = 0.5f;
  std::vector<int> powers = OfAllGladiators([](const FighterData& f) { return f.power; });
  if (powers.empty()) return 0;
  Ends ends(powers);
  const UserInfo* user = CurrentGame::User();
  // From this level on a small roster is scaled up as if it had three: two gladiators of 100 count
  // as 200 * 1.5 = 300. It comes before the curve is read, because the curve is looked up at the
  // sum.
  if (powers.size() < 3 && user && user->GetLevel() >= MatchsFactorySettings::CITY_LEVEL_TO_NORMAL_ENEMY_NUMBER) {
    float asThree = 3.0f / float(powers.size());
    ends.low *= asThree;
    ends.high *= asThree;
  }
  const Curve& variation = settings.powerDifficultyVariation;
  int hard = RoundToEven(ends.high * variation.At(ends.high));
  float base = difficulty == MatchDifficulties::NORMAL ? ends.low : ends.high;
  // The variation is mirrored downwards: at 1.2 a base of 1000 gives 1000 - 200 = 800. The result
  // is at least 100.
  int easy = std::max(RoundToEven(base - (base * variation.At(base) - base)), 100);
  difficultyProgress = GetDifficultyProgress(useDifficultyBalance, progress);
  return RoundToEven(glm::mix(float(easy), float(hard), std::clamp(difficultyProgress, 0.0f, 1.0f)));
}

int EnemyPower::GetCombatLootMetalevelBasedOnUserFighters(float difficultyProgress) {
  Ends ends(OfAllGladiators([](const FighterData& f) { return f.GetMetaLevel(false); }));
  // The sums become means of three here: 6 and 18 turn into 2 and 6, and a progress of 0.25 picks
  // 3.
  return RoundToEven(glm::mix(ends.low / 3, ends.high / 3, std::clamp(difficultyProgress, 0.0f, 1.0f)));
}
