/*
 * Shows what a merchant's chest may hold and lets the player take it. Open() fills in the level,
 * the number of items, the chances and the sure items, has the model rendered into a picture, and
 * sets the button up as free or priced. Both ways end in Complete(), which buys the chest, closes
 * this window and hands the rewards to MerchantRewardsWindow.
 */
#include "windows/rewards/merchant/MerchantRewardPreviewWindow.h"

#include "engine/base/log.h"
#include "engine/ui/surface.h"
#include "engine/world/world.h"
#include "windows/common/thumbnails/ObjectRenderer.h"
#include "windows/rewards/merchant/MerchantRewardsWindow.h"

DESCRIBE(MerchantRewardPreviewWindow) {
  type.Base<QevWindow>();
  FIELDS(chestLevelValue, chestItemsValue, rarityChancesImage, rarityChancesText, guaranteeItems, chestRenderTexture,
         buyButton);
}

MerchantRewardPreviewWindow::MerchantRewardPreviewWindow() { popUpWindow = true; }

void MerchantRewardPreviewWindow::Open(const MerchantRewardGenerator& chest) {
  QevWindow::Open();
  chestRewardGenerator = &chest;
  object->GetInChildren<Panel>(true)->title = Words::Key(chest.chestNameKey);
  // Levels count from 0 inside and from 1 on screen: level 0 reads "1".
  chestLevelValue->text = std::to_string(MerchantRewardGenerator::GetChestLevel() + 1);
  chestItemsValue->text =
      "x" + std::to_string(ChestRewardGenerator::GetNumberOfItemsInRewardChest(chest.GetChestRewardInfo()));
  constexpr std::array SURE{Rarity::R1, Rarity::R3, Rarity::R4};  // by the chest's size, as the words beside it say
  // The message's value is the index: 0 gives R1, 1 gives R3, 2 gives R4. Another value makes at()
  // throw, so a new message needs an entry here.
  rarityChancesImage->rarity = int(SURE.at(size_t(chest.chestQualityMessage))) + 1;
  rarityChancesText->text = Words::Key("MERCHANT_CHANCES_" + EnumName(chest.chestQualityMessage));
  // Of all else its number is told, and the chances.
  ChestRewardGenerator::Recipe sure;
  // Only the guaranteed items are copied into the empty recipe, so the module lists nothing else
  // of the chest.
  sure.guaranteeEquipable = chest.GetChestRewardInfo().guaranteeEquipable;
  guaranteeItems->object->SetActive(!sure.guaranteeEquipable.empty());
  guaranteeItems->SetGuaranteeItems("MERCHANT_GUARANTEED", {sure});
  ShowChest();
  // The server may end the offer meanwhile: then the price is seen first.
  auto take = [this](bool) { chestRewardGenerator->IsOfferAvailable() ? Complete() : Open(*chestRewardGenerator); };
  if (chest.IsOfferAvailable())
    buyButton->InitializeAsFree(take, "BUY");
  else
    buyButton->Initialize(
        chest.GetOffer(), "BUY", [this] { Complete(); }, BUY_WITH_HARD_COINS_MESSAGE);
}

void MerchantRewardPreviewWindow::ShowChest() {
  const Object* model = Assets::Template(chestRewardGenerator->chestPath);
  // Without a model only the picture is missing: Open() goes on, and the chest can still be
  // bought.
  if (!model) return Log::Error("[ERROR] Model not found {0} ", chestRewardGenerator->chestPath);
  Object& chest = World::Get().Instantiate(*model);
  if (auto* controller = chest.Get<ChestController>()) {
    controller->SetChestOnMute(true);
    controller->Animator()->Play(controller->idleAnimationName);
  }
  ObjectRenderer::Instance().OpenInstantiated(chest, RENDER_TO_TEXTURE_CONFIG, *chestRenderTexture,
                                              {.field = 15, .nearest = 1, .farthest = 30});
}

void MerchantRewardPreviewWindow::Complete() {
  // An answer that comes after the window was closed buys nothing. If Buy() gives nothing, the
  // window stays open.
  auto rewards = IsOpened() ? chestRewardGenerator->Buy() : nullptr;
  if (!rewards) return;
  // Copied first, since the rewards are moved away in the very call that needs the path.
  std::string chestPath = rewards->chestPath;
  Close(true);
  Of<MerchantRewardsWindow>().Open(std::move(rewards), chestPath);
}

void MerchantRewardPreviewWindow::Close(bool withAnimation) {
  // Asked before the base class closes the window, so the rendering is ended only for a window
  // that was open.
  if (IsOpened()) ObjectRenderer::Instance().CloseIn(*object);
  QevWindow::Close(withAnimation);
}
