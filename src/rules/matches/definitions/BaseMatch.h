#pragma once
#include "data/enums/MatchDifficulties.h"
#include "data/enums/MatchMode.h"
#include "data/enums/MatchTypes.h"
#include "data/items/RewardCollection.h"
#include "data/resources/QevResourcesCollection.h"
#include "rules/matches/definitions/CombatModeSO.h"
#include "rules/matches/definitions/FighterClassRestrictionsSV.h"
#include "rules/rewards/RandomReward.h"

struct MatchResult;
struct MatchSnapshot;

// What a match is before it is played: arena, costs, rewards and switches. Lists by difficulty start with NORMAL.
class BaseMatch : public DataAsset {
 public:
  struct CostsArray {
    std::vector<QevResourcesCollection> costs;
    DESCRIBED(CostsArray)
  };
  struct PlayerCombatDataForFameAndXp {
    int combatPower = 0;
    int combatPowerMean = 0;
    int playerPower = 0;
    int playerFame = 0;
    std::string ToString() const;
  };
  using LootTables = std::vector<RandomReward>;

  MatchTypes type = MatchTypes::CAMPAIGN;
  MatchMode mode = MatchMode::DEFAULT;
  std::vector<CostsArray> costsArray;
  std::vector<LootTables> randomRewards;
  LootTables customStartTable;
  std::vector<FixedRewardArray> fixedRewards;
  std::vector<FighterClassRestrictionsSV> fighterClassRestrictions;
  std::vector<FighterClassRestrictionsSV> fighterClassRestrictionsTestB;  // with two first statues; empty: the same
  std::string scene;
  bool canSurrender = true;
  float multiChestsRewardProbability = 1;
  float skillsAIDifficultyForPlayer = 0;  // 0: that side's AI uses no skills
  float skillsAIDifficultyForEnemy = 0;
  bool returnMoney = true;  // to whoever leaves before the fight
  bool recordReplay = false;
  bool canChangeCombatSpeed = true;
  bool useDifficultyBalance = false;
  float difficultyBalance = 0;  // -1 easy to 1 hard
  bool giveFixedRewardsWhenLose = false;
  bool useCombatFighterScales = false;
  bool addFame = false;
  AssetRef<CombatModeSO> combatModeSO;

  virtual std::string GetName() const = 0;
  virtual std::string GetResourcesFolder() const = 0;  // where it is loaded from again
  virtual bool IsAlreadyPlayed(MatchDifficulties difficulty) const = 0;
  virtual int GetTotalPower(MatchDifficulties difficulty) const = 0;  // of the enemy side
  virtual int GetLootMetalevel(const MatchSnapshot& match) const = 0;
  virtual bool IsForClan() const { return false; }  // which looks after those who are hurt in it
  virtual bool PaysWhenLost(const MatchSnapshot&) const { return giveFixedRewardsWhenLose; }
  virtual void DoSavegameOperationsWhenMatchEnds(MatchResult& result) const {}
  virtual bool HasFixedRewards(MatchDifficulties difficulty) const;
  // Hard coins are given once only.
  virtual std::vector<RewardCollection> GetFixedRewardsSkippingHardCoinsIfNeeded(const MatchSnapshot& match) const;
  std::vector<std::shared_ptr<FighterClassRestrictionsSV>> InitializeRestrictions() const;
  virtual std::vector<QevResourcesCollection> GetCosts(MatchDifficulties difficulty) const;
  virtual float GetPowerDifferenceFactor(const PlayerCombatDataForFameAndXp& current,
                                         const PlayerCombatDataForFameAndXp& opponent) const;

  bool HasRandomRewards(MatchDifficulties difficulty) const;
  const LootTables* GetRandomRewards(MatchDifficulties difficulty) const;
  std::optional<FighterClassRestrictionsSV> GetFighterClassRestriction(FighterTypes wanted,
                                                                       bool returnDefaultIfNotFound) const;
  bool DoMultiChestsRoll() const;
  int GetFame(MatchDifficulties difficulty, const PlayerCombatDataForFameAndXp& current,
              const PlayerCombatDataForFameAndXp& opponent, bool hasWon) const;
  float GetPowerDifferenceFactor(int currentPower, int opponentPower) const;

  template <class T>
  T* GetCombatModeSO() const {
    T* mode = dynamic_cast<T*>(combatModeSO.Get());
    if (!mode) LogWrongMode(TypeOf<T>().name);
    return mode;
  }
  static std::string GetMatchModeLogo(MatchMode mode);  // an icon
  static std::string GetLocalizedMatchMode(MatchMode mode);
  static BaseMatch* LoadBaseMatchFromResources(const std::string& folder);
  // That a snapshot was made from; none, and an error, when it is gone.
  static BaseMatch* Of(MatchSnapshot& match);
  static BaseMatch* Find(MatchSnapshot& match);  // none, without a word, when it was made from none
  static const Type& StaticType();
  static void Describe(TypeBuilder<BaseMatch>& type);

 private:
  void LogWrongMode(const std::string& wanted) const;
};
