#pragma once
#include "core/trade/Offer.h"
#include "data/live_ops/LiveEventData.h"
#include "rules/events/LiveEventManager.h"

// The player's run through the live event: what he may do now, what it costs, and the deeds themselves, each of which
// the saved game has whole or not at all.
class LiveEventRun {
 public:
  enum class Mode {
    None,     // there is no event, or none for him
    Preview,  // it begins later
    PreJoin,
    InProgress,
    NeedToContinue,                // out of lives
    NeedToContinueAndClaimReward,  // likewise, with something won
    ClaimReward,                   // through with it
    Completed,                     // likewise, with nothing more to claim
    Finished                       // its time is over
  };
  using Bundle = LiveEventManager::Bundle;

  static Mode GetMode();
  static bool IsOver(const std::string& eventDataId);               // or another one has taken its place
  static LiveEventData* Mine();                                     // of the current event; none without a place in it
  static int NextStage();                                           // that the next fight plays
  static int StagesPassed();                                        // of those that the player may play
  static bool IsEarned(int stageIndex);                             // what that stage gives
  static DateTime NextFights();                                     // unset if the same ones stay to the end
  static void FixHqLevel();                                         // before anything of the run is shown
  static std::shared_ptr<MatchSnapshot> LookAhead(int stageIndex);  // as it would be fought now
  static BaseMatch* StageOf(const MatchSnapshot& match);            // none until its event is there, or over
  static Offer OfferFight();                                        // only the first fight of a run may cost something
  static Offer OfferLives();                                        // all of them
  static bool Fight();                                              // joins if need be, and leaves for the arena
  static bool ThereIsAnotherStage(int stageIndex);                  // to be fought at once
  static bool GoOn(int stageIndex);                                 // from one arena into the next
  static bool RestoreLives();
  static bool HasRewardToBeClaimed();
  // It waits among the pending rewards from then on, and the run is over: for good, or until it begins anew.
  static Bundle ClaimReward();

  static void OnMatchDecided(const MatchResult& result);
  static void OnMatchProcessed(const MatchResult& result);

 private:
  static void Join();
  static bool StartStage(int stageIndex);
  static LiveEventData* RunOf(const MatchSnapshot& match);
  static void Count(LiveEventData& run, const MatchResult& result);
  static void Win(LiveEventData& run, const MatchSnapshot& match);
};
