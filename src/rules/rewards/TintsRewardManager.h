#pragma once
#include "data/enums/BodyPartType.h"
#include "rules/rewards/TintReward.h"

// The tints that there are, in the order in which they are offered, and what changing a gladiator's looks costs in hard
// coins: "TintsRewardManager". The second list of prices is for whoever takes part in its trial.
class TintsRewardManager : public DataAsset {
 public:
  using Tints = std::vector<const TintReward*>;
  std::string m_path = "TintsScriptable";
  int m_basicCost = 125, m_basicCostB = 125;
  int m_mediumCost = 250, m_mediumCostB = 250;
  int m_skinCost = 250, m_skinCostB = 250;
  int m_premiumCost = 500, m_premiumCostB = 500;
  int m_hairCost = 100, m_beardCost = 100, m_bodyCost = 200, m_tattooCost = 300;
  int m_offerDurationHours = 24;

  static const TintsRewardManager& Get();
  const Tints& TintsReward() const;                      // those for the skin last
  const TintReward* Find(const std::string& key) const;  // none of an unknown one
  int OfferDurationHours() const { return m_offerDurationHours; }
  int GetCost(TintType type) const;      // of one tint
  int GetCost(BodyPartType part) const;  // of another look
  DESCRIBED_CLASS(TintsRewardManager)

 private:
  void RefreshData() const;
  mutable Tints m_tintRewards;
  mutable int generation_ = -1;
};
