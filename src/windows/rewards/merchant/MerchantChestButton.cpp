/*
 * Runs one chest button of the merchant, which shows either a price (or the label of a free offer)
 * or a countdown. Initialize() picks one of the two, and Tick() or a paid skip leads from the
 * countdown to the price. A click opens the preview window, where the chest itself is taken.
 */
#include "windows/rewards/merchant/MerchantChestButton.h"

#include "data/tasks/Task.h"
#include "engine/world/world.h"
#include "rules/shop/ShopManager.h"
#include "windows/common/popups/ErrorMessageManager.h"
#include "windows/rewards/merchant/MerchantRewardPreviewWindow.h"

DESCRIBE(MerchantChestButton) {
  type.Base<Component>();
  FIELDS(alwaysShowMerchantPreviewWindow, picture, chestName, timerTxt, price, offerLabel, timer, buyHardButton);
}

void MerchantChestButton::OnCreate() { Get<VeltrinButton>()->OnClickEvent.Add(this, &MerchantChestButton::OnClick); }

void MerchantChestButton::Initialize(const MerchantRewardGenerator& chest) {
  // Only the address is kept, so the generator has to outlive this button's use of it.
  chestRewardGenerator = &chest;
  chestName->text = Words::Key(chest.chestNameKey);
  ShowPicture();
  chest.GetSecondsToWait() > 0 ? ShowWait() : ShowPrice();
}

void MerchantChestButton::ShowPicture() {
  const std::string& path = chestRewardGenerator->chestPath;
  // The model is instantiated for a snapshot only if the thumbnail can't show this path already.
  if (picture->ShowKnown(path)) return;
  if (const Object* model = Assets::Template(path))
    picture->TakeSnapshot(path, World::Get().Instantiate(*model), "DEFAULT");
}

void MerchantChestButton::ShowPrice() {
  countdown_.Stop();
  chestRewardGenerator->SkipWait();
  bool isFree = chestRewardGenerator->IsOfferAvailable();
  timer->object->SetActive(false);
  offerLabel->object->SetActive(isFree);
  price->object->SetActive(!isFree);
  auto cost = chestRewardGenerator->GetChestCost();
  // Only the first part of the cost is shown; an empty cost has no first part to read.
  if (!isFree && !cost.empty()) price->SetWithQuantityCheck(cost[0]);
}

void MerchantChestButton::ShowWait() {
  offerLabel->object->SetActive(false);
  price->object->SetActive(false);
  timer->object->SetActive(true);
  buyHardButton->Initialize(
      "Merchant Chest Skip", [chest = chestRewardGenerator] { return chest->OfferNextNow(); },
      [this, alive = Ref(this)] {
        // The answer may come after this button is gone, so alive is asked before any member is
        // touched.
        if (alive && chestRewardGenerator->BuyNextNow()) ShowPrice();
      });
  // Without this a second call would leave two routines ticking.
  countdown_.Stop();
  countdown_ = Every(1, [this] { Tick(); });
}

void MerchantChestButton::Tick() {
  double seconds = chestRewardGenerator->GetSecondsToWait();
  // ShowPrice() also stops the countdown that called this.
  if (seconds <= 0) return ShowPrice();
  timerTxt->text = Veltrin::TaskManaging::Task::GetSpecialFormatedTime(float(seconds));
}

void MerchantChestButton::OnClick(Object&) {
  // Clicks do nothing before Initialize() has given a chest, or while the shop still has
  // transactions pending.
  if (!chestRewardGenerator || (ShopManager::Instance && ShopManager::Instance->PendingTransactions())) return;
  if (Refusal refusal = chestRewardGenerator->GetOffer().refusal) return ErrorMessageManager::Tell(refusal);
  if (!alwaysShowMerchantPreviewWindow && !chestRewardGenerator->AllCostAreConvertibles()) return;
  auto& preview = QevWindow::Of<MerchantRewardPreviewWindow>();
  // A second click must not set up a preview that is already seen.
  if (!preview.IsSeen()) preview.Open(*chestRewardGenerator);
}
