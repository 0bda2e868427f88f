#pragma once
#include "data/enums/MatchDifficulties.h"
#include "data/enums/MatchMode.h"
#include "data/enums/MatchTypes.h"
#include "data/items/SaveableRegistry.h"
#include "data/matches/MatchPlayerInfo.h"
#include "data/matches/TrapConfig.h"
#include "data/resources/QevResourcesCollection.h"

class BaseMatch;
class ScenarioTrapPreset;

// Everything that it takes to play one match, and to play it again later. Built only by the matches' factory.
struct MatchSnapshot : Described {
  using MatchPlayerInfo = ::MatchPlayerInfo;

  std::string id;
  std::string missionNameKey;
  std::string baseMatchName;
  std::string originalBaseMatchReference;  // where the definition is loaded from
  MatchTypes type = MatchTypes::CAMPAIGN;
  MatchMode mode = MatchMode::DEFAULT;
  MatchDifficulties difficulty = MatchDifficulties::NORMAL;
  std::string scene;
  int totalPower = 0;
  int lootMetaLevel = 0;
  int fixedRewardsLootMetalevel = 0;
  std::shared_ptr<MatchPlayerInfo> playerInfo;  // who attacks
  std::shared_ptr<MatchPlayerInfo> enemyInfo;
  int fixedSeed = 0;   // of the match's making
  int randomSeed = 0;  // of every stream of chance in the fight
  std::optional<SaveableRegistry> fixedRewardsRegistry = SaveableRegistry();
  std::optional<SaveableRegistry> liveEventFixedRewardsRegistry = SaveableRegistry();
  std::optional<SaveableRegistry> randomRewardsRegistry = SaveableRegistry();
  std::vector<QevResourcesCollection> costs;  // the first is the entry cost
  DateTime date;
  std::string matchResultSummaryIdWhenRevenge;
  std::string gameVersion;
  int compatibilityVersion = 0;
  std::string liveEventId;
  int stageIndex = 0;
  int maxRounds = 0;
  int trapsIndex = -1;
  std::vector<TrapConfig> trapsConfis;
  float m_eloModifier = 1;
  // The number of the rules of combat. Whoever changes how fights go raises it: films of other rules aren't shown.
  static constexpr int RULES = 10;
  int rules = 0;  // by which it was fought

  // Not saved: what the rules have loaded for this match.
  BaseMatch* match = nullptr;
  ScenarioTrapPreset* TrapPreset = nullptr;
  bool isPaid = false;  // when it was chosen; else its first round is what is paid for

  // Keeps a copy of the gladiator for its side, unless there is one, and its place in the round.
  void AddFighter(const FighterData& fighter, vec3 position, quat rotation, float scale, int round, bool isPlayer);
  void UpdateFighterPosition(const std::string& fighterId, vec3 position, quat rotation, int round, bool isPlayer);
  void AddTrap(const TrapConfig& trap, bool isPlayer) { trapsConfis.push_back(trap); }
  void AddNewRoundSnapshot(const RoundSnapshot& round, bool isPlayer);
  RoundSnapshot* GetRoundSnapshot(int index, bool isPlayer);  // none past the end
  // The rounds stay, with their power and loot level.
  void ClearFightersAndRounds(bool isPlayer);
  const MatchPlayerInfo::Fighters& GetFightersCollection(bool isPlayer) const;
  const std::vector<RoundSnapshot>& GetRoundSnapshotsCollection(bool isPlayer) const;
  const std::shared_ptr<MatchPlayerInfo>& Side(bool isPlayer) const { return isPlayer ? playerInfo : enemyInfo; }

  bool IsPartOfLiveEvent() const { return !liveEventId.empty(); }
  std::string GetLiveEventIdIfExist() const { return liveEventId.empty() ? "None" : liveEventId; }
  bool IsRevenge() const { return !matchResultSummaryIdWhenRevenge.empty(); }
  std::string GetUniqueIdForAnalytics(const std::string& userId) const;

  // A deep copy of what is saved.
  template <class T = MatchSnapshot>
  std::shared_ptr<T> Clone() const {
    auto copy = std::make_shared<T>();
    CopySaved(*copy);
    return copy;
  }
  DESCRIBED_CLASS(MatchSnapshot)

 private:
  void CopySaved(MatchSnapshot& to) const;
};
