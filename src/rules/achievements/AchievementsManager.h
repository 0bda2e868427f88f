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

  static std::vector<AchievementMission>& GetAll();  // more may be added
  static const AchievementMission* Get(const std::string& id);
  // In the order of the table, up to that category, without those whose road the map hasn't got.
  static std::vector<const AchievementMission*> GetListByCategory(GlobalDifficulty category);
  static int ChekforPendingToClaimAchievements();  // of those that are shown

  // While it is off nobody counts, as in lessons.
  static void ToggleAchievementsSystem(bool on) { isOn_ = on; }
  static bool GetToggleAchievementsSystem() { return isOn_; }

  // False when nothing changed: all levels are reached, a reward has to be claimed first, or nobody knows it.
  static bool IncreaseValue(const std::string& id, float valueToAdd);
  static bool SetValue(const std::string& id, float totalValue);
  static void SetCityLevel(int level);  // counted from 0

  // Gives the reward that waits and makes the next level's wait, in one step with the save.
  static bool ApplyReward(const AchievementMission& mission, Object* source = nullptr);

  // Missions that are given to the player, one for each slot.
  int achievements = 0;  // how many slots there are
  void AssignMission(const AchievementMission& mission, int slot);
  const AchievementMission* GetAssignedAchievements(int slot) const;  // none in an empty one
  // That was assigned least so far, of all missions up to that category whose time has come; none when there is none.
  const AchievementMission* GetNewAssignedAchievement(GlobalDifficulty highest, int slot);

  // Since the last match began.
  const std::vector<const AchievementMission*>& GetLatestCompletedAchievements() const { return latest_; }
  void InitializeOnPlayStart();

 protected:
  void OnCreate() override;

 private:
  void HandleOnResourceGained(ResourceTypes type, int amount);
  void HandleOnLevelUp(FighterData& fighter);
  void OnUnlocked(const AchievementMission& mission);
  void AssignFirstMissions();
  std::vector<const AchievementMission*> latest_;
  static inline bool isOn_ = true;
};
