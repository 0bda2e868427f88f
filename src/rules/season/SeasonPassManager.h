#pragma once
#include "core/trade/Offer.h"
#include "engine/world/component.h"
#include "rules/rewards/RewardsRegistry.h"
#include "rules/season/SeasonPassDefinitionSO.h"
#include "rules/season/SeasonPassMissionSystem.h"

// The season pass: missions give points, points reach stages, and every stage has a present for all and one for whoever
// bought the pass or is a VIP. Its record is the saved game's. Until the season is open to the player, and the server
// was heard once, every question is answered as if nothing had been done.
class SeasonPassManager : public Component {
 public:
  using Bundle = std::shared_ptr<RewardsRegistry>;
  using Recipe = ChestReward::ChestRewardInfo;
  static constexpr const char* SEASON_PASS_REWARD = "SEASON_PASS_REWARD";
  static constexpr int SCORE_MULTIPLIER = 2;  // of a mission's points, with the pass
  static constexpr const char* RED_CHEST_PATH = "MerchantChest/Merchant_HardCoin_Chest_Prefab_Low";
  static constexpr const char* EAGLE_CHEST_PATH = "MerchantChest/Merchant_SpecialOffer_Chest_Prefab";
  static constexpr int FIRST_EAGLE_STAGE = 9;
  static constexpr int SEASON_PASS_LEVEL_DENOMINATOR = 5;  // of the gladiators' levels
  static constexpr int NUMBER_OF_DECORATION_TOKENS_FOR_SPECIAL = 5;
  static constexpr const char* DECORATION_TOKEN_REWARD = "Decoration Token";

  static Ref<SeasonPassManager> Instance;
  static Event<const SeasonPassMission&> MissionCompleted;  // its points wait to be taken

  int m_requiredUserLevel = 4;                // of the headquarters
  std::vector<int> m_totalCostOfSkipByLevel;  // hard coins for a whole season
  bool m_debug = false;                       // that is offered to every developer
  SeasonPassMissionSystem::CategoryWeights m_categoryWeights;
  DESCRIBED_CLASS(SeasonPassManager)

  // Opens the season unless something is against it, and begins the first one: as the game starts, or else once the
  // player looks at it. Every other one begins when he says so: until then he can still take, or buy, what he has
  // reached.
  bool Initialize();
  static Refusal WhyClosed();    // no connection, or the headquarters is too small
  static bool IsOpenToPlayer();  // his headquarters is large enough
  static bool IsInitialized();

  // The season.
  static const SeasonPassDefinitionSO* GetCurrentDefinition();
  static DateTime GetEndDateUtc();
  static bool HasEnded();  // its days are over; never without a connection
  static bool IsOver() { return HasEnded() || GetTotalProgress() >= 1; }
  // Hands out what was not taken yet, that of the stage under way included, as one present, and begins the next one.
  // Not before its days are over, unless forced.
  bool GoToNextSeason(bool force);
  // By developers; a purchase counts also before the season has begun (`QevShopManager`).
  static void SetCurrentSeasonAsPurchased(bool purchased);
  static bool IsCurrentSeasonPurchased();
  static bool UserHasAccessToPremiumContent();  // bought it, or is a VIP
  static bool DoesPassBringMore();

  // Points.
  static int GetTotalScore();
  static float GetTotalProgress();
  static int GetCurrentStageIndex();  // -1 without a season
  static int GetStageScore(int stage);
  static float GetStageProgress(int stage);
  static bool IsStageCompleted(int stage);
  static int GetScoreMultiplier(bool forcePremium);
  void AddScore(int points);
  void CompleteStage(int stage);
  void ReachAllStages();  // without a place in the ranking
  // All stages for hard coins: the fewer are left, the cheaper. Not for players of whom it is to be kept.
  bool IsActiveSkipSeason() const;
  int GetSkipSeasonCost() const;
  Offer OfferAllStages() const;
  bool CompleteAllStages();

  // What the stages give.
  static bool IsRewardClaimed(bool premium, int stage);
  static bool CanClaim(int stage);
  // Everything of a reached stage that is open. It waits in the saved game from the same step on; none when nothing
  // was.
  Bundle ClaimStage(int stage);
  // A season's token is worth decoration tokens to whoever has its statue already.
  static Recipe GetRewardOfSpecialTokens(Recipe reward);

  // Missions.
  static std::vector<const SeasonPassMission*> GetActiveMissions();
  const SeasonPassMissionSystem& Missions() const { return missions_; }
  static void TryAddScoreToMission(const std::string& missionId, int quantity);
  // Takes its points, and another comes. Forced, it need not be done, nor the season go on.
  bool CompleteMission(int slot, bool force = false);
  Offer OfferSkip(int slot) const;
  bool SkipMission(int slot);  // the same for what its offer asks, done or not

  static int GetSeasonPassNotifications();  // that wait for the player

 protected:
  void OnCreate() override;

 private:
  static SeasonPassData& Season();  // of whoever plays
  void ListenToDeeds();
  bool TakePoints(int slot);
  Bundle GenerateStageReward(bool premium, const SeasonPassStage& stage) const;
  Bundle ClaimStageRewards(int stage) const;  // marks them; whoever asks keeps them
  void GiveOpenRewards(int stages) const;
  void GiveRewardsOfPatron();
  SeasonPassMissionSystem missions_{m_categoryWeights};
  bool m_initialized = false;
  bool completingAll = false;
};
