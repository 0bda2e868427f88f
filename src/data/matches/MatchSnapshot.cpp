/*
 * Describes the snapshot of a match and edits where fighters stand in it. Each side keeps its
 * fighters once, in a map, while its rounds name them by id and hold their places. Rounds have to
 * be added with AddNewRoundSnapshot before AddFighter can place anyone in them. These two create a
 * side that is not there yet; the other methods take it as empty or stop.
 */
#include "data/matches/MatchSnapshot.h"

#include "engine/base/log.h"

DESCRIBE(MatchSnapshot) {
  FIELDS(id, missionNameKey, baseMatchName, originalBaseMatchReference, type, mode, difficulty, scene, totalPower,
         lootMetaLevel, fixedRewardsLootMetalevel, playerInfo, enemyInfo, fixedSeed, randomSeed, fixedRewardsRegistry,
         liveEventFixedRewardsRegistry, randomRewardsRegistry, costs, date, matchResultSummaryIdWhenRevenge,
         gameVersion, compatibilityVersion, liveEventId, stageIndex, maxRounds, trapsIndex, trapsConfis, m_eloModifier,
         rules);
  type.NoneWhenEmpty({"id", "missionNameKey", "baseMatchName", "originalBaseMatchReference", "scene", "costs",
                      "matchResultSummaryIdWhenRevenge", "gameVersion", "liveEventId"});
}

void MatchSnapshot::AddFighter(const FighterData& fighter, vec3 position, quat rotation, float scale, int round,
                               bool isPlayer) {
  auto& side = isPlayer ? playerInfo : enemyInfo;
  if (!side) side = std::make_shared<MatchPlayerInfo>();
  // A fighter who stands in several rounds is copied at the first call only; later calls just add
  // his place.
  if (!side->fighters.contains(fighter.id)) side->fighters[fighter.id] = fighter.CreateCopy();
  // The round must exist already: with 2 rounds, 0 and 1 are accepted.
  if (round < 0 || round >= int(side->rounds.size()))
    return Log::Error("[ERROR] Invalid round index {0}, max: {1}", round, int(side->rounds.size()) - 1);
  side->rounds[round].Place(fighter.id, position, rotation, scale);
}

// Moves a fighter within a round and keeps his scale. One unknown to the side is logged by
// GetFighter, and one who is not listed in this round is left out silently.
void MatchSnapshot::UpdateFighterPosition(const std::string& fighterId, vec3 position, quat rotation, int round,
                                          bool isPlayer) {
  auto& side = Side(isPlayer);
  if (!side || !side->GetFighter(fighterId)) return;
  RoundSnapshot* listed = GetRoundSnapshot(round, isPlayer);
  int i = listed ? listed->IndexOf(fighterId) : -1;
  // Place would add a fighter who is not listed, so the index is checked before it is called.
  if (i >= 0) listed->Place(fighterId, position, rotation, listed->scales[i]);
}

void MatchSnapshot::AddNewRoundSnapshot(const RoundSnapshot& round, bool isPlayer) {
  auto& side = isPlayer ? playerInfo : enemyInfo;
  if (!side) side = std::make_shared<MatchPlayerInfo>();
  side->rounds.push_back(round);
}

// The pointer leads into the side's vector of rounds, so adding another round to that side may
// leave it dangling. Fetch it again after AddNewRoundSnapshot.
RoundSnapshot* MatchSnapshot::GetRoundSnapshot(int index, bool isPlayer) {
  auto& side = Side(isPlayer);
  if (side && index >= 0 && index < int(side->rounds.size())) return &side->rounds[index];
  Log::Error("[ERROR] No round {0} in the snapshot for the {1} side", index, isPlayer ? "player" : "enemy");
  return nullptr;
}

void MatchSnapshot::ClearFightersAndRounds(bool isPlayer) {
  auto& side = Side(isPlayer);
  if (!side) return;
  side->fighters.clear();
  // The rounds still list the ids of the fighters just removed, so their lists are emptied too.
  for (RoundSnapshot& round : side->rounds) round.ClearFighters();
}

// A side that is not set gives a shared empty map, as a reference to a temporary would not outlive
// the call.
const MatchPlayerInfo::Fighters& MatchSnapshot::GetFightersCollection(bool isPlayer) const {
  static const MatchPlayerInfo::Fighters none;
  return Side(isPlayer) ? Side(isPlayer)->fighters : none;
}

const std::vector<RoundSnapshot>& MatchSnapshot::GetRoundSnapshotsCollection(bool isPlayer) const {
  static const std::vector<RoundSnapshot> none;
  return Side(isPlayer) ? Side(isPlayer)->rounds : none;
}

// Joins the ticks of the match's date and the user: 500 ticks and user u7 give 500_u7.
std::string MatchSnapshot::GetUniqueIdForAnalytics(const std::string& userId) const {
  return std::to_string(date.ticks) + "_" + userId;
}

void MatchSnapshot::CopySaved(MatchSnapshot& to) const {
  // Picks the fields that both objects have. A RandomMatchSnapshot cloned to its own type keeps
  // its path and end date; cloned to a plain MatchSnapshot it hands over the common fields only.
  const Type& shared = to.GetType().Is(GetType()) ? GetType() : StaticType();
  CopyFields(shared, to.Start(), static_cast<const Described*>(this)->Start());
}
