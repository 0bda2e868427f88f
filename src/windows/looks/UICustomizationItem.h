#pragma once
#include "data/enums/ResourceTypes.h"
#include "engine/ui/image.h"
#include "engine/ui/text.h"
#include "rules/rewards/TintReward.h"
#include "windows/common/displays/Lights.h"

// A bottle of a tint, or a price in another currency, with a number.
class UICustomizationItem : public Component {
 public:
  DESCRIBED_CLASS(UICustomizationItem)
  void Initialize(const TintReward& reward, int amount, bool showNumber);  // no number for none
  void Initialize(ResourceTypes currency, int amount);
  void SetRedText(bool state);

 private:
  void SetNumber(const std::string& text);
  Ref<Image> liquid, bottle;
  Ref<Text> number;
};

// A tint to choose.
class TintSlot : public Component {
 public:
  std::function<void()> onChoose;
  DESCRIBED_CLASS(TintSlot)
  void ShowBottle(const TintReward& tint, int uses);
  void Select(bool on);

 protected:
  void OnCreate() override;
  Ref<UICustomizationItem> item;
};

// One of a gladiator's colours.
class ColorSlot : public TintSlot {
 public:
  DESCRIBED_CLASS(ColorSlot)
  // Counted from 0; the bottle of a tint that was tried there takes the colour's place.
  void SetTint(int index, Colour colour, const TintReward* tint);

 private:
  Ref<Shade> brushStroke;
  Ref<Text> label;
};
