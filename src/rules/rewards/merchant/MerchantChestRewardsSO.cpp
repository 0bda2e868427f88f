/*
 * Sorts the rows of a balance table into a grid of level by chest size when the asset is loaded,
 * and looks up cost and content there. Both are plain positions in vectors, so gaps before a
 * filled place become default entries with a cost of 0.
 */
#include "rules/rewards/merchant/MerchantChestRewardsSO.h"

#include "engine/base/log.h"

namespace {
struct MerchantRow {
  int level = 0;
  ChestSize kindOfChest = ChestSize::LOW;
  float cost = 0;
  ChestReward::ChestRewardInfo::Items ramdomContent, guaranteeEquipable;
  std::vector<ChestReward::ResourceAndQuantity> guaranteeResources;
  DESCRIBED(MerchantRow)
};
DESCRIBE(MerchantRow) { FIELDS(level, kindOfChest, cost, ramdomContent, guaranteeEquipable, guaranteeResources); }
}  // namespace

DESCRIBE(MerchantChestRewardsSO) {
  type.Base<DataAsset>();
  FIELDS(table);
}

void MerchantChestRewardsSO::OnLoaded() {
  for (MerchantRow& row : Assets::LoadTable<MerchantRow>(table)) {
    if (row.level < 0) continue;
    // Rows may come in any order, as the lists only grow: level 3 with HIGH, which is 2, needs 4
    // levels and 3 sizes. A second row for the same place overwrites the first.
    merchantInfoByLevel.resize(std::max(merchantInfoByLevel.size(), size_t(row.level) + 1));
    auto& sizes = merchantInfoByLevel[size_t(row.level)].infoByChestKind;
    sizes.resize(std::max(sizes.size(), size_t(row.kindOfChest) + 1));
    MerchantInfoByLevel& info = sizes[size_t(row.kindOfChest)];
    info.kindOfChest = row.kindOfChest;
    info.cost = row.cost;
    info.chestContent.ramdomContent = std::move(row.ramdomContent);
    info.chestContent.guaranteeEquipable = std::move(row.guaranteeEquipable);
    info.chestContent.guaranteeResources = std::move(row.guaranteeResources);
  }
}

const MerchantChestRewardsSO::MerchantInfoByLevel* MerchantChestRewardsSO::GetMerchantInfo(int level,
                                                                                           ChestSize size) const {
  int count = int(merchantInfoByLevel.size());
  if (count == 0) return nullptr;
  if (level >= count)
    Log::Error("[ERROR] Metalevel index out of range: {0} max: {1}. Taking last allowed level", level, count);
  // With 4 levels, 7 is logged and becomes 3; a negative level becomes 0 without a log entry. A
  // size that this level's list doesn't reach gives null.
  auto& sizes = merchantInfoByLevel[size_t(std::clamp(level, 0, count - 1))].infoByChestKind;
  return size_t(size) < sizes.size() ? &sizes[size_t(size)] : nullptr;
}
