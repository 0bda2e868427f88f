#pragma once
#include "core/trade/Offer.h"
#include "data/live_ops/SpinGameData.h"
#include "rules/events/carnival/SpinConfigurator.h"
#include "rules/rewards/RewardsRegistry.h"

// A slice of the wheel that is played. It covers the angles above finalRadialPos, up to initRadialPos.
struct SpinPiece {
  const SpinPrize* prize = nullptr;
  RewardsRegistry::Line rewardCollection;  // none on a dead slice
  float realPieceWeight = 0;               // its share of the full turn
  float initRadialPos = 0, finalRadialPos = 0;
};

// The carnival's game of chance. A ticket's price buys all rounds, each with a wheel of its own. Whatever is won lies
// in the bag; a dead slice empties it, unless the player buys himself back in; he may take it home between two rounds.
//
// The game is part of the saved one. What a spin comes to is drawn and kept before the wheel moves.
class SpinController {
 public:
  using Bundle = std::shared_ptr<RewardsRegistry>;
  using Pieces = std::vector<SpinPiece>;

  // Takes up the game that was left, or waits for a new one. False when this carnival's wheel can't be played.
  bool Init();
  const SpinConfigurator* GetConfigurator() const { return SpinConfigurator_; }
  const Pieces& GetSpinPieces() const { return roundSpinPieces; }  // none without a game
  int GetRound() const;  // -1 before the first one; as many as there are when all are won
  bool HasGame() const;
  bool IsDead() const;
  bool IsFinalRound() const;                 // all are won
  bool IsRoundWon() const;                   // and the next one not begun
  Bundle GetBag() const;                     // empty without a game
  RewardsRegistry::Lines GetPrizes() const;  // what is in it, the latest first

  Offer OfferGame() const;
  bool StartGame();
  void NextRound();
  // Draws where the wheel stops, and keeps what that brings. None when there is nothing to spin.
  const SpinPiece* Spin();
  int GetAngleIn(const SpinPiece& piece) const;  // somewhere in it, a little away from its neighbours

  int GetRetryCost() const;
  bool IsRetried() const;  // this round was bought back
  Offer OfferRetry() const;
  bool AddRetry();

  // Ends the game. The bag waits in the saved game from then on; none when it was empty or lost.
  Bundle TakeBag();
  void GoBackSpin();  // without it
  // A game of a carnival that is over ends by itself, with its bag. One without a spin waits for the next carnival.
  static void EndForgottenGame();

  float GetDeadSliceWeightReduction() const;
  float GetDeadChance() const;  // of the next spin
  // The heaviest first; equal ones change places each time that they are compared.
  static std::vector<const SpinPiece*>& OrderPrizesListByWeight(std::vector<const SpinPiece*>& pieces);

 private:
  static std::shared_ptr<SpinGameData>& Game();
  void GenerateRoundRewards(int round);
  void ShowWheel();
  static Bundle GenerateRewardRegistry(const SpinPrize& prize);
  static Bundle End(const char* reason, bool giveRewards);
  const SpinPiece* Draw() const;
  float WeightOf(const SpinPiece& piece) const;

  const SpinConfigurator* SpinConfigurator_ = nullptr;
  Pieces roundSpinPieces;
};
