#pragma once
#include <set>

#include "engine/world/component.h"
#include "online/Outbox.h"
#include "rules/clan_wars/ClanWarsGraph.h"
#include "rules/clan_wars/server/ClanWarRules.h"
#include "rules/clan_wars/server/WarRequests.h"
#include "services/Reply.h"
#include "services/UnderWay.h"

class ClanWarMultiplayerEvent;

// The war of the player's clan, as the server tells of it, and what he may do in it. Each deed has a question beside
// it, "Why not?", which answers the key of a text, and nothing when it may be done.
class ClanWarsManager : public Component {
 public:
  using Done = Reply<bool, const std::string&>;  // whether it worked, else the key of why not
  static constexpr const char* MULTIPLAYER_EVENT_CLANWARS_NAME = "ClanWarMultiplayerEvent";
  static constexpr const char* CLAN_WAR_SCENE_NAME = "ClanWarsMap";
  static Ref<ClanWarsManager> Instance;
  DESCRIBED_CLASS(ClanWarsManager)

  static Event<ClanWarState, ClanWarState> OnStateChange;  // from, to
  static Event<> OnInitializationFinished;
  static Event<> OnRefresh;  // scores, points, orders, prizes or times are anew, also without a war
  static Event<ClanWarsCapturePoint&> OnCapturePointChanged;

  static bool IsAvailable();  // the game has wars at all
  void Initialize();
  bool IsInitialized() const { return initialized_; }
  bool IsInitializing() const { return bool(isInitializing_); }
  // Asks the server anew. It also does so by itself: each minute of a war, and when something is due.
  void GetClanWarsDetails(Done answer = {});
  std::string HearRefusal(const BackendError& error);  // as Clan has it, of the war

  // ---- How things stand
  ClanWarState GetState() const { return state_; }
  bool IsAtWar() const { return state_ == ClanWarState::InPreview || state_ == ClanWarState::InWar; }
  ClanWarsData* GetClanWarData() { return clanWarsData_.get(); }  // none without a war
  bool HasPreviousClanWars() const { return previousClanWarsData_ != nullptr; }
  ClanWarsData* GetPreviousClanWarsData() { return previousClanWarsData_.get(); }  // the last that is over
  ClanWarsGraph& ClanWarGraph() { return m_graph; }                                // filled while there is a war
  // Both are there exactly while there is a war.
  const ClanWarDetails::WarTeamData* MyTeam() const { return myTeam_; }
  const ClanWarDetails::WarTeamData* EnemyTeam() const { return enemyTeam_; }
  bool IsTeam1() const { return isTeam1_; }
  int MyTeamScore = 0, EnemyTeamScore = 0;  // war points now; they rise by themselves
  int MyTeamCapturePoints = 0, EnemyTeamCapturePoints = 0;
  int GetScoresPerSampleTime(bool myTeam) const;  // points a minute
  float TimeLeftInSeconds() const;                // -1 without a war
  float TimePreviewLeftInSeconds() const;         // below 0 once the fights have begun
  bool CheckIfWarIsStarted() const;
  DateTime NextWar() const { return told_.nextWar; }  // before which the clan starts none
  bool IsSpectator() const;                           // of this war; also without one
  ClanTier GetCurrentClanTier() const;
  int GetMaxWinningResources(ResourceTypes type) const;
  int GetWinningResources(ResourceTypes type) const;
  // Nobody wins more than the most in one war, however often he fights.
  int GetTokensOfWin(const QevResourcesCollection& reward) const;  // that the next one still brings
  bool HasMostFame() const;
  bool HasMostXp() const;

  // A war has begun, and the player has not seen against whom.
  bool HasNewWar() const;
  void TakeNoteOfWar();

  // ---- Starting
  std::string WhyNotStart() const;
  void TryToStartClanWars(Done answer = {});
  std::string WhyNotCancel() const;  // only a search can be cancelled
  void CancelClanWars(Done answer = {});

  // ---- Fighting
  std::string WhyNotAttack(const ClanWarsCapturePoint& point) const;
  // Leads to a fight for it, against a member of the enemy's clan where that one is ahead.
  void StartClanWarMultiplayerMatch(ClanWarsCapturePoint& point, Done answer = {});
  ClanWarMultiplayerEvent* LoadClanWarsMultiplayerEvent() const;
  // The fight has ended, with 0 to 3 points. The server hears of it even when the connection is gone now.
  void PostAttackResult(int arenaIndex, int points);

  // ---- Orders. They are given in the own team's count, as combatIndex has it.
  const ClanWarDetails::WarOrder* GetUserGivenOrder() const;
  bool HasOrdersInThisCapturePoint(int combatIndex) const;
  DateTime NextOrder() const { return told_.nextOrder; }
  std::string WhyNotOrder(int combatIndex) const;
  void GiveOrder(int combatIndex, Done answer = {});
  void CancelOrder(Done answer = {});

  // ---- Afterwards
  enum class Result { Defeat, Draw, Victory };
  static Result ResultOf(const ClanWarsData& war);  // of the player's clan
  static bool HasFought(const ClanWarsData& war);   // the player himself
  // A war has ended in which the player could fight, and he has not been told.
  bool HasNewResult() const;
  void TakeNoteOfResult();
  bool HasRewards() const { return !told_.prizes.empty(); }
  ClanRankEntryPoints GetRewards() const;                       // all that wait
  static ClanWarRules::Gains GainsOf(const ClanWarsData& war);  // that one which is over has brought the player's clan
  void ClaimReward();  // the player knows how the last war ended, and has what he has won, once
  void GetMatchHistory(
      Reply<const std::string&, const std::vector<ClanWarHistory>&> answer);  // why not, or the newest first
  // Of a war that runs or is over: who has won how much, the best first.
  static std::vector<ClanWarDetails::WarAttackerEntry> GetParticipationDetails(const ClanWarsData& war, bool myTeam);

 protected:
  void OnCreate() override;
  void OnFrame() override;

 private:
  template <class Request>
  void Send(const Request& request, Done answer);
  void Hear(const ClanWarAnswer& answer);
  void ForgetClaimedPrizes();
  void ConsumeWhenUploaded(const InventoryItem& prize);
  void UpdateGraph();
  void UpdateClanWarScore();
  void SendResults();
  ClanWarState state_ = ClanWarState::None;
  ClanWarAnswer told_;
  std::set<std::string> leaving_;  // prizes that the server keeps until it has the city with them
  std::shared_ptr<ClanWarsData> clanWarsData_, previousClanWarsData_;
  ClanWarsGraph m_graph;
  const ClanWarDetails::WarTeamData *myTeam_ = nullptr, *enemyTeam_ = nullptr;
  bool isTeam1_ = true, initialized_ = false;
  UnderWay isInitializing_;
  Outbox<ClanWarsPostAttackResult> results_{"CLAN_WAR_UNSENT_RESULTS",
                                            {BackendErrorCode::InvalidRequest, BackendErrorCode::FunctionFailed}};
  std::string clan_;
  DateTime lastLook_;
  float secondsToUpdateScore_ = 0;  // seconds until then
};
