/*
 * Keeps the results of decided fights in a file of their own until the saved game contains what
 * they changed. Keep adds an entry under a new id, and OnWrittenDown notes that id in the saved
 * game's ongoing match record and drops the entry once that record is saved. An entry is therefore
 * open as long as the record does not name it. ReadOpen filters by this rule, and AreAny and
 * WriteDown build on it to catch up on results that a game left behind.
 */
#include "rules/matches/DecidedMatches.h"

#include "data/player/CurrentGame.h"
#include "data/player/GameData.h"
#include "data/storage/LocalSaveGame.h"
#include "data/storage/SaveSoon.h"
#include "engine/base/guid.h"
#include "rules/matches/definitions/MultiplayerEvent.h"
#include "rules/matches/factory/MatchResults.h"

Event<const MatchResult&> DecidedMatches::OnDecided;

namespace {
constexpr const char* FILE_NAME = "DecidedMatches";
constexpr ConversionMode PACKED = ConversionMode::CompressedAndEncrypted;

struct DecidedMatch {
  std::string id;
  std::shared_ptr<MatchResult> result;
  DESCRIBED(DecidedMatch)
};
struct DecidedMatchesFile {
  std::vector<DecidedMatch> matches;
  DESCRIBED(DecidedMatchesFile)
};
DESCRIBE(DecidedMatch) { FIELDS(id, result); }
DESCRIBE(DecidedMatchesFile) { FIELDS(matches); }

using Matches = std::vector<DecidedMatch>;

// An empty list removes the file instead of storing an empty one, so Read finds nothing to open
// the next time.
void Write(Matches matches) {
  if (matches.empty())
    SaveFiles::Delete(FILE_NAME, false);
  else
    LocalSaveGame<DecidedMatchesFile>::Write(FILE_NAME, {std::move(matches)});
}

// A missing file and one that can't be read both answer an empty list; callers can't tell them
// apart.
Matches Read() {
  if (!SaveFiles::Exists(FILE_NAME, PACKED)) return {};
  auto file = LocalSaveGame<DecidedMatchesFile>::Read(FILE_NAME, PACKED);
  return file ? file->matches : Matches();
}

// The saved game names the last one that was written down in it: a game that was killed may have left it in the file.
Matches ReadOpen() {
  if (!CurrentGame::gameData) return {};
  Matches all = Read();
  // Only the copy in memory is thinned out. Results of other users, and those without a snapshot
  // or a player, stay in the file.
  std::erase_if(all, [&](const DecidedMatch& match) {
    const auto& result = match.result;
    bool isMine = result && result->matchSnapshot && result->matchSnapshot->playerInfo &&
                  result->matchSnapshot->playerInfo->id == CurrentGame::UserId();
    return !isMine || DecidedMatches::IsWrittenDown(match.id);
  });
  return all;
}

void Forget(const std::string& id) {
  Matches all = Read();
  // The file is written again only if an entry was really removed; an unknown id costs one read.
  if (std::erase_if(all, [&](auto& match) { return match.id == id; }) > 0) Write(std::move(all));
}
}  // namespace

std::string DecidedMatches::Keep(std::shared_ptr<MatchResult> result) {
  // The listeners get the result first, because the pointer is moved into the list below and is
  // empty afterwards.
  OnDecided.Raise(*result);
  SaveSoon();
  Matches all = Read();
  all.push_back({NewGuid(), std::move(result)});
  // The id is copied before the list is moved away with the entry that holds it.
  std::string id = all.back().id;
  Write(std::move(all));
  return id;
}

void DecidedMatches::OnWrittenDown(const std::string& id) {
  auto& record = CurrentGame::gameData->onGoingMatch;
  if (!record) record = std::make_shared<OngoingMatch>();
  // The record has room for one id. Once it is replaced, IsWrittenDown no longer knows the former
  // one and its entry would count as open again, so that entry leaves the file first.
  if (!record->id.empty()) Forget(record->id);
  record->id = id;
  // The entry outlives this call on purpose: if the game ends before the save, the old save does
  // not name the id, and the result is processed again from the file.
  WhenSaved([id] { Forget(id); });
}

// Needs loaded game data; ReadOpen checks for it before it asks.
bool DecidedMatches::IsWrittenDown(const std::string& id) {
  const auto& last = CurrentGame::gameData->onGoingMatch;
  return last && last->id == id;
}

bool DecidedMatches::AreAny() { return !ReadOpen().empty(); }

// Handles one entry at most and then returns. False means either that nothing could be processed
// or that the fight was not won, so AreAny is the way to ask for more.
bool DecidedMatches::WriteDown() {
  for (const DecidedMatch& match : ReadOpen()) {
    MatchSnapshot& snapshot = *match.result->matchSnapshot;
    const auto* finds = snapshot.IsPartOfLiveEvent()                                       ? &stageOfEvent
                        : MultiplayerEvent::IsOfBoard(snapshot.originalBaseMatchReference) ? &eventOfBoard
                                                                                           : nullptr;
    if (finds) snapshot.match = *finds ? (*finds)(snapshot) : nullptr;
    // The event is not known yet, or nobody has set the function that finds it. The entry stays in
    // the file for a later call, and the next one gets its turn.
    if (finds && !snapshot.match) continue;
    const BaseMatch* definition = BaseMatch::Find(snapshot);
    if (definition && definition->combatModeSO)
      definition->combatModeSO->DoCustomOperationsBeforeProccesingMatch(*match.result);
    MatchResults::ProcessMatch(match.result);
    OnWrittenDown(match.id);
    return definition && match.result->IsWinner(CurrentGame::UserId());
  }
  return false;
}
