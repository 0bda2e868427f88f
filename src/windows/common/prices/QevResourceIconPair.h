#pragma once
#include "data/items/RewardCollection.h"
#include "engine/ui/image.h"
#include "engine/ui/text.h"
#include "windows/common/prices/ResourceFollower.h"

// An amount beside the picture of what it is an amount of. A price turns red while the player holds less.
class QevResourceIconPair : public ResourceFollower {
 public:
  static constexpr const char* FREE_LABEL = "_FREE";
  bool autoCheck = true;
  DESCRIBED_CLASS(QevResourceIconPair)

  // Of what is no resource the tooltip over the pair tells, if it has one.
  void Set(int amount, const std::string& sprite, const std::string& titleKey = "",
           const std::string& descriptionKey = "");
  void SetResource(const Cost& cost);
  void SetReward(const RewardCollection& reward);
  void SetWithQuantityCheck(const Cost& cost);
  void SetHeld(ResourceTypes type);  // what the player has of it, and goes on to have: 0 is no present
  void CheckAvailability();
  const Cost& Resource() const { return resource; }

 protected:
  void OnResources(ResourceTypes changed) override;
  Ref<Text> quantityLabel;
  Ref<Image> iconSprite;

 private:
  void Explain(ResourceTypes type);
  Cost resource;
  bool isHeld_ = false;  // an amount of the player's, and no price
};
