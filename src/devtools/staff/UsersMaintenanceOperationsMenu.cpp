/*
 * Builds the page for one loaded player: facts of his account, his standing, and his city with the
 * pages to edit it. Edits to the city gather in the file's current records until they are
 * uploaded, while blocking, banning and quarantine go to the server at once and the account is
 * read again afterwards. Saving and resetting are offered only while he is in maintenance. Buttons
 * hold the menu or the file by shared pointer, so a late answer still finds them. The small tests
 * for clans and films at the top concern the player signed in on this machine, not the one on the
 * page.
 */
#include "devtools/staff/UsersMaintenanceOperationsMenu.h"

#include "core/scenes/SceneSignals.h"
#include "core/texts/VeltrinLocalization.h"
#include "devtools/RecordForm.h"
#include "devtools/staff/MaintenanceV2.h"
#include "devtools/staff/OnlineMessagesAdminMenu.h"
#include "devtools/staff/PlayedElsewhere.h"
#include "devtools/staff/StaffDesk.h"
#include "devtools/staff/UIRecoverySystemPopup.h"
#include "devtools/staff/UsersMaintenanceBanMenu.h"
#include "engine/base/log.h"
#include "engine/base/plain_text.h"
#include "engine/files/preferences.h"
#include "rules/clans/Clan.h"
#include "rules/clans/server/ClanRequests.h"
#include "rules/shop/QevAdsManager.h"

namespace {
constexpr const char* ARRIVES = "He has it once he is signed in again";

// A date that was never set shows as "N/A"; others are turned into the local time of this machine.
std::string Days(DateTime date) { return date.IsSet() ? date.ToLocal().Format("yyyy-MM-dd HH:mm") : "N/A"; }
std::string YesOrNo(bool is) { return is ? "<color=#55ff55ff>T</color>" : "F"; }

// The part between the fixed pieces picks the texts: "SAVE" gives
// MAINTENANCE_SAVE_CONFIRMATION_TITLE and MAINTENANCE_SAVE_CONFIRMATION_BODY. A new question needs
// both keys in the localization.
void Ask(const std::string& about, std::function<void()> deed) {
  auto text = [&](const char* part) {
    return VeltrinLocalization::Get("MAINTENANCE_" + about + "_CONFIRMATION_" + part);
  };
  Panel::Confirm(text("TITLE") + " " + text("BODY"), std::move(deed));
}

// What the game on this machine asks the server about clans and films, one by one.
void CreateClanButtonListener() {
  Log::Info("##### Create Clan");
  Clan::CreateClan(ClanForm{.teamName = "Test Clan"}, [](bool works, const std::string& why) {
    if (works && Clan::HasClan()) Log::Info("##### Team ID: {0}", Clan::Current()->teamId);
    StaffDesk::Tell(works ? "##### Team ID: " + Clan::Current()->teamId : VeltrinLocalization::Get(why));
  });
}
void LeaveClanButtonListener() {
  Panel::Confirm("The player here leaves his clan", [] {
    Log::Info("##### Leave Clan");
    Clan::LeaveClan([](bool works, const std::string& why) {
      StaffDesk::Tell(works ? "##### You have successfully left the clan" : VeltrinLocalization::Get(why));
    });
  });
}
void KickButtonListener() {
  // The loop runs to the end, so the last member who isn't the player himself is taken: of A,
  // himself and C it is C, of A and himself it is A.
  const ClanInfoData* clan = Clan::Current();
  const ClanMember *own = Clan::CurrentMember(), *last = nullptr;
  if (clan)
    for (const ClanMember& member : clan->members)
      if (!own || member.playFabPlayerId != own->playFabPlayerId) last = &member;
  // This covers having no clan as well as being alone in it, so the clan can be used below without
  // another check.
  if (!last) throw Cheats::Fault{"nobody else is in the clan"};
  // The member is copied, as the pointer leads into the clan's own list, which may have changed by
  // the time someone confirms.
  Panel::Confirm(last->name + " is thrown out of " + clan->teamName, [member = *last] {
    Log::Info("##### Kick Player");
    Clan::KickClanMember(member, [id = member.playFabPlayerId](bool works, const std::string& why) {
      StaffDesk::Tell(works ? "##### Player: " + id + " kicked!" : VeltrinLocalization::Get(why));
    });
  });
}
void GetMyClan() {
  Log::Info("##### Get My Clan");
  Clan::GetMyClan([](bool, const std::string&) {
    if (Clan::HasClan()) Log::Info("{0}", Clan::Current()->ToString());
    StaffDesk::Tell(Clan::HasClan() ? "##### GetMyClan: success  " + Clan::Current()->teamName
                                    : "##### You have no clan");
  });
}
void TestVideo() {
  if (!QevAdsManager::IsVideoAvailable()) throw Cheats::Fault{"there is no film now"};
  QevAdsManager::ShowVideo("Test");
}

const Panel BACKEND_TESTS{"Backend tests", [] {
                            return std::vector<Panel::Row>{{"Clan of the player here",
                                                            {},
                                                            {{"Create", CreateClanButtonListener},
                                                             {"Leave", LeaveClanButtonListener},
                                                             {"Kick the last", KickButtonListener},
                                                             {"Get mine", GetMyClan}}},
                                                           {"Film", {}, {{"Show", TestVideo}}}};
                          }};

// Shows the changes as they were when the list was opened; later edits need it to be opened again.
Panel ListOf(const std::vector<std::string>& changes) {
  return {"Changes", [changes] {
            std::vector<Panel::Row> rows;
            for (const std::string& change : changes) rows.push_back({change});
            if (rows.empty()) rows.push_back({"Nothing is other"});
            return rows;
          }};
}
}  // namespace

void UsersMaintenanceOperationsMenu::Open(const std::string& playerId) { PlayerFile::Load(playerId, OpenFile); }

// The unsent changes are counted anew whenever the desk asks, so the answer follows the edits made
// since the page was opened.
void UsersMaintenanceOperationsMenu::OpenFile(std::shared_ptr<PlayerFile> file) {
  auto menu = std::make_shared<UsersMaintenanceOperationsMenu>();
  menu->file_ = file;
  MaintenanceV2::SetLastUser(file->id);
  StaffDesk::Open({.title = file->account.name,
                   .rows = [menu] { return menu->Rows(); },
                   .unsent = [file] { return StaffDesk::Unsent(file->Changes().size()); }});
}

std::vector<Panel::Row> UsersMaintenanceOperationsMenu::Rows() {
  std::vector<Panel::Row> rows;
  AddInfo(rows);
  AddStanding(rows);
  AddGame(rows);
  // Stands outside AddGame, which leaves early without a city, so the recovery stays within reach
  // for a player whose city is lost or damaged.
  rows.push_back({"More",
                  {},
                  {{"Save recovery", [file = file_] { UIRecoverySystemPopup::OpenOf(file); }},
                   {"Write to him", [id = file_->id] { OnlineMessagesAdminMenu::Open(id); }},
                   {"Backend tests", [] { Panel::Open(BACKEND_TESTS); }}}});
  return rows;
}

void UsersMaintenanceOperationsMenu::AddInfo(std::vector<Panel::Row>& rows) {
  const GetPlayerAccount::Answer& account = file_->account;
  rows.push_back({.label = Log::Fill("Admin ID: <b>{0}</b>\nUser ID: <b><color=#55ffffff>{1}</color></b>",
                                     {StaffDesk::Get().Id(), file_->id}),
                  .name = "loggedAsText",
                  .isDark = true});
  const auto& devices = account.devices;
  std::string names, country, version;
  for (const auto& device : devices) names += "  " + device.name;
  // Compares the order of the list with the time each device was first there. If the earliest
  // isn't at the head, the device counts as changed: ticks of 300 and 100 point to the second
  // entry and give T. One device or none gives F.
  auto began = std::ranges::min_element(devices, {}, [](const auto& device) { return device.first.ticks; });
  bool hasChanged = began != devices.end() && began != devices.begin();
  // Profile and game are touched only if there is a city. Without one the country shows as "N/A"
  // and the version stays empty.
  if (file_->now.HasCity()) country = file_->now.profile->country, version = file_->now.game->gameVersion;
  const std::pair<const char*, std::string> FACTS[] = {
      {"Created: <b>{0}</b>    ", Days(account.created)},
      {"Last Seen: <b>{0}</b>    ", Days(account.lastLogin)},
      {"Country: <b>{0}</b>\n", country.empty() ? "N/A" : country},
      {"Multi Device: <b>{0}</b>    ", YesOrNo(devices.size() > 1)},
      {"Changed: <b>{0}</b>    ", YesOrNo(hasChanged)},
      {"Version: <b>{0}</b>", version},
  };
  std::string facts;
  for (auto& [text, value] : FACTS) facts += Log::Fill(text, {value});
  rows.push_back({.label = facts + names, .isDark = true});
}

void UsersMaintenanceOperationsMenu::AddStanding(std::vector<Panel::Row>& rows) {
  auto menu = shared_from_this();
  auto file = file_;
  // Taken once for these rows, so the text and the one button offered beside it agree with each
  // other.
  bool waits = file->account.standing.maintenance;
  Panel::Row blocked{"Maintenance", [waits] { return std::string(waits ? "he has to wait" : "he can play"); }};
  if (waits)
    blocked.buttons = {{"Unblock player", [menu] { menu->UnblockPlayerButtonListener(); }, "unblockPlayerButton"}};
  else
    blocked.buttons = {{"Block player", [menu] { menu->BlockPlayerButtonListener(); }, "blockPlayerButton"}};
  rows.push_back(blocked);
  std::string ban = file->account.standing.ban;
  // The ban menu calls back after each player it has changed, and the account is then read again;
  // otherwise this row would go on showing the old ban.
  rows.push_back(
      {.label = Log::Fill("Banned: <b>{0}</b>", {YesOrNo(UsersMaintenanceBanMenu::Holds(ban))}),
       .value = [ban] { return UsersMaintenanceBanMenu::Describe(ban); },
       .buttons = {{"Ban menu", [file] { UsersMaintenanceBanMenu::Open(file->id, [file] { file->ReadAccount(); }); }}},
       .name = "bannedText",
       .isDark = true});
  // The switch writes to the server at once and doesn't wait for an upload. It shows what the
  // account says, so it follows once the account has been read again.
  rows.push_back(Panel::Switch(
      "Only cheats see him in rankings", "quarantineToggle", [file] { return file->account.standing.quarantine; },
      [file](bool on) {
        PlayerRecords::ChangeStanding(
            file->id, [on](PlayerStanding& standing) { standing.quarantine = on; }, [file] { file->ReadAccount(); });
      }));
}

void UsersMaintenanceOperationsMenu::AddGame(std::vector<Panel::Row>& rows) {
  auto menu = shared_from_this();
  auto file = file_;
  // Everything below uses the game and the profile without a check, so a file without a city must
  // leave here.
  if (!file->now.HasCity())
    return rows.push_back({file->now.isDamaged ? "His city can't be read: \"Save recovery\" has earlier ones"
                                               : "He has no city on the server"});
  const UserInfo& user = *file->now.profile;
  // Pages that are open go on with what the server answers meanwhile.
  Place game = Place::Of<GameData>([file] { return file->now.game.get(); });
  Place profile = Place::Of<UserInfo>([file] { return file->now.profile.get(); });
  // Levels are counted from 0 in the profile: 4 is shown as 5.
  rows.push_back({Log::Fill("City of level {0}, {1} gladiators",
                            {std::to_string(user.lvl + 1), std::to_string(file->now.game->fighters.size())}),
                  {},
                  {{"Game", [game] { Panel::Open(RecordForm::Page("Game", game)); }},
                   {"Profile", [profile] { Panel::Open(RecordForm::Page("Profile", profile)); }},
                   {"Visit",
                    [file] {
                      // The visited scene is handed a copy, not the records that are being edited
                      // and may be uploaded.
                      PlayerRecords shown = file->now.Copy();
                      SceneSignals::WantsVisit.Raise(shown.game, shown.profile);
                    }},
                   {"Play", [menu] { menu->Play(); }}}});
  // These buttons join the row pushed last, so nothing may be pushed between the city's row and
  // this.
  if (file->account.standing.maintenance) {
    rows.back().buttons.push_back({"Save game", [menu] { menu->SaveGameButtonListener(); }, "saveGameButton"});
    rows.back().buttons.push_back({"Reset game", [menu] { menu->ResetGamebuttonListener(); }, "resetGameButton"});
  }
  // The number belongs to the moment the rows are built, while the list asks for the changes when
  // it is opened. Undoing reads the file again instead of taking back one change after another.
  rows.push_back({"Not sent yet",
                  [count = file->Changes().size()] { return Counted(count, "change"); },
                  {{"List", [file] { Panel::Open(ListOf(file->Changes())); }},
                   {"Undo all", [file] { file->Read([] {}); }},
                   {"Upload now", [menu] { menu->UploadNowButtonListener(); }, "uploadNowButton"}}});
  Panel::Row copy = Panel::Asks("Another player moves here with his city", "his id", "Copy from",
                                [menu](const std::string& id) { menu->CopyFromButtonListener(id); });
  copy.name = "copyFromInput";
  rows.push_back(copy);
}

// The backup is written in the callback of the block, and from the records before the edits; "Save
// game" writes the edited ones under another name, so the two don't share one. The account is read
// again so that the page offers the opposite button.
void UsersMaintenanceOperationsMenu::BlockPlayerButtonListener() {
  PlayerRecords::SetMaintenance(file_->id, true, [file = file_] {
    file->ReadAccount();
    file->before.SaveBackup(Log::Fill("{0}_{1}", {file->id, file->account.name}));
  });
}

void UsersMaintenanceOperationsMenu::UnblockPlayerButtonListener() {
  PlayerRecords::SetMaintenance(file_->id, false, [file = file_] {
    // The locked player noted on this machine is forgotten only if it is this one; a note about
    // somebody else stays.
    if (Preferences::GetText(StaffDesk::LOCKED_KEY) == file->id) Preferences::Delete(StaffDesk::LOCKED_KEY);
    file->ReadAccount();
  });
}

// Goes no further than this machine: the edits remain unsent and still need the upload.
void UsersMaintenanceOperationsMenu::SaveGameButtonListener() {
  Ask("SAVE", [file = file_] {
    file->now.SaveBackup(Log::Fill("{0}_{1}", {file->id, "Edited"}));
    StaffDesk::Tell("Written to this machine");
  });
}

void UsersMaintenanceOperationsMenu::UploadNowButtonListener() {
  // Stands before the question, so this check comes first and not after somebody has already said
  // yes.
  file_->MustBeChanged();
  Ask("UPLOAD", [file = file_] { file->Send([] { StaffDesk::Tell(ARRIVES); }); });
}

// Works on the current records alone and sends nothing, so a reset has to be uploaded like other
// edits.
void UsersMaintenanceOperationsMenu::ResetGamebuttonListener() {
  Ask("RESET", [file = file_] { PlayerFile::BeginAnew(file->now); });
}

// Goes in steps: the id is checked, the other player's account is asked for, he must be in
// maintenance, someone confirms, and only then is the city moved. Each step starts in the callback
// of the one before, which is why the menu is kept alive by the captured share.
void UsersMaintenanceOperationsMenu::CopyFromButtonListener(const std::string& playerId) {
  if (playerId.empty() || playerId == file_->id) throw Cheats::Fault{"that must be another player"};
  auto copy = [menu = shared_from_this(), playerId] {
    menu->file_->MoveFrom(playerId, [menu] {
      StaffDesk::Tell(ARRIVES);
      // Frees the player of this page. The one the city came from is not unblocked here.
      menu->UnblockPlayerButtonListener();  // nothing is left to do
    });
  };
  StaffDesk::Get().Ask(GetPlayerAccount{playerId}, [copy, playerId](const GetPlayerAccount::Answer& account) {
    // In maintenance he has to wait, so he isn't playing on with the city while it is taken from
    // him.
    if (!account.standing.maintenance) throw Cheats::Fault{"The source player needs to be in Maintenance mode"};
    StaffDesk::Open(Panel::Question("The city here makes room for that of " + playerId +
                                        ",\nwho loses his clan and his places in rankings for good",
                                    copy));
  });
}

void UsersMaintenanceOperationsMenu::Play() {
  // Only the id is handed over below, so edits that exist just in this file would be missing from
  // the game that is played.
  if (!file_->Changes().empty()) throw Cheats::Fault{"send your changes first"};
  PlayedElsewhere::DoMaintenance(file_->id, StaffDesk::CanWrite());
}
