/*
 * Keeps the one live event in currentEvent and makes its stages playable. An answer from the
 * downloader goes through Take, which falls back on the game's own single player events, and then
 * through ConfigureEvent, which sets up the roulette and the matches, gives the player a record
 * and signals OnLiveEventConfigured. OnCreate also lends callbacks to the loot, shop and match
 * code, so that they can ask about the event at any moment. While a fight of the event is under
 * way, neither a new answer nor a new day may change the stages.
 */
#include "rules/events/LiveEventManager.h"

#include "core/scenes/QevSceneLoader.h"
#include "core/scenes/SceneSignals.h"
#include "data/player/CurrentGame.h"
#include "data/player/DeveloperMode.h"
#include "data/player/GameData.h"
#include "engine/base/log.h"
#include "rules/city/CityManager.h"
#include "rules/events/LiveEventContentDownloader.h"
#include "rules/events/LiveEventOnMap.h"
#include "rules/events/LiveEventRun.h"
#include "rules/events/LiveMatchesFixedConfigurator.h"
#include "rules/events/LiveMatchesRandomConfigurator.h"
#include "rules/events/carnival/Carnival.h"
#include "rules/events/carnival/CarnivalConfigurator.h"
#include "rules/events/single_player/SinglePlayerEventsManager.h"
#include "rules/gladiators/heroes/HeroFightersUnlocks.h"
#include "rules/items/loot/GenericLootTable.h"
#include "rules/matches/CombatManager.h"
#include "rules/matches/DecidedMatches.h"
#include "rules/matches/factory/MatchResults.h"
#include "rules/matches/factory/MatchsFactory.h"
#include "rules/rewards/ChestRewardGenerator.h"
#include "rules/shop/CampaignsManager.h"
#include "rules/shop/ShopOffersManager.h"

DESCRIBE(LiveEventManager) {
  type.Base<Component>();
  FIELDS(heroTokensToHardCoinsConversion, liveEventIdDev, previewDateDev, startDateDev, endDateDev);
}

Event<const LiveEventManager::EventPtr&> LiveEventManager::OnLiveEventConfigured;
Event<> LiveEventManager::OnSeasonEventDailyCombatReset;

void LiveEventManager::OnCreate() {
  Instance = this;
  GenericLootTable::liveEventTag = [] { return ThereIsAnActiveLiveEvent() ? Current()->m_tag : ""; };
  ShopOffersManager::carnivalEnd = [] {
    Carnival carnival = Carnival::Get();
    DateTime now = CurrentGame::ServerTime();
    // The calendar's end counts only while a carnival runs and the calendar's tag of this moment
    // is the present event's. Otherwise, or when that end is not set, the carnival's own end is
    // given.
    bool isOfCalendar = carnival && LiveEventContentDownloader::GetTagAt(now) == Current()->m_tag;
    DateTime end = isOfCalendar ? LiveEventContentDownloader::GetEndOfTag(now) : DateTime();
    return end.IsSet() ? end : carnival.end;
  };
  ShopOffersManager::carnivalOfToday = [] { return LiveEventContentDownloader::GetTagAt(CurrentGame::ServerTime()); };
  MatchsFactory::eventExtras = [] {
    std::string reason;
    // The extras need both an event between its start and its end and a player who meets its
    // requirements; the reason for a refusal is dropped here.
    bool counts = ThereIsAnActiveLiveEvent() && Current()->MeetPrivatePreRequiremenets(reason);
    return counts ? Current()->m_extraFixedRewardsAllMatches : QevResourcesCollection::List();
  };
  MatchResults::eventXpMultiplier = [](const MatchSnapshot& match) {
    // 1.0f leaves the experience as it is: for matches outside the event, and for events that
    // don't modify it.
    const EventPtr event = match.IsPartOfLiveEvent() ? Current() : nullptr;
    return event && event->m_modifiedXp ? event->m_xpMultiplier : 1.0f;
  };
  MatchResults::OnMatchProcessed.Add(this, &LiveEventRun::OnMatchProcessed);
  DecidedMatches::OnDecided.Add(this, &LiveEventRun::OnMatchDecided);
  DecidedMatches::stageOfEvent = &LiveEventRun::StageOf;
  LiveEventOnMap::Initialize();
  // Bridges the time between the wish for a stage and the new scene, when there may be no
  // CombatManager yet to tell IsFought of the fight.
  SceneSignals::WantsStage.Add(this, [this](const auto&, int) { goesToFight_ = true; });
  SceneSignals::SceneInitialized.Add(this, [this](const UserInfo&) { goesToFight_ = false; });
  Every(1, [this] { CheckDay(); });
}

void LiveEventManager::OnDestroy() {
  // If another manager has taken over Instance, the callbacks serve that one by now, and clearing
  // them would cut it off.
  if (Instance.GetEvenIfEnded() != this) return;
  GenericLootTable::liveEventTag = nullptr;
  MatchsFactory::eventExtras = nullptr;
  MatchResults::eventXpMultiplier = nullptr;
  ShopOffersManager::carnivalEnd = nullptr;
  ShopOffersManager::carnivalOfToday = nullptr;
}

// Completion gets true even without a downloader or an event: it says that the asking is over, not
// that something was found.
void LiveEventManager::Initialize(Reply<bool> completion) {
  LiveEventContentDownloader* downloader = LiveEventContentDownloader::Instance;
  if (!downloader) {
    Log::Error("[ERROR] No Live Event Donwloader Content instantiated");
    return completion(true);
  }
  Reply<EventPtr> take(this, [this, completion](EventPtr event) {
    // An answer that arrives during a fight is dropped, not kept for later; the next Initialize
    // asks anew.
    if (!IsFought()) Take(std::move(event));
    completion(true);
  });
  if (liveEventIdDev.empty() || !DeveloperMode::IsOn()) return downloader->GetCampaignLiveEvent(take);
  downloader->DownloadLiveEvent({liveEventIdDev, previewDateDev, startDateDev, endDateDev}, take);
}

// One that the calendar no longer has ends at once. The game's own goes on, and comes where the server has none.
void LiveEventManager::Take(EventPtr event) {
  SinglePlayerEventsManager* own = SinglePlayerEventsManager::Instance;
  // Two kinds of nothing are told apart. A null event is no answer and leaves the present event
  // alone; an event with an empty id says that there is none.
  const bool isNone = event && event->id.empty();
  const bool isOwn = own && currentEvent && own->SearchEvent(currentEvent->id, own->activeEvents, false);
  // Must come before BeginOwnEvent, which gives nothing while currentEvent has not finished: an
  // event withdrawn early would otherwise block the game's own.
  if (isNone && !isOwn) currentEvent = event;
  // If there is no own event either, ConfigureEvent receives null and sets up the present one
  // again.
  ConfigureEvent(event && !isNone ? std::move(event) : BeginOwnEvent());
}

// Whoever fights in an event does so to the end, and is paid, even if the next one begins meanwhile.
bool LiveEventManager::IsFought() const {
  const CombatManager* fight = CombatManager::Instance;
  bool isOnItsWay = goesToFight_ && !QevSceneLoader::CanLoad();  // a scene that is missing is never loaded
  // Once the arena holds a snapshot, the fight answers for itself, and goesToFight_ is no longer
  // needed.
  return isOnItsWay || (fight && fight->Arena.MatchSnapshot && fight->Arena.MatchSnapshot->IsPartOfLiveEvent());
}

// What the player has begun elsewhere stays open to him until its end, even while the server is silent.
LiveEventManager::EventPtr LiveEventManager::BeginOwnEvent() const {
  SinglePlayerEventsManager* own = SinglePlayerEventsManager::Instance;
  // The player's record is read below, so game data must be there. An event that has not finished
  // keeps its place.
  if (!own || !CurrentGame::gameData || (currentEvent && !currentEvent->HasFinished())) return nullptr;
  EventPtr today = own->BeginOwnEventOfToday();
  const auto& run = CurrentGame::gameData->liveEventData;
  // The saved game holds one run at a time, so today's event waits while the record belongs to
  // another whose end lies ahead. If that one ends at 18:00, today's is held back at 17:59 and
  // given at 18:00.
  bool isBusy = today && run && run->eventId != today->GetEventDataID() &&
                SerializableLiveEvent::GetEndOf(run->eventId) > CurrentGame::ServerTime();
  return isBusy ? nullptr : today;
}

void LiveEventManager::Renew() {
  // The exchange returns the old value, so a second call while the first still waits for the
  // campaigns starts nothing.
  if (!std::exchange(isAsking_, true)) StartRoutine(AskForCalendar());
}

Routine LiveEventManager::AskForCalendar() {
  constexpr float LONGEST = 10;
  if (CampaignsManager* campaigns = CampaignsManager::Instance; campaigns && campaigns->IsInitialized) {
    campaigns->RequestCampaigns(CampaignsManager::RunningMode::UserMode);
    // Waits no longer than LONGEST, and stops early if the campaigns manager disappears; the event
    // is asked for in either case.
    co_await Until([] { return !CampaignsManager::Instance || !CampaignsManager::Instance->IsRequesting; }, LONGEST);
  }
  // Cleared before Initialize, so that a Renew made during the download of the event may ask
  // again.
  isAsking_ = false;
  Initialize(nullptr);
}

namespace {
// An answer that was lost on the way takes nothing away that came with the same event before.
void KeepWhatIsKnown(SerializableLiveEvent& event, const SerializableLiveEvent& before) {
  // The ids must agree first: matches or a carnival from a different event must not slip into this
  // one.
  if (event.GetEventDataID() != before.GetEventDataID()) return;
  // Filled in only when both name the same matches. If the new answer names others, the old ones
  // would be wrong, and the event stays without.
  if (!event.m_liveMatches && event.m_liveMatchesId == before.m_liveMatchesId)
    event.m_liveMatches = before.m_liveMatches;
  if (!event.m_carnival && event.m_rouletteId == before.m_rouletteId) event.m_carnival = before.m_carnival;
}
}  // namespace

// Null means the present event again. Since this runs at every renewal, its steps must bear
// repetition: AddRecord leaves an existing record alone, and ConfigureMatches asks HasToConfigure
// before it draws random matches anew.
void LiveEventManager::ConfigureEvent(EventPtr event) {
  if (event) {
    // Has to happen before the assignment, while the old event is still there to copy from.
    if (currentEvent) KeepWhatIsKnown(*event, *currentEvent);
    currentEvent = std::move(event);
    Log::Info("The live event is {0} until {1}", currentEvent->id, currentEvent->EndDateTime.ToIso());
  }
  if (!currentEvent) return;
  CarnivalConfigurator::ConfigureRoulette(currentEvent->m_tag, currentEvent->m_carnival.get());
  // ConfigureMatches reads the game data without a check of its own, so the test for it stands
  // first. The record follows only when the matches are ready.
  if (CurrentGame::gameData && ConfigureMatches(*currentEvent)) AddRecord(*CurrentGame::gameData);
  // Signalled last, because listeners look at the result at once: the map places the event only if
  // the player's record exists.
  OnLiveEventConfigured(currentEvent);
}

void LiveEventManager::AddRecord(GameData& game) const {
  std::string id = currentEvent->GetEventDataID();
  // An existing record holds the player's progress, and adding it again would put that at risk at
  // each renewal.
  if (game.IsEventAlreadyAdded(id)) return;
  game.AddNewEvent(id, currentEvent->m_lifeAttempts);
  // A run with random matches starts with today's index as its last played day.
  if (auto* random = dynamic_cast<SerializableLiveMatchesRandom*>(currentEvent->m_liveMatches.get()))
    game.liveEventData->RegisterExtraData(LiveEventData::LAST_PLAYED_DAY,
                                          std::to_string(random->GetCurrentDayIndex(*currentEvent)));
}

// Without its matches an event is announced at most: the player gets no record of it.
bool LiveEventManager::ConfigureMatches(SerializableLiveEvent& event) const {
  if (!event.ThereIsLiveMathes()) return false;
  if (auto* random = dynamic_cast<SerializableLiveMatchesRandom*>(event.m_liveMatches.get())) {
    // With nothing to configure, the event counts as ready just as it stands.
    if (!random->HasToConfigure(event)) return true;
    event.m_chainedMatch = LiveMatchesRandomConfigurator::ConfigureEvent(*random, event);
    return event.m_chainedMatch != nullptr;
  }
  auto* fixed = dynamic_cast<SerializableLiveMatchesFixed*>(event.m_liveMatches.get());
  // Fixed matches must be marked FIXED and bring their own chain, or there is nothing to play.
  if (!fixed || fixed->m_securityLiveMatchType != LiveMatchesType::FIXED || !fixed->m_chainedMatch) return false;
  LiveMatchesFixedConfigurator::Source source{event.GetEventDataID(), event.m_titleKey, 1,
                                              fixed->m_eventSkinColorOverride, fixed->m_fighterClassRestrictions};
  int hqLevel = CurrentGame::gameData->GetHqLevel();
  fixed->m_isConfigure = LiveMatchesFixedConfigurator::Get().ConfigureEvent(*fixed->m_chainedMatch, source, hqLevel);
  if (!fixed->m_isConfigure)
    Log::Error("[ERROR] The event: {0} couldn't be configured. See the console for more details", event.id);
  // After a failure the chain is null, so LiveEventRun::Mine finds no run, and no fight is
  // offered.
  event.m_chainedMatch = fixed->m_isConfigure ? fixed->m_chainedMatch : nullptr;
  return fixed->m_isConfigure;
}

// Of fights that change every day: while the player is in his city, or waits for them on the map.
void LiveEventManager::CheckDay() {
  bool isAtHome = CityManager::Instance || MapManager::Instance;
  // Runs once a second, so the cheap refusals come first. IsFought keeps the stages from being
  // exchanged under a running fight.
  if (!isAtHome || IsFought() || !CurrentGame::gameData || !ThereIsAnActiveLiveEvent()) return;
  auto* random = dynamic_cast<SerializableLiveMatchesRandom*>(currentEvent->m_liveMatches.get());
  const LiveEventData* run = LiveEventRun::Mine();
  // Before the player has joined, a change of day is not handled here; ConfigureEvent sets up the
  // matches at the next renewal.
  if (!random || !run || !run->joined || !random->HasToConfigure(*currentEvent)) return;
  ConfigureMatches(*currentEvent);
  // Comes after the new matches are in place, so that listeners read the fights of the new day.
  OnSeasonEventDailyCombatReset();
}

// True also before the start and after the end, as long as a preview date is set;
// ThereIsAnActiveLiveEvent narrows it to the time between.
bool LiveEventManager::ThereIsALiveEvent() { return Current() && Current()->PreviewDateTime.IsSet(); }
bool LiveEventManager::ThereIsAnActiveLiveEvent() {
  return ThereIsALiveEvent() && Current()->HasStarted() && !Current()->HasFinished();
}

bool LiveEventManager::IsLiveEventComplete() {
  const auto& run = CurrentGame::gameData->liveEventData;
  const EventPtr event = Current();
  // Asks with the headquarters level kept in the run, so that building on during the event does
  // not change which stages are left. The game data must exist.
  return run && event && event->m_chainedMatch &&
         !event->m_chainedMatch->ThereIsAnotherStage(run->stageIndex, run->playerHqLevelWhenJoined);
}

std::string LiveEventManager::GetCombatDecorationPrefabPath() const {
  auto* random =
      currentEvent ? dynamic_cast<SerializableLiveMatchesRandom*>(currentEvent->m_liveMatches.get()) : nullptr;
  return random ? random->m_scenarioDecorationPath : "";
}

std::vector<LiveEventManager::Recipe> LiveEventManager::GetInfoRewardsFromEventInCurrentStage() const {
  std::vector<Recipe> all;
  const auto& run = CurrentGame::gameData->liveEventData;
  if (!run || !currentEvent || !currentEvent->m_chainedMatch) return all;
  const auto& stages = currentEvent->m_chainedMatch->stages;
  // stageIndex is the last stage passed, so the loop includes it: 2 reads stages 0, 1 and 2, and
  // -1 reads none. The second bound holds when the chain is shorter than the record.
  for (int i = 0; i <= run->stageIndex && i < int(stages.size()); ++i)
    if (stages[size_t(i)].hasSpecialReward) all.push_back(FixRewardForHeroTokens(stages[size_t(i)].specialReward));
  return all;
}

LiveEventManager::Bundle LiveEventManager::GetRewardsEventFromRewardsInfo(const std::vector<Recipe>& recipes) const {
  Bundle all;
  int level = CurrentGame::gameData->GetFightersTweakedMetalevel();
  for (size_t i = 0; i < recipes.size(); ++i) {
    // A recipe that yields nothing is logged and skipped. The first good bundle takes in the later
    // ones, and if there is no good one the result is null, which callers have to expect.
    Bundle one = ChestRewardGenerator::GenerateReward(recipes[i], level, "", false, true);
    if (!one || !one->HasRewards())
      Log::Error(
          "[ERROR] Reward  in index {0} is null or doesn't have rewards. Review the guarantee reward definition to see "
          "if something is wrong",
          i);
    else if (all)
      all->Merge(*one);
    else
      all = one;
  }
  if (all) all->isAGift = true;
  return all;
}

bool LiveEventManager::CheckHeroTokenCanBeReceived(const std::string& reward) {
  static const std::pair<const char*, HeroTokenType> TOKENS[] = {{"Astoran", HeroTokenType::ASTORAN_TOKEN},
                                                                 {"Vizudazod", HeroTokenType::MINOTAUR_TOKEN},
                                                                 {"Corvessa", HeroTokenType::CORVESSA_TOKEN}};
  // The name may stand anywhere in the reward's text, in this spelling, and the first one found
  // decides. A reward with none of these names may be received.
  for (auto& [name, token] : TOKENS)
    if (reward.find(name) != std::string::npos) return HeroFightersUnlocks::Get().CanReceiveMoreTokensOfType(token);
  return true;
}

LiveEventManager::Recipe LiveEventManager::ExchangeHeroTokens(Recipe recipe, int hardCoinsForEach,
                                                              const CountUsable& countUsable) {
  for (auto& resource : recipe.guaranteeResources) {
    if (resource.reward.find("Token") == std::string::npos) continue;
    int usable = countUsable(resource.reward, resource.quantity);
    // With 5 tokens, 3 of them usable and 10 coins for each, 20 coins are added and 3 tokens stay.
    // The max keeps the coins from shrinking if more is usable than there is.
    recipe.hardCoinsContent += hardCoinsForEach * std::max(0, resource.quantity - usable);
    resource.quantity = usable;
  }
  return recipe;
}

LiveEventManager::Recipe LiveEventManager::FixRewardForHeroTokens(Recipe recipe) const {
  // All or nothing for each kind: if heroes can take no more of it, 5 tokens become 0 and, at 10
  // each, 50 coins.
  return ExchangeHeroTokens(
      std::move(recipe), heroTokensToHardCoinsConversion,
      [](const std::string& reward, int quantity) { return CheckHeroTokenCanBeReceived(reward) ? quantity : 0; });
}
