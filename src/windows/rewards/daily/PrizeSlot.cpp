/*
 * Copies a prize's picture, number, rarity and words into a slot, and into its tooltip if it has
 * one.
 */
#include "windows/rewards/daily/PrizeSlot.h"

#include "engine/base/figures.h"
#include "engine/ui/token.h"
#include "windows/common/tooltips/QevTooltipButton.h"

void PrizeSlot::Show(Slot& slot, const DailyRewardManager::RewardInfo& prize) {
  slot.icon = prize.sprite;
  // A single prize shows no number: 1 gives an empty text, 2 gives "2".
  slot.level = prize.quantity > 1 ? Grouped(prize.quantity) : "";
  // Clamped before the shift by one, so that 0 or less gives 1.
  slot.rarity = std::clamp(int(prize.rarity), 0, int(Rarity::R5)) + 1;
  if (auto* words = slot.Get<GeneralTitleAndDescriptionTooltipButton>()) {
    words->titleKey = prize.titleKey;
    words->descriptionKey = prize.descriptionKey;
    words->tokenSprite = prize.sprite;
    words->tooltipEnabled = !prize.titleKey.empty();
  }
}
