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
#include "rules/fight/TurnsManager.h"
#include "rules/fight/skills/ActionController.h"
#include "rules/fight/skills/SkillsManager.h"
#include "rules/gladiators/FighterManager.h"
#include "rules/matches/ArenaFight.h"
#include "rules/matches/CombatManager.h"

namespace {
constexpr HexCoord TEAM_PLACES[] = {{-3, 0}, {-4, 2}, {-2, -2}};
constexpr const char* USED = "after ";
constexpr int POWERS[] = {110, 250, 800};

// Those that a gladiator can learn: not the marks of event enemies, the gifts between rounds and what other skills use.
std::vector<std::string> Learnable(bool passive) {
  std::vector<std::string> found;
  for (const std::string& path : Assets::List(passive ? "Skills/Passive" : "Skills/Active", ".json")) {
    std::string name = path.substr(path.rfind('/') + 1);
    bool special = name[0] == '_' || name.starts_with("PowerUp") || name.starts_with("Banner") ||
                   name.ends_with("_Intro") || name == "Astoran RevengePassiveSkill";
    if (!special) found.push_back(name);
  }
  return found;
}

// Whoever rests has a cell of his own.
void ReportSharedCells(const CombatManager& combat) {
  std::map<HexCoord, AbstractFighter*> resting;
  for (AbstractFighter* f : combat.GetFighters()) {
    if (f->IsDead() || !f->IsIn(f->idleState)) continue;
    auto [other, isAlone] = resting.try_emplace(f->GetPoint(), f);
    if (!isAlone) Log::Error("{0} and {1} stand on one cell", f->object->name, other->second->object->name);
  }
}
}  // namespace

void TeamFights::GiveSkills(FighterData& fighter) {
  static const std::vector<std::string> active = Learnable(false), passive = Learnable(true);
  fighter.activeSkills.clear();
  fighter.passiveSkills.clear();
  auto draw = [&](const std::vector<std::string>& from, bool isPassive, size_t count) {
    auto& list = fighter.GetSkillList(isPassive);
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
  match->scene = "Battle_Arena_1";
  match->randomSeed = int(seed);
  Random::General().Seed(seed);
  int power = POWERS[seed % std::size(POWERS)];
  for (bool isPlayer : {true, false}) {
    match->AddNewRoundSnapshot({}, isPlayer);
    (isPlayer ? match->playerInfo : match->enemyInfo)->id = isPlayer ? "player" : "AI";
    for (HexCoord place : TEAM_PLACES) {
      auto type = FighterTypes(Random::General().Range(0, 4));
      auto fighter =
          FighterManager::Instance().bots.GenerateAIFighterData(type, 0, {.value = power}, nullptr, !isPlayer);
      GiveSkills(*fighter);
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
    Log::Capture log;
    auto match = Prepare(seed);
    std::set<std::string> owned[2];
    for (bool side : {false, true})
      for (auto& [id, fighter] : (side ? match->playerInfo : match->enemyInfo)->fighters)
        for (auto* skills : {&fighter->activeSkills, &fighter->passiveSkills})
          for (auto& [name, level] : *skills) owned[side].insert(name);
    ArenaFight fight(match);
    fight.Combat().ToggleAutoMode(true);
    fight.Combat().Arena.SkillsManager->OnSkillApplied.Add(&fight, [&](SkillScriptableObject& skill,
                                                                       ActionController& action, bool, bool, bool) {
      ++outcome.skills[skill.ID()].uses;
      Log::Info("{0}{1} by {2} on {3}", USED, skill.ID(), action.Executer->object->name, action.Target->object->name);
    });
    TurnsManager::OnTurnStepStarts.Add(&fight, [&](ITurnTarget*) { ReportSharedCells(fight.Combat()); });
    bool ended = fight.Run();
    auto fault = [&](const std::string& what) {
      outcome.faults.push_back("seed " + std::to_string(seed) + ": " + what);
    };
    if (!ended) fault("nobody wins");
    if (fight.Turns() > MOST_TURNS) fault(std::to_string(fight.Turns()) + " turns");
    std::string lastUse = "before any skill";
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
        if (owned[!side].contains(name)) continue;
        ++outcome.skills[name].fights;
        outcome.skills[name].won += side == won;
      }
  }
  return outcome;
}

void TeamFights::Outcome::Print(std::ostream& out) const {
  auto share = [](int part, int all) { return all > 0 ? part * 100 / all : 0; };
  out << fights << " fights, the player's side wins " << share(won, fights) << " %, the longest had " << longest
      << " turns, " << faults.size() << " faults\n";
  for (const std::string& fault : faults) out << "  " << fault << "\n";
  out << " won  fights  uses  skill\n";
  for (auto& [name, record] : skills)
    out << std::setw(3) << share(record.won, record.fights) << "%" << std::setw(8) << record.fights << std::setw(6)
        << record.uses << "  " << name << "\n";
}
