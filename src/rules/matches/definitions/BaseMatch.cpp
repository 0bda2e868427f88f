/*
 * Answers what a match costs, what it pays, who may take part and how much fame is at stake, and
 * finds the definition behind a snapshot. Difficulties serve as indexes into the lists, and one
 * beyond the end of a list leads to a fallback or a logged error. Subclasses supply the name and
 * whether a match was already played, and the reward methods here call back into them. Figures
 * common to all matches come from MatchsFactorySettings.
 */
#include "rules/matches/definitions/BaseMatch.h"

#include "core/texts/LocalizationManager.h"
#include "data/matches/MatchSnapshot.h"
#include "engine/base/log.h"
#include "engine/base/numbers.h"
#include "engine/base/random.h"
#include "rules/gladiators/FighterSurroundings.h"
#include "rules/gladiators/levels/FighterLevels.h"
#include "rules/matches/factory/MatchsFactorySettings.h"

DESCRIBE(BaseMatch::CostsArray) { FIELDS(costs); }
DESCRIBE(BaseMatch) {
  type.Base<DataAsset>();
  FIELDS(type, mode, costsArray, randomRewards, customStartTable, fixedRewards, fighterClassRestrictions,
         fighterClassRestrictionsTestB, scene, canSurrender, multiChestsRewardProbability, skillsAIDifficultyForPlayer,
         skillsAIDifficultyForEnemy, returnMoney, recordReplay, canChangeCombatSpeed, useDifficultyBalance,
         difficultyBalance, giveFixedRewardsWhenLose, useCombatFighterScales, addFame, combatModeSO);
}

std::string BaseMatch::PlayerCombatDataForFameAndXp::ToString() const {
  return Log::Fill(
      "[PlayerCombatDataForFameAndXp] combatPower:{0} combatPowerMean:{1} playerPower:{2} playerFame:{3}",
      {Log::ToText(combatPower), Log::ToText(combatPowerMean), Log::ToText(playerPower), Log::ToText(playerFame)});
}

// A list may be shorter than the number of difficulties, and an entry may be empty; both mean that
// there is no reward.
bool BaseMatch::HasFixedRewards(MatchDifficulties difficulty) const {
  return size_t(difficulty) < fixedRewards.size() && !fixedRewards[size_t(difficulty)].array.empty();
}

bool BaseMatch::HasRandomRewards(MatchDifficulties difficulty) const {
  return size_t(difficulty) < randomRewards.size() && !randomRewards[size_t(difficulty)].empty();
}

// The result points into randomRewards, so it holds only while this definition lives and that list
// is unchanged.
const BaseMatch::LootTables* BaseMatch::GetRandomRewards(MatchDifficulties difficulty) const {
  if (HasRandomRewards(difficulty)) return &randomRewards[size_t(difficulty)];
  Log::Error("[ERROR] No random rewards for the given difficulty: {0} Difficulty: {1}", GetName(),
             EnumName(difficulty));
  return nullptr;
}

// HasFixedRewards is virtual, and a subclass may say no for a match already played; then this logs
// an error and returns nothing. Callers should ask HasFixedRewards first.
std::vector<RewardCollection> BaseMatch::GetFixedRewardsSkippingHardCoinsIfNeeded(const MatchSnapshot& match) const {
  MatchDifficulties difficulty = match.difficulty;
  if (!HasFixedRewards(difficulty)) {
    Log::Error("[ERROR] No fixed rewards for the given difficulty: {0} Difficulty: {1}", GetName(),
               EnumName(difficulty));
    return {};
  }
  // A copy, so that taking out rewards below leaves the definition as it is for the next match.
  std::vector<RewardCollection> rewards = fixedRewards[size_t(difficulty)].array;
  // Hard coins are recognised only by the end of the asset's path, so renaming that asset would
  // let them be given again.
  if (IsAlreadyPlayed(difficulty))
    std::erase_if(rewards, [](auto& reward) { return reward.rewardType.Path().ends_with("Hard Reward"); });
  return rewards;
}

std::vector<std::shared_ptr<FighterClassRestrictionsSV>> BaseMatch::InitializeRestrictions() const {
  std::vector<std::shared_ptr<FighterClassRestrictionsSV>> all;
  for (FighterTypes wanted : {FighterTypes::SWORD_SHIELD, FighterTypes::DUAL_WEAPON, FighterTypes::SPEAR,
                              FighterTypes::TWO_HANDED, FighterTypes::ALL, FighterTypes::HERO}) {
    // With true as second argument a restriction comes back for each type, so the optional can be
    // dereferenced. Initialize works on the new object and not on the definition.
    all.push_back(std::make_shared<FighterClassRestrictionsSV>(*GetFighterClassRestriction(wanted, true)));
    all.back()->Initialize();
  }
  return all;
}

std::optional<FighterClassRestrictionsSV> BaseMatch::GetFighterClassRestriction(FighterTypes wanted,
                                                                                bool returnDefaultIfNotFound) const {
  // The second list counts only if it is filled and the feature is active; otherwise the ordinary
  // one is searched. The first entry of the wanted type wins.
  bool isTestB =
      !fighterClassRestrictionsTestB.empty() && FighterSurroundings::IsAbFeatureActive(CampaignTypes::FtueTwoStatues);
  for (const auto& restriction : isTestB ? fighterClassRestrictionsTestB : fighterClassRestrictions)
    if (restriction.fighterType == wanted) return restriction;
  // Stands before the general default, so a hero without an entry gets 1 or 0 but not 3, and no
  // error even when the caller wants no default. Which of the two depends on the ordinary list,
  // also when the other one was searched.
  if (wanted == FighterTypes::HERO)
    return FighterClassRestrictionsSV::CreateRestriction(wanted, fighterClassRestrictions.empty() ? 1 : 0);
  if (returnDefaultIfNotFound) return FighterClassRestrictionsSV::CreateRestriction(wanted, 3);
  Log::Error("[ERROR] No restriction found for type: {0} ", EnumName(wanted));
  return {};
}

std::vector<QevResourcesCollection> BaseMatch::GetCosts(MatchDifficulties difficulty) const {
  // Only the first cost of the first entry is used; the difficulty changes its quantity, not the
  // choice of entry.
  if (costsArray.empty() || costsArray.front().costs.empty()) return {};
  const auto& multipliers = MatchsFactorySettings::Get().costDifficultyMultipliers;
  size_t index = size_t(difficulty);
  if (index >= multipliers.size()) {
    Log::Error("[ERROR] No costs for the given difficulty: {0} max allowed: {1}", EnumName(difficulty),
               multipliers.size());
    // Falls back to the last multiplier. With no multipliers at all this wraps to a huge index,
    // which is why the list is checked again before it is read; the cost then stays as defined.
    index = multipliers.size() - 1;
  }
  QevResourcesCollection cost = costsArray.front().costs.front();
  // Rounded down: 5 at a multiplier of 1.5 costs 7.
  if (!multipliers.empty()) cost.quantity = int(std::floor(multipliers[index] * float(cost.quantity)));
  return {cost};
}

bool BaseMatch::DoMultiChestsRoll() const { return Random::General().Value() <= multiChestsRewardProbability; }

// Positive when the current side is the stronger. The weight is read at the weaker side's power,
// so swapping the sides changes only the sign: 300 against 200 and 200 against 300 both read the
// curve at 200, with differences of 100 and -100.
float BaseMatch::GetPowerDifferenceFactor(int currentPower, int opponentPower) const {
  float weight =
      MatchsFactorySettings::Get().powerDifferenceFactorCurve.At(float(std::min(currentPower, opponentPower)));
  return weight * float(currentPower - opponentPower) / FighterLevels::fighterPowerDifferenceBetweenLevels;
}

float BaseMatch::GetPowerDifferenceFactor(const PlayerCombatDataForFameAndXp& current,
                                          const PlayerCombatDataForFameAndXp& opponent) const {
  // Only the combat power counts here. GetFame comes through this virtual overload, so a subclass
  // that overrides it changes the fame too.
  return GetPowerDifferenceFactor(current.combatPower, opponent.combatPower);
}

int BaseMatch::GetFame(MatchDifficulties, const PlayerCombatDataForFameAndXp& current,
                       const PlayerCombatDataForFameAndXp& opponent, bool hasWon) const {
  const MatchsFactorySettings& settings = MatchsFactorySettings::Get();
  float factor = GetPowerDifferenceFactor(current, opponent);
  // The curve is read from the winner's point of view in both cases. If 300 beats 200, the
  // winner's factor is positive, and the loser's negative one is turned round to the same value,
  // so one loses as much as the other gains.
  float fame =
      settings.fameModiferByCombatDifficulty.At(hasWon ? factor : -factor) * MatchsFactorySettings::BASE_COMBAT_FAME;
  // Rounding could leave 0, so a win brings at least 1 and a defeat takes at least 1.
  return hasWon ? std::max(1, RoundToEven(fame)) : std::min(-1, RoundToEven(-fame));
}

void BaseMatch::LogWrongMode(const std::string& wanted) const {
  Log::Error("[ERROR] Error casting combatModeSO of type: {0} in the match: {1}", wanted, GetName());
}

std::string BaseMatch::GetMatchModeLogo(MatchMode mode) {
  switch (mode) {
    case MatchMode::ROUNDS:
      return "rounds";
    case MatchMode::ROUNDS_SURVIVAL:
      return "survival";
    case MatchMode::ROUNDS_HORDE:
      return "horde";
    // Has its own case so that the ordinary mode gets the normal logo without the warning meant
    // for modes nobody has provided for.
    case MatchMode::DEFAULT:
      break;
    default:
      Log::Warning("[WARNING] No case defined for MatchMode: {0}. Using default logo.", EnumName(mode));
  }
  return "normal";
}

std::string BaseMatch::GetLocalizedMatchMode(MatchMode mode) {
  // The key is built from the enumerator's name, as in MATCH_MODE_ROUNDS, so renaming an
  // enumerator needs the texts renamed as well.
  return LocalizationManager::getInstance().GetText("MATCH_MODE_" + EnumName(mode));
}

BaseMatch* BaseMatch::LoadBaseMatchFromResources(const std::string& folder) {
  // An empty or unknown path is sorted out before loading, so it ends in the error below and a
  // null result.
  BaseMatch* match = folder.empty() || !Assets::Exists(folder) ? nullptr : Assets::Load<BaseMatch>(folder);
  if (!match) Log::Error("[ERROR] {0} not found. MatchType: {1}", folder, TypeOf<BaseMatch>().name);
  return match;
}

BaseMatch* BaseMatch::Find(MatchSnapshot& match) {
  // Silent only when there is neither a loaded match nor a reference. A reference that cannot be
  // loaded still logs errors through Of.
  return match.match || !match.originalBaseMatchReference.empty() ? Of(match) : nullptr;
}

BaseMatch* BaseMatch::Of(MatchSnapshot& match) {
  // The loaded match is kept in the snapshot, so later calls do not load it again. A failure is
  // not remembered: each further call tries, and logs, once more.
  if (!match.match) match.match = LoadBaseMatchFromResources(match.originalBaseMatchReference);
  if (!match.match) Log::Error("[ERROR] Error loading the BaseMatch for this MatchSnapshot");
  return match.match;
}
