/*
 * Bans one or many players, frees them again, and reads back how a stored ban stands. The ids and
 * minutes stay plain text until a button is pressed; DoBanOperations then checks them and hands
 * over to BanUser or UnbanUser. Both end in ForEach, which writes one text into the standing of
 * each player: the JSON of a BanInfo, or nothing at all for a free one. Holds and Describe
 * interpret that same text, and the form can be filled from it too.
 */
#include "devtools/staff/UsersMaintenanceBanMenu.h"

#include "data/player/Ban.h"
#include "data/player/CurrentGame.h"
#include "devtools/RecordForm.h"
#include "devtools/staff/PlayerRecords.h"
#include "devtools/staff/StaffDesk.h"
#include "engine/base/ids.h"
#include "engine/base/log.h"
#include "engine/base/plain_text.h"
#include "engine/files/assets.h"
#include "services/backend/StaffRequests.h"

namespace {
// Each once: lists that are pasted together have some twice.
std::vector<std::string> ReadIds(const std::string& text) {
  // The order of the text is kept, since the ban info is asked for the first id alone. An empty
  // list ends in a Fault, so callers may take element 0 without a check.
  std::vector<std::string> ids;
  for (std::string& id : SplitIds(text))
    if (std::find(ids.begin(), ids.end(), id) == ids.end()) ids.push_back(std::move(id));
  if (ids.empty()) throw Cheats::Fault{"[BanButtonListener] PlayerID can't be null"};
  return ids;
}

// Works on its own copy, so the caller's list keeps the protected ids.
std::vector<std::string> CleanPlayerUsingWhiteList(std::vector<std::string> ids) {
  std::erase_if(ids, [](const std::string& id) {
    if (!UsersMaintenanceBanMenu::IsProtected(id)) return false;
    Log::Warning("User in white list. He won't be banned {0}", id);
    return true;
  });
  return ids;
}

// The same for each of them; what fails is told, and the others go on.
void ForEach(const std::vector<std::string>& players, const std::string& ban, std::function<void()> then) {
  // Shared by all the callbacks, because they can run after ForEach has returned.
  struct Result {
    int done = 0;
    std::string failed;
  };
  auto result = std::make_shared<Result>();
  // Runs after each single outcome, so the message counts up as answers come: with three players,
  // one of whom fails last, it ends as "Banned: 2 of 3. Not:" and his id.
  auto tell = [result, ban, all = players.size()](bool works) {
    const char* kind = ban.empty() ? "[UnbanResult] {0}" : "[BanResult] {0}";
    Log::Info(kind, works ? "True" : "False");
    std::string words =
        (ban.empty() ? "Free again: " : "Banned: ") + std::to_string(result->done) + " of " + std::to_string(all);
    if (!works && all == 1) return;  // the server has told why
    StaffDesk::Tell(result->failed.empty() ? words : words + ". Not:" + result->failed);
  };
  for (const std::string& player : players) {
    Log::Info(ban.empty() ? "Unanning {0}" : "Banning {0}", player);
    // Only the ban is set in the standing; maintenance and quarantine are left alone. The caller's
    // callback runs once for each success, not once at the end, and may be empty.
    PlayerRecords::ChangeStanding(
        player, [ban](PlayerStanding& standing) { standing.ban = ban; },
        [result, then, tell] {
          ++result->done;
          tell(true);
          if (then) then();
        },
        [result, tell, player] {
          result->failed += " " + player;
          tell(false);
        });
  }
}
}  // namespace

bool UsersMaintenanceBanMenu::IsProtected(const std::string& playerId) {
  // Read at the first question and kept as long as the program runs, so a later edit of the list
  // needs a restart. Without the asset the list is empty and nobody is protected.
  static const std::vector<std::string> whiteList = [] {
    std::vector<std::string> ids;
    FromJson(Assets::ReadText("Staff/Protected.json").value_or("[]"), ids);
    return ids;
  }();
  return std::find(whiteList.begin(), whiteList.end(), playerId) != whiteList.end();
}

// The start and the remaining time are set here, so whatever a ban read from the server carried in
// them is replaced. Protected ids drop out before counting: of five ids with two protected, the
// message says "of 3". Only when none is left does it throw.
void UsersMaintenanceBanMenu::BanUser(const std::vector<std::string>& players, BanInfo ban,
                                      std::function<void()> then) {
  std::vector<std::string> banned = CleanPlayerUsingWhiteList(players);
  if (banned.empty()) throw Cheats::Fault{"User in white list. He won't be banned"};
  ban.banned = true;
  ban.banStart = CurrentGame::ServerTime();
  ban.remainingTime = TimeSpan::Minutes(ban.banMinutes);
  ForEach(banned, ToJson(ban), std::move(then));
}

// An empty text is what stands for no ban. Protected ids are not filtered here.
void UsersMaintenanceBanMenu::UnbanUser(const std::vector<std::string>& players, std::function<void()> then) {
  ForEach(players, "", std::move(then));
}

// The type is preset to the one without an end before the text is read over it. Whether he is
// banned at all follows from there being a text, not from the flag stored in it; IsBanned then
// weighs that against the server's time.
bool UsersMaintenanceBanMenu::Holds(const std::string& text) {
  BanInfo ban{.banType = BanType::BAN_TYPE_UNDEFINED};
  if (!text.empty()) FromJson(text, ban);
  ban.banned = !text.empty();
  return IsBanned(ban, CurrentGame::ServerTime());
}

// Empty when no ban holds, also when one has run out. A text that can't be read but still holds is
// described as having no end.
std::string UsersMaintenanceBanMenu::Describe(const std::string& text) {
  BanInfo ban;
  if (!Holds(text)) return "";
  if (!FromJson(text, ban) || ban.banType == BanType::BAN_TYPE_UNDEFINED) return "without an end";
  // The end is reckoned from start and length, not from the stored remaining time: a start at
  // 10:00 with 90 minutes gives 11:30.
  return "until " + ban.banStart.AddSeconds(ban.banMinutes * 60.0).Format("yyyy-MM-dd HH:mm");
}

// The panel's callback owns the menu; the rows and buttons take further shares through
// shared_from_this, which needs it to be made as a shared pointer.
void UsersMaintenanceBanMenu::Open(const std::string& playerIds, std::function<void()> whenDone) {
  auto menu = std::make_shared<UsersMaintenanceBanMenu>();
  menu->playerIDs_ = playerIds;
  menu->whenDone_ = std::move(whenDone);
  Panel::Open({"Ban menu", [menu] { return menu->Rows(); }});
}

// Freeing needs the ids alone, so it leaves before the minutes are looked at.
void UsersMaintenanceBanMenu::DoBanOperations(bool ban) {
  std::vector<std::string> ids = ReadIds(playerIDs_);
  if (!ban) return UnbanUser(ids, whenDone_);
  if (banMinutes_.empty()) throw Cheats::Fault{"[BanButtonListener] Ban Minutes can't be null"};
  // A copy, so that the minutes read below don't get into the form's own record.
  BanInfo wanted = *ban_;
  int least = wanted.banType == BanType::BAN_TYPE_UNDEFINED ? 0 : 1;  // it has no end, whatever is written
  if (!ReadNumber(banMinutes_, wanted.banMinutes) || wanted.banMinutes < least)
    throw Cheats::Fault{"write for how many whole minutes, or choose BAN_TYPE_UNDEFINED: it has no end"};
  BanUser(ids, wanted, whenDone_);
}

// What holds for the first of them, to be changed, unless another ban is written by then.
void UsersMaintenanceBanMenu::GetBanInfoButtonListener() {
  StaffDesk::Get().Ask(
      GetPlayerAccount{ReadIds(playerIDs_)[0]}, [menu = shared_from_this(), ids = playerIDs_, minutes = banMinutes_,
                                                 form = *ban_](const GetPlayerAccount::Answer& account) {
        StaffDesk::Tell(Holds(account.standing.ban) ? account.name + " is banned " + Describe(account.standing.ban)
                                                    : "[GetBanInfo] USER NOT BANNED");
        // The form as it was when asked is compared with the form now. The answer is told in
        // either case; only the filling in is skipped if something was written meanwhile.
        bool isAsItWas = menu->playerIDs_ == ids && menu->banMinutes_ == minutes && SameFields(*menu->ban_, form);
        if (account.standing.ban.empty() || !isAsItWas) return;
        BanInfo ban;
        FromJson(account.standing.ban, ban);
        *menu->ban_ = ban;
        DateTime end = ban.banStart.AddSeconds(ban.banMinutes * 60.0);
        // What is left, not the full length, because BanUser starts counting from now: 60 minutes
        // begun 45 minutes ago show as 15, and a ban that is over shows as 0.
        menu->banMinutes_ = WriteNumber(float(std::max(0.0, (end - CurrentGame::ServerTime()).TotalMinutes())));
      });
}

std::vector<Panel::Row> UsersMaintenanceBanMenu::Rows() {
  auto menu = shared_from_this();
  // The type and reason rows write straight into this record. A fetched ban is therefore assigned
  // into it rather than put in its place, and the rows stay bound.
  Place ban = Place::Of(ban_);
  Panel::Row players{.label = "Player IDs",
                     .value = [menu] { return menu->playerIDs_; },
                     .write = [menu](const std::string& text) { menu->UpdateInputUserIDs(text); },
                     .hint = "one or more",
                     .name = "playerIDField"};
  Panel::Row minutes{.label = "Ban minutes",
                     .value = [menu] { return menu->banMinutes_; },
                     .write = [menu](const std::string& text) { menu->banMinutes_ = text; },
                     .name = "banMinutes"};
  Panel::Row type = RecordForm::FieldRow(ban, "banType", "Ban type");
  Panel::Row reason = RecordForm::FieldRow(ban, "banReason", "Ban reason");
  type.name = "banType", reason.name = "banReason";
  return {players,
          minutes,
          type,
          reason,
          {"",
           {},
           {{"Ban", [menu] { menu->BanButtonListener(); }, "banButton"},
            {"Unban", [menu] { menu->UnbanButtonListener(); }, "unbanButton"},
            {"Get ban info", [menu] { menu->GetBanInfoButtonListener(); }, "getBanInfoButton"}}}};
}
