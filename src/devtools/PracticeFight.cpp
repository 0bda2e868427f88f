// A fight against copies of the player's own gladiators, on any ground. It costs nothing and brings nothing.
#include "core/scenes/SceneSignals.h"
#include "devtools/DeveloperMenu.h"
#include "devtools/DevelopmentMatch.h"
#include "devtools/Panel.h"
#include "devtools/ThePlayer.h"
#include "engine/files/assets.h"
#include "flow/SceneOperations.h"
#include "rules/fight/ScenarioTrapPreset.h"
#include "rules/league/LeagueReplays.h"

namespace {
// Lets the player put together a practice fight and start it, and offers two other ways into a
// fight. The choices gather in one Practice object that TheNext keeps until the program ends, so
// they outlast the page. Buttons change that object, and "Begin" hands it to Fight, which looks up
// the gladiators and asks for the combat scene. The two cheats don't use these choices; they raise
// scene signals instead.
constexpr size_t MOST_OPPONENTS = 3;
constexpr const char* ARENAS[] = {"Battle_Arena_1",       "Battle_Arena_Grass",  "Battle_Arena_Desert",
                                  "Battle_Arena_Frost",   "Battle_Arena_Temple", "Battle_Arena_Coliseum",
                                  "Battle_Arena_Harbour", "Battle_Arena_Camp"};

struct Practice {
  std::string arena = ARENAS[0];
  // Null means no traps, and the page then shows "None".
  ScenarioTrapPreset* traps = nullptr;
  // Ids and not pointers, so a gladiator who has left since he was chosen does no harm: Fight
  // finds nobody and leaves him out.
  std::vector<std::string> opponents;  // by their ids
  bool inRounds = false;
};
Practice& TheNext() {
  static Practice practice;
  return practice;
}

void Fight(const Practice& practice) {
  std::vector<std::shared_ptr<FighterData>> opponents;
  for (const std::string& id : practice.opponents)
    if (auto own = ThePlayer::Game().GetFighter(id)) opponents.push_back(own);
  const DevelopmentMatch& match = DevelopmentMatch::Find(practice.inRounds ? "Rounds" : "Default");
  // False means that the change of scene was not accepted; the choices are kept and "Begin" can be
  // pressed again.
  if (!SceneOperations::GoToCombatScene(match.GenerateDummyMatch(practice.arena, practice.traps, opponents)))
    throw Cheats::Fault{"another scene is on its way"};
}

void Switch(const std::string& fighter) {
  auto& chosen = TheNext().opponents;
  // Taking one out comes before the limit is tested, so that a full team of three can still be
  // changed. Only a fourth, new id is refused.
  if (std::erase(chosen, fighter)) return;
  if (chosen.size() >= MOST_OPPONENTS) throw Cheats::Fault{"MAX QUANTITY OF FIGHTERS REACHED"};
  chosen.push_back(fighter);
}

PANEL("Practice fight") {
  std::vector<Panel::Row> rows{{"Arena", [] { return TheNext().arena; }, {}},
                               {"Traps",
                                [] { return TheNext().traps ? TheNext().traps->name : std::string("None"); },
                                {{"None", [] { TheNext().traps = nullptr; }}}}};
  // rows[0] and rows[1] are the arena and the traps from the list above; their order there matters
  // to these lines.
  rows[0].buttons = {{"Other", [] {
                        Panel::Choose("Arena", {std::begin(ARENAS), std::end(ARENAS)},
                                      [](const std::string& arena) { TheNext().arena = arena; });
                      }}};
  for (ScenarioTrapPreset* traps : Assets::LoadAll<ScenarioTrapPreset>("Matches/Traps"))
    if (traps->name != "No Traps") rows[1].buttons.push_back({traps->name, [traps] { TheNext().traps = traps; }});
  rows.push_back({"Fight",
                  [] { return std::to_string(TheNext().opponents.size()) + " opponents"; },
                  {{TheNext().inRounds ? "One round" : "In rounds", [] { TheNext().inRounds ^= true; }},
                   {"Last one again", [] { Cheats::Must("Last fight again"); }},
                   {"Begin", [] { Fight(TheNext()); }}}});
  for (auto& fighter : ThePlayer::Game().fighters)
    rows.push_back({fighter->name,
                    [id = fighter->id] {
                      auto& chosen = TheNext().opponents;
                      return std::string(std::find(chosen.begin(), chosen.end(), id) == chosen.end() ? "" : "opponent");
                    },
                    {{"Switch", [id = fighter->id] { Switch(id); }}}});
  return rows;
}

// In this start or an earlier one.
CHEAT("Last fight again", "") {
  ThePlayer::Game();
  auto last = LeagueReplays::Load(DeveloperMenu::LAST_FIGHT);
  // Load may come back with nothing, and the signal must not be raised with an empty replay.
  if (!last) throw Cheats::Fault{"no fight has been recorded yet"};
  SceneSignals::WantsReplay.Raise(last);
}

// Against the player with that id, as the league would have it.
CHEAT("Attack player", "PLAYER") {
  ThePlayer::Game();
  // Only raises the signal; the id is passed on as it was typed.
  SceneSignals::WantsOpponent.Raise({"League", MatchDifficulties::NORMAL, words.Text("player"), "", true});
}
}  // namespace
