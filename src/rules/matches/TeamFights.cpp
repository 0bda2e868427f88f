/*
 * Plays whole fights of three against three without a player and gathers figures on them. Run uses
 * one seed per fight, has Prepare build the match from it, plays it in auto mode and adds wins,
 * turns, skill uses and logged errors to one Outcome, which Print turns into a table. The draws
 * here go through the shared Random::General(), which Prepare seeds first, so adding, removing or
 * reordering a draw changes what a given seed yields.
 */
#include "rules/matches/TeamFights.h"

#include <iomanip>
#include <ostream>
#include <set>

#include "data/gladiators/FighterData.h"
#include "data/matches/MatchSnapshot.h"
#include "engine/base/log.h"
#include "engine/base/random.h"
#include "engine/world/world.h"
#include "rules/fight/QevGrid.h"
#include "rules/fight/ScenarioTrapPreset.h"
#include "rules/fight/TurnsManager.h"
#include "rules/fight/skills/ActionController.h"
#include "rules/fight/skills/SkillsManager.h"
#include "rules/gladiators/FighterManager.h"
#include "rules/matches/ArenaFight.h"
#include "rules/matches/CombatManager.h"
#include "rules/matches/FightWatch.h"

namespace {
constexpr HexCoord TEAM_PLACES[] = {{-3, 0}, {-4, 2}, {-2, -2}};
constexpr const char* USED = "after ";
constexpr int POWERS[] = {110, 250, 800};
constexpr const char* ARENAS[] = {"Battle_Arena_1", "Battle_Arena_Desert", "Battle_Arena_Grass", "Battle_Arena_Temple"};
constexpr const char* HEROES[] = {"Astoran", "Brondur", "Corvessa", "Vizudazod"};
constexpr int ONE_IN_HEROES = 12;  // of all who fight

std::shared_ptr<FighterData> DrawFighter(int power, bool isPlayer) {
  Random& random = Random::General();
  auto& bots = FighterManager::Instance().bots;
  // Range leaves out its upper bound, as its use for indexes shows, so 0 comes up once in twelve
  // draws and makes a hero. With six fighters to a fight that is one hero in two fights on
  // average. The others get one of the types 0 to 3 and no preset.
  if (random.Range(0, ONE_IN_HEROES) > 0)
    return bots.GenerateAIFighterData(FighterTypes(random.Range(0, 4)), 0, {.value = power}, nullptr, !isPlayer);
  std::string preset = Log::Fill("Fighter Presets/{0}Preset", {HEROES[random.Range(0, int(std::size(HEROES)))]});
  return bots.GenerateAIFighterData(FighterTypes::HERO, 0, {.value = power}, Assets::Load<FighterPresetSO>(preset),
                                    !isPlayer);
}

// One preset serves the whole arena. Prepare calls this after seeding, so the seed decides the
// traps too. The list of presets must not be empty.
void LayTraps(MatchSnapshot& match) {
  auto presets = Assets::List("Matches/Traps", ".json");
  auto* drawn = Assets::Load<ScenarioTrapPreset>(presets[size_t(Random::General().Range(0, int(presets.size())))]);
  match.trapsConfis = drawn->scenarioTraps;
}

// Those that a gladiator can learn: not the marks of event enemies, the gifts between rounds and what other skills use.
std::vector<std::string> Learnable(bool passive) {
  std::vector<std::string> found;
  for (const std::string& path : Assets::List(passive ? "Skills/Passive" : "Skills/Active", ".json")) {
    // Without a slash rfind gives npos, and npos + 1 wraps to 0, so the whole path is kept.
    std::string name = path.substr(path.rfind('/') + 1);
    bool special = name[0] == '_' || name.starts_with("PowerUp") || name.starts_with("Banner") ||
                   name.ends_with("_Intro") || name == "Astoran RevengePassiveSkill";
    if (!special) found.push_back(name);
  }
  return found;
}
}  // namespace

void TeamFights::GiveSkills(FighterData& fighter) {
  // Read once, at the first call, and kept for the rest of the run.
  static const std::vector<std::string> active = Learnable(false), passive = Learnable(true);
  fighter.activeSkills.clear();
  fighter.passiveSkills.clear();
  auto draw = [&](const std::vector<std::string>& from, bool isPassive, size_t count) {
    auto& list = fighter.GetSkillList(isPassive);
    // A skill he already has is passed over and another drawn, so the loop ends only if the list
    // offers at least two different names. The levels given are 0 to 3.
    while (list.size() < count) {
      const std::string& skill = from[size_t(Random::General().Range(0, int(from.size())))];
      if (!list.contains(skill)) fighter.AddNewSkill(skill, isPassive, Random::General().Range(0, 4));
    }
  };
  draw(active, false, 2);
  draw(passive, true, 2);
}

std::shared_ptr<MatchSnapshot> TeamFights::Prepare(uint32_t seed) {
  auto match = std::make_shared<MatchSnapshot>();
  // The power changes with each seed and the arena with every third, so twelve seeds in a row meet
  // all pairs of three powers and four arenas. Seed 7 gives POWERS[1], which is 250, and ARENAS[7
  // / 3 % 4], which is index 2, the grass.
  match->scene = ARENAS[seed / std::size(POWERS) % std::size(ARENAS)];
  match->randomSeed = int(seed);
  Random::General().Seed(seed);
  LayTraps(*match);
  int power = POWERS[seed % std::size(POWERS)];
  for (bool isPlayer : {true, false}) {
    match->AddNewRoundSnapshot({}, isPlayer);
    (isPlayer ? match->playerInfo : match->enemyInfo)->id = isPlayer ? "player" : "AI";
    for (HexCoord place : TEAM_PLACES) {
      auto fighter = DrawFighter(power, isPlayer);
      GiveSkills(*fighter);
      // The other side stands mirrored through the centre: {-4, 2} becomes {4, -2}.
      HexCoord cell = isPlayer ? place : HexCoord() - place;
      match->AddFighter(*fighter, QevGrid::GetPosition(cell), LookAlong(vec3(isPlayer ? 1 : -1, 0, 0)), 1, 0, isPlayer);
    }
  }
  return match;
}

TeamFights::Outcome TeamFights::Run(int fights, uint32_t firstSeed) {
  Outcome outcome;
  for (uint32_t seed = firstSeed; seed < firstSeed + uint32_t(fights); ++seed) {
    World world;
    // Begins before Prepare, so that errors logged while the match is drawn and loaded count as
    // faults as well.
    Log::Capture log;
    auto match = Prepare(seed);
    // Index 1 is the player's side, 0 the other. Being sets, they count a skill once even if
    // several of a team have it.
    std::set<std::string> owned[2];
    for (bool side : {false, true})
      for (auto& [id, fighter] : (side ? match->playerInfo : match->enemyInfo)->fighters)
        for (auto* skills : {&fighter->activeSkills, &fighter->passiveSkills})
          for (auto& [name, level] : *skills) owned[side].insert(name);
    ArenaFight fight(match);
    fight.Combat().ToggleAutoMode(true);
    // Uses count whichever side has the skill. The line logged here also marks the place in the
    // captured log by which errors are assigned below.
    fight.Combat().Arena.SkillsManager->OnSkillApplied.Add(&fight, [&](SkillScriptableObject& skill,
                                                                       ActionController& action, bool, bool, bool) {
      ++outcome.skills[skill.ID()].uses;
      Log::Info("{0}{1} by {2} on {3}", USED, skill.ID(), action.Executer->object->name, action.Target->object->name);
    });
    FightWatch watch(fight.Combat());
    bool ended = fight.Run();
    auto fault = [&](const std::string& what) {
      outcome.faults.push_back("seed " + std::to_string(seed) + ": " + what);
    };
    if (!ended) fault("nobody wins");
    if (fight.Turns() > MOST_TURNS) fault(std::to_string(fight.Turns()) + " turns");
    std::string lastUse = "before any skill";
    // Goes through the log in the order of writing, so each error is reported with the last skill
    // applied before it.
    for (auto& line : log.Lines()) {
      if (line.text.starts_with(USED)) lastUse = line.text;
      if (line.level == LogLevel::Error) fault(line.text + " (" + lastUse + ")");
    }
    ++outcome.fights;
    bool won = ended && fight.HasWon();
    outcome.won += won;
    outcome.longest = std::max(outcome.longest, fight.Turns());
    for (bool side : {false, true})
      for (const std::string& name : owned[side]) {
        // A skill that both sides have says nothing about its worth, since it stands on the
        // winning and the losing side at once. For the rest, side == won holds for the player's
        // skills when his side has won and for the enemy's when it has not.
        if (owned[!side].contains(name)) continue;
        ++outcome.skills[name].fights;
        outcome.skills[name].won += side == won;
      }
  }
  return outcome;
}

void TeamFights::Outcome::Print(std::ostream& out) const {
  // Whole percents, cut off: 2 of 3 gives 66. A skill that was used but has no counted fights gets
  // 0 instead of a division by zero.
  auto share = [](int part, int all) { return all > 0 ? part * 100 / all : 0; };
  out << fights << " fights, the player's side wins " << share(won, fights) << " %, the longest had " << longest
      << " turns, " << faults.size() << " faults\n";
  for (const std::string& fault : faults) out << "  " << fault << "\n";
  out << " won  fights  uses  skill\n";
  for (auto& [name, record] : skills)
    out << std::setw(3) << share(record.won, record.fights) << "%" << std::setw(8) << record.fights << std::setw(6)
        << record.uses << "  " << name << "\n";
}
