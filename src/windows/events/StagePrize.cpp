#include "windows/events/StagePrize.h"

#include "engine/base/figures.h"
#include "engine/ui/token.h"
#include "rules/rewards/daily/DailyRewardManager.h"

DESCRIBE(StagePrize) {
  type.Base<Component>();
  FIELDS(m_earnedCheck);
}

namespace {
using Recipe = ChestReward::ChestRewardInfo;

DailyRewardManager::RewardInfo LookOf(const Recipe& reward) {
  DailyRewardManager::RewardInfo info;
  if (!reward.guaranteeStatues.empty()) {
    Recipe statues;
    statues.guaranteeStatues = reward.guaranteeStatues;
    return DailyRewardManager::GetRewardInfo(statues);
  }
  if (reward.ramdomContent.empty()) return DailyRewardManager::GetRewardInfo(reward);
  const auto& loot = reward.ramdomContent[0];
  info.sprite = "chest";
  info.quantity = loot.quantityOrRolls;
  info.rarity = loot.rarity == Rarity::NONE ? Rarity::R2 : loot.rarity;
  return info;
}
}  // namespace

void StagePrize::Initialize(const Recipe& reward, bool isEarned) {
  auto info = LookOf(reward);
  Slot& slot = *Get<Slot>();
  slot.icon = info.sprite;
  slot.level = info.quantity > 1 ? Grouped(info.quantity) : "";
  slot.rarity = std::clamp(int(info.rarity), 0, int(Rarity::R5)) + 1;
  if (m_earnedCheck) m_earnedCheck->SetActive(isEarned);
}
