#pragma once
#include "data/items/RewardCollection.h"
#include "engine/sound/clip.h"
#include "windows/common/displays/Lights.h"

// One of the better things that still lie in the chests; it is ticked off when a chest gives one as rare.
class RarityCard : public Component {
 public:
  AssetRef<SoundClip> cardConsumed;
  DESCRIBED_CLASS(RarityCard)

  void Initialize(const RewardCollection& reward);
  void Consume();
  ::Rarity Rarity() const { return reward.rarity; }
  bool IsConsumed() const { return isConsumed_; }

 private:
  Ref<SparkBurst> particles;
  Ref<Object> okImage;
  RewardCollection reward;
  bool isConsumed_ = false;
};
