#pragma once
#include "data/enums/ResourceTypes.h"
#include "engine/world/component.h"
#include "rules/achievements/AchievementMission.h"

struct FighterData;

// Counts what the player does, and gives the reward of each level that is reached, once.
class AchievementsManager : public Component {
 public:
  static Ref<AchievementsManager> Instance;
  static Event<const AchievementMission&> AchievementUnlockedEvent;  // one of its levels is reached
  DESCRIBED_CLASS(AchievementsManager)

  // With a game that was loaded: credits what was done before anybody counted.
  void Initialize();

  static const std::vector<AchievementMission>& GetAll();
  static const AchievementMission* Get(const std::string& id);
  // In the order of the table, up to that category, without those whose road the map hasn't got.
  static std::vector<const AchievementMission*> GetListByCategory(GlobalDifficulty category);
  static int ChekforPendingToClaimAchievements();  // of those that are shown

  // False when nothing changed: all levels are reached, or nobody knows it.
  static bool IncreaseValue(const std::string& id, float valueToAdd);
  static bool SetValue(const std::string& id, float totalValue);
  static void SetCityLevel(int level);  // counted from 0

  // Gives the reward that waits and makes the next level's wait, in one step with the save.
  static bool ApplyReward(const AchievementMission& mission, Object* source = nullptr);

 protected:
  void OnCreate() override;

 private:
  void HandleOnResourceGained(ResourceTypes type, int amount);
  void HandleOnLevelUp(FighterData& fighter);
};
