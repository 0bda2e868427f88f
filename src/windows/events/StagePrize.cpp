#include "windows/events/StagePrize.h"

#include "engine/base/figures.h"
#include "engine/ui/text.h"
#include "engine/ui/token.h"

DESCRIBE(StagePrize) {
  type.Base<Component>();
  FIELDS(m_earnedCheck);
}
DESCRIBE(StagePrizes) {
  type.Base<Component>();
  FIELDS(fight, things);
}

void StagePrize::Initialize(const DailyRewardManager::RewardInfo& info, bool isEarned) {
  Slot& slot = *Get<Slot>();
  slot.icon = info.sprite;
  slot.level = info.quantity > 1 ? Grouped(info.quantity) : "";
  slot.rarity = std::clamp(int(info.rarity), 0, int(Rarity::R5)) + 1;
  m_earnedCheck->SetActive(isEarned);
}

void StagePrizes::Initialize(int stage, const DailyRewardManager::Recipe& reward, bool isEarned) {
  fight->text = Words::Key("SINGLE_PLAYER_EVENTS_COMBATS", {std::to_string(stage + 1)});
  things.Show(DailyRewardManager::GetRewardInfos(reward),
              [&](StagePrize& prize, const DailyRewardManager::RewardInfo& info) { prize.Initialize(info, isEarned); });
}
