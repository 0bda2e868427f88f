/*
 * Builds a one-round fight between "me" and "AI" for tests, together with the global player state
 * that goes with it. The constructor fills CurrentGame first, then the snapshot, and then lets Add
 * enter three fighters in both the snapshot and the round. The destructor sets both globals back
 * to null, so a second instance alive at the same time would lose its player.
 */
#pragma once
#include "data/matches/MatchResult.h"
#include "data/player/CurrentGame.h"
#include "data/player/GameData.h"
#include "data/player/UserLocalData.h"

// A match that the player "me" has just fought, and what it did to Varro, Livia and Drusus.
struct FinishedMatch {
  std::shared_ptr<MatchResult> result = std::make_shared<MatchResult>();

  explicit FinishedMatch(bool won = true) {
    CurrentGame::gameData = std::make_shared<GameData>();
    CurrentGame::userSaveGame = std::make_shared<UserLocalData>();
    CurrentGame::userSaveGame->user = std::make_shared<UserInfo>();
    CurrentGame::userSaveGame->user->userID = "me";
    auto match = std::make_shared<MatchSnapshot>();
    match->playerInfo = std::make_shared<MatchPlayerInfo>();
    match->playerInfo->id = "me";
    match->enemyInfo = std::make_shared<MatchPlayerInfo>();
    match->enemyInfo->id = "AI";
    result->matchSnapshot = match;
    result->winner = MatchResult::UserInfo(won ? *match->playerInfo : *match->enemyInfo);
    // With won false the two sides swap, yet the three fighters still belong to playerInfo.
    result->loser = MatchResult::UserInfo(won ? *match->enemyInfo : *match->playerInfo);
    MatchResult::RoundResult round;
    round.winner = result->winner;
    round.loser = result->loser;
    Add(round, won, "Varro", 130, 1, 1, 0.64f);
    Add(round, won, "Livia", 130, 0.7f, 1, 0.996f);
    Add(round, won, "Drusus", 80, 0.35f, 1, 0.31f);
    // The round is copied into the list, so fighters have to be added before this.
    result->roundResults.push_back(round);
  }
  ~FinishedMatch() {
    CurrentGame::gameData = nullptr;
    CurrentGame::userSaveGame = nullptr;
  }

  void Add(MatchResult::RoundResult& round, bool won, const std::string& name, int xp, float level, float before,
           float after) {
    auto fighter = std::make_shared<FighterData>();
    fighter->id = fighter->name = name;
    fighter->normalizedHealth = before;
    result->matchSnapshot->playerInfo->fighters[name] = fighter;
    FighterResult change(name);
    change.xp = xp;
    change.currentLevelProgress = level;
    change.startingNormalizedHealth = before;
    change.normalizedHealth = after;
    // Negative after a wound: Varro goes from 1 to 0.64, which gives -0.36.
    change.healthProgressDiff = after - before;
    round.AddFighterResults(change, won);
  }
};
