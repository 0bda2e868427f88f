#pragma once
#include "data/enums/TintType.h"
#include "engine/base/colour.h"
#include "rules/rewards/RewardSO.h"

// A tint for what gladiators wear; each has some uses.
class TintReward : public RewardSO {
 public:
  Colour m_color;
  float m_h = 0, m_s = 0, m_l = 0;
  Colour m_colorGradient1, m_colorGradient2;  // of one with two colours
  TintType m_tintType = TintType::Basic;
  int m_uses = 1;
  bool m_showInFTUE = true;
  int m_sortingOrder = 0;

  int ApplyReward(const RewardCollection& reward, bool isPayment, Object* source) override;
  std::string GetSprite() const override { return sprite.empty() ? "brush" : sprite; }
  std::string GetLocalizedName() const override;
  std::string GetResourcesPath() const override { return "TintsScriptable/" + EnumName(m_tintType) + "/" + name; }
  DESCRIBED_CLASS(TintReward)
};
