/*
 * Turns the player's deeds into progress of the season's open missions, and words the missions for
 * display. A static method of each kind takes a deed, and Feed asks every open mission of that
 * kind what the deed is worth, then passes the quantity on to SeasonPassManager by mission id.
 * Deeds of a fight first have to pass CountsInThisFight, while won matches are judged from their
 * result. Missions without a kind of their own are fed directly by fixed ids.
 */
#include "rules/season/SeasonPassMissionKinds.h"

#include "core/texts/LocalizationManager.h"
#include "core/texts/VeltrinLocalization.h"
#include "data/matches/MatchResult.h"
#include "data/player/CurrentGame.h"
#include "data/player/RosterRecords.h"
#include "rules/city/statues/SculptorStatue.h"
#include "rules/fight/AbstractFighter.h"
#include "rules/matches/CombatManager.h"
#include "rules/matches/definitions/BaseMatch.h"
#include "rules/rewards/ResourceReward.h"
#include "rules/rewards/StatueSO.h"
#include "rules/season/SeasonPassManager.h"

// The names listed in these blocks are those by which a row of the missions table sets a kind's
// own fields, so renaming a member means changing the table too. The base has to be declared as
// well, since a row's kind is accepted only if its type is a SeasonPassMission.
DESCRIBE(OpenStatueMission) {
  type.Base<SeasonPassMission>();
  FIELDS(m_statue, m_allStatuesAreValid);
}
DESCRIBE(SculptorCreateStatueMission) {
  type.Base<SeasonPassMission>();
  FIELDS(m_orbColor);
}
DESCRIBE(CombatGladiatorActionMission) {
  type.Base<SeasonPassMission>();
  FIELDS(m_combatActionType);
}
DESCRIBE(UseConsumableMission) {
  type.Base<SeasonPassMission>();
  FIELDS(m_consumableType);
}
DESCRIBE(UseResourceMission) {
  type.Base<SeasonPassMission>();
  FIELDS(m_rewardSo);
}
DESCRIBE(KillGladiatorMission) {
  type.Base<SeasonPassMission>();
  FIELDS(m_fighterType);
}
DESCRIBE(WinBattleMission) {
  type.Base<SeasonPassMission>();
  FIELDS(m_combatType, m_classRestriction, m_quantityRestriction);
}

namespace {
using Texts = VeltrinLocalization;
// First stops after one mission has taken the deed; All lets each fitting mission have it.
enum class Feeds { First, All };

// Adds to the open missions of that kind as much as the deed is worth to each; 0: nothing.
template <class Mission, class Worth>
void Feed(Feeds feeds, Worth worth) {
  // The list is a copy of pointers, so adding progress inside the loop can't disturb the
  // iteration.
  for (const SeasonPassMission* open : SeasonPassManager::GetActiveMissions()) {
    auto* mission = dynamic_cast<const Mission*>(open);
    // A worth may be a yes or no as well as a number: true becomes 1, false 0. Missions of another
    // kind fail the cast and count as 0.
    int quantity = mission ? int(worth(*mission)) : 0;
    if (quantity <= 0) continue;
    SeasonPassManager::TryAddScoreToMission(mission->m_uniqueId, quantity);
    if (feeds == Feeds::First) return;
  }
}

template <class Kind>
std::string TextOf(const std::map<Kind, const char*>& keys, Kind kind, const char* unknown = "") {
  // The fallback is returned as it stands, not looked up as a text key.
  auto key = keys.find(kind);
  return key == keys.end() ? unknown : Texts::Get(key->second);
}

// What is fought again for practice counts for nothing, nor does a recording.
bool CountsInThisFight() {
  const CombatManager* combat = CombatManager::Instance;
  // Without a running fight or its snapshot nothing can be judged, so nothing counts. A fight that
  // has a snapshot but no Match does count, as there is no earlier win to ask about.
  if (!combat || combat->IsReplayAvailable() || !combat->Arena.MatchSnapshot) return false;
  return !combat->Match || !combat->Match->IsAlreadyPlayed(combat->Arena.MatchSnapshot->difficulty);
}
}  // namespace

void OpenStatueMission::RegisterOpenStatueMission(const StatueContents& opened) {
  Feed<OpenStatueMission>(Feeds::First, [&](const OpenStatueMission& mission) {
    // Compares addresses, not contents: the opened statue must be the very object the mission
    // refers to. A mission without a statue matches only through m_allStatuesAreValid.
    return mission.m_allStatuesAreValid || static_cast<const StatueContents*>(mission.m_statue.Get()) == &opened;
  });
}
std::string OpenStatueMission::GetLocalizedText() const {
  if (m_allStatuesAreValid || !m_statue) return Texts::Get("SP_OPEN_STATUE_ALL");
  return Texts::Get("SP_OPEN_STATUE_MATERIAL", {m_statue->GetLocalizedName()});
}

void SculptorCreateStatueMission::SculptureBuilt(const SculptorStatue& statue) {
  Feed<SculptorCreateStatueMission>(
      Feeds::First, [&](const SculptorCreateStatueMission& mission) { return mission.m_orbColor == statue.orbColor; });
}
std::string SculptorCreateStatueMission::GetLocalizedText() const {
  // A colour that isn't listed puts an empty string in the place of [COLORTYPE].
  static const std::map<OrbColor, const char*> gods = {{OrbColor::GREEN, "SCULPTOR_STATUE_VULCAN"},
                                                       {OrbColor::ORANGE, "SCULPTOR_STATUE_MARS"},
                                                       {OrbColor::BLUE, "SCULPTOR_STATUE_MAIA"},
                                                       {OrbColor::PINK, "SCULPTOR_STATUE_JUNO"}};
  return Texts::GetAndReplace("SEASON_PASS_TASK_SCULPTURE", "[COLORTYPE]", TextOf(gods, m_orbColor));
}

void CombatGladiatorActionMission::CombatAction(CombatFeedback::Quest action) {
  if (!CountsInThisFight()) return;
  // The lookup with at() throws for an action that isn't listed, so a new one reported to this
  // method needs its entry here.
  static const std::map<CombatFeedback::Quest, CombatActionType> kinds = {
      {CombatFeedback::Quest::Stun, CombatActionType::Stun},
      {CombatFeedback::Quest::Push, CombatActionType::Push},
      {CombatFeedback::Quest::EnemyDamageFromObstacle, CombatActionType::EnemyDamageFromObstacle}};
  Feed<CombatGladiatorActionMission>(Feeds::All, [&](const CombatGladiatorActionMission& mission) {
    return mission.m_combatActionType == kinds.at(action);
  });
}
std::string CombatGladiatorActionMission::GetLocalizedText() const {
  static const std::map<CombatActionType, const char*> deeds = {
      {CombatActionType::Stun, "SEASON_PASS_TASK_STUN"},
      {CombatActionType::Push, "SEASON_PASS_TASK_PUSH"},
      {CombatActionType::EnemyDamageFromObstacle, "SEASON_PASS_TASK_TRAPWALL"}};
  return TextOf(deeds, m_combatActionType, "CombatGladiatorActionMission Localization");
}

void UseConsumableMission::ConsumableUsed(ConsumableType type) {
  // Each call is one use and adds 1 to every open mission for that type. Unlike the deeds of a
  // fight, it is not tested for replays or practice.
  Feed<UseConsumableMission>(Feeds::All,
                             [&](const UseConsumableMission& mission) { return mission.m_consumableType == type; });
}
std::string UseConsumableMission::GetLocalizedText() const {
  static const std::map<ConsumableType, const char*> uses = {
      {ConsumableType::HEALING, "SEASON_PASS_TASK_CONSUMABLE_HEAL"},
      {ConsumableType::TRAINING, "SEASON_PASS_TASK_CONSUMABLE_TRAIN"},
      {ConsumableType::XP, "SEASON_PASS_TASK_CONSUMABLE_EXP"},
      {ConsumableType::BOOSTER, "SEASON_PASS_TASK_CONSUMABLE_BOOSTER"}};
  return TextOf(uses, m_consumableType);
}

void UseResourceMission::ResourceConsumed(const QevResourcesCollection::List& paid) {
  Feed<UseResourceMission>(Feeds::All, [&](const UseResourceMission& mission) {
    // The worth is the amount paid, not the number of payments: of 30 and 5 paid in two resources,
    // a mission for the second gets 5. If a type is listed twice, only its first positive entry
    // counts.
    for (auto [type, quantity] : paid)
      if (quantity > 0 && mission.m_rewardSo && mission.m_rewardSo->resourceType == type) return quantity;
    return 0;
  });
}

void KillGladiatorMission::GladiatorKilled(const AbstractFighter& dead) {
  // The player's own losses and banners don't count. Data is tested here because the comparison
  // below reads the type from it.
  if (dead.IsPlayer() || dead.m_isBanner || !dead.Data || !CountsInThisFight()) return;
  Feed<KillGladiatorMission>(Feeds::First, [&](const KillGladiatorMission& mission) {
    return mission.m_fighterType == FighterTypes::ALL || mission.m_fighterType == dead.Data->type;
  });
}
std::string KillGladiatorMission::GetLocalizedText() const {
  if (m_fighterType == FighterTypes::ALL) return Texts::Get("SEASON_PASS_TASK_KILLGLADIATOR_ALL");
  // The enum's name serves as the text key of the class, so each class needs a text under exactly
  // that name.
  return Texts::Get("SEASON_PASS_TASK_KILLGLADIATOR", {Texts::Get(EnumName(m_fighterType))});
}

namespace {
bool FitsMatch(WinBattleMission::CombatTypes wanted, const MatchResult& won) {
  using enum WinBattleMission::CombatTypes;
  // The result must carry its snapshot; it is read without a test.
  const MatchSnapshot& match = *won.matchSnapshot;
  bool isChallenge = match.type == MatchTypes::CHALLENGE;
  switch (wanted) {
    case All:
      // A campaign match counts only when won for the first time, so repeating it brings no
      // progress. Matches of other types count on each win.
      return match.type != MatchTypes::CAMPAIGN || won.isFirstWin;
    case MultiPlayer:
      return match.type == MatchTypes::MULTIPLAYER;
    case Challenge:
      return isChallenge;
    case ChallengeNormal:
      return isChallenge && match.difficulty == MatchDifficulties::NORMAL;
    case ChallengeHard:
      return isChallenge && match.difficulty == MatchDifficulties::HARD;
    case ChallengeEpic:
      return isChallenge && match.difficulty == MatchDifficulties::EPIC;
  }
  return false;
}
bool FitsTeam(const WinBattleMission& mission, const MatchResult::FighterResults& team) {
  // The restriction's enum values are the numbers themselves, One being 1, so they can be compared
  // with head counts.
  int most = int(mission.m_quantityRestriction), ofClass = 0;
  if (mission.m_classRestriction == FighterTypes::ALL) return int(team.size()) <= most;
  // Fighters of other classes may be present. With Two of a class, a team of two such and one
  // other fits, while three such don't. A fighter no longer in the roster has no known class and
  // isn't counted.
  for (auto& [id, result] : team)
    if (auto fighter = CurrentGame::Roster().GetFighter(id)) ofClass += fighter->type == mission.m_classRestriction;
  return ofClass == most;
}
}  // namespace

void WinBattleMission::RegisterBattleWinMission(const MatchResult& won) {
  // Progress goes by rounds, not by matches: a player who won two of three rounds adds 2 to a
  // mission that fits both times. The kind of match is the same for all rounds, but the team is
  // that of the round.
  for (const MatchResult::RoundResult& round : won.roundResults)
    if (round.IAmTheWinner(CurrentGame::UserId()))
      Feed<WinBattleMission>(Feeds::All, [&](const WinBattleMission& mission) {
        return FitsMatch(mission.m_combatType, won) && FitsTeam(mission, round.winnerFightersResults);
      });
}
std::string WinBattleMission::GetLocalizedText() const {
  static const std::map<CombatTypes, const char*> kinds = {
      {CombatTypes::MultiPlayer, "SPWB_COMBAT_TYPE_MULTI_PLAYER"},
      {CombatTypes::Challenge, "SPWB_COMBAT_TYPE_CHALLENGE"},
      {CombatTypes::ChallengeNormal, "SPWB_COMBAT_TYPE_CHALLENGE_NORMAL"},
      {CombatTypes::ChallengeHard, "SPWB_COMBAT_TYPE_CHALLENGE_HARD"},
      {CombatTypes::ChallengeEpic, "SPWB_COMBAT_TYPE_CHALLENGE_EPIC"}};
  // These two choose one of four texts and also which tags are filled, so text and tags stay in
  // step. A challenge for one class, for instance, uses SPWB_COMBAT_QUANTITY_CLASS and fills all
  // three.
  bool ofKind = m_combatType != CombatTypes::All, ofClass = m_classRestriction != FighterTypes::ALL;
  const char* key = ofKind ? "SPWB_COMBAT_QUANTITY" : "SPWB_QUANTITY";
  if (ofClass) key = ofKind ? "SPWB_COMBAT_QUANTITY_CLASS" : "SPWB_QUANTITY_CLASS";
  std::string text = Texts::Get(key);
  auto fill = [&](const char* tag, const std::string& value) {
    text = LocalizationManager::replaceTextTag(text, tag, value);
  };
  fill("[QUANTITY]", std::to_string(int(m_quantityRestriction)));
  // Each combat type except All must be listed above, as at() throws for one that isn't.
  if (ofKind) fill("[COMBAT_TYPE]", Texts::Get(kinds.at(m_combatType)));
  if (ofClass) fill("[GLADIATOR_TYPE]", Texts::Get(EnumName(m_classRestriction)));
  return text;
}

void PlainSeasonMissions::FullHealth(const MatchResult& won) {
  auto team = won.GetMergeRoundsFighterResults(CurrentGame::UserId());
  // The test for an empty team is needed, because all_of is true of nothing and would count as
  // unhurt. The results are merged over the rounds, and a single fighter below 1 spoils it.
  bool isHealthy = !team.empty() && std::all_of(team.begin(), team.end(),
                                                [](auto& entry) { return entry.second.normalizedHealth >= 1; });
  if (isHealthy && won.isFirstWin) SeasonPassManager::TryAddScoreToMission("SPM_UNHURT", 1);
}
void PlainSeasonMissions::WeaponForged(int levels) {
  // Every level gained counts, so a step of three levels adds 3.
  if (levels > 0) SeasonPassManager::TryAddScoreToMission("SPM_FORGE", levels);
}
// The ids written in these methods must match those in the missions table.
void PlainSeasonMissions::GladiatorTrained() { SeasonPassManager::TryAddScoreToMission("SPM_TRAINING", 1); }
void PlainSeasonMissions::CustomizationApplied() { SeasonPassManager::TryAddScoreToMission("SPM_CUSTOMIZE", 1); }
