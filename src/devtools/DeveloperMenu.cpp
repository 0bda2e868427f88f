#include "devtools/DeveloperMenu.h"

#include <iomanip>
#include <set>
#include <sstream>

#include "core/DeveloperMode.h"
#include "core/scenes/SceneSignals.h"
#include "data/storage/SaveGameManager.h"
#include "devtools/Cheats.h"
#include "devtools/ClientPreset.h"
#include "devtools/DeveloperPane.h"
#include "devtools/DeveloperWindow.h"
#include "devtools/ThePlayer.h"
#include "engine/base/log.h"
#include "engine/files/more_assets.h"
#include "engine/files/preferences.h"
#include "engine/input/input.h"
#include "flow/GameFSM.h"
#include "rules/league/LeagueReplays.h"
#include "rules/matches/CombatManager.h"
#include "rules/matches/MatchBook.h"
#include "rules/matches/factory/MatchResults.h"
#include "windows/common/news/RateWindow.h"

DESCRIBE(DeveloperMenu) { type.Base<Component>(); }

// Players' builds have neither this room nor what it reads.
static const bool hasOwnAssets = (Assets::AddBeside("assets-for-developers"), true);

namespace {
std::shared_ptr<MatchSnapshot> fightAsItBegan;

std::shared_ptr<MatchSnapshot> CopyOf(const MatchSnapshot& match) {
  // Of its own kind: a challenge of the map has more to it.
  std::shared_ptr<MatchSnapshot> copy(static_cast<MatchSnapshot*>(match.GetType().create().release()));
  CopyFields(match.GetType(), copy->Start(), match.Start());
  return copy;
}
}  // namespace

std::shared_ptr<MatchSnapshot> DeveloperMenu::FightAsItBegan() {
  return fightAsItBegan ? CopyOf(*fightAsItBegan) : nullptr;
}

void DeveloperMenu::OnCreate() {
  if (!GameFSM::Instance) return;  // an arena alone
  if (!Preferences::GetInt("EnableSaveGame", 1)) SaveGameManager::Instance->Deactivate();
  Invitation::waitsForDays = Preferences::GetInt("RequestsWait", 1) != 0;
  if (Preferences::Has("EnableTutorial"))
    GameFSM::Instance->enableTutorial = Preferences::GetInt("EnableTutorial") != 0;
  CombatManager::OnAllEnemiesInitialized.Add(this, [](CombatManager& combat) {
    if (auto* book = combat.Get<MatchBook>()) book->recordsAlways = true;
    fightAsItBegan = combat.IsReplayAvailable() ? nullptr : CopyOf(*combat.Arena.MatchSnapshot);
    if (fightAsItBegan) fightAsItBegan->costs.clear();
  });
  MatchResults::OnMatchProcessed.Add(this, [](const MatchResult& result) { LeagueReplays::Keep(result, LAST_FIGHT); });
  SceneSignals::SceneInitialized.Add(this, [this](const UserInfo&) {
    auto* preset = Assets::Load<DeveloperAutoConfigGameDataOptions>("Developer/ClientBuild");
    if (!preset || !preset->useBuildCustomDataOptions) return;
    GameFSM::Instance->enableTutorial = preset->enableTutorials;
    if (!GameFSM::Instance->FirstExecution) return;
    After(0.5f, [] {
      if (std::string why = Cheats::Do("Client build"); !why.empty()) Log::Error("[ERROR] No client build: {0}", why);
    });
  });
}

void DeveloperMenu::OnLateFrame() {
  if (!Input::Get().Take(GetClock(), Key::F1)) return;
  auto& window = QevWindow::Of<DeveloperWindow>();
  if (window.IsOpened())
    window.Close(true);
  else
    window.Open();
}

namespace {
constexpr size_t PANELS_IN_A_ROW = 5;

// As a script writes them.
std::vector<std::string> SplitWords(const std::string& text) {
  std::vector<std::string> words;
  std::istringstream in(text);
  for (std::string word; in >> std::quoted(word);) words.push_back(word);
  return words;
}

Panel::Row CheatRow(const Cheats::Entry& cheat) {
  auto words = std::make_shared<std::string>();
  Panel::Row row{cheat.name};
  if (!cheat.words.empty()) row.write = [words](const std::string& written) { *words = written; };
  row.hint = cheat.words;
  row.buttons = {{"Do", [name = cheat.name, words] { Cheats::Must(name, SplitWords(*words)); }}};
  return row;
}

Panel::Button Does(const char* cheat) {
  return {cheat, [cheat] { Cheats::Must(cheat); }};
}

Panel::Button Does(const char* label, const char* cheat, std::vector<std::string> words) {
  return {label, [=] { Cheats::Must(cheat, words); }};
}

struct Chapter {
  const char* about;
  std::vector<std::string> panels;
};
const Chapter CHAPTERS[] = {
    {"Player", {"Player", "Resources", "Orbs", "Consumables", "Chests"}},
    {"School", {"Gladiators", "New gladiator", "Classes and heroes"}},
    {"Progress", {"Missions", "Tutorials", "Season pass", "Achievements", "Work under way"}},
    {"Fights", {"Fight", "Practice fight", "Opponents", "Defences"}},
    {"Online", {"League", "Clan chest", "Clan war", "Messages", "Server"}},
    {"Chance", {"Loot tables", "Statues", "Curve"}},
    {"Art", {"Weapons", "Looks", "Effects", "Banner", "Tooltips"}},
    {"Records", {"Records", "Saves", "Log", "Bytes"}},
    {"Others", {"Test users", "Staff"}},
};

Panel::Button Opens(const Panel& panel) {
  return {panel.title, [title = panel.title] { Panel::Open(*Panel::Find(title)); }};
}

void AddPanels(std::vector<Panel::Row>& rows) {
  std::set<std::string> named{"Menu"};
  for (const Chapter& chapter : CHAPTERS) {
    rows.push_back({chapter.about});
    for (const std::string& title : chapter.panels) {
      named.insert(title);
      if (const Panel* panel = Panel::Find(title)) rows.back().buttons.push_back(Opens(*panel));
    }
  }
  for (const Panel& panel : Panel::All()) {
    if (named.contains(panel.title)) continue;
    if (rows.back().buttons.size() >= PANELS_IN_A_ROW) rows.push_back({""});
    rows.back().buttons.push_back(Opens(panel));
  }
}

std::string AboutCity() {
  const GameData& game = ThePlayer::Game();
  const UserInfo& user = ThePlayer::User();
  return Log::Fill(
      "City Level {0}  City XP {1}  HQ Level {2}  Buildings: {3}  Fighters: {4}",
      {std::to_string(user.GetLevel() + 1), std::to_string(user.GetXp()), std::to_string(game.GetHqLevel()),
       std::to_string(game.buildings.size()), std::to_string(game.fighters.size())});
}

PANEL("Menu") {
  std::vector<Panel::Row> rows{{CurrentGame::User() ? CurrentGame::User()->GetUserName() : "Nobody", AboutCity},
                               {"Go to",
                                {},
                                {Does("City", "Go to city", {}), Does("Map", "Go to map", {}), Does("Developer scene"),
                                 Does("Splash"), Does("Restart")}},
                               {"At once",
                                {},
                                {Does("Save"), Does("10,000 hard coins", "Give", {"HARD_COIN", "10000"}),
                                 Does("An hour later", "Time", {"1"}), Does("A day later", "Time", {"24"})}}};
  AddPanels(rows);
  for (auto& [name, cheat] : Cheats::All()) rows.push_back(CheatRow(cheat));
  return rows;
}

CHEAT("Splash", "") { GameFSM::Instance->startUp.RestartGame("Splash"); }

CHEAT("Menu", "[PANEL]") {
  std::string title = words.Text("panel", "Menu");
  const Panel* panel = Panel::Find(title);
  if (!panel) throw Cheats::Fault{"there is no panel \"" + title + "\""};
  auto& window = QevWindow::Of<DeveloperWindow>();
  window.Forget();
  window.Open();
  if (title != "Menu") window.Show(*panel);
}

CHEAT("Keep in sight", "PANEL") {
  std::string title = words.Text("panel");
  const Panel* panel = Panel::Find(title);
  if (!panel) throw Cheats::Fault{"there is no panel \"" + title + "\""};
  DeveloperPane::Pin(*panel);
}

// As players see it, with nothing of the tools in the picture.
CHEAT("Video mode", "") {
  DeveloperPane::areHidden = true;
  DeveloperMode::HomeScene().clear();
  GameFSM::Instance->startUp.RestartGame("Splash");
}
}  // namespace
