/*
 * Builds the snapshots of matches between players: against another player's saved defence, against
 * an invented enemy, and for setting up one's own defence. Each goes through
 * GeneratePartialOnlineMatch, which takes a defence and the fighters it names and stands them in
 * the scene of the season. The two that are fought then pass through Finish for costs and rewards,
 * get their loot level and have the round written with the power that has come together. The last
 * method reckons hard coins from the summary of a match already fought.
 */
#include "rules/league/OnlineMatches.h"

#include "core/names/MarkovNameGenerator.h"
#include "data/player/CurrentGame.h"
#include "data/player/GameData.h"
#include "data/player/UserInfo.h"
#include "data/pvp_events/MatchResultSummary.h"
#include "engine/base/guid.h"
#include "engine/base/log.h"
#include "engine/base/numbers.h"
#include "engine/base/random.h"
#include "rules/gladiators/levels/FighterLevels.h"
#include "rules/league/LeagueEvent.h"
#include "rules/league/MultiplayerManager.h"
#include "rules/matches/factory/MatchsFactory.h"
#include "rules/matches/factory/MatchsFactorySettings.h"

namespace {
constexpr int TEAM = 3;

quat TurnedBy(float degrees) { return glm::angleAxis(glm::radians(degrees), vec3(0, 1, 0)); }

std::string InventName() {
  using Wuz::General::MarkovNameGenerator;
  // Empty cells are skipped, so the two columns may differ in length.
  auto column = [](const char* name) {
    CsvTable table = CsvTable::Load("names/Opponents");
    std::vector<std::string> names;
    for (size_t row = 0; row < table.Rows(); ++row)
      if (std::string sample = table.At(row, name); !sample.empty()) names.push_back(sample);
    return names;
  };
  // Static, so the table is read and the generators are built at the first call only; later names
  // come from the same two.
  static MarkovNameGenerator first(column("name"), 0, 7), last(column("surname"), 0, 7);
  return first.NextName() + " " + last.NextName();
}
}  // namespace

void OnlineMatches::GeneratePartialOnlineMatch(MatchSnapshot& made, MultiplayerEvent& event,
                                               const MultiplayerEventData* defence, MatchDifficulties difficulty,
                                               const Fighters& fighters, DateTime serverTime, const UserInfo& who,
                                               bool isPlayer) {
  // Zeros for now, as power and loot level are known only after the fighters stand. Matches to be
  // fought call this again with the real values.
  EnemyLineUp::AddRoundToPlayerAndEnemy(made, 0, 0);
  made.id = event.GetName() + "_" + who.GetUserId() + "_" + serverTime.Format("dd_MM_yyyy_HH_mm");
  made.missionNameKey = event.eventNameKey;
  made.difficulty = difficulty;
  made.originalBaseMatchReference = event.GetResourcesFolder();
  made.match = &event;
  made.baseMatchName = event.GetType().name;
  made.type = MatchTypes::MULTIPLAYER;
  made.date = serverTime.ToUtc();
  made.gameVersion = CurrentGame::gameVersion;
  made.compatibilityVersion = CurrentGame::compatibilityVersion;
  const MultiplayerEvent::SeasonConfig* season = event.GetCurrentSeasonConfig(who, serverTime);
  // Without a season the snapshot keeps just the fields above: no scene, no fighters, no traps.
  if (!season) return;
  made.scene = season->levelName;
  ScenarioTrapPreset* traps = season->trapPreset.Get();
  // Fighters need a grid of cells even where the season has no traps, so the preset without traps
  // lends its own. Only the season's traps are registered at the end.
  const ScenarioTrapPreset* cells = traps ? traps : MatchsFactorySettings::Get().trapPresetWithNoTraps.Get();
  if (defence && cells) {
    // A defence placed for another season was made for another layout, so none of its positions is
    // kept.
    bool outdated = defence->IsOutdated(event.GetCurrentSeasonConfigIndex(who, serverTime));
    // Asks for a cell for each fighter but may get fewer, hence the check of the size below.
    auto safe = cells->GetSafeCells(int(defence->fightersConfig.size()), {});
    for (size_t i = 0; i < defence->fightersConfig.size(); ++i) {
      const auto& placed = defence->fightersConfig[i];
      auto fighter = std::find_if(fighters.begin(), fighters.end(),
                                  [&](const auto& fighter) { return fighter->id == placed.fighterId; });
      if (fighter == fighters.end()) {
        Log::Error(
            "[ERROR] Fighter {0} from MultiplayerEventData: {1} not found in player fighters list, has it been deleted "
            "? ",
            placed.fighterId, defence->eventId);
        // The index still moves on, so the fighters after a missing one keep the cells meant for
        // them.
        continue;
      }
      bool staysThere = !outdated && cells->IsSafeCell(placed.fighterPosition);
      // With an outdated defence of five and three safe cells, the fourth and the fifth fighter
      // are left out.
      if (!staysThere && i >= safe.size()) continue;  // nobody stands on another's cell
      vec3 position = staysThere ? placed.fighterPosition : safe[i].position;
      // The saved angle runs the other way and from another zero: 0 becomes 90, 90 becomes 0 and
      // 180 becomes -90.
      quat rotation = staysThere ? TurnedBy(90 - placed.fighterYRotation) : safe[i].GetRotation();
      // The health is changed on a copy, so the fighter in the list stays untouched. Opponents
      // fight at full health however hurt they were when saved; the player's own keep what they
      // have.
      auto copy = (*fighter)->CreateCopy();
      if (!isPlayer) copy->normalizedHealth = 1;
      made.AddFighter(*copy, position, rotation, 1, 0, isPlayer);
    }
  }
  EnemyLineUp::RegisterTrapsFromTrapsPreset(made, traps);
}

void OnlineMatches::Finish(MatchSnapshot& match, const MultiplayerEvent& event, MatchDifficulties difficulty) {
  // Set before the rewards are asked for, since the match itself is handed over for them. Without
  // a manager the factor is 1, which changes nothing.
  match.m_eloModifier = MultiplayerManager::Instance ? MultiplayerManager::Instance->GetEloModifier() : 1;
  match.costs = event.GetCosts(difficulty);
  match.fixedRewardsRegistry = MatchsFactory::MakeRegistry(event.GetFixedRewardsSkippingHardCoinsIfNeeded(match));
  MatchsFactory::PromiseExtras(match);
}

OnlineMatches::Snapshot OnlineMatches::GenerateOnlineMatch(MultiplayerEvent& event, const UserInfo& enemyUser,
                                                           const MultiplayerEventData& enemyDefence,
                                                           const GameData& enemyGame, MatchDifficulties difficulty,
                                                           DateTime serverTime, const std::string& revengeOf) {
  auto made = std::make_shared<MatchSnapshot>();
  made->playerInfo = MatchSides::GetPlayerInfo();
  made->enemyInfo = MatchSides::GetUserInfo(enemyUser, enemyGame);
  // The report of a finished match builds its request id from the enemy's id and randomSeed, so
  // the seed must not change once the match is made.
  made->fixedSeed = made->randomSeed = MatchsFactory::SeedOfNow();
  made->matchResultSummaryIdWhenRevenge = revengeOf;
  GeneratePartialOnlineMatch(*made, event, &enemyDefence, difficulty, enemyGame.fighters, serverTime, enemyUser, false);
  Finish(*made, event, difficulty);
  // Has to wait until the fighters stand and Finish is through, as the event reckons the level
  // from the match.
  made->lootMetaLevel = made->fixedRewardsLootMetalevel = event.GetLootMetalevel(*made);
  EnemyLineUp::AddRoundToPlayerAndEnemy(*made, made->totalPower, made->lootMetaLevel);
  return made;
}

int OnlineMatches::GetMetaLevelDifficultyVariationForDummyEnemies(MatchDifficulties difficulty) {
  Random& chance = Random::General();
  switch (difficulty) {
    case MatchDifficulties::HARD:
      return chance.Range(MIN_METALEVEL_VARIATION_FOR_MP_DUMMY_HARD, MAX_METALEVEL_VARIATION_FOR_MP_DUMMY_HARD);
    case MatchDifficulties::EPIC:
      return chance.Range(MIN_METALEVEL_VARIATION_FOR_MP_DUMMY_EPIC, MAX_METALEVEL_VARIATION_FOR_MP_DUMMY_EPIC);
    // NONE and the other difficulties land here, too. Each call draws anew, so a caller must keep
    // the result it wants to use twice.
    default:
      return chance.Range(MIN_METALEVEL_VARIATION_FOR_MP_DUMMY_NORMAL, MAX_METALEVEL_VARIATION_FOR_MP_DUMMY_NORMAL);
  }
}

std::shared_ptr<MatchPlayerInfo> OnlineMatches::GenerateDummyPlayer(const MatchPlayerInfo& real,
                                                                    MatchDifficulties difficulty) {
  Random& chance = Random::General();
  auto made = std::make_shared<MatchPlayerInfo>();
  made->id = NewGuid();
  made->name = InventName();
  // Picks the division whose fame is borrowed: a player in division 3 meets fame from 4 on HARD
  // and from 5 on EPIC, clamped to the divisions the league has.
  int above = difficulty == MatchDifficulties::HARD ? 1 : difficulty == MatchDifficulties::EPIC ? 2 : 0;
  const LeagueEvent& league = LeagueEvent::Get();
  const DivisionInfo& division =
      league.GetDivisionInfoAtIndex(std::clamp(above + real.division, 0, league.GetMaxDivisions(false)));
  int least = std::max(0, division.fameToFallDivision);
  // The upper end is kept above the lower, so the range is not empty: with 900 to fall and 0 to
  // ascend it runs from 900 to 901.
  made->fame = chance.Range(least, std::max(least + 1, division.fameToAscendDivision));
  made->fightersCount = made->fightersCountThatCanCombat = TEAM;
  made->bestThreeFightersPowerSum = real.bestThreeFightersPowerSum;
  made->division = real.division;
  // A draw of -5 for a city of level 2 would give -3; it becomes 0.
  made->cityLevel = std::max(0, real.cityLevel + chance.Range(-5, 6));
  // Drawn for each stat on its own: a bonus of 10 ends up between 8 and 12.
  for (auto& [stat, bonus] : real.fighterStatBonus) made->fighterStatBonus[stat] = bonus * chance.Range(0.8f, 1.2f);
  return made;
}

OnlineMatches::Snapshot OnlineMatches::GenerateOnlineMatchWithDummyEnemy(MultiplayerEvent& event, DateTime serverTime,
                                                                         MatchDifficulties difficulty) {
  // The user and the saved game must be there before this is called; both are used without a
  // check.
  const UserInfo& user = *CurrentGame::User();
  auto made = std::make_shared<MatchSnapshot>();
  made->playerInfo = MatchSides::GetPlayerInfo();
  int own = CurrentGame::gameData->GetBestFightersAverageMetalevel();
  // Drawn once and kept, as strength and loot both rest on it. An own level of 4 with a draw of -6
  // gives 0.
  int level = std::max(0, own + GetMetaLevelDifficultyVariationForDummyEnemies(difficulty));
  made->enemyInfo = GenerateDummyPlayer(*made->playerInfo, difficulty);
  made->fixedSeed = made->randomSeed = MatchsFactory::SeedOfNow();
  // Loot stops at the highest metalevel, though the enemy may stand above it: with a highest of 20
  // and a level of 23, he fights at 23 and drops loot of 20.
  int loot = std::min(level, FighterLevels::GetMaxMetalevel(true));
  const MultiplayerEvent::SeasonConfig* season = event.GetCurrentSeasonConfig(user, serverTime);
  Log::Info("Generating Online Dummy Match. Player metalevel: {0} Final metalevel: {1}", own, level);
  const MatchsFactorySettings& settings = MatchsFactorySettings::Get();
  // The invented fighters are dressed up as a saved defence, so the same code places them. Every
  // entry needs its fighter in the list under the same id, or it would be left out.
  MultiplayerEventData defence;
  defence.eventId = event.GetName();
  Fighters fighters;
  for (auto& enemy : EnemyLineUp::GenerateRandomFighters(TEAM, loot, season ? season->trapPreset.Get() : nullptr,
                                                         {.value = level, .isMetaLevel = true}, nullptr, false,
                                                         settings.defaultFighterPresetForDummyOnlineMatches.Get())) {
    defence.fightersConfig.push_back({enemy.FighterData->id, enemy.position, ToEuler(enemy.rotation).y});
    fighters.push_back(enemy.FighterData);
  }
  // The player stands in for the enemy as the user here, so the season is the one that runs for
  // him.
  GeneratePartialOnlineMatch(*made, event, &defence, difficulty, fighters, serverTime, user, false);
  Finish(*made, event, difficulty);
  made->lootMetaLevel = made->fixedRewardsLootMetalevel = loot;
  EnemyLineUp::AddRoundToPlayerAndEnemy(*made, made->totalPower, made->lootMetaLevel);
  return made;
}

OnlineMatches::Snapshot OnlineMatches::GenerateMultiplayerEventConfigMatch(MultiplayerEvent& event,
                                                                           DateTime serverTime) {
  const GameData& game = *CurrentGame::gameData;
  // Null when the player has no record of this event; the scene then comes with its traps but
  // without fighters.
  auto defence = game.SearchMultiplayerEvent(event.GetName());
  auto made = std::make_shared<MatchSnapshot>();
  made->playerInfo = MatchSides::GetPlayerInfo();
  made->enemyInfo = MatchSides::GetEnemyInfoForAI();
  GeneratePartialOnlineMatch(*made, event, defence.get(), MatchDifficulties::NONE, game.fighters, serverTime,
                             *CurrentGame::User(), true);
  // Must follow the call above, which writes the type of a match to be fought. Finish is not
  // called, so this one gets neither costs nor rewards.
  made->type = MatchTypes::MULTIPLAYER_EVENT_CONFIG;
  return made;
}

int OnlineMatches::GetHardsCoindsForOnlineMatchs(const MatchResultSummary& summary) {
  // For the winner the curve is read at 0, for the loser at the share of life the attacker had
  // left.
  float left = summary.IAmTheWinner() ? 0 : summary.attacker.remainingLifePercentage;
  return RoundToEven(MatchsFactorySettings::Get().onlineHardCoinsRewardBasedOnEnemyLife.At(left));
}
