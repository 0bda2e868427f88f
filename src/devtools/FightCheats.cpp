// What developers can do to the fight that runs.
#include "devtools/Panel.h"
#include "devtools/TheFight.h"
#include "engine/world/world.h"
#include "rules/fight/LifeModule.h"
#include "rules/fight/TurnsManager.h"
#include "rules/fight/skills/SkillPointsManager.h"
#include "rules/fight/skills/SkillsAIDirector.h"
#include "rules/matches/definitions/BaseMatch.h"

namespace {
// The fight begins at once when it has not yet, and ends by the side's last death.
void Strike(bool isPlayer) {
  CombatManager& fight = TheFight::Running();
  Panel::CloseAll();
  if (!fight.IsInCombat()) {
    if (fight.GetFighters(true).empty()) throw Cheats::Fault{"no gladiator stands in the arena"};
    fight.StartCombat();
  }
  for (AbstractFighter* fighter : fight.GetFighters(isPlayer))
    if (!fight.IsIn(fight.lastDeathState)) fighter->MyLifeModule->DoDamage(std::numeric_limits<float>::max());
}

void Kill(AbstractFighter& fighter) {
  if (!TheFight::Running().IsInCombat()) throw Cheats::Fault{"the fight has not begun"};
  fighter.MyLifeModule->DoDamage(std::numeric_limits<float>::max());
}

CHEAT("Win", "") { Strike(false); }
CHEAT("Lose", "") { Strike(true); }
CHEAT("Kill", "NAME") { Kill(TheFight::Find(words.Text("name"))); }
CHEAT("Heal", "[NAME]") {
  if (words.Any()) {
    auto& fighter = TheFight::Find(words.Text("name"));
    fighter.MyLifeModule->Reset();
    return;
  }
  for (AbstractFighter* fighter : TheFight::Running().GetFighters(true)) fighter->MyLifeModule->Reset();
}
CHEAT("Skill points", "[NUMBER]") {
  TheFight::Running().skillPointsManagerPlayer->AddSkillPoints(words.Number("number", 1, 999, 100), false);
}
CHEAT("Enemy's skill points", "[NUMBER]") {
  TheFight::Running().skillPointsManagerEnemy->AddSkillPoints(words.Number("number", 1, 999, 100), false);
}
CHEAT("Speed", "NORMAL|X2|TACTIC_VIEW|PAUSE") {
  TheFight::Running().CombatTimeController->ChangeToState(words.Of<CombatTimeControllerStates>("speed"), true);
}
CHEAT("Leave the fight", "") {
  Panel::CloseAll();
  TheFight::Running().Exit(EXIT_REASON::MATCH_ENDED);
}

bool IsPaused(const CombatManager& fight) {
  return fight.CombatTimeController->GetCurrentState() == CombatTimeControllerStates::PAUSE;
}

// When each reason to use a skill is looked at next.
std::vector<Panel::Row> TriggerRows() {
  std::vector<Panel::Row> rows;
  for (bool isPlayer : {true, false})
    for (auto& [trigger, ticks] : TheFight::Running().skillsAIDirector->GetTriggerDates(isPlayer))
      rows.push_back({(isPlayer ? "You: " : "Enemy: ") + EnumName(trigger), [trigger = trigger, isPlayer] {
                        auto& all = TheFight::Running().skillsAIDirector->GetTriggerDates(isPlayer);
                        return std::to_string(all.at(trigger)) + " Ticks";
                      }});
  return rows;
}

// Who comes when, and how he is.
PANEL("Fight") {
  CombatManager& fight = TheFight::Running();
  auto points = [](auto member) {
    return [member] { return std::to_string((TheFight::Running().*member)->SkillPoints); };
  };
  auto cheat = [](const char* label, const char* name) { return Panel::Button{label, [name] { Cheats::Must(name); }}; };
  std::vector<Panel::Row> rows{
      {fight.Match ? fight.Match->name : "Fight",
       {},
       {cheat("Win", "Win"), cheat("Lose", "Lose"), cheat("Again", "Fight again"), cheat("Leave", "Leave the fight")}},
      {"",
       {},
       {cheat("Cells", "Cells"),
        cheat("How it ends", "How it ends"),
        {IsPaused(fight) ? "Resume" : "Pause", [&fight] { fight.TogglePause(!IsPaused(fight)); }}}},
      {"Skill points", points(&CombatManager::skillPointsManagerPlayer), {cheat("+100", "Skill points")}},
      {"Enemy's skill points",
       points(&CombatManager::skillPointsManagerEnemy),
       {cheat("+100", "Enemy's skill points")}},
      {"Skills by themselves",
       [] {
         const SkillsAIDirector& ai = *TheFight::Running().skillsAIDirector;
         return std::to_string(ai.attackerTimer.Counter) + " and " + std::to_string(ai.defenderTimer.Counter);
       },
       {{"Ticks",
         [] {
           Panel::Open({"Ticks", TriggerRows});
         }}}},
      {"Speed", {}, {}}};
  for (auto& [name, speed] : TypeOf<CombatTimeControllerStates>().names)
    rows.back().buttons.push_back({name, [name = name] { Cheats::Must("Speed", {name}); }});
  for (ITurnTarget* target : fight.Arena.TurnsManager->GetListOfTurnTargets())
    if (auto* fighter = dynamic_cast<AbstractFighter*>(target)) {
      Ref<AbstractFighter> who = fighter;
      rows.push_back({TheFight::NameOf(*fighter) + (fighter->IsPlayer() ? "" : ", enemy"),
                      [who] {
                        if (!who) return std::string("gone");
                        bool isNext =
                            TheFight::Running().Arena.TurnsManager->StepTarget == static_cast<ITurnTarget*>(who);
                        return std::to_string(int(std::ceil(who->MyLifeModule->GetPercentage() * 100))) + "%" +
                               (isNext ? ", on turn" : "");
                      },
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
