/*
 * Waits for an unbroken stretch of quiet in the city, then asks greetings in turn until one of
 * them had something to tell. next_ leads once through the first list, and a newly initialized
 * scene or online start sets it back. Once that list is through, the second one is asked from its
 * top after each further stretch. So at most one greeting speaks per stretch.
 */
#include "flow/CityGreetings.h"

#include "core/scenes/SceneSignals.h"
#include "data/player/CurrentGame.h"
#include "data/player/GameData.h"
#include "data/player/UserLocalData.h"
#include "engine/base/log.h"
#include "flow/GameFSM.h"
#include "flow/InitBoostrap.h"
#include "rules/city/CityManager.h"
#include "services/LocalNotifications.h"
#include "services/Services.h"
#include "windows/clan_wars/ClanWarsInfoWindow.h"
#include "windows/clan_wars/ClanWarsPreviousInfoWindows.h"
#include "windows/clan_wars/CwRewardsPopup.h"
#include "windows/common/news/NewsWindows.h"
#include "windows/common/news/RateWindow.h"
#include "windows/common/notifications/LocalNotificationsManager.h"
#include "windows/common/popups/ErrorMessageManager.h"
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

namespace {
// Once on each device where they can be seen.
bool AskAboutReminders() {
  UserLocalData& device = *CurrentGame::userSaveGame;
  // The flag stays unset while notifications can't reach the player, so he is asked once they can.
  if (device.hasBeenAskedAboutNotifications || !Services::Get().notifications.ReachThePlayer()) return false;
  device.hasBeenAskedAboutNotifications = true;
  LocalNotificationsManager::AskToEnableNotifications();
  return true;
}

// Whoever left before he had chosen finds the choice, until he has.
bool OfferPendingSkills() {
  GameData& game = *CurrentGame::gameData;
  if (game.GetAllPendingSkills().empty()) return false;
  // A copy, because RemovePendingSkills below takes away the entry that the id comes from. Only
  // the first entry is offered; the choice of a second gladiator waits until next_ is set back.
  const std::string id = game.GetAllPendingSkills().begin()->first;
  if (auto fighter = game.GetFighter(id)) {
    QevWindow::Of<FighterWindow>().OpenPromoteFighter(fighter, false, false);
    return true;
  }
  Log::Warning("[WARNING] Skills wait for a gladiator who is gone: {0}", id);
  // Left in place, this entry would be the first one again next time and hide the choices behind
  // it.
  game.RemovePendingSkills(id);
  return false;
}

bool TellOfLastWar() {
  const ClanWarsManager* wars = ClanWarsManager::Instance;
  if (!wars || !wars->HasNewResult()) return false;
  QevWindow::Of<ClanWarsPreviousInfoWindows>().Open();
  return true;
}

using Greeting = bool (*)();  // whether there was something to tell

// Whoever comes home, or has just been signed in, hears each of these once, in this order.
constexpr Greeting AT_THE_DOOR[] = {AskAboutReminders,
                                    RecruitsAtTheGate::PresentWaiting,
                                    OfferPendingSkills,
                                    TellOfLastWar,
                                    OnlineMessagesAndSocialWindow::OpenAutomaticallyIfNeeded,
                                    DivisionChangeWindow::OpenIfDivisionHasChanged,
                                    UpdateNewsWindow::OpenAutomaticallyIfNeeded,
                                    CwRewardsPopup::OpenAutomaticallyIfNeeded,
                                    LikeFacebookWindow::OpenAutomaticallyIfNeeded,
                                    RateWindow::OpenAutomaticallyIfNeeded,
                                    FacebookReminderWindow::OpenAutomaticallyIfNeeded,
                                    HeroRentFinishWindow::OpenAutomaticallyIfNeeded,
                                    SinglePlayerEventInfoWindow::OpenAutomaticallyIfNeeded};
// And these whenever they arrive.
constexpr Greeting LATER[] = {StoreCheckout::TellOfLateGoods, UnlockGladiatorClassWindow::PresentWaiting,
                              OnlineMessagesAndSocialWindow::OpenAutomaticallyIfNeeded,
                              ClanWarsInfoWindow::OpenAutomaticallyIfNeeded,
                              FacebookReminderWindow::GivePresentIfNeeded};
}  // namespace

void CityGreetings::OnCreate() {
  SceneSignals::SceneInitialized.Add(this, [this](const UserInfo&) { next_ = 0; });
  InitBoostrap::OnOnlineInitialized.Add(this, [this] { next_ = 0; });
}

void CityGreetings::OnFrame() {
  const GameFSM& game = *GameFSM::Instance;
  // Whoever is taught as he comes home hears it the next time.
  if (next_ == 0 && GameFSM::IsTutorialActive()) next_ = std::size(AT_THE_DOOR);
  CityManager* city = CityManager::Instance;
  // IsQuiet has to come first: it is false while there is no fsm, which the next test reads
  // through. It also accepts the map, hence the separate test for the city.
  bool isHome = game.IsQuiet() && game.fsm->GetCurrentState() == &game.cityState && city &&
                city->selection.Fsm->GetCurrentState() == &city->selection.idleState &&
                !ErrorMessageManager::Instance().IsShowing();  // a window would take away what is being read
  // One busy frame sets the count back: after 0.8 seconds of quiet and an interruption, the full
  // 0.9 are needed again.
  quiet_ = isHome ? quiet_ + Step() : 0;
  if (quiet_ < AFTER) return;
  quiet_ = 0;
  // next_ moves on before the greeting is called, so one that spoke isn't repeated. If the first
  // three are silent and the fourth speaks, next_ is 4 and the next stretch begins with the fifth.
  // If all that are left are silent, the second list gets its turn at once.
  while (next_ < std::size(AT_THE_DOOR))
    if (AT_THE_DOOR[next_++]()) return;
  // Stops at the first that speaks, so an earlier entry can keep a later one waiting.
  std::ranges::any_of(LATER, [](Greeting greeting) { return greeting(); });
}
