/*
 * Serves the list of tints and the prices of looks from one asset. The list is loaded and sorted
 * when the assets' generation differs from the one last seen, and Find goes through the same list.
 * Prices of tints can depend on whether the trial is active, those of other looks don't.
 */
#include "rules/rewards/TintsRewardManager.h"

#include "rules/gladiators/FighterSurroundings.h"

DESCRIBE(TintsRewardManager) {
  type.Base<DataAsset>();
  FIELDS(m_path, m_basicCost, m_basicCostB, m_mediumCost, m_mediumCostB, m_skinCost, m_skinCostB, m_premiumCost,
         m_premiumCostB, m_hairCost, m_beardCost, m_bodyCost, m_tattooCost, m_offerDurationHours);
}

const TintsRewardManager& TintsRewardManager::Get() {
  // Carries the default prices of the class, for when the asset can't be loaded.
  static const TintsRewardManager plain;
  const TintsRewardManager* prices = Assets::Load<TintsRewardManager>("TintsRewardManager");
  return prices ? *prices : plain;
}

void TintsRewardManager::RefreshData() const {
  auto all = Assets::LoadAll<TintReward>(m_path);
  m_tintRewards.assign(all.begin(), all.end());
  std::stable_sort(m_tintRewards.begin(), m_tintRewards.end(), [](const TintReward* a, const TintReward* b) {
    bool aIsSkin = a->m_tintType == TintType::Skin, bIsSkin = b->m_tintType == TintType::Skin;
    // Skin decides before the sorting order: a skin tint with order 1 stands behind a basic one
    // with order 9. Equal orders stay as they were loaded.
    return aIsSkin != bIsSkin ? bIsSkin : a->m_sortingOrder < b->m_sortingOrder;
  });
}

const TintsRewardManager::Tints& TintsRewardManager::TintsReward() const {
  // The exchange notes the new generation in the same step, so one change brings one reload.
  if (std::exchange(generation_, Assets::Generation()) != Assets::Generation()) RefreshData();
  return m_tintRewards;
}

const TintReward* TintsRewardManager::Find(const std::string& key) const {
  for (const TintReward* tint : TintsReward())
    if (tint->key == key) return tint;
  return nullptr;
}

int TintsRewardManager::GetCost(TintType type) const {
  bool isInTrial = FighterSurroundings::IsAbFeatureActive(CampaignTypes::Customization);
  switch (type) {
    case TintType::Basic:
      return isInTrial ? m_basicCostB : m_basicCost;
    case TintType::Medium:
      return isInTrial ? m_mediumCostB : m_mediumCost;
    case TintType::Premium:
      return isInTrial ? m_premiumCostB : m_premiumCost;
    case TintType::Skin:
      return isInTrial ? m_skinCostB : m_skinCost;
    // Any other type costs the medium price, in the trial too.
    default:
      return m_mediumCost;
  }
}

int TintsRewardManager::GetCost(BodyPartType part) const {
  switch (part) {
    case BodyPartType::Tattoo:
      return m_tattooCost;
    case BodyPartType::Beard:
      return m_beardCost;
    case BodyPartType::Skin:
      return m_bodyCost;
    default:
      return m_hairCost;
  }
}
