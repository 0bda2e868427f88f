#pragma once
#include "engine/world/component.h"
#include "rules/matches/factory/EnemyLineUp.h"
#include "rules/matches/factory/EnemyPower.h"
#include "rules/matches/factory/MatchSides.h"

class BaseMatch;
class CampaignMatch;

// Makes the snapshots that matches are played from. Its parts are classes that can be read and used by themselves.
class MatchsFactory : public Component, public MatchSides, public EnemyPower, public EnemyLineUp {
 public:
  using Snapshot = std::shared_ptr<MatchSnapshot>;
  static MatchsFactory& Instance();
  DESCRIBED_CLASS(MatchsFactory)

  // None, with an error, for kinds of matches that are made elsewhere. Without completion it has no enemies yet.
  static Snapshot GenerateMatchSnapshot(const BaseMatch& baseMatch, MatchDifficulties difficulty, bool complete);
  static Snapshot GenerateCampaignMatch(const CampaignMatch& campaignMatch, MatchDifficulties difficulty);
  static void CompleteSnapshotWithCombatMode(const BaseMatch& match, MatchSnapshot& matchSnapshot,
                                             bool generatePlayerInfoAgain);
  static int GetStableHash(std::string_view name);  // the same on every machine

  // A line for each kind of reward, however often it is listed.
  static SaveableRegistry MakeRegistry(const std::vector<RewardCollection>& rewards);
};
