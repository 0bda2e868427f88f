#include "windows/rewards/merchant/MerchantRewardPreviewWindow.h"

#include "data/resources/QevResourcesManager.h"
#include "engine/base/log.h"
#include "engine/ui/surface.h"
#include "engine/world/world.h"
#include "windows/common/prices/HardCoinStore.h"
#include "windows/common/prices/QevBuyHardWindow.h"
#include "windows/common/thumbnails/ObjectRenderer.h"
#include "windows/rewards/merchant/MerchantRewardsWindow.h"

DESCRIBE(MerchantRewardPreviewWindow) {
  type.Base<QevWindow>();
  FIELDS(chestLevelValue, chestItemsValue, rarityChancesText, guaranteeItems, chestRenderTexture, buyButton);
}

MerchantRewardPreviewWindow::MerchantRewardPreviewWindow() { popUpWindow = true; }

void MerchantRewardPreviewWindow::Open(const MerchantRewardGenerator& chest) {
  QevWindow::Open();
  chestRewardGenerator = &chest;
  object->GetInChildren<Panel>(true)->title = Words::Key(chest.chestNameKey);
  chestLevelValue->text = std::to_string(MerchantRewardGenerator::GetChestLevel() + 1);
  chestItemsValue->text =
      "x" + std::to_string(ChestRewardGenerator::GetNumberOfItemsInRewardChest(chest.GetChestRewardInfo()));
  rarityChancesText->text = Words::Key("MERCHANT_CHANCES_" + EnumName(chest.chestQualityMessage));
  guaranteeItems->SetGuaranteeItems("MERCHANT_GUARANTEED", {chest.GetChestRewardInfo()});
  ShowChest();
  auto whenBought = [this](bool affordable) { OnBuy(affordable); };
  if (chest.IsOfferAvailable())
    buyButton->InitializeAsFree(whenBought, "BUY");
  else
    buyButton->Initialize(chest.GetChestCost(), 0, whenBought, "BUY");
}

void MerchantRewardPreviewWindow::ShowChest() {
  const Object* model = Assets::Template(chestRewardGenerator->chestPath);
  if (!model) return Log::Error("[ERROR] Model not found {0} ", chestRewardGenerator->chestPath);
  Object& chest = World::Get().Instantiate(*model);
  if (auto* controller = chest.Get<ChestController>()) {
    controller->SetChestOnMute(true);
    controller->Animator()->Play(controller->idleAnimationName);
  }
  ObjectRenderer::Instance().OpenInstantiated(chest, RENDER_TO_TEXTURE_CONFIG, *chestRenderTexture,
                                              {.field = 15, .nearest = 1, .farthest = 30});
}

void MerchantRewardPreviewWindow::OnBuy(bool affordable) {
  if (affordable || chestRewardGenerator->IsOfferAvailable()) return Complete();
  if (chestRewardGenerator->kindOfChest == KindOfChest::HARDCOINS)
    return HardCoinStore::Open("Merchant_Preview_Window");
  auto missing = QevResourcesManager::Instance->GetResourcesDiff(chestRewardGenerator->GetChestCost());
  QevBuyHardWindow::Instance().Open(
      BUY_WITH_HARD_COINS_MESSAGE,
      [this, alive = Ref(this)](bool paid) {
        if (alive && paid && IsOpened()) Complete();
      },
      {}, missing);
}

void MerchantRewardPreviewWindow::Complete() {
  auto rewards = chestRewardGenerator->Buy();
  if (!rewards) return;
  std::string chestPath = rewards->chestPath;
  Close(true);
  Of<MerchantRewardsWindow>().Open(std::move(rewards), chestPath);
}

void MerchantRewardPreviewWindow::Close(bool withAnimation) {
  if (IsOpened()) ObjectRenderer::Instance().Close(true);
  QevWindow::Close(withAnimation);
}
