// What developers can do to the fight that runs.
#include "devtools/Cheats.h"
#include "devtools/Panel.h"
#include "engine/world/world.h"
#include "rules/fight/LifeModule.h"
#include "rules/fight/TurnsManager.h"
#include "rules/fight/skills/SkillPointsManager.h"
#include "rules/matches/CombatManager.h"
#include "rules/matches/definitions/BaseMatch.h"

namespace {
CombatManager& TheFight() {
  if (!CombatManager::Instance || !CombatManager::Instance->Arena.Initialized) throw Cheats::Fault{"nobody fights"};
  return *CombatManager::Instance;
}

// The fight begins at once when it has not yet, and ends by the side's last death.
void Strike(bool isPlayer) {
  CombatManager& fight = TheFight();
  if (!fight.IsInCombat()) {
    if (fight.GetFighters(true).empty()) throw Cheats::Fault{"no gladiator stands in the arena"};
    fight.StartCombat();
  }
  for (AbstractFighter* fighter : fight.GetFighters(isPlayer))
    if (!fight.IsIn(fight.lastDeathState)) fighter->MyLifeModule->DoDamage(std::numeric_limits<float>::max());
}

AbstractFighter& Find(const std::string& name) {
  for (AbstractFighter* fighter : TheFight().GetFighters())
    if (fighter->object->name == name) return *fighter;
  throw Cheats::Fault{"nobody here is called \"" + name + "\""};
}
void Kill(AbstractFighter& fighter) {
  if (!TheFight().IsInCombat()) throw Cheats::Fault{"the fight has not begun"};
  fighter.MyLifeModule->DoDamage(std::numeric_limits<float>::max());
}

CHEAT("Win", "") { Strike(false); }
CHEAT("Lose", "") { Strike(true); }
CHEAT("Kill", "NAME") { Kill(Find(words.Text("name"))); }
CHEAT("Heal", "[NAME]") {
  if (words.Any()) {
    auto& fighter = Find(words.Text("name"));
    fighter.MyLifeModule->Reset();
    return;
  }
  for (AbstractFighter* fighter : TheFight().GetFighters(true)) fighter->MyLifeModule->Reset();
}
CHEAT("Skill points", "[NUMBER]") {
  TheFight().skillPointsManagerPlayer->AddSkillPoints(words.Number("number", 1, 999, 100), false);
}
CHEAT("Enemy's skill points", "[NUMBER]") {
  TheFight().skillPointsManagerEnemy->AddSkillPoints(words.Number("number", 1, 999, 100), false);
}
CHEAT("Cells", "") { TheFight().Arena.Grid->ToggleGrid(!TheFight().Arena.Grid->showGrid); }
CHEAT("Speed", "NORMAL|X2|TACTIC_VIEW|PAUSE") {
  TheFight().CombatTimeController->ChangeToState(words.Of<CombatTimeControllerStates>("speed"), true);
}
CHEAT("Leave the fight", "") { TheFight().Exit(EXIT_REASON::MATCH_ENDED); }

// Who comes when, and how he is.
PANEL("Fight") {
  CombatManager& fight = TheFight();
  auto points = [](auto member) { return [member] { return std::to_string((TheFight().*member)->SkillPoints); }; };
  auto cheat = [](const char* name) { return Panel::Button{name, [name] { Cheats::Must(name); }}; };
  std::vector<Panel::Row> rows{
      {fight.Match ? fight.Match->name : "Fight",
       {},
       {},
       "",
       {cheat("Win"), cheat("Lose"), cheat("Cells"), cheat("Leave the fight")}},
      {"Skill points", points(&CombatManager::skillPointsManagerPlayer), {}, "", {cheat("Skill points")}},
      {"Enemy's skill points",
       points(&CombatManager::skillPointsManagerEnemy),
       {},
       "",
       {cheat("Enemy's skill points")}},
      {"Speed", {}, {}, "", {}}};
  for (auto& [name, speed] : TypeOf<CombatTimeControllerStates>().names)
    rows.back().buttons.push_back({name, [name = name] { Cheats::Must("Speed", {name}); }});
  for (ITurnTarget* target : fight.Arena.TurnsManager->GetListOfTurnTargets())
    if (auto* fighter = dynamic_cast<AbstractFighter*>(target)) {
      Ref<AbstractFighter> who = fighter;
      rows.push_back({fighter->object->name,
                      [who] {
                        if (!who) return std::string("gone");
                        bool isNext = TheFight().Arena.TurnsManager->StepTarget == static_cast<ITurnTarget*>(who);
                        return std::to_string(int(std::ceil(who->MyLifeModule->GetPercentage() * 100))) + "%" +
                               (isNext ? ", on turn" : "");
                      },
                      {},
                      "",
                      {{"Heal",
                        [who] {
                          if (who) who->MyLifeModule->Reset();
                        }},
                       {"Kill", [who] {
                          if (who) Kill(*who);
                        }}}});
    }
  return rows;
}
}  // namespace
