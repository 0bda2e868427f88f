#pragma once
#include "data/player/UserAnalyticsData.h"
#include "data/resources/QevResourcesCollection.h"
#include "engine/world/component.h"
#include "services/Analytics.h"

class BaseMatch;
class CombatManager;
struct FighterData;
struct MatchResult;
struct MatchSnapshot;
enum class MatchDifficulties : int32_t;

// One operation for each event; what happens at the carnival is not evaluated. All can be called at any time: without a
// tracker nothing is told.
class EventTracker : public Component {
 public:
  static inline Ref<EventTracker> Instance;
  static constexpr size_t LONGEST_MISSION_ID = 71;

  std::string firstCombatBaseMatch;  // how the names of the scripted first battle begin: it is never told
  UserAnalyticsData AnalyticsData;
  DESCRIBED_CLASS(EventTracker)

  static void GladiatorSell(const FighterData& fighter, const QevResourcesCollection::List& price);
  static void GladiatorStatueOpen(const FighterData& fighter, const std::string& statue);
  // While a field of chests is open; nothing is told of neither.
  static void KeysPurchased(bool watchVideo, bool hardCoin, int rarityCards, bool videosAvailable);
  static void MultiChestClosed(int usedKeys, bool videoWatched, bool videoAvailable);
  static void ShopEntered(const std::string& context);
  static void ProductViewed(const std::string& productId, const std::string& name);
  static void InAppReceived(const std::string& id);  // of a product or a bundle
  static void CityLevelUpRewardClaim();
  static void VIPChestOpened();
  static void SimpleEvent(const std::string& eventId);
  static void LastApplicationEnd(const std::string& reason);
  static void TutorialStepEvent(const std::string& tutorialId);

  static std::string GetMissionIdFromMatchSnapshot(const MatchSnapshot& snapshot);
  static int GetFighterHealthAverage(const CombatManager& combat, bool isPlayer);
  static int GetFighterTrainingAvergae(const CombatManager& combat, bool isPlayer);
  static int GetFighterPowerAverage(const CombatManager& combat, bool isPlayer);
  static int StoryMissionsInNormalDifficulty();  // that have been won, and the one that is next
  static int GetAvailableFighters();             // who could fight now
  static std::string GetConnectionStatus();

 protected:
  void OnCreate() override;

 private:
  void CombatStarted(CombatManager& combat);
  void CombatEnd(const MatchResult& result);
  static void AddMission(Analytics::Values& values, const MatchSnapshot& snapshot);
  static void AddSides(Analytics::Values& values, const CombatManager& combat);
  static float GetEconomyBalance(const CombatManager& combat, const MatchResult& result);

  double startedAt_ = 0;  // the fight that runs
};
