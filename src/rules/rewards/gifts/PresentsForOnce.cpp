/*
 * Gives hard coins once for liking the page and once for linking an account. Both ways end in
 * Give, which sets the caller's mark, builds the bundle, stores it among the pending rewards and
 * then asks for a save, so that this save holds the mark and the present.
 */
#include "rules/rewards/gifts/PresentsForOnce.h"

#include "core/texts/VeltrinLocalization.h"
#include "data/player/BelongingsRecords.h"
#include "data/player/CurrentGame.h"
#include "data/player/PurchaseRecords.h"
#include "data/player/UserLocalData.h"
#include "data/storage/SaveSoon.h"
#include "rules/rewards/ChestRewardGenerator.h"
#include "rules/rewards/gifts/GiftManager.h"

namespace {
constexpr const char* PAGE = "GamesPage";  // among the offers that the city has taken

std::shared_ptr<RewardsRegistry> Give(bool& wasGiven, int hardCoins) {
  // The mark comes by reference and is set at once; a second call finds it true and gives nothing.
  if (std::exchange(wasGiven, true)) return nullptr;
  ChestRewardGenerator::Recipe amethysts;
  amethysts.hardCoinsContent = hardCoins;
  auto gift = ChestRewardGenerator::GenerateReward(amethysts, 0, GiftManager::CHEST, false, true);
  gift->isAGift = true;
  gift->msg = VeltrinLocalization::Get("GIFT_RECEIVED_FROM");
  gift->StoreInPendingRewards(true);
  SaveAndUploadSoon();
  return gift;
}
}  // namespace

bool PresentsForOnce::WasGivenForLikingThePage() {
  return CurrentGame::userSaveGame->facebookLike ||
         (CurrentGame::gameData && CurrentGame::Purchases().IsConsumableOfferConsumed(PAGE));
}
std::shared_ptr<RewardsRegistry> PresentsForOnce::ForLikingThePage(int hardCoins) {
  if (WasGivenForLikingThePage()) return nullptr;
  // This is the city's mark, and Give sets the device's. Either one bars the present from then on.
  CurrentGame::Purchases().ConsumeOffer(PAGE);
  return Give(CurrentGame::userSaveGame->facebookLike, hardCoins);
}
std::shared_ptr<RewardsRegistry> PresentsForOnce::ForLinkingAnAccount(int hardCoins) {
  return Give(CurrentGame::Belongings().hasAccountGift, hardCoins);
}
