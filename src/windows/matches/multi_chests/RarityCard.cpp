/*
 * Shows one reward as a card and ticks it off later: Initialize clears the mark, Consume plays the
 * effects and brings the mark in when the burst has ended.
 */
#include "windows/matches/multi_chests/RarityCard.h"

#include "core/sound/SoundManager.h"
#include "engine/ui/token.h"
#include "engine/world/tween.h"
#include "rules/items/QevEquipableItemManager.h"

DESCRIBE(RarityCard) {
  type.Base<Component>();
  FIELDS(cardConsumed, particles, okImage);
}

void RarityCard::Initialize(const RewardCollection& shown) {
  reward = shown;
  isConsumed_ = false;
  okImage->SetActive(false);
  // The slot counts one higher than the enum: 2 is stored as 3.
  Get<Slot>()->rarity = int(reward.rarity) + 1;
}

void RarityCard::Consume() {
  isConsumed_ = true;
  particles->colour = QevEquipableItemManager::GetColorForRarity(reward.rarity);
  particles->Play();
  After(particles->seconds, [this] { okImage->SetActive(true); });
  SoundManager::PlayUI(cardConsumed);
  Tweens::Scale(*object, vec3(1.25f, 1.25f, 1), 0.15f).Loops(2, true);
}
