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
  // A film is fought by the rules of its day. From 1 on no immunity and no taunt ends with another, nobody is safe in a
  // corner, and spears strike whom they are sent to beside them, too; from 2 on deep water kills those, too, who take
  // less damage, and spikes hurt those who are pushed across them however fast; from 3 on a "Breather" costs the turn
  // also when a skill breaks in, a blow that is broken off brings nothing, no order escapes the answer to one that has
  // fallen, skills that change health change life, and nobody rests in a wall because those around it stand in his way;
  // from 4 on "One More" brings more than it takes, and the computer throws no hook at who is too heavy to be drawn.
  static constexpr int RULES = 4;
  int rules = 0;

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
