#pragma once
#include "engine/base/colour.h"
#include "rules/rewards/RewardsRegistry.h"
#include "rules/rewards/daily/DailyRewardSO.h"

// A reward for every day of the server's clock on which the player comes, in the calendar's order. Days without a gap
// make a streak, and that adds hard coins.
class DailyRewardManager {
 public:
  using Recipe = DailyRewardSO::Recipe;
  using Bundle = std::shared_ptr<RewardsRegistry>;
  static constexpr int CONSECUTIVE_DAYS_LIMIT_QUANTITY = 4;
  static constexpr int HARD_COINS_BY_DAY_STREAK = 3;
  static inline bool m_resetIndex = false;  // begins the calendar anew, once a run

  static const DailyRewardSO& GetCurrentDailyRewardSo();
  static bool ThereIsNewReward();
  static bool IsOver();            // the last one has been taken
  static bool IsConsecutiveDay();  // the last one was taken today or yesterday
  struct Today {
    bool consumed;
    int index;
  };
  static Today GetTodayIndex();
  struct Streak {
    int days, hardCoins;
  };
  static Streak GetDaysStreak(bool isForUi);  // for players today counts

  // Gives the day's reward, which then waits to be opened; none when it is not that day's turn.
  static Bundle CollectReward(int dayIndex);
  static void DebugClaimAllRewards();

  // What a card says of a reward.
  struct RewardInfo {
    std::string sprite, descriptionKey, titleKey;
    int quantity = 0;
    Rarity rarity = Rarity::R1;
    Colour iconColor;
  };
  static RewardInfo GetRewardInfo(const RewardSO& kind, int quantity);
  static std::vector<RewardInfo> GetRewardInfos(const Recipe& reward);
  static RewardInfo GetRewardInfo(const Recipe& reward);  // its best thing stands for all

 private:
  static int CurrentStreak();
};
