#pragma once
#include "data/matches/GenerationDataForSnapshots.h"
#include "data/matches/RandomMatchSnapshot.h"
#include "engine/world/component.h"
#include "rules/matches/factory/EnemyLineUp.h"
#include "rules/matches/factory/EnemyPower.h"
#include "rules/matches/factory/MatchSides.h"

class BaseMatch;
class CampaignMatch;
class ChallengeMatch;
class SinglePlayerEventMatch;

// Makes the snapshots that matches are played from: who plays is said by MatchSides, how strong the enemies are by
// EnemyPower, who they are and where they stand by EnemyLineUp.
class MatchsFactory : public Component {
 public:
  using Snapshot = std::shared_ptr<MatchSnapshot>;
  static MatchsFactory& Instance();
  DESCRIBED_CLASS(MatchsFactory)

  // None, with an error, for kinds of matches that are made elsewhere. Without completion it has no enemies yet.
  // The bounds are those of an event, whose stages keep to them.
  static Snapshot GenerateMatchSnapshot(const BaseMatch& baseMatch, MatchDifficulties difficulty, bool complete,
                                        const GenerationDataForSnapshots* generationData = nullptr);
  // Its definition stands in no file: whoever runs the event keeps it until the fight is over.
  static Snapshot GenerateSinglePlayerEventMatch(const SinglePlayerEventMatch& stage, MatchDifficulties difficulty,
                                                 const GenerationDataForSnapshots* generationData);
  static Snapshot GenerateCampaignMatch(const CampaignMatch& campaignMatch, MatchDifficulties difficulty);
  // As strong as the player is now; it costs nothing.
  static std::shared_ptr<RandomMatchSnapshot> GenerateChallengeMatch(const ChallengeMatch& randomBaseMatch,
                                                                     const std::string& scene,
                                                                     MatchDifficulties difficulty,
                                                                     std::optional<DateTime> endDate);
  // What a match without rewards of its own brings, by loot level.
  static std::vector<RewardCollection> GenerateFixedRewardsForRandomMatch(int lootMetalevel);
  // The same for every round that is won, for who wins so many.
  static std::vector<RewardCollection> GetAccumulatedFixedRewardsForRounds(const RoundsCombatMode& mode, int basePower,
                                                                           int lootMetaLevel, int wonRounds);
  // A match's own come on top of those of its rounds. What an event adds to a match comes with each of them.
  static void SetRewardsOfRounds(MatchSnapshot& match, const RoundsCombatMode& mode, int wonRounds);
  static void CompleteSnapshotWithCombatMode(const BaseMatch& match, MatchSnapshot& matchSnapshot,
                                             bool generatePlayerInfoAgain,
                                             const GenerationDataForSnapshots* generationData = nullptr);
  // Whoever runs events: what every win brings while one is on. It is promised when the match is made.
  static inline std::function<QevResourcesCollection::List()> eventExtras;
  // Once, however often the match is completed; for some only where it brings none of these kinds itself.
  static void PromiseExtras(MatchSnapshot& match, bool onlyNewKinds = false);
  static int GetStableHash(std::string_view name);  // the same on every machine
  // Several matches are made within a millisecond, and the server's time knows no less: they would all be alike.
  static int SeedOfNow();

  // A line for each kind of reward, however often it is listed.
  static SaveableRegistry MakeRegistry(const std::vector<RewardCollection>& rewards);
};
