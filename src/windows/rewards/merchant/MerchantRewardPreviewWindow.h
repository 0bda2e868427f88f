/*
 * A window that previews one merchant's chest, given to Open(), and sells it or gives it away.
 */
#pragma once
#include "engine/ui/token.h"
#include "rules/rewards/merchant/MerchantRewardGenerator.h"
#include "windows/common/QevWindow.h"
#include "windows/common/prices/QevMultiResourceButton.h"
#include "windows/rewards/GuaranteeRewardsModule.h"

// What one of the merchant's chests is likely to hold, and the way to have it.
class MerchantRewardPreviewWindow : public QevWindow {
 public:
  static constexpr const char* BUY_WITH_HARD_COINS_MESSAGE = "_BUY_CHEST_TO_CHEST";
  static constexpr const char* RENDER_TO_TEXTURE_CONFIG = "PREVIEW_CHEST";
  DESCRIBED_CLASS(MerchantRewardPreviewWindow)
  MerchantRewardPreviewWindow();
  // Keeps the chest's address, so the chest must outlive the window's use of it.
  void Open(const MerchantRewardGenerator& chest);
  void Close(bool withAnimation) override;

 private:
  using QevWindow::Open;
  void ShowChest();
  void Complete();

  Ref<Text> chestLevelValue, chestItemsValue, rarityChancesText;
  Ref<GuaranteeRewardsModule> guaranteeItems;
  Ref<Slot> rarityChancesImage;
  Ref<Image> chestRenderTexture;
  Ref<QevMultiResourceButton> buyButton;
  // Not owned; null until the first Open(), and kept after Close().
  const MerchantRewardGenerator* chestRewardGenerator = nullptr;
};
