/*
 * Keeps single-player events in lists by their state on the server's clock, and works out what the
 * player has won in them. An event enters through RegisterEvent, is configured unless that has
 * been done before, and is filed as previewed, active or finished; a repeated check files it again
 * once its start or end has passed. The player's progress lies in the liveEventData of the saved
 * game, which registering, look-ups and rewards share. His headquarters level there decides which
 * stages he gets. Rewards are collected over the stages reached, and hero tokens are limited to
 * what is still needed.
 */
#include "rules/events/single_player/SinglePlayerEventsManager.h"

#include "data/player/CurrentGame.h"
#include "data/player/DeveloperMode.h"
#include "data/player/GameData.h"
#include "data/resources/QevResourcesManager.h"
#include "data/storage/SaveSoon.h"
#include "engine/base/log.h"
#include "rules/events/LiveEventManager.h"
#include "rules/gladiators/heroes/HeroFightersUnlocks.h"

DESCRIBE(SinglePlayerEventsManager) {
  type.Base<Component>();
  FIELDS(heroTokensToHardCoinsConversion, developmentSinglePlayerEvent, ownEvents);
}

Event<> SinglePlayerEventsManager::OnAllSinglePlayerEventRegister;

void SinglePlayerEventsManager::OnStart() {
  AddDevelopmentEvent();
  Every(TIME_TO_CHECK_DATES, [this] { CheckDates(); });
}

void SinglePlayerEventsManager::AddDevelopmentEvent() {
  // Registering reads and writes the saved game, so nothing is added without one. The template is
  // copied, which leaves the asset as it was written.
  if (DeveloperMode::IsOn() && developmentSinglePlayerEvent && CurrentGame::gameData)
    RegisterEvent(
        std::make_shared<SerializableSinglePlayerEvent>(developmentSinglePlayerEvent->serializableEventTemplate), true);
}

// Registering.

void SinglePlayerEventsManager::CheckDates() {
  // The due events leave their list before they are registered, so RegisterEvent can file them
  // without touching a list that is being walked. They were configured when they came in, hence
  // the false.
  auto moveOn = [this](Events& events, auto isDue) {
    Events due;
    std::copy_if(events.begin(), events.end(), std::back_inserter(due), isDue);
    std::erase_if(events, isDue);
    for (const EventPtr& event : due) RegisterEvent(event, false);
  };
  // An event whose end has passed as well goes straight from here to the finished ones, since
  // RegisterEvent looks at the end first.
  moveOn(previewEvents, [](const EventPtr& event) { return event->HasStarted(); });
  moveOn(activeEvents, [](const EventPtr& event) { return event->HasFinished(); });
}

void SinglePlayerEventsManager::RegisterEvent(EventPtr event, bool configurationNeeded) {
  Log::Info("[SinglePlayerEventManager] Triying to register single player event id: {0}", event->id);
  // Events that the saved game lists as inactive are turned away before any configuring, also when
  // CheckDates brings them back.
  if (CurrentGame::gameData && CurrentGame::gameData->inactiveEvents.contains(event->id))
    return Log::Info(
        "[SinglePlayerEventManager] Event will be ignored because is contained in inactiveEvents list: {0} ",
        event->id);
  if (!ConfigureEventAndSave(*event, configurationNeeded))
    return Log::Error("[ERROR] Error configuring the event: {0}. See the console for more details", event->id);
  Log::Info(
      "[SinglePlayerEventManager] Event Registered succesfully. HasFinished {0} HasStarted {1} CanBePreviewed {2}",
      event->HasFinished(), event->HasStarted(), event->CanBePreviewed());
  // The latest state is asked first, because a finished event has also started and would otherwise
  // be filed as active. One that can't be previewed yet is put in none of the lists, and has to be
  // registered again later.
  if (event->HasFinished()) return UpdateOrAdd(std::move(event), finishedEvents);
  if (event->HasStarted()) return UpdateOrAdd(std::move(event), activeEvents);
  if (event->CanBePreviewed()) UpdateOrAdd(std::move(event), previewEvents);
}

// Files the event whatever its dates are. It goes to allEvents alone, not to the lists by state.
void SinglePlayerEventsManager::RegisterAllEvent(EventPtr event) {
  if (ConfigureEventAndSave(*event, true))
    allEvents.push_back(std::move(event));
  else
    Log::Error("[ERROR] Error configuring the event: {0}. See the console for more details", event->id);
}

// The event has to be configured already. Its id in manuallyRegisteredEvents protects it from
// ClearEventsCollection; the same id again adds no second entry there, but still updates the list
// of its state.
void SinglePlayerEventsManager::ManuallyRegisterConfiguredEvent(EventPtr event) {
  if (!SearchEvent(event->id, manuallyRegisteredEvents, false)) manuallyRegisteredEvents.push_back(event);
  RegisterEvent(std::move(event), false);
}

void SinglePlayerEventsManager::ClearEventsCollection(Events& events) const {
  // Compares ids and not pointers, so a newer object with the id of a manually registered event
  // stays too.
  std::erase_if(events, [this](const EventPtr& e) { return !SearchEvent(e->id, manuallyRegisteredEvents, false); });
}

// A known event is replaced where it stands. Its place matters, as GetNewEvent takes the first of
// a list.
void SinglePlayerEventsManager::UpdateOrAdd(EventPtr event, Events& events) {
  auto known = std::find_if(events.begin(), events.end(), [&](const EventPtr& e) { return e->id == event->id; });
  Log::Info("{0} single player event {1}", known == events.end() ? "Add" : "Update", event->id);
  known == events.end() ? events.push_back(std::move(event)) : void(*known = std::move(event));
}

bool SinglePlayerEventsManager::ConfigureEventAndSave(SerializableSinglePlayerEvent& event, bool configure) const {
  GameData& game = *CurrentGame::gameData;
  // Stages depend on the level, so a player who takes part already gets those of the level he
  // joined with, not of his present one.
  int hqLevel = game.IsEventAlreadyAdded(event.id) ? game.liveEventData->playerHqLevelWhenJoined : game.GetHqLevel();
  if (configure && !SinglePlayerEventConfigurator::ConfigureEvent(event, hqLevel)) return false;
  // 0 counts as not recorded yet. This also runs for events that need no configuring, and a level
  // that is set isn't overwritten.
  if (game.liveEventData && game.liveEventData->playerHqLevelWhenJoined == 0)
    game.liveEventData->playerHqLevelWhenJoined = hqLevel;
  return true;
}

namespace {
// As the city and the map show it.
std::shared_ptr<SerializableLiveEvent> MakeLive(const SerializableSinglePlayerEvent& event) {
  // The chain is copied as it stands now, so the event must be configured before. The matches bear
  // the event's id, and m_liveMatchesId refers to them by it.
  auto matches = std::make_shared<SerializableLiveMatchesFixed>();
  matches->id = event.id;
  matches->m_chainedMatch = std::make_shared<SerializableChainedMatch>(event.chainedMatches);
  auto live = std::make_shared<SerializableLiveEvent>();
  live->id = event.id;
  live->m_titleKey = event.titleKey;
  live->m_descKey = live->m_infoKey = event.descriptionKey;
  live->m_imageUrl = event.imgUrl;
  live->m_liveMatchesId = matches->id;
  live->m_liveMatches = matches;
  live->m_publicPreRequeriemtns = event.publicPreRequeriemtns;
  live->m_privatePreRequeriemtns = event.privatePreRequeriemtns;
  live->SetDates(event.PreviewDateTime, event.StartDateTime, event.EndDateTime);
  return live;
}
}  // namespace

// Gives the running day of ownEvents the form of a live event. Null without a game, outside the
// season's dates, or when the event can't be configured or registered.
std::shared_ptr<SerializableLiveEvent> SinglePlayerEventsManager::BeginOwnEventOfToday() {
  if (!ownEvents || !CurrentGame::gameData) return nullptr;
  // A copy, so that the dates and assets configured below don't end up in the asset's template.
  SerializableSeasonEvent season = ownEvents->seasonEventTemplate;
  // ConfigureEvent is also content before the announcement, when it makes nothing. The index rules
  // that out, and a season that is over too.
  if (!ownEvents->ConfigureEvent(season) || season.GetCurrentDayIndex() < 0) return nullptr;
  EventPtr today = ownEvents->generatedSinglePlayerEvent;
  TimeSpan day = TimeSpan::Hours(season.hoursToResetDaylyCombats);
  // Cuts the day out of the season. With a start on the 24th at 08:00 and a reset every 24 hours,
  // index 2 lasts from the 26th at 08:00 to the 27th at 08:00.
  DateTime begin = season.StartDateTime + TimeSpan::Hours(double(season.GetCurrentDayIndex()) * day.TotalHours());
  today->previewDateString = today->startDateString = begin.ToIso();
  today->endDateString = (begin + day).ToIso();
  // The new dates are written as texts, and only this call turns them into the points in time that
  // RegisterEvent compares. The date of expiry moves along with the new end.
  today->ConfigureDates();
  RegisterEvent(today, false);
  // RegisterEvent returns nothing, so success is read from the list: it must hold this very
  // object, and not an older one with the same id.
  return SearchActiveEvent(today->id) == today ? MakeLive(*today) : nullptr;
}

// Looking up.

SinglePlayerEventsManager::EventPtr SinglePlayerEventsManager::SearchEvent(const std::string& id, const Events& events,
                                                                           bool showError) {
  for (const EventPtr& event : events)
    if (event->id == id) return event;
  if (showError) Log::Error("[ERROR] No event found with the id: {0} in the list of Active Events", id);
  return nullptr;
}

SinglePlayerEventsManager::EventPtr SinglePlayerEventsManager::GetEventFromId(const std::string& id) const {
  // The order decides when an id is in two lists. An event that comes daily under one id can be
  // active and finished at once, and the active one is found first.
  for (const Events* events : {&previewEvents, &activeEvents, &finishedEvents})
    if (EventPtr event = SearchEvent(id, *events, false)) return event;
  return nullptr;
}

SinglePlayerEventsManager::EventPtr SinglePlayerEventsManager::SearchEventInAllLists(const std::string& id) const {
  EventPtr event = GetEventFromId(id);
  // The search through an empty list finds nothing; it is there to log the error, once, after the
  // silent look through the real lists.
  return event ? event : SearchEvent(id, {}, true);
}

// The list is new but the events are shared, so a change to one of them is seen everywhere. The
// active ones come first, and allEvents isn't consulted.
SinglePlayerEventsManager::Events SinglePlayerEventsManager::GetAllEvents() const {
  Events all = activeEvents;
  all.insert(all.end(), finishedEvents.begin(), finishedEvents.end());
  all.insert(all.end(), previewEvents.begin(), previewEvents.end());
  return all;
}

SinglePlayerEventsManager::EventPtr SinglePlayerEventsManager::GetNewEvent() const {
  const auto& run = CurrentGame::gameData->liveEventData;
  // Only a run still marked as new has such an event. A running one is preferred to one that is
  // merely announced.
  if (!run || !run->isNew) return nullptr;
  return !activeEvents.empty() ? activeEvents.front() : !previewEvents.empty() ? previewEvents.front() : nullptr;
}

bool SinglePlayerEventsManager::IsSinglePlayerEventCompleted(const SerializableSinglePlayerEvent& event,
                                                             int stageIndex) {
  const auto& run = CurrentGame::gameData->liveEventData;
  // Completed means that no stage follows this one at the level the player joined with. Without a
  // run nothing is completed.
  return run && !event.chainedMatches.ThereIsAnotherStage(stageIndex, run->playerHqLevelWhenJoined);
}

void SinglePlayerEventsManager::SetSinglePlayerEventStage(int stage) {
  if (const auto& run = CurrentGame::gameData->liveEventData) run->stageIndex = stage;
}

void SinglePlayerEventsManager::GetEventImage(const SerializableSinglePlayerEvent& event,
                                              Reply<const ImageDownloader::Image&> completed) {
  // Without a downloader nothing is requested, and completed isn't called from here.
  if (ImageDownloader* downloader = ImageDownloader::Instance)
    downloader->GetImage(DOWNLOAD_SERVER_URL + event.imgUrl, std::move(completed));
}

// Rewards.

SinglePlayerEventsManager::Bundle SinglePlayerEventsManager::GetCurrentRewardFromEvent(const std::string& eventId,
                                                                                       bool claimReward) {
  GameData& game = *CurrentGame::gameData;
  // A claim clears this flag, so asking a second time gives null and the same reward can't be
  // stored twice.
  if (!game.liveEventData || !game.liveEventData->hasRewardToBeClaimed) return nullptr;
  EventPtr event = SearchEventInAllLists(eventId);
  if (!event) {
    Log::Error("[ERROR] The singlePlayerEvent doesn't exist");
    return nullptr;
  }
  // Not the current stage alone: the special rewards of the stages before it are in the bundle as
  // well.
  auto recipes = GetInfoRewardsFromEventInCurrentStage(*event, game.GetCurrentStageByEventId(eventId));
  LiveEventManager* live = LiveEventManager::Instance;
  Bundle bundle = live ? live->GetRewardsEventFromRewardsInfo(recipes) : nullptr;
  // Up to here nothing has been changed, so the reward can be shown as often as needed before it
  // is claimed.
  if (!claimReward) return bundle;
  if (bundle) bundle->StoreInPendingRewards(true);
  // Both flags are set before the save is asked for, so that it contains the claim together with
  // the stored reward.
  game.liveEventData->isClaimed = true;
  game.liveEventData->hasRewardToBeClaimed = false;
  SaveSoon("Event Reward");
  return bundle;
}

std::vector<SinglePlayerEventsManager::Recipe> SinglePlayerEventsManager::GetInfoRewardsFromEventInCurrentStage(
    const SerializableSinglePlayerEvent& event, int currentStage) const {
  std::vector<Recipe> recipes;
  // One count for all stages. If a hero still needs 100 tokens and two stages give 60 each, the
  // first counts 60 and the second only 40.
  HeroTokens counted;
  // The current stage is included. A stage beyond the chain stops at its end, and a negative one
  // gives an empty list.
  for (int i = 0; i <= currentStage && i < event.chainedMatches.GetStagesCount(); ++i)
    if (const auto& stage = event.chainedMatches.stages[size_t(i)]; stage.hasSpecialReward)
      recipes.push_back(FixRewardForHeroTokens(stage.specialReward, counted));
  return recipes;
}

// Tells how many of the tokens the hero can still use. At a cost of 100, with 60 held and 20
// counted for earlier rewards, 20 of another 50 are received.
int SinglePlayerEventsManager::CountTokensReceived(const std::string& hero, int quantity, int counted) {
  const HeroFigtherSO* kind = HeroFightersUnlocks::Get().GetHeroByName(hero);
  // An unknown hero, an unlocked one and one without a price in resources need no tokens, so none
  // are received.
  if (!kind || kind->isUnlocked() || kind->costToUnlockByResources.empty()) return 0;
  const QevResourcesCollection& cost = kind->costToUnlockByResources.front();
  int held = QevResourcesManager::Instance->GetResource(cost.type);
  // Having more than the cost gives 0 and not a negative number. The upper bound is kept from
  // falling below 0, because std::clamp requires ordered bounds.
  return std::clamp(cost.quantity - held - counted, 0, std::max(0, quantity));
}

SinglePlayerEventsManager::Recipe SinglePlayerEventsManager::FixRewardForHeroTokens(Recipe recipe,
                                                                                    HeroTokens& counted) const {
  // Changes the count it refers to with each call, so it should be asked once for each reward. The
  // count belongs to the caller and outlives this recipe.
  auto countUsable = [&counted](const std::string& reward, int quantity) {
    bool isAstoran = reward.find("Astoran") != std::string::npos;
    // Looks for the hero's name anywhere in the reward's. A reward that names neither hero keeps
    // its full quantity.
    if (!isAstoran && reward.find("Vizudazod") == std::string::npos) return quantity;  // of no hero
    int& before = isAstoran ? counted.astoran : counted.vizudazod;
    int received = CountTokensReceived(isAstoran ? "ASTORAN_NAME" : "VIZUDAZOD_NAME", quantity, before);
    // Only what was received is added, as tokens beyond the need don't bring the hero any closer.
    before += received;
    return received;
  };
  return LiveEventManager::ExchangeHeroTokens(std::move(recipe), heroTokensToHardCoinsConversion, countUsable);
}
