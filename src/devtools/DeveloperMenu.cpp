/*
 * Holds the developer's switches for saving and tutorials, and builds the menu that F1 opens from
 * the registered panels and cheats. The switches are read from the preferences when the component
 * is made; a button that flips one stores it and hands it to the running game through
 * ConfigureGameFSMBeforeExitting, which the ways to the city and the world map call too, before
 * they change the scene. Besides this, a snapshot of each fight is kept from the moment its
 * enemies are ready, so that FightAsItBegan can hand out copies for a repeat, and the replay of
 * each processed match is stored.
 */
#include "devtools/DeveloperMenu.h"

#include <iomanip>
#include <set>
#include <sstream>

#include "core/scenes/SceneSignals.h"
#include "data/player/DeveloperMode.h"
#include "data/storage/GameFile.h"
#include "data/storage/LocalSaveGame.h"
#include "data/storage/SaveGameManager.h"
#include "data/storage/SaveSoon.h"
#include "devtools/Cheats.h"
#include "devtools/DeveloperWindow.h"
#include "devtools/DraggableGUI.h"
#include "devtools/ThePlayer.h"
#include "engine/base/log.h"
#include "engine/files/files.h"
#include "engine/files/more_assets.h"
#include "engine/files/preferences.h"
#include "engine/input/input.h"
#include "engine/world/stage_rest.h"
#include "flow/GameFSM.h"
#include "flow/SceneOperations.h"
#include "rules/league/LeagueReplays.h"
#include "rules/matches/CombatManager.h"
#include "rules/matches/MatchBook.h"
#include "rules/matches/factory/MatchResults.h"

DESCRIBE(DeveloperMenu) { type.Base<Component>(); }

// Players' builds have neither this room nor what it reads.
static const bool hasOwnAssets = (Assets::AddBeside("assets-for-developers"), true);

namespace {
// Null before the first fight and after a replay has been opened, so whoever asks for it must be
// ready to get nothing.
std::shared_ptr<MatchSnapshot> fightAsItBegan;

std::shared_ptr<MatchSnapshot> CopyOf(const MatchSnapshot& match) {
  // Of its own kind: a challenge of the map has more to it.
  std::shared_ptr<MatchSnapshot> copy(static_cast<MatchSnapshot*>(match.GetType().create().release()));
  // The type found at run time both made the new object and guides the copying, so source and
  // target are laid out alike.
  CopyFields(match.GetType(), copy->Start(), match.Start());
  return copy;
}
}  // namespace

// Gives a new copy each time, so a repeated fight that changes its snapshot leaves the kept one as
// it was.
std::shared_ptr<MatchSnapshot> DeveloperMenu::FightAsItBegan() {
  return fightAsItBegan ? CopyOf(*fightAsItBegan) : nullptr;
}

// Copes without a SaveGameManager, but needs a GameFSM.
void DeveloperMenu::ConfigureGameFSMBeforeExitting() {
  if (SaveGameManager* saves = SaveGameManager::Instance) SaveGameEnabled ? saves->Activate() : saves->Deactivate();
  GameFSM::Instance->enableTutorial = TutorialEnabled;
}
void DeveloperMenu::ToCity() {
  ConfigureGameFSMBeforeExitting();
  SceneOperations::GoToCityScene();
}
void DeveloperMenu::ToWorldMap() {
  ConfigureGameFSMBeforeExitting();
  SceneOperations::GoToMapScene();
}
void DeveloperMenu::ToSplash() { GameFSM::Instance->startUp.RestartGame("Splash"); }
void DeveloperMenu::SaveGame() {
  if (!SaveGameManager::Instance->IsActive()) throw Cheats::Fault{"saving is switched off"};
  SaveAndUploadSoon();
}
void DeveloperMenu::ConfirmationMessage(const std::string& text) { Panel::Tell(text); }

// The running game goes on with what it holds, and saves no more.
void DeveloperMenu::DeleteLocalSavegames() {
  SaveGameEnabled = false;  // until the next start: the menu's ways to other scenes hand it to the game
  // Switched off before anything is deleted, or a save could put the files back.
  SaveGameManager::Instance->Deactivate();
  // The two switches of the menu go as well, so the next start finds saving on again, by the
  // default in OnCreate.
  Preferences::DeleteAll();
  Files::Delete(GameFile::Path());
  for (const char* record : {"GameData", "UserLocalData", "TaskManager", "Missions", "UserAnalyticsData"})
    SaveFiles::Delete(record, false);
}

void DeveloperMenu::OnCreate() {
  if (!GameFSM::Instance) return;  // an arena alone
  // Saving is on unless something else was stored; for tutorials, the game's own setting counts
  // where none is stored.
  SaveGameEnabled = Preferences::GetInt("EnableSaveGame", 1) == 1;
  TutorialEnabled = Preferences::GetInt("EnableTutorial", GameFSM::Instance->enableTutorial) == 1;
  // Only ever switches saving off here; if the switch is on, the manager is left in the state it
  // is in.
  if (!SaveGameEnabled) SaveGameManager::Instance->Deactivate();
  GameFSM::Instance->enableTutorial = TutorialEnabled;
  CombatManager::OnAllEnemiesInitialized.Add(this, [](CombatManager& combat) {
    if (auto* book = combat.Get<MatchBook>()) book->recordsAlways = true;
    // A replay clears the kept fight instead of becoming one. The copy has to be made now, before
    // the fight can change its snapshot.
    fightAsItBegan = combat.IsReplayAvailable() ? nullptr : CopyOf(*combat.Arena.MatchSnapshot);
    // Only the copy loses its costs; the fight that is about to run keeps its own.
    if (fightAsItBegan) fightAsItBegan->costs.clear();
  });
  MatchResults::OnMatchProcessed.Add(this, [](const MatchResult& result) { LeagueReplays::Keep(result, LAST_FIGHT); });
}

namespace {
// What its buttons have opened goes first, unless it refuses, as while the server is asked.
DeveloperWindow& OnTop() {
  auto& window = QevWindow::Of<DeveloperWindow>();
  QevWindow *over, *last = nullptr;
  // Closes one window after another until nothing covers the menu. If the window on top is the
  // same as in the round before, it has refused to close, and without this test the loop would
  // never end.
  for (; window.IsCovered() && (over = QevWindow::GetCurrentOpenedWindow()) && over != last; last = over)
    over->Close(false);
  return window;
}

void SlowTheFight(const CombatManager& fight) {
  // Only speed is a reference, so assigning to it changes the stage itself; most is a plain copy.
  float &speed = StageRest::Speed(), most = fight.defaultTimeScale;
  // Mirrors the speed within its range, so that each press swaps fast and slow. With a default of
  // 1, the speed 1 becomes 0 and is raised to 0.1, the next press gives 0.9, and the one after 0.1
  // again. The lower bound keeps the fight from standing still.
  speed = std::clamp(most - speed, 0.1f, most);
}
}  // namespace

void DeveloperMenu::OnLateFrame() {
  CombatManager* fight = CombatManager::Instance;
  if (fight && fight->IsInCombat() && Input::Get().WasPressed(GetClock(), Key::Space)) SlowTheFight(*fight);
  if (!Input::Get().Take(GetClock(), Key::F1)) return;
  if (Panel::AreOpen())
    QevWindow::Of<DeveloperWindow>().Close(true);
  else
    OnTop().Open();
}

namespace {
// Holds for the panels that no chapter names; a chapter's own row may be longer.
constexpr size_t PANELS_IN_A_ROW = 5;

// As a script writes them.
std::vector<std::string> SplitWords(const std::string& text) {
  std::vector<std::string> words;
  std::istringstream in(text);
  // std::quoted keeps words in quotation marks together: "Combat log" 5 gives two words with the
  // marks and three without them.
  for (std::string word; in >> std::quoted(word);) words.push_back(word);
  return words;
}

Panel::Row CheatRow(const Cheats::Entry& cheat) {
  // Shared by the two functions below, which live on after this one has returned: one stores what
  // is typed, the other reads it when the button is pressed.
  auto words = std::make_shared<std::string>();
  Panel::Row row{cheat.name};
  // A cheat without words gets no function to write with, as there is nothing to type.
  if (!cheat.words.empty()) row.write = [words](const std::string& written) { *words = written; };
  row.hint = cheat.words;
  row.buttons = {{"Do", [name = cheat.name, words] { Cheats::Must(name, SplitWords(*words)); }}};
  return row;
}

struct Chapter {
  const char* about;
  std::vector<std::string> panels;
};
// Titles must match those of the panels exactly. One that is not found is left out without a
// message, and a panel that is named nowhere here is added after the last chapter.
const Chapter CHAPTERS[] = {
    {"Player", {"Cheats", "Player Debug", "Console", "Resources", "Orbs", "Consumables", "Pending chests"}},
    {"School", {"Gladiators", "New gladiator", "Class unlocks", "Heroes"}},
    {"Progress", {"Season pass", "Achievements", "Missions", "Tutorials", "Work under way"}},
    {"Fights", {"Fight", "Dummy battle", "Opponents", "Event defences"}},
    {"Online", {"League shard", "Clan chest", "Clan chat", "Clan war", "Test users"}},
    {"Chance", {"Loot tables", "Statues", "Generated fighters", "Curve"}},
    {"Art", {"Weapons", "Looks", "Effects", "Banner", "Tooltips"}},
    {"Records", {"Records", "Saves", "Thumbnails Cache", "Combat log", "Log", "Bytes"}},
    {"Staff", {"Staff"}},
};

Panel::Button Opens(const Panel& panel) {
  // Keeps the title and looks the panel up when pressed. The result is used untested, so this is
  // only for panels that are registered.
  return {panel.title, [title = panel.title] { Panel::Open(*Panel::Find(title)); }};
}

void AddPanels(std::vector<Panel::Row>& rows) {
  // These two are never offered as buttons: "Menu" is the panel being built, and "Targeting" is
  // left out as well.
  std::set<std::string> named{"Menu", "Targeting"};
  for (const Chapter& chapter : CHAPTERS) {
    rows.push_back({chapter.about});
    for (const std::string& title : chapter.panels) {
      named.insert(title);
      if (const Panel* panel = Panel::Find(title)) rows.back().buttons.push_back(Opens(*panel));
    }
  }
  for (const Panel& panel : Panel::All()) {
    if (named.contains(panel.title)) continue;
    // The first leftovers join the row of the last chapter: beside the one button of "Staff" there
    // is room for four, then a row without a title begins.
    if (rows.back().buttons.size() >= PANELS_IN_A_ROW) rows.push_back({""});
    rows.back().buttons.push_back(Opens(panel));
  }
}

// The city at a glance.
std::string Status() {
  const GameData& game = ThePlayer::Game();
  const UserInfo& user = ThePlayer::User();
  // The city level is counted from 0 and shown from 1, hence the + 1.
  const std::pair<const char*, int> TEXTS[] = {
      {"City Level {0} ", user.GetLevel() + 1},     {"City XP {0}", user.GetXp()},
      {"HQ Level {0}", game.GetHqLevel()},          {"Buildings: {0}", int(game.buildings.size())},
      {"Fighters: {0}", int(game.fighters.size())},
  };
  std::string all;
  for (auto& [text, number] : TEXTS) all += (all.empty() ? "" : "  ") + Log::Fill(text, {std::to_string(number)});
  return all;
}
std::string Strength() {
  const GameData& game = ThePlayer::Game();
  return Log::Fill("Fame: {0}  ", {std::to_string(ThePlayer::User().GetFame())}) +
         Log::Fill("LootMetaLvl: {0}  ", {std::to_string(game.GetFightersAverageMetalevel())}) +
         Log::Fill("TweakedLootMetaLvl: {0}", {std::to_string(game.GetFightersTweakedMetalevel())});
}

// Kept in the preferences, and taken up again by the next start.
Panel::Button SwitchButton(const char* label, const char* key, bool& flag) {
  // The state is written into the label when the row is made, so only newly built rows show a
  // change. The flag is held by reference and has to outlive the button, as the menu's static
  // switches do.
  return {std::string(label) + (flag ? ": on" : ": off"),
          [key, &flag] {
            flag = !flag;
            Preferences::SetInt(key, flag);
            DeveloperMenu::ConfigureGameFSMBeforeExitting();
          },
          key};
}

// As players see it; what stays in sight otherwise is hidden until the game ends.
void StartVideoMode() {
  DeveloperMenu::VideoMode = true;
  DeveloperMode::HomeScene().clear();
  DeveloperMenu::ToSplash();
}

PANEL("Menu") {
  std::vector<Panel::Row> rows;
  // The menu can be opened before a player is loaded, and these rows need his data. They are
  // assigned and not added, so this has to stay ahead of the other rows.
  if (CurrentGame::gameData && CurrentGame::User())
    rows = {Panel::Shows(CurrentGame::User()->GetUserName(), Status),
            Panel::Shows(GameFSM::Instance->gameVersion, Strength)};
  rows.push_back({"Switches",
                  {},
                  {SwitchButton("Saving", "EnableSaveGame", DeveloperMenu::SaveGameEnabled),
                   SwitchButton("Tutorials", "EnableTutorial", DeveloperMenu::TutorialEnabled)}});
  rows.push_back({"Go to",
                  {},
                  {{"City", DeveloperMenu::ToCity},
                   {"World map", DeveloperMenu::ToWorldMap},
                   {"Splash", DeveloperMenu::ToSplash},
                   {"Developer scene", [] { Cheats::Must("Developer scene"); }},
                   {"Video mode", StartVideoMode}}});
  rows.push_back({"Game", {}, {{"Save", DeveloperMenu::SaveGame}, {"Restart", [] { Cheats::Must("Restart"); }}}});
  AddPanels(rows);
  for (auto& [name, cheat] : Cheats::All()) rows.push_back(CheatRow(cheat));
  return rows;
}

CHEAT("Splash", "") { DeveloperMenu::ToSplash(); }
CHEAT("Video mode", "") { StartVideoMode(); }

// Turns an unknown title into a message for whoever typed it, so the cheats below can use the
// panel without a test.
const Panel& PanelCalled(std::string_view title) {
  const Panel* panel = Panel::Find(std::string(title));
  if (!panel) throw Cheats::Fault{"there is no panel \"" + std::string(title) + "\""};
  return *panel;
}

CHEAT("Menu", "[PANEL]") {
  // Looked up before any window is touched, so a wrong title leaves the screen as it is.
  const Panel& panel = PanelCalled(words.Text("panel", "Menu"));
  auto& window = OnTop();
  window.Forget();
  window.Open();
  // Without a word the title is "Menu", and then no further panel is opened in the window.
  if (panel.title != "Menu") Panel::Open(panel);
}

CHEAT("Keep in sight", "PANEL") { DraggableGUI::FindAndEnable(PanelCalled(words.Text("panel"))); }
}  // namespace
