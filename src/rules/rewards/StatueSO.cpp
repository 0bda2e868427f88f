/*
 * Adds statues to the player's belongings and works out what a statue costs and which gladiators
 * it can give. Prices come from one list, read through CostAt, with the headquarters' level or,
 * for a special statue, the recruit's rank as the place in it. The preview of stats takes the
 * ranks that have a chance and the classes that are open, and measures sample gladiators made at
 * both ends.
 */
#include "rules/rewards/StatueSO.h"

#include "data/player/CurrentGame.h"
#include "data/player/GameData.h"
#include "engine/base/log.h"
#include "engine/world/world.h"
#include "rules/gladiators/FighterManager.h"
#include "rules/gladiators/classes/FighterClasses.h"
#include "rules/items/loot/VariableLootTable.h"

DESCRIBE(StatueSO) {
  type.Base<RewardSO>();
  FIELDS(id, descriptionKey, costs, minRarity, maxRarity, rewardRarity, availableTypes, gladiatorLevelItemsPath,
         equipedStatue, equipmentOptions);
}

namespace {
// A city without headquarters is asked as if it had just been founded.
int HqLevel() { return CurrentGame::gameData ? std::max(1, CurrentGame::gameData->GetHqLevel()) : 1; }
}  // namespace

int StatueSO::ApplyReward(const RewardCollection& reward, bool, Object*) {
  if (!CurrentGame::gameData) return 0;
  CurrentGame::gameData->AddStatue(id, uint32_t(reward.quantity));
  return reward.quantity;
}

const Object* StatueSO::LoadStatue(const std::string& id) { return Assets::Template("Fighter_Statues/" + id); }

Object* StatueSO::InstantiateModel() const {
  const Object* model = LoadStatue(id);
  return model ? &World::Get().Instantiate(*model) : nullptr;
}

QevResourcesCollection StatueSO::CostAt(int index, const char* error) const {
  // Without prices the last index would be -1, which is no valid upper end for the clamp below.
  if (costs.empty()) {
    Log::Error("[ERROR] {0} has no price", name);
    return {ResourceTypes::HARD_COIN, 0};
  }
  int last = int(costs.size()) - 1;
  // With 3 prices, index 5 logs the error and costs what index 2 does; a negative index takes the
  // first price without an error.
  if (index > last) Log::Error(error, index);
  return costs[size_t(std::clamp(index, 0, last))];
}

QevResourcesCollection StatueSO::GetCurrentCost() const {
  if (equipedStatue) return GetEquipedGladiatorCost();
  return CostAt(HqLevel() - 1, "[ERROR] Invalid HQ level to get statue cost, getting last available value");
}

QevResourcesCollection StatueSO::GetEquipedGladiatorCost() const {
  int rank = FighterRecruits::GetFighterRankForNewFighters(true);
  int price = CostAt(rank, "[ERROR] Initial rank {0} aout of range. You have to increase costs array.").quantity;
  // Only the number is taken from the list; the price is in hard coins whatever resource stands
  // there.
  return {ResourceTypes::HARD_COIN, price};
}

std::vector<FighterTypes> StatueSO::GetClassesAvailables() const {
  std::vector<FighterTypes> types = availableTypes;
  // An empty list means the same as ALL. Heroes are spared the level check below.
  if (types.empty() || std::find(types.begin(), types.end(), FighterTypes::ALL) != types.end())
    types = {FighterTypes::SWORD_SHIELD, FighterTypes::DUAL_WEAPON, FighterTypes::SPEAR, FighterTypes::TWO_HANDED,
             FighterTypes::HERO};
  std::erase_if(types, [hqLevel = HqLevel()](FighterTypes type) {
    return type != FighterTypes::HERO && hqLevel < FighterManager::GetFighterHqUnlockLevel(type);
  });
  return types;
}

StatueSO::MinMaxStats StatueSO::GetRanks(int hqLevel) const {
  MinMaxStats ranks;
  for (int rank = 0; rank < FighterLevels::MAX_RANKS_PLAYER; ++rank) {
    // Items are named from 1 while ranks count from 0, so rank 0 reads item "1". Only the ends are
    // kept: chances at ranks 1 and 3 alone still give 1 to 3.
    auto* loot = Assets::Load<VariableLootObject>(gladiatorLevelItemsPath + std::to_string(rank + 1));
    if (loot && loot->item.GetChance(float(hqLevel)) > 0) ranks.Include(rank);
  }
  // Left empty, min would be the greatest int and could overflow when CalculateMinMax turns it
  // into a level.
  if (ranks.IsEmpty()) ranks.Include(0);
  return ranks;
}

StatueSO::Ranges StatueSO::CalculateMinMax(int hqLevel) const {
  MinMaxStats ranks = GetRanks(hqLevel);
  Ranges ranges = {{"RANK", ranks}};
  struct End {
    int rank;
    Rarity rarity;
  };
  for (FighterTypes type : GetClassesAvailables()) {
    const FighterStats* original = type == FighterTypes::HERO ? nullptr : FighterClasses::GetFighterStats(type);
    if (!original) continue;  // heroes come out of no statue with stats of a class
    // Two samples stand for each class: the lowest rank with minRarity and the highest with
    // maxRarity. Each is a clone, so that setting it up leaves the stats of the class as they are.
    for (End end : {End{ranks.min, minRarity}, End{ranks.max, maxRarity}}) {
      std::shared_ptr<FighterStats> stats = original->Clone();
      FighterStatsSetUp::InitializeFighterStats(*stats, FighterLevels::LEVELS_PER_RANK * end.rank, end.rarity, 0, false,
                                                0, false);
      for (auto& base : stats->baseStats)
        if (auto* stat = base.stat ? stats->GetStat(base.stat->statType) : nullptr)
          ranges[EnumName(base.stat->statType)].Include(stat->GetTotalIntValue());
    }
  }
  return ranges;
}

const FighterTypeUnlockSO::Group* StatueSO::GetUnlockGroupContent(int hqLevel) const {
  const GameData* game = CurrentGame::gameData.get();
  if (!game) return nullptr;
  // As long as a bought unlock waits, only bought groups count; otherwise it is the first group
  // marked giveToUrserWhenAvailable that isn't unlocked yet.
  bool boughtOnesWait = game->ThereIsNewFighterTypeUnlockByInApp();
  for (auto* group : FighterTypeUnlockSO::Get().GetUnlocksGroups(hqLevel)) {
    int number = int(group->unlockGroup);
    bool isNext = boughtOnesWait ? game->IsThisFigtherUnlockByInApp(number)
                                 : group->giveToUrserWhenAvailable && !game->IsFighterUnlocked(number);
    if (isNext && !group->comingSoon) return group;
  }
  return nullptr;
}
