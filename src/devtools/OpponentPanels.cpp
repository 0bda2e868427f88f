// Fights of the league against chosen players, and what others have done to this one.
#include "core/scenes/SceneSignals.h"
#include "data/enums/MatchDifficulties.h"
#include "data/pvp_events/MatchResultSummary.h"
#include "devtools/DeveloperMenu.h"
#include "devtools/Panel.h"
#include "devtools/RecordForm.h"
#include "devtools/ThePlayer.h"
#include "rules/league/server/LeagueRequests.h"
#include "services/Backend.h"
#include "services/Services.h"

namespace {
constexpr int MOST_FOUND_OPPONENTS = 20;

void Attack(const std::string& player) {
  // Comes before the game is made ready for leaving the menu, so an empty field changes nothing.
  if (player.empty()) throw Cheats::Fault{"write whom"};
  DeveloperMenu::ConfigureGameFSMBeforeExitting();
  Cheats::Must("Attack player", {player});
}

// Asks the server and opens a page with the answer, which `rows` turns into rows. Title and
// function are captured by value, since the answer can come after this call has returned. The page
// keeps a copy of the answer: when its rows are made anew they come from that copy, without
// another request. A failure is told and opens no page.
template <class Request, class Rows>
void OpenAnswer(const std::string& title, const Request& request, Rows rows) {
  Services::Get().backend.Ask(request, [title, rows](const auto& result) {
    if (!result.IsSuccess()) return Panel::Tell(result.error.message);
    Panel::Open({title, [answer = result.answer, rows] { return rows(answer); }});
  });
}

// Somebody whom the league could find, to be attacked.
struct PlayerMatchmakingDeveloperRow {
  // The buttons and the value keep copies, so the row does not depend on the list it was made
  // from. A player with id 17 who is no rival reads "17, power 900, fame 40, a person".
  static Panel::Row Initialize(const PlayerProfile& player) {
    return {.label = player.name,
            .value =
                [player] {
                  return player.playerId + ", power " + std::to_string(player.power) + ", fame " +
                         std::to_string(player.fame) + (player.isRival ? "" : ", a person");
                },
            .buttons = {{"Attack",
                         [id = player.playerId] {
                           DeveloperMenu::ConfigureGameFSMBeforeExitting();
                           // The opponent is named by his id, and the menu is made ready for
                           // leaving before the signal goes out, in the same order as in Attack.
                           SceneSignals::WantsOpponent.Raise({"League", MatchDifficulties::NORMAL, id, "", true});
                         },
                         "attackButton"}},
            .name = "fameLabel"};
  }
};

std::vector<Panel::Row> OpponentRows(const FindOpponents::Answer& found) {
  std::vector<Panel::Row> rows;
  for (const PlayerProfile& player : found.players) rows.push_back(PlayerMatchmakingDeveloperRow::Initialize(player));
  if (rows.empty()) rows.push_back({"Nobody is about as strong"});
  return rows;
}

std::vector<Panel::Row> ResultRows(const GetAttacks::Answer& answer) {
  std::vector<Panel::Row> rows;
  for (const GetAttacks::Attack& attack : answer.attacks) {
    // Shared, because the row's date, its button and the page that the button opens all use the
    // one summary after this loop is over. An attack whose text cannot be read as a summary is
    // passed over and the others still show.
    auto summary = std::make_shared<MatchResultSummary>();
    if (!FromJson(attack.summary, *summary)) continue;
    rows.push_back({summary->attacker.name,
                    [summary] { return summary->matchDate.Format("yyyy-MM-dd HH:mm"); },
                    {{"Open", [summary] { Panel::Open(RecordForm::Page("Result", Place::Of(summary))); }}}});
  }
  if (rows.empty()) rows.push_back({"Nobody has attacked him since he last looked"});
  return rows;
}

PANEL("Opponents") {
  ThePlayer::Game();
  return {
      Panel::Asks("A player", "his id", "Attack", Attack),
      {"",
       {},
       {{"Find some",
         [] {
           // The power is read when the button is pressed, so the search goes by the player's
           // strength at that time and not by that of the drawing.
           OpenAnswer("Found", FindOpponents{ThePlayer::User().playerPower, MOST_FOUND_OPPONENTS, {}}, OpponentRows);
         }},
        {"Attacks on this player", [] { OpenAnswer("Attacks", GetAttacks{}, ResultRows); }}}}};
}
}  // namespace
