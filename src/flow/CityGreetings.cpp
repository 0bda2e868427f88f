#include "flow/CityGreetings.h"

#include "core/texts/VeltrinLocalization.h"
#include "data/player/CurrentGame.h"
#include "data/player/GameData.h"
#include "data/player/UserLocalData.h"
#include "data/storage/SaveSoon.h"
#include "engine/base/log.h"
#include "flow/GameFSM.h"
#include "rules/city/CityManager.h"
#include "services/LocalNotifications.h"
#include "services/Services.h"
#include "windows/clan_wars/ClanWarsInfoWindow.h"
#include "windows/clan_wars/CwRewardsPopup.h"
#include "windows/common/news/NewsWindows.h"
#include "windows/common/news/RateWindow.h"
#include "windows/common/notifications/LocalNotificationsManager.h"
#include "windows/common/popups/ErrorMessageManager.h"
#include "windows/common/popups/TextWindows.h"
#include "windows/events/SinglePlayerEventInfoWindow.h"
#include "windows/gladiators/fighter/FighterWindow.h"
#include "windows/gladiators/heroes/HeroRentWindow.h"
#include "windows/gladiators/hiring/RecruitsAtTheGate.h"
#include "windows/league/DivisionChangeWindow.h"
#include "windows/messages/OnlineMessagesWindow.h"
#include "windows/rewards/FacebookReminderWindow.h"
#include "windows/rewards/LikeFacebookWindow.h"
#include "windows/shop/StoreCheckout.h"
#include "windows/shop/UnlockGladiatorClassWindow.h"

DESCRIBE(CityGreetings) { type.Base<Component>(); }

void CityGreetings::OnFrame() {
  const GameFSM& game = *GameFSM::Instance;
  CityManager* city = CityManager::Instance;
  bool isHome = game.IsQuiet() && game.fsm->GetCurrentState() == &game.cityState && city &&
                city->selection.Fsm->GetCurrentState() == &city->selection.idleState &&
                !ErrorMessageManager::Instance().IsShowing();  // a window would take away what is being read
  quiet_ = isHome ? quiet_ + Step() : 0;
  if (quiet_ < AFTER) return;
  quiet_ = 0;
  // What waits for his word, what has happened, and last what he is asked for.
  StoreCheckout::TellOfLateGoods() || AskAboutReminders() || RecruitsAtTheGate::PresentWaiting() ||
      UnlockGladiatorClassWindow::PresentWaiting() || OfferPendingSkills() ||
      CwRewardsPopup::OpenAutomaticallyIfNeeded() || ClanWarsInfoWindow::OpenAutomaticallyIfNeeded() ||
      OnlineMessagesAndSocialWindow::OpenAutomaticallyIfNeeded() || DivisionChangeWindow::OpenIfDivisionHasChanged() ||
      FacebookReminderWindow::GivePresentIfNeeded() || UpdateNewsWindow::OpenAutomaticallyIfNeeded() ||
      LikeFacebookWindow::OpenAutomaticallyIfNeeded() || RateWindow::OpenAutomaticallyIfNeeded() ||
      FacebookReminderWindow::OpenAutomaticallyIfNeeded() || HeroRentFinishWindow::OpenAutomaticallyIfNeeded() ||
      TellEndOfPatronage() || SinglePlayerEventInfoWindow::OpenAutomaticallyIfNeeded();
}

// Whoever left before he had chosen finds the choice when the game starts again, for one gladiator after the other.
bool CityGreetings::OfferPendingSkills() {
  GameData& game = *CurrentGame::gameData;
  for (auto& [id, skills] : OrderedMap(game.GetAllPendingSkills())) {
    if (!offeredSkills_.insert(id).second) continue;
    if (auto fighter = game.GetFighter(id)) {
      QevWindow::Of<FighterWindow>().OpenPromoteFighter(fighter, false, false);
      return true;
    }
    Log::Warning("[WARNING] Skills wait for a gladiator who is gone: {0}", id);
    game.RemovePendingSkills(id);
  }
  return false;
}

// Once on each device where they can be seen, and not before there is something to be reminded of.
bool CityGreetings::AskAboutReminders() {
  UserLocalData& device = *CurrentGame::userSaveGame;
  if (device.hasBeenAskedAboutNotifications || device.localNotifications || GameFSM::Instance->FirstExecution ||
      !Services::Get().notifications.ReachThePlayer())
    return false;
  device.hasBeenAskedAboutNotifications = true;
  LocalNotificationsManager::AskToEnableNotifications();
  return true;
}

// Whoever was a patron when he was last at home hears once that he is none any more.
bool CityGreetings::TellEndOfPatronage() {
  const GameData& game = *CurrentGame::gameData;
  DateTime& known = CurrentGame::userSaveGame->patronUntil;
  DateTime now = game.GetImVIP() ? game.subscriptionExpiredDate : DateTime();
  if (known == now) return false;
  DateTime before = std::exchange(known, now);
  SaveSoon();
  // Another player of this device may never have been one.
  if (game.GetImVIP() || game.subscriptionExpiredDate < before) return false;
  QevWindow::Of<ErrorInfoWindow>().Open(VeltrinLocalization::Get("SHOP_VIP_TITLE"),
                                        VeltrinLocalization::Get("SHOP_VIP_OVER"));
  return true;
}
