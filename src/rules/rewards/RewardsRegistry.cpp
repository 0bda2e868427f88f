/*
 * Gathers rewards into lines, gives them, and turns them into their saved form and back.
 * RegisterReward is the way in for drawn, fixed, merged and loaded rewards alike, so the rule of
 * one line for each kind is kept there. Checks and claims walk the same order, the rarest first,
 * so that both spread scarce room alike. Lines are shared pointers: a line claimed through an
 * ordered copy is claimed in the bundle as well, and Save then leaves it out.
 */
#include "rules/rewards/RewardsRegistry.h"

#include "data/player/BelongingsRecords.h"
#include "data/player/CurrentGame.h"
#include "data/storage/SaveSoon.h"
#include "engine/base/log.h"
#include "rules/rewards/ItemReward.h"

void RewardsRegistry::RegisterReward(const RewardCollection& reward) {
  RewardSO* kind = RewardSO::Of(reward);
  if (!kind) return Log::Error("[ERROR] A reward without a kind can't be registered: {0}", reward.rewardType.Path());
  if (reward.quantity < 1)
    return Log::Warning(
        "[WARNING] You are trying to register a reward with the type {0} with a quantity equal o less than 0",
        kind->name);
  auto line = std::find_if(lines_.begin(), lines_.end(), [&](const Line& l) { return l->kind == kind; });
  if (line == lines_.end()) {
    // base() of a reverse iterator points one behind the line found: with classes A, A, B a new
    // kind of A is put at index 2, before B. A class that isn't there yet goes to the end.
    auto lastOfClass = std::find_if(lines_.rbegin(), lines_.rend(),
                                    [&](const Line& l) { return &l->kind->GetType() == &kind->GetType(); });
    auto place = lastOfClass == lines_.rend() ? lines_.end() : lastOfClass.base();
    line = lines_.insert(place, std::make_shared<RewardLine>(reward, *kind));
  }
  (*line)->MergeReward(reward);
  // Counts calls, not pieces: registering 5 and then 3 of a kind makes 2.
  ++(*line)->registrations;
}

void RewardsRegistry::RegisterReward(std::shared_ptr<RewardSO> madeType, int quantity, Rarity rarity) {
  RewardCollection reward;
  reward.madeType = std::move(madeType);
  reward.quantity = quantity;
  reward.rarity = rarity;
  RegisterReward(reward);
}

void RewardsRegistry::RegisterFixedRewardsHelper(const std::vector<RewardCollection>& fixedRewards) {
  // Taken by value, since a rarity that was left open is filled in before registering.
  for (RewardCollection reward : fixedRewards) {
    RewardSO* kind = RewardSO::Of(reward);
    if (kind && reward.rarity == Rarity::NONE) reward.rarity = kind->GetRarity();
    RegisterReward(reward);
  }
}

void RewardsRegistry::RegisterRandomRewardsHelper(const std::vector<RandomReward>& randomRewards, int lootMetaLevel) {
  for (const RandomReward& loot : randomRewards)
    if (auto drawn = loot.GetReward(lootMetaLevel)) RegisterReward(drawn->reward);
}

void RewardsRegistry::Merge(const RewardsRegistry& other) {
  for (const Line& theirs : other.lines_) {
    if (theirs->alreadyClaimed) continue;
    RegisterReward(*theirs);
    // RegisterReward has counted one already: 2 of ours and 3 of theirs make 2 + 1 + (3 - 1) = 5.
    for (const Line& line : lines_)
      if (line->kind == theirs->kind) line->registrations += theirs->registrations - 1;
  }
}

// An empty bundle counts as claimed, so RewardsManager stores nothing for it.
bool RewardsRegistry::IsClaimed() const {
  return std::all_of(lines_.begin(), lines_.end(), [](const Line& line) { return line->alreadyClaimed; });
}

RewardsRegistry::Lines RewardsRegistry::GetAllRewardsInOrder() const {
  Lines ordered = lines_;
  // Each pass brings the rarest of what is left to last: rarities 3, 1, 2 become 2, 1, 3 and then
  // 1, 2, 3. Lines of equal rarity may change places among themselves.
  for (size_t last = ordered.size(); last-- > 0;)
    for (size_t i = last + 1; i-- > 0;)
      if (ordered[i]->rarity != Rarity::NONE && ordered[i]->rarity > ordered[last]->rarity)
        std::swap(ordered[i], ordered[last]);
  return ordered;
}

Rarity RewardsRegistry::GetBestRarity() const {
  Rarity best = Rarity::NONE;
  // NONE stays out of the comparison, whatever its place in the enum.
  for (const Line& line : lines_)
    if (line->rarity != Rarity::NONE && (best == Rarity::NONE || line->rarity > best)) best = line->rarity;
  return best;
}

int RewardsRegistry::GetTotalNumberOfRewards(bool ignoreQuantities) const {
  int total = 0;
  for (const Line& line : lines_) total += ignoreQuantities ? 1 : line->registrations;
  return total;
}

int RewardsRegistry::GetNumberOfRewards(const RewardSO& kind) const {
  for (const Line& line : lines_)
    if (line->kind == &kind) return line->registrations;
  return 0;
}

int RewardsRegistry::GetNumberOfHardCoinsAndRemoveFromReward() {
  for (auto line = lines_.begin(); line != lines_.end(); ++line)
    if ((*line)->kind->name == HARD_COINS_REWARD_KEY) {
      // Coins of a claimed line count as 0, as they were given already, but the line is removed
      // all the same.
      int coins = (*line)->alreadyClaimed ? 0 : (*line)->quantity;
      lines_.erase(line);
      return coins;
    }
  return 0;
}

std::string RewardsRegistry::ToString() const {
  std::string text = "[RewardsRegistry: Id=" + id + "] Rewards: " + std::to_string(lines_.size()) + " ";
  for (const Line& line : lines_) text += line->ToString() + " /n";
  return text;
}

// Each line is told what those before it leave.
template <class Tell>
void RewardsRegistry::TellOfNoRoom(Tell tell) const {
  Lines lines = GetAllRewardsInOrder();
  for (auto line = lines.rbegin(); line != lines.rend(); ++line) {
    // Asked before its own places are taken, else the line would count against itself.
    std::string error = (*line)->CanApplyReward(false);
    (*line)->ReserveSpace();
    if (!error.empty() && !(*line)->StoreRewardIfErrorExist()) tell(error, *(*line)->kind);
  }
  // Reserved places outlast the loop; left standing, they would make a later claim find less room.
  ItemReward::ReleaseReservedSpace();
}

std::vector<std::string> RewardsRegistry::CheckApplyRewardErrors() const {
  std::vector<std::string> errors;
  TellOfNoRoom([&](const std::string& error, const RewardSO&) { errors.push_back(error); });
  return errors;
}

std::vector<std::string> RewardsRegistry::StoresInNeed() const {
  std::vector<std::string> stores;
  TellOfNoRoom([&](const std::string&, const RewardSO& kind) {
    std::string store = kind.GetStore();
    bool isNew = std::find(stores.begin(), stores.end(), store) == stores.end();
    if (isNew && !store.empty()) stores.push_back(store);
  });
  return stores;
}

// Each line is checked only when its turn comes, after the rarer ones have taken their room. A
// line put into the returned bundle also stays unclaimed in this one, so only one of the two may
// be stored or given later.
RewardsRegistry RewardsRegistry::TryToClaimAllRewards(const std::string& context, bool force, Object* source) {
  RewardsRegistry kept;
  kept.isAGift = isAGift;
  kept.isPayment = isPayment;
  kept.msg = msg;
  kept.chestPath = chestPath;
  Lines lines = GetAllRewardsInOrder();
  for (auto line = lines.rbegin(); line != lines.rend(); ++line) {
    if ((*line)->CanApplyReward(force).empty()) {
      if (!(*line)->alreadyClaimed) (*line)->ApplyReward(context, isPayment, source);
    } else if ((*line)->StoreRewardIfErrorExist()) {
      kept.RegisterReward(**line);
    }
  }
  return kept;
}

SaveableRegistry RewardsRegistry::Save() const {
  SaveableRegistry saved;
  static_cast<RewardsBundle&>(saved) = *this;
  for (const Line& line : lines_) {
    auto& ofClass = saved.saveableRewards[line->kind->GetType().name];
    if (line->alreadyClaimed) continue;
    // The same thing may stand in two lines, as a kind made twice.
    auto& stored = ofClass[line->kind->GetResourcesPath()];
    // The first line of a path sets the rarity; those after it only add their quantity.
    if (!stored) {
      stored = std::make_shared<RewardCollection>();
      stored->rarity = line->rarity;
    }
    stored->quantity += line->quantity;
  }
  return saved;
}

// The number of registrations isn't stored: a line that 3 rewards went into comes back with 1.
RewardsRegistry RewardsRegistry::LoadRegistry(const SaveableRegistry& saved) {
  RewardsRegistry live;
  static_cast<RewardsBundle&>(live) = saved;
  for (auto& [type, lines] : saved.saveableRewards)
    for (auto& [path, stored] : lines) {
      if (stored->alreadyClaimed) continue;
      RewardCollection line = RewardLine::LoadAndIni(type, path, *stored);
      if (RewardSO::Of(line))
        live.RegisterReward(line);
      else
        Log::Error("[ERROR] Error loading RewardCollection form disk: {0} {1}", type, path);
    }
  return live;
}

void RewardsRegistry::StoreInPendingRewards(bool limitMaxRewards) {
  if (!CurrentGame::gameData) return;
  auto saved = std::make_shared<SaveableRegistry>(Save());
  CurrentGame::Belongings().StorePendingReward(saved, limitMaxRewards);
  // IsGone and RemoveRewardsReigstry look the bundle up by this id, so the live one must carry
  // that of its saved copy.
  id = saved->id;
  SaveSoon();
}
