/*
 * Writes recorded fights to files of their own and reads or deletes them by name; the prefix marks
 * the names that belong here.
 */
#include "rules/league/LeagueReplays.h"

#include "data/matches/MatchResult.h"
#include "data/storage/LocalSaveGame.h"
#include "engine/base/guid.h"

namespace {
constexpr ConversionMode MODE = ConversionMode::CompressedAndEncrypted;
constexpr const char* PREFIX = "Fight_";
}  // namespace

std::string LeagueReplays::Keep(const MatchResult& result, std::string name) {
  // A given name skips the test for orders, so a fight can be written again under its old name.
  if (!result.HasReplay() || (name.empty() && !result.replayInfo->ThereIsReplay())) return "";
  if (name.empty()) name = PREFIX + NewGuid();
  return LocalSaveGame<MatchResult>::Write(name, result) ? name : "";
}

std::shared_ptr<MatchResult> LeagueReplays::Load(const std::string& name) {
  return name.starts_with(PREFIX) && SaveFiles::Exists(name, MODE) ? LocalSaveGame<MatchResult>::Read(name, MODE)
                                                                   : nullptr;
}

void LeagueReplays::Delete(const std::string& name) {
  // A name without the prefix deletes nothing, so the caller need not know whether a replay was
  // kept.
  if (name.starts_with(PREFIX)) SaveFiles::Delete(name, false);
}
