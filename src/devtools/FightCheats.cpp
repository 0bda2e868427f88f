// What developers can do to the fight that runs.
#include "devtools/DraggableGUI.h"
#include "devtools/Panel.h"
#include "devtools/TheFight.h"
#include "devtools/ThePlayer.h"
#include "engine/base/log.h"
#include "engine/world/world.h"
#include "rules/fight/LifeModule.h"
#include "rules/fight/QevGrid.h"
#include "rules/fight/TurnsManager.h"
#include "rules/fight/skills/SkillPointsManager.h"
#include "rules/fight/skills/SkillsAIDirector.h"
#include "rules/matches/definitions/BaseMatch.h"
#include "windows/fight/banners/CombatStartAnimation.h"

namespace {
// A restriction speaks against the type only if it concerns that type or ALL, and
// IsMeetingRestriction is false for it. One such restriction is enough to refuse; without
// restrictions there is room.
bool HasRoomFor(const CombatManager& fight, FighterTypes type) {
  return std::ranges::all_of(fight.ClassRestrictions, [type](const auto& most) {
    return (most->fighterType != FighterTypes::ALL && most->fighterType != type) || most->IsMeetingRestriction();
  });
}

// The player's best that the match admits, where they may stand. Who stands there already does not come twice.
void SendTheBest(CombatManager& fight, bool celebrate) {
  if (!fight.IsIn(fight.idleState)) throw Cheats::Fault{"nobody can be placed now"};
  // A copy, sorted from the nearest to MIDDLE outwards, so that the first free cell found below is
  // also the nearest one.
  auto cells = fight.Arena.Grid->Cells();
  const vec3 MIDDLE{-8, 0, 0};  // of the player's side
  std::ranges::stable_sort(cells, {}, [&](const QevGridCell* cell) { return glm::distance(cell->Position(), MIDDLE); });
  // Sorted as a copy too: the strongest come first here, while the order in the player's own game
  // stays as it was.
  auto fighters = ThePlayer::Game().fighters;
  std::ranges::stable_sort(fighters, std::greater(), [](const auto& fighter) { return fighter->power; });
  for (auto& fighter : fighters) {
    // Asked again for each fighter, because those placed in earlier turns count towards the limit,
    // the restrictions and the cells that are taken.
    auto standing = fight.GetFighters(true);
    if (standing.size() >= RosterRecords::NUM_FIGHTERS_FOR_AVERAGE) break;
    if (fighter->type == FighterTypes::HERO || fighter->IsDead() || !HasRoomFor(fight, fighter->type)) continue;
    if (std::any_of(standing.begin(), standing.end(), [&](auto* one) { return one->GetFighterId() == fighter->id; }))
      continue;
    // An empty answer from WhyNotHere means that nothing speaks against the cell.
    auto isFree = [&](const QevGridCell* cell) { return fight.placeFighterState.WhyNotHere(cell->hexCoord).empty(); };
    auto free = std::find_if(cells.begin(), cells.end(), isFree);
    // The test does not depend on the fighter, so when no cell is free for this one, none is for
    // the weaker ones either.
    if (free == cells.end()) break;
    fight.AddPlayerFighterManually(*fighter, (*free)->Position(), LookAlong({1, 0, 0}), true, nullptr, celebrate);
    if (celebrate) fight.placeFighterState.OnFighterPlaced.Raise(*fighter, true);  // his card hears of it
  }
  // Counts also those who stood there before. Adding nobody is therefore no fault as long as
  // somebody is in place.
  if (fight.GetFighters(true).empty()) throw Cheats::Fault{"no gladiator stands in the arena"};
}
CHEAT("Send the best", "") { SendTheBest(TheFight::Running(), true); }

// The fight begins at once when it has not yet, and ends by the side's last death.
void Strike(bool isPlayer) {
  CombatManager& fight = TheFight::Running();
  Panel::CloseAll();
  if (!fight.IsInCombat()) {
    auto* swords = World::Get().Find<CombatStartAnimation>();
    // While the opening animation plays, the fight is already about to start. Calling StartCombat
    // as well would begin it a second time, so this case is refused.
    bool begins = swords && swords->IsPlaying();  // by itself, a moment later
    if (!fight.IsIn(fight.idleState) || begins) throw Cheats::Fault{"the fight does not begin now"};
    // Checked before the player's side is filled, so that a refusal leaves the arena unchanged.
    if (fight.GetFighters(false).empty()) throw Cheats::Fault{"there is nobody to fight"};  // those who defend a city
    if (fight.GetFighters(true).empty()) SendTheBest(fight, false);
    // Fighters that the player has placed already are kept as they are; only an empty side was
    // filled above.
    fight.StartCombat();
  }
  // The state is looked at before each blow, because the blow before it may have been the last
  // death that ends the fight. Whoever is left then takes no damage.
  for (AbstractFighter* fighter : fight.GetFighters(isPlayer))
    if (!fight.IsIn(fight.lastDeathState)) fighter->MyLifeModule->DoDamage(std::numeric_limits<float>::max());
}

// Unlike Strike, this does not start a fight that has not begun, and it leaves the panels open.
void Kill(AbstractFighter& fighter) {
  if (!TheFight::Running().IsInCombat()) throw Cheats::Fault{"the fight has not begun"};
  fighter.MyLifeModule->DoDamage(std::numeric_limits<float>::max());
}

CHEAT("Win", "") { Strike(false); }
CHEAT("Lose", "") { Strike(true); }
CHEAT("Kill", "NAME") { Kill(TheFight::Find(words.Text("name"))); }
// With a name only that fighter is healed; without one, everybody on the player's side but none of
// the enemies.
CHEAT("Heal", "[NAME]") {
  if (words.Any()) {
    auto& fighter = TheFight::Find(words.Text("name"));
    fighter.MyLifeModule->Reset();
    return;
  }
  for (AbstractFighter* fighter : TheFight::Running().GetFighters(true)) fighter->MyLifeModule->Reset();
}
// The "+100" button of the fight's page runs this without a number, so the default has to stay 100
// for its label to hold.
CHEAT("Skill points", "[NUMBER]") {
  TheFight::Running().skillPointsManagerPlayer->AddSkillPoints(words.Number("number", 1, 999, 100), false);
}
CHEAT("Enemy's skill points", "[NUMBER]") {
  TheFight::Running().skillPointsManagerEnemy->AddSkillPoints(words.Number("number", 1, 999, 100), false);
}
// The buttons for speeds pass the names of CombatTimeControllerStates, which are the same words
// that are read here.
CHEAT("Speed", "NORMAL|X2|TACTIC_VIEW|PAUSE") {
  TheFight::Running().CombatTimeController->ChangeToState(words.Of<CombatTimeControllerStates>("speed"), true);
}
CHEAT("Leave the fight", "") {
  Panel::CloseAll();
  TheFight::Running().Exit(EXIT_REASON::MATCH_ENDED);
}

// The fight at a glance, with what decides it.
class QevDebugHud {
 public:
  // The getters and actions of these rows ask for the running fight again instead of keeping
  // "fight", because a row can be used after that fight is over. Only what is laid out here, such
  // as the title and "Resume" or "Pause", is fixed when the rows are built.
  static std::vector<Panel::Row> Rows() {
    CombatManager& fight = TheFight::Running();
    std::vector<Panel::Row> rows{
        {fight.Match ? fight.Match->name : "Fight",
         {},
         {{"Win", InstantWin, "InstantWin"}, {"Lose", InstantLose, "InstantLose"}, {"Retry", Retry}, {"Exit", Exit}}},
        Panel::Switch(
            "Grid", "showGridToggle", [] { return TheFight::Running().Arena.Grid->showGrid; }, ShowGrid),
        Panel::Switch(
            "Place enemies", "placeEnemies", [] { return !TheFight::Running().placeFighterState.isPlayer; },
            PlaceEnemies),
        {"Fight", {}, {{IsPaused() ? "Resume" : "Pause", PauseGame, "pauseButton"}, {"How it ends", [] {
                                                                                       Cheats::Must("How it ends");
                                                                                     }}}}};
    AddSpeeds(rows);
    if (hidesSkillsIn != &fight) AddSkills(rows);
    // The switch is on while the skills are shown, so turning it on empties the reference and
    // turning it off stores the running fight.
    rows.push_back(Panel::Switch(
        "Skill points and timers", "hideSkillsButton", [] { return hidesSkillsIn != &TheFight::Running(); },
        [](bool on) { hidesSkillsIn = on ? nullptr : &TheFight::Running(); }));
    // The list can hold targets of other kinds; the cast leaves only fighters.
    for (ITurnTarget* target : fight.Arena.TurnsManager->GetListOfTurnTargets())
      if (auto* fighter = dynamic_cast<AbstractFighter*>(target)) rows.push_back(TurnTarget(*fighter));
    return rows;
  }

 private:
  static inline Ref<CombatManager> hidesSkillsIn;  // the next fight shows them again

  static bool IsPaused() {
    return TheFight::Running().CombatTimeController->GetCurrentState() == CombatTimeControllerStates::PAUSE;
  }
  static void InstantWin() { End(false); }
  static void InstantLose() { End(true); }
  // Kept in sight, it stays for the next round only.
  static void End(bool isPlayer) {
    // When Strike throws, because the fight cannot begin for instance, the lines below are not
    // reached and the page in sight stays.
    Strike(isPlayer);
    DraggableGUI* hud = DraggableGUI::Find(*Panel::Find("Fight"));
    if (hud && !TheFight::Running().ThereAreMoreRounds(true)) hud->object->Destroy();
  }
  static void Retry() { Cheats::Must("Fight again"); }
  static void Exit() { Cheats::Must("Leave the fight"); }
  static void ShowGrid(bool on) {
    // "Cells" only toggles. Run when the grid already is as wished, it would turn it the wrong
    // way.
    if (on != TheFight::Running().Arena.Grid->showGrid) Cheats::Must("Cells");
  }
  // Whoever is placed meanwhile joins the other side.
  static void PlaceEnemies(bool on) {
    CombatManager& fight = TheFight::Running();
    // Outside these two states nobody is being placed, and the switch changes nothing. "On" means
    // the enemies' side, hence the negation.
    if (fight.IsIn(fight.placeFighterState) || fight.IsIn(fight.idleState)) fight.placeFighterState.isPlayer = !on;
  }
  static void PauseGame() { TheFight::Running().TogglePause(!IsPaused()); }
  static void AddPlayerPoints() { Cheats::Must("Skill points"); }
  static void AddEnemyPoints() { Cheats::Must("Enemy's skill points"); }

  static void AddSpeeds(std::vector<Panel::Row>& rows) {
    Panel::Row row{"Speed"};
    for (auto& [name, speed] : TypeOf<CombatTimeControllerStates>().names)
      row.buttons.push_back({name, [name = name] { Cheats::Must("Speed", {name}); }});
    rows.push_back(row);
  }

  // "07.00": as many steps are left until the side's skills are looked at.
  static std::string Timer(int counter) { return (counter < 10 ? "0" : "") + std::to_string(counter) + ".00"; }
  // When each reason to use a skill is looked at next.
  static void AddTriggers(std::vector<Panel::Row>& rows, bool isPlayer) {
    // The row keeps the trigger and not its ticks. They are looked up again whenever the value is
    // asked for, and a trigger that has no date any more shows "none".
    for (auto& [trigger, ticks] : TheFight::Running().skillsAIDirector->GetTriggerDates(isPlayer))
      rows.push_back(Panel::Shows(EnumName(trigger), [isPlayer, trigger = trigger] {
        for (auto& [other, ticks] : TheFight::Running().skillsAIDirector->GetTriggerDates(isPlayer))
          if (other == trigger) return "Ticks: " + std::to_string(ticks);
        return std::string("none");
      }));
  }
  static void AddSkills(std::vector<Panel::Row>& rows) {
    // Takes a pointer to the member, so that one helper serves both sides and still reads the
    // points from whichever fight runs when the value is asked for.
    auto points = [](auto member) {
      return [member] { return std::to_string((TheFight::Running().*member)->SkillPoints); };
    };
    rows.push_back({.label = "Your skill points",
                    .value = points(&CombatManager::skillPointsManagerPlayer),
                    .buttons = {{"+100", AddPlayerPoints, "addPlayerPoints"}},
                    .name = "playerPoints"});
    rows.push_back({.label = "The enemy's",
                    .value = points(&CombatManager::skillPointsManagerEnemy),
                    .buttons = {{"+100", AddEnemyPoints, "addEnemyPoints"}},
                    .name = "enemyPoints"});
    auto ai = []() -> SkillsAIDirector& { return *TheFight::Running().skillsAIDirector; };  // rows outlive the fight
    // In the director's terms the player is the attacker, which is why his row reads attackerTimer
    // and the enemy's row further down reads defenderTimer.
    rows.push_back(Panel::Shows(
        "Your skills by themselves", [ai] { return Timer(int(ai().attackerTimer.Counter)); }, "playerSkillsTimer"));
    AddTriggers(rows, true);
    rows.push_back(Panel::Shows(
        "The enemy's", [ai] { return Timer(int(ai().defenderTimer.Counter)); }, "enemySkillsTimer"));
    AddTriggers(rows, false);
  }

  // In the order of play; whose step it is has a green bar.
  static Panel::Row TurnTarget(AbstractFighter& fighter) {
    // The row may outlive the fighter. The reference is tested at each use: the value then says
    // "gone" and the buttons do nothing.
    Ref<AbstractFighter> who = fighter;
    return {.label = TheFight::NameOf(fighter) + (fighter.IsPlayer() ? "" : ", enemy"),
            .value =
                [who] {
                  if (!who) return std::string("gone");
                  // Rounded up, so that somebody with 0.4% of his life left shows 1% and not 0%.
                  return std::to_string(int(std::ceil(who->MyLifeModule->GetPercentage() * 100))) + "%";
                },
            .buttons = {{"Heal",
                         [who] {
                           if (who) who->MyLifeModule->Reset();
                         }},
                        {"Kill",
                         [who] {
                           if (who) Kill(*who);
                         }}},
            .name = "turnTargetTemplate",
            .progress =
                [who] {
                  // Compared as ITurnTarget, the type in which the turns manager keeps whose step
                  // it is.
                  bool isOnTurn =
                      who && TheFight::Running().Arena.TurnsManager->StepTarget == static_cast<ITurnTarget*>(who);
                  return isOnTurn ? 1.0f : 0.0f;
                }};
  }
};
// End looks the panel up under this name, so the two must be changed together.
const Panel::Entry fightHud{"Fight", QevDebugHud::Rows};
}  // namespace
