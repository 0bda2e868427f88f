/*
 * Runs the wheel game: StartGame takes the price and rolls a wheel, Spin moves the drawn prize
 * into the bag or ends in death, and the player then goes on with NextRound, AddRetry or TakeBag.
 * The game itself lies in the saved progress and is reached through Game(), so controllers share
 * it. The configurator and the pieces belong to each controller: Init must come first, and
 * ShowWheel rebuilds the pieces. An empty wheel in a living game means that the round is won.
 */
#include "rules/events/carnival/SpinController.h"

#include "data/player/CurrentGame.h"
#include "data/player/ProgressRecords.h"
#include "data/player/RosterRecords.h"
#include "data/storage/SaveSoon.h"
#include "engine/base/guid.h"
#include "engine/base/log.h"
#include "engine/base/random.h"
#include "rules/events/carnival/Carnival.h"
#include "rules/rewards/ChestRewardGenerator.h"

namespace {
constexpr float FREE_AT_EACH_SIDE = 0.15f;  // of a slice: the wheel never stops on a border

// Its tickets have brought nothing yet: it waits for the next carnival.
bool IsUntouched(const SpinGameData& game) { return game.actualRound == 0 && game.bag.empty() && !game.isDead; }
}  // namespace

// Returns a reference, so that callers can replace or remove the game in the progress. The
// assignment belongs to the last branch only: without a loaded game the static slot is emptied at
// each call, and nothing written to it lasts.
std::shared_ptr<SpinGameData>& SpinController::Game() {
  static std::shared_ptr<SpinGameData> none;
  return CurrentGame::gameData ? CurrentGame::Progress().spinGame : none = nullptr;
}

bool SpinController::Init() {
  roundSpinPieces.clear();
  Carnival carnival = Carnival::Get();
  SpinConfigurator_ = carnival ? carnival.record->SpinConfiguratorSO : nullptr;
  if (!SpinConfigurator_) return false;
  // The saved game may stem from another carnival. An untouched one moves over to the present
  // carnival; one that has been played is ended, and its bag is paid out unless the player is
  // dead.
  if (Game() && Game()->carnivalId != carnival.record->id) {
    if (IsUntouched(*Game())) {
      Game()->carnivalId = carnival.record->id;
      // The old wheel was rolled from the other carnival's prizes, so it has to be rolled again.
      GenerateRoundRewards(0);
    } else {
      End("Left Wheel", !IsDead());
    }
  }
  // The end may have been moved since the game was saved, and EndForgottenGame relies on it.
  if (Game()) Game()->carnivalEnd = carnival.end;
  ShowWheel();
  return true;
}

bool SpinController::HasGame() const { return Game() != nullptr; }
int SpinController::GetRound() const { return Game() ? Game()->actualRound : -1; }
bool SpinController::IsDead() const { return Game() && Game()->isDead; }
bool SpinController::IsRoundWon() const { return Game() && !Game()->isDead && Game()->wheel.empty(); }
// Rounds count from 0, so with three wheels 0 to 2 are played and 3 means that all are done. The
// wheel is empty then too, so IsRoundWon is also true; NextRound has to ask both.
bool SpinController::IsFinalRound() const {
  return SpinConfigurator_ && GetRound() >= int(SpinConfigurator_->rounds.size());
}

SpinController::Bundle SpinController::GetBag() const {
  auto bag = std::make_shared<RewardsRegistry>();
  if (Carnival carnival = Carnival::Get()) bag->chestPath = carnival.record->m_smallChestPrefabPath;
  if (Game())
    for (const SaveableRegistry& won : Game()->bag) bag->Merge(RewardsRegistry::LoadRegistry(won));
  return bag;
}

RewardsRegistry::Lines SpinController::GetPrizes() const {
  RewardsRegistry::Lines prizes;
  if (Game())
    for (size_t i = Game()->bag.size(); i-- > 0;)
      for (auto& line : RewardsRegistry::LoadRegistry(Game()->bag[i]).GetAllRewardsInOrder()) prizes.push_back(line);
  return prizes;
}

// The game.

Offer SpinController::OfferGame() const {
  Carnival carnival = Carnival::Get();
  if (!SpinConfigurator_ || !carnival) return {.refusal = {"CARNIVAL_IS_OVER"}};
  Offer offer{.cost = {carnival.record->m_carnivalSpinCost}};
  if (HasGame()) offer.refusal = {"NO_LONGER_AVAILABLE"};
  // Tested last, so a lack of tickets replaces the refusal for a game that is already going on.
  if (!offer.IsAffordable()) offer.refusal = {"SEASON_SPIN_NOT_RESOURCES_ERROR_TICKET"};
  return offer;
}

// The prizes of the first wheel are rolled within the purchase and saved with the game, so they
// are settled before any spin.
bool SpinController::StartGame() {
  Carnival carnival = Carnival::Get();
  return OfferGame().Take("Start_Minigame", [&] {
    Game() = std::make_shared<SpinGameData>();
    Game()->carnivalId = carnival.record->id;
    Game()->carnivalEnd = carnival.end;
    Game()->spinRoulleteId = NewGuid();
    GenerateRoundRewards(0);
  });
}

// The round's retries go back to 0, and with them the relief on dead slices. The game's total in
// actualRetrys stays, so retries don't get back to their first price. After the last wheel only
// the round number moves on, since there is nothing more to roll.
void SpinController::NextRound() {
  if (!IsRoundWon() || IsFinalRound()) return;
  Game()->roundRetries = 0;
  ++Game()->actualRound;
  roundSpinPieces.clear();
  if (!IsFinalRound()) GenerateRoundRewards(Game()->actualRound);
  SaveSoon("Round_Minigame");
}

bool SpinController::IsRetried() const { return Game() && Game()->roundRetries > 0; }

int SpinController::GetRetryCost() const {
  if (!SpinConfigurator_ || SpinConfigurator_->retryCosts.empty()) return 0;
  const std::vector<int>& costs = SpinConfigurator_->retryCosts;
  int bought = Game() ? Game()->actualRetrys : 0;
  // With costs of 5, 10 and 20, the first retry costs 5, the third 20, and so does the eighth,
  // because the index is clamped to the last entry.
  return costs[size_t(std::clamp(bought, 0, int(costs.size()) - 1))];
}

Offer SpinController::OfferRetry() const {
  if (!IsDead()) return {.refusal = {"NO_LONGER_AVAILABLE"}};
  return {.cost = {{ResourceTypes::HARD_COIN, GetRetryCost()}}};
}

// The wheel and the bag are left as they were, so the same round is spun again for the same
// prizes.
bool SpinController::AddRetry() {
  return OfferRetry().Take("Continue_Minigame", [] {
    Game()->isDead = false;
    ++Game()->actualRetrys;
    ++Game()->roundRetries;
  });
}

SpinController::Bundle SpinController::End(const char* reason, bool giveRewards) {
  if (!Game()) return nullptr;
  // The bag is read before the game is removed, because GetBag builds it from the game's data.
  Bundle bag = giveRewards ? SpinController().GetBag() : nullptr;
  Game() = nullptr;
  if (bag && !bag->HasRewards()) bag = nullptr;
  if (bag) bag->StoreInPendingRewards(false);
  // Comes last, when the game is gone and its prizes are stored, so that the save holds both
  // changes.
  SaveSoon(reason);
  return bag;
}

SpinController::Bundle SpinController::TakeBag() {
  // A dead player gets null, as the bag is lost. Whether he is dead must be known before End
  // removes the game.
  Bundle bag = End("CollectRewards_Minigame", !IsDead());
  ShowWheel();
  return bag;
}
void SpinController::GoBackSpin() {
  End("GiveUp_Minigame", false);
  ShowWheel();
}

// For games nobody came back to. One is kept while its noted end is still ahead, while it is
// untouched, or while the same carnival still runs because its end was moved.
void SpinController::EndForgottenGame() {
  if (!Game() || CurrentGame::ServerTime() < Game()->carnivalEnd || IsUntouched(*Game())) return;
  if (Carnival carnival = Carnival::Get(); carnival && carnival.record->id == Game()->carnivalId) return;
  End("Forgotten_Minigame", !Game()->isDead);
}

// The wheel.

SpinController::Bundle SpinController::GenerateRewardRegistry(const SpinPrize& prize) {
  ChestRewardGenerator::Recipe recipe;
  recipe.ramdomContent = {{1, prize.itemOrLootTable, prize.rarity}};
  return ChestRewardGenerator::GenerateReward(recipe, CurrentGame::Roster().GetFightersTweakedMetalevel(), "", false,
                                              true);
}

// A dead slice gets an empty registry, so that the wheel keeps one entry for each prize, in the
// same order. Spin and ShowWheel find a slice's reward by that index.
void SpinController::GenerateRoundRewards(int round) {
  Game()->wheel.clear();
  for (const SpinPrize& prize : SpinConfigurator_->rounds[size_t(round)].prizes)
    Game()->wheel.push_back(prize.isDead ? SaveableRegistry() : GenerateRewardRegistry(prize)->Save());
  ShowWheel();
}

// Lays the slices out from 360 degrees down to 0 by their visual weight. Weights of 1, 1 and 2
// have shares of 0.25, 0.25 and 0.5, so the borders are 360, 270, 180 and 0. A won or finished
// round shows nothing.
void SpinController::ShowWheel() {
  roundSpinPieces.clear();
  if (!SpinConfigurator_ || !Game() || IsRoundWon() || IsFinalRound()) return;
  const std::vector<SpinPrize>& prizes = SpinConfigurator_->rounds[size_t(GetRound())].prizes;
  // Rolling calls ShowWheel again, but the sizes agree by then, so this doesn't go round in
  // circles.
  if (prizes.size() != Game()->wheel.size()) return GenerateRoundRewards(GetRound());  // the game was updated since
  float sumRoundWeight = 0, from = 360;
  for (const SpinPrize& prize : prizes) sumRoundWeight += prize.visualWeight;
  for (size_t i = 0; i < prizes.size(); ++i) {
    SpinPiece piece{&prizes[i]};
    piece.realPieceWeight = prizes[i].visualWeight / sumRoundWeight;
    piece.initRadialPos = from;
    // The last slice ends at exactly 0, so rounding leaves no gap.
    piece.finalRadialPos = from = i + 1 == prizes.size() ? 0 : from - 360 * piece.realPieceWeight;
    roundSpinPieces.push_back(piece);
    if (prizes[i].isDead) continue;
    RewardsRegistry rolled = RewardsRegistry::LoadRegistry(Game()->wheel[i]);
    if (rolled.HasRewards())
      roundSpinPieces.back().rewardCollection = rolled.GetAllRewardsInOrder().front();
    else
      Log::Error("[ERROR] NO REWARD found on spin");
  }
}

// What is returned is a factor, not an amount to take off: 0.25 leaves a dead slice a quarter of
// its weight. Needs a configurator.
float SpinController::GetDeadSliceWeightReduction() const {
  return SpinConfigurator_->deadReductionChancesByRetry.At(float(Game() ? Game()->roundRetries : 0));
}

// Sorts the given list in place, heaviest first, by the authored weights without the relief for
// dead slices.
std::vector<const SpinPiece*>& SpinController::OrderPrizesListByWeight(std::vector<const SpinPiece*>& pieces) {
  for (size_t i = 0; i < pieces.size(); ++i)
    for (size_t j = i + 1; j < pieces.size(); ++j)
      if (pieces[i]->prize->realWeight <= pieces[j]->prize->realWeight) std::swap(pieces[i], pieces[j]);
  return pieces;
}

float SpinController::WeightOf(const SpinPiece& piece) const {
  return piece.prize->realWeight * (piece.prize->isDead ? GetDeadSliceWeightReduction() : 1);
}

// Uses the same weights as Draw, so the chance told is that of the draw. One dead slice of 1 among
// others of 3 in sum gives 0.25; with a factor of 0.5 it is 0.5 / 3.5, about 0.14.
float SpinController::GetDeadChance() const {
  float dead = 0, total = 0;
  for (const SpinPiece& piece : roundSpinPieces) {
    total += WeightOf(piece);
    if (piece.prize->isDead) dead += WeightOf(piece);
  }
  return total > 0 ? dead / total : 0;
}

// Walks along the summed weights until the drawn number is reached. For weights 5, 3 and 2, a draw
// of 6 passes the first sum, 5, and stops at the second, 8. There must be at least one piece,
// which Spin makes sure of.
const SpinPiece* SpinController::Draw() const {
  float total = 0, reached = 0;
  std::vector<const SpinPiece*> pieces;
  for (const SpinPiece& piece : roundSpinPieces) {
    pieces.push_back(&piece);
    total += WeightOf(piece);
  }
  float drawn = Random::General().Range(0.0f, total);
  for (const SpinPiece* piece : OrderPrizesListByWeight(pieces))
    if (drawn <= (reached += WeightOf(*piece))) return piece;
  // The sums are added up in different orders and may differ slightly; the heaviest piece then
  // stands in.
  return pieces.front();  // lost in rounding
}

const SpinPiece* SpinController::Spin() {
  if (IsDead() || roundSpinPieces.empty() || !Game() || Game()->wheel.empty()) return nullptr;
  const SpinPiece* piece = Draw();
  if (piece->prize->isDead) {
    Game()->isDead = true;
  } else {
    // The pointer's distance from the start of the pieces is the slice's index, and the wheel has
    // the same order. This is why Draw must return a pointer into roundSpinPieces and not to a
    // copy.
    Game()->bag.push_back(Game()->wheel[size_t(piece - roundSpinPieces.data())]);
    // Emptying the wheel marks the round as won and blocks another spin until NextRound. The
    // pieces remain, so the returned pointer holds until they are rebuilt.
    Game()->wheel.clear();
  }
  SaveSoon("Spin_Minigame");
  return piece;
}

// A slice from 270 to 180 has a margin of 13.5, so the angle lies between 193.5 and 256.5 before
// it is cut to whole degrees. At the narrowest slice of 7 degrees the margin is 1.05, more than
// the cut can take away, so the angle stays inside.
int SpinController::GetAngleIn(const SpinPiece& piece) const {
  float margin = (piece.initRadialPos - piece.finalRadialPos) * FREE_AT_EACH_SIDE;
  return int(Random::General().Range(piece.finalRadialPos + margin, piece.initRadialPos - margin));
}
