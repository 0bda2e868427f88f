#pragma once
#include "rules/rewards/StatueSO.h"

// A statue that is opened at once, and only in the city; elsewhere it waits. The city plugs in.
class StatueOpenedInCity : public StatueSO {
 public:
  static inline std::function<bool()> isInCity;
  static inline std::function<void(const StatueSO&)> presentNewGladiator;
  static constexpr const char* ERROR_CITY = "NEED_TO_BE_OPENED_IN_CITY";

  int ApplyReward(const RewardCollection& reward, bool isPayment, Object* source) override;
  std::string CanApplyReward(const RewardCollection& reward, bool force) const override;
  bool IsForSale() const override { return false; }
  bool StoreAsPendingIfErrorExist() const override { return storeAsPendingIfErrorExist || !IsInCity(); }
  static const Type& StaticType();
  static void Describe(TypeBuilder<StatueOpenedInCity>& type);

 protected:
  static bool IsInCity() { return isInCity && isInCity(); }
};

// Always gives a gladiator of its group, and unlocks the group.
class GroupUnlockStatueSO : public StatueOpenedInCity {
 public:
  UnlockGroup m_unlockGroup = UnlockGroup::NONE;
  UnlockGroup GetUnlockGroup() const { return m_unlockGroup; }
  int ApplyReward(const RewardCollection& reward, bool isPayment, Object* source) override;
  const FighterTypeUnlockSO::Group* GetUnlockGroupContent(int hqLevel) const override;
  DESCRIBED_CLASS(GroupUnlockStatueSO)
};

ENUM(UnlockMode, int, NONE, AUTO, RANDOM)

// Chooses by itself which group it unlocks: the next one, or one that stays the same all day.
class AutoGroupUnlockStatueSO : public StatueOpenedInCity {
 public:
  using UnlockMode = ::UnlockMode;
  static constexpr const char* ERROR_KEY = "STATUE_AUTO_FIGHTER_UNLOCK_ERROR";
  UnlockMode m_unlockMode = UnlockMode::NONE;
  std::string CanApplyReward(const RewardCollection& reward, bool force) const override;
  const FighterTypeUnlockSO::Group* GetUnlockGroupContent(int hqLevel) const override;
  DESCRIBED_CLASS(AutoGroupUnlockStatueSO)
};
