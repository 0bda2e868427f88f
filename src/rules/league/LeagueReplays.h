#pragma once
#include "engine/standard.h"

struct MatchResult;

// The player's own fights against others, to be watched again: files beside the saved game, named by the summary's
// upload id.
namespace LeagueReplays {
// Its name, made anew unless there is one already; none for a fight that was not recorded. Without a name of its own
// only one in which somebody gave an order is kept.
std::string Keep(const MatchResult& result, std::string name = "");
std::shared_ptr<MatchResult> Load(const std::string& name);
void Delete(const std::string& name);
}  // namespace LeagueReplays
