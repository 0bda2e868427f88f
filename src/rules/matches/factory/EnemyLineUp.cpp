/*
 * Fills a match snapshot with traps and enemies for the default, rounds or random combat mode.
 * Enemies come from a level preset or, in the rounds and random modes, are made at random where
 * there is none. Their places are drawn from the safe cells of the trap preset, or taken from the
 * level preset and checked against those cells. The rounds and random modes reseed the general
 * random source from match.fixedSeed, so the order of the draws is part of the result. The
 * snapshot's difficulty, totalPower and lootMetaLevel are read here and must be set beforehand.
 */
#include "rules/matches/factory/EnemyLineUp.h"

#include "engine/base/log.h"
#include "engine/base/numbers.h"
#include "engine/base/random.h"
#include "rules/fight/QevGrid.h"
#include "rules/gladiators/FighterManager.h"
#include "rules/matches/definitions/CombatModeSO.h"
#include "rules/matches/factory/MatchsFactorySettings.h"

namespace {
constexpr int RANDOM_ENEMIES = 3;
// Compared with a squared length, so the reach is about 2.12: a distance of 2 gives 4 and passes,
// 2.2 gives 4.84 and fails.
constexpr float SAFE_SQUARED_DISTANCE = 4.5f;

const ScenarioTrapPreset* OrWithoutTraps(const ScenarioTrapPreset* preset) {
  return preset ? preset : MatchsFactorySettings::Get().trapPresetWithNoTraps.Get();
}

bool IsSafe(const ScenarioTrapPreset& traps, vec3 position) {
  return std::any_of(traps.safeCellList.begin(), traps.safeCellList.end(), [&](auto& safe) {
    vec3 way = safe.position - position;
    return glm::dot(way, way) < SAFE_SQUARED_DISTANCE;
  });
}

struct Place {
  vec3 position;
  quat rotation;
};

std::vector<Place> DrawPlaces(const ScenarioTrapPreset* traps, int count, const EnemyLineUp::Positions& taken) {
  std::vector<Place> places;
  if (traps && count > 0)
    for (auto& cell : traps->GetSafeCells(count, taken)) places.push_back({cell.position, cell.GetRotation()});
  return places;
}

// Where the preset wants them, except for places that the traps reach.
std::vector<Place> ListedPlaces(const CombatLevelPreset& preset, const ScenarioTrapPreset* traps) {
  std::vector<Place> places;
  EnemyLineUp::Positions taken;
  // All listed positions count as taken from the start, so that a replacement is not drawn onto
  // the place of a fighter further down the list.
  for (auto& fighter : preset.fighterPositions) taken.push_back(fighter.position);
  for (size_t i = 0; i < preset.fighterPositions.size(); ++i) {
    auto& listed = preset.fighterPositions[i];
    places.push_back({listed.position, listed.orientation});
    if (!traps || IsSafe(*traps, listed.position)) continue;
    HexCoord cell = QevGrid::GetPoint(listed.position);
    Log::Warning(
        "[WARNING] Fighter position isn't in a safe cell. This will fixed automatically. Problem is in "
        "fighterPosition: {0} ({1}, {2}) with trap preset: {3} in the levelPreset: {4}",
        i, cell.q, cell.r, traps->name, preset.name);
    auto instead = DrawPlaces(traps, 1, taken);
    // When no cell can be drawn the fighter keeps his listed place. The result thus has one entry
    // for each fighter, in the preset's order, and the caller relies on that index.
    if (instead.empty()) continue;
    places.back() = instead.front();
    taken.push_back(instead.front().position);
  }
  return places;
}
}  // namespace

void EnemyLineUp::AddRoundToPlayerAndEnemy(MatchSnapshot& match, int combatPower, int combatLootMetalevel) {
  RoundSnapshot enemies;
  enemies.roundPower = combatPower;
  enemies.roundMetalevel = combatLootMetalevel;
  // The player's side gets an empty round, so that the rounds of both sides grow together.
  match.AddNewRoundSnapshot({}, true);
  match.AddNewRoundSnapshot(enemies, false);
}

void EnemyLineUp::RegisterFightersFromCombatLevelPreset(MatchSnapshot& match, const ScenarioTrapPreset* trapPreset,
                                                        const CombatLevelPreset* levelPreset, int power, int roundIndex,
                                                        int lootMetaLevel, const Positions* alreadyOccupiedPositions) {
  if (!levelPreset || levelPreset->fighterPositions.empty()) return;
  trapPreset = OrWithoutTraps(trapPreset);
  int count = int(levelPreset->fighterPositions.size());
  std::vector<Place> places;
  if (alreadyOccupiedPositions || levelPreset->randomPositions)
    places = DrawPlaces(trapPreset, count, alreadyOccupiedPositions ? *alreadyOccupiedPositions : Positions());
  // Places are drawn only for a random preset or when some are already occupied; an empty draw
  // falls back to the preset's own places.
  if (places.empty()) places = ListedPlaces(*levelPreset, trapPreset);
  FighterBots::Strength strength;
  // The fighters share the power evenly, but none gets less than MIN_POWER: 900 for 3 fighters is
  // 300 each, unless the minimum is higher.
  strength.value = std::max(MatchsFactorySettings::MIN_POWER, RoundToEven(double(power) / count));
  strength.powerMultiplier = MatchsFactorySettings::Get().GetPowerMult(match.difficulty);
  for (int i = 0; i < count; ++i) {
    auto& entry = levelPreset->fighterPositions[size_t(i)];
    auto overrides = entry.Overrides();
    auto fighter = FighterManager::Instance().bots.GenerateAIFighterData(
        entry.type, lootMetaLevel, strength, entry.fighterPreset.Get(), true, 0, &overrides);
    // A fighter that could not be made leaves his place empty; the others keep the places at their
    // own index.
    if (!fighter) continue;
    match.AddFighter(*fighter, places[size_t(i)].position, places[size_t(i)].rotation, entry.fighterScale, roundIndex,
                     false);
  }
}

// Null leaves the snapshot as it was. Traps are appended to those already there, which is why the
// rounds and random modes clear trapsConfis first.
void EnemyLineUp::RegisterTrapsFromTrapsPreset(MatchSnapshot& match, ScenarioTrapPreset* trapsPreset) {
  if (!trapsPreset) return;
  match.TrapPreset = trapsPreset;
  for (const TrapConfig& trap : trapsPreset->scenarioTraps) match.AddTrap(trap, false);
}

std::vector<EnemyLineUp::RandomGeneratedFighterInfo> EnemyLineUp::GenerateRandomFighters(
    int numFighters, int combatMetalevel, const ScenarioTrapPreset* scenarioTrapPreset,
    const FighterBots::Strength& strength, const Positions* occupiedPositions, bool isAI,
    const FighterPresetSO* preset) {
  std::vector<RandomGeneratedFighterInfo> made;
  for (int i = 0; i < numFighters; ++i)
    if (auto data = FighterManager::Instance().bots.GenerateAIFighterData(FighterTypes::ALL, combatMetalevel, strength,
                                                                          preset, isAI))
      made.push_back({data});
  // Places are drawn after the fighters, and only for those that were made. Swapping the two steps
  // would change the line-up that a seed gives.
  auto places = DrawPlaces(OrWithoutTraps(scenarioTrapPreset), int(made.size()),
                           occupiedPositions ? *occupiedPositions : Positions());
  for (size_t i = 0; i < std::min(made.size(), places.size()); ++i) {
    made[i].position = places[i].position;
    made[i].rotation = places[i].rotation;
  }
  if (places.size() < made.size()) made.resize(places.size());  // nobody stands on another's cell
  return made;
}

namespace {
// The power is that of one fighter, not of the round; callers divide it by RANDOM_ENEMIES first.
void AddRandomFighters(MatchSnapshot& match, int round, int lootMetaLevel, int power, const ScenarioTrapPreset* traps,
                       const EnemyLineUp::Positions* occupied) {
  for (auto& made :
       EnemyLineUp::GenerateRandomFighters(RANDOM_ENEMIES, lootMetaLevel, traps, {.value = power}, occupied))
    match.AddFighter(*made.FighterData, made.position, made.rotation, made.scale, round, false);
}
}  // namespace

// Works on the snapshot as it stands: it clears nothing, adds no round itself and puts the enemies
// into round 0.
void EnemyLineUp::DefaultCombatGeneration(MatchSnapshot& match, const DefaultCombatMode& mode) {
  match.mode = MatchMode::DEFAULT;
  RegisterFightersFromCombatLevelPreset(match, mode.trapsPreset.Get(), mode.enemiesPreset.Get(), match.totalPower, 0,
                                        match.lootMetaLevel, nullptr);
  RegisterTrapsFromTrapsPreset(match, mode.trapsPreset.Get());
}

void EnemyLineUp::RoundsCombatGeneration(MatchSnapshot& match, const RoundsCombatMode& mode,
                                         const GenerationDataForSnapshots* generationData) {
  match.mode = MatchMode::ROUNDS;
  // A stored challenge is completed again whenever it is looked at.
  for (auto& side : {match.playerInfo, match.enemyInfo})
    if (side) side->CleanInfo();
  match.trapsConfis.clear();
  match.maxRounds = generationData ? mode.GetRoundsCount(true, generationData->hqLevel) : mode.GetRoundsCount();
  int index = -1;
  RegisterTrapsFromTrapsPreset(match, mode.GetRandomTrapPreset(index));
  // GenerateNewRoundSnapshot finds its traps through trapsIndex, so the index has to be stored
  // before the first round is made.
  match.trapsIndex = index;
  GenerateNewRoundSnapshot(match, mode, 0, nullptr);
}

void EnemyLineUp::GenerateNewRoundSnapshot(MatchSnapshot& match, const RoundsCombatMode& mode, int roundIndex,
                                           const Positions* occupiedPositions) {
  // Each round has its own seed: round 2 of fixedSeed 7 starts from 9, whatever was drawn before.
  // The unsigned sum wraps instead of overflowing. This reseeds the general source for its other
  // users too.
  Random::General().Seed(uint32_t(match.fixedSeed) + uint32_t(roundIndex));
  int power = mode.GetRoundFinalPower(roundIndex, match.totalPower);
  int loot = mode.GetRoundFinalLootMetalevel(roundIndex, match.totalPower, match.lootMetaLevel);
  AddRoundToPlayerAndEnemy(match, power, loot);
  const RoundParameters round = mode.infinite ? RoundParameters() : mode.GetRound(roundIndex);
  bool hasTraps = match.trapsIndex >= 0 && size_t(match.trapsIndex) < mode.trapsPresets.size();
  const ScenarioTrapPreset* traps = hasTraps ? mode.trapsPresets[size_t(match.trapsIndex)].Get() : nullptr;
  // A level preset gets the whole power and splits it itself. Random fighters get a third each,
  // rounded down, so 1000 becomes three times 333.
  if (auto* enemies = round.enemiesPreset.Get())
    RegisterFightersFromCombatLevelPreset(match, traps, enemies, power, roundIndex, loot, occupiedPositions);
  else
    AddRandomFighters(match, roundIndex, loot, power / RANDOM_ENEMIES, traps, occupiedPositions);
}

void EnemyLineUp::RandomCombatGeneration(MatchSnapshot& match, const RandomCombatMode& mode) {
  match.mode = MatchMode::RANDOM;
  // Drawn before the reseeding; after it, the same fixedSeed would give the same number each time.
  match.randomSeed = Random::General().Range(0, 9999);
  Random::General().Seed(uint32_t(match.fixedSeed));
  // Clearing both sides first lets this run again on a filled snapshot without doubling rounds or
  // fighters.
  for (bool isPlayer : {true, false}) match.ClearFightersAndRounds(isPlayer);
  match.trapsConfis.clear();
  AddRoundToPlayerAndEnemy(match, match.totalPower, match.lootMetaLevel);
  int index = -1;
  ScenarioTrapPreset* traps = mode.GetRandomTrapPreset(index);
  RegisterTrapsFromTrapsPreset(match, traps);
  match.trapsIndex = index;
  // For random fighters the third is rounded up here: 1000 gives (1000 + 2) / 3 = 334 each.
  if (auto* enemies = mode.enemiesPreset.Get())
    RegisterFightersFromCombatLevelPreset(match, traps, enemies, match.totalPower, 0, match.lootMetaLevel, nullptr);
  else
    AddRandomFighters(match, 0, match.lootMetaLevel, (match.totalPower + RANDOM_ENEMIES - 1) / RANDOM_ENEMIES, traps,
                      nullptr);
}
