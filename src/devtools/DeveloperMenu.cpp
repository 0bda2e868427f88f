#include "devtools/DeveloperMenu.h"

#include <iomanip>
#include <sstream>

#include "core/DeveloperMode.h"
#include "core/scenes/SceneSignals.h"
#include "data/storage/SaveGameManager.h"
#include "devtools/Cheats.h"
#include "devtools/ClientPreset.h"
#include "devtools/DeveloperPane.h"
#include "devtools/DeveloperWindow.h"
#include "engine/base/log.h"
#include "engine/files/more_assets.h"
#include "engine/files/preferences.h"
#include "engine/input/input.h"
#include "flow/GameFSM.h"
#include "rules/league/LeagueReplays.h"
#include "rules/matches/CombatManager.h"
#include "rules/matches/MatchBook.h"
#include "rules/matches/factory/MatchResults.h"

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

PANEL("Menu") {
  std::vector<Panel::Row> rows{
      {"", {}, {}, "", {Does("Go to city"), Does("Go to map"), Does("Developer scene"), Does("Restart"), Does("Save")}},
      {""}};
  for (const Panel& panel : Panel::All()) {
    if (panel.title == "Menu") continue;
    if (rows.back().buttons.size() == PANELS_IN_A_ROW) rows.push_back({""});
    rows.back().buttons.push_back({panel.title, [title = panel.title] { Panel::Open(*Panel::Find(title)); }});
  }
  for (auto& [name, cheat] : Cheats::All()) rows.push_back(CheatRow(cheat));
  return rows;
}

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
  GameFSM::Instance->RestartGame("Splash");
}
}  // namespace
