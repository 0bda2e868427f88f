#include "rules/rewards/gifts/PresentsForOnce.h"

#include "core/texts/VeltrinLocalization.h"
#include "data/player/BelongingsRecords.h"
#include "data/player/CurrentGame.h"
#include "data/player/PurchaseRecords.h"
#include "data/player/UserLocalData.h"
#include "data/storage/SaveSoon.h"
#include "rules/rewards/gifts/GiftManager.h"

namespace {
constexpr const char* PAGE = "GamesPage";  // among the offers that the city has taken

std::shared_ptr<RewardsRegistry> Give(bool& wasGiven, int hardCoins) {
  if (std::exchange(wasGiven, true)) return nullptr;
  auto gift =
      GiftManager::Instance().CreateGiftRegistry(VeltrinLocalization::Get("GIFT_RECEIVED_FROM"),
                                                 QevResourcesCollection::List{{ResourceTypes::HARD_COIN, hardCoins}});
  if (gift) {
    gift->chestPath = GiftManager::CHEST;
    gift->StoreInPendingRewards(true);
  }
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
  CurrentGame::Purchases().ConsumeOffer(PAGE);
  return Give(CurrentGame::userSaveGame->facebookLike, hardCoins);
}
std::shared_ptr<RewardsRegistry> PresentsForOnce::ForLinkingAnAccount(int hardCoins) {
  return Give(CurrentGame::Belongings().hasAccountGift, hardCoins);
}
