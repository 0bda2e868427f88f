/*
 * Puts tints into the player's inventory as uses, and looks their names up under "TINT_" and the
 * key.
 */
#include "rules/rewards/TintReward.h"

#include "core/texts/VeltrinLocalization.h"
#include "data/player/BelongingsRecords.h"
#include "data/player/CurrentGame.h"

DESCRIBE(TintReward) {
  type.Base<RewardSO>();
  FIELDS(m_color, m_h, m_s, m_l, m_colorGradient1, m_colorGradient2, m_tintType, m_uses, m_showInFTUE, m_sortingOrder);
}

std::string TintReward::GetLocalizedName() const { return VeltrinLocalization::Get("TINT_" + key); }

int TintReward::ApplyReward(const RewardCollection& reward, bool, Object*) {
  if (!CurrentGame::gameData) return 0;
  // 3 tints of 5 uses add 15 uses, yet 3 is answered, as the line counts tints.
  CurrentGame::Belongings().AddTintToInventory(key, reward.quantity * m_uses, m_tintType);
  return reward.quantity;
}
