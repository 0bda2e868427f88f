#pragma once
#include "data/pvp_events/Leaderboards.h"
#include "services/Reply.h"

// One tab of the ranking window. Stands in a source file of the feature:
//
//   const RankingTab league{{.name = "league", .order = 20, .icon = "medal", .label = "WEEKLY_TOURNAMENT", .ask =
//   AskForLeague}};
struct RankingTab {
  struct Content {
    std::string name;  // of its button
    int order = 0;     // from the start of the row
    std::string icon;
    std::string label;             // a key of the texts
    std::function<bool()> isOpen;  // to this player; none: always

    // Its players, the best first. False when the server can't be reached.
    std::function<void(Reply<bool, const Leaderboard&>)> ask;
    std::string scoreIcon = "medal";  // beside what the list goes by
    std::string whenEmpty = "RANKING_EMPTY";

    // In place of a list of players: a layout with a QevContainedWindow.
    std::string page;
  };
  explicit RankingTab(Content content);
  static const std::vector<Content>& All();  // in order
};
