/*
 * Bans players or frees them, many at a time, and builds the rows in which a ban is chosen. Ban
 * checks the choice, completes it and passes it on as JSON; Lift passes an empty text, which
 * stands for no ban. Both go through ForEach, which writes that text into the standing of each
 * player, and Describe turns it back into words.
 */
#include "devtools/staff/Bans.h"

#include "data/player/CurrentGame.h"
#include "devtools/RecordForm.h"
#include "devtools/staff/PlayerFile.h"
#include "devtools/staff/StaffDesk.h"
#include "engine/base/plain_text.h"
#include "engine/files/assets.h"

namespace {
// A day, the length that ChoiceRows proposes.
constexpr int BAN_MINUTES = 24 * 60;

// With commas, blanks or line ends between.
std::vector<std::string> ReadIds(std::string text) {
  // Separators become blanks, so "a1,b2; c3" splits into a1, b2 and c3.
  for (char& c : text)
    if (c == ',' || c == ';') c = ' ';
  auto words = SplitWords(text);
  std::vector<std::string> ids(words.begin(), words.end());
  // Callers can rely on at least one id, as the Open button in OpenMany does when it takes the
  // first.
  if (ids.empty()) throw Cheats::Fault{"PlayerID can't be null"};
  return ids;
}

// The same for each of them; what fails is told, and the others go on.
void ForEach(const std::vector<std::string>& players, const std::string& ban, std::function<void()> then) {
  // Shared, because the answers may come after this function has returned. Each answer raises it
  // by one, and "then" runs after each answer, not once at the end.
  auto done = std::make_shared<int>(0);
  for (const std::string& player : players)
    PlayerRecords::ChangeStanding(
        player, [ban](PlayerStanding& standing) { standing.ban = ban; },
        [done, then, ban, all = players.size()] {
          StaffDesk::Tell((ban.empty() ? "Free again: " : "Banned: ") + std::to_string(++*done) + " of " +
                          std::to_string(all));
          if (then) then();
        });
}
}  // namespace

bool Bans::IsProtected(const std::string& playerId) {
  // Read at the first call and kept, so later changes to the list aren't seen while the program
  // runs. A missing file counts as an empty list.
  static const std::vector<std::string> whiteList = [] {
    std::vector<std::string> ids;
    FromJson(Assets::ReadText("Staff/Protected.json").value_or("[]"), ids);
    return ids;
  }();
  return std::find(whiteList.begin(), whiteList.end(), playerId) != whiteList.end();
}

void Bans::Ban(const std::vector<std::string>& players, BanInfo ban, std::function<void()> then) {
  // BAN_TYPE_UNDEFINED stands for a ban without an end, for which the minutes don't matter. Any
  // other type is stored as BAN_TYPE_TEMPORAL.
  bool hasEnd = ban.banType != BanType::BAN_TYPE_UNDEFINED;
  if (ban.banReason == BanReason::BAN_REASON_NONE) throw Cheats::Fault{"choose a reason"};
  if (hasEnd && ban.banMinutes <= 0) throw Cheats::Fault{"a ban lasts at least a minute"};
  std::vector<std::string> banned = players;
  // Protected players drop out without a word as long as others remain: of three ids with one
  // protected, two are banned. The fault comes when nobody is left.
  std::erase_if(banned, IsProtected);
  if (banned.empty()) throw Cheats::Fault{"User in white list. He won't be banned"};
  ban.banned = true;
  if (hasEnd) ban.banType = BanType::BAN_TYPE_TEMPORAL;
  // By the server's clock. Describe adds the minutes to this start to find the end.
  ban.banStart = CurrentGame::ServerTime();
  ban.remainingTime = TimeSpan::Minutes(ban.banMinutes);
  ForEach(banned, ToJson(ban), std::move(then));
}

void Bans::Lift(const std::vector<std::string>& players, std::function<void()> then) {
  ForEach(players, "", std::move(then));
}

std::string Bans::Describe(const std::string& text) {
  BanInfo ban;
  if (text.empty()) return "no";
  // A text that can't be read still means a ban, so it is told as one without an end and not as
  // "no".
  if (!FromJson(text, ban) || ban.banType == BanType::BAN_TYPE_UNDEFINED) return "without an end";
  return "until " + ban.banStart.AddSeconds(ban.banMinutes * 60.0).Format("yyyy-MM-dd HH:mm");
}

// The rows edit the shared ban directly. A length of 0 or less is replaced by a day whenever the
// rows are built.
std::vector<Panel::Row> Bans::ChoiceRows(std::shared_ptr<BanInfo> ban) {
  if (ban->banMinutes <= 0) ban->banMinutes = BAN_MINUTES;
  Place place = Place::Of(ban);
  return {RecordForm::FieldRow(place, "banReason", "Reason of a ban"),
          RecordForm::FieldRow(place, "banMinutes", "Minutes of a ban"),
          {"Without an end",
           [ban] { return std::string(ban->banType == BanType::BAN_TYPE_UNDEFINED ? "yes" : "no"); },
           {{"Switch", [ban] {
               bool hasEnd = ban->banType != BanType::BAN_TYPE_UNDEFINED;
               ban->banType = hasEnd ? BanType::BAN_TYPE_UNDEFINED : BanType::BAN_TYPE_TEMPORAL;
             }}}}};
}

void Bans::OpenMany() {
  // Both are shared with the callbacks, so what was typed and chosen outlasts the rebuilding of
  // the rows. Ban receives a copy, which leaves the choice as it was for the next players.
  auto ban = std::make_shared<BanInfo>();
  auto ids = std::make_shared<std::string>();
  Panel::Open({"Bans", [=] {
                 std::vector<Panel::Row> rows{{"Players",
                                               [ids] { return *ids; },
                                               {{"Ban", [=] { Ban(ReadIds(*ids), *ban); }},
                                                {"Lift", [=] { Lift(ReadIds(*ids)); }},
                                                {"Open", [=] { PlayerFile::Open(ReadIds(*ids)[0]); }}},
                                               [ids](const std::string& text) { *ids = text; },
                                               "their ids"}};
                 for (Panel::Row& row : ChoiceRows(ban)) rows.push_back(std::move(row));
                 return rows;
               }});
}
