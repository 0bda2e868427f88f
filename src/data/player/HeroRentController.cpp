/*
 * Works out from one saved start date which hero is on loan, so the schedule goes on across
 * restarts. OnCreate loads the heroes and minutes, Initialized starts or resumes the loan, and
 * OnFrame then follows the clock and reports each change.
 */
#include "data/player/HeroRentController.h"

#include "data/player/CurrentGame.h"
#include "data/player/DeveloperMode.h"
#include "data/player/GameData.h"
#include "data/storage/SaveSoon.h"

DESCRIBE(HeroRentSettings) {
  type.Base<DataAsset>();
  FIELDS(heroes, minutesForEveryHero, minutesForHeroDebug);
}

DESCRIBE(HeroRentController) { type.Base<Component>(); }

Ref<HeroRentController> HeroRentController::Instance;
std::function<std::shared_ptr<FighterData>(const std::string&, int)> HeroRentController::makeHero;

void HeroRentController::OnCreate() {
  if (!Instance) Instance = this;
  auto* settings = Assets::Load<HeroRentSettings>("Balance/HeroRent");
  if (!settings) return;
  HeroesToRent = settings->heroes;
  m_minutesForHero =
      DeveloperMode::DeveloperMenuEnabled() ? settings->minutesForHeroDebug : settings->minutesForEveryHero;
}

void HeroRentController::Initialized(bool isRentHeroesActive) {
  if (!CurrentGame::gameData || HeroesToRent.empty() || m_minutesForHero <= 0) return;
  // A date within a day of the default one counts as not started.
  auto hasStarted = [] { return CurrentGame::gameData->heroRentStartDate > DateTime().AddDays(1); };
  if (isRentHeroesActive && !hasStarted()) StartHeroDemo();
  // Reached with the loan switched off as well: one that has begun goes on.
  if (!hasStarted()) return;
  m_heroDemoStart = true;
  m_heroRentFinish = false;
}

void HeroRentController::StartHeroDemo() {
  CurrentGame::gameData->heroRentStartDate = CurrentGame::ServerTime();
  CurrentGame::gameData->needToShowHeroRentFinishWindow = true;
  SaveSoon();
}

void HeroRentController::OnFrame() {
  if (!m_heroDemoStart || m_heroRentFinish || !CurrentGame::gameData) return;
  DateTime start = CurrentGame::gameData->heroRentStartDate;
  double minutes = std::max(0.0, (CurrentGame::ServerTime() - start).TotalMinutes());
  // With 1440 minutes each and three heroes, minute 3000 gives index 2, and from minute 4320 on it
  // is 3, the end. Capping before the cast keeps a long absence within the range of int.
  int index = int(std::min<double>(minutes / m_minutesForHero, double(HeroesToRent.size())));
  m_heroRentFinish = index == int(HeroesToRent.size());
  m_hasAHeroToTest = !m_heroRentFinish;
  // The index starts at -1, so the first frame reports a hero too. The end is reported once, as
  // the check at the top then stops further frames.
  if (!m_heroRentFinish && index == m_currentHeroIndex) return;
  m_currentHeroIndex = m_heroRentFinish ? -1 : index;
  OnDemoHeroChange();
}

DateTime HeroRentController::EndOfHero(int index) const {
  // Counted from the start: with 1440 minutes, hero 1 ends after 2880.
  return CurrentGame::gameData->heroRentStartDate + TimeSpan::Minutes(double(m_minutesForHero) * (index + 1));
}

void HeroRentController::CreateHeroesNotifications() {
  if (!m_hasAHeroToTest) return;
  // The end of one hero is the beginning of the next, so the last one's end announces nobody.
  for (int i = 0; i + 1 < int(HeroesToRent.size()); ++i)
    if (EndOfHero(i) > CurrentGame::ServerTime()) OnNotificationWanted(EndOfHero(i), HeroesToRent[i + 1]);
}

TimeSpan HeroRentController::GetTimeRemainingInCurrentHero() const {
  return EndOfHero(m_currentHeroIndex) - CurrentGame::ServerTime();
}

std::shared_ptr<FighterData> HeroRentController::GetCurrentHeroData(int metaLevel) const {
  // Without a hero on offer the index is -1, for which GetCurrentHero would throw, so that is
  // tested first.
  auto hero = m_hasAHeroToTest && makeHero ? makeHero(GetCurrentHero(), metaLevel) : nullptr;
  if (hero) hero->isHeroTestFigther = true;
  return hero;
}
