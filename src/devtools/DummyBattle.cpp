// A fight against copies of the player's own gladiators, on any ground. Nothing is paid; experience and wounds count as
// after any other, and rounds bring what those of a challenge do.
#include "core/scenes/SceneSignals.h"
#include "data/enums/MatchDifficulties.h"
#include "data/storage/LocalSaveGame.h"
#include "devtools/DeveloperMenu.h"
#include "devtools/DevelopmentMatch.h"
#include "devtools/FighterDeveloperWindow.h"
#include "devtools/Stand.h"
#include "devtools/ThePlayer.h"
#include "engine/base/plain_text.h"
#include "engine/files/assets.h"
#include "engine/render/scenery_view.h"
#include "flow/SceneOperations.h"
#include "rules/fight/ScenarioTrapPreset.h"
#include "rules/league/LeagueReplays.h"
#include "rules/rivals/OtherPlayer.h"
#include "windows/common/popups/ErrorMessageManager.h"

namespace {
constexpr size_t MOST_OPPONENTS = 3;
// The first is the default of a new Practice. Each name serves twice: as the ground of the match
// and, behind "scenes/", as the template that ShowScene draws.
constexpr const char* ARENAS[] = {"Battle_Arena_1",       "Battle_Arena_Grass",  "Battle_Arena_Desert",
                                  "Battle_Arena_Frost",   "Battle_Arena_Temple", "Battle_Arena_Coliseum",
                                  "Battle_Arena_Harbour", "Battle_Arena_Camp"};

struct Practice {
  std::string arena = ARENAS[0];
  // Null stands for the choice "None".
  ScenarioTrapPreset* traps = nullptr;
  // Ids and not pointers, so that a gladiator who has left can be noticed: Open strikes him off,
  // and Fight passes over him.
  std::vector<std::string> opponents;  // by their ids
  bool inRounds = false;
};
// The one set of choices that the rows, the picture and the fight all share. It lasts from one
// opening of the panel to the next until something resets it.
Practice& TheNext() {
  static Practice practice;
  return practice;
}

void Fight(const Practice& practice) {
  std::vector<std::shared_ptr<FighterData>> opponents;
  for (const std::string& id : practice.opponents)
    if (auto own = ThePlayer::Game().GetFighter(id)) opponents.push_back(own);
  // The switch for rounds does nothing but choose between these two matches by name.
  const DevelopmentMatch& match = DevelopmentMatch::Find(practice.inRounds ? "Rounds" : "Default");
  // A refusal becomes a Fault. In ToCombatButtonClicked this leaves before the choices are
  // cleared, so they can be tried again.
  if (!SceneOperations::GoToCombatScene(match.GenerateDummyMatch(practice.arena, practice.traps, opponents)))
    throw Cheats::Fault{"another scene is on its way"};
}

// A gladiator of the player, whose copy may stand on the other side.
struct DummyBattleDevelopmentFighterInfo {
  std::shared_ptr<FighterData> fighter;

  bool IsSelected() const {
    auto& chosen = TheNext().opponents;
    return std::find(chosen.begin(), chosen.end(), fighter->id) != chosen.end();
  }
  static bool CanBeSelected() { return TheNext().opponents.size() < MOST_OPPONENTS; }
  void Toggle() const {
    auto& chosen = TheNext().opponents;
    // Whoever was chosen is taken off, and that is all. This comes before the check for room, as
    // otherwise nobody could be unselected once three are chosen.
    if (std::erase(chosen, fighter->id)) return;
    if (!CanBeSelected()) {
      // The message is for the screen; the Fault below ends the deed for whoever called it, before
      // the fourth id is added.
      ErrorMessageManager::Instance().ShowError("MAX QUANTITY OF FIGHTERS REACHED");
      throw Cheats::Fault{"MAX QUANTITY OF FIGHTERS REACHED"};
    }
    chosen.push_back(fighter->id);
  }
  Panel::Row Row() const {
    return {.label = FighterDeveloperWindow::NameOf(*fighter),
            .value = [power = fighter->power] { return "Power " + std::to_string(power); },
            .buttons = {{IsSelected() ? "Unselect" : "Select", [own = *this] { own.Toggle(); }, "selectableButton"}},
            .picture = FighterDeveloperWindow::PictureOf(fighter),
            .name = "nameText",
            .progress = [own = *this] { return own.IsSelected() ? 1.0f : 0.0f; },
            .fill = "saffron"};
  }
};

struct DummyBattleDevelopmentWindow {
  static std::vector<std::string> TrapNames() {
    std::vector<std::string> names{"None"};
    for (const ScenarioTrapPreset* traps : TrapPresets()) names.push_back(traps->name);
    return names;
  }
  static std::vector<ScenarioTrapPreset*> TrapPresets() {
    auto all = Assets::LoadAll<ScenarioTrapPreset>("Matches/Traps");
    // The preset that means no traps is dropped, because TrapNames offers "None" for it and null
    // does the same work.
    std::erase_if(all, [](const ScenarioTrapPreset* traps) { return traps->name == "No Traps"; });
    return all;
  }
  static void SceneDropdownChanged(const std::string& arena) { TheNext().arena = arena; }
  static void TrapsDropdownChanged(const std::string& name) {
    // Cleared first, so "None" or a name that no preset bears leaves the ground without traps.
    TheNext().traps = nullptr;
    for (ScenarioTrapPreset* traps : TrapPresets())
      if (traps->name == name) TheNext().traps = traps;
  }
  static void ToCombatButtonClicked() {
    DeveloperMenu::ConfigureGameFSMBeforeExitting();
    Fight(TheNext());
    // Reached only when the fight is on its way. It clears everything, the switch for rounds too,
    // whereas the last function of the entry below keeps that switch.
    TheNext() = {};
  }
  static void ToLastCombatReplayClicked() { Cheats::Must("Last fight again"); }

  static std::vector<Panel::Row> Open() {
    const GameData& game = ThePlayer::Game();
    // Otherwise a missing gladiator would go on filling one of the three places, with no row left
    // to unselect him.
    std::erase_if(TheNext().opponents, [&](const std::string& id) { return !game.GetFighter(id); });  // who has left
    std::vector<Panel::Row> rows{
        Panel::Choice(
            "Arena", "sceneDropdown", [] { return TheNext().arena; },
            [] { return std::vector<std::string>(std::begin(ARENAS), std::end(ARENAS)); }, SceneDropdownChanged),
        Panel::Choice(
            "Traps", "trapsDropdown", [] { return TheNext().traps ? TheNext().traps->name : std::string("None"); },
            TrapNames, TrapsDropdownChanged),
        Panel::Switch(
            "In rounds", "m_roundCombat", [] { return TheNext().inRounds; }, [](bool on) { TheNext().inRounds = on; }),
        {"Battle",
         [] { return Counted(TheNext().opponents.size(), "opponent"); },
         {{"To combat", ToCombatButtonClicked, "toCombatButton"}}}};
    // Must come before the gladiators' rows are added, since the button belongs to the "Battle"
    // row, which is the last one only until then.
    if (SaveFiles::Exists(DeveloperMenu::LAST_FIGHT, ConversionMode::CompressedAndEncrypted))
      rows.back().buttons.push_back({"Last combat replay", ToLastCombatReplayClicked, "lastCombatReplayButton"});
    for (auto& fighter : game.fighters) rows.push_back(DummyBattleDevelopmentFighterInfo{fighter}.Row());
    return rows;
  }
  static void ShowScene(Image& sceneImage) {
    // An arena without a SceneryView in its template simply leaves the picture as it is.
    if (auto* land = Assets::Template("scenes/" + TheNext().arena)->GetInChildren<SceneryView>(true))
      Stand::ShowLand(sceneImage, land->scenery);
  }
};
const Panel::Entry dummyBattle{"Dummy battle", DummyBattleDevelopmentWindow::Open,
                               DummyBattleDevelopmentWindow::ShowScene,
                               [] { TheNext() = {.inRounds = TheNext().inRounds}; }};

// In this start or an earlier one.
CHEAT("Last fight again", "") {
  ThePlayer::Game();
  auto last = LeagueReplays::Load(DeveloperMenu::LAST_FIGHT);
  if (!last) throw Cheats::Fault{"no fight has been recorded yet"};
  SceneSignals::WantsReplay.Raise(last);
}

// Against the player with that id and nobody else, at no difficulty of the league. His save has the same id.
CHEAT("Attack player", "PLAYER") {
  ThePlayer::Game();
  std::string id = words.Text("player");
  if (id.empty()) throw Cheats::Fault{"whom? His id is missing"};
  // The id is copied into the answer, which may come after the command has ended and its words are
  // gone.
  OtherPlayer::Load(id, [id](const std::shared_ptr<GrownPlayer>& player) {
    if (!player) return Panel::Tell("Nobody with the id " + id + " can be attacked");
    SceneSignals::WantsOpponent.Raise({"League", MatchDifficulties::NONE, id, id, true});
  });
}
}  // namespace
