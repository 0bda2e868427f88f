#pragma once
#include "data/items/ChestReward.h"
#include "data/player/PlayersOwn.h"
#include "engine/world/component.h"
#include "rules/clans/server/ChestRequests.h"

class RewardsRegistry;

ENUM(ClanChestChallengeState, int32_t, None, NoClan, InProgress, WaitingForConsume, NeedNewChallenge,
     NoParticipedInThisClanChest, NoRewardEarned, ClanWithInsufficientMembers)
ENUM(ClanChestChallengeRewardTier, int32_t, None, Tier1, Tier2, Tier3, NoReward)

// The clan's goal of the week: counts what the player brings to it, and gives him the chest that his clan has opened.
class ClanChestChallengeController : public Component {
 public:
  using State = ClanChestChallengeState;
  using Tier = ClanChestChallengeRewardTier;
  using Goals = std::array<int, 3>;
  static inline Ref<ClanChestChallengeController> Instance;
  Event<> onRefresChallenge;
  DESCRIBED_CLASS(ClanChestChallengeController)

  void Initialize();  // as the server says
  State GetState() const { return m_state; }
  // The one that runs, or has ended and waits for the player.
  const ClanChestChallenge* GetChallenge() const { return ended_ ? &*ended_ : running_ ? &*running_ : nullptr; }
  void PostClanChestScore(int score);
  // Of the challenge that has ended, once. None when the clan has not reached the first goal.
  std::shared_ptr<RewardsRegistry> FinishClanChest();

  static Goals GetGoals(int members);
  static Goals GetGoals(const ClanChestChallenge& challenge);
  static Tier GetTierOfRewardFromScore(int score, const Goals& goals);
  static const ChestReward::ChestRewardInfo* GetRecipe(Tier tier);

 protected:
  void OnCreate() override;

 private:
  void Drop(const std::string& id);
  void Take(const GetClanChestChallengeData::Answer& answer);
  void Tell() const;
  void CountWaitingPoints();
  static void CreateEndMessage(const ClanChestChallenge& ended);
  void SetState(State state);
  State m_state = State::None;  // until the server has told
  std::optional<ClanChestChallenge> running_, ended_;
  PlayersOwn<bool> isTold_;  // whether one runs
};
