/*
 * Picks the card template that fits a reward's class and makes a copy of it under the given
 * parent.
 */
#include "windows/rewards/RewardInfoTemplates.h"

#include "engine/world/world.h"
#include "rules/rewards/ItemReward.h"
#include "rules/rewards/OrbReward.h"
#include "rules/rewards/ResourceReward.h"
#include "rules/rewards/TintReward.h"

DESCRIBE(RewardInfoTemplates) {
  type.Base<Component>();
  FIELDS(resourceRewardInfo, orbRewardInfo, equipableRewardInfo, statueRewardInfo, consumableRewardInfo,
         tintRewardInfo);
}

// Whatever matches none of the tests gets the statue card, so a new kind of reward needs its own
// test above that last line.
ChestRewardInfo* RewardInfoTemplates::For(const RewardSO& kind) const {
  if (dynamic_cast<const ResourceReward*>(&kind)) return resourceRewardInfo;
  if (dynamic_cast<const OrbReward*>(&kind)) return orbRewardInfo;
  if (dynamic_cast<const EquipableReward*>(&kind)) return equipableRewardInfo;
  if (dynamic_cast<const ConsumableReward*>(&kind)) return consumableRewardInfo;
  if (dynamic_cast<const TintReward*>(&kind)) return tintRewardInfo;
  return statueRewardInfo;
}

// The copy is switched on explicitly, so it shows even where its template is kept inactive.
ChestRewardInfo& RewardInfoTemplates::Make(const RewardSO& kind, Object* parent) const {
  ChestRewardInfo& card = World::Get().Instantiate(*For(kind), parent);
  card.object->SetActive(true);
  return card;
}
