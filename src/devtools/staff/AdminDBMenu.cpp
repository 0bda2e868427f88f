// The league against real accounts, tried out: who plays here, what the season asks for, and how his matches ended.
#include "core/scenes/SceneSignals.h"
#include "data/enums/MatchDifficulties.h"
#include "data/player/GameData.h"
#include "data/pvp_events/MatchResultSummary.h"
#include "devtools/DeveloperMenu.h"
#include "devtools/Panel.h"
#include "devtools/ThePlayer.h"
#include "engine/base/log.h"
#include "engine/base/plain_text.h"
#include "engine/input/keyboard.h"
#include "online/QevOnlineManager.h"
#include "rules/fight/ScenarioTrapPreset.h"
#include "rules/matches/definitions/MultiplayerEvent.h"

namespace {
// Keeps no state of its own: the callbacks fetch the player's records when they are called, and so
// raise ThePlayer's fault if no game runs.
class AdminDBMenu {
 public:
  static std::vector<Panel::Row> Rows() {
    Panel::Row id = Panel::Shows(
        "Player", [] { return ThePlayer::User().GetUserId(); }, "playerIdInputField");
    id.buttons = {{"Copy", [] { Clipboard::Set(ThePlayer::User().GetUserId()); }}};
    Panel::Row matches{"A match", {}, {{"Against anybody", MatchmakingAndPlay, "matchmakingAndPlayButton"}}};
    // Decided when the rows are built. Without a valid defence the player can still be matched
    // against anybody, but gets no button to choose.
    if (IsDefended()) matches.buttons.push_back({"Choose whom", [] { Open("Opponents"); }, "matchmakingButton"});
    std::vector<Panel::Row> rows{
        id,
        Panel::Shows("Event", EventInfo, "selectedEventInfo"),
        {"His defence", {}, {{"Open", [] { Open("Event defences"); }}}},
        matches,
        {"His matches", {}, {{"Write to the log", RetrieveMatchResults, "retrieveMatchResults"}}}};
    // The row for unlinking appears just when there is an account to unlink.
    if (QevOnlineManager::LinkedAccount())
      rows.push_back(
          {"His account elsewhere", {}, {{"Unlink", [] { Cheats::Must("Unlink account"); }, "unlinkAccount"}}});
    return rows;
  }

 private:
  static constexpr const char* LEAGUE = "League";

  // Panels are found by their title, so this code needs no link to where they are defined. A title
  // that isn't found opens nothing.
  static void Open(const char* panel) {
    if (const Panel* found = Panel::Find(panel)) Panel::Open(*found);
  }
  // True when the player has a record for the league's event that still fits the current season.
  // If the event can't be loaded, data is null too, so the last line doesn't reach event.
  static bool IsDefended() {
    const MultiplayerEvent* event = MultiplayerEvent::LoadEvent(LEAGUE);
    auto data = event ? ThePlayer::Game().SearchMultiplayerEvent(event->GetName()) : nullptr;
    return data && !data->IsOutdated(event->GetCurrentSeasonConfigIndex(ThePlayer::User(), CurrentGame::ServerTime()));
  }
  static std::string EventInfo() {
    const MultiplayerEvent* event = MultiplayerEvent::LoadEvent(LEAGUE);
    // A missing event leaves season null, so "no season" answers both cases and the event can be
    // used freely below.
    const auto* season = event ? event->GetCurrentSeasonConfig(ThePlayer::User(), CurrentGame::ServerTime()) : nullptr;
    if (!season) return "no season";
    std::string info = Log::Fill("{0} Leaderboard ID: {1} Season Level: {2}",
                                 {event->GetName(), event->matchmakingLeaderboard.leaderboardName, season->levelName});
    const ScenarioTrapPreset* traps = season->trapPreset.Get();
    // Not every season has a trap preset; the text ends with the level's name when there is none.
    return traps ? info + " Traps: " + traps->name : info;
  }
  static void MatchmakingAndPlay() {
    // Called for its fault alone: without a running game this stops before the state machine is
    // touched or an opponent is asked for.
    ThePlayer::Game();
    // Has to be done before the signal below, which sets the search for an opponent going.
    DeveloperMenu::ConfigureGameFSMBeforeExitting();
    SceneSignals::WantsOpponent.Raise({LEAGUE, MatchDifficulties::NORMAL, "", "", true});
  }

  // Writes one log line for each field of a player. The side goes into the prefix, so that
  // attacker and defender can be told apart.
  static void WriteSide(const char* side, const MatchResultSummary::UserDetails& player) {
    // Generic, because the fields are of different types.
    auto write = [&](const char* field, const auto& value) {
      Log::Info("[RetrieveMatchResults] matchResult.{0}.{1}{2}", side, field, value);
    };
    write("cityLevel", player.cityLevel);
    write("fame", player.fame);
    write("metalevel", player.metalevel);
    write("name", player.name);
    write("playerId", player.playerId);
    write("remainingLifePercentage", player.remainingLifePercentage);
    write("totalPower", player.totalPower);
  }
  static void Write(const MatchResultSummary& result) {
    WriteSide("attacker", result.attacker);
    WriteSide("defender", result.defender);
    auto write = [](const char* field, const auto& value) {
      Log::Info("[RetrieveMatchResults] matchResult.{0}{1}", field, value);
    };
    write("eventId", result.eventId);
    write("matchDate", result.matchDate.Format("yyyy-MM-dd HH:mm:ss"));
    write("revengeTaken", result.revengeTaken);
    write("rewardClaimed", result.rewardClaimed);
    write("uploadId", result.uploadId);
    write("winnerId", result.winnerId);
  }
  // Those that his city keeps, the newest first.
  static void RetrieveMatchResults() {
    // Without a connection the log stays untouched and the player is told why.
    if (!QevOnlineManager::IsOnline()) return Panel::Tell("There is no connection");
    auto results = ThePlayer::Game().GetMatchResultsLog();
    for (auto& result : results) Write(*result);
    // Told even when there are no results, so that an empty log isn't taken for a button that
    // failed.
    Panel::Tell(Counted(results.size(), "result") + " in the log");
  }
};
const Panel::Entry database{"Database", AdminDBMenu::Rows};
}  // namespace
