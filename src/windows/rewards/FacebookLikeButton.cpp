/*
 * Gives a present, once, for a visit to the page, and hides the button afterwards. A tap raises
 * OnPressed, checks the connection, makes the gift, shows it in the gift window and opens the link
 * last.
 */
#include "windows/rewards/FacebookLikeButton.h"

#include "data/player/CurrentGame.h"
#include "data/player/UserLocalData.h"
#include "engine/base/log.h"
#include "online/QevOnlineManager.h"
#include "rules/rewards/gifts/PresentsForOnce.h"
#include "services/Services.h"
#include "services/Sharing.h"
#include "windows/common/popups/ErrorMessageManager.h"
#include "windows/rewards/PendingRewardsWindow.h"

DESCRIBE(FacebookLikeButton) {
  type.Base<Component>();
  FIELDS(page, hardCoinsReward, facebookLikeVeltrinButton);
}

int FacebookLikeButton::GetHardcoinsReward() const {
  // Only -1 means not configured; a reward of 0 is taken as it is.
  if (hardCoinsReward != -1) return hardCoinsReward;
  Log::Error(
      "[ERROR] Hardcoins reward for this button isn't configured. Call SetHardcoinsReward(int). Using default value: "
      "{0}",
      DEFAULT_REWARD_IF_NOT_CONFIGURED);
  return DEFAULT_REWARD_IF_NOT_CONFIGURED;
}

void FacebookLikeButton::OnCreate() {
  facebookLikeVeltrinButton->OnClickEvent.Add(this, &FacebookLikeButton::HandleOnClick);
}

void FacebookLikeButton::OnEnable() {
  // Checked whenever the button is enabled. Without a saved game there is nowhere to look up the
  // present, so it hides then too.
  if (!CurrentGame::userSaveGame || PresentsForOnce::WasGivenForLikingThePage()) object->SetActive(false);
}

void FacebookLikeButton::HandleOnClick(Object&) {
  OnPressed.Raise();
  // Comes before the gift is made, so a tap without a connection doesn't use up the present.
  if (!QevOnlineManager::InternetAvailable()) return ErrorMessageManager::Tell({INTERNET_CONNECTION_ERROR_KEY});
  auto gift = PresentsForOnce::ForLikingThePage(GetHardcoinsReward());
  if (!gift) return;
  object->SetActive(false);
  QevWindow::Of<PendingGiftRewardsWindow>().Open(gift);
  Services::Get().sharing.OpenLink(page);
}
