// Short cuts for whoever plays a build to test it, and what belongs to this start of the game.
#include "data/player/DeveloperMode.h"
#include "data/resources/QevResourcesManager.h"
#include "data/storage/SaveGameManager.h"
#include "data/storage/SaveSoon.h"
#include "devtools/DeveloperMenu.h"
#include "devtools/DraggableGUI.h"
#include "devtools/Panel.h"
#include "devtools/ThePlayer.h"
#include "engine/base/figures.h"
#include "engine/base/log.h"
#include "engine/input/keyboard.h"
#include "engine/world/world.h"
#include "flow/GameFSM.h"
#include "rules/clan_wars/ClanWarsManager.h"
#include "services/Services.h"
#include "services/SignIn.h"

namespace {
// What the buttons of the "Console" panel do. Several only run a cheat by its name, so these names
// have to match those under which the cheats are declared.
struct DebugConsoleOptions {
  // The next start knows nothing of it. Other accounts stay.
  static void DeleteAppleID() { Services::Get().signIn.End(SignInKind::Identity); }
  // Gives a text even without a manager, as the panel shows it as a plain value. The date is added
  // only if one is set.
  static std::string GetClanWarState() {
    ClanWarsManager* wars = ClanWarsManager::Instance;
    if (!wars) return "there are no wars";
    DateTime next = wars->NextWar();
    return EnumName(wars->GetState()) + (next.IsSet() ? ", next war from " + next.Format("yyyy-MM-dd HH:mm") : "");
  }
  // It stays in sight and follows by itself, until this is pressed again.
  static void ActivateClanWarStateTimer() {
    // A panel must be registered under exactly this title, as the pointer is used at once.
    const Panel& wars = *Panel::Find("Clan war");
    if (DraggableGUI* shown = DraggableGUI::Find(wars))
      shown->object->Destroy();
    else
      DraggableGUI::FindAndEnable(wars);
  }
  // As if they were earned: achievements and the piggy bank count them.
  static void AddGems() {
    ThePlayer::Game();
    QevResourcesManager::Instance->Earn(ResourceTypes::HARD_COIN, 10'000);
  }
  static void InstantWin() { Cheats::Must("Win"); }
  // The cheat counts in hours, which is why a day is asked for as 24.
  static void AddHour() { Cheats::Must("Time", {"1"}); }
  static void AddDay() { Cheats::Must("Time", {"24"}); }
  static void SetClanWarsToNow() { Cheats::Must("Next war now"); }
};
CHEAT("Forget account", "") { DebugConsoleOptions::DeleteAppleID(); }

struct CityDevHud {
  static void GoToDeveloperScene() { Cheats::Must("Developer scene"); }
  static void CopyPlayfabId() { Clipboard::Set(CurrentGame::UserId()); }
  static void ResetGame() {
    DeveloperMenu::DeleteLocalSavegames();
    // Goes last, after the files are gone and saving is off, so the game does not write them again
    // on its way out. EndProgram gives a function that may be empty, hence the test and the second
    // pair of brackets; where it is empty the game runs on without saving.
    if (DeveloperMode::EndProgram()) DeveloperMode::EndProgram()();
  }
};
// Deletes the files but leaves the game running; "Reset game" also ends it where that is possible.
CHEAT("Delete local saves", "") { DeveloperMenu::DeleteLocalSavegames(); }
CHEAT("Reset game", "") { CityDevHud::ResetGame(); }

// The menu lists this panel by its title in the chapter "Player". Under another title it would
// land among the unlisted ones at the end.
PANEL("Console") {
  using Options = DebugConsoleOptions;
  using Hud = CityDevHud;
  return {{.label = "Player id",
           .value = [] { return CurrentGame::UserId(); },
           .buttons = {{"Copy", Hud::CopyPlayfabId, "CopyPlayfabId"}},
           .name = "playfabIdText"},
          {"Hard coins", {}, {{"10,000 more", Options::AddGems, "AddGems"}}},
          {"Time", {}, {{"An hour later", Options::AddHour, "AddHour"}, {"A day later", Options::AddDay, "AddDay"}}},
          {"The fight that runs", {}, {{"Win", Options::InstantWin, "InstantWin"}}},
          {"Clan war",
           Options::GetClanWarState,
           {{"Keep in sight", Options::ActivateClanWarStateTimer, "ActivateClanWarStateTimer"},
            {"Next one now", Options::SetClanWarsToNow, "SetClanWarsToNow"}}},
          {"Account elsewhere", {}, {{"Forget", Options::DeleteAppleID, "DeleteAppleID"}}},
          {"Developer scene", {}, {{"Go there", Hud::GoToDeveloperScene, "GoToDeveloperScene"}}},
          {"Saves and settings of this device", {}, {{"Reset game", Hud::ResetGame, "ResetGame"}}}};
}

// Whether there is anything new for the server, and when it gets it; how often that was, and why.
struct TempSaveGameStatsOnGUI {
  // The order of the tests matters: an upload under way is told first, then that there is nothing
  // to send, and only then is the time left of any meaning. At 0 or below the upload is due.
  static std::string NextUpload() {
    const SaveGameManager& saves = *SaveGameManager::Instance;
    if (saves.IsUploading()) return "UPLOADING....";
    if (!saves.uploads.IsStampModified()) return "nothing new";
    double seconds = saves.uploads.SecondsLeftToUpload();
    return seconds <= 0 ? "<color=gain>due</color>" : Log::Fill("in {0}s", {Decimal(seconds, 3)});
  }
  static std::vector<Panel::Row> Rows() {
    ThePlayer::Game();
    // This row holds a function that can be asked again for the current state, while the counts
    // below are turned into text here and change only when Rows is called again.
    std::vector<Panel::Row> rows{{"Next upload", NextUpload, {{"Save", [] { SaveSoon(); }}}}};
    for (auto& [reason, count] : ThePlayer::Game().saveGameStats)
      rows.push_back({Log::Fill("<color=gain>{0}: {1}</color>", {reason, std::to_string(count)})});
    return rows;
  }
};
// The title is also named in the menu's chapter "Records".
const Panel::Entry saves{"Saves", TempSaveGameStatsOnGUI::Rows};
}  // namespace
