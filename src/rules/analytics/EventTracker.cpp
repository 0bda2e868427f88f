/*
 * Collects figures about fights, gladiators, chests and the shop and sends them as named events
 * whose values are text. Fights, purchases, unlocked heroes and building work arrive through the
 * hooks set in OnCreate, while the static functions report what their callers pass in. Most events
 * leave through Tell, which drops them while tracking is off. AnalyticsData carries marks from one
 * event to another, and a mark such as the recent purchase is used up by whoever consumes it
 * first, so the order of calls matters. The start time is kept between CombatStarted and CombatEnd
 * in the same way.
 */
#include "rules/analytics/EventTracker.h"

#include <cmath>

#include "core/InternetConnectionChecker.h"
#include "data/matches/MatchResult.h"
#include "data/player/CurrentGame.h"
#include "data/player/GameData.h"
#include "data/resources/QevResourcesManager.h"
#include "engine/base/log.h"
#include "engine/world/world.h"
#include "online/PlayFabCore.h"
#include "rules/city/Building.h"
#include "rules/gladiators/FighterSettings.h"
#include "rules/gladiators/heroes/HeroFigtherSO.h"
#include "rules/gladiators/levels/FighterLevels.h"
#include "rules/gladiators/levels/HealingTable.h"
#include "rules/matches/CombatManager.h"
#include "rules/matches/definitions/CampaignMatch.h"
#include "rules/matches/factory/MatchResults.h"
#include "rules/rewards/ResourceReward.h"
#include "rules/shop/ShopManager.h"

DESCRIBE(EventTracker) {
  type.Base<Component>();
  FIELDS(firstCombatBaseMatch);
}

namespace {
// MultiChestClosed takes any key beyond these for a purchased one.
constexpr int FREE_KEYS = 3;
constexpr float FIT_TO_FIGHT = 0.75f;  // share of a gladiator's health

template <class T>
std::string Told(T value) {
  return Log::ToText(value);
}
// Enums go out as their number unless the caller asks for EnumName. The constraint makes this the
// better match for them than the general template.
template <class T>
requires std::is_enum_v<T> std::string Told(T value) { return std::to_string(int64_t(value)); }

void Tell(const std::string& event, Analytics::Values values = {}) {
  const PlayFabCore* core = PlayFabCore::Instance;
  // Without a core, or with tracking switched off, the event is dropped and not kept for later.
  if (core && core->enableEventTracker) PlayFabCore::SendEvent(event, std::move(values));
}

// Halves to the even neighbour.
int Mean(const std::vector<double>& values) {
  double sum = 0;
  for (double value : values) sum += value;
  // No values give 0 instead of a division by zero. 62.5 becomes 62, and 63.5 becomes 64.
  return values.empty() ? 0 : int(std::nearbyint(sum / double(values.size())));
}

std::string KindOf(const FighterData& fighter) { return EnumName(fighter.type) + "_" + fighter.visualPrefab; }

// Of an event's fights whoever evaluates them reads the name at their beginning and at their chests.
void AddSourceByName(Analytics::Values& values, const MatchSnapshot& snapshot) {
  // Overwrites the number that AddMission put under the same key, so it has to be called after it.
  if (snapshot.IsPartOfLiveEvent()) values["missionSource"] = EnumName(snapshot.type);
}

int CountHardCoins() {
  const QevResourcesManager* resources = QevResourcesManager::Instance;
  return resources ? resources->GetResource(ResourceTypes::HARD_COIN) : 0;
}

// Some play without lessons: they have learnt it with their first victory.
bool HasYetToLearnMissions() {
  // Needs a loaded game, as does CountGladiators below.
  const GameData& game = *CurrentGame::gameData;
  return !game.IsTutorialCompleted("MissionOneTutorial") && game.GetProgressValue() == 0;
}

int CountGladiators(std::optional<FighterTypes> type = {}) {
  auto& all = CurrentGame::gameData->fighters;
  return int(std::count_if(all.begin(), all.end(), [&](auto& fighter) { return !type || fighter->type == *type; }));
}
}  // namespace

void EventTracker::OnCreate() {
  Instance = this;
  CombatManager::OnAllEnemiesInitialized.Add(this, [this](CombatManager& combat) {
    if (!combat.IsReplayAvailable()) AnalyticsData.ConsumeRecentPurchase();
  });
  CombatManager::OnCombatStarted.Add(this, &EventTracker::CombatStarted);
  MatchResults::OnMatchProcessed.Add(this, &EventTracker::CombatEnd);
  ShopManager::OnStorePurchaseSuccesfull.Add(this, [this](const TarskShopItem& item, bool, const std::string&) {
    // The mark stays until an event consumes it, which then tells that a purchase came shortly
    // before.
    AnalyticsData.recentPurchase = true;
    InAppReceived(item.inGameItemName);
  });
  // What was bought is used where it is built with, too.
  Building::onBuildingTask.Add(this, [this](Building&, Building::Task& task) {
    // Only the start of an upgrade uses the mark up; other tasks and later steps of this one leave
    // it.
    bool begins = task.type == TaskTypes::UPGRADE && task.status == Veltrin::TaskManaging::Status::PROGRESS;
    if (begins) AnalyticsData.ConsumeRecentPurchase();
  });
  // The empty statue makes the report fall back on the hero's name and leaves the purchase mark
  // alone.
  HeroFigtherSO::OnUnlocked.Add(this, [](const std::shared_ptr<FighterData>& hero) { GladiatorStatueOpen(*hero, ""); });
  GameData::OnVipBegins.Add(this, [](const GameData& game) {
    // Goes out directly and not through Tell, so the tracker's switch doesn't hold it back.
    PlayFabCore::SendEvent("vip_update",
                           {{"vip expiration date", game.subscriptionExpiredDate.Format("MM/dd/yyyy HH:mm:ss")}});
  });
}

std::string EventTracker::GetMissionIdFromMatchSnapshot(const MatchSnapshot& snapshot) {
  // All challenges share one id. A shorter id passes through whole, since substr stops at its end.
  return snapshot.type == MatchTypes::CHALLENGE ? "Random" : snapshot.id.substr(0, LONGEST_MISSION_ID);
}

void EventTracker::AddMission(Analytics::Values& values, const MatchSnapshot& snapshot) {
  values["missionSource"] = Told(snapshot.type);
  values["missionName"] = snapshot.missionNameKey;
  // A fight of an event is known by the event and its stage; the campaign's numbering below
  // doesn't apply.
  if (snapshot.IsPartOfLiveEvent()) {
    values["missionID"] = snapshot.liveEventId;
    values["missionNum"] = Told(snapshot.stageIndex);
    return;
  }
  values["missionID"] = GetMissionIdFromMatchSnapshot(snapshot);
  // Another kind of match, or none at all, fails the cast, and the event then goes without
  // missionNum.
  if (const auto* mission = dynamic_cast<const CampaignMatch*>(snapshot.match); mission && !mission->pathId.empty())
    values["missionNum"] = Told(mission->PathIndex() + mission->MissionIndex());
}

int EventTracker::GetFighterHealthAverage(const CombatManager& combat, bool isPlayer) {
  // Kept as fractions until Mean, so that rounding happens once, at the end.
  std::vector<double> shares;
  for (AbstractFighter* fighter : combat.GetFighters(isPlayer))
    shares.push_back(double(fighter->MyLifeModule->GetPercentage()) * 100);
  return Mean(shares);
}
int EventTracker::GetFighterTrainingAvergae(const CombatManager& combat, bool isPlayer) {
  // A fighter without data counts as 0 and pulls the mean down: one fully trained beside one
  // without gives 50.
  std::vector<double> shares;
  for (AbstractFighter* fighter : combat.GetFighters(isPlayer))
    shares.push_back(fighter->Data ? 100.0 * fighter->Data->training / FighterSettings::Get().maxTraining : 0);
  return Mean(shares);
}
// Of the player's, all count, whoever fights.
int EventTracker::GetFighterPowerAverage(const CombatManager& combat, bool isPlayer) {
  std::vector<double> powers;
  // Without a loaded game even the player's side is taken from the fighters in the arena.
  if (isPlayer && CurrentGame::gameData)
    for (auto& fighter : CurrentGame::gameData->fighters) powers.push_back(fighter->power);
  else
    for (AbstractFighter* fighter : combat.GetFighters(isPlayer)) powers.push_back(fighter->MyStats->GetPower(false));
  return Mean(powers);
}

void EventTracker::AddSides(Analytics::Values& values, const CombatManager& combat) {
  // Both ends of a fight send these keys: at the start they show the health that the sides come in
  // with.
  values["healthRemainingEnemy"] = Told(GetFighterHealthAverage(combat, false));
  values["healthRemainingPlayer"] = Told(GetFighterHealthAverage(combat, true));
  values["powerEnemy"] = Told(GetFighterPowerAverage(combat, false));
  values["powerPlayer"] = Told(GetFighterPowerAverage(combat, true));
}

void EventTracker::CombatStarted(CombatManager& combat) {
  const MatchSnapshot* snapshot = combat.Arena.MatchSnapshot.get();
  // The name is tested for being empty first, because every string starts with an empty one and no
  // fight would be reported.
  if (!snapshot || combat.IsReplayAvailable() ||
      (!firstCombatBaseMatch.empty() && snapshot->baseMatchName.starts_with(firstCombatBaseMatch)))
    return;
  // Set before the check for later rounds, so the duration in CombatEnd runs from the latest round
  // that began.
  startedAt_ = World::Get().screen.time;
  if (combat.Arena.RoundIndex > 0 || combat.IsRoundRetry) return;  // the mission goes on
  Analytics::Values values;
  AddMission(values, *snapshot);
  AddSourceByName(values, *snapshot);
  AddSides(values, combat);
  // A name here, but a number in CombatEnd; comparing the two events takes a mapping.
  values["difficultyCombat"] = EnumName(snapshot->difficulty);
  values["combatID"] = snapshot->GetUniqueIdForAnalytics(CurrentGame::UserId());
  values["isTutorial"] = Told(HasYetToLearnMissions());
  // Consuming clears the mark, which is why this comes after the early returns: a replay or a
  // later round must not spend it unreported.
  values["firstAction"] = Told(AnalyticsData.ConsumeFirstActionAfterTutorial());
  values["recentPurchase"] = Told(AnalyticsData.ConsumeRecentPurchase());
  Tell("missionStarted", std::move(values));
}

// Gold that it brought, less what it cost to enter and what healing will cost.
float EventTracker::GetEconomyBalance(const CombatManager& combat, const MatchResult& result) {
  // With 300 gold gained, 50 to enter and healing at 40 and 10 the result is 200. It falls below
  // zero when the costs outweigh the gain.
  float balance = 0;
  const ResourceReward* gold = ResourceReward::KindOf(ResourceTypes::GOLD);
  // Looks through the fixed rewards alone and knows gold by its resource path.
  for (auto& [kind, lines] : result.fixedRewardsRegistry.saveableRewards)
    for (auto& [path, line] : lines)
      if (gold && path == gold->GetResourcesPath()) balance += float(line->quantity);
  if (!result.matchSnapshot->costs.empty()) balance -= float(result.matchSnapshot->costs[0].quantity);
  // Each of the player's fighters is charged at the health left after the fight; those without
  // data cost nothing.
  for (AbstractFighter* fighter : combat.GetFighters(true))
    if (const FighterData* data = fighter->Data.get())
      balance -= float(HealingTable::Of(*data).GetTaskCost(HealingTaskPropertyLevels::HealthOf(*data), 1).quantity);
  return balance;
}

void EventTracker::CombatEnd(const MatchResult& result) {
  CombatManager* combat = CombatManager::Instance;
  // The figures come from the fighters and statistics of the running combat, so nothing can be
  // told once it is gone.
  if (!combat || !result.matchSnapshot) return;
  ++AnalyticsData.numCombats;
  bool isWon = result.IsWinner(CurrentGame::UserId());
  const MatchSnapshot& snapshot = *result.matchSnapshot;
  Analytics::Values values;
  AddMission(values, snapshot);
  AddSides(values, *combat);
  values["difficultyCombat"] = Told(snapshot.difficulty);
  values["combatID"] = snapshot.GetUniqueIdForAnalytics(CurrentGame::UserId());
  // Cut down to a whole number, not rounded.
  values["duration"] = Told(int(World::Get().screen.time - startedAt_));
  values["hasUsedSkills"] = Told(combat->Stats.skillUsesCounter > 0);
  values["usedAuto"] = Told(combat->Stats.autoModeUsed);
  values["useSpeedIncrease"] = Told(combat->Stats.speedModeUsed);
  values["isTutorial"] = Told(false);
  values["trainingPlayer"] = Told(GetFighterTrainingAvergae(*combat, true));
  values["matchEconomyBalance"] = Told(GetEconomyBalance(*combat, result));
  // Present only in a defeat; the other values are the same for both outcomes.
  if (!isWon) values["terminationReason"] = result.surrender ? "Surrender" : "Lose";
  Tell(isWon ? "missionCompleted" : "missionFailed", std::move(values));
}

void EventTracker::GladiatorSell(const FighterData& fighter, const QevResourcesCollection::List& price) {
  // The purchase mark lives in the instance, so there is no report without one.
  if (!Instance) return;
  Analytics::Values values{{"gladiatorID", fighter.id},
                           {"gladiatorLevel", Told(fighter.GetMetaLevel(false))},
                           {"gladiatorNumber", Told(CountGladiators())},
                           {"gladiatorType", KindOf(fighter)},
                           {"gladiatorRarity", Told(fighter.rarity)},
                           {"processTime", "0"},
                           {"currentHardCoin", Told(CountHardCoins())},
                           {"recentPurchase", Told(Instance->AnalyticsData.ConsumeRecentPurchase())}};
  // Hard coins and gold have a key each. Any other resource is logged and left out, but the event
  // is still sent.
  for (auto& part : price) {
    if (part.type == ResourceTypes::HARD_COIN)
      values["resourceRewardHardCoin"] = Told(part.quantity);
    else if (part.type == ResourceTypes::GOLD)
      values["resourceRewardGold"] = Told(part.quantity);
    else
      Log::Error("[ERROR] Analytics code doesn't support this resource type: {0}", EnumName(part.type));
  }
  Tell("gladiatorSold", std::move(values));
}

void EventTracker::GladiatorStatueOpen(const FighterData& fighter, const std::string& statue) {
  if (!Instance) return;
  // Done for every new gladiator, heroes included, before anything is sent.
  Instance->AnalyticsData.RegisterFighterLevelUpDate(fighter.id);
  // The order of the two tests matters: without a statue the second is skipped and the purchase
  // mark is kept for a later event.
  bool isRecent = !statue.empty() && Instance->AnalyticsData.ConsumeRecentPurchase();
  Analytics::Values values{{"gladiatorID", fighter.id},
                           {"gladiatorLevel", Told(fighter.GetMetaLevel(false))},
                           {"gladiatorNumber", Told(CountGladiators(fighter.type))},
                           {"gladiatorType", KindOf(fighter)},
                           {"objectType", Told(fighter.type)},
                           {"processTime", "0"},
                           {"gladiatorRarity", Told(fighter.rarity)},
                           {"itemID", statue.empty() ? fighter.name : statue},
                           {"recentPurchase", Told(isRecent)}};
  // The first in the container's own order; without skills the key is missing.
  if (!fighter.activeSkills.empty()) values["player1ActiveSkill1Name"] = fighter.activeSkills.begin()->first;
  Tell("gladiatorHired", std::move(values));
}

void EventTracker::KeysPurchased(bool watchVideo, bool hardCoin, int rarityCards, bool videosAvailable) {
  CombatManager* combat = CombatManager::Instance;
  const MatchSnapshot* snapshot = combat ? combat->Arena.MatchSnapshot.get() : nullptr;
  // Keys belong to the chests of a match, and a call with neither a video nor hard coins has
  // nothing to tell.
  if (!Instance || !snapshot || !(watchVideo || hardCoin)) return;
  // Uses up the mark although this event doesn't carry it: the purchase is taken as spent on the
  // keys.
  if (hardCoin) Instance->AnalyticsData.ConsumeRecentPurchase();
  Analytics::Values values{{"difficultyCombat", Told(snapshot->difficulty)},
                           {"rarityCards", Told(rarityCards)},
                           {"videoAvailable", Told(videosAvailable)},
                           {"videoWatched", Told(watchVideo)},
                           {"keysPurchased", Told(hardCoin)}};
  AddMission(values, *snapshot);
  Tell("multichestMoreKeys", std::move(values));
}

void EventTracker::MultiChestClosed(int usedKeys, bool videoWatched, bool videoAvailable) {
  CombatManager* combat = CombatManager::Instance;
  const MatchSnapshot* snapshot = combat ? combat->Arena.MatchSnapshot.get() : nullptr;
  if (!Instance || !snapshot) return;
  // Goes by the count alone: 3 keys mean none purchased, 4 mean that some were. A watched video
  // also counts as available, even if no further one is.
  Analytics::Values values{{"difficultyCombat", Told(snapshot->difficulty)},
                           {"keysPurchased", Told(usedKeys > FREE_KEYS)},
                           {"totalKeys", Told(usedKeys)},
                           {"videoAvailable", Told(videoWatched || videoAvailable)},
                           {"videoWatched", Told(videoWatched)},
                           {"missionMode", Told(snapshot->mode)}};
  AddMission(values, *snapshot);
  AddSourceByName(values, *snapshot);
  Tell("multichestOpened", std::move(values));
}

void EventTracker::ShopEntered(const std::string& context) {
  Tell("shopEntered",
       {{"shopID", "HardCoins"}, {"shopName", "HardCoins"}, {"shopType", context.empty() ? "UNKNOWN" : context}});
}
void EventTracker::ProductViewed(const std::string& productId, const std::string& name) {
  // Shares its event name with ShopEntered; the keys tell the two apart.
  Tell("shopEntered", {{"viewedProductID", productId}, {"viewedProductName", name}});
}
void EventTracker::InAppReceived(const std::string& id) { Tell("offerInfoId", {{"offerInfoId", id}}); }
void EventTracker::CityLevelUpRewardClaim() { Tell("levelUp", {{"levelUpName", "City"}}); }
void EventTracker::VIPChestOpened() { Tell("vipChestOpened"); }
void EventTracker::SimpleEvent(const std::string& eventId) { Tell(eventId); }
void EventTracker::LastApplicationEnd(const std::string& reason) { Tell("applicationEnd", {{"endReason", reason}}); }

void EventTracker::TutorialStepEvent(const std::string& tutorialId) {
  // Sends nothing, only notes the time; a step that is repeated overwrites its earlier one.
  if (Instance) Instance->AnalyticsData.tutorialStepDate[tutorialId] = DeviceClock::UtcNow();
}

int EventTracker::StoryMissionsInNormalDifficulty() {
  GameData* game = CurrentGame::gameData.get();
  if (!game) return 0;
  // Begins at 1 if a mission lies open, be it the first of all or the one noted in the game, and
  // at 0 otherwise.
  int reached = HasYetToLearnMissions() || !game->lastAvailableStoryMission.empty();
  // Each result with 0 stars or more adds one: four of these and an open mission give 5. Negative
  // stars are passed over.
  if (auto* campaign = game->progress.GetCampaignProgress("Default"))
    for (auto& [id, path] : campaign->pathProgress)
      for (auto& [mission, result] : path.missionsData) reached += result.stars >= 0;
  return reached;
}

int EventTracker::GetAvailableFighters() {
  if (!CurrentGame::gameData) return 0;
  auto& all = CurrentGame::gameData->fighters;
  // The share must be above the limit, so exactly 0.75 doesn't count, and neither does a gladiator
  // who is busy with a task.
  return int(std::count_if(all.begin(), all.end(), [](auto& fighter) {
    return fighter->normalizedHealth > FIT_TO_FIGHT &&
           FighterLevels::GetFighterCurrentTask(*fighter) == TaskTypes::NONE;
  }));
}

std::string EventTracker::GetConnectionStatus() {
  const InternetConnectionChecker* probe = InternetConnectionChecker::Instance;
  // Any working connection is told as WIFI, whatever its kind; without the checker the answer is
  // the same as without a connection.
  return probe && probe->InternetAvailable() ? "WIFI" : "NO_CONNECTION";
}
