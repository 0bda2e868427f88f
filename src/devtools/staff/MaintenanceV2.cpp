/*
 * Builds the staff's first page, where a server is picked, somebody signs in and a player is
 * chosen to work on. Rows asks StaffDesk and the preferences for the present state each time, and
 * stops after the fields for keys as long as nobody is signed in. The text in the player's field
 * is shared by "Find", which takes it as typed, and by "Open" and "Play his city", which pass it
 * through Id first. The right to write, the last player and one who may still be locked out are
 * remembered in the preferences.
 */
#include "devtools/staff/MaintenanceV2.h"

#include "data/player/PlayersOwn.h"
#include "devtools/staff/OnlineInitForMaintenanceState.h"
#include "devtools/staff/PlayedElsewhere.h"
#include "devtools/staff/StaffDesk.h"
#include "devtools/staff/UsersMaintenanceOperationsMenu.h"
#include "engine/files/preferences.h"
#include "services/backend/StaffRequests.h"

namespace {
PlayersOwn<std::string> inputForId;

// Takes the spaces out of the field itself, not out of a copy: " 12 AB" becomes "12AB" there too.
// Throws when nothing is left, so what follows never gets an empty id.
std::string Id() {
  std::erase(inputForId, ' ');
  if (inputForId.empty()) throw Cheats::Fault{"ERROR: User ID was empty!"};
  return inputForId;
}

void OnStartButton() { PlayedElsewhere::DoMaintenance(Id(), StaffDesk::CanWrite()); }
void OnLastUserButton() { inputForId = Preferences::GetText(StaffDesk::LAST_USER_KEY); }

void FindByName() {
  // The text goes out with its spaces, since names may have them. It is also copied for the title,
  // so that the page names what was searched even if the field has changed before the answer
  // comes.
  StaffDesk::Get().Ask(FindPlayers{inputForId}, [text = std::string(inputForId)](const FindPlayers::Answer& answer) {
    StaffDesk::Open({"Players: " + text, [players = answer.players] {
                       std::vector<Panel::Row> rows;
                       // A player without a name is listed by his id, and an empty answer still
                       // gives one row that says so.
                       for (const FindPlayers::Found& player : players)
                         rows.push_back(
                             {player.name.empty() ? player.playerId : player.name,
                              [player] { return player.kind + " " + player.playerId; },
                              {{"Open", [id = player.playerId] { UsersMaintenanceOperationsMenu::Open(id); }}}});
                       if (rows.empty()) rows.push_back({"Nobody is called so"});
                       return rows;
                     }});
  });
}

// Signing in and taking on differ only in the method of StaffDesk that gets the key, so that
// method is handed over as a pointer. The row is marked as secret because a key is typed into it.
Panel::Row AsksKey(const std::string& label, const std::string& hint, const std::string& button,
                   void (StaffDesk::*deed)(const std::string&)) {
  Panel::Row row = Panel::Asks(label, hint, button, [deed](const std::string& key) { (StaffDesk::Get().*deed)(key); });
  row.isSecret = true;
  return row;
}

// A player who was kept out for the staff, and forgotten.
void AddWaiting(std::vector<Panel::Row>& rows) {
  std::string locked = Preferences::GetText(StaffDesk::LOCKED_KEY);
  if (locked.empty()) return;
  rows.push_back({"He still waits for the staff",
                  [locked] { return locked; },
                  {{"Let him in", [locked] {
                      // The note about him is deleted only when SetMaintenance calls back. Until
                      // then it stays, and the row comes back whenever the page is drawn.
                      PlayerRecords::SetMaintenance(locked, false, [] { Preferences::Delete(StaffDesk::LOCKED_KEY); });
                    }}}});
}
}  // namespace

// Each server has accounts of its own.
void MaintenanceV2::SetPreviewMode(bool preview) {
  StaffDesk& desk = StaffDesk::Get();
  // Pressing the server that is already chosen must not sign anybody out.
  if (desk.IsPreview() == preview) return;
  // Has to be read before SignOut, which would make it false. Signing out also comes before the
  // change of server, so that it still concerns the old one.
  bool wasSignedIn = desk.IsSignedIn();
  desk.SignOut();
  desk.SetPreviewMode(preview);
  if (wasSignedIn) StaffDesk::Tell("You are signed out: this server has accounts of its own");
}

void MaintenanceV2::SetWriteMode(bool write) { Preferences::SetInt(StaffDesk::WRITE_KEY, write); }

void MaintenanceV2::SetLastUser(const std::string& id) {
  // An empty id is passed over, so that the last real one is not lost.
  if (!id.empty()) Preferences::SetText(StaffDesk::LAST_USER_KEY, id);
}

// In the pairs of buttons the last value tells which of the two holds at present.
std::vector<Panel::Row> MaintenanceV2::Rows() {
  StaffDesk& desk = StaffDesk::Get();
  std::vector<Panel::Row> rows{
      {"Server",
       [&desk] { return std::string(desk.IsPreview() ? "Preview: nothing reaches the players" : "Live"); },
       {{"Preview", [] { SetPreviewMode(true); }, "previewToggle", desk.IsPreview()},
        {"Live", [] { SetPreviewMode(false); }, "liveToggle", !desk.IsPreview()}}}};
  // Without somebody signed in, the page ends here: choosing a player and changing the right to
  // write both need an account.
  if (!desk.IsSignedIn()) {
    rows.push_back(AsksKey("Who works here", "your key", "Sign in", &StaffDesk::SignIn));
    rows.push_back(AsksKey("New on this machine", "a new key", "Take on", &StaffDesk::Employ));
    return rows;
  }
  rows.push_back({"You are " + desk.Id(),
                  [] {
                    return std::string(StaffDesk::CanWrite() ? "What you send is changed at once"
                                                             : "You only look: nothing can be changed");
                  },
                  {{"Write", [] { SetWriteMode(true); }, "writeToggle", StaffDesk::CanWrite()},
                   {"Read only", [] { SetWriteMode(false); }, "readOnlyToggle", !StaffDesk::CanWrite()},
                   {"Sign out", [] { StaffDesk::Get().SignOut(); }}}});
  // Read once for each drawing, so the id that is shown is also the one that its "Open" button
  // uses.
  std::string last = Preferences::GetText(StaffDesk::LAST_USER_KEY);
  Panel::Row player{.label = "Player",
                    .value = [] { return std::string(inputForId); },
                    .buttons = {{"Find", FindByName}, {"Open", [] { UsersMaintenanceOperationsMenu::Open(Id()); }}},
                    .write = [](const std::string& text) { inputForId = text; },
                    .hint = "name or id",
                    .name = "inputForId"};
  // One city at a time: while the maintenance state runs, no other can be started from this page.
  if (!OnlineInitForMaintenanceState::IsRunning())
    player.buttons.push_back({"Play his city", OnStartButton, "startButton"});
  rows.push_back(player);
  rows.push_back(Panel::Shows(
      "Last User ID", [last] { return last; }, "lastUserText"));
  if (!last.empty())
    rows.back().buttons = {{"Take", OnLastUserButton, "lastUserButton"},
                           {"Open", [last] { UsersMaintenanceOperationsMenu::Open(last); }}};
  AddWaiting(rows);
  return rows;
}
