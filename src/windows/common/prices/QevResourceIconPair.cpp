/*
 * Fills one pair of picture and amount, for a cost, a reward or what the player holds. SetResource
 * and SetReward go through Set, which writes label, icon and tooltip texts, and Explain then ties
 * the tooltip to a resource. When resources change, OnResources either reads the held amount again
 * or checks the price anew, depending on isHeld_.
 */
#include "windows/common/prices/QevResourceIconPair.h"

#include "engine/base/figures.h"
#include "rules/rewards/ResourceReward.h"
#include "rules/rewards/daily/DailyRewardManager.h"
#include "windows/common/tooltips/QevTooltipButton.h"

DESCRIBE(QevResourceIconPair) {
  type.Base<ResourceFollower>();
  FIELDS(autoCheck, quantityLabel, iconSprite);
}

void QevResourceIconPair::Set(int amount, const std::string& sprite, const std::string& titleKey,
                              const std::string& descriptionKey) {
  // The sign is dropped, so a difference of -250 reads as 250, and 0 reads as free. The wider type
  // is there because the lowest int has no positive counterpart in an int.
  quantityLabel->text = amount ? Words(Grouped(std::abs(int64_t(amount)))) : Words::Key(FREE_LABEL);
  iconSprite->icon = sprite;
  iconSprite->object->SetActive(!sprite.empty());
  object->SetActive(true);
  auto* about = object->GetInChildren<SpecialResourceTooltipButton>(true);
  if (!about) return;
  about->titleKey = titleKey;
  about->descriptionKey = descriptionKey;
  about->tooltipEnabled = !titleKey.empty();
}
void QevResourceIconPair::Explain(ResourceTypes type) {
  auto* about = object->GetInChildren<SpecialResourceTooltipButton>(true);
  if (!about) return;
  about->tooltipEnabled = true;
  about->resourceType = type;
}
void QevResourceIconPair::SetResource(const Cost& cost) {
  constexpr float LEANS = 13;  // degrees
  isHeld_ = false;
  resource = cost;
  Set(cost.quantity, IconOf(cost.type));
  iconSprite->object->SetLocalEuler({0, 0, cost.type == ResourceTypes::HARD_COIN ? LEANS : 0});
  // Has to follow Set, which turns the tooltip off when it gets no title key.
  Explain(cost.type);
}
void QevResourceIconPair::SetReward(const RewardCollection& reward) {
  const RewardSO* kind = RewardSO::Of(reward);
  if (!kind) return Set(reward.quantity, "");
  auto* some = dynamic_cast<const ResourceReward*>(kind);
  // A resource gets empty words here, as Explain below gives its tooltip the type instead.
  auto words = some ? DailyRewardManager::RewardInfo() : DailyRewardManager::GetRewardInfo(*kind, reward.quantity);
  Set(reward.quantity, kind->GetSprite(), words.titleKey, words.descriptionKey);
  if (some) Explain(some->resourceType);
}
void QevResourceIconPair::SetWithQuantityCheck(const Cost& cost) {
  SetResource(cost);
  CheckAvailability();
}
void QevResourceIconPair::SetHeld(ResourceTypes type) {
  autoCheck = false;
  int held = QevResourcesManager::Instance->GetResource(type);
  SetResource({type, held});
  // Set has just written the free label if the player holds 0, so the plain number is put over it.
  quantityLabel->text = Grouped(held);
  // Set last, because SetResource takes the pair for a price and clears it.
  isHeld_ = true;
}
void QevResourceIconPair::OnResources(ResourceTypes changed) {
  if (changed != resource.type) return;
  // A held amount has to be read again, while a price keeps its number and only its colour may
  // change.
  if (isHeld_) return SetHeld(changed);
  CheckAvailability();
}
void QevResourceIconPair::CheckAvailability() {
  if (!autoCheck) return;
  bool lacking = QevResourcesManager::Instance->GetResource(resource.type) < resource.quantity;
  quantityLabel->tone = lacking ? Tone::Loss : Tone::Plain;
}
