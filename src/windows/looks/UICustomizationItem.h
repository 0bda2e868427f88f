#pragma once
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

// A place for a colour: of a gladiator's part, or a tint to choose.
class ColorSlot : public Component {
 public:
  std::function<void()> onChoose;
  DESCRIBED_CLASS(ColorSlot)
  // One of a gladiator's colours, counted from 0; with a tint that was tried there its bottle stands on it.
  void SetTint(int index, Colour colour, const TintReward* tint);
  void ShowBottle(const TintReward& tint, int uses);
  void Select(bool on);

 protected:
  void OnCreate() override;

 private:
  Ref<Shade> brushStroke;
  Ref<UICustomizationItem> item;
  Ref<Text> label;
};
