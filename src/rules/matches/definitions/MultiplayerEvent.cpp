/*
 * Runs a multiplayer event: whether it is open, which season it is in, what it costs and gives,
 * and how a finished fight is scored and recorded. The release, preview and end checks take the
 * server time from the caller and treat an unset start or end as no limit. Events are loaded from
 * local assets, and a board entry becomes a separate copy of the asset of its type, overwritten
 * with the entry's values. When a fight ends, the score is set first, then OnMatchEnded is raised,
 * then the player's records change.
 */
#include "rules/matches/definitions/MultiplayerEvent.h"

#include "core/texts/VeltrinLocalization.h"
#include "data/matches/MatchResult.h"
#include "data/player/CityRecords.h"
#include "data/player/CurrentGame.h"
#include "data/player/MultiplayerRecords.h"
#include "data/player/RosterRecords.h"
#include "data/player/UserInfo.h"
#include "engine/base/log.h"
#include "engine/base/numbers.h"

DESCRIBE(MultiplayerEvent::SeasonConfig) {
  type.Name("MultiplayerEvent.SeasonConfig");
  FIELDS(levelName, trapPreset);
}
DESCRIBE(MultiplayerEvent::ScoreInfo) {
  type.Name("MultiplayerEvent.ScoreInfo");
  FIELDS(scoreDescription, scoreDiscardCurve, minScore, isPower);
}
DESCRIBE(MultiplayerEvent::LeaderboardEventsConfig) {
  type.Name("MultiplayerEvent.LeaderboardEventsConfig");
  FIELDS(leaderboardName);
}
DESCRIBE(MultiplayerEvent::MatchnakingLeaderboardEventsConfig) {
  type.Name("MultiplayerEvent.MatchnakingLeaderboardEventsConfig");
  FIELDS(leaderboardName, mainScore);
}
DESCRIBE(MultiplayerEvent::UpdateScoreInfo) {
  type.Name("MultiplayerEvent.UpdateScoreInfo");
  FIELDS(eventName, triggers, isLocal);
}
DESCRIBE(MultiplayerEvent) {
  type.Base<BaseMatch>();
  FIELDS(posterName, orderIndex, eventNameKey, eventDescriptionKey, seasonLength, previewDate, startDate, endDate,
         password, gpsCoordinates, gpsRadius, healthLostMultiplier, fameMultiplier, expMultiplier, shieldMultiplier,
         combatsLimit, posterOnlineUrl, scoreImage, score1, score2, updateScoreInfo, matchmakingLeaderboard,
         rankingLeaderboard, rankingLocalLeaderboard, seasonsConfigs, isAvailable, ignoreOnlinePlayersForMatchmaking,
         fixedRewardsTable, secondsToAttackSamePlayer, briefShieldWhenEnemyPreviewed,
         useRandomPositionsForEnemyGladiators, canChangeEnemy, useShield, pairUsersOfSameClan,
         multiplayerEventBoardEntryId);
}

// Seasons are counted in whole lengths from this day, so moving it shifts the season of all
// events.
const DateTime MultiplayerEvent::firstOfJanuary(2012, 1, 1);
Event<const MultiplayerEvent&, MatchResult&> MultiplayerEvent::OnMatchEnded;

std::string MultiplayerEvent::SeasonConfig::ToString() const {
  return Log::Fill("[SeasonConfig] Level:{0} TrapPreset:{1}", {levelName, trapPreset.Path()});
}

int MultiplayerEvent::ScoreInfo::GetScoreUpperLimit(int power) const {
  return power + std::max(minScore, RoundToEven(scoreDiscardCurve.At(float(power)) * float(power)));
}
// Mirrors the upper limit around the power: 2 * 1000 - 1200 gives 800. Weak players are held at 0,
// as with power 30 and a margin of 50.
int MultiplayerEvent::ScoreInfo::GetScoreLowerLimit(int power) const {
  return std::max(0, 2 * power - GetScoreUpperLimit(power));
}
bool MultiplayerEvent::ScoreInfo::PlayerHasValidScore(int power, int enemyPower) const {
  return GetScoreLowerLimit(power) <= enemyPower && enemyPower <= GetScoreUpperLimit(power);
}

// An empty eventName switches sending off, whatever triggers are listed.
bool MultiplayerEvent::UpdateScoreInfo::HasToSendScores(LeaderboardUptdateTrigger trigger) const {
  return !eventName.empty() && std::find(triggers.begin(), triggers.end(), trigger) != triggers.end();
}

// ---- Seasons and dates

int MultiplayerEvent::GetCurrentSeasonConfigIndex(const UserInfo& user, DateTime serverDate) const {
  int days = int((serverDate - firstOfJanuary).TotalDays()), seasons = GetMaxSeasons(user);
  int season = seasonLength > 0 ? days / seasonLength : 0;
  // Seasons repeat: day 95 with a length of 30 is season 3, which among 2 seasons becomes 1. With
  // no seasons to wrap by, the running number is returned as it is.
  return seasons ? season % seasons : season;
}

const MultiplayerEvent::SeasonConfig* MultiplayerEvent::GetCurrentSeasonConfig(const UserInfo& user,
                                                                               DateTime serverDate) const {
  // A date before the first day can give a negative index, which turns into a huge size_t and so
  // fails the bounds check below.
  size_t index = size_t(GetCurrentSeasonConfigIndex(user, serverDate));
  return index < seasonsConfigs.size() ? &seasonsConfigs[index] : nullptr;
}

DateTime MultiplayerEvent::GetNextEndOfSeason() const {
  if (seasonLength <= 0) return {};
  double days = std::floor((CurrentGame::ServerTime() - firstOfJanuary).TotalDays());
  // On day 95 with a length of 30 this is day 120. On day 90 it is also day 120, since a boundary
  // day already belongs to the new season.
  return firstOfJanuary.AddDays(seasonLength * (std::floor(days / seasonLength) + 1));
}

// Text that cannot be read as a date gives the same unset date as empty text, so the checks below
// cannot tell the two apart.
DateTime MultiplayerEvent::ReadDate(const std::string& text) {
  return text.empty() ? DateTime() : DateTime::FromIso(text).value_or(DateTime());
}

// Without a start date the event is open even when the server time is unknown. With one, an
// unknown time counts as not yet released.
bool MultiplayerEvent::IsReleased(DateTime serverTime) const {
  DateTime start = GetStartDate();
  return !start.IsSet() || (serverTime.IsSet() && serverTime >= start);
}

bool MultiplayerEvent::IsInPreview(DateTime serverTime) const {
  DateTime preview = GetPreviewDate();
  return preview.IsSet() && serverTime.IsSet() && !IsReleased(serverTime) && serverTime >= preview;
}

// Gives days since the end, negative while the event runs. Compare the result with 0 and do not
// use it as a bool, since a negative number is true. When either date is unset, the lowest double
// keeps that comparison false.
double MultiplayerEvent::HasEnded(DateTime serverTime) const {
  DateTime end = GetEndDate();
  return end.IsSet() && serverTime.IsSet() ? (serverTime - end).TotalDays() : std::numeric_limits<double>::lowest();
}

// An empty string means yes, otherwise the error is returned. The order sets which error wins: an
// event that has ended says so even if the combat limit is used up too. A limit of 0 means none,
// and without a loaded game the limit is not checked.
std::string MultiplayerEvent::CanBePlayed(DateTime serverTime) const {
  if (HasEnded(serverTime) > 0) return HAS_ENDED_ERROR;
  auto record = CurrentGame::gameData ? CurrentGame::Multiplayer().SearchMultiplayerEvent(GetName()) : nullptr;
  if (record && combatsLimit != 0 && record->GetTotalCombats() >= combatsLimit) return COMBAT_LIMIT_ERROR;
  return IsReleased(serverTime) ? "" : NOT_RELEASE_ERROR;
}

// ---- Costs, rewards and scores

std::vector<QevResourcesCollection> MultiplayerEvent::GetCosts(MatchDifficulties) const {
  if (costsArray.empty()) return {};
  auto levels = CurrentGame::gameData ? CurrentGame::City().GetBuildingLevels("Headquarters") : std::vector<int>();
  // Levels start at 1 and the costs at 0, so level 3 reads entry 2. Without a game or a
  // headquarters the first entry applies, and only the first headquarters counts.
  size_t index = levels.empty() ? 0 : size_t(std::max(0, levels.front() - 1));
  if (index >= costsArray.size()) {
    Log::Error("[ERROR] Costs Index for multiplayer event out of range: {0} nax:{1}", index, costsArray.size());
    index = costsArray.size() - 1;
  }
  return costsArray[index].costs;
}

float MultiplayerEvent::GetPowerDifferenceFactor(const PlayerCombatDataForFameAndXp& current,
                                                 const PlayerCombatDataForFameAndXp& opponent) const {
  return GetPowerDifferenceFactor(current.combatPower, opponent.playerPower);
}

int MultiplayerEvent::GetMeanMetaLevel(const MatchSnapshot& match) {
  // Also protects the division at the end. The mean is cut to a whole number, so levels 4 and 5
  // give 4.
  if (!match.enemyInfo || match.enemyInfo->fighters.empty()) return 0;
  int levels = 0;
  for (auto& [id, fighter] : match.enemyInfo->fighters) levels += fighter->GetMetaLevel(false);
  return levels / int(match.enemyInfo->fighters.size());
}

std::vector<RewardCollection> MultiplayerEvent::GetFixedRewardsOfLevel(int level) const {
  if (fixedRewardsTable.empty()) return {};
  // A negative level takes the first row, and one past the table takes the last, with a warning.
  if (level < int(fixedRewardsTable.size())) return fixedRewardsTable[size_t(std::max(0, level))].array;
  Log::Warning(
      "[WARNING] The loot metalevel {0} to get fixed rewards is major than the table length {1}, returning the last "
      "available one",
      level, fixedRewardsTable.size());
  return fixedRewardsTable.back().array;
}

std::string MultiplayerEvent::GetLootMetaLevelQuality(const MatchSnapshot& match) const {
  int loot = GetLootMetalevel(match);
  int own = CurrentGame::gameData ? CurrentGame::Roster().GetFightersAverageMetalevel() : 0;
  Log::Info("**** GetLootMetaLevelQuality ***");
  Log::Info("Combat Loot Meta Level: {0}", loot);
  Log::Info("User Division: {0}", CurrentGame::User() ? CurrentGame::User()->GetDivision() : 0);
  // Positive when the user's fighters are ahead of the loot. Own 20 against loot 26 gives -6,
  // which reads as HIGH; from -4 to 4 is NORMAL, 5 to 9 LOWER, and 10 or more LOWEST.
  int lead = own - loot;
  return VeltrinLocalization::Get(lead < -9   ? "METALEVEL_DIFFERENCE_HIGHEST"
                                  : lead < -4 ? "METALEVEL_DIFFERENCE_HIGH"
                                  : lead < 5  ? "METALEVEL_DIFFERENCE_NORMAL"
                                  : lead > 9  ? "METALEVEL_DIFFERENCE_LOWEST"
                                              : "METALEVEL_DIFFERENCE_LOWER");
}

// Both sides are scored by the health the winners have left. If they keep 0.75 on average, a
// winning user gets 1.75 times SCORE_QUANTITY and a losing one 0.25 times, so a close defeat pays
// more than a clear one. MIN_SCORE is the floor.
int MultiplayerEvent::CalculateMatchScore(const MatchResult& result) const {
  const auto& winners = result.GetRoundResult(0).winnerFightersResults;
  float health = 0;
  for (auto& [id, fighter] : winners) {
    float start = fighter.startingNormalizedHealth > 0 ? fighter.startingNormalizedHealth : 0.01f;
    health += std::clamp(fighter.unboostedHealthNormalized / start, 0.0f, 1.0f) / float(winners.size());
  }
  bool won = result.IsWinner(CurrentGame::UserId());
  return std::max(MIN_SCORE,
                  RoundToEven(won ? SCORE_QUANTITY + health * SCORE_QUANTITY : (1 - health) * SCORE_QUANTITY));
}

void MultiplayerEvent::DoSavegameOperationsWhenMatchEnds(MatchResult& result) const {
  const MatchSnapshot& match = *result.matchSnapshot;
  if (!CurrentGame::gameData || !match.enemyInfo) return;
  MultiplayerRecords& game = CurrentGame::Multiplayer();
  bool won = result.IsWinner(CurrentGame::UserId());
  // Has to come before the event is raised, because the listeners receive this same result and may
  // read m_score.
  result.m_score = CalculateMatchScore(result);
  OnMatchEnded.Raise(*this, result);
  if (match.IsRevenge())
    if (auto avenged = game.GetMatchSummary(match.matchResultSummaryIdWhenRevenge))
      avenged->SetAsAvenged(CurrentGame::UserId(), won);
  // A revenge is logged like other fights, but below it does not enter its enemy in the list of
  // last fights.
  game.LogMultiplayerMatch(won);
  if (!match.IsRevenge()) game.AddPlayerToLastFightList(GetName(), match.enemyInfo->id, CurrentGame::ServerTime());
}

// ---- Where events come from

std::vector<MultiplayerEvent*> MultiplayerEvent::LoadAllEvents() {
  return Assets::LoadAll<MultiplayerEvent>(MULTIPLAYER_EVENTS_FOLDER);
}

MultiplayerEvent* MultiplayerEvent::LoadEvent(const std::string& eventId) {
  std::string path = MULTIPLAYER_EVENTS_FOLDER + eventId;
  // Existence is checked before loading, so an unknown or empty id ends in a logged error and a
  // null pointer.
  auto* event = !eventId.empty() && Assets::Exists(path) ? Assets::Load<MultiplayerEvent>(path) : nullptr;
  if (!event) Log::Error("[ERROR] There is no event {0}", path);
  return event;
}

bool MultiplayerEvent::IsOfBoard(const std::string& eventId) {
  return eventId.find(NAME_SUFFIX_FOR_SERVER_EVENTS) != std::string::npos;
}

// Splits a name built by the entry overload of LoadEvent back into event type and entry id.
// Nothing else about the entry is known here, so its dates, multipliers and leaderboard names are
// the defaults of MultiplayerEventBoardEntry, and they replace those of the local asset.
std::shared_ptr<MultiplayerEvent> MultiplayerEvent::LoadEndedEvent(const std::string& eventId) {
  const std::string mark = std::string("_") + NAME_SUFFIX_FOR_SERVER_EVENTS + "_";
  size_t end = eventId.find(mark);
  if (end == std::string::npos) return nullptr;
  MultiplayerEventBoardEntry entry;
  entry.eventType = eventId.substr(0, end);
  entry.id = eventId.substr(end + mark.size());
  return LoadEvent(entry);
}

std::shared_ptr<MultiplayerEvent> MultiplayerEvent::LoadEvent(const MultiplayerEventBoardEntry& entry) {
  const MultiplayerEvent* example = LoadEvent(entry.eventType);
  if (!example) {
    Log::Error("[ERROR] The error {0} can't be loaded from local", entry.eventType);
    return nullptr;
  }
  // A new object of the example's own type is filled from it, so the loaded asset keeps its values
  // and several entries can share one type.
  auto made = example->GetType().create();
  CopyFields(example->GetType(), made->Start(), example->Start());
  std::shared_ptr<MultiplayerEvent> event(dynamic_cast<MultiplayerEvent*>(made.release()));
  // LoadEndedEvent takes this form apart again, so change both together. The name is set after the
  // copy, which would otherwise overwrite it.
  event->name = example->GetName() + "_" + NAME_SUFFIX_FOR_SERVER_EVENTS + "_" + entry.id;
  event->path = event->GetResourcesFolder();
  // Must be set before the update, which refuses an entry whose id differs from the one stored
  // here.
  event->multiplayerEventBoardEntryId = entry.id;
  event->UpdateWithMultiplayerEventBoardEntry(entry);
  return event;
}

void MultiplayerEvent::UpdateWithMultiplayerEventBoardEntry(const MultiplayerEventBoardEntry& entry) {
  // An entry of another event is rejected before any field is touched.
  if (entry.id != multiplayerEventBoardEntryId)
    return Log::Error(
        "[ERROR] Can't update MultiplayerEvent because the current multiplayerEventBoardEntryId: {0} is different to: "
        "{1}",
        multiplayerEventBoardEntryId, entry.id);
  previewDate = entry.previewDate;
  startDate = entry.startDate;
  endDate = entry.endDate;
  password = entry.password;
  gpsCoordinates = entry.gpsCoordinates;
  gpsRadius = entry.gpsRadius;
  eventNameKey = entry.titleKey;
  eventDescriptionKey = entry.descriptionKey;
  combatsLimit = entry.combatsLimit;
  // Optional: with no id, or a table that does not exist, customStartTable keeps the value it had.
  if (!entry.startTableId.empty()) {
    std::string table = START_TABLES_FOLDER + entry.startTableId;
    if (Assets::Exists(table))
      customStartTable = {{AssetRef<DataAsset>(table), 1}};
    else
      Log::Error("[ERROR] Custom start table for multiplayer event not found in: {0}", table);
  }
  matchmakingLeaderboard.leaderboardName = entry.eventNameForMatchmaking;
  rankingLeaderboard.leaderboardName = entry.eventNameForScores;
  rankingLocalLeaderboard.leaderboardName = entry.eventNameForLocalScores;
  healthLostMultiplier = entry.healthLostMultiplier;
  fameMultiplier = entry.fameMultiplier;
  expMultiplier = entry.expMultiplier;
  // An entry on the board makes the event available even if the local asset says otherwise.
  isAvailable = true;
  posterOnlineUrl = entry.posterUrl;
  shieldMultiplier = entry.shieldMultiplier;
  ignoreOnlinePlayersForMatchmaking = entry.ignoreOnlinePlayersForMatchmaking;
  secondsToAttackSamePlayer = entry.secondsToAttackSamePlayer;
}

namespace {
// Clockwise from above, counted from the side on which the defence stands when it is attacked.
float YRotation(quat rotation) {
  vec3 forward = rotation * vec3(0, 0, 1);
  float yaw = glm::degrees(std::atan2(forward.x, forward.z)) - 90;
  // Facing +x gives 360, facing +z gives 90 and facing -z gives 270. The result lies above 0 and
  // up to 360, so straight ahead is 360 and not 0.
  return 360 - (yaw < 0 ? yaw + 360 : yaw);
}
}  // namespace

// Turns the first round of a snapshot into a stored defence: who stands where, and facing which
// way. It returns null only if the match cannot be found; without a first round the defence has
// its event id but no fighters.
std::shared_ptr<MultiplayerEventData> MultiplayerEvent::NewFromMatchSnapshot(MatchSnapshot& snapshot) {
  const BaseMatch* match = BaseMatch::Of(snapshot);
  if (!match) {
    Log::Error("BaseMatch can't be loaded for MatchSnapshot: {0}", snapshot.id);
    return nullptr;
  }
  auto defence = std::make_shared<MultiplayerEventData>();
  defence->eventId = match->GetName();
  // Ids, positions and rotations are read by one index, so the three lists must be equally long
  // and in the same order.
  if (const RoundSnapshot* round = snapshot.GetRoundSnapshot(0, true))
    for (size_t i = 0; i < round->fightersIds.size(); ++i)
      defence->fightersConfig.push_back({round->fightersIds[i], round->positions[i], YRotation(round->rotations[i])});
  return defence;
}
