/*
 * Sells an early unlock of a fighter class and brings the buyer the gladiator that comes with it.
 * Open checks IsForSale, fills the window and gives the purchase button the item and the group's
 * name. After payment PresentRecruit rolls the gladiator from the bought statue; PresentWaiting
 * reaches the same step for a class paid for earlier. Both need a loaded city.
 */
#include "windows/shop/UnlockGladiatorClassWindow.h"

#include "data/player/CurrentGame.h"
#include "data/player/RosterRecords.h"
#include "engine/ui/text.h"
#include "rules/city/CityManager.h"
#include "rules/gladiators/FighterSurroundings.h"
#include "rules/rewards/StatueSO.h"
#include "windows/common/popups/ErrorMessageManager.h"
#include "windows/common/thumbnails/Thumbnail.h"
#include "windows/gladiators/hiring/GladiatorPresentationWindow.h"
#include "windows/gladiators/hiring/GladiatorsHiringWindow.h"
#include "windows/gladiators/hiring/PreviewGladiatorWindow.h"
#include "windows/gladiators/hiring/StatueOffer.h"

DESCRIBE(UnlockGladiatorClassWindow) {
  type.Base<QevWindow>();
  FIELDS(fighterImage, className, unlockText, buy);
}

// Besides the plain refusals there is one of two conditions to meet: the UnlockAllFighters
// campaign is active, or unlockGroupForUnlockByInApp is already unlocked.
bool UnlockGladiatorClassWindow::IsForSale(const Group& group) {
  const auto& classes = FighterTypeUnlockSO::Get();
  return !group.comingSoon && !classes.IsTypeUnlock(group.unlockGroup) && !CurrentGame::isSpectator &&
         (FighterSurroundings::IsAbFeatureActive(CampaignTypes::UnlockAllFighters) ||
          classes.IsTypeUnlock(group.unlockGroupForUnlockByInApp));
}

void UnlockGladiatorClassWindow::OnCreate() {
  QevWindow::OnCreate();
  buy->OnPurchaseSuccesfull.Add(this, [this] {
    // The purchase can succeed after the window was closed; then nothing is presented from here.
    if (!IsOpened()) return;
    Close(false);
    PresentRecruit(*buy->shopItem);
  });
}

// What was paid before may have come late, while the way here was open: nobody pays twice.
void UnlockGladiatorClassWindow::Open(const Group& group) {
  // PresentWaiting goes first, and the refusal is told only if it finds nothing to present.
  if (!IsForSale(group)) return PresentWaiting() ? void() : ErrorMessageManager::Tell({"NO_LONGER_AVAILABLE"});
  QevWindow::Open();
  group_ = &group;
  className->text = Words::Key(EnumName(group.unlockGroup));
  unlockText->text = Words::Key("UNLOCK_NEW_FIGHTER_CLASS_MIN_HQ", {std::to_string(group.hqLevel)});
  if (auto example = PreviewGladiatorWindow::MakeExample(group))
    PreviewGladiatorWindow::DrawExample(*fighterImage, example, "COMBAT");
  if (const TarskShopItem* item = TarskShopItem::Find(PRODUCT)) buy->Init(*item, EnumName(group.unlockGroup));
}

bool UnlockGladiatorClassWindow::PresentWaiting() {
  const TarskShopItem* item = TarskShopItem::Find(PRODUCT);
  if (!item || !CityManager::Instance || !CurrentGame::Roster().ThereIsNewFighterTypeUnlockByInApp()) return false;
  const StatueSO* statue = Assets::Load<StatueSO>(item->guaranteeStatues.front().itemOrPath);
  // The roster's flag alone is not enough: the statue must still be owned, or there is nothing to
  // roll.
  if (!statue || StatueOffer::Of(*statue).owned == 0) return false;
  PresentRecruit(*item);
  return true;
}

// Elsewhere he waits at home: he comes with the rank of those who live there.
void UnlockGladiatorClassWindow::PresentRecruit(const TarskShopItem& bought) {
  if (!CityManager::Instance) return;
  const StatueSO* statue = Assets::Load<StatueSO>(bought.guaranteeStatues.front().itemOrPath);
  auto& presentation = Of<GladiatorPresentationWindow>();
  // A presentation that is already open is left alone, since CloseAll below would end it.
  if (!statue || presentation.IsOpened()) return;
  bool canCome = StatueOffer::Of(*statue).owned > 0 && !CurrentGame::Roster().ThereIsAPendingFighterToHire();
  auto recruit = canCome ? StatueOffer::Roll(*statue) : nullptr;
  CloseAll();
  // With no statue left, or another recruit pending, nothing is rolled and the hiring window opens
  // instead.
  if (!recruit) return Of<GladiatorsHiringWindow>().Open();
  presentation.DisableOpenAgainButtonForNextOpening();
  presentation.Open(recruit, false, statue, true, false);
}
